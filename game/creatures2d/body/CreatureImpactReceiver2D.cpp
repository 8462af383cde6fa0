/*
 * Queues hits as they arrive and turns them into motion when the next Simulate runs. ApplyImpact
 * filters and stores; Simulate first lets the old reactions fade, then passes each stored hit to
 * Apply, which pushes the two chunks, raises the stagger and calls React for feet and head. The
 * hits of one step draw on a shared budget, so many small ones can't push harder than one large
 * one. The getters hand the resulting offsets to the body: UpdateFeet, for one, reads LegKick.
 * ResetReactions wipes all of this and may be called from a listener in the middle of a step.
 */
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

DESCRIBE(CreatureImpactReceiver2D, impulseMultiplier, maximumDeltaSpeed, maximumAngularDelta, recoverySeconds,
         fullStaggerDeltaSpeed, minimumDrive, minimumStability, legReleaseDeltaSpeed, allFeetReleaseDeltaSpeed,
         legReleaseSeconds, headSpringFrequency, headResponse, maximumHeadShift, maximumHeadAngle, duplicateWindow,
         ResetReactions)

void CreatureImpactReceiver2D::OnEnable() {
    creature = object->Get<ProceduralCreature2D>();
    feedback = object->Get<CreatureFeedbackBridge2D>();
    if (creature) {
        creature->RefreshImpactBinding();
        creature->PresentationReset.Add(this, &CreatureImpactReceiver2D::ResetReactions);
    }
    ResetReactions();
}

void CreatureImpactReceiver2D::OnDisable() {
    if (creature) creature->PresentationReset.Remove(this, &CreatureImpactReceiver2D::ResetReactions);
    ResetReactions();
}

// The raised version ends the loop in Simulate, so hits already taken from the queue are dropped
// too. Old values of seenTime may stay, because Repeated never looks up id 0. The counters and
// LastImpact outlive a reset.
void CreatureImpactReceiver2D::ResetReactions() {
    pendingCount = 0;
    seenCursor = 0;
    Stagger = 0;
    ++resetVersion;
    headShift = headVelocity = previousHeadShift = headTilt = headTiltVelocity = previousHeadTilt = {};
    legKick.fill({});
    seenIds.fill(0);
    pending.fill({});
}

bool CreatureImpactReceiver2D::ApplyImpact(CreaturePartKind2D part, int index, Vector2 point, Vector2 impulse, int64_t attackId) {
    return ApplyImpact({part, index, point, impulse, attackId});
}

bool CreatureImpactReceiver2D::ApplyImpact(const CreatureImpact2D& hit) {
    // Repeated must stay last, as it notes the id: a hit refused for another reason, such as a
    // full queue, leaves its attack free to try again.
    const bool accepted = ActiveAndEnabled() && creature && creature->Ready && CreatureMath2D::Finite(hit.point) &&
                          CreatureMath2D::Finite(hit.impulse) && hit.impulse.LengthSquared() >= 1e-7f &&
                          pendingCount < MostPending && !Repeated(hit.attackId);
    if (accepted) pending[static_cast<size_t>(pendingCount++)] = hit;
    else ++RejectedCount;
    return accepted;
}

// Id 0 stands for no particular attack and is never a repeat. A refused repeat doesn't renew the
// time, so with a window of 0.5 s an attack that keeps touching counts again 0.5 s after its last
// accepted hit. The ring forgets the oldest of 64 ids first.
bool CreatureImpactReceiver2D::Repeated(int64_t attackId) {
    if (attackId == 0) return false;
    for (size_t i = 0; i < seenIds.size(); ++i) {
        if (seenIds[i] == attackId && Time::Now() - seenTime[i] < std::max(duplicateWindow, 0.01f)) return true;
    }
    seenIds[seenCursor] = attackId;
    seenTime[seenCursor] = Time::Now();
    seenCursor = (seenCursor + 1) % seenIds.size();
    return false;
}

