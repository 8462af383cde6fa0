/*
 * Turns small text maps into staged scenes inside the running game and has the captain dig or
 * shoot in them. Each turn calls Play, builds a Stage that reshapes the terrain around a level
 * spot, runs Settle for three seconds of frames, brings in its actors, and hands StrikeOre or
 * Shoot a callback that puts the scene back in order. That callback begins with KeepStill, which
 * switches off listed enemies missing from Stage::visitors, so whoever should be seen must be in
 * that list first. Places are written in cells from the stage's middle; At and Floor turn them
 * into world units.
 */
#include "game/main/TourTurns.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/animation/Skeleton.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/combat/waves/WaveSpamer.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureJetpackView2D.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/hud/bars/UI_WaveTimer.h"
#include "game/hud/PointerManager.h"
#include "game/places/landing/Fontanna.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/making/Kratery.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/making/SurfaceSights.h"
#include "game/planet/placed/OB_ObiektyZespamowane.h"
#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/planet/water/PlanetWater.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/sky/planet/TloGenerator.h"

using namespace TourTurns;

// A thing that stands in a view; none: a lamp that hangs there.
struct Thing {
    const char* picture;
    // In cells from the middle, fractions allowed. In Furnish only a thing that Swims keeps this
    // height: one that Stands is moved onto the floor below, one that Hangs up to half a cell
    // above this point.
    Vector2 at;
    float size = 1;          // below 0: mirrored
    enum Place : uint8_t { Stands, Hangs, Swims } place = Stands;
};

// A composed view of a place. Rows from three cells above its middle to three below, 13 columns: '.' the sky, '#' earth,
// 'o' a cave, and what lies in the earth: 'r' ore, 'w' water, 'g' gems, 'u' uranium. Both ends run on.
// Places count in cells from the middle.
using Land = std::array<std::string_view, 7>;
struct Ground {
    Land land;
    Vector2 lander;
    // 0 leaves the hills where the game put them, so it can't be used to ask for the place 0.
    float horizon = 0;       // which part of the farthest hills is in view
    std::vector<std::pair<const char*, Vector2>> plants = {};
    float view = 0.2f;       // the height of its middle
    // In cells, like the rest. The default lies below the lowest row ShapeTheLand touches, which
    // is -5, so a land that names no water shows none in its caves.
    float water = -9;        // of its surface
    Vector2 planet = {};     // where it hangs, 0 to 1 across and up the picture; 0: wherever it is
    std::vector<Thing> things = {};

    static constexpr int Highest = 3, Aside = 6;
    // Turns a place around the middle into a letter of the map. Row 0 is the top, so y 3 reads row
    // 0 and y -1 reads row 4; x -6 reads column 0. Outside places are clamped: x -8 reads column 0
    // as well, and y 5 reads row 0.
    char At(Cell from) const {
        const auto row = static_cast<size_t>(std::clamp(Highest - from.y, 0, 2 * Highest)), column = static_cast<size_t>(std::clamp(from.x + Aside, 0, 2 * Aside));
        // Below the map it is solid earth. The clamp alone would repeat the bottom row there, and
        // a cave or a gap in that row would go on downwards.
        return from.y < -Highest ? '#' : land[row][column];
    }
};

struct Foe {
    // OnGround, Asleep and AtRest are set onto the floor below their place; InAir and InWater stay
    // at the height that is written.
    enum Place : uint8_t { OnGround, InAir, InWater, Asleep, AtRest };
    const char* kind;
    Vector2 at;
    // Below 0 he faces left, otherwise right. Its size counts too: it scales how far ahead of him
    // the ground is cleared.
    float looks;
    // Taken off the life he comes with, so 0 leaves it whole.
    int hurt = 0;
    Place stands = OnGround;
};

struct Mine {
    Ground ground;
    Cell captain;
    int strikes;          // the side where his ore lies
    const char* vein;     // its picture
    Foe lookout, beetle;
};

// The table is built once and lives as long as the program. That matters because Stage keeps a
// reference to the Ground inside the entry, not a copy.
static const Mine& MineOfThisLand() {
    static const Mine Mines[] = {
        // A lawn with steps at both ends; his shaft leads to a gallery below it.
        {{.land = {".............", ".............", ".............", "...###o###...", "..w##oooorr#.", ".##r##g#r##w#", "#############"},
          .lander = {-2.3f, 1}, .horizon = -42, .plants = {{"Mushroom", {-1.1f, 1}}, {"Grass", {1.1f, 1}}, {"Mushroom", {3.7f, 1}}}},
         {2, -1}, 1, "ground/ore-copper-i", {"Kaktus_Enemy", {2.5f, 1}, -1, 2}, {"Robal", {-1, -1}, 1, 1}},
        // Two levels down, on the other coast; somebody hid a chest there.
        {{.land = {".............", ".............", ".............", "..####o####..", ".r###oo###w#.", "##goooooo##r#", "##gg###rr####"},
          .lander = {2.6f, 1}, .horizon = 121, .plants = {{"Mushroom", {1.3f, 1}}, {"Flower", {-1.4f, 1}}}, .view = -0.1f,
          .things = {{nullptr, {2.2f, -2}}, {"props/chest", {1.9f, -2}, 1.1f}}},
         {-3, -2}, -1, "ground/ore-gem-f", {"Zelek", {-3.1f, 1}, 1, 2}, {"Robal", {-1.3f, -2}, -1, 1}},
        // A gallery to each side.
        {{.land = {".............", ".............", ".............", "..####o####..", ".r###oooou##.", "##rooo###u###", "##w##r###w#r#"},
          .lander = {-2.6f, 1}, .horizon = -193, .plants = {{"Mushroom", {-1.2f, 1}}, {"Grass", {1.2f, 1}}, {"Mushroom", {3.5f, 1}}}, .view = -0.1f,
          .things = {{nullptr, {-2.6f, -2}}, {"props/sleeper", {-3, -2}, 1.1f}}},
         {2, -1}, 1, "ground/ore-uranium-f", {"Kaktus_Pink", {2, 1}, -1, 2}, {"Robal", {-1.7f, -2}, -1, 1}},
    };
    // There are fewer mines than lands, so they come round again: with three entries, land 4 gets
    // 4 % 3 = 1, the second one.
    return Mines[TourTurns::land % std::size(Mines)];
}

