/*
 * Uncovers what the ground hides and draws what lies in it. OdkryjUkryteWOkol clears the hidden
 * mark of the cells around a place and hands each to OdslonEwentualneResourcy, which shows the
 * objects that were made beforehand and kept in maps by cell. Deposits, extra objects and cracks
 * hang below one center object per cell, which also carries the cell's Life, and the centers hang
 * below larger parts. LateUpdate switches those parts on and off with the camera's view, so a
 * cell's pictures have to be reached through its center and part.
 */
#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/sky/space/SkyHash.h"

namespace {

// The deposit has the higher order, so it is drawn over a crack in the same cell.
constexpr int DepositOrder = 15, CrackOrder = 10;   // on the ground's sorting layer
constexpr const char *InTheOpen = "Default", *Hidden = "ZaBudynkami";

// A missing key gives an empty T, which callers test as null. Unlike operator[], the search leaves
// no empty entry in the map.
template <class T>
T Found(const std::unordered_map<Cell, T>& map, Cell key) {
    auto found = map.find(key);
    return found == map.end() ? T() : found->second;
}

float AnyAngle() { return static_cast<float>(Random::Range(0, 360)); }

// -1 to 1, always the same for the same cell.
float Own(Cell at, uint32_t kind) { return 2 * SkyHash::Random01(SkyHash::OfCell(at.x, at.y, kind)) - 1; }

// How far a picture can lie out of its cell's middle, clear of each edge that the cell may get.
Vector2 RoomFor(const Sprite& picture, float scale, float cell) {
    constexpr float Edge = 0.25f, Least = 0.14f;   // units; what shines may reach over it
    const Vector2 low = picture.pivot - picture.filled.Min(), high = picture.filled.Max() - picture.pivot;
    // Half the cell, less the edge and the longer side of the picture, is the room on an axis.
    // With a cell of 2 units, scale 1 and a picture reaching 50 pixels at 100 per unit, that is 1
    // - 0.25 - 0.5 = 0.25. At 80 pixels it would be -0.05, so 0.14 is taken.
    const auto room = [&](float one, float other) { return std::max(cell / 2 - Edge - std::max(one, other) / picture.pixelsPerUnit * scale, Least); };
    return {room(low.x, high.x), room(low.y, high.y)};
}

}

// Looks at twelve cells: the eight neighbours and those two steps away in a straight line. Cells
// that are missing, already open or have a Kamien layer are passed over, so what lies under stone
// stays hidden until that layer is gone.
void TilemapControl::OdkryjUkryteWOkol(Cell Poz) {
    for (Cell step : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1), Cell(1, 1), Cell(-1, -1), Cell(-1, 1), Cell(1, -1), Cell(2, 0), Cell(-2, 0), Cell(0, 2),
                      Cell(0, -2)}) {
        Cell at(Poz.x + step.x, Poz.y + step.y);
        Shared<PlanetCell> cell = GridCellsDict.Get(at);
        if (!cell || !cell->Ukryty || std::ranges::count(*cell->warstwy, PlanetCell::Rodzaj::Kamien) > 0) continue;
        // The mark has to go first, because OdslonEwentualneResourcy returns at once for a cell
        // that is still hidden.
        cell->Ukryty = false;
        Actions::CellIsOdslonieta.Raise(at);
        OdslonEwentualneResourcy(*cell);
    }
}

// May be called again for the same cell: showing an object twice changes nothing, and the effect
// and the crack are each guarded against a second time. WczytajPlanete calls it for the cells it
// restores, too.
void TilemapControl::OdslonEwentualneResourcy(PlanetCell& cell) {
    if (cell.Ukryty) return;
    Cell at = cell.PozycjaNaGridzie();
    if (Ref<Object> center = Found(ZespamowanyCenterObiekt, at)) center->SetActive(true);
    if (Ref<Object> deposit = Found(ZespamowanySprajtZResourcem, at)) {
        deposit->Get<SpriteRenderer>()->sortingLayer = InTheOpen;
        // The list remembers which deposits were uncovered, so the burst plays once for each and
        // not at every call.
        if (std::ranges::count(OdslonieteSprajtyZResourcami, deposit) == 0) {
            if (EfektNaKraksy) EfektNaKraksy->RozwalTo(deposit->Position());
            OdslonieteSprajtyZResourcami.push_back(deposit);
        }
    }
    if (Ref<Object> extra = Found(DodatkowyObiektyDict, at)) extra->SetActive(true);
    // Just the layer marked JestemZiemia cracks, and there just cells without a resource that have
    // no crack yet.
    if (JestemZiemia && !cell.Resource && !ZespKreksy.contains(at)) SpamujKreksy(cell);
}

