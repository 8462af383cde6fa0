/*
 * Walks the whole tree below its object and logs each descendant whose position, Euler angles or
 * local scale has an infinite or NaN component; the object itself is not checked.
 */
#include "game/ship/layout/AABBChecker.h"

#include <cmath>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(AABBChecker, StartChecking)

void AABBChecker::StartChecking() { CheckChildren(*object); }

void AABBChecker::CheckChildren(Object& parent) {
    for (Object* child : parent.Children()) {
        if (HasInvalidValues(child->Position()) || HasInvalidValues(child->EulerAngles()) || HasInvalidValues(child->LocalScale())) {
            Log::Message("Obiekt ma nieprawidłowe wartości: " + child->name, child);
        }
        CheckChildren(*child);
    }
}

bool AABBChecker::HasInvalidValues(Vector3 values) { return !std::isfinite(values.x) || !std::isfinite(values.y) || !std::isfinite(values.z); }
