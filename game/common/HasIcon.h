#pragma once

#include "engine/object/Ref.h"

class Object;

// A component of a thing that looks otherwise in a window than in the world.
class HasIcon {
public:
    virtual ~HasIcon() = default;
    virtual Ref<Object> MakeIcon() = 0;   // none: a copy of what is tagged "Ikonka"
};
