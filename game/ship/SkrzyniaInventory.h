#pragma once

#include "engine/object/Component.h"

class MyFunction;

// The ship's chest: tells everybody where it stands, so that what is carried can fly there.
class SkrzyniaInventory : public Component {
public:
    Ref<MyFunction> MyFunctionSet;
    void OnEnable();
};