// Rounds down below zero as well. With size 16, cell -1 belongs to part -1, while plain integer
// division would put it into part 0 together with cell 1.
static Cell PartAt(Cell at, int size) { return {FloorToInt(static_cast<float>(at.x) / static_cast<float>(size)), FloorToInt(static_cast<float>(at.y) / static_cast<float>(size))}; }

Ref<Object> TilemapControl::PartOf(Cell at) {
    Ref<Object>& part = parts[PartAt(at, PartSize)];
    if (!part) {
        part = Object::Create("Part", object);
        // A real view has its high part at least two above its low one on each axis, so two equal
        // corners can't match it and LateUpdate goes through the parts again.
        sightLow = sightHigh = {};   // look again who is in sight
    }
    return part;
}

void TilemapControl::LateUpdate() {
    Ref<Camera> camera = Camera::Main();
    if (!camera || parts.empty()) return;
    Rect shown = camera->ShownRect();
    // One part more on each side stays active, so that pictures reaching over a part's border
    // don't vanish at the edge of the screen.
    Cell low = PartAt(tilemap->WorldToCell(shown.Min()), PartSize) - Cell(1, 1), high = PartAt(tilemap->WorldToCell(shown.Max()), PartSize) + Cell(1, 1);
    // While the camera stays within the same parts nothing needs switching, and the loop below is
    // spared.
    if (low == sightLow && high == sightHigh) return;
    sightLow = low;
    sightHigh = high;
    for (const auto& [at, part] : parts) part->SetActive(at.x >= low.x && at.x <= high.x && at.y >= low.y && at.y <= high.y);
}

// Makes the cell's center at first need and returns the same one afterwards. Deposit, crack and
// extra object therefore share one parent and one Life.
Ref<Object> TilemapControl::DodajCenterObjectZZyciem(const PlanetCell& cell) {
    Cell at = cell.PozycjaNaGridzie();
    Ref<Object>& center = ZespamowanyCenterObiekt[at];
    if (center) return center;
    center = Copy(PregabLife, tilemap->CellCenter(at), {}, PartOf(at));
    Ref<Life>& life = LifeDict[at] = center->Get<Life>();
    // At least 1, even for a cell whose life is 0, since Migaj divides by LifeMax.
    life->LifeMax = life->LifeT = std::max(cell.Life, 1);
    return center;
}

Ref<Object> TilemapControl::AddSprite(const PlanetCell& cell, const char* name, int order) {
    Ref<Object> added = Object::Create(name, DodajCenterObjectZZyciem(cell));
    Ref<SpriteRenderer> renderer = added->Add<SpriteRenderer>();
    renderer->sortingLayer = InTheOpen;
    renderer->order = order;
    return added;
}

// Place, size, tilt and mirroring come from Own, so a deposit looks the same whenever its cell is
// drawn again. With RandObracaj the angle is drawn by chance instead.
void TilemapControl::ZespamujSprajtaZResourcami(const SO_Resource_Planet& resource, PlanetCell& cell, Ref<Sprite> sprite, Ref<Material> material,
                                                bool RandObracaj, bool KolorujSpr, Color kolor) {
    Ref<Object> deposit = AddSprite(cell, "Deposit", DepositOrder);
    Ref<SpriteRenderer> renderer = deposit->Get<SpriteRenderer>();
    renderer->sprite = sprite;
    if (material) renderer->material = material;
    if (KolorujSpr) renderer->color = kolor;
    if (resource.Ukryte) renderer->sortingLayer = Hidden;
    // It lies loosely in the ground, and no two are alike.
    constexpr float BelowMoss = -0.3f, Turn = 16, Grows = 0.16f;   // units, degrees
    const Cell at = cell.PozycjaNaGridzie();
    // Own gives -1 to 1, so the size lies between 0.82 and 1.14 times the resource's Skala.
    const float scale = resource.Skala * (0.98f + Grows * Own(at, 1));
    const Vector2 room = RoomFor(*sprite, scale, generPlaneta->GridCellSize);
    const float up = room.y * Own(at, 2);
    // In a mossy cell the picture is pushed to 0.3 below the middle or lower: an `up` of 0.1
    // becomes -0.3, while -0.35 stays.
    deposit->SetLocalPosition({room.x * Own(at, 3), GroundLook::Mossy(at) ? std::min(up, BelowMoss) : up});
    deposit->SetAngle(RandObracaj ? AnyAngle() : Turn * Own(at, 4));
    deposit->SetLocalScale(scale);
    renderer->flipX = Own(at, 5) > 0;
    if (resource.Typ == Zasoby::Ruda) ZespRuda.push_back(deposit);
    if (resource.Typ == Zasoby::Uranium) ZespUranium.push_back(deposit);
    // OdslonEwentualneResourcy finds the deposit under this key when the cell is opened.
    ZespamowanySprajtZResourcem[at] = deposit;
}