void CreatureImpactReceiver2D::Simulate(float dt) {
    // Times grow with the root of the size: at size 4 the root is 2, so a spring of 18 runs at 9
    // and recovery takes 0.76 s instead of 0.38 s.
    const float s = creature->SizeScale(), root = std::sqrt(s);
    previousHeadShift = headShift;
    previousHeadTilt = headTilt;
    const float frequency = std::max(headSpringFrequency, 1.0f) / root;
    CreatureImpactMath2D::Spring(headShift, headVelocity, frequency, dt);
    CreatureImpactMath2D::Spring(headTilt, headTiltVelocity, frequency, dt);
    Stagger = MoveTowards(Stagger, 0, dt / std::max(root * recoverySeconds, 0.05f));
    for (Vector2& kick : legKick) kick *= std::exp(-10 * dt / root);

    const float mass = creature->Rear->Mass() + creature->Front->Mass();
    // The push is an impulse: at size 1 and mass 2 it is 18, so of two hits of 12 the second is
    // cut to 6.
    Budget budget{root * mass * std::max(maximumDeltaSpeed, 0.1f), std::max(maximumAngularDelta, 0.0f) / root};
    // Hits that a listener adds during the loop go into the other array and wait for the next
    // step.
    std::swap(pending, processing);
    const int count = std::exchange(pendingCount, 0), version = resetVersion;
    for (int i = 0; i < count && version == resetVersion; ++i) Apply(processing[static_cast<size_t>(i)], budget);

    const float widest = maximumHeadShift * 2 * creature->tuning->bodyRadius * creature->tuning->headScale;
    headShift = ClampLength(headShift, widest);
    // A push from rest carries this spring at most velocity / (e * frequency) away, so three times
    // frequency and limit is just enough to reach the limit.
    headVelocity = ClampLength(headVelocity, std::max(3 * frequency * widest, 0.01f));
    headTilt.x = Clamp(headTilt.x, -maximumHeadAngle, maximumHeadAngle);
    headTiltVelocity.x = Clamp(headTiltVelocity.x, -3 * frequency * maximumHeadAngle, 3 * frequency * maximumHeadAngle);
}

void CreatureImpactReceiver2D::Apply(CreatureImpact2D hit, Budget& budget) {
    hit.impulse = ClampLength(hit.impulse * std::max(impulseMultiplier, 0.0f), budget.push);
    const float strength = hit.impulse.Length();
    budget.push = std::max(budget.push - strength, 0.0f);
    // A hit that finds the push budget spent ends here as rejected, though ApplyImpact had
    // returned true for it.
    if (strength <= 1e-5f) {
        ++RejectedCount;
        return;
    }
    Body &rear = *creature->Rear, &front = *creature->Front;
    const float rearMass = rear.Mass(), frontMass = front.Mass(), mass = rearMass + frontMass;
    const Vector2 way = front.Position() - rear.Position();
    Vector2 rearImpulse, frontImpulse;
    CreatureImpactMath2D::Split(rear.Position(), front.Position(), rearMass, frontMass, hit.point, hit.impulse, budget.turn,
                                rearImpulse, frontImpulse);
    rear.AddImpulse(rearImpulse);
    front.AddImpulse(frontImpulse);
    // What the front chunk got beyond its share by mass is the turning part. Its moment over the
    // pair's inertia is the turn used up: for two masses of 1 at distance 1 the inertia is 0.5, so
    // a moment of 2 costs 4 of the 7 radians/s.
    const float turned = std::fabs(Cross(way, frontImpulse - hit.impulse * (frontMass / mass))) /
                         std::max(way.LengthSquared() * rearMass * frontMass / mass, 1e-5f);
    budget.turn = std::max(budget.turn - turned, 0.0f);

    // Scaled back to size 1, so that the same thresholds serve creatures of any size.
    const float speed = strength / std::max(mass, 0.001f) / std::sqrt(creature->SizeScale());
    Stagger = Clamp01(Stagger + speed / std::max(fullStaggerDeltaSpeed, 0.1f));
    React(hit, speed);
    LastImpact = hit;
    ++AppliedCount;
    if (feedback) feedback->Enqueue(CreatureSignal2D::Impact(creature, hit, speed));
    ImpactApplied.Raise(hit);
}

