/*
 * Turns hits on a layer of ground into broken cells and loot. TryDamageCellAt, TryMineCellAt and
 * TakeDamage each find a cell in their own way and meet in ApplyCellDamage, which lowers its life
 * and, once that is below 1, hands it to ZabijKomorke. UsunKomorke leads there directly, without
 * damage. GridCellsDict says which cells live; the maps of sprites, cracks and lives share its
 * keys, and Forget strikes a cell from them together.
 */
#include "game/planet/terrain/TilemapControl.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Sprite.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/items/store/MyResources.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/PlanetResourceAchievements.h"

DESCRIBE(TilemapControl, tilemap, generPlaneta, JakiRodzaj, JestemZiemia, IDT, SoBiblResourcePlanet, PregabLife, EfektNaHit, EfektNaRozwalony,
         EfektNaKraksy, hitCrack, EfeknNaRozwPlanetyPiach, EfeknNaRozwPlanety, SpamujResource, PrzedRozwalEfekt, RozwalPlaneteEfektNaStart, RozwalPlanete)

void TilemapControl::OnCreate() {
    if (!tilemap) tilemap = object->Get<Tilemap>();
}

void TilemapControl::OnDisable() {
    collapsing = false;
    nextMobileCollapseEffectTime = 0;
}

void TilemapControl::CleanAll() {
    // Called for its resets: the new ground can be dug even if the old one was collapsing.
    OnDisable();
    // A collapse still under way would otherwise go on to break cells of the next planet.
    StopRoutines();
    GridCellsDict.Clear();
    UsunAllZespPobiekt();
    // These maps are only emptied; the destroying is done by UsunAllZespPobiekt.
    for (auto* each : {&ZespamowanySprajtZResourcem, &DodatkowyObiektyDict, &ZespKreksy}) each->clear();
    for (auto* each : {&OdslonieteSprajtyZResourcami, &ZespRuda, &ZespUranium}) each->clear();
    LifeDict.clear();
}

void TilemapControl::UsunAllZespPobiekt() {
    for (const auto& [at, part] : parts) Destroy(part);
    parts.clear();
    ZespamowanyCenterObiekt.clear();
}

// --- Cells

Vector3 TilemapControl::GetPozOfCell(Vector3 PozHit) const {
    Cell at = tilemap->WorldToCell(PozHit);
    if (!GridCellsDict.Contains(at)) {
        // In a layer without cells there is no nearest one, and the cell that was hit is used.
        if (Shared<PlanetCell> nearest = ZnajdzNajblizszyDostepnyCeilDoPozycjiZeSwiata(PozHit)) at = nearest->PozycjaNaGridzie();
    }
    return tilemap->CellCenter(at);
}

bool TilemapControl::MogeKopac(Vector3 PozHit) const {
    Shared<PlanetCell> cell = GetPlanetCellFromWorldPos(PozHit);
    return cell && !cell->NieMoznaKopac;
}

Shared<PlanetCell> TilemapControl::GetPlanetCellFromWorldPos(Vector3 worldPos) const { return GridCellsDict.Get(tilemap->WorldToCell(worldPos)); }

Shared<PlanetCell> TilemapControl::ZnajdzNajblizszyDostepnyCeilDoPozycjiZeSwiata(Vector3 cellPos) const {
    Shared<PlanetCell> nearest;
    float closest = Infinity;
    for (const auto& [at, cell] : GridCellsDict) {
        // Measured to the cell's corner. Of equally near cells the first in the dictionary wins,
        // and an empty layer gives null.
        float distance = (cell->PozWSwiecie() - cellPos).Length();
        if (distance >= closest) continue;
        closest = distance;
        nearest = cell;
    }
    return nearest;
}

// --- Hits

static bool Indestructible(const PlanetCell& cell) {
    // One unbreakable layer among the cell's layers is enough. A cell without a list of layers
    // goes by its flag alone.
    return cell.NieRozwalalny || (cell.warstwy && std::ranges::count(*cell.warstwy, PlanetCell::Rodzaj::KamienNieRozwalalny) > 0);
}

Shared<PlanetCell> TilemapControl::Breakable(Vector3 worldPoint, const DamageInfo& damageInfo) const {
    // Damage below 1 is no hit, and a collapsing planet can't be dug.
    if (damageInfo.Damage < 1 || collapsing || !tilemap || !generPlaneta || !tilemap->HasTile(tilemap->WorldToCell(worldPoint))) return nullptr;
    Shared<PlanetCell> cell = GetPlanetCellFromWorldPos(worldPoint);
    // The test for life keeps a cell that is already dead from breaking, and dropping its loot, a
    // second time.
    return cell && cell->Life > 0 && !cell->NieMoznaKopac && !Indestructible(*cell) ? cell : nullptr;
}

