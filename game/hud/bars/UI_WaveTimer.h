#pragma once

#include "engine/object/Component.h"

class ProgressBar;
class SpringPose;

// Counts down to the next wave of enemies as soon as it is switched on, and calls it.
class UI_WaveTimer : public Component {
public:
    Ref<ProgressBar> progressBar;
    Ref<SpringPose> SpringEfektText;     // jumps every second
    float MaxCzas = 45, ObecnyCzas = 0;  // s

    void UpdateText(const std::string& text);

    void OnEnable();
    void OnDisable() { CancelCalls(); }
    void Tick();                         // ten times a second
    void TickSecond();

private:
    void LeaveRoomForBosses();           // their life stands at the same place
};
