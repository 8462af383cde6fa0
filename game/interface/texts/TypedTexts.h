#pragma once

#include "engine/object/Component.h"

class Typewriter;

// Types its text anew a moment after it was switched on.
class OnEnableResetTextAnimations : public Component {
public:
    void ResetTextAnimation();
    void OnEnable() {
        ResetTextAnimation();
        CallLater("ResetTextAnimation", 0.001f);   // by then others have written the text
    }
};

// Types its text anew whenever it is switched on.
class OnEnableTextAppearance : public Component {
public:
    Ref<Typewriter> textToAppear;
    void OnEnable();
};
