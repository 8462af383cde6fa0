/*
 * Times two test scenes: how long the lab takes from a new seed until a new captain is there, and
 * what a frame costs with one walker or none. Begin loads the scene with a fixed seed and runs 60
 * frames before either.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Object.h"
#include "engine/scene/Scene.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"

static void Begin(const char* scene) {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.seed = 1;
    Engine::Start(options);
    Scenes::Load(scene);
    for (int i = 0; i < 60; ++i) Engine::Frame(1 / 60.0f);
}

// From F5 until the captain is there, on the largest planet: 1 s is the goal.
static void PlaceFromASeed(benchmark::State& state) {
    Begin("TestowanieMiejsc");
    PlaceDebuggerController& lab = *FindAny<PlaceDebuggerController>();
    while (!lab.IsReadyForPlanetTest()) Engine::Frame(1 / 60.0f);
    lab.forceRadius = true;
    lab.forcedRadius = 1000;
    for (auto _ : state) {
        ++lab.seed;
        lab.Generate();
        // The wait below ends when a captain is there who is not this one. It relies on Generate
        // returning before the new captain is set; otherwise it would not end.
        const Ref<Object> before = MyFunction::Shared()->Player;
        while (!MyFunction::Shared()->Player || MyFunction::Shared()->Player == before) Engine::Frame(1 / 60.0f);
        // The lab has to be ready again before the next Generate, but this rest of the wait is not
        // part of the goal and is not timed.
        state.PauseTiming();
        while (!lab.IsReadyForPlanetTest()) Engine::Frame(1 / 60.0f);
        state.ResumeTiming();
    }
    Engine::Stop();
}
BENCHMARK(PlaceFromASeed)->Unit(benchmark::kMillisecond)->Iterations(8);

// A frame of the walkers' yard: without them, then with the crab, the mech and the crawler alone.
static void Walker(benchmark::State& state) {
    Begin("Walkers");
    const char* names[] = {"", "Crab", "Mech", "Crawler"};
    for (int64_t i = 1; i < 4; ++i) {
        // Arg 0 matches no name, so all three are switched off for the baseline; Arg 2 leaves the
        // mech alone.
        if (i != state.range(0)) FindObject(names[i])->SetActive(false);
    }
    // The key goes down once and is not let go, so it is held through all the timed frames.
    Input::KeyChanged(Key::D, true);
    for (auto _ : state) Engine::Frame(1 / 60.0f);
    Engine::Stop();
}
BENCHMARK(Walker)->DenseRange(0, 3)->Unit(benchmark::kMicrosecond)->Iterations(600);