// The captain in the middle of a fight, and what everybody else does meanwhile.
struct Battle {
    struct Friend {
        Vector2 at;
        int looks;
        const char* does = nullptr;   // a state of his hands; none: he shoots
        CharacterFaceController::Expression face = CharacterFaceController::Expression::Angry;
        float since = 0.5f;           // which moment of it
    };
    Ground ground;
    Vector2 captain;
    std::vector<Friend> friends;
    std::vector<Foe> foes;   // the first one is shot at
};

// In the order of the tour's lands.
static const Battle& BattleOfThisLand() {
    using enum CharacterFaceController::Expression;
    static const Battle Battles[] = {
        // Dusk: two levels of an old mine. Their king sits before the treasure.
        {{.land = {".............", ".............", ".............", "..###o#####..", ".##oooo###w#.", "##r##oooooo##", "#rr####gg####"},
          .lander = {-2.8f, 1}, .plants = {{"Grass", {1.9f, 1}}}, .view = -0.1f,
          .things = {{nullptr, {-2.4f, -1}}, {"props/barrel", {-2.9f, -1}, 1.1f}, {nullptr, {2.65f, -2}}, {"props/chest-open", {3.2f, -2}, 1.2f}}},
         {0, -2}, {{{0.6f, 1}, 1, "Panics", Scared, 0.2f}}, {{"JellyKing", {1.95f, -2}, -1, 6}, {"Kaktus_Enemy", {3.2f, 1}, -1}}},
        // Ember: pirates hold the hill; one of them sleeps in their den below it.
        {{.land = {".............", ".............", ".......####..", ".....#######.", "..#w###ooo###", "##rr##ooooo##", "#rr#####rr###"},
          .lander = {-3.4f, 0}, .planet = {0.3f, 0.8f},
          .things = {{"pirates/fit-mast", {3.9f, 2}, 0.7f}, {nullptr, {1.1f, -1}}, {"effects/snore", {0.4f, -2.1f}, 1, Thing::Hangs}, {"effects/snore", {0.15f, -1.95f}, 1.5f, Thing::Hangs}, {"props/chest-open", {2.1f, -2}, 1.2f}, {"props/barrel", {3.1f, -2}, 1.2f}, {"pirates/balls", {3.9f, -2}, 1}, {"pirates/banner", {3.05f, -1}, 1, Thing::Hangs}}},
         {-0.8f, 1}, {{{-1.95f, 0}, 1, "Panics", Scared, 0.2f}}, {{"Heavy", {1.15f, 2}, -1, 4}, {"Kaktus_Wysoki", {0.9f, -2}, -1, 0, Foe::Asleep}}},
        // Ice: a bridge over a lake in a cave.
        {{.land = {".............", ".............", ".............", "..#########..", "##rooooooo###", "####ooooo#g##", "####ooooo####"},
          .lander = {-3.1f, 1}, .plants = {{"Grass", {1.9f, 1}}}, .view = -0.2f, .water = -1.8f, .planet = {0.91f, 0.81f},
          .things = {{nullptr, {-2, -1}}, {nullptr, {2, -1}}, {"props/chest-open", {3, -1}, 1.1f}, {"ground/crystals-cyan", {-3, -1}, 1}}},
         {0.5f, 1}, {{{-1.1f, 1}, 1}}, {{"Snowman", {3.1f, 1}, -1, 4}, {"Osmiornica", {0, -1.9f}, -1, 0, Foe::InWater}}},
        // Clay: what lives in the lake comes up between two shores.
        {{.land = {".............", ".............", ".............", "###.......###", "##w##...##r##", "#rr##...#ww##", "#############"},
          .lander = {-4.35f, 1}, .plants = {{"Mushroom", {4.5f, 1}}}, .view = 0.1f, .water = -0.8f,
          .things = {{"props/chest-open", {0.5f, -2}, 1.1f}, {"ground/crystals-cyan", {-0.6f, -2}, 0.8f}, {"places/tentacle", {-0.9f, -0.6f}, 1, Thing::Swims}, {"places/tentacle", {1, -0.55f}, -1, Thing::Swims}}},
         {-2.2f, 0}, {{{2.4f, 0}, -1, "Panics", Scared, 0.2f}}, {{"Kraken", {0, -0.92f}, -1, 8, Foe::InWater}}},
        // Lagoon: two shores, and a grotto where something sank.
        {{.land = {".............", ".............", ".............", "......#####..", "###r..##r####", "##ww..oooo#r#", "####..#######"},
          .lander = {3.2f, 1}, .plants = {{"Flower", {-4.6f, 0}}}, .view = 0, .water = -0.8f,
          .things = {{"ground/crystals-cyan", {1.4f, -2}, 0.9f}, {"props/chest-open", {2.6f, -2}, 1.1f}}},
         {0.3f, 1}, {{{1.4f, 1}, -1, "Panics", Scared, 0.2f}}, {{"DeepHunter", {-1.5f, -0.64f}, 1, 2, Foe::InWater}, {"Kaktus_Wysoki", {-3.4f, 0}, 1}}},
        // Rose: an arch of stone over the lander.
        {{.land = {".............", "....####.....", "...##..##....", "...#....#....", "#rr#w##rr#g##", "##gg##r###w##", "#gg###rr##w##"},
          .lander = {-0.5f, 0}, .view = 0.9f,
          .things = {{nullptr, {-1.9f, 0}}, {nullptr, {0.9f, 0}}}},
         {0.4f, 3}, {{{-4.2f, 0}, 1, "Rejoices", VeryHappy, 0.4f}}, {{"Balon", {4.1f, 2.1f}, -1, 2, Foe::InAir}, {"Kaktus_Pink", {3.9f, 0}, -1}}},
        // Amber: he holds the hill. Below it they play cards.
        {{.land = {".............", ".............", ".....###.....", "....#####....", "#r###ooo#w###", "##uuooooo#rr#", "#uu#######rr#"},
          .lander = {-3.6f, 0}, .planet = {0.84f, 0.76f},
          .things = {{nullptr, {0, -1}}, {"pirates/cards", {0, -2}, 1.1f}, {"props/barrel", {-2.1f, -2}, 1.1f}, {"pirates/parrot", {2.1f, -2}, 1.1f}, {"ground/hangs-stones", {-1, -1}, 1, Thing::Hangs}}},
         {0.2f, 2}, {{{3.9f, 0}, -1, "Rejoices", VeryHappy, 0.4f}}, {{"WaspQueen", {-2.8f, 2.3f}, 1, 6, Foe::InAir}, {"Kaktus_EnemyDlugi", {-1.1f, -2}, 1, 0, Foe::AtRest}, {"Kaktus_Enemy", {1.1f, -2}, -1, 0, Foe::AtRest}}},
        // Deep: a great cave, and who was there before.
        {{.land = {".............", ".............", ".............", "..##o######..", ".r##oo#ooo##.", "##roooooooo##", "##uu####gg###"},
          .lander = {1, 1}, .plants = {{"Mushroom", {3.2f, 1}}}, .view = -0.1f,
          .things = {{nullptr, {3, -1}}, {"places/totem", {3.9f, -2}, 0.8f}, {"props/chest-open", {-2.8f, -2}, 1.1f}, {"ground/hangs-stones", {0.9f, -1}, 1, Thing::Hangs}, {"ground/crystals-violet", {3.1f, -2}, 0.8f}}},
         {0.4f, -2}, {{{-1.3f, -2}, 1, "Panics", Scared, 0.2f}}, {{"GeodeCrawler", {2.2f, -2}, -1, 3}}},
    };
    // Eight battles, so lands 0 to 7 each have their own, and land 9 would get the second one
    // again.
    return Battles[TourTurns::land % std::size(Battles)];
}

