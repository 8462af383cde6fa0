/*
 * Times whole engine frames in two settings: a scene of enemies with or without seventy more, and
 * the captain's scene with or without a full fight. Each run starts the engine, loads its scene,
 * lets 60 frames pass untimed and stops the engine at the end. Quiet and HeightOfAFight share one
 * function and differ by its flag alone, so the cost of a fight is the difference between their
 * times.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"

// The height of a fight: seventy small enemies, a hundred and fifty bullets in the air, four hundred pellets a second and
// the laser. What it costs over the same place without any of it, drawing left out.

namespace {

// Seventy enemies, all kinds mixed, in sight of the captain.
void Crowd(Pool& pool) {
    const char* kinds[] = {"Latwy", "Zelek", "Pajak", "Kaktus_Enemy", "Kaktus_EnemyDlugi", "Kaktus_Wysoki", "Kaktus_Pink", "Wasp", "Robal", "RobalPlujacy", "Osmiornica", "Lowca"};
    for (int i = 0; i < 70; ++i) {
        // The kinds take turns: i = 12 starts again at the first, so of 70 enemies the first ten
        // kinds get six each and the last two get five.
        pool.Take(Templates::Find(std::string("Enemies/") + kinds[i % std::size(kinds)]), Vector3(Random::Range(-18.0f, 18.0f), Random::Range(2.0f, 12.0f)));
    }
}

void Minds(benchmark::State& state) {
    Engine::Options options;
    options.hidden = options.silent = true;
    Engine::Start(options);
    Scenes::Load("Enemies");
    for (int i = 0; i < 60; ++i) Engine::Frame(1 / 60.0f);
    // Arg 0 measures the scene as it is and Arg 1 adds the crowd. It comes after the 60 frames of
    // settling, so its arrival is part of what is timed.
    if (state.range(0)) Crowd(Pools::Get("P"));
    for (auto _ : state) Engine::Frame(1 / 60.0f);
    Engine::Stop();
}

void Fight(benchmark::State& state, bool fights) {
    Engine::Options options;
    options.hidden = options.silent = true;
    Engine::Start(options);
    Scenes::Load("Captain");
    for (int i = 0; i < 60; ++i) Engine::Frame(1 / 60.0f);
    Pool& pool = Pools::Get("P");
    Ref<Object> bullet = Templates::Find("Shots/EnemyBullet"), beam = Templates::Find("Shots/Beam");
    Ref<ParticleSystem> pellets;
    if (fights) {
        MyFunction::Shared()->Player->Get<DeathEffectManager>()->Niesmiertelny = true;
        Crowd(pool);
        pellets = Copy(Templates::Find("Particles/Pellets"), Vector3(0, 8))->Get<ParticleSystem>();
        pellets->emission.rate = 400;
        pellets->loop = true;
        pellets->Play();
    }
    int frame = 0;
    for (auto _ : state) {
        if (fights) {
            // Tops the bullets up before each frame: if Count gives 130, 20 more are taken. This
            // happens inside the timed loop, so the refill counts as part of the fight.
            for (int missing = 150 - pool.Count(bullet); missing > 0; --missing) {
                Ref<Object> shot = pool.Take(bullet, Vector3(Random::Range(-18.0f, 18.0f), 14), Quaternion::AroundZ(Random::Range(0.0f, 180.0f)));
                shot->Get<ISpeed>()->SetupSpeed(9);
            }
            // The first beam comes in the first timed frame, then one every 110 frames: 0, 110,
            // 220 and so on up to 1100, which makes 11 in 1200 iterations.
            if (frame++ % 110 == 0) pool.Take(beam, MyFunction::Shared()->Player->Position());
        }
        Engine::Frame(1 / 60.0f);
    }
    Engine::Stop();
}

void Quiet(benchmark::State& state) { Fight(state, false); }
void HeightOfAFight(benchmark::State& state) { Fight(state, true); }
BENCHMARK(Minds)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(900);
BENCHMARK(Quiet)->Unit(benchmark::kMillisecond)->Iterations(1200);
BENCHMARK(HeightOfAFight)->Unit(benchmark::kMillisecond)->Iterations(1200);

}
