/*
 * Assets that wrap one plain value each, so that whoever refers to the same asset reads the same
 * number, place, colours or layers. Nothing here announces a change: readers have to look again.
 */
#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/physics/Layers.h"

// One shared value each: one owner writes it, many read it.
class Bool_Var : public Asset {
public:
    bool Value = false;
};

class Int_Var : public Asset {
public:
    int Value = 0;
};

class Float_Var : public Asset {
public:
    float Value = 0;
};

class Vector3Var : public Asset {
public:
    Vector3 position;
};

class ColorAr_Var : public Asset {
public:
    std::vector<Color> Value;
};

class LayerMask_Var : public Asset {
public:
    LayerMask Value;
};
