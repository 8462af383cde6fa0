/*
 * Keeps a state for each leg of a creature whose motor is off and moves the feet one physics step
 * at a time. Begin takes the starting pose from the living legs, Simulate advances it, and
 * TrySample hands it out for drawing or for physics. In a step a leg first tries to keep its
 * anchor, then swings and looks for new ground. A foot that found ground is fitted to its plane;
 * one that has none, or does not fit, hangs. The knee is corrected last, as it depends on where
 * the foot ended. A result that is not finite ends the whole pose.
 */
#include "game/creatures2d/body/CreatureCorpsePose2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"

DESCRIBE(CreatureCorpsePose2D, soleClearance, kneeClearance, limbGravity, airDrag, danglingResponse, skipSleepingStaticPose)

using CreatureCorpseMath2D::Clearance;
using CreatureMath2D::Finite;
using CreatureMath2D::SolveTwoBone;

namespace {
constexpr Vector2 Up{0, 1};
}

// Lengths of the bones come from the tuning as they are; the clearances and the ankle height are
// given for size 1 and are multiplied by s.
struct CreatureCorpsePose2D::Limb {
    const ProceduralLeg2D& leg;
    Vector2 hip;
    float s, length, upper, lower;
    float sole;        // radius of the sole
    float knee;        // least height of the knee
    float ankle;       // height of the ankle above the contact
};

void CreatureCorpsePose2D::OnEnable() {
    if (Ref<ProceduralCreature2D> creature = object->Get<ProceduralCreature2D>()) creature->RefreshCorpseBinding();
}

void CreatureCorpsePose2D::OnDisable() { ResetState(); }

// The vector keeps its size, so the references that Simulate and StepLeg hold stay valid when a
// reset happens in the middle of a step.
void CreatureCorpsePose2D::ResetState() {
    Active = false;
    age = 0;
    GroundedFeet = QueryCount = ConstrainedKnees = UnsupportedCorrections = 0;
    for (LegState& state : states) {
        state.anchor = {};
        state.velocity = {};
    }
}

void CreatureCorpsePose2D::Begin(Ref<ProceduralCreature2D> creature) {
    ResetState();
    owner = creature;
    if (!ActiveAndEnabled() || !owner || !owner->Ready || owner->Legs.empty()) return;
    states.assign(owner->Legs.size(), {});
    for (size_t i = 0; i < states.size(); ++i) {
        const ProceduralLeg2D& leg = owner->Legs[i];
        // Sampled at the end of the step and not for drawing, so the states start from the physics
        // pose.
        const CreatureLegPose2D pose = CreatureLegPose2D::Sample(*owner, leg, 1, false);
        LegState& state = states[i];
        state.hip = pose.hip;
        // Previous and current start equal, so the first drawn frame has nothing to blend from and
        // does not jump.
        state.knee = state.previousKnee = pose.knee;
        state.ankle = state.previousAnkle = pose.ankle;
        state.contact = state.previousContact = pose.contact;
        state.normal = pose.normal;
        // Only a foot that was holding on keeps its anchor; the others begin by dangling with the
        // speed of the body.
        if (leg.Holds()) state.anchor = leg.anchor;
        state.velocity = owner->Velocity();
        // Remembers on which side of the line from hip to ankle the knee lies, so that later
        // solutions keep it there.
        state.bend = Dot(pose.knee - pose.hip, (pose.ankle - pose.hip).Perpendicular()) < 0 ? -1 : 1;
    }
    Active = true;
}

// Nothing moves any more: the pose stays as it is.
bool CreatureCorpsePose2D::Resting() const {
    // Both chunks must sleep, and the pose gets more than 0.6 s to settle first.
    if (!skipSleepingStaticPose || age <= 0.6f || !owner->Rear->Asleep() || !owner->Front->Asleep()) return false;
    for (size_t i = 0; i < states.size(); ++i) {
        const LegState& state = states[i];
        // An anchor on a body that is not static may be carried away, so such a leg is stepped
        // even while the chunks sleep.
        if (!state.anchor.Valid() || (state.anchor.body && state.anchor.body->Kind() != BodyKind::Static)) return false;
        const Vector2 rest = state.anchor.Point() + state.anchor.Normal() * (soleClearance * owner->SizeScale());
        // The limit is a squared length: 0.000001 allows the foot, and below it the hip, to be off
        // by 0.001.
        if ((state.contact - rest).LengthSquared() > 0.000001f) return false;
        if ((state.hip - owner->Hip(owner->Legs[i])).LengthSquared() > 0.000001f) return false;
    }
    return true;
}

