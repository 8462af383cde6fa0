/*
 * Keeps a contact point in the local space of whatever it touches and turns it back into world
 * space when asked, so it travels with a moving surface. Simulated poses serve physics and
 * rendered poses serve drawing. The soft chain stores its motion as the gap between two positions
 * of a point, pulls its links back to length, and then lets its owner, if there is one, push the
 * points out of the ground.
 */
#include "game/creatures2d/body/SurfaceAnchor2D.h"

#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

SurfaceAnchor2D SurfaceAnchor2D::FromHit(const RayHit& hit) {
    SurfaceAnchor2D anchor;
    anchor.collider = hit.collider;
    anchor.body = hit.body;
    // HoldPoint writes a local point just for the references that are set, so collider and body
    // must be assigned before it.
    anchor.HoldPoint(hit.point + hit.normal * ContactOffset);
    if (hit.collider) anchor.colliderLocalNormal = hit.collider->object->DirectionToLocal(hit.normal);
    if (hit.body) anchor.bodyLocalNormal = Rotate(hit.normal, -hit.body->Angle());
    return anchor;
}

void SurfaceAnchor2D::HoldPoint(Vector2 point) {
    if (collider) colliderLocalPoint = collider->object->PointToLocal(point);
    if (body) bodyLocalPoint = Rotate(point - body->Position(), -body->Angle());
}

bool SurfaceAnchor2D::Valid() const {
    const Collider* surface = collider.get();
    return surface && surface->ActiveAndEnabled() && !surface->Trigger();
}

bool SurfaceAnchor2D::Dynamic() const {
    return body && body->Kind() == BodyKind::Dynamic && body->Simulated();
}

Vector2 SurfaceAnchor2D::Point() const {
    // An invalid anchor answers with the origin, which looks like a real point, so callers have to
    // check Valid first.
    if (!Valid()) return {};
    if (body) return body->Position() + Rotate(bodyLocalPoint, body->Angle());
    return collider->object->PointToWorld(colliderLocalPoint);
}

Vector2 SurfaceAnchor2D::VisualPoint() const {
    if (!Valid()) return {};
    if (body) return body->RenderedPosition() + Rotate(bodyLocalPoint, body->RenderedAngle());
    return collider->object->PointToWorld(colliderLocalPoint);
}

Vector2 SurfaceAnchor2D::Normal() const {
    if (!Valid()) return {0, 1};
    Vector2 normal = body ? Rotate(bodyLocalNormal, body->Angle())
                          : collider->object->DirectionToWorld(colliderLocalNormal).XY();
    return normal.Normalized();
}

Vector2 SurfaceAnchor2D::VisualNormal() const {
    if (!Valid()) return {0, 1};
    return body ? Rotate(bodyLocalNormal, body->RenderedAngle()).Normalized() : Normal();
}

Vector2 SurfaceAnchor2D::Velocity() const {
    return body && Valid() ? body->VelocityAt(Point()) : Vector2();
}

void SurfaceAnchor2D::ApplyReaction(Vector2 force) const {
    if (Dynamic()) body->AddForceAt(-force, Point());
}

SoftChain2D::SoftChain2D(int count, Vector2 anchor, Vector2 direction, float length) {
    // With at least two points, the divisions by the number of links in Reset and Step never meet
    // a zero.
    points.resize(static_cast<size_t>(std::max(count, 2)));
    Reset(anchor, direction, length);
}

void SoftChain2D::Reset(Vector2 anchor, Vector2 direction, float length) {
    Vector2 link = direction.Normalized() * (length / static_cast<float>(Count() - 1));
    for (size_t i = 0; i < points.size(); ++i) points[i] = anchor + link * static_cast<float>(i);
    // Equal histories mean no velocity, so the chain starts at rest.
    before = last = points;
}

void SoftChain2D::Step(Vector2 anchor, Vector2 direction, float length, float dt, ProceduralCreature2D* collisionOwner) {
    const size_t count = points.size();
    const float links = static_cast<float>(count - 1);
    before = points;
    points[0] = last[0] = anchor;

    const float damping = std::exp(-2.8f * dt), link = std::max(length / links, 0.002f);
    const Vector2 rest = direction.Normalized() * link, weight = Physics::Gravity() * 0.28f;
    for (size_t i = 1; i < count; ++i) {
        Vector2 at = points[i];
        // The point keeps its damped motion and is drawn towards one link beyond its predecessor,
        // which this loop has already moved.
        points[i] += (at - last[i]) * damping + ((points[i - 1] + rest - at) * 9 + weight) * (dt * dt);
        last[i] = at;
    }

    for (int pass = 0; pass < 7; ++pass) {
        points[0] = anchor;
        for (size_t i = 1; i < count; ++i) {
            Vector2 way = points[i] - points[i - 1];
            float distance = way.Length();
            // A link of 0.1 stretched to 0.15 has an excess of 0.05: the first link moves its
            // outer point by all of it, later links move both ends by 0.025. Coinciding points
            // give no direction to divide by, so they are parted along the rest direction.
            Vector2 excess = distance < 0.000001f ? -rest : way * ((distance - link) / distance);
            if (i == 1) {
                points[i] -= excess;
            } else {
                points[i - 1] += excess * 0.5f;
                points[i] -= excess * 0.5f;
            }
        }
    }

    if (!collisionOwner) return;
    // This comes after the length passes, so contact with the ground wins over exact link length.
    // The radius shrinks to 0.08 of the size at the tip.
    for (size_t i = 1; i < count; ++i) {
        float radius = collisionOwner->SizeScale() * (0.14f - 0.06f * static_cast<float>(i) / links);
        collisionOwner->ProjectCosmeticParticle(points[i], before[i], radius);
    }
}
