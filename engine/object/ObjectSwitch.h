#pragma once

#include "engine/object/Component.h"

// Lets authored events switch its object.
class ObjectSwitch : public Component {
public:
    void Set(bool on);
};
