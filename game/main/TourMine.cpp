/*
 * Makes a chosen piece of land beside the lander and poses a mining scene or a fight on it. A
 * table entry picked by the land's number gives the wanted ground, and Stage looks for the most
 * similar spot, reshapes it, clears it and sets lander, plants and ores. The scene then puts the
 * captain in place, lets Settle run the dust out, and invites its enemies, after which StrikeOre
 * or Shoot takes over with KeepStill in the callback. Positions count from the `middle` that Stage
 * finds, so nothing can be placed before its constructor has run.
 */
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

using namespace TourTurns;

// A composed view of a place beside the lander. Cells count from its middle, heights from the highest ground.
struct Ground {
    // Gives 2 * 7 + 1 = 15 columns, the middle one included.
    static constexpr int Aside = 7;   // how far the land is shaped to each side
    // The top cell of each column, from 7 to the left up to 7 to the right, so index 7 is the
    // middle and stands at 0. ShapeTheLand works between 4 and -4; a top below -4 would leave a
    // hole.
    std::array<int, 2 * Aside + 1> tops;
    std::vector<Cell> dug;
    // `lander` is its distance from the middle. A `horizon` of 0 leaves the hills where they are.
    float lander, horizon;   // cells; which part of the farthest hills is in view
    std::vector<std::pair<const char*, float>> plants;
    // A cell without soil, or with a resource already in it, is passed over, so the first of two
    // entries for one cell wins.
    std::vector<std::pair<Cell, Zasoby::ItemType>> ores;
};

// He stands in cell `captain` and strikes the next one: {2, -1} with strikes 1 gives {3, -1}. That
// cell must be neither in `dug` nor in `ores`, because Stage puts `strikesAt` there itself.
struct Mine {
    Ground ground;
    Cell captain;
    int strikes;   // the side where his ore lies
    Zasoby::ItemType strikesAt;
    // Changes the look of the struck deposit and not its kind.
    const char* vein;      // its picture
    const char* lookout;
    Vector2 watches, beetle;   // x; the side to which they look
};

// Lands share the three mines in turn: land 4 gets entry 4 % 3 = 1. The table is built at the
// first call and lives as long as the program, so the reference may be kept.
static const Mine& MineOfThisLand() {
    using enum Zasoby::ItemType;
    static const Mine Mines[] = {
        // A lawn with steps at both ends; his shaft leads to a gallery below it.
        {{{-3, -3, -2, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2, -3}, {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {2, -1}}, -2.3f, -42, {{"Mushroom", -1.1f}, {"Grass", 1.1f}, {"Mushroom", 3.7f}},
          {{{-4, -1}, Water}, {{-2, 0}, Ruda}, {{-3, -2}, Ruda}, {{-1, -2}, Gems}, {{1, -2}, Ruda}, {{2, 0}, Ruda}, {{4, -1}, Ruda}, {{3, -2}, Water}}},
         {2, -1}, 1, Ruda, "ground/ore-copper-i", "Kaktus_Enemy", {2.5f, -1}, {-1, 1}},
        // The same trade on the other coast: steps of uneven height, and the gallery reaches further.
        {{{-3, -2, -2, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -1, -3}, {{0, 0}, {-2, -1}, {-1, -1}, {0, -1}, {1, -1}}, -2.3f, 121, {{"Mushroom", -1.1f}, {"Flower", 1.1f}, {"Mushroom", 3.7f}},
          {{{-4, -1}, Ruda}, {{-2, 0}, Ruda}, {{-2, -2}, Water}, {{0, -2}, Ruda}, {{2, 0}, Ruda}, {{3, -1}, Water}, {{2, -2}, Ruda}}},
         {1, -1}, 1, Gems, "ground/ore-gem-f", "Zelek", {2.6f, -1}, {-1.9f, 1}},
        // A broad lawn.
        {{{-3, -3, -1, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2, -2}, {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {2, -1}}, -2.3f, -193, {{"Mushroom", -1.1f}, {"Grass", 1.1f}, {"Mushroom", 3.7f}},
          {{{-4, -1}, Ruda}, {{-2, 0}, Ruda}, {{-2, -2}, Water}, {{0, -2}, Gems}, {{2, 0}, Ruda}, {{4, -1}, Ruda}, {{3, -2}, Ruda}}},
         {2, -1}, 1, Uranium, "ground/ore-uranium-f", "Kaktus_Pink", {2.5f, -1}, {-1, 1}},
    };
    return Mines[TourTurns::land % std::size(Mines)];
}

