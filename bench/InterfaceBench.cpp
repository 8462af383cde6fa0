/*
 * Measures the interface by itself, by calling the canvases directly; no engine frame runs while
 * the timer does. The three benchmarks share one settings page and differ in what is new before
 * each update: the whole page, nothing, or the text of one label. The steady one also paints into
 * a draw list, so its time is not for layout alone.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

namespace {

// A settings page of 150 elements: rows with a name and a control.
Ref<Object> MakePage(Ref<Object> canvas) {
    Ref<Object> list = Copy(Templates::Find("Interface/List"), canvas);
    RectTransform::Of(*list)->Stretch(20, 20, 20, 20);
    Ref<Object> rows = list->FindChild("View/Rows");
    const char* const controls[] = {"Interface/Switch", "Interface/Tick", "Interface/Slider", "Interface/TextField"};
    // The four controls take turns, so the 36 rows hold nine of each.
    for (int i = 0; i < 36; ++i) {
        Ref<Object> row = Copy(Templates::Find("Interface/SettingsRow"), rows);
        row->GetBelow<Label>()->SetText("Setting number " + std::to_string(i));
        Copy(Templates::Find(controls[i % 4]), row);
    }
    return list;
}

Ref<Object> MakeCanvas() {
    Ref<Object> top = Object::Create("Canvas");
    top->Add<Canvas>()->referenceSize = {1600, 900};
    return top;
}

}

static void FirstLayoutOfASettingsPage(benchmark::State& state) {
    Engine::Start({.width = 1600, .height = 900, .hidden = true});
    Ref<Object> canvas = MakeCanvas();
    DestroyNow(MakePage(canvas));   // fonts and pictures are there
    for (auto _ : state) {
        state.PauseTiming();
        Ref<Object> page = MakePage(canvas);
        state.ResumeTiming();
        // The page was made while the timer stood still, so what is timed here is its first update
        // and not the copying of templates.
        Canvas::UpdateAll();
        state.PauseTiming();
        // Clearing away is not timed either, and the next iteration finds the canvas without a
        // page again.
        DestroyNow(page);
        Engine::Frame(0.016f);
        state.ResumeTiming();
    }
    // The pages of the loop have been destroyed, so another one is made just to be counted.
    state.counters["pictures and texts"] = static_cast<double>(MakePage(canvas)->GetAllBelow<Graphic>().size());
    Engine::Stop();
}
BENCHMARK(FirstLayoutOfASettingsPage)->Unit(benchmark::kMicrosecond);

static void SteadyFrameOfASettingsPage(benchmark::State& state) {
    Engine::Start({.width = 1600, .height = 900, .hidden = true});
    MakePage(MakeCanvas());
    Engine::Frame(0.016f);
    DrawList list;
    for (auto _ : state) {
        Canvas::UpdateAll();
        // Without this the items of all iterations would pile up, and the counter below would no
        // longer tell what one frame draws.
        list.Clear();
        for (Canvas* canvas : Canvas::All()) canvas->Paint(list);
    }
    state.counters["draw items"] = static_cast<double>(list.items.size());
    Engine::Stop();
}
BENCHMARK(SteadyFrameOfASettingsPage)->Unit(benchmark::kMicrosecond);

static void OneChangedLabelOfASettingsPage(benchmark::State& state) {
    Engine::Start({.width = 1600, .height = 900, .hidden = true});
    Ref<Label> label = MakePage(MakeCanvas())->GetBelow<Label>();
    Engine::Frame(0.016f);
    int number = 0;
    for (auto _ : state) {
        // Counting up makes each text differ from the one before, so every update has a real
        // change to deal with.
        label->SetText(std::to_string(++number));
        Canvas::UpdateAll();
    }
    Engine::Stop();
}
BENCHMARK(OneChangedLabelOfASettingsPage)->Unit(benchmark::kMicrosecond);
