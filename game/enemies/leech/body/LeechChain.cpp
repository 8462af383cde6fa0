/*
 * Builds the leech's body behind its head and moves both. BuildChain fills the chain either by
 * copying prefabs or by binding parts that already exist, and chooses one of two ways of moving.
 * On a trail, Steer moves the head at once and MoveChain lays the segments along the path it left.
 * On joints, Steer only stores a wish, PhysicsStep carries it out on the head's body, the joints
 * drag the rest along, and LateUpdate pushes segments back out of the hull. Both ways share
 * velocity, and both pass the head's next place through KeepHeadOutside.
 */
#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/time/Time.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"

// How the leech's body is put together and follows its head.

using PirateLeechExteriorPath2D::LineClear;

namespace {

constexpr float KnockbackFades = 7;   // units/s²

// A point strictly inside a grown box is moved to the nearest edge.
bool OutOfBox(const Bounds& box, float grown, Vector2& point, Vector2& outward) {
    const Vector2 low = box.Min().XY() - Vector2(grown, grown), high = box.Max().XY() + Vector2(grown, grown);
    if (point.x <= low.x || point.x >= high.x || point.y <= low.y || point.y >= high.y) return false;
    // The distances stand in the same order as Normals: left, right, bottom, top. A box from 0 to
    // 4 on both axes, grown by 1, spans -1 to 5; the point (0.5, 2) has 1.5, 4.5, 3 and 3 to go,
    // so it leaves to the left and lands on (-1, 2). On a tie the earlier side wins.
    const float away[] = {point.x - low.x, high.x - point.x, point.y - low.y, high.y - point.y};
    constexpr Vector2 Normals[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    const auto nearest = std::ranges::min_element(away);
    outward = Normals[nearest - std::begin(away)];
    point += outward * *nearest;
    return true;
}

}

// --- Making it --------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::BuildChain() {
    // The flag is set even when there is no head, so head has to be assigned before the first
    // call; a second call does nothing.
    if (std::exchange(built, true) || !head) return;
    auto bind = [this](const Ref<PirateLeechPart2D>& part, int index) {
        // Parts taken over from another leech are rebound to this one instead of being initialized
        // anew.
        if (inheritedParts) part->Rebind(this, index);
        else part->Initialize(this, index);
    };
    bind(head, 0);
    if (UsesFixedJoints()) {
        headBody = object->GetOrAdd<Body>();
        headBody->SetKind(BodyKind::Kinematic);
        headBody->gravityScale = 0;
        headBody->interpolate = true;
        physicsDesiredAngle = headBody->Angle();
        Ref<Body> previous = headBody;
        for (size_t i = 0; i < authoredParts.size(); ++i) {
            const Ref<PirateLeechPart2D>& part = authoredParts[i];
            if (!part) continue;
            part->object->SetParent(object->Parent());
            bind(part, static_cast<int>(i) + 1);
            chain.push_back(part);
            const Ref<Body> body = part->object->Get<Body>();
            const Ref<FixedJoint> joint = part->object->Get<FixedJoint>();
            // Each joint must hang on the nearest body in front of it. A break is only logged: the
            // part stays in the chain, and a part without a body is passed over as the next one's
            // anchor.
            if (!body || !joint || joint->connected != previous) {
                Log::Error("Pirate Leech authored FixedJoint chain is incomplete at " + part->object->name, part.get());
            }
            if (body) previous = body;
        }
        // Parts that were already there replace the prefabs; going on would append a second body
        // behind them.
        if (!authoredParts.empty() || inheritedParts) return;
    }
    if (!bodySegmentPrefab || !tailPrefab) return;
    for (int k = 1; k <= segmentCount; ++k) AddSegment(bodySegmentPrefab, "BodySegment_" + std::string(k < 10 ? "0" : "") + std::to_string(k), k);
    AddSegment(tailPrefab, "Tail", segmentCount + 1);

    // The first trail is a straight line behind the head, 320 points 0.14 apart, so about 44.7
    // units. Six segments and a tail at 2.35 need 16.45, which lets the body lie stretched out
    // before the head has moved.
    constexpr int FirstPoints = 320, MostPoints = 600;
    constexpr float Step = 0.14f;
    trail.clear();
    trail.reserve(MostPoints + 1);
    if (UsesFixedJoints()) return;
    for (int i = 0; i < FirstPoints; ++i) trail.push_back(Position() - object->Right().XY() * (Step * static_cast<float>(i)));
}

