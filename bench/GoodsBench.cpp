/*
 * Measures frames aboard the ship while goods are being unloaded or lie about, each against a run
 * with Arg 0 that adds none. Begin starts the engine and the later game, waits for the ship's
 * scene and lets 120 more frames pass before a benchmark sets up its goods.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "game/common/MyFunction.h"
#include "game/devtools/LaterGame.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/flow/GameMenager.h"

// 300 pieces that lie about may take 0.3 ms of a frame, 60 that are being unloaded 0.5 ms.
namespace {

void Begin() {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.width = 320;
    options.height = 180;
    Engine::Start(options);
    StartLaterGame();
    while (!Scenes::IsLoaded("MyShip")) Engine::Frame(1 / 60.0f);
    for (int i = 0; i < 120; ++i) Engine::Frame(1 / 60.0f);
}

void UnloadingSixtyPieces(benchmark::State& state) {
    Begin();
    MagazynStatku& hold = *GameMenager::instance->MagazynStatkuOB;
    for (auto _ : state) {
        // The hold is filled again whenever it is found empty. The timer stands still meanwhile,
        // so that the frames are timed and not the filling.
        if (state.range(0) && hold.CoNaStatku.empty()) {
            state.PauseTiming();
            hold.Dodanie(Zasoby::Ruda, 60);
            MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
            state.ResumeTiming();
        }
        Engine::Frame(1 / 60.0f);
    }
    Engine::Stop();
}

void PiecesThatLieAbout(benchmark::State& state) {
    Begin();
    Vector3 captain = MyFunction::Shared()->Player->Position();
    Ref<Object> ground = Object::Create("Ground");
    ground->layer = 19;
    ground->SetPosition(captain + Vector3(0, -60, 0));
    ground->Add<BoxCollider>()->SetSize({400, 1});
    // The pieces start 0.4 apart at three heights. Measured from the middle of the ground, i = 0
    // is at x = -60 and y = 1, and i = 299 at x = 59.6 and y = 3, well within its width of 400.
    for (int i = 0; i < state.range(0); ++i) Pools::Get("P").Take(Templates::Find("Props/Ore"), ground->Position() + Vector3(0.4f * static_cast<float>(i) - 60, 1 + static_cast<float>(i % 3), 0));
    // Five seconds for the pieces to fall and come to rest, so that the timed frames show them
    // lying and not landing.
    for (int i = 0; i < 300; ++i) Engine::Frame(1 / 60.0f);
    for (auto _ : state) Engine::Frame(1 / 60.0f);
    Engine::Stop();
}

}

BENCHMARK(UnloadingSixtyPieces)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(600);
BENCHMARK(PiecesThatLieAbout)->Arg(0)->Arg(300)->Unit(benchmark::kMillisecond)->Iterations(300);
