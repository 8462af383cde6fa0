#pragma once

#include "engine/time/TimeScale.h"

// Lets the game run faster, as long as it lives.
class TimeRush {
public:
    explicit TimeRush(float scale) { TimeScale::MoveTo(scale, 4); }
    ~TimeRush() { TimeScale::Reset(); }
    TimeRush(const TimeRush&) = delete;
    TimeRush& operator=(const TimeRush&) = delete;
};
