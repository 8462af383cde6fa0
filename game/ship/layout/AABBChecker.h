#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Finds things below its object whose place, turn or scale is no number. Run it by hand.
class AABBChecker : public Component {
public:
    void StartChecking();

private:
    static void CheckChildren(Object& parent);
    static bool HasInvalidValues(Vector3 values);
};
