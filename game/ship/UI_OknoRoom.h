#pragma once

#include "engine/object/Component.h"

// The window about one room.
class UI_OknoRoom : public Component {
public:
    static inline Ref<UI_OknoRoom> instance;

    Ref<Component> OknoUpgradeSkr;   // the card with its upgrades, shown while its object is active

    void OnCreate() { instance = this; }
};
