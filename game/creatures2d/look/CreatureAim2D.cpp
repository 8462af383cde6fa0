/*
 * Works out where a creature's head and cannons are and point, once per physics step from the
 * simulated body and once per frame from the rendered one. Both paths share the targets and
 * turning limits but keep separate smoothing state, so neither disturbs the other. The frame path
 * settles the head, then the aim point, then the cannons, since a cannon may sit on the head. A
 * shot asked for here waits in a flag until that pose is done, while one accepted elsewhere is
 * shown at once. Shots are refused until ResetPose has succeeded.
 */
#include "game/creatures2d/look/CreatureAim2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"

DESCRIBE(CreatureAim2D, lookTarget, weaponTarget, enableDemoRecoil, enableDemoFlash, useWorldLookPoint, useWorldAimPoint,
         worldLookPoint, worldAimPoint, SetLookTarget, SetAimTarget, ClearTargets, FireVisualShot)

Vector2 CreatureAim2D::OffsetPoint(Vector2 center, Vector2 axis, float facing, float bodyLength, float bodyRadius, Vector2 offset) {
    // Facing scales the part along the body alone. With a length of 2 and an offset of 0.5 the
    // point lies 1 ahead at facing 1, at the centre at 0 and 1 behind at -1, so a blended facing
    // slides it through the body during a turn.
    return center + axis * (facing * bodyLength * offset.x) + axis.Perpendicular() * (bodyRadius * offset.y);
}
Vector2 CreatureAim2D::Direction(float degrees, Vector2 forward, Vector2 up) {
    return forward * std::cos(degrees * DegToRad) + up * std::sin(degrees * DegToRad);
}
float CreatureAim2D::LocalAngle(Vector2 direction, Vector2 forward, Vector2 up) {
    // The inverse of Direction as long as forward and up are perpendicular unit vectors: 0 is
    // straight ahead and positive degrees lean towards up.
    return std::atan2(Dot(direction, up), Dot(direction, forward)) * RadToDeg;
}
Vector2 CreatureAim2D::SafeDirection(Vector2 v, Vector2 fallback) {
    // Vectors shorter than about 0.003 have no dependable direction, and normalizing one could
    // make the head or a cannon jump.
    return v.LengthSquared() <= 1e-5f ? fallback : v.Normalized();
}
bool CreatureAim2D::Active(const Ref<Object>& object) { return object && object->Active(); }

void CreatureAim2D::Initialize(Ref<ProceduralCreature2D> owner) {
    creature = owner;
    visualRig = object->Get<CreatureVisualRig2D>();
    ResetPose();
}

// Both update paths start here, so a component that was never given an owner finds one on its own
// object, and nothing runs before the creature is ready.
bool CreatureAim2D::FindOwner() {
    if (!creature) creature = object->Get<ProceduralCreature2D>();
    return creature && creature->Ready;
}

void CreatureAim2D::ResetPose() {
    // Leaves initialized as it was when the creature is not ready yet; LateUpdate then tries again
    // on a later frame.
    if (!creature || !creature->Ready) return;
    initialized = true;
    facingBlend = creature->Facing;
    headAngle = 0;
    headVelocity = physicsHeadVelocity = {};
    cannonAngles.fill(AngleOf(creature->VisualAxis() * creature->Facing));
    Flash = Recoil = nextShot = 0;
    ShotsFired = 0;
    shotPending = false;
    // Snapping skips the smoothing, so the time step of 0 does no harm and the head doesn't glide
    // in from an old place.
    UpdatePhysicsHead(0, true);
    UpdatePresentation(0, true);
}

void CreatureAim2D::SetLookTarget(Ref<Object> target) {
    lookTarget = target;
    // An object and a fixed point exclude each other: each setter drops the other kind. Passing a
    // null object therefore also ends looking at a point.
    useWorldLookPoint = false;
}
void CreatureAim2D::SetAimTarget(Ref<Object> target) {
    weaponTarget = target;
    useWorldAimPoint = false;
}
void CreatureAim2D::SetLookPoint(Vector2 point) {
    lookTarget = nullptr;
    worldLookPoint = point;
    useWorldLookPoint = true;
}
void CreatureAim2D::SetAimPoint(Vector2 point) {
    weaponTarget = nullptr;
    worldAimPoint = point;
    useWorldAimPoint = true;
}
void CreatureAim2D::ClearTargets() {
    lookTarget = weaponTarget = nullptr;
    useWorldLookPoint = useWorldAimPoint = false;
}

