/*
 * Measures the engine's physics layer in four ways: a step of a stirred pile of bodies, a ray shot
 * into that pile, the digging of one cell in a tile map, and a whole frame on a planet with many
 * bodies and path seekers. LayerWorld builds the pile for the first two. The step benchmark works
 * out its own time from two frames, while the others leave that to the library's clock.
 */
#include <benchmark/benchmark.h>

#include "bench/Running.h"
#include "bench/solver/Pile.h"
#include "engine/Engine.h"
#include "engine/ai/Avoidance.h"
#include "engine/ai/PathAgent.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/ProcessorClock.h"

// The body layer on the same world as the bare solver in solver/SolverBench.cpp.

namespace {

struct LayerWorld {
    // Has to stay the first member: it is then made before the constructor creates objects, and
    // destroyed after bodies has let go of its references.
    Running running;
    std::vector<Ref<Body>> bodies;

    static Ref<Object> Box(Vector2 position, Vector2 size) {
        Ref<Object> object = Object::Create("wall");
        object->SetPosition(position);
        object->Add<BoxCollider>()->SetSize(size);
        return object;
    }
    LayerWorld() {
        // The floor's top is at y = 0, and the inner faces of the two walls are at x = -19.5 and x
        // = 19.5.
        Box({0, -0.5f}, {40, 1});
        Box({-20, 0}, {1, 60});
        Box({20, 0}, {1, 60});
        for (int i = 0; i < BodyCount; ++i) {
            Spot spot = SpotOf(i);
            Ref<Object> object = Object::Create("body");
            object->SetPosition({spot.x, spot.y, 0});
            if (spot.ball) object->Add<CircleCollider>()->SetRadius(0.4f);
            else object->Add<BoxCollider>()->SetSize({0.8f, 0.8f});
            Ref<Body> body = object->Add<Body>();
            // Sleeping bodies would drop out of the work and make later steps cheaper than early
            // ones.
            body->neverSleep = true;
            body->angularDamping = 0;
            body->SetMassFromShapes();
            bodies.push_back(body);
        }
    }
    void Stir(int step) {
        // Pushes every tenth body, starting one further each step: step 13 takes bodies 3, 13, 23
        // and so on, and sends them to the left, as 13 % 20 is not below 10. This keeps the pile
        // from settling.
        for (size_t i = static_cast<size_t>(step % 10); i < bodies.size(); i += 10)
            bodies[i]->SetVelocity({step % 20 < 10 ? 3.0f : -3.0f, 4});
    }
};

void StepLayer(benchmark::State& state) {
    LayerWorld layer;
    Engine::Frame(0);   // reads the sounds that the game wants from the start
    int step = 0;
    for (auto _ : state) {
        layer.Stir(++step);
        const auto start = ProcessorClock::now();
        Engine::Frame(0.02f);
        const double whole = ProcessorClock::SecondsSince(start);
        const auto middle = ProcessorClock::now();
        Engine::Frame(0);   // the same without a step
        // If the frame with a step takes 900 microseconds and the one without takes 200, 700 are
        // reported. It needs UseManualTime at the registration to have an effect.
        state.SetIterationTime(whole - ProcessorClock::SecondsSince(middle));
    }
}
BENCHMARK(StepLayer)->Iterations(2000)->UseManualTime()->Unit(benchmark::kMicrosecond);

void RayLayer(benchmark::State& state) {
    LayerWorld layer;
    // Two seconds for the pile to come down before the first ray; nothing stirs it here.
    for (int i = 0; i < 100; ++i) Engine::Frame(0.02f);
    int turn = 0;
    for (auto _ : state) {
        // One degree further for each ray: turn 90 points straight up, and turn 270 straight down
        // into the pile, where a length of 30 is enough to reach the floor from y = 15.
        float angle = static_cast<float>(++turn % 360) * DegToRad;
        RayHit hit = Physics::Ray({0, 15}, {std::cos(angle), std::sin(angle)}, 30);
        benchmark::DoNotOptimize(hit);
    }
}
BENCHMARK(RayLayer);

// One cell dug on a planet of 60 x 60, and the collider brought up to date.
void DigOneCell(benchmark::State& state) {
    Running running;
    Ref<Object> object = Object::Create("planet");
    Ref<Tilemap> map = object->Add<Tilemap>();
    Ref<Tile> tile = new Tile;
    for (int y = 0; y < 60; ++y) {
        for (int x = 0; x < 60; ++x) {
            // Leaves one cell in five empty, 720 of 3600: (0, 0) gives 0 and stays open, (1, 0)
            // gives 7 % 5 = 2 and is filled. The collider thus has many edges.
            if ((x * 7 + y * 13) % 5 != 0) map->SetTile({x, y}, tile);
        }
    }
    object->Add<TileCollider>();
    Physics::Refresh();
    int cell = 0;
    for (auto _ : state) {
        ++cell;
        // Spreads the digging over the map: cell 1 gives (7, 0) and cell 6 gives (42, 1).
        Cell at(cell * 7 % 60, cell * 11 / 60 % 60);
        // Switches the cell over, so there is a change to make even when the same cell comes round
        // again.
        map->SetTile(at, map->HasTile(at) ? nullptr : tile);
        Physics::Refresh();
        state.PauseTiming();
        Engine::Frame(0.02f);
        state.ResumeTiming();
    }
}
BENCHMARK(DigOneCell)->Unit(benchmark::kMicrosecond);

// The heaviest place: 300 bodies and 80 agents that look for paths on a planet of 60 x 60 cells with caves.
void StepOnAPlanet(benchmark::State& state) {
    Running running;
    Ref<Object> planet = Object::Create("planet");
    Ref<Tilemap> map = planet->Add<Tilemap>();
    Ref<Tile> tile = new Tile;
    for (int y = 0; y < 60; ++y) {
        for (int x = 0; x < 60; ++x) {
            if (PerlinNoise(static_cast<float>(x) * 0.17f, static_cast<float>(y) * 0.17f) < 0.45f) map->SetTile({x, y}, tile);
        }
    }
    planet->Add<TileCollider>();
    Ref<Paths> paths = Object::Create("paths")->Add<Paths>();
    GridGraph graph;
    graph.center = {30, 30};
    graph.SetDimensions(80, 80, 1);
    graph.obstacles = LayerMask::Of({0});
    paths->graphs.push_back(graph);
    paths->ScanNow();
    // Turns a number into a scattered place, then asks the graph for the nearest one it has: seed
    // 3 wants (51, 9). The graph must have been scanned before this is called.
    auto open = [&](int seed) {
        Vector2 wanted(static_cast<float>(seed * 37 % 60), static_cast<float>(seed * 23 % 60));
        return paths->Nearest(wanted).position;
    };
    std::vector<Ref<PathAgent>> agents;
    for (int i = 0; i < 300; ++i) {
        Ref<Object> object = Object::Create("body");
        // Not in the graph's obstacle mask, which holds layer 0 alone, so the bodies do not count
        // as obstacles in the graph.
        object->layer = 9;
        object->SetPosition(open(i));
        object->Add<CircleCollider>()->SetRadius(0.3f);
        Ref<Body> body = object->Add<Body>();
        // The first 80 go on to become path seekers without gravity; the other 220 stay plain
        // bodies.
        if (i >= 80) continue;
        body->gravityScale = 0;
        object->Add<CrowdAvoidance>();
        agents.push_back(object->Add<PathAgent>());
    }
    int step = 0;
    for (auto _ : state) {
        // Every fourth step one agent gets a new goal: step 8 sends agent 2 off, and after 320
        // steps each of the 80 has had a turn.
        if (++step % 4 == 0) agents[static_cast<size_t>(step / 4 % 80)]->destination = open(step);
        Engine::Frame(0.02f);
    }
}
BENCHMARK(StepOnAPlanet)->Iterations(3000)->Unit(benchmark::kMicrosecond);

}
