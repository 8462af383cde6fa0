#pragma once

#include "engine/Engine.h"
#include "engine/render/Rendering.h"
#include "engine/time/ProcessorClock.h"

// Runs a frame and draws it. Answers the game's own share in s, without the graphics driver.
inline double OwnFrame() {
    const auto start = ProcessorClock::now();
    Engine::Frame(1 / 60.0f);
    const double own = ProcessorClock::SecondsSince(start) - Rendering::seconds;   // off screen it only looked who is seen; drawing does so again
    Rendering::Paint();
    return own + Rendering::seconds;
}
