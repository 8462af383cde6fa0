#pragma once

#include <span>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/physics/Physics.h"

class Body;
struct ColliderState;
struct Convex;
struct FlatPlace;

// The way between two colliders.
struct ColliderDistance {
    bool valid = false;   // both are on and have a shape
    bool overlapping = false;
    float distance = 0;       // below 0: how deep they overlap
    Vector2 pointA, pointB;   // nearest to each other, on either one
    Vector2 normal;           // from A towards B
};

// The shape with which an object touches others. Shapes follow their object's place and scale. All of it may change at
// any time.
class Collider : public Component {
public:
    bool Trigger() const { return trigger; }
    void SetTrigger(bool on);   // a trigger notices others and lets them pass
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 value);
    float Density() const { return density; }
    void SetDensity(float value);
    float Friction() const { return friction; }
    void SetFriction(float value);
    float Bounce() const { return bounce; }
    void SetBounce(float value);   // 0 to 1
    LayerMask Meets() const { return meets; }
    void SetMeets(LayerMask layers);   // narrows what the layer table lets it touch
    bool InComposite() const { return inComposite; }
    void SetInComposite(bool on);   // lends its shape to the CompositeCollider on it or above it

    Ref<Body> GetBody() const;   // the one it belongs to; may be none
    Bounds GetBounds() const;    // in the world, at this moment

    bool Contains(Vector2 worldPoint) const;
    Vector2 ClosestPoint(Vector2 worldPoint) const;   // the point itself when inside
    ColliderDistance DistanceTo(const Collider& other) const;
    bool Touches(const Collider& other) const;
    bool Touches(const ContactFilter& filter) const;
    // Everything it lies on or in at this moment, nearest first.
    int Overlaps(const ContactFilter& filter, std::span<Ref<Collider>> found) const;

    void OnEnable();
    void OnDisable();

protected:
    friend struct PhysicsWorld;

    bool trigger = false;
    bool inComposite = false;
    float density = 1, friction = 0.4f, bounce = 0;
    Vector2 offset;
    LayerMask meets = LayerMask::All();

    // Adds its shapes as they lie after `place`.
    virtual void Build(const FlatPlace& place, std::vector<Convex>& shapes) const = 0;
    void Reshape();   // its shapes changed

private:
    ColliderState* state = nullptr;   // while it is on
    ColliderState* Current() const;   // the same, with its shapes up to date
};

class CircleCollider : public Collider {
public:
    float Radius() const { return radius; }
    void SetRadius(float value);

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
    float radius = 0.5f;
};

class BoxCollider : public Collider {
public:
    Vector2 Size() const { return size; }
    void SetSize(Vector2 value);
    float EdgeRadius() const { return edgeRadius; }
    void SetEdgeRadius(float value);   // grows the box on all sides and rounds it

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
    Vector2 size{1, 1};
    float edgeRadius = 0;
};

// Round at the ends of its longer side, or as `vertical` says when both are equal.
class CapsuleCollider : public Collider {
public:
    Vector2 Size() const { return size; }
    void SetSize(Vector2 value);

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
    Vector2 size{0.5f, 1};
};

// A solid area with corners in any order of turning; it may have hollows, but its outline must not cross itself.
class PolygonCollider : public Collider {
public:
    const std::vector<Vector2>& Points() const { return points; }
    void SetPoints(std::vector<Vector2> value);

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
    std::vector<Vector2> points{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
};

// A line that stops from both sides.
class EdgeCollider : public Collider {
public:
    const std::vector<Vector2>& Points() const { return points; }
    void SetPoints(std::vector<Vector2> value);
    float EdgeRadius() const { return edgeRadius; }
    void SetEdgeRadius(float value);

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
    std::vector<Vector2> points{{-0.5f, 0}, {0.5f, 0}};
    float edgeRadius = 0;
};

// A line whose end meets its start.
class OutlineCollider : public EdgeCollider {
protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
};

// The solid cells of the Tilemap on the same object, as one area without seams. It follows the tiles by itself.
class TileCollider : public Collider {
public:
    void TakeTileChanges();   // now; questions and steps do it by themselves

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
};

// Makes one collider of those on it and below it that are marked `inComposite`: what they touch touches this one, and
// its trigger flag, material and layers hold for all of them.
class CompositeCollider : public Collider {
public:
    void Regenerate();   // takes in its members' changes now; questions and steps do it by themselves

protected:
    void Build(const FlatPlace& place, std::vector<Convex>& shapes) const override;
};