void CreatureAim2D::PhysicsStep() {
    if (FindOwner()) UpdatePhysicsHead(Time::FixedStep(), false);
}

void CreatureAim2D::LateUpdate() {
    if (!FindOwner()) return;
    if (!initialized) {
        ResetPose();
        return;
    }
    // The request is taken out of the flag before anything else, so it yields one shot. It is
    // shown after the pose update, so it leaves from where the cannons are in this frame.
    const bool shot = std::exchange(shotPending, false);
    UpdatePresentation(Time::Delta(), false);
    if (!shot) return;
    KickBack();
    EmitVisualShots();
}

// --- The head ---------------------------------------------------------------------------------------------------------

bool CreatureAim2D::Looking(Vector2& point) const {
    // An active object wins over the fixed point. When neither applies, the caller's point stays
    // untouched, and UpdatePresentation relies on that for its default.
    const bool target = Active(lookTarget);
    if (!target && !useWorldLookPoint) return false;
    point = target ? lookTarget->Position().XY() : worldLookPoint;
    return true;
}

float CreatureAim2D::HeadTurn(Vector2 from, Vector2 lookPoint, Vector2 forward, Vector2 across) const {
    const CreatureTuning& t = *creature->tuning;
    const float angle = LocalAngle(SafeDirection(lookPoint - from, forward), forward, across);
    // The weight comes after the limit: a target 60 degrees off with a limit of 40 and a weight of
    // 0.5 turns the head by 20.
    return t.lookWeight * Clamp(angle, -t.headLookLimit, t.headLookLimit);
}

Vector2 CreatureAim2D::IdleBob(Vector2 across) const {
    if (creature->tuning->IsMech()) return {};
    // The seed shifts the phase, so creatures with different seeds don't bob in step.
    const float phase = Time::Now() * 2.1f + static_cast<float>(creature->tuning->seed);
    return across * (creature->SizeScale() * 0.012f * std::sin(phase));
}

void CreatureAim2D::UpdatePhysicsHead(float dt, bool snap) {
    const CreatureTuning& t = *creature->tuning;
    const Vector2 axis = creature->Axis(), forward = axis * creature->Facing, across = axis.Perpendicular();
    // A full turn from -1 to 1 takes a quarter of a second at 8 per second.
    physicsFacing = snap ? creature->Facing : MoveTowards(physicsFacing, creature->Facing, 8 * dt);
    PhysicsNeckRoot = OffsetPoint(creature->Position(), axis, physicsFacing, t.bodyLength, t.bodyRadius, t.neckRootOffset);
    Vector2 head = OffsetPoint(creature->Position(), axis, physicsFacing, t.bodyLength, t.bodyRadius, t.headOffset);

    Vector2 lookPoint;
    const bool looking = Looking(lookPoint);
    const float turn = looking ? HeadTurn(head, lookPoint, forward, across) : 0;
    physicsHeadAngle = snap ? turn : MoveTowards(physicsHeadAngle, turn, t.headTurnSpeed * dt);
    PhysicsHeadForward = Direction(physicsHeadAngle, forward, across);
    if (looking) head += PhysicsHeadForward * (t.headFollowDistance * t.lookWeight);
    head += IdleBob(across);
    if (!snap) {
        head = SmoothDamp(physicsBaseHead, head, physicsHeadVelocity, t.headSmoothTime, std::max(dt, 0.0001f),
                          creature->SizeScale() * 40);
    }
    // The smoothing continues from the base position, which leaves out the impact shift. Otherwise
    // a hit would be fed back into the next step and added again.
    physicsBaseHead = PhysicsHeadPosition = head;
    if (const CreatureImpactReceiver2D* hits = creature->Impacts.get(); hits && hits->ActiveAndEnabled()) {
        PhysicsHeadPosition += hits->HeadShift(false);
        PhysicsHeadForward = Rotate(PhysicsHeadForward, hits->HeadAngle(false));
    }
}

