/*
 * Measures twelve creatures on the same dug ground, once put together in code from presets and
 * once copied from templates. Each iteration gives every motor its input, runs one frame as long
 * as a physics step and then one of zero length. The second stands for the cost of showing them,
 * and taking it from the first leaves the cost of the step. Both go out as counters, because the
 * time that the library prints covers the two frames together.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"

// Twelve four-legged creatures walk to and fro on dug terrain: what a physics step costs, and what showing them costs.

namespace {

double Seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

Ref<Tile> Earth() {
    static Ref<Tile> tile = new Tile;
    return tile;
}

// Small cells, dug to different depths.
void DigGround() {
    Ref<Object> ground = Object::Create("ground");
    ground->Add<Grid>()->cellSize = {0.25f, 0.25f, 0};
    Ref<Tilemap> map = ground->Add<Tilemap>();
    // The fixed seed gives both benchmarks the same ground, without which their numbers could not
    // be compared.
    SeededRandom random(5);
    std::vector<Cell> cells;
    int height = 0;
    for (int x = -120; x < 120; ++x) {
        // The height changes at every third column and is held between -3 and 3, so a column that
        // starts at y = -12 is 9 to 15 cells deep.
        if (x % 3 == 0) height = Clamp(height + random.Range(-1, 2), -3, 3);
        for (int y = -12; y < height; ++y) cells.emplace_back(x, y);
    }
    map->SetTiles(cells, Earth());
    ground->Add<TileCollider>();
}

void Creatures(benchmark::State& state, bool sprites) {
    Engine::Options options;
    options.hidden = options.silent = true;
    Engine::Start(options);
    DigGround();
    // Kinds and Names must keep the same order, since i % 3 picks from either and the two
    // benchmarks are meant to have matching creatures.
    constexpr CreatureSpecies Kinds[] = {CreatureSpecies::MossRunner, CreatureSpecies::HoundQuadruped, CreatureSpecies::SpiderQuadruped};
    constexpr const char* Names[] = {"Creatures/MossRunner", "Creatures/HoundQuadruped", "Creatures/SpiderQuadruped"};
    std::vector<Ref<CreatureAgentMotor2D>> motors;
    for (int i = 0; i < 12; ++i) {
        const Vector3 at(-20 + 3.4f * static_cast<float>(i), 2);
        Ref<Object> object;
        if (sprites) {
            object = Copy(Templates::Find(Names[i % 3]), at);
        } else {
            object = Object::Create("creature");
            // Stays inactive while the position and the tuning are set, so that the creature first
            // becomes active with both in place.
            object->SetActive(false);
            object->SetPosition(at);
            object->Add<ProceduralCreature2D>()->tuning = CreatureTuning::Preset(Kinds[i % 3]).Copy();
            object->SetActive(true);
        }
        motors.push_back(object->Add<CreatureAgentMotor2D>());
    }
    double steps = 0, frames = 0;
    int count = 0;
    for (auto _ : state) {
        // The direction changes every 200 iterations: 1 while count is 0 to 199, -1 from 200 to
        // 399, then 1 again.
        for (const auto& motor : motors) motor->Submit({.input = {count / 200 % 2 ? -1.0f : 1.0f, 0}});
        const double start = Seconds();
        Engine::Frame(Time::FixedStep());
        const double middle = Seconds();
        Engine::Frame(0);   // nothing but showing them
        const double end = Seconds();
        frames += end - middle;
        // If the first frame takes 3 ms and the second 1 ms, steps grows by 2 ms and frames by 1
        // ms.
        steps += (middle - start) - (end - middle);
        ++count;
    }
    state.counters["ms a step"] = steps * 1000 / count;
    state.counters["ms a frame"] = frames * 1000 / count;
    Engine::Stop();
}

void TwelveInInk(benchmark::State& state) { Creatures(state, false); }
void TwelveInSprites(benchmark::State& state) { Creatures(state, true); }
BENCHMARK(TwelveInInk)->Unit(benchmark::kMillisecond)->Iterations(2000);
BENCHMARK(TwelveInSprites)->Unit(benchmark::kMillisecond)->Iterations(2000);

}
