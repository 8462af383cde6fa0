/*
 * Tests boxes against what a camera shows. The constructor copies the camera's place, axes and
 * limits, so a Sight has to be made anew once the camera changes. A box in local space is first
 * wrapped by ToWorld and then takes the same test as a world box.
 */
#include "engine/render/Sight.h"

#include "engine/object/Object.h"
#include "engine/render/Camera.h"

// Half the length of the box's shadow on the axis: axis (0.6, 0.8, 0) and extents (1, 2, 0) give
// 2.2.
static float Spread(Vector3 axis, Vector3 extents) {
    return std::fabs(axis.x) * extents.x + std::fabs(axis.y) * extents.y + std::fabs(axis.z) * extents.z;
}

Sight::Sight(const Camera& camera) {
    eye = camera.object->Position();
    Quaternion rotation = camera.object->Rotation();
    right = rotation * Vector3(1, 0, 0);
    up = rotation * Vector3(0, 1, 0);
    forward = rotation * Vector3(0, 0, 1);
    perspective = camera.kind == Camera::Kind::Perspective;
    slopeY = perspective ? std::tan(camera.fieldOfView * DegToRad / 2) : 0;
    slopeX = slopeY * camera.Aspect();
    halfY = perspective ? 0 : camera.halfHeight;
    halfX = halfY * camera.Aspect();
    nearest = camera.nearDistance;
    farthest = camera.farDistance;
}

bool Sight::Sees(const Bounds& box) const {
    Vector3 way = box.center - eye;
    float distance = Dot(way, forward), depth = Spread(forward, box.extents), far = distance + depth;
    if (perspective && (far < nearest || distance - depth > farthest)) return false;
    // The view's width is taken at the far side of the box, where it is largest: slopeX 0.5 and
    // far 10 allow 5 to each side. Without perspective the slopes are 0 and only halfX and halfY
    // count.
    return std::fabs(Dot(way, right)) - Spread(right, box.extents) <= halfX + slopeX * far &&
           std::fabs(Dot(way, up)) - Spread(up, box.extents) <= halfY + slopeY * far;
}

bool Sight::Sees(const Matrix& toWorld, const Bounds& local) const { return Sees(ToWorld(toWorld, local)); }

Bounds ToWorld(const Matrix& m, const Bounds& local) {
    Bounds world;
    world.center = m.Point(local.center);
    world.extents = {Spread({m.right.x, m.up.x, m.forward.x}, local.extents), Spread({m.right.y, m.up.y, m.forward.y}, local.extents),
                     Spread({m.right.z, m.up.z, m.forward.z}, local.extents)};
    return world;
}