// Where the ground is level for longest.
static Cell LevelPlace(const GeneratorPlanety& ground) {
    constexpr int Near = 4, Around = 7, Missing = 5;   // cells
    std::map<int, int> tops;
    for (const auto& [at, cell] : ground.GridCellsDictionary) {
        // The dictionary can hold cells without a tile, and those must not count as ground. The
        // rest raise their column's top to the highest y found.
        if (ground.TmapContrZiemia->tilemap->HasTile(at)) tops[at.x] = tops.contains(at.x) ? std::max(tops[at.x], at.y) : at.y;
    }
    Cell best;
    int fewest = std::numeric_limits<int>::max();
    for (const auto& [x, top] : tops) {
        int steps = 0;
        for (int aside = -Around; aside <= Around; ++aside) {
            const auto there = tops.find(x + aside);
            // Steps near the middle weigh six times as much. A neighbour 2 cells higher costs 12
            // at distance 3 but only 2 at distance 6; a column with no ground counts as a step of
            // 5.
            steps += (there == tops.end() ? Missing : std::abs(there->second - top)) * (std::abs(aside) <= Near ? 6 : 1);
        }
        // On a tie the earlier column stays, and as the map is sorted by x, that is the leftmost
        // one.
        if (steps >= fewest) continue;
        fewest = steps;
        best = {x, top};
    }
    return best;
}

// Makes the cell at that place plain earth, whatever it was. It writes through a reference into
// the dictionary, so a newly made cell is stored there at once.
static void Fill(GeneratorPlanety& ground, Cell at) {
    Shared<PlanetCell>& cell = ground.GridCellsDictionary[at];
    // The lookup above has just inserted an empty pointer if the place was unknown. Such a cell
    // needs its positions set before anything else uses it; a known cell has them already.
    if (!cell) {
        cell = New;
        cell->SetPozycjaNaGridzie(at);
        cell->SetPozycjaNaGridzie2D(at);
        cell->SetPozWSwiecie(ground.Grid->CellToWorld(at));
    }
    // A new list replaces the old layers, so nothing of the former ground is left beneath the one
    // layer of Ziemia.
    cell->warstwy = New;
    cell->warstwy->push_back(PlanetCell::Rodzaj::Ziemia);
    cell->Jakirodzaj = PlanetCell::Rodzaj::Ziemia;
    cell->Life = 2;
    cell->NieMoznaKopac = false;
    ground.RysujZiemie(cell);
}

// Goes over 17 columns and 11 rows around the middle, two cells beyond the map at the sides and
// the top, so the change of ground lies outside the composed part. Each cell is emptied first and
// then filled by its letter; caves are opened at the end.
static void ShapeTheLand(const Ground& wanted, GeneratorPlanety& ground, Cell middle) {
    constexpr int Beyond = 2, Lowest = -5;   // cells
    const Ref<TilemapControl> layers[] = {ground.TmapContrKamienNieRozw, ground.TmapContrKamien, ground.TmapContrZiemia};
    std::vector<Cell> earth, dug;
    for (int x = -Ground::Aside - Beyond; x <= Ground::Aside + Beyond; ++x) {
        for (int y = Ground::Highest + Beyond; y >= Lowest; --y) {
            const Cell from(x, y), at = middle + from;
            const char kind = wanted.At(from);
            for (const Ref<TilemapControl>& layer : layers) {
                if (const Shared<PlanetCell> cell = layer->GridCellsDict.Get(at)) cell->Resource = nullptr;   // or it would lie about
                layer->UsunKomorke(at, false);
            }
            // Only sky loses the wall behind it. A cave keeps it, so looking into one shows earth
            // at the back and not the sky.
            for (const Ref<Tilemap>& wall : {ground.TileDrugiPlan, ground.TileDrugiPlanMaska}) wall->SetTile(at, kind == '.' ? nullptr : ground.So_TileDrugiePlan->TilesZiemi);
            if (kind == '.') continue;
            Fill(ground, at);
            // Cave cells are filled and listed as earth too, and are remembered in a second list
            // to be dug out below.
            earth.push_back(at);
            if (kind == 'o') dug.push_back(at);
        }
    }
    ground.object->Get<GroundLook>()->Filled(earth);
    // After Filled has had the whole list, so to it the caves were earth first and are opened
    // afterwards. Dress comes last, when the shape is final.
    for (Cell at : dug) ground.TmapContrZiemia->UsunKomorke(at, false);
    ground.object->Get<SurfaceSights>()->Dress();
}

// The land is made like that, everybody has gone, and the view rests.
class Stage {
public:
    explicit Stage(const Ground& land);
    // Whole numbers give the centres of cells: {0, 0} is the centre of the top earth cell
    // LevelPlace chose, {0, 1} the centre of the cell above it.
    Vector3 At(Vector2 from) const { return earth.tilemap->CellCenter(middle) + Vector3(from) * ground.GridCellSize; }
    Vector3 Floor(Vector2 below) const;     // nothing grows there
    // 1.2 units above the floor, in world units and not in cells. Like Floor it also clears the
    // ground there.
    Vector3 StandAt(Vector2 from) const { return Floor(from) + Vector3(0, 1.2f); }
    void KeepStill() const;               // each frame: nobody comes, and nothing lies about
    void Invite(const Foe& foe);
    void Furnish() const;

