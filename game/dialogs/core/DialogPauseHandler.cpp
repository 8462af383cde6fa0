#include "game/dialogs/core/DialogPauseHandler.h"

#include "engine/time/Time.h"

void DefaultTimeScalePauseHandler::Pause() {
    if (paused) return;
    previousTimeScale = Time::Scale();
    Time::SetScale(0);
    paused = true;
}

void DefaultTimeScalePauseHandler::Resume() {
    if (!paused) return;
    Time::SetScale(previousTimeScale);
    paused = false;
}