void CreatureCorpsePose2D::Simulate(float dt) {
    if (!Active || !ActiveAndEnabled() || !owner || !owner->Ready || dt <= 0 || owner->MotorEnabled) return;
    // The states match the legs by index, so a changed number of legs ends the pose.
    if (owner->Legs.empty() || owner->Legs.size() != states.size()) {
        ResetState();
        return;
    }
    age += dt;
    filter = ContactFilter(owner->groundMask, false);
    const bool frozen = Resting();
    GroundedFeet = 0;
    for (size_t i = 0; i < states.size(); ++i) {
        ProceduralLeg2D& leg = owner->Legs[i];
        LegState& state = states[i];
        // Copied even while frozen: previous and current become equal then, and drawing stands
        // still between steps.
        state.previousContact = state.contact;
        state.previousKnee = state.knee;
        state.previousAnkle = state.ankle;
        leg.previous = leg.position;
        if (!frozen) StepLeg(leg, state, dt);
        // StepLeg may have reset the pose over a result that is not finite; the remaining legs
        // must not be stepped then.
        if (!Active) return;
        GroundedFeet += state.anchor.Valid();
        leg.Release();   // nobody takes a dead foot for support
        leg.position = state.contact;
    }
}

void CreatureCorpsePose2D::StepLeg(const ProceduralLeg2D& leg, LegState& state, float dt) {
    const CreatureTuning& t = *owner->tuning;
    const float s = owner->SizeScale(), upper = t.legLength * t.upperLegFraction;
    // The lower limits keep a small gap under the sole and the knee even when the settings are
    // zero or negative.
    const Limb limb{leg, owner->Hip(leg), s, t.legLength, upper, t.legLength - upper,
                    s * std::max(soleClearance, 0.002f), s * std::max(kneeClearance, 0.005f), s * (t.IsMech() ? 0.085f : 0.025f)};
    Vector2 contact;
    bool grounded = KeepRest(limb, state);
    if (grounded) contact = state.anchor.Point() + state.anchor.Normal() * limb.sole;
    else grounded = Dangle(limb, state, dt, contact);
    // Both ways into Hang leave the anchor empty, so a hanging foot is not counted in
    // GroundedFeet, even if Hang puts it on a floor.
    if (!grounded || !FitToGround(limb, state, contact)) Hang(limb, state, contact);
    KeepKneeOut(limb, state);
    if (!Finite(state.contact) || !Finite(state.knee) || !Finite(state.ankle)) {
        ResetState();
        return;
    }
    // Resting compares this with the current hip to notice that the body has moved since the leg
    // was solved.
    state.hip = limb.hip;
}

// The foot lets go when its support is gone or no longer simulated, when the hip is too far away,
// or when the hip has sunk below the plane. With a length of 1 an anchor at 1.01 still holds and
// one at 1.02 does not; the slack stops a stretched leg from letting go over tiny movements.
bool CreatureCorpsePose2D::KeepRest(const Limb& limb, LegState& state) const {
    const SurfaceAnchor2D& anchor = state.anchor;
    if (!anchor.Valid() || (anchor.body && !anchor.body->Simulated())) return false;
    const Vector2 point = anchor.Point(), normal = anchor.Normal();
    if (Distance(point, limb.hip) >= 1.015f * limb.length || Clearance(limb.hip, point, normal) < -0.025f * limb.s) return false;
    state.normal = normal;
    return true;
}

