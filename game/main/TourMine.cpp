#include "game/main/TourTurns.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <utility>
#include <vector>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/camera/CameraRig.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/Canvas.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/hud/bars/UI_WaveTimer.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/making/Kratery.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/making/SurfaceSights.h"
#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/planet/placed/OB_ObiektyZespamowane.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/MyFunction.h"
#include "game/sky/planet/TloGenerator.h"

// A composed view of somebody's mine. Cells count from its middle, heights from the highest ground.
struct Mine {
    static constexpr int Aside = 7;   // how far the land is shaped to each side
    std::array<int, 2 * Aside + 1> tops;
    std::vector<Cell> dug;
    Cell captain;
    int strikes;   // the side where his ore lies
    Zasoby::ItemType strikesAt;
    const char* vein;      // its picture
    float lander, above;   // cells; of the view's middle
    float horizon;         // which part of the farthest hills is in view
    const char* lookout;
    Vector2 watches, beetle;   // x; the side to which they look
    int beetleRow;
    std::vector<std::pair<const char*, float>> plants;
    std::vector<std::pair<Cell, Zasoby::ItemType>> ores;
};

static const Mine& MineOfThisLand() {
    using enum Zasoby::ItemType;
    static const Mine Mines[] = {
        // A lawn with steps at both ends; his shaft leads to a gallery below it.
        {{-3, -3, -2, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2, -3}, {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {2, -1}}, {2, -1}, 1, Ruda, "ground/ore-copper-d", -2.3f, 0.2f, -42,
         "Kaktus_Enemy", {2.5f, -1}, {-1, 1}, -1, {{"Mushroom", -1.1f}, {"Grass", 1.1f}, {"Mushroom", 3.7f}},
         {{{-4, -1}, Water}, {{-2, 0}, Ruda}, {{-3, -2}, Ruda}, {{-1, -2}, Gems}, {{1, -2}, Ruda}, {{2, 0}, Ruda}, {{4, -1}, Ruda}, {{3, -2}, Water}}},
        // The same trade on the other coast: steps of uneven height, and the gallery reaches further.
        {{-3, -2, -2, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -1, -3}, {{0, 0}, {-2, -1}, {-1, -1}, {0, -1}, {1, -1}}, {1, -1}, 1, Gems, "ground/ore-gem-f", -2.3f, 0.2f, 121,
         "Zelek", {2.6f, -1}, {-1.9f, 1}, -1, {{"Mushroom", -1.1f}, {"Flower", 1.1f}, {"Mushroom", 3.7f}},
         {{{-4, -1}, Ruda}, {{-2, 0}, Ruda}, {{-2, -2}, Water}, {{0, -2}, Ruda}, {{2, 0}, Ruda}, {{3, -1}, Water}, {{2, -2}, Ruda}}},
        // A broad lawn.
        {{-3, -3, -1, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2, -2}, {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {2, -1}}, {2, -1}, 1, Uranium, "ground/ore-uranium-f", -2.3f, 0.2f, -193,
         "Kaktus_Pink", {2.5f, -1}, {-1, 1}, -1, {{"Mushroom", -1.1f}, {"Grass", 1.1f}, {"Mushroom", 3.7f}},
         {{{-4, -1}, Ruda}, {{-2, 0}, Ruda}, {{-2, -2}, Water}, {{0, -2}, Gems}, {{2, 0}, Ruda}, {{4, -1}, Ruda}, {{3, -2}, Ruda}}},
    };
    return Mines[TourTurns::land % std::size(Mines)];
}

// Where the ground is most like it, with soil where he digs and no rock.
static Cell PlaceFor(const Mine& mine, const GeneratorPlanety& ground) {
    constexpr int Level = 4, Deep = 5;   // cells to each side that count most; below the surface
    const auto earth = [&](Cell at) { return ground.TmapContrZiemia->GridCellsDict.Contains(at); };
    const auto rock = [&](Cell at) { return ground.TmapContrKamien->GridCellsDict.Contains(at) || ground.TmapContrKamienNieRozw->GridCellsDict.Contains(at); };
    std::map<int, int> tops;
    for (const auto& [at, cell] : ground.GridCellsDictionary) {
        if (earth(at) || rock(at)) tops[at.x] = tops.contains(at.x) ? std::max(tops[at.x], at.y) : at.y;
    }
    const Cell ore = mine.captain + Cell(mine.strikes, 0);
    Cell best;
    int fewest = std::numeric_limits<int>::max();
    for (const auto& [x, top] : tops) {
        const Shared<PlanetCell> struck = ground.TmapContrZiemia->GridCellsDict.Get(Cell(x, top) + ore);
        int faults = !struck || struck->Resource ? 20 : 0;
        for (int aside = -Mine::Aside; aside <= Mine::Aside; ++aside) {
            const auto there = tops.find(x + aside);
            const int step = there == tops.end() ? Deep : std::abs(there->second - top), weight = std::abs(aside) <= Level ? 6 : 1;
            faults += step * weight;
            for (int down = 0; down < Deep; ++down) {
                const Cell at(x + aside, top - down);
                if (step == 0 || down > 2) faults += rock(at) ? 3 : earth(at) ? 0 : 2;
            }
        }
        if (faults >= fewest) continue;
        fewest = faults;
        best = {x, top};
    }
    return best;
}

