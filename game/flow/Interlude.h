#pragma once

#include "engine/time/Routine.h"
#include "engine/time/TimeScale.h"
#include "game/controls/ControlSystemManager.h"

// Something is shown and nobody steers, as long as this lives. Who knows it sees it faster, and who presses something the rest
// of it faster still.
class Interlude {
public:
    explicit Interlude(bool known) : hurried(known ? 8 : Brisk) { TimeScale::MoveTo(known ? Brisk : 1, 4); }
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
    static constexpr float Brisk = 2.5f;
    const float hurried;
};