    const Ref<MyFunction> board = MyFunction::Shared();
    const Ref<Object> captain = board->Player;
    // These initialisers run in the order of declaration: captain needs board, and earth needs
    // ground, so the order must stay.
    GeneratorPlanety& ground = *Place_Manager::instance->generatorPlanety;
    TilemapControl& earth = *ground.TmapContrZiemia;
    // Set in the constructor. At and everything built on it give wrong places before that.
    Cell middle;
    // Who may stay when KeepStill clears away the enemies. Invite adds to it; the turns also add
    // by hand what they make themselves.
    std::vector<Ref<Object>> visitors;

private:
    void PutOres() const;
    void TidyEdges() const;
    void ClearWall(Cell at) const;
    void HangThePlanet() const;
    // A reference, so the land must outlive the stage. The lands used here are static.
    const Ground& wanted;
};

// Casts a ray straight down and returns the point it meets. It is also called just for its side
// effect, the clearing of the cell it ends on, with the result thrown away.
Vector3 Stage::Floor(Vector2 below) const {
    constexpr float Deepest = 20;
    const Vector3 from = At(below);
    const RayHit floor = Physics::Ray(from.XY(), {0, -1}, Deepest, ContactFilter(Layers::Mask({"19_WallPlatform"}), false));
    // With no floor within reach the place itself counts as the floor, so the callers get a usable
    // point in any case.
    const Vector3 place(from.x, floor ? floor.point.y : from.y);
    // The hit lies on the border between two cells. Half a cell further down is the middle of the
    // one that carries the floor, which is the one GiveRoom should get.
    GroundLook::GiveRoom(earth.tilemap->WorldToCell(place - Vector3(0, ground.GridCellSize / 2)));
    return place;
}

// Sets the camera, then switches off what the running game may have brought in since the last
// call. It repeats all of this each time because nothing here stops the game from adding more.
void Stage::KeepStill() const {
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    view->RemoveAllTargets();
    view->MoveTo(At({0, wanted.view}).XY());
    constexpr float High = 9.2f, Wide = 7.5f;   // half of what is seen at least
    // Takes the larger of the two needs. At 16:9 the height decides and stays 9.2; on an upright
    // view with aspect 0.5 it becomes 7.5 / 0.5 = 15, so that 7.5 units to each side still fit.
    view->SetHalfHeight(std::max(High, Wide / Camera::Main()->Aspect()));
    // After the view is set, because it places things by their share of the picture.
    HangThePlanet();
    // Walks over a copy, so the loop stays sound even if an object leaves the list when it is
    // switched off. The loot below is treated the same way.
    for (const Ref<Object>& enemy : std::vector(board->EnemyList)) {
        if (std::ranges::count(visitors, enemy) == 0) enemy->SetActive(false);
    }
    for (const Ref<Object>& loot : std::vector(board->ObiektyDoZebrania)) loot->SetActive(false);
    for (const Ref<UI_WaveTimer>& wave : FindAll<UI_WaveTimer>()) wave->object->SetActive(false);
    for (const Ref<ZwlokiAnim>& fallen : FindAll<ZwlokiAnim>()) fallen->object->SetActive(false);
}

// Below 0: the water hides what is under its surface.
static void PutIntoWater(Renderer& look, int before) {
    // Expects a PlanetWater in the scene, so only lands with water may have swimmers. The order
    // counts from the water's own: foam at 1 is drawn over it, a foe at -1 behind it, and things
    // at -2 behind the foe.
    const Ref<MeshRenderer> water = FindAny<PlanetWater>()->object->Get<MeshRenderer>();
    look.sortingLayer = water->sortingLayer;
    look.order = water->order + before;
}

// Takes an enemy from the pool, stops its behaviour tree and places it by where it stands. Call it
// after Settle: the loot and the enemies that were about are gone by then, and the floor is final.
void Stage::Invite(const Foe& foe) {
    // This refers to an element of visitors, so nothing may be added to that list while it is in
    // use.
    const Ref<Object>& one = visitors.emplace_back(Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + foe.kind), At(foe.at)));
    if (const Ref<BehaviourTree> mind = one->Get<BehaviourTree>()) mind->SetEnabled(false);
    if (foe.stands == Foe::InWater) {
        // Kinematic, so gravity doesn't pull it down through the water.
        one->Get<Body>()->SetKind(BodyKind::Kinematic);
        PutIntoWater(*one->GetBelow<SkeletonRenderer>(), -1);
        const Ref<SpriteRenderer> foam = Object::Create("Foam")->Add<SpriteRenderer>();
        foam->sprite = Sprite::Load("effects/foam-collar");
        PutIntoWater(*foam, 1);
        foam->object->SetPosition(At({foe.at.x, wanted.water}));
        // The collar follows the foe's width: a collider 3.3 units wide gives a scale of 1.5.
        foam->object->SetLocalScale(one->Get<Collider>()->GetBounds().Size().x / 2.2f);
    }
    if (foe.stands != Foe::InWater && foe.stands != Foe::InAir) {
        Floor(foe.at + Vector2(0.6f * foe.looks, 0));   // room for what he holds
        // The added height is the distance from the collider's lower edge to the object's origin.
        // If the origin is 0.8 above that edge, it ends 0.8 above the floor, and the feet touch
        // it.
        one->SetPosition(Floor(foe.at) + Vector3(0, one->Position().y - one->Get<Collider>()->GetBounds().Min().y));
    }
    // Unturned figures look to the left; half a turn about the upright axis makes them look right.
    one->FindChild("Side")->SetLocalEulerAngles({0, foe.looks < 0 ? 0.0f : 180.0f, 0});
    const Ref<Life> life = one->Get<Life>();
    life->SetLife_(life->LifeT - foe.hurt);
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    if (foe.stands == Foe::AtRest) one->GetBelow<Skeleton>()->SetAttachment("gun", "");   // it leans somewhere
    if (foe.stands != Foe::Asleep) return;
    // A sleeper lies on his side. With physics still running on him, the body could fall or be
    // pushed out of this position. The position below replaces the standing one set earlier.
    one->Get<Body>()->SetSimulated(false);
    one->SetPosition(Floor(foe.at) + Vector3(0, 0.85f));
    one->SetAngle(78);
    one->GetBelow<Skeleton>()->SetAttachment("eyes", "closed");
    one->GetBelow<Skeleton>()->SetAttachment("sword", "");
}

// Of what lies and hangs in caves; ladders stay.
void Stage::ClearWall(Cell at) const {
    const GroundLook& look = *ground.object->Get<GroundLook>();
    // The neighbours to both sides too, since a picture can be wider than its cell.
    for (Cell near : {at - Cell(1, 0), at, at + Cell(1, 0)}) {
        const Ref<Tile> there = look.furniture->GetTile(near);
        if (there != look.ladderTile && there != look.ladderTopTile) look.furniture->SetTile(near, nullptr);
    }
}

