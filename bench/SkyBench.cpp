#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/Engine.h"
#include "engine/render/Rendering.h"
#include "engine/scene/Scene.h"

// What the player sees behind everything. Goals on a desktop core: the map opens within 500 ms and takes 0.5 ms a frame,
// drawing included, without the graphics driver.
namespace {

double Frame() {
    auto start = std::chrono::steady_clock::now();
    Engine::Frame(1 / 60.0f);
    const double own = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    Rendering::Paint();
    return own + Rendering::seconds;
}

void SkyFrame(benchmark::State& state, const char* scene) {
    Engine::Start({.width = 1280, .height = 720, .hidden = true, .silent = true, .seed = 1});
    auto start = std::chrono::steady_clock::now();
    Scenes::Load(scene);
    for (int i = 0; i < 3; ++i) Frame();
    state.counters["opens_ms"] = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() * 1000;
    for (int i = 0; i < 60; ++i) Frame();
    for (auto _ : state) state.SetIterationTime(Frame());
    Engine::Stop();
}
BENCHMARK_CAPTURE(SkyFrame, Map, "UI_Space")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK_CAPTURE(SkyFrame, CloudsAndStars, "Sky")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);

}