void PirateLeechBoss2D::AddSegment(const Ref<PirateLeechPart2D>& source, const std::string& name, int index) {
    const Vector3 place = object->Position() - object->Right() * (segmentSpacing * static_cast<float>(index));
    const Ref<Object> made = Copy(source->object, place, object->Rotation(), object->Parent());
    made->name = name;
    const Ref<PirateLeechPart2D> part = made->Get<PirateLeechPart2D>();
    part->Initialize(this, index);
    // The joint is made before the part joins the chain, because chain.back() must still be the
    // segment in front of it.
    if (UsesFixedJoints()) AttachJoint(part, chain.empty() ? headBody : chain.back()->object->Get<Body>());
    chain.push_back(part);
}

Ref<Body> PirateLeechBoss2D::AttachJoint(const Ref<PirateLeechPart2D>& part, const Ref<Body>& previous) {
    const Ref<Body> body = part->object->GetOrAdd<Body>();
    body->SetKind(BodyKind::Dynamic);
    body->gravityScale = 0;
    body->SetMass(1);
    body->linearDamping = segmentLinearDamping;
    body->angularDamping = segmentAngularDamping;
    body->interpolate = true;
    const Ref<FixedJoint> joint = part->object->Add<FixedJoint>();
    joint->connected = previous;
    // The anchors are set by hand, half a spacing behind the one in front and half a spacing ahead
    // of this one. With 2.35 that is 1.175 each, so at rest the centres lie one full spacing
    // apart.
    joint->automaticAnchor = joint->automaticAngle = false;
    joint->anchor = {segmentSpacing / 2, 0};
    joint->connectedAnchor = {-segmentSpacing / 2, 0};
    joint->frequency = jointFrequency;
    joint->damping = jointDampingRatio;
    return body;
}

float PirateLeechBoss2D::GetHeadRadius() const {
    if (!headHitbox) return 1;
    const Vector3 scale = object->WorldScale();
    // The larger scale axis counts, so a stretched head is kept clear by its widest side.
    return headHitbox->Radius() * std::max(std::fabs(scale.x), std::fabs(scale.y));
}

// --- The head ---------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::Steer(Vector2 target, float desiredSpeed, float dt) {
    const Vector2 way = target - Position();
    const bool facesWall = Docked() || State == BossState::Align;
    Vector2 facing = facesWall ? -wallNormal : way.LengthSquared() > 0.01f ? way : object->Right().XY();
    // The wanted speed falls with the distance, so the head brakes before it arrives: at a speed
    // of 5 this starts about 2.6 units from the target. Attached, it wants no movement at all.
    Vector2 wanted = State == BossState::Attached ? Vector2() : ClampLength(way * 1.9f, desiredSpeed);
    if (!facesWall) wanted = AvoidOtherWorms(wanted, desiredSpeed);
    const bool looksAhead = State == BossState::Patrol || State == BossState::Approach || State == BossState::Severed;
    // Where it looks ahead, it faces the way it will really go after giving way to others, not the
    // target. Below 0.2 units/s that direction means too little and the earlier facing stays.
    if (looksAhead && wanted.LengthSquared() > 0.04f) facing = wanted;
    // With joints the head belongs to the physics step; moving the object here as well would work
    // against the body's own movement.
    if (UsesFixedJoints()) {
        physicsDesiredAngle = AngleOf(facing);
        physicsDesiredVelocity = wanted;
        return;
    }
    object->SetAngle(MoveTowardsAngle(object->Angle(), AngleOf(facing), turnSpeed * dt));
    velocity = MoveTowards(velocity, wanted, acceleration * dt) / (1 + damping * dt * 0.15f);
    object->SetPosition(KeepHeadOutside(Position() + velocity * dt, Position()) + DrillShake());
}

Vector2 PirateLeechBoss2D::DrillShake() const {
    return State == BossState::Breach ? object->Up().XY() * (0.012f * std::sin(48 * Time::Now())) : Vector2();
}

void PirateLeechBoss2D::PhysicsStep() {
    if (!headBody) return;
    const float dt = Time::FixedStep();
    const bool dead = State == BossState::Death;
    // A dead head brakes to a stop and no longer turns, but knockback still pushes it.
    velocity = MoveTowards(velocity, dead ? Vector2() : physicsDesiredVelocity, acceleration * dt) / (1 + damping * dt * 0.15f);
    const Vector2 here = headBody->Position(), next = here + (velocity + headKnockbackVelocity) * dt + DrillShake();
    // A knockback at the limit of 3 set by ApplyHeadKnockback is gone after about 0.43 s.
    headKnockbackVelocity = MoveTowards(headKnockbackVelocity, Vector2(), KnockbackFades * dt);
    headBody->MoveTo(KeepHeadOutside(next, here));
    if (!dead) headBody->TurnTo(headBody->Angle() + Clamp(DeltaAngle(headBody->Angle(), physicsDesiredAngle), -turnSpeed * dt, turnSpeed * dt));
    if (!Docked()) return;
    // The body waves while its mouth sits in the wall.
    const Vector2 up = object->Up().XY();
    for (size_t i = 0; i < chain.size(); ++i) {
        const Ref<Body> body = chain[i] ? chain[i]->object->Get<Body>() : nullptr;
        if (!body || body->Kind() != BodyKind::Dynamic) continue;
        // The force grows towards the tail: of seven parts the first gets a seventh, the last all
        // of it. Multiplying by the mass gives heavy and light parts the same acceleration, and
        // the phase makes the wave run backwards along the body.
        const float place = static_cast<float>(i), share = (place + 1) / static_cast<float>(chain.size());
        body->AddForce(up * (body->Mass() * share * attachedWaveForce * std::sin(Time::Now() * attachedWaveFrequency - attachedWavePhase * place)));
    }
}