// What stands touches the floor, what hangs the ceiling of its cell.
void Stage::Furnish() const {
    for (const Thing& thing : wanted.things) {
        const Vector3 place = At(thing.at), ceiling = place + Vector3(0, ground.GridCellSize / 2);
        // Before anything is put there, or the game's own furniture would show behind or through
        // it.
        ClearWall(earth.tilemap->WorldToCell(place));
        if (thing.picture == nullptr) {
            Copy(Templates::Find("Planets/CampLamp"), ceiling);
            continue;
        }
        const Ref<SpriteRenderer> look = Object::Create(thing.picture)->Add<SpriteRenderer>();
        look->sprite = Sprite::Load(thing.picture);
        look->flipX = thing.size < 0;
        look->sortingLayer = "Props_MyShip";
        look->order = thing.place == Thing::Hangs ? 0 : -2;
        look->object->SetLocalScale(std::fabs(thing.size));
        // Scale and first position come before the measuring, because the world bounds depend on
        // both.
        look->object->SetPosition(place);
        const Bounds seen = look->WorldBounds();
        // Shifts by the gap between the picture's edge and what it should touch. If it reaches
        // from 9.3 to 10.5 and the ceiling is at 11, it goes up by 0.5. A swimmer isn't moved, and
        // goes to the water's layer instead.
        if (thing.place == Thing::Swims) PutIntoWater(*look, -2);
        else look->object->SetPosition(place + Vector3(0, thing.place == Thing::Hangs ? ceiling.y - seen.Max().y : Floor(thing.at).y - seen.Min().y));
    }
}

// Nothing grows where the lower edge would cut it, and no relic is cut.
void Stage::TidyEdges() const {
    constexpr float High = 9.2f, Wide = 16.3f, Grows = 2;   // half of the picture; units
    const Vector3 view = At({0, wanted.view});
    for (int x = -Ground::Aside; x <= Ground::Aside; ++x) {
        for (int y = -Ground::Highest - 1; y <= 0; ++y) {
            // Half a cell above the centre is the cell's upper edge, where plants have their
            // roots. If that edge is less than 1 unit above the bottom of the picture, the cell is
            // cleared.
            if (At({static_cast<float>(x), static_cast<float>(y) + 0.5f}).y < view.y - High + Grows / 2) GroundLook::GiveRoom(middle + Cell(x, y));
        }
    }
    for (const Ref<Object>& one : FindAny<Kratery>()->Zespamowane) {
        const Bounds seen = one->Get<LosujSprajta>()->MySpriteRenderer->WorldBounds();
        // Left, right and lower edges count; the upper edge isn't asked about. One that fails is
        // switched off and not destroyed.
        const bool whole = seen.Min().x > view.x - Wide && seen.Max().x < view.x + Wide && seen.Min().y > view.y - High;
        if (!whole) one->SetActive(false);
    }
}

void Stage::HangThePlanet() const {
    if (wanted.planet == Vector2() || Camera::Main()->Aspect() < 1) return;   // upright, it would be cut
    for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {
        if (far->object->name != "Planet") continue;
        // The distance from the camera is kept, so the planet moves across the picture without
        // changing its depth.
        const float away = Camera::Main()->WorldToViewport(far->object->Position()).z;
        far->object->SetPosition(Camera::Main()->ViewportToWorld({wanted.planet.x, wanted.planet.y, away}));
    }
}

// Gives the cells with an ore letter their resource and lets the deposits make the picture for it.
// It reads the cells ShapeTheLand has made, so it must come after it.
void Stage::PutOres() const {
    using enum Zasoby::ItemType;
    constexpr std::pair<char, Zasoby::ItemType> Kinds[] = {{'r', Ruda}, {'w', Water}, {'g', Gems}, {'u', Uranium}};
    const Ref<GenResourcWSkalach> deposits = FindAny<GenResourcWSkalach>();
    for (int x = -Ground::Aside; x <= Ground::Aside; ++x) {
        for (int y = -Ground::Highest; y <= Ground::Highest; ++y) {
            const auto kind = std::ranges::find(Kinds, wanted.At({x, y}), &std::pair<char, Zasoby::ItemType>::first);
            const Shared<PlanetCell> cell = earth.GridCellsDict.Get(middle + Cell(x, y));
            // Deposits at the side columns and near the lower edge are left out. With the usual
            // view of 0.2 the limit is -2.4, so row -3 gets none; with a view of 0.9 it is -1.7,
            // and row -2 gets none either.
            const bool cut = std::abs(x) == Ground::Aside || static_cast<float>(y) < wanted.view - 2.6f;
            if (kind == std::end(Kinds) || !cell || cut) continue;
            cell->Resource = Shared<IleResourcow>::New(kind->second, 1);
            cell->Ukryty = false;
            deposits->SpamujZasoby(deposits->AllResources->GetResourceData(kind->second), &earth, *cell);
        }
    }
}

// The order matters throughout: the spot is chosen and the lander's height measured on the old
// ground, then the ground is reshaped, and only then are the lander, plants, ores and relics put
// on it. Settle and Furnish are left to the caller.
Stage::Stage(const Ground& land) : wanted(land) {
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    LoadTheLander();
    middle = LevelPlace(ground);
    // This is why the turns that need the crew collect it before they make a Stage.
    for (const Ref<PomocnikPlayera>& one : FindAll<PomocnikPlayera>()) one->object->SetActive(false);
    OB_ObiektyZespamowane& objects = *Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    // It takes the result of At, so middle must be known by now. Up to 25 units aside and 20 below
    // count as near; upwards there is no limit.
    const auto near = [here = At({})](Vector3 place) { return std::fabs(place.x - here.x) <= 25 && place.y - here.y >= -20; };
    std::erase_if(*objects.ComposeObiekty, [&](const auto& one) { return near(one->Position()); });   // also of what is gone by now
    for (const Ref<ObiektZapisywalny>& thing : FindAll<ObiektZapisywalny>()) {
        if (near(thing->object->Position())) Destroy(thing->object);
    }
    const Vector3 lander = board->StatekPlayer->Position();
    // How high the lander's origin is above OnTheGround, taken while the old land is still under
    // it. It is added again at the new place.
    const float height = lander.y - OnTheGround(lander.x, lander.y).y;
    ShapeTheLand(wanted, ground, middle);
    const Ref<Object> hills = FindAny<TloGenerator>()->Ridge->object;
    if (wanted.horizon != 0) hills->SetLocalPosition({wanted.horizon, hills->LocalPosition().y, hills->LocalPosition().z});
    // Clears the ground 0.7 cells to each side of the lander; StandAt below clears it under the
    // middle.
    for (float bare : {-0.7f, 0.7f}) Floor(wanted.lander + Vector2(bare, 0));
    board->StatekPlayer->SetPosition(StandAt(wanted.lander) + Vector3(0, height));
    // 1.5 units above the floor in all: 1.2 from StandAt and 0.3 here.
    for (auto [plant, from] : wanted.plants) objects.Place(Templates::Find(std::string("Planets/") + plant), plant, StandAt(from) + Vector3(0, 0.3f));
    PutOres();
    const Ref<Kratery> buried = FindAny<Kratery>();
    // The same land gets the same number each time, and other lands another: land 2 gives 7 * 2 +
    // 3 = 17. It must come before TidyEdges, which goes through these relics.
    buried->SpamujKratery(7 * static_cast<int>(TourTurns::land) + 3);
    TidyEdges();
    // Not every planet has water. Where there is some, its surface moves to the height the land
    // asks for.
    if (const Ref<PlanetWater> water = FindAny<PlanetWater>()) water->object->SetPosition({water->object->Position().x, At({0, wanted.water}).y, 0});
}

