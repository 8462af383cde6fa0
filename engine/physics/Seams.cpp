#include <box2d/b2_distance.h>

#include <algorithm>

#include "engine/physics/World.h"

// Floors and walls are often many boxes side by side. The solver looks at one box at a time: whoever slides over a seam would
// stumble over the side of the next box, though nobody can get there. Such a contact is left out. So is one with a corner that
// a round end hasn't reached: the solver takes it for a square one, and whoever stood at the edge of a hole would be held there.
// Right over a seam a ball touches the corners of both boxes and nothing else: there it rests on them as on a flat floor.

namespace {

ColliderState& StateOf(const b2Fixture& fixture) { return *reinterpret_cast<ColliderState*>(const_cast<b2Fixture&>(fixture).GetUserData().pointer); }

// Does something else that is solid for `mover` fill this place?
bool Covered(const PhysicsWorld& world, b2Vec2 place, const b2Fixture* besides, const ColliderState& mover) {
    struct Search {
        const PhysicsWorld& world;
        Vector2 place;
        const b2Fixture* besides;
        const ColliderState& mover;
        bool found = false;
        bool QueryCallback(int proxy) {
            const auto& piece = *static_cast<const ShapePiece*>(world.solids.GetUserData(proxy));
            bool still = !piece.body || piece.body->body->Kind() != BodyKind::Dynamic;
            found = still && piece.fixture != besides && DistanceFrom(piece.World(), place) <= 0 && world.MayTouch(*piece.counts, mover);
            return !found;
        }
    } search{world, FromB2(place), besides, mover};
    world.solids.Query(&search, {place, place});
    return search.found;
}

// A round shape and another one that only seem to touch.
bool Apart(const b2Fixture& round, const b2Fixture& other) {
    constexpr float Round = 0.05f, Reach = 0.02f;
    if (round.GetShape()->m_radius < Round || round.GetType() != b2Shape::e_polygon) return false;
    b2DistanceInput input;
    input.proxyA.Set(round.GetShape(), 0);
    input.proxyB.Set(other.GetShape(), 0);
    input.transformA = round.GetBody()->GetTransform();
    input.transformB = other.GetBody()->GetTransform();
    input.useRadii = false;
    b2SimplexCache cache{};
    b2DistanceOutput output;
    b2Distance(&output, &cache, &input);
    return output.distance > input.proxyA.m_radius + input.proxyB.m_radius + Reach;
}

}

void PhysicsWorld::PreSolve(b2Contact* contact, const b2Manifold*) {
    b2Fixture *still = contact->GetFixtureA(), *moving = contact->GetFixtureB();
    bool swapped = still->GetBody()->GetType() == b2_dynamicBody;
    if (swapped) std::swap(still, moving);
    if (still->GetBody()->GetType() == b2_dynamicBody || still->GetType() != b2Shape::e_polygon) return;
    if (Apart(*moving, *still)) return contact->SetEnabled(false);

    const auto& shape = static_cast<const b2PolygonShape&>(*still->GetShape());
    const b2Transform& frame = still->GetBody()->GetTransform();
    b2WorldManifold touch;
    contact->GetWorldManifold(&touch);
    b2Vec2 away = swapped ? -touch.normal : touch.normal;   // from the still one
    const ColliderState& mover = StateOf(*moving);
    float facing = 0;   // how much the side that is touched looks that way
    int touched = 0;
    for (int side = 0; side < shape.m_count; ++side) {
        const float part = b2Dot(b2Mul(frame.q, shape.m_normals[side]), away);
        if (part > facing) facing = part, touched = side;
    }
    bool overSeam = false;
    for (int side = 0; side < shape.m_count; ++side) {
        b2Vec2 outward = b2Mul(frame.q, shape.m_normals[side]);
        float part = b2Dot(outward, away);
        constexpr float None = 0.02f, Straight = 0.9f;
        if (part < None || (part >= Straight && part < facing - 0.001f)) continue;   // nor another one that is nearly parallel
        b2Vec2 from = b2Mul(frame, shape.m_vertices[side]), along = b2Mul(frame, shape.m_vertices[(side + 1) % shape.m_count]) - from;
        float length = along.Normalize(), corner = std::min(0.1f, length / 2);
        bool covered = true;
        for (int i = 0; i < contact->GetManifold()->pointCount && covered; ++i) {
            // The nearest place on this side, a little away from its corners, and just outside.
            b2Vec2 point = touch.points[i];
            float at = b2Dot(point - from, along);
            constexpr float Near = 0.05f;
            if (part < Straight && (at < -Near || at > length + Near || b2Dot(point - from, outward) < -Near)) return;
            constexpr float Beyond = 0.01f;
            covered = Covered(*this, from + b2Clamp(at, corner, length - corner) * along + (shape.m_radius + Beyond) * outward, still, mover);
        }
        if (!covered) continue;
        const float beyond = part * (moving->GetShape()->m_radius + shape.m_radius);   // its middle, past this side
        overSeam = side != touched && moving->GetType() == b2Shape::e_circle && beyond <= 2 * shape.m_radius;
        if (!overSeam) return contact->SetEnabled(false);
    }
    if (overSeam) contact->GetManifold()->localNormal = shape.m_normals[touched];
}
