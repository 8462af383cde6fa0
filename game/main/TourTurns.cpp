/*
 * Brings the running game into one chosen moment, such as a fight, a fire or a shop full of
 * customers, and leaves it there. Take looks a word up in a table and runs the function beside it,
 * which steps frames, moves the captain, spawns enemies or crew and feeds input. The functions
 * reach the game through its singletons and scene searches, so frames must often pass first, until
 * the objects they look for exist. `land` varies the planet visits in a repeatable way, and
 * `composed` picks between two kinds of fight. Held keys, buttons and touches stay held on return,
 * so the game carries on with them.
 */
#include "game/main/TourTurns.h"

#include <algorithm>
#include <array>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/Canvas.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/FigureLayer.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/devtools/EnemiesShow.h"
#include "game/devtools/LaterGame.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/devtools/timeloop/Player.h"
#include "game/devtools/timeloop/TimeLoopManager.h"
#include "game/devtools/timeloop/Trajectory.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/fights/LaserTraps.h"
#include "game/interiors/Room.h"
#include "game/map/route/MapRoute.h"
#include "game/map/UI_Space.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/placed/OB_ObiektyZespamowane.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/planet/water/PlanetWater.h"
#include "game/save/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/events/ShipEventHUD.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/plants/PlantWater.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/rooms/WorkSpot.h"
#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/CzyStacNaBudowanie.h"
#include "game/sky/space/MyShipSpaceBackdrop.h"

using namespace TourTurns;

// Blocks the caller while the game advances by seconds * 60 fixed steps. This is game time,
// however long the steps take to compute; zero or a negative number steps nothing.
void TourTurns::Play(int seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) Engine::Frame(1 / 60.0f);
}

static LayerMask Ground() { return Layers::Mask({"19_WallPlatform"}); }

// Where the planet's water is widest.
static void FallIntoTheLake() {
    // One column is tested per unit of x, with circles of radius 1.5.
    constexpr float Step = 1, Around = 1.5f;
    Play(8);
    const Ref<PlanetWater> water = FindAny<PlanetWater>();
    const Bounds planet = GridManager::instance->GetBounds();
    const ContactFilter ground(Ground());
    // If no column is open, `middle` is still the planet's centre and he is dropped there.
    float widest = 0, middle = planet.center.x, open = 0;
    for (float x = planet.Min().x; x < planet.Max().x; x += Step) {
        // The two circles touch the water line from above and from below. Both must be clear of
        // ground, so a column counts only with 3 units of air over it and 3 units of depth under
        // it.
        const bool free = !Physics::OverlapCircle({x, water->SurfaceY() + Around}, Around, ground) && !Physics::OverlapCircle({x, water->SurfaceY() - Around}, Around, ground);
        // Length of the current unbroken run of open columns; a single blocked column starts it
        // again from 0.
        open = free ? open + Step : 0;
        // Of two runs of equal length the first one stays chosen.
        if (open <= widest) continue;
        widest = open;
        // x is the newest column of the run, so half its length leads back to the middle: open
        // columns at 10, 11, 12 and 13 give open = 4 and middle = 11.
        middle = x - open / 2;
    }
    // Two units above the surface, so that he falls in rather than starting under water.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition({middle, water->SurfaceY() + 2});
}

// "Planeta-2s-cave": where the ground leaves most room.
static void ExploreACave() {
    constexpr float Step = 1.5f, Widest = 8, Least = 1.2f;
    Play(7);
    const ContactFilter ground(Ground());
    const Tilemap& walls = *GeneratorPlanety::instance->TileDrugiPlan;
    const Bounds planet = GridManager::instance->GetBounds();
    // The planet's centre is the answer if no point has even the least room.
    Vector2 best = planet.center.XY();
    float room = Least;
    for (float x = planet.Min().x; x < planet.Max().x; x += Step) {
        for (float y = planet.Min().y; y < planet.Max().y; y += Step) {
            // `room` is never reset, so a later point must be clear at the radius the best one has
            // already reached before it can replace it. At one point the radius grows in steps of
            // 0.375 until ground is touched or 8 is reached. Only points with a tile in
            // TileDrugiPlan count, which leaves out the open sky.
            while (room < Widest && walls.HasTile(walls.WorldToCell({x, y})) && !Physics::OverlapCircle({x, y}, room, ground)) {
                room += Step / 4;
                best = {x, y};
            }
        }
    }
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(best);
}

// "MyShip-4s-flight": the whole ship from outside, when the first rocks have come near.
static void LookAtTheShip() {
    Play(14);
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
}

// Loads just what is lacking: a rack that takes 20 and holds 13 gets 7, and a full one gets 0.
static void Fill(Pulki& rack) { rack.ZaladujTowarNaPulke(rack.MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - rack.IleMamTowaru()); }

// "MyShip-goods": the storeroom is full, and he fills his hands.
static void FillTheStores() {
    Play(2);
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        Pulki& rack = *shelf->PulkaSkrypt;
        if (rack.MagazynNaStatku) Fill(rack);
        // He stands at the fuel rack. With several of them, the last in the list decides.
        if (rack.MagazynNaStatku && rack.CoPrzyjmujeNaPulke == Zasoby::Fuel) MyFunction::Shared()->Player->SetPosition(shelf->object->Position());
    }
}

// "MyShip-600s-vine": he keeps the vine watered all the time; "-dry": there is no water.
static Ref<RoomPlantGrowth> StandAtTheVine(int water) {
    Play(2);
    // Water is only ever added. With 0 the stores keep what they have.
    if (water > 0) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, water);
    const auto plants = FindAll<RoomPlantGrowth>();
    // The result is used without a test for "not found", so some plant in the scene must have a
    // root seed.
    const Ref<RoomPlantGrowth> vine = *std::ranges::find_if(plants, [](const Ref<RoomPlantGrowth>& one) { return one->HasRootSeed(); });
    // The offset puts him one unit beside the seed's cell and half a unit above it, not inside it.
    MyFunction::Shared()->Player->SetPosition(vine->GetNodePosition(vine->GetSeedCellIndex()) + Vector3(1, 0.5f));
    return vine;
}