void CreatureAim2D::UpdatePresentation(float dt, bool snap) {
    const CreatureTuning& t = *creature->tuning;
    const CreatureImpactReceiver2D* hits = creature->Impacts.get();
    // From here on a disabled receiver counts as none.
    if (hits && !hits->ActiveAndEnabled()) hits = nullptr;
    facingBlend = snap ? creature->Facing : MoveTowards(facingBlend, creature->Facing, 8 * dt);
    const Vector2 center = creature->VisualPosition(), axis = creature->VisualAxis();
    const Vector2 forward = axis * creature->Facing, across = axis.Perpendicular();
    NeckRoot = OffsetPoint(center, axis, facingBlend, t.bodyLength, t.bodyRadius, t.neckRootOffset);
    Vector2 head = OffsetPoint(center, axis, facingBlend, t.bodyLength, t.bodyRadius, t.headOffset);

    // Stays in force when there is nothing to look at.
    LookPoint = head + forward * 5;
    HasLookTarget = Looking(LookPoint);
    const float turn = HasLookTarget ? HeadTurn(head, LookPoint, forward, across) : 0;
    headAngle = snap ? turn : MoveTowards(headAngle, turn, t.headTurnSpeed * dt);
    HeadForward = Direction(headAngle, forward, across);
    if (hits) HeadForward = Rotate(HeadForward, hits->HeadAngle(true));
    // Turning round reverses HeadForward and its perpendicular with it; multiplying by Facing
    // brings the top of the head back to the same side.
    HeadUp = HeadForward.Perpendicular() * creature->Facing;

    if (HasLookTarget) head += HeadForward * (t.headFollowDistance * t.lookWeight);
    head += IdleBob(across);
    if (!snap) {
        head = SmoothDamp(baseHeadPosition, head, headVelocity, t.headSmoothTime, std::max(dt, 0.0001f),
                          creature->SizeScale() * 40);
    }
    // Stored before the impact shift and the push out of the ground, so the smoothing sees
    // neither.
    baseHeadPosition = HeadPosition = head;
    if (hits) HeadPosition += hits->HeadShift(true);
    if (!creature->MotorEnabled) creature->ProjectCosmeticParticle(HeadPosition, center, t.bodyRadius * t.headScale);   // it lies on the ground

    EyeDirection = HeadForward;
    if (HasLookTarget) {
        const Vector2 gaze = SafeDirection(LookPoint - HeadPosition, HeadForward);
        EyeDirection = SafeDirection(Lerp(HeadForward, gaze, t.lookWeight), HeadForward);
    }

    const bool weaponAims = Active(weaponTarget);
    // Without a weapon target or aim point the cannons follow the look target, and without that
    // they point straight ahead.
    HasAimTarget = weaponAims || useWorldAimPoint || HasLookTarget;
    AimPoint = weaponAims         ? weaponTarget->Position().XY()
               : useWorldAimPoint ? worldAimPoint
               : HasLookTarget    ? LookPoint
                                  : center + forward * 8;
    // Faded before the cannons are placed, because the muzzle position depends on Recoil. From 1
    // it takes about 0.14 seconds, the flash about 0.11.
    Recoil = enableDemoRecoil ? MoveTowards(Recoil, 0, 7 * dt) : 0;
    Flash = enableDemoFlash ? MoveTowards(Flash, 0, 9 * dt) : 0;

    const float radius = t.bodyRadius * t.headScale;
    // The same offset is measured in head radii on the head, but in body lengths and radii on the
    // body.
    const Vector2 mount = t.cannonOnHead
                              ? HeadPosition + HeadForward * (radius * t.cannonMountOffset.x) + HeadUp * (radius * t.cannonMountOffset.y)
                              : OffsetPoint(center, axis, facingBlend, t.bodyLength, t.bodyRadius, t.cannonMountOffset);
    UpdateCannons(mount, forward, across, dt, snap);
}

// --- The cannons ------------------------------------------------------------------------------------------------------

