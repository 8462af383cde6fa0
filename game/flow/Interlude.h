#pragma once

#include "engine/time/Routine.h"
#include "engine/time/TimeScale.h"
#include "game/controls/ControlSystemManager.h"

// Something is shown and nobody steers, as long as this lives: briskly, and faster for whoever knows it. Who presses something
// sees the rest of it faster still.
class Interlude {
public:
    explicit Interlude(bool known) : hurried(known ? 8 : Fast) { TimeScale::MoveTo(known ? Fast : Brisk, 4); }
    ~Interlude() { TimeScale::Reset(); }
    Interlude(const Interlude&) = delete;
    Interlude& operator=(const Interlude&) = delete;

    RoutineWait Until(std::function<bool()> over) const {
        return ::Until([pace = hurried, over = std::move(over)] {
            if (ControlSystemManager::WantsToGoOn()) TimeScale::MoveTo(pace, 20);
            return over();
        });
    }

private:
    static constexpr float Brisk = 1.75f, Fast = 2.5f;
    const float hurried;
};