// "MyShip-1s-burnt", "MyShip-1s-cut": what fire and scissors do to a vine of six minutes.
static void HurtTheVine(bool fire) {
    const Ref<RoomPlantGrowth> vine = StandAtTheVine(60);
    Play(360);
    // The cut needs no more than this one button press, made while he still stands at the vine;
    // what follows is for the fire alone.
    if (!fire) return DropButtonManager::instance->OnClick();
    const std::vector<int>& grown = vine->State().OccupiedCells;
    // The scorch rises along the order of the occupied cells: with 10 of them it runs 0, 0.1, 0.2
    // up to 0.9, so the vine shows each stage from unharmed to nearly burnt.
    for (size_t i = 0; i < grown.size(); ++i) vine->SetFireScorch(grown[i], static_cast<float>(i) / static_cast<float>(grown.size()));
    vine->RefreshFireScorchVisuals();
}

// "Planeta-2s-ore": four pieces hang on his lines.
static void TowOre() {
    Play(8);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // He is moved before the ore is made, because the pieces are placed relative to him: 0.4
    // apart, from 1 to 2.2 units to his right.
    captain->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(15, 4));
    for (float aside : {1.0f, 1.4f, 1.8f, 2.2f}) Pools::Get("P").Take(Templates::Find("Props/Ore"), captain->Position() + Vector3(aside, 0.5f));
}

// "Weapons-1s-laser": the captain fires his laser into the swarm. On a phone it does so by itself.
static void ShootTheSwarm() {
    Play(1);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->Get<Body>()->SetPosition({-13, 1.3f});
    captain->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Laser"), 30);
    // With touch controls it ends here. The weapon is in his hands by now, and no pointer or
    // button is needed.
    if (!ControlSystemManager::UsesKeyboardMouse(ControlSystemManager::Instance->ActiveControlType)) return;
    // The aim below is a point on the screen, worked out from where captain and camera are. This
    // second lets the move take effect first.
    Play(1);
    Input::PointerMovedTo(Camera::Main()->WorldToScreen(captain->Position() + Vector3(-5, 2)).XY());
    // The button is not released here, so he goes on firing after the return.
    Input::MouseChanged(MouseButton::Left, true);
}

// The pointer gets a screen position, which fits the world point only for the camera's present
// view. Whoever wants to stay on a target must call this again as things move.
static void PointAt(Vector3 place) { Input::PointerMovedTo(Camera::Main()->WorldToScreen(place).XY()); }

// On a phone: his thumb pushes the stick, by -1 to 1 to each side.
static void Steer(Vector2 way) {
    constexpr Vector2 Thumb(175, 170);
    constexpr float Reach = 60;
    // The finger goes down once, and later calls only drag it. It is never lifted here, so the
    // last direction holds until the next call; a zero vector brings the thumb back to the middle.
    if (Input::RawTouches().empty()) Input::TouchBegan(1, Thumb);
    // Straight down, (0, -1), moves the thumb from (175, 170) to (175, 110).
    Input::TouchMoved(1, Thumb + way * Reach);
}

Vector3 TourTurns::OnTheGround(float x, float about) {
    constexpr float Above = 7, Deepest = 20;
    // The ray starts 7 above `about` and is 20 long, so it finds ground from 7 above to 13 below:
    // for about = 10, between 17 and -3.
    const RayHit ground = Physics::Ray({x, about + Above}, {0, -1}, Deepest, ContactFilter(Ground(), false));
    // A hit gives a place 1.2 above the ground, to stand a figure on. Without a hit the given
    // height comes back unchanged, so the caller always has a usable place.
    return {x, ground ? ground.point.y + 1.2f : about};
}

// Beside the lander, where the ground is as high as below it.
static Vector3 BesideTheLander() {
    const Vector3 lander = MyFunction::Shared()->StatekPlayer->Position();
    // The right side is preferred: this first place stays unless another is clearly more level
    // with the lander.
    Vector3 best = OnTheGround(lander.x + 4, lander.y);
    for (float aside : {4.5f, -4.0f, -4.5f}) {
        const Vector3 place = OnTheGround(lander.x + aside, lander.y);
        // Another place must be better by more than half a unit. If the first is 2 off the
        // lander's height, one that is 1.7 off changes nothing, while one that is 1.2 off is
        // taken.
        if (std::fabs(place.y - lander.y) < std::fabs(best.y - lander.y) - 0.5f) best = place;
    }
    return best;
}

void TourTurns::LoadTheLander() {
    const int luck = static_cast<int>(land);
    // The cargo follows from `land` alone, so the same planet shows the same hold: land = 2 gives
    // 20 Ruda, 8 Water and 49 Coins.
    const std::pair<Zasoby::ItemType, int> hold[] = {{Zasoby::Ruda, 14 + 3 * luck}, {Zasoby::Water, 6 + luck % 3}, {Zasoby::Coins, 31 + 9 * luck}};
    for (auto [kind, amount] : hold) GameMenager::instance->MagazynStatkuOB->Dodanie(kind, amount);
}

// The captain on a planet where he has been for a while: nothing can end his visit any more, though he has a few scratches.
static Ref<Object> BeOutThere() {
    // Between 6 and 8 seconds, depending on `land`. With land = 4 it is 7 seconds, he loses 4
    // points of life, and one companion stays with him.
    Play(6 + static_cast<int>(land % 3));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // Set before any enemies are brought to him, so that a lost fight can't end the scene early.
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    captain->Get<Life>()->LifeT -= static_cast<int>(land % 5);
    LoadTheLander();
    const std::vector<Ref<PomocnikPlayera>> companions = FindAll<PomocnikPlayera>();
    // The first companion always stays, and the second one too when `land` is odd.
    for (size_t i = 1 + land % 2; i < companions.size(); ++i) companions[i]->object->SetActive(false);   // they stayed aboard
    return captain;
}

