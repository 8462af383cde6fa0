#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"

class Camera;

// What a camera can see, for boxes. A box at the edge counts as seen.
class Sight {
public:
    explicit Sight(const Camera& camera);
    bool Sees(const Bounds& box) const;
    bool Sees(const Matrix& toWorld, const Bounds& local) const;

private:
    Vector3 eye, right, up, forward;
    bool perspective;
    float slopeX, slopeY, halfX, halfY, nearest, farthest;
};

Bounds ToWorld(const Matrix& toWorld, const Bounds& local);   // the box around the turned box