bool TilemapControl::TryDamageCellAt(Vector3 worldPoint, const DamageInfo& damageInfo) {
    // Layers of other kinds refuse before a cell is looked up. Otherwise true means that a cell
    // was hit, not that it broke.
    if (JakiRodzaj != PlanetCell::Rodzaj::Ziemia && JakiRodzaj != PlanetCell::Rodzaj::Kamien) return false;
    Shared<PlanetCell> cell = Breakable(worldPoint, damageInfo);
    if (cell) ApplyCellDamage(cell, damageInfo);
    return static_cast<bool>(cell);
}

bool TilemapControl::TryMineCellAt(Vector3 worldPoint, const DamageInfo& damageInfo, Vector3& cellCenter, bool& destroyed) {
    // Both outputs are set first, so they are defined when the blow meets nothing.
    cellCenter = {};
    destroyed = false;
    Shared<PlanetCell> cell = Breakable(worldPoint, damageInfo);
    if (!cell) return false;
    cellCenter = tilemap->CellCenter(cell->PozycjaNaGridzie());
    // Must be read before the damage is dealt, as a breaking cell loses its Resource.
    const bool ore = cell->Resource && SoBiblResourcePlanet && SoBiblResourcePlanet->GetResourceData(cell->Resource->Typ);
    ApplyCellDamage(cell, damageInfo, !ore);
    destroyed = cell->Life < 1 && !tilemap->HasTile(cell->PozycjaNaGridzie());
    return true;
}

void TilemapControl::TakeDamage(DamageInfo& damageInfo) {
    if (damageInfo.Damage < 1 || collapsing || (!damageInfo.HitPoint && !damageInfo.Obiekt)) return;
    // A hit lies on the surface: what it breaks is a little further on its way.
    constexpr float Into = 0.1f;   // world units
    // With cells one unit wide, a hit on the border x = 4 going right becomes 4.1 and falls into
    // the cell that starts at 4; going left it becomes 3.9 and falls into the one before.
    Vector3 point = damageInfo.HitPoint ? Vector3(*damageInfo.HitPoint + damageInfo.Direction.Normalized() * Into) : damageInfo.Obiekt->Position();
    Shared<PlanetCell> cell = GetPlanetCellFromWorldPos(point);
    // The search compares corners, so the point is moved by half a cell to make it a comparison of
    // middles. With a pitch of 1, (3.4, 2.5) becomes (2.9, 2), which is 0.1 from the corner (3,
    // 2), just as it was from the middle (3.5, 2.5).
    if (!cell) cell = ZnajdzNajblizszyDostepnyCeilDoPozycjiZeSwiata(point - tilemap->Pitch() / 2);
    // NieMoznaKopac isn't asked here, so this damage also reaches cells that Breakable refuses.
    if (cell && cell->Life > 0 && !Indestructible(*cell)) ApplyCellDamage(cell, damageInfo);
}

void TilemapControl::ApplyCellDamage(const Shared<PlanetCell>& cell, const DamageInfo& damageInfo, bool crumbs) {
    Cell at = cell->PozycjaNaGridzie();
    Vector3 center = tilemap->CellCenter(at);
    // Has to come before LifeDict is used below, where the cell's entry is taken without a test.
    DodajCenterObjectZZyciem(*cell);
    // May fall below zero: a life of 10 hit by 4 goes to 6, 2 and -2, and the third hit breaks the
    // cell.
    LifeTemp = cell->Life -= damageInfo.Damage;
    LifeDict[at]->SetLife_(cell->Life);
    if (cell->Life < 1) {
        ZabijKomorke(cell, center, true);
        // Follows the break, when the cell has already given up its deposit. Cells removed through
        // UsunKomorke don't lead to this check.
        if (JestemZiemia) SprawdzamIleZostaloResourcow();
        return;
    }
    Migaj(*cell);
    for (const Ref<EfektRozw>& effect : EfektNaHit) {
        if (crumbs) effect->RozwalTo(center, damageInfo.Direction);
        else effect->SundToPlayF(center);
    }
}

// --- Breaking

void TilemapControl::UsunKomorke(Cell key, bool playEffects) {
    // A key without a cell does nothing.
    if (Shared<PlanetCell> cell = GridCellsDict.Get(key)) ZabijKomorke(cell, tilemap->CellCenter(key), playEffects);
}

// The cell comes by reference and may leave the dictionary during the call, so callers pass a
// Shared of their own, not the dictionary's entry.
void TilemapControl::ZabijKomorke(const Shared<PlanetCell>& cell, Vector3 center, bool playEffects) {
    generPlaneta->UsunKomorke(*cell);
    Actions::CellIsDestroy.Raise(cell->PozycjaNaGridzie());
    OdkryjUkryteWOkol(cell->PozycjaNaGridzie());
    if (SpamujResource && cell->Resource && cell->Resource->Typ != Zasoby::Empty && cell->Resource->Typ != Zasoby::None) {
        DropResource(*cell, center);
        // Cleared so that the same deposit can't drop twice.
        cell->Resource = nullptr;
    }
    if (playEffects) Crumble(center);
}