// A shaft with a gallery, where the ground near him is level and soft.
static void DigAMine(Vector3 near) {
    // Cells relative to the top of the shaft: one cell in the surface row, and below it a gallery
    // of four, from one cell left of the shaft to two cells right.
    constexpr Cell Mine[] = {{0, 0}, {0, -1}, {-1, -1}, {1, -1}, {2, -1}};
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    const Cell feet = earth.tilemap->WorldToCell(near - Vector3(0, GridManager::instance->tileSize));
    // Tried at 2, 3 and 4 cells to the right. The first fit is dug; if none fits, the ground stays
    // as it is.
    for (int aside : {2, 3, 4}) {
        const auto at = [&](Cell dug) { return feet + Cell(aside, 0) + dug; };
        // Soft means that the cell exists, that its last layer is the kind this tilemap holds, and
        // that it is mossy exactly when it lies in the surface row. A mossy cell further down
        // therefore rules the spot out, as does a bare one on top.
        const auto soft = [&](Cell dug) {
            const Shared<PlanetCell> cell = earth.GridCellsDict.Get(at(dug));
            return cell && cell->warstwy->back() == earth.JakiRodzaj && GroundLook::Mossy(at(dug)) == (dug.y == 0);
        };
        // The surface cells beside the shaft are tested as well, though they aren't dug: they are
        // the gallery's roof. All tests come before the first removal, so a spot that fails is
        // left whole.
        if (!std::ranges::all_of(Mine, soft) || !soft({-1, 0}) || !soft({1, 0}) || !soft({2, 0})) continue;
        for (Cell dug : Mine) {
            earth.GridCellsDict.Get(at(dug))->Resource = nullptr;   // or it would lie about
            earth.UsunKomorke(at(dug), false);
        }
        return;
    }
}

// Holds the fire until a shot is well on its way: further than 1.8 units from the captain and
// nearer than `arrives`. It runs at least 25 frames even if a shot is there earlier, and gives up
// after 240. `stay` runs before every frame, for callers who must keep somebody in place.
void TourTurns::Shoot(const std::vector<Ref<Object>>& at, const std::function<void()>& stay, float arrives) {
    constexpr int Patience = 240, Least = 25;         // frames
    constexpr float Leaves = 1.8f;                    // units from him
    // A copy from the start, so shots are measured from where he stood then, even if he is pushed
    // away meanwhile.
    const Vector3 him = MyFunction::Shared()->Player->Position();
    const auto flies = [&](const Ref<TrigerPocisk>& shot) {
        const float way = Distance(shot->object->Position().XY(), him.XY());
        return way > Leaves && way < arrives;
    };
    for (int frame = 0; frame < Patience && (frame < Least || std::ranges::none_of(FindAll<TrigerPocisk>(), flies)); ++frame) {
        stay();
        // The list is an order of preference: the first enemy that still exists and is active is
        // the target, and the next one takes over when it falls.
        const auto target = std::ranges::find_if(at, [](const Ref<Object>& enemy) { return enemy && enemy->Active(); });
        if (!Engine::IsPhone() && target != at.end()) {   // there it shoots by itself
            // Aimed anew each frame, since both the enemy and the camera may have moved.
            PointAt((*target)->Position());
            Input::MouseChanged(MouseButton::Left, true);
        }
        Engine::Frame(1 / 60.0f);
    }
}

// Brings a companion to a place and keeps him there. His behaviour tree is switched off before the
// agent gets its place, or it could send him elsewhere.
void TourTurns::StandBeside(const Ref<Object>& companion, Vector2 place) {
    companion->SetActive(true);
    companion->Get<BehaviourTree>()->SetEnabled(false);
    companion->Get<PathAgent>()->StayAt(place);
    companion->Get<PathAgent>()->Rest();
}

// "Planeta-0s-fight": beside the lander, some of those who come to such places have found him, and he shoots.
static void Fight() {
    static constexpr const char *Walking[] = {"Zelek", "RobalPlujacy"}, *Flying = "Wasp";
    const Ref<Object> captain = BeOutThere();
    // A DungeonCrator in the scene means rooms instead of open ground. There is no lander's side
    // to search and nothing to dig, so the fight is handed over.
    if (const Ref<DungeonCrator> ship = FindAny<DungeonCrator>()) return RaidTheDen(*ship);
    const Vector3 place = BesideTheLander();
    // Dug before he is put there, so that no frame passes with him in place and the ground still
    // whole.
    DigAMine(place);
    captain->Get<Body>()->SetPosition(place.XY());
    Play(3);   // until the crew stands around him
    // `across` and `up` are shares of the picture, so the enemies appear near its edges whatever
    // the screen's shape: 0.08 is close to the left edge, 0.87 close to the right.
    const auto bring = [&](const char* kind, float across, float up, bool onFoot) {   // clear of the crew, of the far planet and of the edges
        // The captain's own depth is used, so that the point lies in the plane he stands in. Those
        // on foot are then set on the ground at that x.
        const Vector3 there = Camera::Main()->ViewportToWorld({across, up, Camera::Main()->WorldToViewport(captain->Position()).z});
        return Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), onFoot ? OnTheGround(there.x, there.y) : there);
    };
    Shoot({bring(Walking[0], 0.87f, 0.5f, true), bring(Walking[1], 0.08f, 0.5f, true), bring(Flying, 0.92f, 0.72f, false)}, [] {});
}

