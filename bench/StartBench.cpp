#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/render/Rendering.h"
#include "engine/scene/Scene.h"
#include "game/flow/startup/GameLaunchFlow.h"

// From the start of the program to the title's first picture; at most 1.5 s. The first round is the one that counts: later
// ones find pictures and sounds in memory.
static void TheTitleShows(benchmark::State& state) {
    for (auto _ : state) {
        Engine::Options options;
        options.hidden = options.silent = true;
        options.width = 1600;
        options.height = 900;
        Engine::Start(options);
        Scenes::Load(GameLaunchFlow::LoadingSceneName);
        while (!Scenes::IsLoaded(GameLaunchFlow::MainMenuSceneName)) Engine::Frame(1 / 60.0f);
        Engine::Frame(1 / 60.0f);
        Rendering::Paint();
        state.PauseTiming();
        Engine::Stop();
        state.ResumeTiming();
    }
}
BENCHMARK(TheTitleShows)->Unit(benchmark::kMillisecond)->Iterations(1);
