#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Keeps the pictures below its object over a character's head, and above the bars of work there. They follow softly and are never
// mirrored.
class CharacterStatusIconAnchor : public Component {
public:
    static constexpr int Order = 9100;      // he has moved by then
    Ref<Object> characterRoot;
    std::vector<Ref<Object>> bubbles;       // the pictures
    float height = 2.85f;                   // over the root, times its size
    float smoothTime = 0.045f;              // s
    float maxLag = 0.25f;                   // times its size
    float teleportDistance = 6;             // in one frame, times its size: they jump with him

    void OnEnable() { wasVisible = false; }
    void LateUpdate();

private:
    float RoomAbove(Vector3 place) const;   // world units that they have to rise by there
    float raised = 0;
    Vector3 position, previousRootPosition, velocity;
    bool wasVisible = false;
};