// Runs 180 frames, three seconds of game time, with KeepStill before each of them. No visitor is
// there yet, so the enemies the game sends meanwhile are switched off.
static void Settle(const Stage& stage) {
    for (int frame = 0; frame < 3 * 60; ++frame) {   // until dust and messages are gone
        stage.KeepStill();
        Engine::Frame(1 / 60.0f);
    }
    stage.ground.object->Get<SurfaceSights>()->sights->ClearAll();
    // Once, after the frames, so the things are placed in a land that has come to rest.
    stage.Furnish();
}

// The captain stands there, and doesn't aim yet.
static void SettleAt(const Stage& stage, Vector2 place) {
    stage.captain->Get<Body>()->SetPosition(place);
    Settle(stage);
    stage.captain->FindChild("Aim")->SetActive(false);
}

// "Planeta-0s-camp": he works in his mine beside the lander, an enemy keeps watch above, a beetle has crept in behind him.
void TourTurns::WorkInTheMine() {
    const Mine& mine = MineOfThisLand();
    Play(9);
    // The cell beside the captain, on the side he strikes. In the first mine he is at {2, -1} and
    // strikes to the right, so it is {3, -1}, which the map marks with 'r'. A new mine must keep
    // these three in agreement.
    const Cell ore = mine.captain + Cell(mine.strikes, 0);
    Stage stage(mine.ground);
    stage.captain->Get<Body>()->SetPosition(stage.earth.tilemap->CellCenter(stage.middle + mine.captain).XY());
    Settle(stage);
    stage.Invite(mine.lookout);
    stage.Invite(mine.beetle);
    stage.captain->Get<PlayerStateMenager>()->DigIkon->SetEnabled(false);
    const Cell struck = stage.middle + ore;
    // There is a picture only if PutOres put a deposit there. Without one the digging goes on and
    // just this dressing is skipped.
    if (const auto deposit = stage.earth.ZespamowanySprajtZResourcem.find(struck); deposit != stage.earth.ZespamowanySprajtZResourcem.end()) {
        // Against the striking side, so the vein moves a little towards him: to the left when he
        // strikes to the right.
        deposit->second->SetLocalPosition({-0.12f * static_cast<float>(mine.strikes), 0});   // at the hammer's head
        const Ref<SpriteRenderer> picture = deposit->second->Get<SpriteRenderer>();
        picture->sprite = Sprite::Load(mine.vein);
        picture->flipX = mine.strikes < 0;
    }
    StrikeOre(stage.earth.tilemap->CellCenter(struck), {static_cast<float>(mine.strikes), 0}, [&] {
        stage.KeepStill();
        // Looked up anew each time, because a crack may come into being while he digs.
        if (const auto crack = stage.earth.ZespKreksy.find(struck); crack != stage.earth.ZespKreksy.end() && crack->second) crack->second->SetActive(false);
    });
}

// He stays in that moment of what he does.
static void Pose(const Object& one, const Battle::Friend& role) {
    const Ref<CharacterAnimationController> body = one.Get<CharacterAnimationController>();
    const Ref<PlayerWeapon> gun = one.Get<PlayerWeapon>();
    gun->HideGun();
    gun->SetEnabled(false);
    one.FindChild("Gun")->SetActive(false);
    // Switched off before the direction is set by hand below, or the controller could turn him
    // again by itself.
    body->UpdateDirectionB = false;
    body->SetKierunek(role.looks);
    // The reverse of the enemies: this figure looks right when it isn't turned.
    body->container->SetLocalEulerAngles({0, role.looks > 0 ? 0.0f : 180.0f, 0});
    one.GetBelow<Animator>()->Play("Idle", 0, 0.3f);   // his eyes are open
    // On the layer above the idle pose, so the body keeps standing while the hands do their part.
    one.GetBelow<Animator>()->Play(role.does, FigureLayer::Work, role.since);
    one.GetBelow<CharacterFaceController>()->PlayReaction(role.face, 1);
}

constexpr float Soon = 3.3f;   // units: his shot is seen before it meets somebody near

// "Planeta-0s-fight-Rose": the captain shoots, and his shot is in the air.
void TourTurns::HoldTheGround() {
    const Battle& battle = BattleOfThisLand();
    Play(9);
    // Before the Stage, which switches these objects off.
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    Stage stage(battle.ground);
    const Vector2 place = stage.StandAt(battle.captain).XY();
    // Friends without a state are left out, so they go on shooting by themselves. The index must
    // be the same here and in the placing below, or the one who is posed isn't the one who was
    // placed.
    const auto stay = [&] {
        stage.KeepStill();
        for (size_t i = 0; i < battle.friends.size(); ++i) {
            if (battle.friends[i].does) Pose(*crew.at((land + i) % crew.size())->object, battle.friends[i]);
        }
    };
    SettleAt(stage, place);
    for (size_t i = 0; i < battle.friends.size(); ++i) {
        // The land shifts the choice, so the lands show different people: with four in the crew,
        // land 5 puts the second one in the first role.
        const Ref<Object>& one = crew.at((land + i) % crew.size())->object;
        StandBeside(one, stage.StandAt(battle.friends[i].at).XY());
    }
    for (const Foe& foe : battle.foes) stage.Invite(foe);
    // The first foe of the battle is also the first visitor, as they are invited in order. The
    // others are there to be seen.
    Shoot({stage.visitors.front()}, stay, Soon);
}

