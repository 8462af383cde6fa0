#pragma once

// How a dialog that pauses the game does so.
class IDialogPauseHandler {
public:
    virtual ~IDialogPauseHandler() = default;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
};

// Stops the game by its time scale. A change of the scale while it is paused is undone.
class DefaultTimeScalePauseHandler : public IDialogPauseHandler {
public:
    void Pause() override;
    void Resume() override;

private:
    float previousTimeScale = 1;
    bool paused = false;
};
