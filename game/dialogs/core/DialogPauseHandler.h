#pragma once

#include "engine/time/TimeScale.h"

// How a dialog that pauses the game does so.
class IDialogPauseHandler {
public:
    virtual ~IDialogPauseHandler() = default;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
};

// Stops the game's time.
class DefaultTimeScalePauseHandler : public IDialogPauseHandler {
public:
    void Pause() override { hold.Begin(0); }
    void Resume() override { hold.End(); }

private:
    TimeHold hold;
};
