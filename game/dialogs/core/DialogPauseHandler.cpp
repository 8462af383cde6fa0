/*
 * Sets the time scale to 0 and later puts back the goal it had before; a second Pause or Resume
 * does nothing.
 */
#include "game/dialogs/core/DialogPauseHandler.h"

#include "engine/time/TimeScale.h"

void DefaultTimeScalePauseHandler::Pause() {
    if (paused) return;
    previousTimeScale = TimeScale::Goal();   // it may be on its way there
    TimeScale::SetNow(0);
    paused = true;
}

void DefaultTimeScalePauseHandler::Resume() {
    if (!paused) return;
    TimeScale::SetNow(previousTimeScale);
    paused = false;
}