// Ore near the lander, and the side from which one gets there through a shaft of soil.
static std::pair<Vector3, int> OreWithinReach() {
    constexpr int Deepest = 5;   // cells
    constexpr float FromTheLander = 4;
    const GeneratorPlanety& ground = *Place_Manager::instance->generatorPlanety;
    const Tilemap& earth = *ground.TmapContrZiemia->tilemap;
    const auto hard = [&](Cell at) { return ground.TmapContrKamien->tilemap->HasTile(at) || ground.TmapContrKamienNieRozw->tilemap->HasTile(at); };
    // Counts soil cells upwards from `at` until the soil ends: three cells of soil under open air
    // give 3. Rock met on the way makes it 0, which the test for at least 2 cells turns down.
    const auto depth = [&](Cell at) {   // 0: rock is in the way
        int cells = 0;
        while (earth.HasTile(at) && !hard(at)) ++cells, ++at.y;
        return hard(at) ? 0 : cells;
    };
    const Vector3 lander = MyFunction::Shared()->StatekPlayer->Position();
    // Used when no ore qualifies: a point 4 to the right of the lander and 2 below it, with the
    // shaft on its right.
    std::pair<Vector3, int> best(lander + Vector3(FromTheLander, -2), 1);
    float nearest = Infinity;
    for (const Ref<Object>& ore : ground.TmapContrZiemia->ZespRuda) {
        const Cell at = earth.WorldToCell(ore->Position());
        for (int side : {-1, 1}) {
            // The shaft runs in the column next to the ore, so that he ends up level with it and
            // can strike it from the side.
            const int down = depth(at + Cell(side, 0));
            const Vector3 top = earth.CellCenter(at + Cell(side, down));
            // Each cell of depth counts as 3 units of distance: a shaft 8 away and 4 deep scores
            // 20 and loses to one 12 away and 2 deep, which scores 18.
            const float far = Distance(top, lander) + 3 * static_cast<float>(down);   // so that the picture shows the sky, too
            // There must be soil over the ore and under the foot of the shaft.
            const bool closed = earth.HasTile(at + Cell(0, 1)) && earth.HasTile(at + Cell(side, -1));   // else he gets into a cave
            // Two to five cells deep, at least 4 units aside from the lander, and strictly nearer
            // than the best so far, so the earlier one wins a tie.
            if (down < 2 || down > Deepest || !closed || std::fabs(top.x - lander.x) < FromTheLander || far >= nearest) continue;
            nearest = far;
            best = {earth.CellCenter(at), side};
        }
    }
    return best;
}

// Sets the direction as a whole: each call presses the keys it needs and lets go of the others, so
// a new direction never mixes with the old one. There is no key for upwards, and LeftCtrl stays
// down even for a zero vector.
static void Push(Vector2 way) {
    if (Engine::IsPhone()) return Steer(way);
    Input::KeyChanged(Key::LeftCtrl, true);
    Input::KeyChanged(Key::S, way.y < 0);
    Input::KeyChanged(Key::A, way.x < 0);
    Input::KeyChanged(Key::D, way.x > 0);
}

// Pushes towards the ore until it has taken its first damage, then runs until five frames have
// shown it damaged, so the blow can be seen. It ends after 480 frames at the latest.
void TourTurns::StrikeOre(Vector3 ore, Vector2 way, const std::function<void()>& stay) {
    constexpr int Patience = 8 * 60, AfterTheBlow = 5;   // frames
    const TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    // The cell is worked out once, but its life is looked up anew each time, because the entry may
    // go when the ore breaks. A missing entry counts as struck, just like a damaged one.
    const auto whole = [&, at = earth.tilemap->WorldToCell(ore)] {
        const auto life = earth.LifeDict.find(at);
        return life != earth.LifeDict.end() && life->second && life->second->LifeT == life->second->LifeMax;
    };
    for (int frame = 0, struck = 0; frame < Patience && struck < AfterTheBlow; ++frame) {
        stay();
        Push(way);
        Engine::Frame(1 / 60.0f);
        if (!whole()) ++struck;
    }
}

// "Planeta-0s-dig": he digs down beside the lander, and strikes ore.
static void DigIn() {
    constexpr int Patience = 8 * 60;   // frames
    const Ref<Object> captain = BeOutThere();
    const auto [ore, side] = OreWithinReach();
    // The middle of the column beside the ore, on the side that OreWithinReach has chosen.
    const float cell = GridManager::instance->tileSize, shaft = ore.x + cell * static_cast<float>(side);
    // Raised cell by cell from the ore's own height until a circle of half a unit is free of
    // ground, which is where he starts to dig.
    float top = ore.y;
    while (Physics::OverlapCircle({shaft, top}, 0.5f, ContactFilter(Ground()))) top += cell;
    captain->Get<Body>()->SetPosition({shaft, top});
    Play(1);
    const auto keepTo = [&](float height) {   // whom an enemy or a blast drives off comes back
        // Only a sideways drift of more than a cell is put right; his height is left alone
        // otherwise, or he would never get down.
        if (std::fabs(captain->Position().x - shaft) > cell) captain->Get<Body>()->SetPosition({shaft, height});
    };
    // He has arrived when he is within 0.4 above the ore's height. If something holds him up, the
    // digging stops after 480 frames and the blow is tried all the same.
    for (int frame = 0; frame < Patience && captain->Position().y > ore.y + 0.4f; ++frame) {
        keepTo(top);
        Push({0, -1});
        Engine::Frame(1 / 60.0f);
    }
    // The ore lies opposite to `side`: with the shaft on its right (side = 1) he pushes left. From
    // now on he is brought back to the ore's height, since the shaft is already dug.
    StrikeOre(ore, {static_cast<float>(-side), 0}, [&] { keepTo(ore.y); });
}

// The room must be among the active ones, as the search result is used untested. If several share
// the name, the first is returned.
RoomHazards& TourTurns::RoomAboard(const char* name) {
    return **std::ranges::find_if(RoomHazards::ActiveRooms(), [&](const Ref<RoomHazards>& room) { return room->object->name == name; });
}