Vector2 PirateLeechBoss2D::KeepHeadOutside(Vector2 next, Vector2 current) {
    if (!hullReady) return next;
    const float radius = GetHeadRadius();
    if (!roomFootprints.empty()) {
        const float clearance = radius + 0.05f;
        Vector2 corrected, outward;
        // A head that is already inside is put out first, whatever step it wanted; otherwise no
        // line starting there could lead it away.
        if (TryProjectOutside(current, clearance, corrected, outward)) return corrected;
        if (LineClear(roomFootprints, current, next, clearance, 0.2f)) return next;
        // A blocked step is dropped whole and the speed with it, so the head doesn't keep pressing
        // against the wall.
        velocity = {};
        return current;
    }
    const Vector2 low = hullBounds.Min().XY() - Vector2(radius, radius), high = hullBounds.Max().XY() + Vector2(radius, radius);
    if (next.x <= low.x || next.x >= high.x || next.y <= low.y || next.y >= high.y) return next;
    velocity = {};
    // The side it came from decides where it stops, which lets it slide along that edge. With an
    // edge at x = -11, a step from -11.5 to -10.5 ends at -11. The edge itself counts as outside,
    // so the next step starts from a valid place. Only a head that was already inside takes the
    // nearest edge.
    if (current.x <= low.x) next.x = low.x;
    else if (current.x >= high.x) next.x = high.x;
    else if (current.y <= low.y) next.y = low.y;
    else if (current.y >= high.y) next.y = high.y;
    else if (Vector2 outward; OutOfBox(hullBounds, radius, next, outward)) return next;
    return next;
}

bool PirateLeechBoss2D::TryProjectOutside(Vector2 position, float radius, Vector2& corrected, Vector2& outward) const {
    if (!roomFootprints.empty()) return PirateLeechExteriorPath2D::TryProjectOutside(roomFootprints, position, radius, corrected, outward);
    corrected = position;
    outward = {};
    return OutOfBox(hullBounds, radius, corrected, outward);
}

void PirateLeechBoss2D::ApplyHeadKnockback(Vector2 impulse) {
    // Works only on joints and while undocked. Several hits add up, but the sum is capped: an
    // impulse of 10 alone would give 4 and is cut to 3.
    if (headBody && !Docked()) headKnockbackVelocity = ClampLength(headKnockbackVelocity + impulse * 0.4f, 3);
}

// --- Others of its kind -----------------------------------------------------------------------------------------------

// How strongly, and to which side, it gives way to another leech.
Vector2 PirateLeechBoss2D::AwayFrom(const PirateLeechBoss2D& other) const {
    const Vector2 here = Position();
    Vector2 nearest = other.Position();
    for (const Ref<PirateLeechPart2D>& part : other.chain) {
        if (!part || part->Destroyed) continue;
        const Vector2 place = part->object->Position().XY();
        if (Distance(place, here) < Distance(nearest, here)) nearest = place;
    }
    const float distance = Distance(nearest, here);
    if (distance >= wormAvoidanceDistance) return {};
    // Two leeches on the same spot have no direction between them. Comparing their ids sends one
    // left and the other right instead of both the same way.
    const Vector2 away = distance > 0.01f ? (here - nearest) / distance : Vector2(Id() < other.Id() ? -1.0f : 1.0f, 0);
    const Vector2 aside = away.Perpendicular() * 0.55f;
    // It tries to slip past at a slant of about 29 degrees on either side before backing straight
    // off, and takes the first way whose next 1.5 units are clear of the rooms. The push weakens
    // with distance: 2 units away out of 5 gives 0.6. With no clear way there is no push.
    for (Vector2 way : {(away + aside).Normalized(), (away - aside).Normalized(), away}) {
        if (roomFootprints.empty() || LineClear(roomFootprints, here, here + way * 1.5f, GetHeadRadius(), 0.45f)) {
            return way * (1 - distance / wormAvoidanceDistance);
        }
    }
    return {};
}

