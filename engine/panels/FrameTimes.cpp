/*
 * Puts a window with the real time since the last frame and the figures of each ProfilerSample on
 * the screen in development runs. A hook registers Draw with Panels::drawing, which calls it once
 * a frame.
 */
#include <cstdio>
#include <utility>

#include "engine/Engine.h"
#include "engine/panels/Panels.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"

namespace {

void Line(const std::string& name, float milliseconds, int calls) {
    char time[32];
    std::snprintf(time, sizeof time, "%.3f ms", static_cast<double>(milliseconds));
    Panel::Row([&] {
        Panel::Label(name, 200);
        Panel::Label(time, 80);
        Panel::Label(std::to_string(calls) + " x", 50);
    });
}

// Development runs show what the last frame was spent on.
void Draw() {
    // Static because Window writes the dragged position back into it. A screen 1920 wide gives x =
    // 1530 at first.
    static Rect place{static_cast<float>(Screen::width) - 390, 10, 380, 160};   // labs have their windows on the left
    Panel::Window("Frame", place, [] {
        Line("Since the last frame", Time::RealDelta() * 1000, 1);
        for (const ProfilerSample* sample : ProfilerSample::All()) Line(sample->name, sample->LastFrame().milliseconds, sample->LastFrame().calls);
    });
}

const EngineHook show(Engine::Moment::BeforeFirstScene, [] {
    static uint64_t shown = 0;
    // Removing the earlier entry first keeps a repeated start from drawing the window twice.
    if (shown) Panels::drawing.Remove(std::exchange(shown, 0));
    if (Engine::GivenOptions().development) shown = Panels::drawing.Add(Draw);
});

}
