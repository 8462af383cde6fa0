#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class MyFunction;

// What a tap on something nearby does.
class InteractiveObject : public Component {
public:
    int Piorytet = 0;
    float DystOdPlayeraZebyAktywowac = 4;
    Ref<MyFunction> MyFunctionSkr;
    AuthoredEvent<> OnSimpleTap;
};
