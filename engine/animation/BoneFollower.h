#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Skeleton;

// Keeps its object on a bone of the skeleton on it or above it: what a figure holds, wears or blows out.
class BoneFollower : public Component {
public:
    std::string bone;
    Vector2 offset;          // in the bone's own directions
    float angle = 0;         // degrees, against the bone
    bool rotates = true;

    void OnEnable();
    void OnDisable();

private:
    void Follow(Skeleton& skeleton);
    Ref<Skeleton> skeleton;
};
