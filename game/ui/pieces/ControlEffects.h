#pragma once

#include "game/interface/ButtonBehaviours.h"

class InputPlayer;
class Slider;

// Shrinks a button while it is pressed, and sounds.
class UI_ButtonEfect : public ButtonScaleOnPress {
public:
    Ref<AudioEvent_> OnClickSound;   // may be none

    UI_ButtonEfect() { UseInicialScale = true; }
    void OnPointerDown(PointerEvent& event);
};

// A gamepad's left and right move the selected slider in steps, from 0 to 1.
class SliderJoystickInput : public Component {
public:
    Ref<Slider> slider;   // none: the one on its object
    float step = 0.05f;
    int playerId = 0;

    void OnCreate();
    void Update();

private:
    float before = 0;   // a frame ago
};