static void ShapeTheLand(const Mine& mine, GeneratorPlanety& ground, Cell middle) {
    constexpr int Highest = 4, Lowest = -4;   // cells
    const Ref<TilemapControl> rocks[] = {ground.TmapContrKamienNieRozw, ground.TmapContrKamien};
    std::vector<Cell> earth;
    for (int aside = -Mine::Aside; aside <= Mine::Aside; ++aside) {
        const int top = mine.tops[static_cast<size_t>(aside + Mine::Aside)];
        for (int up = Highest; up > top; --up) {
            const Cell at = middle + Cell(aside, up);
            for (const Ref<Tilemap>& wall : {ground.TileDrugiPlan, ground.TileDrugiPlanMaska}) wall->SetTile(at, nullptr);
            for (const Ref<TilemapControl>& layer : {rocks[0], rocks[1], ground.TmapContrZiemia}) {
                if (const Shared<PlanetCell> cell = layer->GridCellsDict.Get(at)) cell->Resource = nullptr;
                layer->UsunKomorke(at, false);
            }
        }
        for (int up = top; up >= Lowest; --up) {
            const Cell at = middle + Cell(aside, up);
            for (const Ref<TilemapControl>& rock : rocks) rock->tilemap->SetTile(at, nullptr);
            earth.push_back(at);
        }
    }
    ground.object->Get<GroundLook>()->Filled(earth);
    ground.object->Get<SurfaceSights>()->Dress();
}