// The captain and one of his crew hold the ground beside the lander against one enemy on foot, two in the air and one below.
struct Battle {
    Ground ground;
    // Both are distances in cells from the middle. Keep them clear of the open shaft, for StandAt
    // looks for the ground after it was dug.
    float captain, companion;
    Vector2 onFoot, inTheAir[2], below;   // x; the side to which it looks. In the air: x and height
};

static const Battle& BattleOfThisLand() {
    using enum Zasoby::ItemType;
    static const Battle Battles[] = {
        // They have come up his shaft.
        {{{-3, -3, -2, -1, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2, -3}, {{1, 0}, {1, -1}, {0, -1}, {-1, -1}}, -2.4f, 0, {{"Mushroom", -3.4f}, {"Grass", 1.9f}, {"Mushroom", 3.9f}},
          {{{-4, -1}, Water}, {{-2, 0}, Ruda}, {{-3, -2}, Ruda}, {{-1, -2}, Gems}, {{1, -2}, Ruda}, {{3, 0}, Ruda}, {{4, -1}, Ruda}, {{3, -2}, Water}}},
         0.1f, -1.1f, {2.8f, -1}, {{1.05f, 2.1f}, {-3.9f, 2.2f}}, {-0.8f, 1}},
        // From both sides.
        {{{-3, -2, -1, -1, 0, 0, 0, 0, 0, 0, 0, 0, 0, -1, -2}, {{-2, 0}, {-2, -1}, {-1, -1}, {0, -1}}, -0.2f, 0, {{"Flower", -3.2f}, {"Mushroom", 2.3f}, {"Grass", 4.1f}},
          {{{-4, -1}, Ruda}, {{1, 0}, Ruda}, {{-3, -2}, Gems}, {{0, -2}, Ruda}, {{2, -1}, Water}, {{4, -1}, Ruda}, {{3, -2}, Ruda}}},
         1.3f, -1.3f, {3.4f, -1}, {{0.05f, 2.3f}, {-3.5f, 2.3f}}, {-0.2f, -1}},
    };
    return Battles[TourTurns::land % std::size(Battles)];
}

// Where the ground is most like it, with soil where he digs and no rock.
static Cell PlaceFor(Cell ore, const GeneratorPlanety& ground) {
    // Differences in height weigh 6 within `Level` columns of the middle and 1 beyond. `Deep` is
    // also the step counted for a column that has no ground at all.
    constexpr int Level = 4, Deep = 5;   // cells to each side that count most; below the surface
    const auto earth = [&](Cell at) { return ground.TmapContrZiemia->GridCellsDict.Contains(at); };
    const auto rock = [&](Cell at) { return ground.TmapContrKamien->GridCellsDict.Contains(at) || ground.TmapContrKamienNieRozw->GridCellsDict.Contains(at); };
    std::map<int, int> tops;
    for (const auto& [at, cell] : ground.GridCellsDictionary) {
        if (earth(at) || rock(at)) tops[at.x] = tops.contains(at.x) ? std::max(tops[at.x], at.y) : at.y;
    }
    Cell best;
    int fewest = std::numeric_limits<int>::max();
    for (const auto& [x, top] : tops) {
        // The cell to be struck must be soil and still empty; otherwise the spot gets 20 faults,
        // which makes it unlikely but not impossible.
        const Shared<PlanetCell> struck = ground.TmapContrZiemia->GridCellsDict.Get(Cell(x, top) + ore);
        int faults = !struck || struck->Resource ? 20 : 0;
        for (int aside = -Ground::Aside; aside <= Ground::Aside; ++aside) {
            const auto there = tops.find(x + aside);
            const int step = there == tops.end() ? Deep : std::abs(there->second - top), weight = std::abs(aside) <= Level ? 6 : 1;
            // One cell too high at 2 columns away costs 6, three cells at 6 columns away cost 3,
            // and a missing column costs 5 * 6 = 30 near the middle.
            faults += step * weight;
            for (int down = 0; down < Deep; ++down) {
                const Cell at(x + aside, top - down);
                // Rock costs 3, a gap 2 and soil nothing. Where the column's height differs, the
                // three upper rows are left out, so that the step is not counted again as gaps or
                // rock.
                if (step == 0 || down > 2) faults += rock(at) ? 3 : earth(at) ? 0 : 2;
            }
        }
        // On a tie the leftmost spot stays, because the map goes through x in rising order. With
        // no ground the default cell is returned.
        if (faults >= fewest) continue;
        fewest = faults;
        best = {x, top};
    }
    return best;
}

