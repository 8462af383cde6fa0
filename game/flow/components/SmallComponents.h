#pragma once

#include "engine/object/Component.h"

class MyFunction;

// Lets the game flow switch another object off while that is far outside the view.
class AddTuTurnOffWhenOffScreen : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ObiektDoSprawdzenia;   // the one to switch; not this component's own
    void OnEnable();
    void OnDisable();
};