// The foot swings on its leg; true once it touches ground.
bool CreatureCorpsePose2D::Dangle(const Limb& limb, LegState& state, float dt, Vector2& contact) {
    state.anchor = {};
    const Vector2 from = state.contact;
    // The relaxed foot hangs below the hip at 0.72 of the leg's length, slightly to its own side
    // along the body, which leaves the knee bent.
    const Vector2 relaxed = limb.hip - Up * (0.72f * limb.length) + owner->Axis() * (limb.leg.side * 0.08f * limb.s);
    state.velocity += (Physics::Gravity() * std::max(limbGravity, 0.0f) + (relaxed - from) * std::max(danglingResponse, 0.0f)) * dt;
    // Exponential decay makes the drag independent of the step length: at 2.5 and a step of 0.02
    // s, exp(-0.05) keeps about 95% of the speed.
    state.velocity *= std::exp(-std::max(airDrag, 0.2f) * dt);
    // Held within 0.97 of the leg's length around the hip, so the foot follows the falling body
    // and the leg never gets quite straight here.
    const Vector2 target = limb.hip + ClampLength(from + state.velocity * dt - limb.hip, 0.97f * limb.length);
    contact = SweepPoint(from, target, limb.sole);

    SurfaceAnchor2D ground;
    // The ray starts above the hip and both foot positions, so it also finds ground that the foot
    // has already passed through.
    const float above = std::max({limb.hip.y, from.y, contact.y}) + 0.12f * limb.s;
    if (!TryFloor(contact.x, above, limb.length + 0.5f * limb.s, ground)) return false;
    const Vector2 point = ground.Point(), normal = ground.Normal();
    // Ground counts only if the sole reaches it and the hip is on its upper side. On false,
    // contact still holds the swept position, which Hang uses.
    if (Clearance(contact, point, normal) > limb.sole || Clearance(limb.hip, point, normal) <= 0.005f * limb.s) return false;
    state.anchor = ground;
    state.normal = normal;
    contact = point + normal * limb.sole;
    return true;
}

bool CreatureCorpsePose2D::FitToGround(const Limb& limb, LegState& state, Vector2 contact) {
    Vector2 fitted, knee, ankle;
    float bend;
    if (!CreatureCorpseMath2D::FitContactToPlane(limb.hip, contact, state.normal, limb.upper, limb.lower, limb.ankle,
                                                 limb.leg.side, limb.knee, fitted, knee, ankle, bend)) {
        state.anchor = {};
        return false;
    }
    // FitContactToPlane treats the ground as an endless plane. Once the foot has moved along it, a
    // new ray must prove that there is a surface there.
    if (Distance(fitted, contact) > 0.002f * limb.s) {
        // The foot slides to where the leg reaches it: there must be ground too.
        SurfaceAnchor2D ground;
        const bool found = TryFloor(fitted.x, std::max(limb.hip.y, fitted.y) + 0.12f * limb.s, limb.length + 0.5f * limb.s, ground);
        const Vector2 sole = found ? ground.Point() + ground.Normal() * limb.sole : Vector2();
        // The found ground may differ from the old plane by 0.07 at size 1: a step of 0.05 is
        // accepted, an edge with a drop of 0.1 makes the leg hang.
        if (!found || std::fabs(Clearance(sole, fitted, state.normal)) > 0.07f * limb.s) {
            state.anchor = {};
            ++UnsupportedCorrections;
            return false;
        }
        state.anchor = ground;
        state.normal = ground.Normal();
        fitted = sole;
        // The foot now stands on the ground that was found, perhaps with another normal, so the
        // knee solved for the old plane no longer fits.
        SolveTwoBone(limb.hip, fitted + state.normal * limb.ankle, limb.upper, limb.lower, bend, knee, ankle);
    }
    // The fit picks the higher of two knees, which could switch sides from one step to the next.
    // The old side wins as long as its knee keeps the clearance.
    if (bend != state.bend) {   // a knee goes over to the other side only where the ground leaves it no room
        Vector2 sameKnee, sameAnkle;
        SolveTwoBone(limb.hip, fitted + state.normal * limb.ankle, limb.upper, limb.lower, state.bend, sameKnee, sameAnkle);
        if (Clearance(sameKnee, fitted, state.normal) >= limb.knee) knee = sameKnee, ankle = sameAnkle, bend = state.bend;
    }
    state.contact = fitted;
    state.knee = knee;
    state.ankle = ankle;
    state.bend = bend;
    // A foot that lets go later starts with the speed of the ground it stood on, not with that of
    // its fall.
    state.velocity = state.anchor.Velocity();
    return true;
}