// "Planeta-0s-siege-Clay": a pirate ship hangs over the lander, and burns already.
void TourTurns::HoldOffAShip() {
    static const Ground Land = {
        .land = {".............", ".............", ".............", "####.......##", "#############", "###rr#ooow###", "####r########"},
        .lander = {-4, 1}, .plants = {{"Mushroom", {0.6f, 0}}}, .view = 0.45f, .planet = {0.4f, 0.74f},
        .things = {{nullptr, {1, -2}}, {"places/hen", {0.1f, -2}, 1.1f}, {"effects/snore", {0.5f, -2.1f}, 1, Thing::Hangs}, {"props/chest-open", {1.9f, -2}, 1.1f}}};
    constexpr Vector2 Captain(-1.1f, 0), Ship(1.9f, 1.75f);
    constexpr int Seed = 7;
    Play(9);
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    Stage stage(Land);
    const Vector2 stand = stage.StandAt(Captain).XY();
    SettleAt(stage, stand);
    // The root goes 10 units below the wanted spot; the hull that is seen is a child of it.
    const Ref<Object> ship = Copy(Templates::Find("Pirates/SkyShip"), stage.At(Ship) - Vector3(0, 10));
    GenerujStatek& maker = *ship->GetBelow<GenerujStatek>();
    maker.Prepare(Seed, {10, 8}, 12, 8);
    maker.GenerujStatekF();
    const Ref<Object> hull = ship->FindChild("Body");
    // The blocks exist only after GenerujStatekF. Each has to be a visitor, or KeepStill could
    // switch it off and leave holes in the ship.
    for (const Statek2D::Block& block : hull->Get<Statek2D>()->ZajetePozycje) {
        stage.visitors.push_back(block.object);
        PointerManager::instance->RemovePointer(block.object);
    }
    hull->SetLocalScale(0.41f);   // all of it is in view
    const Thing damage[] = {{"effects/puff-dark-b", {3.05f, 2.95f}, 1.5f}, {"effects/puff-dark", {2.75f, 2.7f}, 1.3f}, {"effects/fire-3", {2.5f, 2.35f}, 0.8f}, {"effects/bang-2", {1.05f, 1.3f}, 0.7f}};
    for (const Thing& thing : damage) {
        const Ref<SpriteRenderer> look = Object::Create(thing.picture)->Add<SpriteRenderer>();
        look->sprite = Sprite::Load(thing.picture);
        look->sortingLayer = "Postacie";
        look->lit = false;
        look->object->SetLocalScale(thing.size);
        // Set straight where it is written, without looking for a floor or a ceiling, since it
        // belongs to the ship in the air.
        look->object->SetPosition(stage.At(thing.at));
    }
    stage.Invite({"Kaktus_Enemy", {3.5f, 0}, -1, 2});
    const Battle::Friend witness{{-2.75f, 1}, 1, "Panics", CharacterFaceController::Expression::Scared, 0.2f};
    if (!crew.empty()) StandBeside(crew.front()->object, stage.StandAt(witness.at).XY());
    // The whole list goes in as targets, the ship's blocks and the enemy on the ground too.
    Shoot(stage.visitors, [&] {
        stage.KeepStill();
        stage.captain->Get<Body>()->SetPosition(stand);
        if (!crew.empty()) Pose(*crew.front()->object, witness);
    }, Soon);
}

// It winds up its shaft, bends over and looks down at him.
static void Rear(const SegmentedWorm2D& worm, Vector2 shaft) {
    constexpr float Neck = 2.6f, Bend = 2.7f, Turned = 2.5f, Winds = 0.45f;   // units: where it begins to bend, and how wide; radians; 1/unit
    const auto pose = [&](const Object& part, float fromHead) {
        // The arc is 2.5 * 2.7 = 6.75 units long. Closer to the head than that, along is positive
        // and gives the angle on the arc; further back it is negative and gives the phase of the
        // waves. The other of the two is then 0.
        const float along = Turned * Bend - fromHead, turned = std::max(along, 0.0f) / Bend, below = Winds * std::min(along, 0.0f);
        const Ref<Body> body = part.Get<Body>();
        body->SetKind(BodyKind::Kinematic);
        body->SetVelocity({});
        // The head comes out at about {-4.86, 4.22} from the shaft, a part 6.75 behind it at {0,
        // 2.6}, where the bend begins, and one 10 behind it at {0.89, -0.65}. The waves swing
        // between 0 and 2 units to the right.
        body->SetPosition(shaft + Vector2(1 - std::cos(below) + Bend * (std::cos(turned) - 1), Neck + Bend * std::sin(turned) + below / Winds));
        // The direction of the curve at that point, towards the head, so neighbouring parts line
        // up without a kink.
        body->SetAngle(AngleOf({Winds * std::sin(below) - std::sin(turned), std::cos(turned)}));
    };
    pose(*worm.object, 0);
    // The head has distance 0, so the first part behind it is one spacing away.
    for (size_t i = 0; i < worm.Parts().size(); ++i) pose(*worm.Parts()[i]->object, worm.linkSpacing * static_cast<float>(i + 1));
}

