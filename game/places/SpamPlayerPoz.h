#pragma once

#include "engine/object/Component.h"

// Marks where the captain is put, in places that ask for it.
class SpamPlayerPoz : public Component {
public:
    static inline Ref<SpamPlayerPoz> instance;
    void OnCreate() { instance = this; }
};
