#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class MyFunction;

// Switches an object off while none of some others is in view. Looks once a second.
class WhenObjectsOffScreenTurnOff : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    std::vector<Ref<Object>> ObjKtoreMajaBycWidoczne;
    float OffestZaEkranem = 0.2f;         // margin, in views
    Ref<Object> ObjDoWylaczenia;
    void Sprawdzaj();
    void OnEnable() { CallLater("Sprawdzaj", 1, 1); }
    void OnDisable() { CancelCalls("Sprawdzaj"); }
};

// Lets the game flow switch another object off while that is far outside the view.
class AddTuTurnOffWhenOffScreen : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ObiektDoSprawdzenia;   // the one to switch; not this component's own
    void OnEnable();
    void OnDisable();
};