void CreatureImpactReceiver2D::React(const CreatureImpact2D& hit, float speed) {
    const float s = creature->SizeScale(), root = std::sqrt(s);
    const Vector2 push = hit.impulse / (creature->Rear->Mass() + creature->Front->Mass());
    if (speed >= allFeetReleaseDeltaSpeed) creature->ReleaseSupportForImpact(root * legReleaseSeconds);
    switch (hit.part) {
    case CreaturePartKind2D::UpperLeg:
    case CreaturePartKind2D::LowerLeg:
    case CreaturePartKind2D::Foot:
        if (speed < legReleaseDeltaSpeed || hit.index < 0 || hit.index >= static_cast<int>(legKick.size())) break;
        creature->ReleaseLegForImpact(hit.index, root * legReleaseSeconds);
        // Replaces an earlier kick instead of adding to it. The release before it locks the leg,
        // and UpdateFeet uses the kick while that lock lasts.
        legKick[static_cast<size_t>(hit.index)] = ClampLength(push * (0.16f * root), 0.32f * creature->tuning->legLength);
        break;
    case CreaturePartKind2D::Head:
    case CreaturePartKind2D::Neck:
        headVelocity += push * Clamp01(headResponse);
        headTiltVelocity.x += Clamp(35 * Cross(hit.point - creature->Position(), push) / s, -200, 200);
        break;
    default: break;
    }
}

Vector2 CreatureImpactReceiver2D::HeadShift(bool interpolate) const {
    return Lerp(previousHeadShift, headShift, interpolate ? CreatureMath2D::StepFraction() : 1);
}

float CreatureImpactReceiver2D::HeadAngle(bool interpolate) const {
    return Lerp(previousHeadTilt.x, headTilt.x, interpolate ? CreatureMath2D::StepFraction() : 1);
}

Vector2 CreatureImpactReceiver2D::LegKick(int leg) const {
    return leg >= 0 && leg < static_cast<int>(legKick.size()) ? legKick[static_cast<size_t>(leg)] : Vector2();
}

// Both parts add up to the whole impulse, whatever the turn limit. With masses of 1 at x -0.5 and
// 0.5, an upward 2 on the front one is shared 1 and 1; its moment of 1 then moves 1 from rear to
// front, leaving 0 and 2.
void CreatureImpactMath2D::Split(Vector2 rear, Vector2 front, float rearMass, float frontMass, Vector2 hit, Vector2 impulse,
                                 float maxAngularDelta, Vector2& rearImpulse, Vector2& frontImpulse) {
    const float mass = std::max(rearMass + frontMass, 1e-4f);
    rearImpulse = impulse * (rearMass / mass);
    frontImpulse = impulse * (frontMass / mass);
    const Vector2 way = front - rear;
    const float length = way.Length();
    // Chunks on one spot have no arm to turn by, and the division below would fail.
    if (length < 1e-4f) return;
    const Vector2 center = (rear * rearMass + front * frontMass) / mass;
    const float most = length * length * (rearMass * frontMass / mass) * maxAngularDelta;
    const Vector2 couple = way.Perpendicular() * (Clamp(::Cross(hit - center, impulse), -most, most) / (length * length));
    rearImpulse -= couple;
    frontImpulse += couple;
}

void CreatureImpactMath2D::Spring(Vector2& x, Vector2& velocity, float frequency, float dt) {
    const float decay = std::exp(-frequency * dt);
    // Taken from the old place and speed before either is overwritten. The exponential keeps the
    // step stable however long dt is.
    const Vector2 pull = velocity + x * frequency;
    velocity = (velocity - pull * (frequency * dt)) * decay;
    x = (x + pull * dt) * decay;
    if (x.LengthSquared() + velocity.LengthSquared() < 1e-8f) x = velocity = {};
}