// "Planeta-0s-boss": he has woken a fountain, and shoots at what came out of the ground.
void TourTurns::MeetTheBoss() {
    static const Ground Land = {
        .land = {".............", ".............", ".............", "#######oo##..", "##ooo#goo#u##", "#rr##rooog#rr", "####ooooo####"},
        .lander = {-4.2f, 1}, .view = 0.7f, .planet = {0.87f, 0.84f},
        .things = {{"ground/sight-wreck", {3.6f, 1}, 1.2f}, {nullptr, {-3, -1}}, {"props/sleeper", {-3.9f, -1}, 1.1f}, {"props/chest", {-2, -1}, 1.1f}}};
    constexpr Vector2 Shaft(1.6f, 0.5f), Captain(-1.6f, 1);
    constexpr int Patience = 25 * 60;   // frames
    Play(6);
    DataCr::instance->InstDataKlas->Level = 6;   // from here on it is fully grown
    // No other wave should start while the fountain is waited for.
    for (const Ref<WaveSpamer>& others : FindAll<WaveSpamer>()) others->SetEnabled(false);
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    Stage stage(Land);
    const Vector2 stand = stage.StandAt(Captain).XY();
    SettleAt(stage, stand);
    const Ref<Fontanna> fountain = Copy(Templates::Find("Planets/Fountain"), stage.Floor({3.8f, 1}) - Vector3(3, 0))->Get<Fontanna>();
    fountain->Aktywowana();
    // A reference to the fountain's own list, so the loop below sees it fill.
    const std::vector<Ref<Object>>& bosses = fountain->Bosses->ListaZesp;
    // At most 1500 frames, 25 seconds. KeepStill is left out on purpose here: it would switch off
    // an enemy that isn't among the visitors yet. If nobody comes, the turn ends without a shot.
    for (int frame = 0; frame < Patience && bosses.empty(); ++frame) Engine::Frame(1 / 60.0f);
    if (bosses.empty()) return;
    for (const Ref<SpriteRenderer>& part : fountain->object->GetAllBelow<SpriteRenderer>()) part->SetEnabled(false);   // the wreck is there
    // Before the first KeepStill that follows, which would otherwise take the boss away.
    stage.visitors = bosses;
    PointerManager::instance->RemovePointer(bosses[0]);
    const Ref<SegmentedWorm2D> worm = bosses[0]->GetBelow<SegmentedWorm2D>();
    // Its own movement stops, because Rear sets each part by hand from now on.
    if (worm) worm->SetEnabled(false);
    const Battle::Friend witness{{-2.95f, 1}, 1, "Panics", CharacterFaceController::Expression::Scared, 0.2f};
    if (!crew.empty()) StandBeside(crew.front()->object, stage.StandAt(witness.at).XY());
    for (const Ref<TrigerPocisk>& old : FindAll<TrigerPocisk>()) old->object->SetActive(false);
    // A boss without a worm is still shot at, as the object itself, and is simply not posed.
    Shoot({worm ? worm->object : bosses[0]}, [&] {
        stage.KeepStill();
        stage.captain->Get<Body>()->SetPosition(stand);
        if (worm) Rear(*worm, stage.At(Shaft).XY());
        if (!crew.empty()) Pose(*crew.front()->object, witness);
    }, Soon);
}

// "Planeta-0s-leap": a mech leaps over a gorge, up to him.
void TourTurns::SeeALeap() {
    static const Ground Land = {
        .land = {".............", ".............", ".............", "#####...#####", "#rr##...#oo##", "##r#####r##w#", "#############"},
        .lander = {-4.3f, 1}, .plants = {{"Mushroom", {4.6f, 1}}}, .view = 0.3f, .water = -0.1f, .planet = {0.86f, 0.72f},
        .things = {{"ground/sight-bones", {3.5f, -1}, 0.85f}, {"ship/duck", {0.9f, -0.13f}, 1.7f, Thing::Swims}, {"effects/puff-dust", {1.75f, 1}, 0.9f}, {"effects/puff-dust-b", {2.1f, 1}, 0.6f}}};
    constexpr Vector2 Captain(-2.4f, 1), Leaps(0.3f, 1.75f);
    Play(9);
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    Stage stage(Land);
    const Vector2 stand = stage.StandAt(Captain).XY();
    stage.captain->Get<Body>()->SetPosition(stand);
    stage.Floor(Captain - Vector2(0.6f, 0));   // room for his scarf
    Settle(stage);
    stage.captain->FindChild("Aim")->SetActive(false);
    const Ref<Object> mech = stage.visitors.emplace_back(Pools::Get("P").Take(Templates::Find("Mechs/Scout"), stage.At(Leaps)));
    mech->Get<CreatureQztGroundAi2D>()->SetAutonomous(false);
    // The mech's target is a separate object and must be listed too. It goes in last, because the
    // last visitor is what Shoot gets below.
    stage.visitors.push_back(mech->Get<CreatureQztEnemyBridge>()->Target());
    mech->FindChild("Cable")->SetActive(false);   // it would tangle
    const Ref<ProceduralCreature2D> body = mech->Get<ProceduralCreature2D>();
    const Ref<CreatureJetpackView2D> engines = mech->Get<CreatureJetpackView2D>();
    // The view no longer updates by itself; the callback calls ApplyView, so the pods still follow
    // the body.
    engines->SetEnabled(false);   // they burn all the time
    engines->showDemoExhaust = false;
    for (const CreatureJetPod2D& pod : engines->pods) {
        // A child of the nozzle, so it moves and turns along with the pod.
        const Ref<SpriteRenderer> flame = Object::Create("Flame", pod.nozzle)->Add<SpriteRenderer>();
        flame->sprite = Sprite::Load("effects/fire-1");
        flame->order = 24;
        flame->lit = false;
        flame->object->SetLocalScale(0.26f);
        flame->object->SetLocalEulerAngles({0, 0, 180});
    }
    body->SetAimTarget(stage.captain);
    const Battle::Friend witness{{3.3f, 1}, -1, "Panics", CharacterFaceController::Expression::Scared, 0.2f};
    if (!crew.empty()) StandBeside(crew.front()->object, stage.StandAt(witness.at).XY());
    Shoot({stage.visitors.back()}, [&] {
        stage.KeepStill();
        stage.captain->Get<Body>()->SetPosition(stand);
        for (const Ref<TrigerPocisk>& shot : FindAll<TrigerPocisk>()) {
            // Anything further than Soon from the captain is switched off before it can reach the
            // mech.
            if (Distance(shot->object->Position().XY(), stand) > Soon) shot->object->SetActive(false);   // who is hit flashes white
        }
        body->SetFacing(-1);
        engines->ApplyView(true);
        // Measured once, before either part moves. Both parts get the same shift, so the body
        // returns to its mark and keeps its shape; if it has sunk by 0.2, both rise by 0.2.
        const Vector2 back = stage.At(Leaps).XY() - body->Position();
        for (const Ref<Body>& part : {body->Rear, body->Front}) {
            part->SetPosition(part->Position() + back);
            part->SetVelocity({});
        }
        for (ProceduralLeg2D& leg : body->Legs) {
            leg.Release();
            // Both positions get the same point, so no movement is left between them. Legs with a
            // side below 0 trail behind to the right or left as written, at {-2.9, -2.1} from the
            // mark, the others hang at {0.9, -3.7}, in units.
            leg.position = leg.previous = stage.At(Leaps).XY() + (leg.side < 0 ? Vector2(-2.9f, -2.1f) : Vector2(0.9f, -3.7f));
        }
        if (!crew.empty()) Pose(*crew.front()->object, witness);
    }, Soon);
}