// "Planeta-0s-camp": he works in his mine beside the lander, an enemy keeps watch above, a beetle has crept in behind him.
void TourTurns::WorkInTheMine() {
    const Mine& mine = MineOfThisLand();
    const Ref<MyFunction> board = MyFunction::Shared();
    Play(9);
    const Ref<Object> captain = board->Player;
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    LoadTheLander();
    GeneratorPlanety& ground = *Place_Manager::instance->generatorPlanety;
    TilemapControl& earth = *ground.TmapContrZiemia;
    const Cell middle = PlaceFor(mine, ground), ore = mine.captain + Cell(mine.strikes, 0);
    const auto at = [&](float along, float up) { return earth.tilemap->CellCenter(middle) + Vector3(along, up) * ground.GridCellSize; };
    const auto centre = [&](Cell from) { return earth.tilemap->CellCenter(middle + from); };

    // Crew and plants make room.
    for (const Ref<PomocnikPlayera>& one : FindAll<PomocnikPlayera>()) one->object->SetActive(false);
    OB_ObiektyZespamowane& objects = *Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    const auto near = [here = at(0, 0)](Vector3 place) { return std::fabs(place.x - here.x) <= 25 && place.y - here.y >= -20; };
    std::erase_if(*objects.ComposeObiekty, [&](const auto& one) { return near(one->Position()); });   // also of what is gone by now
    for (const Ref<ObiektZapisywalny>& thing : FindAll<ObiektZapisywalny>()) {
        if (near(thing->object->Position())) Destroy(thing->object);
    }
    ShapeTheLand(mine, ground, middle);
    const Ref<Object> hills = FindAny<TloGenerator>()->Ridge->object;
    hills->SetLocalPosition({mine.horizon, hills->LocalPosition().y, hills->LocalPosition().z});
    const auto standAt = [&](float along) {
        const Vector3 place = OnTheGround(at(along, 0).x, at(0, 1).y);
        GroundLook::GiveRoom(earth.tilemap->WorldToCell(place - Vector3(0, ground.GridCellSize / 2)));
        return place;
    };
    const Vector3 lander = board->StatekPlayer->Position();
    const float height = lander.y - OnTheGround(lander.x, lander.y).y;
    for (float bare : {-0.7f, 0.0f, 0.7f}) standAt(mine.lander + bare);
    board->StatekPlayer->SetPosition(standAt(mine.lander) + Vector3(0, height));
    for (auto [kind, along] : mine.plants) objects.Place(Templates::Find(std::string("Planets/") + kind), kind, standAt(along) + Vector3(0, 0.3f));

    const Ref<GenResourcWSkalach> deposits = FindAny<GenResourcWSkalach>();
    std::vector<std::pair<Cell, Zasoby::ItemType>> ores = mine.ores;
    ores.emplace_back(ore, mine.strikesAt);
    for (auto [place, kind] : ores) {
        const Shared<PlanetCell> cell = earth.GridCellsDict.Get(middle + place);
        if (!cell || cell->Resource) continue;
        cell->Resource = Shared<IleResourcow>::New(kind, 1);
        cell->Ukryty = false;
        deposits->SpamujZasoby(deposits->AllResources->GetResourceData(kind), &earth, *cell);
    }
    for (const auto& [place, deposit] : earth.ZespamowanySprajtZResourcem) {   // few, and none that the picture's edge cuts
        const Cell from = place - middle;
        if (std::ranges::find(ores, from, &std::pair<Cell, Zasoby::ItemType>::first) == ores.end()) deposit->SetActive(false);
    }
    for (const Ref<Object>& one : FindAny<Kratery>()->Zespamowane) {
        if (one && near(one->Position())) one->SetActive(false);
    }
    for (Cell dug : mine.dug) {
        for (const Ref<TilemapControl>& layer : {ground.TmapContrKamienNieRozw, ground.TmapContrKamien, ground.TmapContrZiemia}) {
            const Shared<PlanetCell> cell = layer->GridCellsDict.Get(middle + dug);
            if (!cell) continue;
            cell->Resource = nullptr;   // or it would lie about
            layer->UsunKomorke(cell->PozycjaNaGridzie(), false);
        }
    }
    std::vector<Ref<Object>> visitors;
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    const auto keepStill = [&] {
        view->RemoveAllTargets();
        view->MoveTo(at(0, mine.above).XY());
        view->SetHalfHeight(9.2f);
        for (const Ref<Object>& enemy : std::vector(board->EnemyList)) {
            if (std::ranges::count(visitors, enemy) == 0) enemy->SetActive(false);
        }
        for (const Ref<Object>& loot : std::vector(board->ObiektyDoZebrania)) loot->SetActive(false);
        for (const Ref<UI_WaveTimer>& wave : FindAll<UI_WaveTimer>()) wave->object->SetActive(false);
        for (const Ref<ZwlokiAnim>& fallen : FindAll<ZwlokiAnim>()) fallen->object->SetActive(false);
    };
    captain->Get<Body>()->SetPosition(centre(mine.captain).XY());
    for (int frame = 0; frame < 3 * 60; ++frame) {   // until dust and messages are gone
        keepStill();
        Engine::Frame(1 / 60.0f);
    }
    ground.object->Get<SurfaceSights>()->sights->ClearAll();
    const auto invite = [&](const char* kind, Vector3 place, int looks, int hurt) {
        const Ref<Object>& one = visitors.emplace_back(Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), place));
        one->Get<BehaviourTree>()->SetEnabled(false);
        one->FindChild("Side")->SetLocalEulerAngles({0, looks < 0 ? 0.0f : 180.0f, 0});
        const Ref<Life> life = one->Get<Life>();
        life->SetLife_(life->LifeT - hurt);
    };
    standAt(mine.watches.x + 0.6f * mine.watches.y);   // room for what he holds
    invite(mine.lookout, standAt(mine.watches.x), static_cast<int>(mine.watches.y), 2);
    invite("Robal", at(mine.beetle.x, static_cast<float>(mine.beetleRow)) - Vector3(0, 0.9f), static_cast<int>(mine.beetle.y), 1);
    captain->Get<PlayerStateMenager>()->DigIkon->SetEnabled(false);
    const Cell struck = middle + ore;
    if (const auto deposit = earth.ZespamowanySprajtZResourcem.find(struck); deposit != earth.ZespamowanySprajtZResourcem.end()) {
        deposit->second->SetLocalPosition({-0.12f * static_cast<float>(mine.strikes), 0});   // at the hammer's head
        const Ref<SpriteRenderer> picture = deposit->second->Get<SpriteRenderer>();
        picture->sprite = Sprite::Load(mine.vein);
        picture->flipX = mine.strikes < 0;
    }
    StrikeOre(centre(ore), {static_cast<float>(mine.strikes), 0}, [&] {
        keepStill();
        if (const auto crack = earth.ZespKreksy.find(struck); crack != earth.ZespKreksy.end() && crack->second) crack->second->SetActive(false);
    });
}