// Makes a new crew member with the given looks, workplace and behaviour, and returns his figure.
// The data is filled in before the figure is spawned from it.
Ref<ObslugaZachowania> TourTurns::Hire(const char* hair, const char* room, const char* does, Vector3 place) {
    const Shared<ZalogantData> member = ZalogaManager::TrzoeNowegoZaloganta();
    member->WybraneWlosy = hair;
    member->WybranyHelm = WygladPostaci::WylosujJedenHelm(hair);
    member->GdziePracuje = room;
    member->BhKtoryWykonuje = does;
    // Compared as text: `does` is a plain pointer, and == on two of those would compare addresses.
    if (does == std::string_view("StanIdeSpac_")) member->Energia = 5;
    member->SetPozycja(place);
    ZalogaManager::instance->SpamujZaloganta(member);
    // Relies on the newest figure being the last in the list. BeTogether counts on the same order
    // when it matches roles to figures by index.
    const Ref<ObslugaZachowania> one = ZalogaManager::instance->Zespamowani.back();
    // Both conversation components are off, so that talk doesn't draw him away from what he was
    // hired for.
    one->object->Get<CrewConversationApproach>()->SetEnabled(false);
    one->object->Get<CrewConversation>()->SetEnabled(false);
    return one;
}

static void StandIn(const RoomHazards& room, float along) {
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(room.object->Position().XY() + Vector2(along, 1.2f));
    // Brings the thumb back to the middle, or an earlier push would carry him off the spot.
    if (Engine::IsPhone()) Steer({});
}

// "MyShip-0s-fire": the machine room burns, and he has come with his extinguisher.
static void PutOutAFire() {
    constexpr int Spraying = 64;   // frames: foam flies, and he holds the extinguisher
    Play(2);
    RoomHazards& room = RoomAboard("Generator");
    // Two thirds of the room from its first column on: with 12 columns, cells 0 to 7 burn and the
    // rest stays free.
    for (int cell = 0; cell < room.Columns() * 2 / 3; ++cell) room.Ignite(cell);
    Play(1);
    StandIn(room, 7.6f);
    for (int frame = 0; frame < Spraying; ++frame) Engine::Frame(1 / 60.0f);
}

void TourTurns::TakeDownSigns() {
    for (const Ref<CzyStacNaBudowanie>& badge : FindAll<CzyStacNaBudowanie>()) badge->object->SetActive(false);
    for (const Ref<Btn_Ship>& button : FindAll<Btn_Ship>()) button->object->SetActive(false);
    // Covers the crew present at this moment, so it has to be called after the last one is hired.
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->FindChild("Bubble")->SetActive(false);
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    for (const Ref<Object>& board : {ship.BudowaObjButton, ship.UpgradeObjButton, ship.TeamObjButton}) board->SetActive(false);   // they open windows
    const Ref<Object> tools = RoomAboard("Hangar").object->FindChild("Looks/Tool wall");
    tools->SetActive(true);
    tools->SetLocalPosition({-10.2f, 0.1f, 0});
}

