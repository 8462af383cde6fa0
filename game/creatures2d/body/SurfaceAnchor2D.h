#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Body;
class Collider;
class ProceduralCreature2D;
struct RayHit;

// A point held on a surface: a planted foot stays where it is on a platform that moves or turns, and pushes it back.
struct SurfaceAnchor2D {
    static constexpr float ContactOffset = 0.009f;   // it lies this far above the surface

    Ref<Collider> collider;
    Ref<Body> body;                              // the collider's; may be none
    Vector2 colliderLocalPoint, colliderLocalNormal;
    Vector2 bodyLocalPoint, bodyLocalNormal;     // from the body's position, turned back by its angle

    static SurfaceAnchor2D FromHit(const RayHit& hit);

    void HoldPoint(Vector2 point);   // another point, carried by the same surface

    bool Valid() const;      // the surface is still there and solid
    bool Dynamic() const;    // it gives way when pushed
    Vector2 Point() const;
    Vector2 VisualPoint() const;    // as drawn in this frame
    Vector2 Normal() const;
    Vector2 VisualNormal() const;
    Vector2 Velocity() const;
    void ApplyReaction(Vector2 force) const;     // pushes the surface with the opposite force
};

// A chain of points that trails behind its first one: tails.
class SoftChain2D {
public:
    std::vector<Vector2> points, before;   // now, and before the last step

    SoftChain2D(int count, Vector2 anchor, Vector2 direction, float length);
    int Count() const { return static_cast<int>(points.size()); }
    void Reset(Vector2 anchor, Vector2 direction, float length);   // straight
    // The owner keeps the chain out of the ground; may be none.
    void Step(Vector2 anchor, Vector2 direction, float length, float dt, ProceduralCreature2D* collisionOwner);

private:
    std::vector<Vector2> last;
};
