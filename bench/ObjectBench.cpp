/*
 * Measures two basic costs of the object system: running Update on ten thousand components, and
 * copying a template with all its children. The two component classes exist for these benchmarks
 * alone.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/object/LifeCycle.h"
#include "engine/scene/Scene.h"

// One empty frame callback.
class Idler : public Component {
public:
    int counted = 0;
    void Update() { ++counted; }
};
DESCRIBE(Idler, counted)

// About what a usual component holds.
class Furnishing : public Component {
public:
    std::string label = "lamp";
    Vector3 place;
    Color tint;
    float size = 1, weight = 2;
    int count = 3;
    Ref<Object> neighbour;
    Ref<Furnishing> partner;
};
DESCRIBE(Furnishing, label, place, tint, size, weight, count, neighbour, partner)

static void TenThousandFrameCallbacks(benchmark::State& state) {
    Engine::Start({});
    for (int i = 0; i < 10000; ++i) Object::Create("o")->Add<Idler>();
    // One whole frame comes first, so that work done once for new components is not in the timed
    // runs.
    Engine::Frame(0.016f);
    for (auto _ : state) LifeCycle::Run(LifeCycle::Updates);
    Engine::Stop();
}
BENCHMARK(TenThousandFrameCallbacks)->Unit(benchmark::kMicrosecond);

static void CopyingATemplateOf20ObjectsAnd60Components(benchmark::State& state) {
    Engine::Start({});
    Ref<Object> top = Object::Create("top");
    Ref<Object> at = top;
    for (int i = 0; i < 20; ++i) {
        // Builds chains below top: parts 1 to 4 hang one under the other, and parts 5, 10 and 15
        // each start a new chain at top.
        if (i > 0) at = Object::Create("part", i % 5 == 0 ? top : at);
        for (int c = 0; c < 3; ++c) {
            Ref<Furnishing> furnishing = at->Add<Furnishing>();
            furnishing->neighbour = top;
            // Both references point into the template itself, so a copy has links between its own
            // parts to deal with. The very first Furnishing is its own partner.
            furnishing->partner = top->Get<Furnishing>();
        }
    }
    std::vector<Ref<Object>> copies;
    for (auto _ : state) {
        copies.push_back(Copy(top));
        // Copies are kept until there are 200, which is 4000 objects, and then destroyed with the
        // timer stopped. So the time is for copying alone, and the number of living objects stays
        // limited.
        if (copies.size() < 200) continue;
        state.PauseTiming();
        for (const Ref<Object>& copy : copies) Destroy(copy);
        copies.clear();
        Engine::Frame(0.016f);
        state.ResumeTiming();
    }
    Engine::Stop();
}
BENCHMARK(CopyingATemplateOf20ObjectsAnd60Components)->Unit(benchmark::kMicrosecond);