// "MyShip-0s-together", "MyShip-0s-dinner": everybody is at his work, or at table, while the captain puts out a fire.
static void BeTogether(bool dinner) {
    struct Role {
        const char *hair, *room, *place, *does;   // `place`: an object in the room
    };
    // The order matters twice: figure i of the crew belongs to roles[i], and the last one is the
    // witness who finds the fire.
    std::vector<Role> roles{
        {"GlowaWlosy5", "Kuchnia", "Work", "StanPracuje_"}, {"GlowaWlosy4", "KomoraRozkwitu", "Work", "StanPracuje_"}, {"GlowaWlosy9", "Sypialnia", "Pillow", "StanIdeSpac_"},
        {"GlowaWlosy6", "Kokpit", "Work", "StanPracuje_"},  {"GlowaWlosy7", "Hangar", "Work", "StanPracuje_"},           {"GlowaWlosy3", "KorytarzPionowy", "Down", "StanPracuje_"}};
    if (dinner) {
        // For dinner the cook's place in the kitchen goes to the first eater, and the second eater
        // follows at index 1. The cook comes back just before the last role, where he is later
        // picked out as the last but one.
        roles[0] = {"GlowaWlosy14", "Jadalnia", "Left seat", "StanChceJesc_"};
        roles.insert(roles.begin() + 1, {"GlowaWlosy10", "Jadalnia", "Right seat", "StanChceJesc_"});
        roles.insert(roles.end() - 1, {"GlowaWlosy5", "KorytarzPionowy", "Down", "StanPracuje_"});   // the cook brings more soup
    }
    constexpr int VineGrows = 320, PotFills = 30;    // s
    const int settle = dinner ? 14 : 6;              // s: until all sit, or while the pot still boils
    constexpr int Outbreak = 110, Spraying = 67;     // frames: until the first fright is over; foam flies, and he holds the extinguisher
    constexpr int Cheering = 20;                     // frames until the arms are up
    MyShip_Spamer& builder = *FindAny<MyShip_Spamer>();
    // Must be set before the rooms are placed by the next call.
    builder.BezWyjscia = true;   // an airlock is nothing to look at
    builder.OsadzWszsytkieZespamowanePokoje();
    StandAtTheVine(99);
    // The vine grows while the old crew is still aboard; the new one is hired only afterwards, so
    // it doesn't work through these minutes.
    Play(VineGrows);
    StandIn(RoomAboard("KorytarzPionowy"), 2);   // out of everybody's way
    ZalogaManager& crew = *ZalogaManager::instance;
    // Empties the list, so that the index of each figure hired below equals the index of his role.
    crew.UsuwamZEspamowaneZalogantowIKasuje();
    // Whoever has begun his work goes on with it.
    const auto keepAtWork = [&](size_t index) {
        const ObslugaZachowania& one = *crew.Zespamowani[index];
        const Ref<WorkSpot> spot = RoomAboard(roles[index].room).object->FindChild(roles[index].place)->Get<WorkSpot>();
        const Ref<Animator> figure = one.object->GetBelow<Animator>();
        // At a WorkSpot he is at work once the Work layer plays that spot's hands animation. Where
        // there is none, as with somebody eating, the seated animation on the base layer tells it.
        const bool works = spot ? figure->Current(FigureLayer::Work).Is(spot->hands) : figure->Current(0).Is("JedzNaSiedzaco");
        // Without his behaviour tree nothing calls him away, and he stays in the animation he has
        // reached. Doing this again on later frames changes nothing.
        if (works) one.BehaviorTreeSkr->SetEnabled(false);
        return works;
    };
    for (const auto& [hair, workplace, place, does] : roles) {
        const Ref<Object> there = RoomAboard(workplace).object, spot = there->FindChild(place);
        for (const Ref<WorkSpot>& other : there->GetAllBelow<WorkSpot>()) {
            // Every other spot is marked as taken by the room itself, so the wanted one is the
            // only one left to choose. A spot used by an earlier hire in the same room is set anew
            // too.
            if (does == std::string_view("StanPracuje_")) other->worker = other->object == spot ? nullptr : there;   // all others are taken
        }
        // Across he starts at his spot, but his height comes from the room, since the spot itself
        // may be a pillow or a ladder's end.
        const Ref<ObslugaZachowania> member = Hire(hair, workplace, does, {spot->Position().x, there->Position().y + 1.15f, 0});
        if (does == std::string_view("StanChceJesc_")) member->object->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Zupa);
        if (there->name != "Kuchnia") continue;   // he fills the pot first, and stirs then
        // Ends as soon as he stirs, or after 30 seconds. Index 0 is right because the kitchen role
        // comes first whenever there is one.
        for (int frame = 0; frame < PotFills * 60 && !keepAtWork(0); ++frame) Engine::Frame(1 / 60.0f);
        // This also takes two seconds and moves the captain to the fuel rack; StandIn brings him
        // to the fire later on.
        FillTheStores();
        for (const Ref<Pulki>& rack : there->GetAllBelow<Pulki>()) Fill(*rack);   // or the gardener would bring fruit
    }
    for (int frame = 0; frame < settle * 60; ++frame) {
        // Asked every frame, because each of them reaches his work at another time and should be
        // held from that moment on.
        for (size_t i = 0; i < crew.Zespamowani.size(); ++i) keepAtWork(i);
        Engine::Frame(1 / 60.0f);
    }
    // One comes upon the fire and stands there in horror; the others haven't heard of it yet.
    const auto stay = [](const Ref<ObslugaZachowania>& one, const char* room, float along) {
        one->BehaviorTreeSkr->SetEnabled(false);
        const Ref<PathAgent> agent = one->object->Get<PathAgent>();
        agent->StayAt(RoomAboard(room).object->Position().XY() + Vector2(along, 1.15f));
        agent->Rest();
    };
    if (!dinner) RoomAboard("Kuchnia").object->FindChild("Pot/AtWork")->SetActive(true);   // soup for all
    // The last role is the witness with and without dinner.
    const Ref<ObslugaZachowania> witness = crew.Zespamowani.back();
    dinner ? stay(witness, "Jadalnia", 1.85f) : stay(witness, "KorytarzPionowy", 1.3f);   // where the table leaves room
    // Only dinner has a cook on his way, hired last but one; otherwise this is null and the next
    // block is skipped.
    const Ref<ObslugaZachowania> cook = dinner ? crew.Zespamowani[crew.Zespamowani.size() - 2] : nullptr;
    if (cook) {
        stay(cook, "KorytarzPionowy", 1.2f);
        cook->object->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Zupa);
    }
    RoomHazards& room = RoomAboard("Generator");
    for (int cell = 0; cell < room.Columns() / 2; ++cell) room.Ignite(cell);   // beside the machine
    // Negative frames are the outbreak, and at frame 0 the captain arrives. That makes 110 + 67 =
    // 177 frames in all.
    for (int frame = -Outbreak; frame < Spraying; ++frame) {
        for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) {
            if (one == witness) continue;
            // Cancelled on every frame, since the fire may set the call again at any time. The
            // witness is left out: he is the one who has seen it.
            one->CancelCalls("ReactToFire");
            ObslugaZachowania::SetOdpowiedniaMina(one->object->GetBelow<Animator>(), *one->ZalogantDataLoaded);
        }
        if (frame == 0) StandIn(room, 7.4f);
        // At frame 47, so that the animations have 20 frames to get going before the end.
        if (frame == Spraying - Cheering) {
            witness->object->GetBelow<Animator>()->Play("Panics", FigureLayer::Work, 0);
            for (size_t i = 0; i < roles.size(); ++i) {   // whoever has waved meanwhile goes on
                const Ref<WorkSpot> spot = RoomAboard(roles[i].room).object->FindChild(roles[i].place)->Get<WorkSpot>();
                // Roles without a WorkSpot, such as those at table, have no tool or hands to
                // restore.
                if (!spot) continue;
                const Ref<Animator> worker = crew.Zespamowani[i]->object->GetBelow<Animator>();
                // A spot without a tool still needs a state here, as the Gun layer may hold
                // something else from the waving.
                worker->Play(spot->tool.empty() ? "NoGuns" : spot->tool, FigureLayer::Gun, 0);
                worker->Play(spot->hands, FigureLayer::Work, 0);
            }
        }
        Engine::Frame(1 / 60.0f);
    }
    // Comes after the last frame of the fire, as do the other changes to the looks, so the fire
    // can't undo them while it still runs.
    for (const auto& [cell, fire] : room.Fires()) fire->Indicator->SetEnabled(false);
    TakeDownSigns();
    RoomAboard("KorytarzPionowy").object->FindChild("Left looks")->SetActive(false);   // people stand there
    for (const Ref<Room>& shaft : builder.ListaZespRooms) {   // no ladder ends there: its crates stand in the middle
        if (shaft->object->name != "KorytarzPionowy" || shaft->object->LocalPosition().x < 20) continue;
        const Ref<Object> crates = shaft->object->FindChild("Left looks");
        crates->SetLocalPosition({0.75f, 0, 0});
        crates->SetLocalScale(1.35f);
    }
    FindAny<MyShipSpaceBackdrop>()->showForegroundAsteroids = false;   // the edge would cut them
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    // Without this the camera would go on following its targets and leave the place set below.
    view->RemoveAllTargets();
    for (int frame = 0; frame < 3; ++frame) {   // all of the ship with its flames
        view->MoveTo({18.2f, 2.2f});
        view->SetHalfHeight(13.6f);
        Engine::Frame(1 / 60.0f);
    }
    for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {   // in free space
        if (far->object->name == "Station" || far->object->name == "Moon") far->object->SetActive(false);
        if (far->object->name != "Ringed planet") continue;
        // Its distance from the camera is kept, so the planet only shifts within the picture. The
        // camera must already be in its final place, as the point is worked out from its view.
        const float away = Camera::Main()->WorldToViewport(far->object->Position()).z;
        far->object->SetPosition(Camera::Main()->ViewportToWorld({0.93f, 0.62f, away}));
        far->object->SetLocalScale(7);
    }
    for (const Ref<PlantWaterIndicator>& gauge : FindAll<PlantWaterIndicator>()) {
        for (const Ref<SpriteRenderer>& part : gauge->object->GetAllBelow<SpriteRenderer>()) part->SetEnabled(false);
    }
    Engine::Frame(1 / 60.0f);
}

