/*
 * Times Box2D alone on a pile of 300 bodies, once stepping and once casting rays, and then memory
 * reads that depend on each other. The first two each build their own BareWorld, so neither meets
 * bodies the other has moved. StepBare stirs the pile before each step, while RayBare lets it fall
 * first and leaves it still during the timed rounds.
 */
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include <algorithm>
#include <numeric>
#include <random>
#include <vector>

#include "bench/solver/Pile.h"

// The bare solver in a program without the engine: what the body layer is measured against. Like there, it reads no clock.
b2Timer::b2Timer() {}
void b2Timer::Reset() {}
float b2Timer::GetMilliseconds() const { return 0; }

namespace {

struct BareWorld {
    b2World world{{0, -9.81f}};
    std::vector<b2Body*> bodies;

    BareWorld() {
        b2BodyDef still;
        b2Body* ground = world.CreateBody(&still);
        b2PolygonShape box;
        // The floor's top lies at y = 0 and the walls' inner sides at x = -19.5 and 19.5; the
        // pile's centres reach from -17 to 17.8, so nothing starts inside them.
        box.SetAsBox(20, 0.5f, {0, -0.5f}, 0);
        ground->CreateFixture(&box, 0);
        for (float x : {-20.0f, 20.0f}) {
            box.SetAsBox(0.5f, 30, {x, 0}, 0);
            ground->CreateFixture(&box, 0);
        }
        for (int i = 0; i < BodyCount; ++i) {
            Spot spot = SpotOf(i);
            b2BodyDef def;
            def.type = b2_dynamicBody;
            def.position = {spot.x, spot.y};
            // Sleeping bodies would cost the solver next to nothing and make steps hard to
            // compare.
            def.allowSleep = false;
            b2Body* body = world.CreateBody(&def);
            b2CircleShape circle;
            circle.m_radius = 0.4f;
            b2PolygonShape square;
            square.SetAsBox(0.4f, 0.4f);
            b2FixtureDef fixture;
            fixture.shape = spot.ball ? static_cast<b2Shape*>(&circle) : &square;
            fixture.density = 1;
            fixture.friction = 0.4f;
            body->CreateFixture(&fixture);
            bodies.push_back(body);
        }
    }
    void Stir(int step) {
        // One body in ten gets a push each step: body 7 to the right at step 7, to the left at
        // step 17.
        for (size_t i = static_cast<size_t>(step % 10); i < bodies.size(); i += 10)
            bodies[i]->SetLinearVelocity({step % 20 < 10 ? 3.0f : -3.0f, 4});
    }
};

void StepBare(benchmark::State& state) {
    BareWorld bare;
    int step = 0;
    for (auto _ : state) {
        bare.Stir(++step);
        bare.world.Step(0.02f, 8, 3);
    }
}
BENCHMARK(StepBare)->Iterations(2000)->Unit(benchmark::kMicrosecond);

void RayBare(benchmark::State& state) {
    BareWorld bare;
    for (int i = 0; i < 100; ++i) bare.world.Step(0.02f, 8, 3);
    struct Nearest : b2RayCastCallback {
        float ReportFixture(b2Fixture* found, const b2Vec2&, const b2Vec2&, float fraction) override {
            fixture = found;
            // Cuts the ray at this hit, so the last fixture stored is the nearest; null stays when
            // nothing is hit.
            return fraction;
        }
        b2Fixture* fixture = nullptr;
    };
    int turn = 0;
    for (auto _ : state) {
        Nearest nearest;
        float angle = static_cast<float>(++turn % 360) * b2_pi / 180;
        bare.world.RayCast(&nearest, {0, 15}, {30 * std::cos(angle), 15 + 30 * std::sin(angle)});
        benchmark::DoNotOptimize(nearest.fixture);
    }
}
BENCHMARK(RayBare);

// One look after another into 16 MB. Neighbours of a virtual machine can make it five times as long, and large places with it.
void LookIntoMemory(benchmark::State& state) {
    struct alignas(64) Line {
        uint32_t next;
    };
    std::vector<Line> lines(16 << 20 >> 6);
    std::vector<uint32_t> order(lines.size());
    std::iota(order.begin(), order.end(), 0);
    std::shuffle(order.begin(), order.end(), std::minstd_rand(1));
    // Joins all 262144 lines in one ring, so the walk can't get caught in a short loop that fits
    // the cache.
    for (size_t i = 0; i < order.size(); ++i) lines[order[i]].next = order[(i + 1) % order.size()];
    uint32_t at = 0;
    for (auto _ : state) benchmark::DoNotOptimize(at = lines[at].next);
}
BENCHMARK(LookIntoMemory)->Iterations(2000000);

}
