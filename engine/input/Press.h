#pragma once

#include <cstdint>

// A key or button, frame by frame. What happens faster than frames follow is shown one change a frame, so that even the
// shortest press is seen.
class Press {
public:
    bool held = false, wentDown = false, wentUp = false;   // as in this frame; the last two: since the last one

    void Feed(bool down) {
        if (down != Fed()) ahead < Most ? ++ahead : --ahead;   // of too many, the last one counts
    }
    bool Fed() const { return held != (ahead % 2 == 1); }   // as it was last fed
    void Release() { ahead = held ? 1 : 0; }
    void NextFrame() {
        wentDown = wentUp = false;
        if (ahead == 0) return;
        --ahead;
        held = !held;
        (held ? wentDown : wentUp) = true;
    }

private:
    static constexpr uint8_t Most = 8;
    uint8_t ahead = 0;   // changes still to be shown
};