// Goes column by column: what is above the wanted top is taken from the back walls and the three
// layers, and what is below it is freed of rock tiles and gathered as earth. With a top of -2,
// rows 4 to -1 are cleared and -2 to -4 filled. The filling is one call for the whole land, and
// the surface is dressed after it, when the shape is final.
static void ShapeTheLand(const Ground& wanted, GeneratorPlanety& ground, Cell middle) {
    constexpr int Highest = 4, Lowest = -4;   // cells
    const Ref<TilemapControl> rocks[] = {ground.TmapContrKamienNieRozw, ground.TmapContrKamien};
    std::vector<Cell> earth;
    for (int aside = -Ground::Aside; aside <= Ground::Aside; ++aside) {
        const int top = wanted.tops[static_cast<size_t>(aside + Ground::Aside)];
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

// The land is made like that, everybody has gone, and the view rests.
class Stage {
public:
    Stage(const Ground& wanted, Cell ore, Zasoby::ItemType kind);   // `ore`: where a piece more of it lies
    // Takes parts of a cell and scales them to world units, while Centre takes whole cells. At(0,
    // 0) is the centre of the middle's top cell, not its surface.
    Vector3 At(float along, float up) const { return earth.tilemap->CellCenter(middle) + Vector3(along, up) * ground.GridCellSize; }
    Vector3 Centre(Cell from) const { return earth.tilemap->CellCenter(middle + from); }
    Vector3 StandAt(float along) const;   // nothing grows there
    void KeepStill() const;               // each frame: nobody comes, and nothing lies about
    void Invite(const char* kind, Vector3 place, float looks, int hurt);

    // Members are initialised in the order they stand here: `captain` needs `board`, and `earth`
    // needs `ground`.
    const Ref<MyFunction> board = MyFunction::Shared();
    const Ref<Object> captain = board->Player;
    GeneratorPlanety& ground = *Place_Manager::instance->generatorPlanety;
    TilemapControl& earth = *ground.TmapContrZiemia;
    Cell middle;
    // KeepStill hides every enemy that is not in this list, so enemies have to come through
    // Invite.
    std::vector<Ref<Object>> visitors;
};

// Asks for the ground below a height one cell over the middle. Half a cell under the feet lies
// well inside the surface cell, and that cell is cleared, so a call is useful even when its result
// is dropped.
Vector3 Stage::StandAt(float along) const {
    const Vector3 place = OnTheGround(At(along, 0).x, At(0, 1).y);
    GroundLook::GiveRoom(earth.tilemap->WorldToCell(place - Vector3(0, ground.GridCellSize / 2)));
    return place;
}

void Stage::KeepStill() const {
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    view->RemoveAllTargets();
    view->MoveTo(At(0, 0.2f).XY());
    view->SetHalfHeight(9.2f);
    // A copy, because hiding an enemy may change the list.
    for (const Ref<Object>& enemy : std::vector(board->EnemyList)) {
        if (std::ranges::count(visitors, enemy) == 0) enemy->SetActive(false);
    }
    for (const Ref<Object>& loot : std::vector(board->ObiektyDoZebrania)) loot->SetActive(false);
    for (const Ref<UI_WaveTimer>& wave : FindAll<UI_WaveTimer>()) wave->object->SetActive(false);
    for (const Ref<ZwlokiAnim>& fallen : FindAll<ZwlokiAnim>()) fallen->object->SetActive(false);
}

// `looks` below 0 means left, and 0 counts as right. `hurt` is taken off the life, so 0 leaves it
// whole. A kind without a behaviour tree is accepted, but Side and Life must be there.
void Stage::Invite(const char* kind, Vector3 place, float looks, int hurt) {
    const Ref<Object>& one = visitors.emplace_back(Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), place));
    if (const Ref<BehaviourTree> mind = one->Get<BehaviourTree>()) mind->SetEnabled(false);
    one->FindChild("Side")->SetLocalEulerAngles({0, looks < 0 ? 0.0f : 180.0f, 0});
    const Ref<Life> life = one->Get<Life>();
    life->SetLife_(life->LifeT - hurt);
}