void TilemapControl::Crumble(Vector3 place) const {
    for (const Ref<EfektRozw>& effect : EfektNaRozwalony) effect->RozwalTo(place);
}

void TilemapControl::Forget(Cell key) {
    // The tile goes even where no cell is known.
    tilemap->SetTile(key, nullptr);
    if (!GridCellsDict.Remove(key)) return;
    LifeDict.erase(key);
    // Has to precede the erasing below, since the map is what tells which sprite belongs to this
    // cell.
    if (auto deposit = ZespamowanySprajtZResourcem.find(key); deposit != ZespamowanySprajtZResourcem.end()) std::erase(OdslonieteSprajtyZResourcami, deposit->second);
    for (auto* each : {&ZespamowanySprajtZResourcem, &DodatkowyObiektyDict, &ZespKreksy}) each->erase(key);
    auto center = ZespamowanyCenterObiekt.find(key);
    if (center == ZespamowanyCenterObiekt.end()) return;
    if (center->second) {
        center->second->SetActive(false);   // gone in this very frame
        Destroy(center->second);
    }
    ZespamowanyCenterObiekt.erase(center);
}

void TilemapControl::DropResource(PlanetCell& cell, Vector3 center) {
    constexpr float Force = 12;   // it stays within reach of whoever stands there
    Zasoby::ItemType type = cell.Resource->Typ;
    // Comes before the early returns, so the planet's stock shrinks by the whole deposit even if
    // no loot appears.
    if (Place_Manager::instance) Place_Manager::instance->LoadedPlanetData->OdejmijMineraly(type, cell.Resource->Ilosc);
    Ref<MyFunction> board = MyFunction::Shared();
    // Without a captain or an emitter, water goes on as ordinary loot.
    if (type == Zasoby::Water && board->Player && ZasobyEmiter::instance) return SpamujPartikleLootDoPlayera(cell, center);

    bool shines = type == Zasoby::Gems || type == Zasoby::Uranium;   // and sounds of gold, the rest is glassy; water is silent
    const Ref<AudioEvent_>& sound = shines ? board->RozwaloneZloto : board->RozwaloneDiamenty;
    if (board->Player && sound && type != Zasoby::Water) sound->PlayInPoz(board->Player->Position(), 2, 1);

    Ref<SO_Resource_Planet> resource = SoBiblResourcePlanet ? SoBiblResourcePlanet->GetResourceData(type) : nullptr;
    if (!resource || !resource->PrefabLootDoCiagniecia) return;
    Ref<Object> loot = Pools::Get("P").Take(resource->PrefabLootDoCiagniecia, center);
    PlanetResourceAchievements::MarkMinedLoot(*loot, cell.PozycjaNaGridzie());
    // Sideways between -12 and 12 and upwards between 0 and 12, so loot is never thrown down.
    if (Ref<Body> body = loot->Get<Body>()) body->AddImpulse({Random::Range(-1.0f, 1.0f) * Force, Random::Range(0.0f, 1.0f) * Force});
}

// Water flies to the captain, and from him into the lander's hold.
void TilemapControl::SpamujPartikleLootDoPlayera(PlanetCell& cell, Vector3 center) {
    constexpr float Pause = 0.6f;   // s
    // The last argument runs when water arrives, and by then ZabijKomorke has cleared the cell's
    // Resource. CaptureWater therefore reads place and amount now, and the function keeps only its
    // result.
    ZasobyEmiter::instance->SpamujZasony(center, Zasoby::Water, MyFunction::Shared()->Player, SposobPrzenoszenia::Niewidoczny, cell.Resource->Ilosc, Pause, false, {},
                                         [brought = PlanetResourceAchievements::CaptureWater(cell.PozycjaNaGridzie(), cell.Resource->Ilosc)](int arrived) {
        brought(arrived);
        // Looked up on arrival, so what counts is whether there is a hold then, not when the cell
        // broke.
        if (Ref<MenagerMagazynuStatku> hold = MenagerMagazynuStatku::instance) {
            for (int i = 0; i < arrived; ++i) hold->Dodanie(Zasoby::Water);
            if (MojeZasoby::instance) MojeZasoby::instance->myResources->KomunikatODodaniu(Zasoby::Water, arrived);
        } else if (MojeZasoby::instance) {
            MojeZasoby::instance->myResources->AddItems(Zasoby::Water, arrived, true);
        }
    });
}
