#pragma once

#include "engine/object/Component.h"

class EfektRozw;
class MyFunction;

// Something on the ship that breaks when a room beside it is torn apart.
class DestrukcjaOzdoby : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;   // lists it
    Ref<::EfektRozw> EfektRozw;      // in its middle

    void Rozwal();
    void OnEnable();
    void OnDisable();
};