// The order matters: the lander is loaded before the land is searched, `middle` is found before At
// is used, old things go before the ground is shaped, and the lander and plants are set while the
// ground is still closed. The shaft is dug last.
Stage::Stage(const Ground& wanted, Cell ore, Zasoby::ItemType kind) {
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    LoadTheLander();
    middle = PlaceFor(ore, ground);
    for (const Ref<PomocnikPlayera>& one : FindAll<PomocnikPlayera>()) one->object->SetActive(false);
    OB_ObiektyZespamowane& objects = *Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    // Up to 25 units to each side and from 20 below upwards, with no upper limit.
    const auto near = [here = At(0, 0)](Vector3 place) { return std::fabs(place.x - here.x) <= 25 && place.y - here.y >= -20; };
    std::erase_if(*objects.ComposeObiekty, [&](const auto& one) { return near(one->Position()); });   // also of what is gone by now
    for (const Ref<ObiektZapisywalny>& thing : FindAll<ObiektZapisywalny>()) {
        if (near(thing->object->Position())) Destroy(thing->object);
    }
    ShapeTheLand(wanted, ground, middle);
    const Ref<Object> hills = FindAny<TloGenerator>()->Ridge->object;
    if (wanted.horizon != 0) hills->SetLocalPosition({wanted.horizon, hills->LocalPosition().y, hills->LocalPosition().z});
    const Vector3 lander = board->StatekPlayer->Position();
    // How far the lander's origin is above its ground, measured before the move and added again at
    // the new spot: 12.5 over ground at 11 gives 1.5.
    const float height = lander.y - OnTheGround(lander.x, lander.y).y;
    // Called for the clearing alone, in three spots across the lander's width.
    for (float bare : {-0.7f, 0.0f, 0.7f}) StandAt(wanted.lander + bare);
    board->StatekPlayer->SetPosition(StandAt(wanted.lander) + Vector3(0, height));
    for (auto [plant, along] : wanted.plants) objects.Place(Templates::Find(std::string("Planets/") + plant), plant, StandAt(along) + Vector3(0, 0.3f));

    const Ref<GenResourcWSkalach> deposits = FindAny<GenResourcWSkalach>();
    std::vector<std::pair<Cell, Zasoby::ItemType>> ores = wanted.ores;
    ores.emplace_back(ore, kind);
    for (auto [place, what] : ores) {
        const Shared<PlanetCell> cell = earth.GridCellsDict.Get(middle + place);
        if (!cell || cell->Resource) continue;
        cell->Resource = Shared<IleResourcow>::New(what, 1);
        cell->Ukryty = false;
        deposits->SpamujZasoby(deposits->AllResources->GetResourceData(what), &earth, *cell);
    }
    for (const auto& [place, deposit] : earth.ZespamowanySprajtZResourcem) {   // few, and none that the picture's edge cuts
        const Cell from = place - middle;
        if (std::ranges::find(ores, from, &std::pair<Cell, Zasoby::ItemType>::first) == ores.end()) deposit->SetActive(false);
    }
    for (const Ref<Object>& one : FindAny<Kratery>()->Zespamowane) {
        if (one && near(one->Position())) one->SetActive(false);
    }
    for (Cell dug : wanted.dug) {
        for (const Ref<TilemapControl>& layer : {ground.TmapContrKamienNieRozw, ground.TmapContrKamien, ground.TmapContrZiemia}) {
            const Shared<PlanetCell> cell = layer->GridCellsDict.Get(middle + dug);
            if (!cell) continue;
            cell->Resource = nullptr;   // or it would lie about
            layer->UsunKomorke(cell->PozycjaNaGridzie(), false);
        }
    }
}

// 180 frames of a sixtieth make three seconds. Run it before Invite, so that the visitors do not
// live through the wait.
static void Settle(const Stage& stage) {
    for (int frame = 0; frame < 3 * 60; ++frame) {   // until dust and messages are gone
        stage.KeepStill();
        Engine::Frame(1 / 60.0f);
    }
    stage.ground.object->Get<SurfaceSights>()->sights->ClearAll();
}

