/*
 * Measures how long a large mining planet takes to make, draw, dig, blast, save and collapse.
 * Every benchmark owns a Planet, or the Visit derived from it, whose constructor starts the engine
 * and whose destructor stops it. Make comes before Look, and Look before the counted frames,
 * because Look zeroes the sum that Tell averages over the iterations. Visit has its planet started
 * by Place_Manager instead of Make.
 */
#include <benchmark/benchmark.h>

#include "bench/OwnFrame.h"
#include "engine/Engine.h"
#include "engine/object/Object.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

// A square planet of 200 x 200 cells with all its deposits, as the captain sees it. Goals on a desktop core: 200 ms to make
// it, 1 ms a frame while cells break. "own" is the frame in ms, drawing included, without the graphics driver.
namespace {

struct Planet {
    Ref<GeneratorPlanety> ground;
    Ref<Camera> camera;

    Planet() {
        Engine::Start({.width = 320, .height = 180, .hidden = true, .silent = true, .seed = 1});   // small: the driver isn't measured
        camera = Object::Create("Camera")->Add<Camera>();
        camera->object->tag = "MainCamera";
        ground = Copy(Templates::Find("Places/PlanetGround"))->Get<GeneratorPlanety>();
        GridManager::instance->SetSizeOFGrud({200, 200});
        ground->UstawieniePlanety = Assets::Find<SO_SetPlanety>("Planets/Mine");
        PlanetGenerationDebugOverrides::ForceShape = PlanetGenerationDebugOverrides::ForceRadius = true;
        PlanetGenerationDebugOverrides::ForcedShape = SO_SetPlanety::TypPlanety::Kwadratowa;
        PlanetGenerationDebugOverrides::ForcedRadius = 400;
        Engine::Frame(1 / 60.0f);
    }
    ~Planet() {
        // Without this the forced shape and radius would carry over into the next benchmark of the
        // same process.
        PlanetGenerationDebugOverrides::Reset();
        Engine::Stop();
    }