void TilemapControl::ZespamujDodatkowyObjekt(PlanetCell& cell, const Ref<Object>& prefab, const SO_Resource_Planet& resource) {
    // The copy stays inactive until it has its position. An object of a hidden resource remains so
    // until OdslonEwentualneResourcy wakes it.
    Ref<Object> center = DodajCenterObjectZZyciem(cell), extra = CopyInactive(prefab, center);
    extra->SetPosition(center->Position());
    extra->SetActive(!resource.Ukryte);
    DodatkowyObiektyDict[cell.PozycjaNaGridzie()] = extra;
}

void TilemapControl::SpamujKreksy(PlanetCell& cell) {
    if (cell.Jakirodzaj != PlanetCell::Rodzaj::Ziemia) return;
    Ref<Object> crack = AddSprite(cell, "Crack", CrackOrder);
    Ref<SpriteRenderer> renderer = crack->Get<SpriteRenderer>();
    Ref<MyFunction> board = MyFunction::Shared();
    const Color& ground = tilemap->color;
    renderer->sprite = board->SprajtKreksow;
    // A tenth darker than the tilemap's own colour, so cracks follow the tint of the planet.
    renderer->color = Color(ground.r * 0.9f, ground.g * 0.9f, ground.b * 0.9f);
    if (board->MAtSF) renderer->material = board->MAtSF;
    crack->SetAngle(AnyAngle());
    ZespKreksy[cell.PozycjaNaGridzie()] = crack;
    if (EfektNaKraksy) EfektNaKraksy->RozwalTo(crack->Position());
}

// The cell flashes in the light of its ore, and from now on it is cracked, the wider the less of its life is left.
void TilemapControl::Migaj(PlanetCell& cell) {
    constexpr float Flash = 0.1f;   // s
    Cell at = cell.PozycjaNaGridzie();
    constexpr Color Spark{1, 0.84f, 0.5f};
    const Ref<SO_Resource_Planet> ore = cell.Resource && SoBiblResourcePlanet ? SoBiblResourcePlanet->GetResourceData(cell.Resource->Typ) : nullptr;
    const Color light = ore ? Lerp(ore->chips, Spark, 0.45f) : Spark;
    if (const Ref<Renderer> drawn = Seen().object->Get<Renderer>(); drawn && drawn->material) drawn->material->values.Set("_FlashColor", light);
    // The tint and the flash colour go to the tilemap from Seen, whichever layer was hit.
    Seen().SetTileColor(at, Color(0.5f, 0.5f, 0.5f));
    // Keeps the position and not the cell, which may be gone when the 0.1 s are over.
    Tweens::Wait(Flash, [this, at] { BackToNormalTile(at); }).SetTarget(this);
    if (!hitCrack) return;
    Ref<Object>& crack = ZespKreksy[at];
    // AddSprite also makes the center and its entry in LifeDict where there was none, and the
    // scale below reads that entry.
    if (!crack) crack = AddSprite(cell, "Crack", CrackOrder);
    crack->Get<SpriteRenderer>()->sprite = hitCrack;
    crack->SetAngle(AnyAngle());
    // With 10 of 10 life left the crack has scale 0.5, with 1 of 4 it has 1.25, and at 0 it
    // reaches 1.5.
    crack->SetLocalScale(1.5f - static_cast<float>(cell.Life) / static_cast<float>(LifeDict[at]->LifeMax));
}

void TilemapControl::BackToNormalTile(Cell at) { Seen().SetTileColor(at, Color::White); }

Tilemap& TilemapControl::Seen() const { return *generPlaneta->TmapContrZiemia->tilemap; }

void TilemapControl::SprawdzamIleZostaloResourcow() {
    constexpr size_t TooFew = 2;
    // Deposits that are gone count as null and leave the lists first, otherwise the sizes below
    // would include them.
    for (auto* deposits : {&ZespUranium, &ZespRuda}) std::erase(*deposits, nullptr);
    // Both kinds must be down to two or fewer: 2 uranium and 3 ore change nothing yet.
    if (ZespUranium.size() <= TooFew && ZespRuda.size() <= TooFew && UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->WczesniejszeRozwalniePlanety();
}