// He stands before the first one that comes.
static void MeetOneOf(const std::vector<Ref<Object>>& enemies) {
    // The list is a reference, so enemies that appear while the seconds pass are seen here. It
    // waits 20 seconds at most.
    for (int waited = 0; waited < 20 && enemies.empty(); ++waited) Play(1);
    // If nobody has come, or the first one is gone already, he stays where he is.
    if (!enemies.empty() && enemies[0]) MyFunction::Shared()->Player->Get<Body>()->SetPosition(enemies[0]->Position().XY() + Vector2(-1, 4));
}

// "Planeta-1s-wave": he meets the first enemies of a planet.
static void MeetTheWave() {
    Play(6);
    MeetOneOf(MyFunction::Shared()->EnemyList);
}

// "Kosmos_ObcyStatek-arena", "-trap": he stands where pirates lock him in, or among beams.
template <class Danger>
static void MeetDanger() {
    Play(6);   // until he has left the lander
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    // The first room that holds a Danger anywhere below it is taken, and he is put in the middle
    // of its width: a width of 18 puts him at 9. Without such a room he stays where he is.
    for (const Ref<Room>& room : FindAny<DungeonCrator>()->spawnedRooms) {
        if (!room->object->GetBelow<Danger>()) continue;
        return captain->SetPosition(room->object->PointToWorld({static_cast<float>(room->Width) / 2, 1.3f, 0}));
    }
}

// "Kosmos_ObcyStatek-1s-blast": the ship blows up around him.
static void BlowUpTheShip() {
    Play(6);
    // The third room of the ship. The place is given in the room's own coordinates, so it holds
    // wherever the room was built.
    MyFunction::Shared()->Player->SetPosition(FindAny<DungeonCrator>()->spawnedRooms.at(2)->object->PointToWorld({6, 1.3f, 0}));
    Play(1);
    Actions::WysadzStatek.Raise();
}

// "MyShip-leech": one has drilled itself into the hull, and the captain stands below.
static void MeetTheLeech() {
    using State = PirateLeechBoss2D::BossState;
    constexpr int Patience = 40;
    Play(3);
    WaveSpamerWokolStatku& attacks = *WaveSpamerWokolStatku::instance;
    // Set before the wave starts, which is when the count is needed.
    attacks.forceNextLeechCount = 1;
    attacks.StartSpamingWaveLevel(1);
    Play(2);
    const std::vector<PirateLeechBoss2D*>& leeches = PirateLeechBoss2D::ActiveWorms;
    // Relies on the order of BossState: whatever comes before Latch is still on its way. The wait
    // also ends when the list becomes empty, or after 40 seconds.
    for (int waited = 0; waited < Patience && !leeches.empty() && leeches.front()->State < State::Latch; ++waited) Play(1);
    if (leeches.empty()) return;
    // A direction of length 1 from the leech through the hull, that is, into the ship.
    const Vector2 wall = leeches.front()->DockPoint(), inwards = (wall - leeches.front()->object->Position().XY()).Normalized();
    // He stands 3.5 units inside the wall. The steeper the leech comes in, the further he steps
    // aside: from straight above, inwards is (0, -1) and he is 3 to the left and 3.5 below; from
    // the left, (1, 0), he is 3.5 to the right with no step aside.
    MyFunction::Shared()->Player->SetPosition(wall + inwards * 3.5f + Vector2(-3 * std::fabs(inwards.y), 0));   // beside its mouth
}

// "MechYard-7s-warning": a mech has seen him. "-wreck": it is beaten, and blows up.
static void MeetAMech(bool beaten) {
    Play(1);
    FindAny<EnemiesShow>()->Meet(0);
    Play(1);
    if (!beaten) {   // he shoots back
        MyFunction::Shared()->Player->Get<DeathEffectManager>()->Niesmiertelny = true;
        PointAt(FindAny<CreatureQztEnemyBridge>()->Target()->Position());
        return Input::MouseChanged(MouseButton::Left, true);
    }
    for (const Ref<CreatureQztEnemyBridge>& mech : FindAll<CreatureQztEnemyBridge>()) {
        // Moved to each mech in turn, 5 units to its left, so he ends beside the last one.
        MyFunction::Shared()->Player->SetPosition(mech->Target()->Position() + Vector3(-5, 0));
        DamageInfo end(MyFunction::Shared()->Player, 1000, 1, {0, 0}, 1, DamageType::Pocisk);
        mech->TakeDamage(end);
    }
}

// "TimeLoop-0s-runs": two earlier runs play, and he aims.
static void RaceEarlierRuns() {
    using namespace PlayerSkrypt;
    Play(1);
    const Vector3 start = FindAny<Player>()->object->Position();
    // The earlier runs must be in place before NextRun begins the next one on top of them.
    TimeLoopManager::Runs = {{{0.6f, {9, 19}, start}}, {{0.8f, {15, 12}, start}}};
    TimeLoopManager::instance->NextRun();
    Play(1);
    const Ref<Trajectory> arc = FindAny<Player>()->object->GetBelow<Trajectory>(true);
    arc->velocity = 14;
    arc->object->SetAngle(58);
    // Shown only after speed and angle are set, so it never appears with the old ones; the two
    // frames below let it take shape.
    arc->object->SetActive(true);
    for (int frame = 0; frame < 2; ++frame) Engine::Frame(1 / 60.0f);
}