    void Make() {
        // The seed is 7 in each call, so that each iteration has the same work. The 200, 200 below
        // has to match the grid size set in the constructor.
        ground->InicujujUstawieniePlanety(7);
        ground->RysujZSeedem(7);
        ground->object->Get<GenResourcWSkalach>()->DodajResourcesDoPlanety(Zasoby::Ruda, 10000, 200, 200, 7);
    }
    void Look() {
        camera->object->SetPosition(GridManager::instance->GetCenterOfGridInWorldPoz() - Vector3(0, 0, 20));
        MyFunction::Shared()->PlayerPoz->position = GridManager::instance->GetCenterOfGridInWorldPoz();
        // Ten frames let the view settle. Frame adds them up too, which is why own is zeroed after
        // them and not before.
        for (int i = 0; i < 10; ++i) Frame();
        own = 0;
    }
    void Frame() { own += OwnFrame(); }
    // own is a sum of seconds: 0.3 s over 300 iterations gives 300 / 300 = 1 ms.
    void Tell(benchmark::State& state) const { state.counters["own"] = benchmark::Counter(own * 1000, benchmark::Counter::kAvgIterations); }
    double own = 0;
};

void MakePlanet(benchmark::State& state) {
    Planet planet;
    for (auto _ : state) planet.Make();
    state.counters["cells"] = static_cast<double>(planet.ground->GridCellsDictionary.Size());
    state.counters["deposits"] = static_cast<double>(planet.ground->TmapContrZiemia->ZespRuda.size());
}
BENCHMARK(MakePlanet)->Unit(benchmark::kMillisecond)->Iterations(5);

void PlanetFrame(benchmark::State& state) {
    Planet planet;
    planet.Make();
    planet.Look();
    for (auto _ : state) planet.Frame();
    planet.Tell(state);
}
BENCHMARK(PlanetFrame)->Unit(benchmark::kMillisecond)->Iterations(300);

// A cell in each frame: far more than anybody digs.
void PlanetFrameWithDigging(benchmark::State& state) {
    Planet planet;
    planet.Make();
    planet.Look();
    Vector3 middle = GridManager::instance->GetCenterOfGridInWorldPoz();
    TilemapControl& earth = *planet.ground->TmapContrZiemia;
    int number = 0;
    for (auto _ : state) {
        // Walks over 20 by 10 points, 3 units apart, around the middle. Number 47 gives x = (7 -
        // 10) * 3 = -9 and y = (2 - 5) * 3 = -9. With 150 iterations no point comes twice.
        Vector3 at = middle + Vector3(static_cast<float>(number % 20 - 10) * 3, static_cast<float>(number / 20 % 10 - 5) * 3), center;
        ++number;
        bool destroyed;
        earth.TryMineCellAt(at, DamageInfo(nullptr, 5, 0, DamageType::Pocisk), center, destroyed);
        planet.Frame();
    }
    planet.Tell(state);
}
BENCHMARK(PlanetFrameWithDigging)->Unit(benchmark::kMillisecond)->Iterations(150);

// A blast of five by five cells, and the frame after it.
void BlowingUpAHole(benchmark::State& state) {
    Planet planet;
    planet.Make();
    planet.Look();
    TilemapControl& earth = *planet.ground->TmapContrZiemia;
    const Cell middle = earth.tilemap->WorldToCell(GridManager::instance->GetCenterOfGridInWorldPoz());
    int number = 0;
    for (auto _ : state) {
        // Holes start 6 cells apart and are 5 wide, which leaves one cell standing between them.
        // Number 47 starts at -60 + 7 * 6 = -18 and -30 + 2 * 6 = -18 from the middle; 100
        // iterations fill five rows.
        const Cell corner(middle.x - 60 + number % 20 * 6, middle.y - 30 + number / 20 * 6);
        ++number;
        for (int i = 0; i < 25; ++i) earth.UsunKomorke(Cell(corner.x + i % 5, corner.y + i / 5), true);
        // The frame is left out of the benchmark's time but still goes into own.
        state.PauseTiming();
        planet.Frame();
        state.ResumeTiming();
    }
    planet.Tell(state);
}
BENCHMARK(BlowingUpAHole)->Unit(benchmark::kMillisecond)->Iterations(100);

// The same planet as a visit that is saved: at first, then after each cell that the captain dug, then when he dug nothing.
struct Visit : Planet {
    Ref<Place_Manager> visit;
    Visit() {
        Copy(Templates::Find("Game/Save"));
        visit = Object::Create("Visit")->Add<Place_Manager>();
        visit->generatorPlanety = ground;
        // A copy, so that the new grid size does not alter the preset that others find under the
        // same name.
        preset = Assets::Copy(Assets::Find<SO_SetPlanety>("Planets/Mine"));
        preset->GridSize = {200, 200};
    }
    void Start() {
        Shared<SetMiejsca> place = New;
        place->IsMiningPlanet = true;
        place->WybranySetPlanety = preset;
        visit->StartPlanety(2, false, "Bench", 7, place);
    }
    Ref<SO_SetPlanety> preset;
};

void StartVisit(benchmark::State& state) {
    Visit planet;
    for (auto _ : state) {
        // The name has to match the one in Start, or an iteration could meet the data of the visit
        // before it. The removal is timed too.
        DataCr::instance->UsunPlanetData("Bench");
        planet.Start();
    }
}
BENCHMARK(StartVisit)->Unit(benchmark::kMillisecond)->Iterations(5);

void SaveVisit(benchmark::State& state) {
    const bool digs = state.range(0) != 0;
    Visit planet;
    planet.Start();
    TilemapControl& earth = *planet.ground->TmapContrZiemia;
    for (auto _ : state) {
        state.PauseTiming();
        // Takes whichever cell comes first in the dictionary, so one must be left. With digs at 0
        // the loop changes no cell between saves.
        if (digs) earth.UsunKomorke(earth.GridCellsDict.begin()->first, false);
        state.ResumeTiming();
        planet.visit->SaveDane();
    }
}
BENCHMARK(SaveVisit)->ArgName("digs")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond)->Iterations(20);

void PlanetFrameWithCollapse(benchmark::State& state) {
    Planet planet;
    planet.Make();
    planet.Look();
    // Called once ahead of the loop, so just the 150 frames that follow it are timed.
    planet.ground->TmapContrZiemia->RozwalPlanete();
    for (auto _ : state) planet.Frame();
    planet.Tell(state);
}
BENCHMARK(PlanetFrameWithCollapse)->Unit(benchmark::kMillisecond)->Iterations(150);

}
