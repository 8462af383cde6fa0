/*
 * Measures the game's own time for pirate ships, seen from inside and in the sky. Three benchmarks
 * share Interior, which starts the engine, prepares the plan of rooms and stops the engine when it
 * goes. Open then builds the ship, and Look, which needs the finished rooms, adds a camera and
 * enemies. The sky ship uses another scene and stops the engine itself. Blowing up and dividing
 * keep the longest frame, since a single slow one would be lost in a mean.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "bench/OwnFrame.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"

// Pirate ships, from inside and in the sky. Goals on a desktop core: a ship of twelve rooms with 20 enemies opens within
// 1 s and takes 2 ms a frame; no frame above 20 ms while it blows up, or while a ship of 60 blocks is divided. "worst" is
// the longest frame in ms, drawing included, without the graphics driver.
namespace {

double Frame() {
    return OwnFrame() * 1000;
}

void Begin(const char* scene) {
    Engine::Start({.width = 320, .height = 180, .hidden = true, .silent = true, .seed = 1});
    Scenes::Load(scene);
    for (int i = 0; i < 10; ++i) Engine::Frame(1 / 60.0f);
}

// Eleven rooms and a garage.
struct Interior {
    Ref<Kosmos_ObcyStatekPiracki> place;
    Interior() {
        Begin("Kosmos_ObcyStatek");
        place = FindAny<Kosmos_ObcyStatekPiracki>();
        // Copied because the plan is lengthened here, and the asset itself should not grow.
        // Entries are repeated from six places before the end until there are 11: with 8, the
        // ninth is entry 2 again. The plan therefore needs at least six to begin with.
        Ref<RoomListContener> plan = Assets::Copy(Assets::Find<RoomListContener>("Pirates/Explosive3"));
        while (plan->ZbioryPokoi.size() < 11) plan->ZbioryPokoi.push_back(plan->ZbioryPokoi[plan->ZbioryPokoi.size() - 6]);
        place->SetOfShipsDetonator = {plan};
        place->SetupStageData = {RodzajPrzejscia::Statek, GameStageType::PirackiStatek_Detonacja, RodzajPrzejscia::Statek};
    }
    ~Interior() { Engine::Stop(); }
    void Open(int seed) {
        place->Seed = seed;
        place->StartGenerowanieMiejsca(1, 1);
    }
    void Look() const {
        Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
        camera->object->tag = "MainCamera";
        const Bounds all = place->CreateDungeonSkr->GetShipBoundaries(0);
        camera->object->SetPosition({all.center.x, all.center.y, -20});
        for (int i = 0; i < 20; ++i) {
            // Deals the enemies out over the rooms in turn: with 12 rooms, i = 12 is back at the
            // first, so eight rooms get two and four get one. There must be at least one room, as
            // the remainder by zero is undefined.
            const Ref<Room>& room = place->CreateDungeonSkr->spawnedRooms[static_cast<size_t>(i) % place->CreateDungeonSkr->spawnedRooms.size()];
            Pools::Get("P").Take(Templates::Find(i % 2 ? "Enemies/Latwy" : "Enemies/Zelek"), room->GetBounds().center);
        }
        // Half a second for the enemies to arrive, before the caller begins to measure.
        for (int i = 0; i < 30; ++i) Frame();
    }
};

void OpenPirateShip(benchmark::State& state) {
    Interior ship;
    int seed = 0;
    for (auto _ : state) ship.Open(++seed);
    // Each iteration opens a ship from another seed, so this is the number of rooms of the last
    // one.
    state.counters["rooms"] = static_cast<double>(ship.place->CreateDungeonSkr->spawnedRooms.size());
}
BENCHMARK(OpenPirateShip)->Unit(benchmark::kMillisecond)->Iterations(10);

void PirateShipFrame(benchmark::State& state) {
    Interior ship;
    ship.Open(3);
    ship.Look();
    double all = 0;
    for (auto _ : state) all += Frame();
    // The flag makes the library divide the sum by the number of iterations, so "own" is the mean
    // frame in ms.
    state.counters["own"] = benchmark::Counter(all, benchmark::Counter::kAvgIterations);
}
BENCHMARK(PirateShipFrame)->Unit(benchmark::kMillisecond)->Iterations(300);

void PirateShipBlowsUp(benchmark::State& state) {
    Interior ship;
    ship.Open(3);
    ship.Look();
    // Raised once, before the loop: the 360 timed frames are the six seconds that follow, and what
    // the call does at once is not in "worst".
    Actions::WysadzStatek.Raise();
    double worst = 0;
    for (auto _ : state) worst = std::max(worst, Frame());
    state.counters["worst"] = worst;
}
BENCHMARK(PirateShipBlowsUp)->Unit(benchmark::kMillisecond)->Iterations(360);

void SkyShipIsDivided(benchmark::State& state) {
    Begin("Battle");
    Ref<GenerujStatek> ship = Copy(Templates::Find("Pirates/SkyShip"), Vector3())->GetBelow<GenerujStatek>();
    ship->FrontGridSize = {20, 20};
    ship->FrontBlobSize = 40;
    ship->BackBlobSize = 20;
    ship->SeedUzyty = 4;
    ship->GenerujStatekF();
    for (int i = 0; i < 30; ++i) Frame();
    state.counters["blocks"] = static_cast<double>(ship->Statek2DSkr->ZajetePozycje.size());
    double worst = 0;
    for (auto _ : state) {
        // Looked up anew in every frame, because the hits divide the ship and the parts change.
        for (const Ref<Statek2D>& part : FindAll<Statek2D>()) {   // a block of each part in every frame
            if (part->ZajetePozycje.empty()) continue;
            // Takes the middle of the list, so 41 blocks give index 20. The test above makes sure
            // that there is an entry.
            Ref<Object> block = part->ZajetePozycje[part->ZajetePozycje.size() / 2].object;
            DamageInfo shot(nullptr, 1000, 0, DamageType::Pocisk);
            if (block) block->Get<ITakeDamage>()->TakeDamage(shot);
        }
        // The hits are dealt outside Frame, so "worst" holds what the frame after them costs and
        // not the calls of TakeDamage.
        worst = std::max(worst, Frame());
    }
    state.counters["worst"] = worst;
    Engine::Stop();
}
BENCHMARK(SkyShipIsDivided)->Unit(benchmark::kMillisecond)->Iterations(60);

}