Vector2 PirateLeechBoss2D::AvoidOtherWorms(Vector2 desiredVelocity, float desiredSpeed) {
    if (wormAvoidanceDistance <= 0 || wormAvoidanceStrength <= 0) return desiredVelocity;
    Vector2 push;
    // The list holds plain pointers that are followed here, so a leech must leave it before it is
    // gone.
    for (const PirateLeechBoss2D* other : ActiveWorms) {
        if (other != this && other->State != BossState::Death) push += AwayFrom(*other);
    }
    if (push.LengthSquared() < 0.0001f) return desiredVelocity;
    // However many others are near, their push counts as one at most. The limit is the larger of
    // the two speeds, so even a slow leech can get out of the way.
    return ClampLength(desiredVelocity + ClampLength(push, 1) * wormAvoidanceStrength, std::max(desiredSpeed, wormAvoidanceStrength));
}

// --- The body ---------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::MoveChain(float dt) {
    constexpr float NewPoint = 0.08f;
    constexpr size_t MostPoints = 600;
    if (!UsesFixedJoints() && !chain.empty()) {
        // The trail must be brought up to date before the segments sample it. Standing still adds
        // no points, so the path isn't used up by copies of one place.
        if (trail.empty() || Distance(trail.front(), Position()) > NewPoint) trail.insert(trail.begin(), Position());
        if (trail.size() > MostPoints) trail.resize(MostPoints);
    }
    for (size_t i = 0; i < chain.size(); ++i) {
        const Ref<PirateLeechPart2D>& part = chain[i];
        if (!part) continue;
        if (!UsesFixedJoints()) {
            const float place = static_cast<float>(i);
            Vector2 tangent;
            const Vector2 point = SampleTrail(segmentSpacing * (place + 1), tangent);
            const float wave = std::sin(3.3f * Time::Now() - 0.72f * place);
            // Each segment lags 14 % of the base delay more than the one before: 0.13 s for the
            // first, about 0.24 s for the seventh. The exponential below keeps that lag much the
            // same at different frame rates.
            const float follow = std::max(0.02f, (1 + 0.14f * place) * bodyFollowDelay);
            const Vector2 wanted = point + tangent.Perpendicular() * ((0.25f + 0.035f * place) * bodyFlexibility * wave);
            part->object->SetPosition(Lerp(part->object->Position().XY(), wanted, 1 - std::exp(-dt / follow)));
            part->object->SetAngle(MoveTowardsAngle(part->object->Angle(), AngleOf(tangent), turnSpeed * dt * 1.7f));
        }
        part->VisualTick(Time::Now());
    }
}

Vector2 PirateLeechBoss2D::SampleTrail(float distance, Vector2& tangent) const {
    constexpr float Short = 0.001f;
    float passed = 0;
    for (size_t j = 1; j < trail.size(); ++j) {
        const Vector2 way = trail[j] - trail[j - 1];
        const float length = way.Length();
        if (passed + length >= distance) {
            // Trail points run from the head backwards, so the sign is turned to make the tangent
            // point forwards.
            tangent = length > Short ? -way / length : object->Right().XY();
            // At a point distance of 0.14, a distance of 2.35 passes 16 pieces, 2.24 in all, and
            // ends about 0.79 of the way along the next.
            return trail[j - 1] + way * Clamp01((distance - passed) / std::max(length, Short));
        }
        passed += length;
    }
    tangent = object->Right().XY();
    // Past the end of the trail the body goes on in a straight line, against the head's facing.
    return (trail.empty() ? Position() : trail.back()) - tangent * std::max(distance - passed, 0.0f);
}

// The body is soft, the ship isn't.
void PirateLeechBoss2D::LateUpdate() {
    if (!UsesFixedJoints() || !hullReady) return;
    for (const Ref<PirateLeechPart2D>& part : chain) {
        const Ref<Body> body = part ? part->object->Get<Body>() : nullptr;
        if (!body || body->Kind() != BodyKind::Dynamic) continue;
        const Ref<CircleCollider> round = part->object->Get<CircleCollider>();
        const Vector3 scale = part->object->WorldScale();
        const float radius = round ? round->Radius() * std::max(std::fabs(scale.x), std::fabs(scale.y)) : 0.8f;
        Vector2 corrected, outward;
        if (!TryProjectOutside(body->Position(), radius, corrected, outward)) continue;
        body->SetPosition(corrected);
        const float inwards = Dot(body->Velocity(), outward);
        // Only the part of the speed that leads into the ship is taken away, so the segment slides
        // on along the wall: (-2, 1) with outward (1, 0) becomes (0, 1).
        if (inwards < 0) body->SetVelocity(body->Velocity() - outward * inwards);
    }
}