void CreatureCorpsePose2D::Hang(const Limb& limb, LegState& state, Vector2 contact) {
    const Vector2 from = state.contact;
    state.normal = Up;
    SolveTwoBone(limb.hip, contact + Up * limb.ankle, limb.upper, limb.lower, state.bend, state.knee, state.ankle);
    // Taken back from the solved ankle, so foot and leg stay together where the solution ends
    // elsewhere than asked.
    state.contact = state.ankle - Up * limb.ankle;

    SurfaceAnchor2D ground;
    const float above = std::max({limb.hip.y, from.y, state.contact.y}) + 0.15f * limb.s;
    if (!TryFloor(state.contact.x, above, limb.length + 0.6f * limb.s, ground)) return;
    const Vector2 point = ground.Point(), normal = ground.Normal();
    // A sole with enough room may hang free. Otherwise it is lifted onto the floor without an
    // anchor, and the next step lets it dangle again.
    if (Clearance(state.contact, point, normal) >= limb.sole) return;
    state.contact = point + normal * limb.sole;
    state.normal = normal;
    Vector2 end;
    SolveTwoBone(limb.hip, state.contact + normal * limb.ankle, limb.upper, limb.lower, state.bend, state.knee, end);
    // The ankle is set from the contact and not from the solved end, so the foot stays on the
    // floor even if the leg does not quite reach.
    state.ankle = state.contact + normal * limb.ankle;
    ++UnsupportedCorrections;
}

void CreatureCorpsePose2D::KeepKneeOut(const Limb& limb, LegState& state) {
    const float reach = limb.length + 0.6f * limb.s;
    // True if there is floor under this knee and the knee is closer to it than its clearance, or
    // below it.
    auto floorAt = [&](Vector2 knee, SurfaceAnchor2D& ground) {
        const float above = std::max({knee.y, limb.hip.y, state.ankle.y}) + limb.knee + 0.12f * limb.s;
        return TryFloor(knee.x, above, reach, ground) && Clearance(knee, ground.Point(), ground.Normal()) < limb.knee;
    };
    SurfaceAnchor2D ground, otherGround;
    if (!floorAt(state.knee, ground)) return;
    Vector2 otherKnee, end;
    // Bending the leg the other way keeps both bones and the foot's target, so it is tried before
    // the knee is pushed.
    SolveTwoBone(limb.hip, state.ankle, limb.upper, limb.lower, -state.bend, otherKnee, end);
    if (!floorAt(otherKnee, otherGround)) {
        state.knee = otherKnee;
        state.ankle = end;
        state.bend = -state.bend;
        return;
    }
    const Vector2 normal = ground.Normal();
    // Both sides are blocked, so the knee moves out by just what is missing: with a clearance of
    // 0.065 and 0.02 left, by 0.045. The leg is not solved again, so the bones may change length a
    // little.
    state.knee += normal * (limb.knee - Clearance(state.knee, ground.Point(), normal));
    ++ConstrainedKnees;
}

bool CreatureCorpsePose2D::TryFloor(float x, float above, float distance, SurfaceAnchor2D& surface) {
    ++QueryCount;
    return owner->RaySurface({x, above}, -Up, distance, surface);
}

Vector2 CreatureCorpsePose2D::SweepPoint(Vector2 from, Vector2 to, float radius) {
    const Vector2 way = to - from;
    const float length = way.Length();
    if (length < 0.0001f) return to;
    ++QueryCount;
    const int count = Physics::CircleCast(from, radius, way, length, filter, hits);
    // A full buffer may have left hits out, so the foot stays where it is rather than pass through
    // something unseen.
    if (count == static_cast<int>(hits.size())) return from;
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = hits[i];
        // Triggers, chunks of creatures and the creature's own colliders do not stop a foot.
        if (!hit.collider || hit.collider->Trigger() || CreatureChunk2D::IsOn(hit.body)) continue;
        if (hit.collider->object->IsBelow(*owner->object)) continue;
        // Stops a little off the surface, so that the next sweep does not begin in touch with it.
        if (hit.fraction > 0.00001f) return hit.center + hit.normal * (0.003f * owner->SizeScale());
        // The sweep began in contact. Only a move towards the collider is blocked; a foot moving
        // away may leave.
        if (Dot(way, hit.collider->ClosestPoint(from) - from) > 0) return from;
    }
    return to;
}