// "UI_Space-3s-unlock": the map opens on an area whose last place is taken.
static void WinTheArea() {
    DataCr& store = *DataCr::instance;
    // One place is taken and the other still open, while the area counts as won. Only saved data
    // changes here, and no frame is stepped.
    store.InstDataKlas->MiejsceZdobyte["Asteroida100"] = true;
    store.InstDataKlas->MiejsceZdobyte["Asteroida101"] = false;
    store.SaveBool(GameMenager::AreaWon, true);
}

// "UI_Space-fork": and on one where he chooses his way.
static void ComeToAFork() {
    const auto places = Assets::Find<Bibl_SetPlanet>("Planets/All");
    // Goes through the areas from 3 upwards and stops at the first whose route has a branch; its
    // place in the order is where ReachZone leads him.
    for (int area = 3;; ++area) {
        const auto branch = MapRouteGenerator(area).GenerateBranch(static_cast<int>(places->GetAreaSetup(area).SetyMiejsc.size()), 0.4f, false);
        if (branch) return ReachZone(area, branch->Order);
    }
}

// "UI_Space-6s-home": on to his own planet, where he keeps a shop, and customers have come.
static void KeepShop() {
    constexpr std::array Shop{"Sklepik", "BanerSklepu", "PulkaOwoc1", "PulkaOwoc2", "GeneratorSklepu", "GrillSklepu", "PulkaBurger"};
    constexpr size_t Customers = 4;
    Play(1);
    UI_Space::instance->BtnMojaPlaneta();
    Play(12);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // A copy, so that sorting by distance leaves the planet's own list in its order.
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [&](Vector3 at) { return Distance(at, captain->Position()); });
    for (size_t i = 0; i < Shop.size(); ++i) {
        // The nearest spot, 0, stays free of buildings; the seven parts take spots 1 to 7, so the
        // planet must offer at least eight.
        Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find(std::string("Shop/") + Shop[i]), Shop[i], spots[i + 1]);
    }
    // Customers come at spots 0, 2, 4 and 6, but 9 units up, clear of the parts that stand there.
    for (size_t i = 0; i < Customers; ++i) Pools::Get("P").Take(Templates::Find("Shop/Customer"), spots[2 * i] + Vector3(0, 9));
    captain->Get<Body>()->SetPosition(spots[1].XY());
}

// "TestowanieMiejsc-8s-seed": the lab with a planet, and a wreck in it.
static void TryASeed() {
    Play(2);
    PlaceDebuggerController& lab = *FindAny<PlaceDebuggerController>();
    // Seed and wreck are set before Generate, which builds the place from them.
    lab.seed = 4707;
    lab.spawnPirateWreck = true;
    lab.Generate();
}

// "MyShip-2s-jump": on the way to the next zone.
static void JumpToTheNextZone() {
    Play(3);
    // The area has to count as won before the jump to the next zone is queued.
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    FindAny<MyEventManager>()->AddEvent(std::make_shared<SkokDoNastLevelu>());
}

// "City-2s-cargo": what the lander has aboard.
static void CountTheCargo() {
    Play(1);
    // The counters are told directly; nothing is put into a hold here.
    for (auto [kind, amount] : {std::pair{Zasoby::Coins, 76}, {Zasoby::Water, 9}, {Zasoby::Ruda, 22}}) FindAny<TextResources_Manager>()->OnChange(kind, amount);
}

// `play` is a plain function pointer, so a lambda in the table can't capture anything; those that
// need an argument carry it as a constant.
struct Turn {
    std::string_view word;
    void (*play)();
};
// `composed` is read when the fight is played, not when the table is built, so it may be set at
// any time before Take.
static const Turn Turns[] = {
    {"fight", [] { composed ? HoldTheGround() : Fight(); }}, {"dig", DigIn}, {"camp", WorkInTheMine}, {"fire", PutOutAFire},
    {"together", [] { BeTogether(false); }}, {"dinner", [] { BeTogether(true); }}, {"kitchen", [] { StandIn(RoomAboard("Kuchnia"), 7.9f); }},
    {"defence", DefendTheShip}, {"ruin", StormTheRuin}, {"laser", ShootTheSwarm}, {"wave", MeetTheWave}, {"boss", MeetTheBoss}, {"siege", HoldOffAShip}, {"cargo", CountTheCargo}, {"flight", LookAtTheShip}, {"goods", FillTheStores},
    {"vine", [] { StandAtTheVine(99); }}, {"dry", [] { StandAtTheVine(0); }}, {"burnt", [] { HurtTheVine(true); }}, {"cut", [] { HurtTheVine(false); }},
    {"ore", TowOre}, {"lake", FallIntoTheLake}, {"cave", ExploreACave}, {"jump", JumpToTheNextZone}, {"arena", MeetDanger<ArenaManager>},
    {"trap", MeetDanger<GunPulapka>}, {"blast", BlowUpTheShip},
    {"leech", MeetTheLeech}, {"warning", [] { MeetAMech(false); }}, {"wreck", [] { MeetAMech(true); }},
    {"leap", SeeALeap}, {"runs", RaceEarlierRuns}, {"unlock", WinTheArea}, {"fork", ComeToAFork}, {"home", KeepShop}, {"seed", TryASeed}};

// The word must match exactly, including case. An unknown one returns false with the game
// untouched; true comes back only after the whole turn has played, which can take minutes of game
// time.
bool TourTurns::Take(const std::string& word) {
    const auto turn = std::ranges::find(Turns, word, &Turn::word);
    if (turn == std::end(Turns)) return false;
    turn->play();
    return true;
}