void CreatureAim2D::UpdateCannons(Vector2 mount, Vector2 forward, Vector2 across, float dt, bool snap) {
    const CreatureTuning& t = *creature->tuning;
    // Starts out true if there is something to aim at, and a single cannon that is off target
    // clears it below.
    Locked = HasAimTarget && t.cannonCount > 0;
    for (int i = 0; i < 2; ++i) {
        CannonPose2D& cannon = cannons[static_cast<size_t>(i)];
        float& angle = cannonAngles[static_cast<size_t>(i)];
        // Centres the row on the mount: two cannons 0.2 apart sit at -0.1 and 0.1, a single one at
        // 0. Both slots are posed whatever the count, but unused ones have no say in Locked.
        cannon.pivot = mount + across * (t.cannonSeparation * (static_cast<float>(i) - static_cast<float>(t.cannonCount - 1) / 2));
        const Vector2 wanted = HasAimTarget ? SafeDirection(AimPoint - cannon.pivot, forward) : forward;
        const float local = LocalAngle(wanted, forward, across);
        cannon.withinLimit = std::fabs(local) <= t.cannonYawLimit + 0.1f;
        const float target = AngleOf(Direction(Clamp(local, -t.cannonYawLimit, t.cannonYawLimit), forward, across));
        angle = snap ? target : MoveTowardsAngle(angle, target, t.cannonTurnSpeed * dt);
        cannon.direction = ::Direction(angle);
        cannon.muzzle = cannon.pivot + cannon.direction * (t.cannonLength - Recoil * t.visualRecoil);
        // Measured against the wanted direction, not the limited one. With a limit of 30 and a
        // target at 50 degrees the cannon stops at 30 and keeps an error of 20, so it can't lock.
        cannon.angleError = AngleBetween(wanted, cannon.direction);
        if (i < t.cannonCount) Locked = Locked && cannon.withinLimit && cannon.angleError < 4;
    }
}

bool CreatureAim2D::FireVisualShot() {
    if (!initialized || !creature || !ActiveAndEnabled() || creature->tuning->cannonCount == 0 || Time::Now() < nextShot ||
        shotPending) {
        return false;
    }
    // Just records the request, and LateUpdate shows it. The count and the waiting time start now,
    // so a second call before the interval is over returns false.
    shotPending = true;
    ++ShotsFired;
    nextShot = Time::Now() + creature->tuning->shotInterval;
    return true;
}

// Unlike FireVisualShot this neither waits for the next update nor checks the interval, and it
// raises no VisualShotFired. Any index above 0 goes to the second slot.
void CreatureAim2D::PresentAcceptedShot(int index, Vector2 worldMuzzle, Vector2 direction) {
    if (!initialized || !creature || !ActiveAndEnabled()) return;
    shotStart[index > 0] = worldMuzzle;
    shotEnd[index > 0] = worldMuzzle + direction * 16;
    ++ShotsFired;
    KickBack();
}

void CreatureAim2D::KickBack() {
    const CreatureTuning& t = *creature->tuning;
    // The switches turn into 1 or 0, so a disabled effect stays at zero.
    Recoil = enableDemoRecoil;
    Flash = enableDemoFlash;
    for (size_t i = 0; i < static_cast<size_t>(t.cannonCount); ++i) {
        // UpdateCannons placed the muzzles with the faded recoil, so they are pulled back again
        // with the new one. The array has two slots, so cannonCount must not exceed 2.
        cannons[i].muzzle = cannons[i].pivot + cannons[i].direction * (t.cannonLength - Recoil * t.visualRecoil);
    }
    if (visualRig && visualRig->ActiveAndEnabled()) visualRig->ApplyPose();
}

void CreatureAim2D::EmitVisualShots() {
    for (int i = 0; i < creature->tuning->cannonCount; ++i) {
        const size_t slot = static_cast<size_t>(i);
        Vector3 muzzle = cannons[slot].muzzle, direction = cannons[slot].direction, at, way;
        // The rig's own muzzle takes precedence; the computed one stands when there is no enabled
        // rig or it has none to give.
        if (visualRig && visualRig->ActiveAndEnabled() && visualRig->TryGetMuzzle(i, at, way)) muzzle = at, direction = way;
        shotStart[slot] = muzzle;
        shotEnd[slot] = muzzle + direction * 16;
        VisualShotFired.Raise(CreatureSignal2D::Shot(creature, i, muzzle, direction, 1));
    }
}

// Withdraws a shot not yet shown, but leaves ShotsFired and the waiting time as they are.
void CreatureAim2D::CancelPendingShots() {
    shotPending = false;
    Recoil = Flash = 0;
}