// "Planeta-0s-camp": he works in his mine beside the lander, an enemy keeps watch above, a beetle has crept in behind him.
void TourTurns::WorkInTheMine() {
    const Mine& mine = MineOfThisLand();
    Play(9);
    const Cell ore = mine.captain + Cell(mine.strikes, 0);
    Stage stage(mine.ground, ore, mine.strikesAt);
    stage.captain->Get<Body>()->SetPosition(stage.Centre(mine.captain).XY());
    Settle(stage);
    stage.StandAt(mine.watches.x + 0.6f * mine.watches.y);   // room for what he holds
    stage.Invite(mine.lookout, stage.StandAt(mine.watches.x), mine.watches.y, 2);
    // One cell and 0.9 units below the middle's centre, so x has to lie over a dug cell of the
    // gallery.
    stage.Invite("Robal", stage.At(mine.beetle.x, -1) - Vector3(0, 0.9f), mine.beetle.y, 1);
    stage.captain->Get<PlayerStateMenager>()->DigIkon->SetEnabled(false);
    const Cell struck = stage.middle + ore;
    // There may be no deposit, as when Stage found no soil in that cell.
    if (const auto deposit = stage.earth.ZespamowanySprajtZResourcem.find(struck); deposit != stage.earth.ZespamowanySprajtZResourcem.end()) {
        // Towards the captain: striking right moves it 0.12 to the left, striking left 0.12 to the
        // right.
        deposit->second->SetLocalPosition({-0.12f * static_cast<float>(mine.strikes), 0});   // at the hammer's head
        const Ref<SpriteRenderer> picture = deposit->second->Get<SpriteRenderer>();
        picture->sprite = Sprite::Load(mine.vein);
        picture->flipX = mine.strikes < 0;
    }
    StrikeOre(stage.Centre(ore), {static_cast<float>(mine.strikes), 0}, [&] {
        stage.KeepStill();
        if (const auto crack = stage.earth.ZespKreksy.find(struck); crack != stage.earth.ZespKreksy.end() && crack->second) crack->second->SetActive(false);
    });
}

// "Planeta-0s-fight-Rose": the captain and one of his crew shoot, and their shots are in the air.
void TourTurns::HoldTheGround() {
    // The lists differ in length and are each taken modulo their own, so the mixture changes from
    // land to land: land 5 gets Kaktus_Pink, Balon, Osmiornica and Zelek.
    static constexpr const char *OnFoot[] = {"Kaktus_Enemy", "Kaktus_Wysoki", "Kaktus_Pink"}, *InTheAir[] = {"Wasp", "Balon", "Osmiornica", "Roztocz"}, *Below[] = {"Robal", "RobalPlujacy", "Zelek"};
    const Battle& battle = BattleOfThisLand();
    Play(9);
    // Gathered before Stage hides the crew, so that one of them can be brought back below.
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    Stage stage(battle.ground, {4, -2}, Zasoby::Ruda);
    stage.captain->Get<Body>()->SetPosition(stage.StandAt(battle.captain).XY());
    Settle(stage);
    stage.captain->FindChild("Aim")->SetActive(false);
    StandBeside(crew.at(land % crew.size())->object, stage.StandAt(battle.companion).XY());
    stage.StandAt(battle.onFoot.x + 0.6f * battle.onFoot.y);   // room for what he holds
    stage.Invite(OnFoot[land % std::size(OnFoot)], stage.StandAt(battle.onFoot.x), battle.onFoot.y, 2);
    // The first looks left and has lost 1 life, the second looks right and is whole.
    for (size_t i : {0u, 1u}) stage.Invite(InTheAir[(land + i) % std::size(InTheAir)], stage.At(battle.inTheAir[i].x, battle.inTheAir[i].y), i == 0 ? -1.0f : 1.0f, static_cast<int>(1 - i));
    stage.Invite(Below[land % std::size(Below)], stage.At(battle.below.x, -1) - Vector3(0, 0.9f), battle.below.y, 0);
    // They stay through the shooting, however often they are hit.
    for (const Ref<Object>& one : stage.visitors) one->Get<DeathEffectManager>()->Niesmiertelny = true;
    Shoot(stage.visitors, [&] { stage.KeepStill(); });
}
