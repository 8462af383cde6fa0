/*
 * Lifts and slows dynamic bodies that touch a trigger collider of the water. Enabled areas stand
 * in the world's `waters` list, and PhysicsWorld::Float walks from each area over its colliders
 * and their touching pairs to the pieces of the other shape. Submerged cuts each piece at the
 * surface, and the area and centre it finds decide how strong the forces are and where the lift
 * acts.
 */
#include "engine/physics/BuoyancyArea.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/World.h"

DESCRIBE(BuoyancyArea, surfaceLevel, density, linearDrag, angularDrag, affects)

void BuoyancyArea::OnEnable() { PhysicsWorld::Get().waters.push_back(this); }
// The list holds bare pointers, so an area has to leave it before it goes away.
void BuoyancyArea::OnDisable() { std::erase(PhysicsWorld::Get().waters, this); }

namespace {

// The part of a shape below a height.
float Submerged(const Convex& shape, float surface, Vector2& center) {
    // Corners of the outline in order, which the cut below relies on. `center` is written only
    // when some area is found.
    std::vector<Vector2> rim;
    if (shape.radius > 0.001f) {
        constexpr int Steps = 16;   // a fine outline: the farthest point into each direction
        for (int i = 0; i < Steps; ++i) {
            // Steps of 22.5 degrees. A circle of radius 1 becomes a 16-sided outline with an area
            // of about 3.06 instead of 3.14.
            Vector2 out = Direction(360.0f * static_cast<float>(i) / Steps);
            Vector2 farthest = shape.points[0];
            for (int k = 1; k < shape.count; ++k) {
                if (Dot(shape.points[k], out) > Dot(farthest, out)) farthest = shape.points[k];
            }
            rim.push_back(farthest + out * shape.radius);
        }
    } else {
        rim.assign(shape.points, shape.points + shape.count);
    }
    std::vector<Vector2> below;
    for (size_t i = 0; i < rim.size(); ++i) {
        Vector2 a = rim[i], b = rim[(i + 1) % rim.size()];
        if (a.y <= surface) below.push_back(a);
        // Where an edge crosses the surface, the crossing becomes a corner: from y 0 to y 4 with
        // the surface at 1 it lies a quarter along. The two heights differ here, so the division
        // can't be by zero.
        if ((a.y <= surface) != (b.y <= surface)) below.push_back(a + (b - a) * ((surface - a.y) / (b.y - a.y)));
    }
    float area = 0;
    Vector2 moment;
    for (size_t i = 2; i < below.size(); ++i) {
        // Triangles fanned out from the first corner. Each one's centre, a third of its corner
        // sum, is weighted by its area.
        float part = Cross(below[i - 1] - below[0], below[i] - below[0]) / 2;
        area += part;
        moment += (below[0] + below[i - 1] + below[i]) * (part / 3);
    }
    if (area <= 0) return 0;
    center = moment / area;
    return area;
}

}

void PhysicsWorld::Float(float seconds) {
    b2Vec2 gravity = solver.GetGravity();
    for (BuoyancyArea* water : waters) {
        Here* found = Look(*water->object);
        if (!found) continue;
        // The surface is level in the world, even if the object is turned.
        float surface = water->object->PointToWorld({0, water->surfaceLevel}).y;
        for (ColliderState* area : found->colliders) {
            if (!area->collider->trigger) continue;
            for (TouchingPair* pair : area->pairs) {
                // The water may be either side of the pair.
                ColliderState& other = pair->a == area ? *pair->b : *pair->a;
                if (!other.body || other.collider->trigger || other.body->body->kind != BodyKind::Dynamic ||
                    !water->affects.Has(other.object->layer))
                    continue;
                b2Body& body = *other.body->solved;
                other.EachPiece([&](const ShapePiece& piece) {
                    Vector2 center, whole;
                    float inertia;
                    float wet = Submerged(piece.World(), surface, center);
                    // Leaves this piece only; the others are still looked at.
                    if (wet <= 0) return;
                    // The rough outline and the exact area can differ a little, hence the limit to
                    // 1; the lower bound avoids dividing by zero.
                    float share = std::min(wet / std::max(piece.World().Spread(whole, inertia), 1e-6f), 1.0f);
                    // Lift is the weight of the displaced water, against gravity: density 2 with
                    // 0.5 under water carries a mass of 1. It follows the body's gravity scale, so
                    // that scale doesn't change how deep it floats.
                    body.ApplyForce(-(water->density * wet * body.GetGravityScale()) * gravity, ToB2(center), false);
                    // Drag takes a share of the speed, never more than all of it.
                    float slow = 1 - std::exp(-water->linearDrag * share * seconds),
                          slowSpin = 1 - std::exp(-water->angularDrag * share * seconds);
                    // Dividing by the step turns the share into a force: drag 5, wholly under for
                    // 0.02 s, takes about 9.5% of the speed. `seconds` must be above zero.
                    body.ApplyForceToCenter(-(body.GetMass() * slow / seconds) * body.GetLinearVelocity(), false);
                    body.ApplyTorque(-other.body->inertia * slowSpin / seconds * body.GetAngularVelocity(), false);
                });
            }
        }
    }
}
