#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/MyFunction.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"

// Five mechs in battle, with all their shots, over the same place without them: 0.5 ms a frame is the goal, drawing left
// out. "worst" is the longest frame in ms from their arrival until the last one has blown up: below 20.
static void Mechs(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    Engine::Options options;
    options.hidden = options.silent = true;
    options.seed = 1;
    Engine::Start(options);
    Scenes::Load("MechYard");
    for (int i = 0; i < 60; ++i) Engine::Frame(1 / 60.0f);
    Destroy(FindObject("Opening"));
    MyFunction::Shared()->Player->Get<DeathEffectManager>()->Niesmiertelny = true;

    double worst = 0;
    auto frame = [&] {
        const auto start = Clock::now();
        Engine::Frame(1 / 60.0f);
        worst = std::max(worst, std::chrono::duration<double>(Clock::now() - start).count() * 1000);
    };
    frame();
    worst = 0;
    std::vector<Ref<Object>> mechs;
    const char* kinds[] = {"Scout", "Hound", "Spider", "Tower", "Scout"};
    for (int i = 0; i < state.range(0); ++i) mechs.push_back(Pools::Get("P").Take(Templates::Find(std::string("Mechs/") + kinds[i]), {i < 3 ? 3 + 4.0f * static_cast<float>(i) : -5.0f * static_cast<float>(i), -5}));
    for (auto _ : state) frame();
    for (const Ref<Object>& mech : mechs) {
        DamageInfo end(MyFunction::Shared()->Player, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        mech->Get<CreatureQztEnemyBridge>()->TakeDamage(end);
    }
    for (int i = 0; i < 480; ++i) frame();
    state.counters["worst"] = worst;
    Engine::Stop();
}
BENCHMARK(Mechs)->Arg(0)->Arg(5)->Unit(benchmark::kMillisecond)->Iterations(900);
