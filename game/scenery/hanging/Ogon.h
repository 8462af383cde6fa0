#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A tail whose segments trail behind its head.
class Ogon : public Component {
public:
    enum class Direction { Right = 0, Up = 1, Down = 2, Left = 3 };

    std::vector<Ref<Object>> segmentsPoses;      // the head, moved by its owner, then the segments
    Ref<Object> targetDir;                       // without it nothing moves
    Direction selectedDirection = Direction::Right;
    float targetDist = 0.06f;                    // between two segments
    float SmothSpeed = 0.5f;                     // s that they lag behind at rest
    float maxDistance = 0.5f;                    // from here on they hurry
    float smoothSpeedDecreaseRate = 0.1f;        // 1/s
    bool RotateToTarget = false;
    float OffsetRotationZ = 0;                   // degrees
    bool ResetOnEnable = false;                  // begins rolled up in its head

    void AddSegment(Ref<Object> segment) { segmentsPoses.push_back(segment); }

    void Start();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    std::vector<Vector3> segmentV;
    float SmothTemp = 0.5f;
};
