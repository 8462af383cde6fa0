/*
 * Keeps game time, real time and a UTC clock in static state. BeginFrame moves them on, BeginStep
 * is then repeated until it returns false, and EndSteps must follow: it puts back the frame's
 * `now`, from which the next BeginFrame counts on.
 */
#include "engine/time/Time.h"

#include <algorithm>
#include <chrono>
#include <mutex>

#include "engine/time/NeverBack.h"

int64_t Time::UtcMicroseconds() {
    if (utcSet) return utcOffset + static_cast<int64_t>(realNow * 1e6);
    static NeverBack clock;
    static std::mutex guard;
    std::lock_guard lock(guard);
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return clock.Read(std::chrono::duration_cast<std::chrono::microseconds>(sinceEpoch).count());
}

void Time::SetUtcMicroseconds(int64_t value) {
    // Chosen so that UtcMicroseconds gives exactly `value` at the present realNow.
    utcOffset = value - static_cast<int64_t>(realNow * 1e6);
    utcSet = true;
}

void Time::BeginFrame(float realSeconds) {
    ++frame;
    realNow += realSeconds;
    realDelta = realSeconds;
    delta = frameDelta = std::min(realSeconds * scale, largestDelta);
    now = frameNow = now + delta;
}

// With 0.015 s waiting of a 0.02 s step, a change to 0.01 s leaves 0.0075 s waiting.
void Time::SetFixedStep(float seconds) {
    // What was left for a long step is no backlog of many short ones.
    if (seconds > 0 && seconds < fixedStep && !inStep) lastStep = frameNow - (frameNow - lastStep) * seconds / fixedStep;
    fixedStep = seconds;
}

bool Time::BeginStep() {
    if (fixedStep <= 0 || lastStep + fixedStep > frameNow) return false;
    lastStep += fixedStep;
    inStep = true;
    now = lastStep;
    delta = fixedStep;
    return true;
}

void Time::EndSteps() {
    inStep = false;
    now = frameNow;
    delta = frameDelta;
}