bool CreatureCorpsePose2D::TrySample(const ProceduralLeg2D& leg, float alpha, bool visual, CreatureLegPose2D& pose) const {
    pose = {.normal = {}};
    // A negative index turns into a huge one here and fails the range check below.
    const size_t index = static_cast<size_t>(leg.index);
    if (!Active || !ActiveAndEnabled() || !owner || index >= states.size()) return false;
    const LegState& state = states[index];
    // Physics callers get the end of the step; only drawing blends between two steps.
    const float t = visual ? alpha : 1;
    pose.hip = owner->Hip(leg, visual);
    pose.contact = Lerp(state.previousContact, state.contact, t);
    pose.knee = Lerp(state.previousKnee, state.knee, t);
    pose.ankle = Lerp(state.previousAnkle, state.ankle, t);
    pose.normal = state.normal;
    if (visual && state.anchor.Valid()) {
        pose.normal = state.anchor.VisualNormal();
        const Vector2 drawn = state.anchor.VisualPoint() + pose.normal * (soleClearance * owner->SizeScale());
        // Foot and ankle shift together onto the ground as it is drawn, so a foot on a moving body
        // does not lag behind it.
        pose.ankle += drawn - pose.contact;
        pose.contact = drawn;
    }
    return true;
}

// Signed distance from the plane for a normal of length 1, negative behind it: (0, 2) over a plane
// through (0, 0.5) facing up gives 1.5.
float CreatureCorpseMath2D::Clearance(Vector2 point, Vector2 planePoint, Vector2 normal) {
    return Dot(normal, point - planePoint);
}

bool CreatureCorpseMath2D::FitContactToPlane(Vector2 hip, Vector2 contact, Vector2 normal, float upper, float lower,
                                             float ankleLift, float side, float kneeClearance, Vector2& adjusted,
                                             Vector2& knee, Vector2& ankle, float& bend) {
    // The outputs are filled before the first check, but they are a solution only if the function
    // returns true.
    adjusted = contact;
    knee = hip;
    ankle = contact;
    bend = side < 0 ? -1 : 1;
    if (!Finite(hip) || !Finite(contact) || normal.LengthSquared() < 0.0001f) return false;
    normal = normal.Normalized();
    const Vector2 tangent(normal.y, -normal.x);
    upper = std::max(upper, 0.001f);
    lower = std::max(lower, 0.001f);
    const float length = upper + lower, margin = std::max(0.001f * length, 0.00005f);
    const float height = Clearance(hip, contact, normal), drop = height - ankleLift;
    // No place on the plane helps if the hip is clearly below the ankle's height or a whole leg's
    // length away from it.
    if (drop < -0.025f * length || std::fabs(drop) >= length - margin) return false;

    // How far to the side the leg can reach on this plane.
    auto reachAt = [&](float extent) { return std::sqrt(std::max(extent * extent - drop * drop, 0.0f)); };
    // With bones of 0.6 and 0.4 and a drop of 0.8, the foot may stand from 0 to about 0.6 beside
    // the hip: the root of 0.999² - 0.8² is 0.598.
    const float nearest = reachAt(std::fabs(upper - lower) + margin), farthest = reachAt(length - margin);
    const float offset = Dot(tangent, contact - hip);
    // A foot almost below the hip has no clear direction, so the leg's own side decides instead of
    // a tiny offset that may change sign.
    const float direction = std::fabs(offset) > 0.015f * length ? Sign(offset) : Sign(side);
    const Vector2 below = hip - normal * height;
    float aside = Clamp(std::fabs(offset), nearest, farthest);
    // Each try sets the foot further out by 0.18 of the leg's length, up to the farthest reach,
    // and takes the knee that is higher above the plane.
    for (int attempt = 0; attempt < 4; ++attempt) {
        adjusted = below + tangent * (direction * aside);
        const Vector2 target = adjusted + normal * ankleLift;
        Vector2 otherKnee, otherAnkle;
        SolveTwoBone(hip, target, upper, lower, 1, knee, ankle);
        SolveTwoBone(hip, target, upper, lower, -1, otherKnee, otherAnkle);
        bend = 1;
        if (Clearance(otherKnee, adjusted, normal) > Clearance(knee, adjusted, normal)) {
            knee = otherKnee;
            ankle = otherAnkle;
            bend = -1;
        }
        if (Clearance(knee, adjusted, normal) >= kneeClearance) return true;
        aside = std::min(aside + 0.18f * length, farthest);
    }
    return false;
}
