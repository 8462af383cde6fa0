#include <benchmark/benchmark.h>

#include <chrono>

#include "bench/OwnFrame.h"
#include "engine/scene/Scene.h"

// What the player sees behind everything. Goals on a desktop core: the map opens within 500 ms and takes 0.5 ms a frame,
// drawing included, without the graphics driver.
namespace {

void SkyFrame(benchmark::State& state, const char* scene) {
    Engine::Start({.width = 1280, .height = 720, .hidden = true, .silent = true, .seed = 1});
    auto start = std::chrono::steady_clock::now();
    Scenes::Load(scene);
    for (int i = 0; i < 3; ++i) OwnFrame();
    state.counters["opens_ms"] = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() * 1000;
    for (int i = 0; i < 60; ++i) OwnFrame();
    for (auto _ : state) state.SetIterationTime(OwnFrame());
    Engine::Stop();
}
BENCHMARK_CAPTURE(SkyFrame, Map, "UI_Space")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK_CAPTURE(SkyFrame, CloudsAndStars, "Sky")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);

}
