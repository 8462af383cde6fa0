/*
 * Turns a request to shoot into at most one shot, and only from a posture that allows it.
 * RequestShot stores the target and the present command and control versions; LateUpdate measures
 * how long the posture has held and then dispatches what is pending. Dispatch checks everything
 * again, tests the line from the muzzle and asks the weapon to fire; recoil, effects and
 * ShotAccepted follow only if the weapon agrees. Cancel raises the command version, so a request
 * or shot it overtakes can be recognised. LastBlock holds the latest reason a shot was held back.
 */
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Block = CreatureShotBlock2D;

DESCRIBE_ENUM(CreatureShotBlock2D, None, Inactive, NotReady, Airborne, JetpackActive, TakingOff, NoSupport, Unstable, Staggered, Settling,
              TargetInvalid, TargetHidden, NoWeapon, CoolingDown, InvalidWeapon, OutOfRange, AimLimit, AimNotAligned, Obstructed,
              WeaponRefused, Cancelled, StaleRequest, ControlChanged)
DESCRIBE(CreatureWeaponPort2D)
DESCRIBE(CreatureCombatDriver2D, weapon, maximumRange, aimTolerance, minimumShotInterval, recoilDeltaSpeed, groundedCombatOnly,
         minimumSupportFeet, stableBeforeFireSeconds, maximumRelativeSpeed, maximumBodyTilt, maximumFireStagger, requireGroundedForShot,
         allowShotsInFlight, requireClearMuzzleLine, occluders, team, Cancel, SetCombatActive)

// --- Posture ----------------------------------------------------------------------------------------------------------

CreatureShotBlock2D CreatureGroundCombatRules2D::Evaluate(const CreatureGroundCombatSnapshot2D& s) {
    // The first cause found is the one reported, so the order matters: a flying creature with no
    // foot down is Airborne, not NoSupport.
    if (!s.alive) return Block::Inactive;
    if (!s.ready) return Block::NotReady;
    if (s.flying) return Block::Airborne;
    if (s.takeoffRequested) return Block::TakingOff;
    if (s.landing || s.engineRunning || (s.jetpackPresent && !s.jetpackStowed)) return Block::JetpackActive;
    if (s.supports < std::max(1, s.minimumSupports)) return Block::NoSupport;
    // A comparison with NaN is false and would let the shot through, so numbers that aren't finite
    // block it first.
    if (!Finite(s.stagger) || !Finite(s.maximumStagger) || s.stagger > s.maximumStagger) return Block::Staggered;
    if (!Finite(s.maximumRelativeSpeed) || !Finite(s.maximumTilt) || !Finite(s.relativeSpeed) || !Finite(s.tilt)) return Block::Unstable;
    return s.relativeSpeed > s.maximumRelativeSpeed || std::fabs(s.tilt) > s.maximumTilt ? Block::Unstable : Block::None;
}

// One unstable step throws the whole time away. A step adds at most 0.1 s, so a single 0.5 s frame
// can't fill the wait by itself, and the sum stops at 60.
float CreatureGroundCombatRules2D::AccumulateStable(float previous, float dt, bool stable) {
    if (!stable || !Finite(previous) || !Finite(dt) || dt < 0) return 0;
    return std::min(60.0f, previous + std::min(dt, 0.1f));
}

void CreatureCombatDriver2D::Bind() {
    creature = object->Get<ProceduralCreature2D>();
    rig = object->Get<CreatureVisualRig2D>();
    feedback = object->Get<CreatureFeedbackBridge2D>();
    jetpack = object->Get<CreatureJetpack2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    life = object->Get<CreatureAgentLife2D>();
    // A weapon that was assigned by hand is kept.
    if (!weapon) weapon = object->Get<CreatureWeaponPort2D>();
}

CreatureShotBlock2D CreatureCombatDriver2D::EvaluatePosture() const {
    if (!Active || !ActiveAndEnabled() || (life && !life->Alive)) return Block::Inactive;
    if (!creature || !creature->Ready || !creature->MotorEnabled) return Block::NotReady;
    if (!groundedCombatOnly) {
        // Without the strict ground rule, one foot down is enough, or flight where shots in flight
        // are allowed. Speed, tilt and stagger aren't looked at here.
        const bool allowed = !requireGroundedForShot || creature->SupportCount > 0 || (allowShotsInFlight && creature->Flying);
        return allowed ? Block::None : Block::NoSupport;
    }
    SurfaceAnchor2D support;
    const bool haveSupport = creature->TryGetSupport(support);
    // Speed is measured against the ground it stands on, so riding a platform at 3 with the body
    // also moving at 3 counts as standing still.
    const Vector2 ground = haveSupport && support.body ? support.body->VelocityAt(creature->Position()) : Vector2();
    const bool jets = jetpack && jetpack->ActiveAndEnabled();
    CreatureGroundCombatSnapshot2D s;
    s.ready = s.alive = true;
    s.flying = creature->Flying;
    s.landing = creature->LandingTransitionActive;
    s.jetpackPresent = jets;
    // A missing or disabled jetpack counts as stowed, so it never holds back a shot.
    s.jetpackStowed = !jets || jetpack->State == CreatureJetpackState2D::Stowed;
    s.engineRunning = jets && jetpack->EngineRunning;
    s.takeoffRequested = motor && motor->HasFreshTakeoffRequest();
    s.supports = haveSupport ? creature->SupportCount : 0;
    // Never more feet than it has legs: a setting of 4 on a creature with two legs asks for 2.
    s.minimumSupports = Clamp(minimumSupportFeet, 1, std::max(creature->tuning->legCount, 1));
    s.relativeSpeed = (creature->Velocity() - ground).Length();
    // The allowance grows with the root of the size: a creature of size 4 may move twice as fast
    // as one of size 1.
    s.maximumRelativeSpeed = maximumRelativeSpeed * std::sqrt(creature->SizeScale());
    // Tilt is taken from the ground line, not from level, so a body lying along a slope has none.
    s.tilt = SignedAngle(SupportTangent(haveSupport, support), creature->Axis());
    s.maximumTilt = maximumBodyTilt;
    s.stagger = creature->Impacts ? creature->Impacts->Stagger : 0;
    s.maximumStagger = maximumFireStagger;
    return CreatureGroundCombatRules2D::Evaluate(s);
}

// Along the ground: from the leftmost foot on it to the rightmost one, or across its normal.
Vector2 CreatureCombatDriver2D::SupportTangent(bool haveSupport, const SurfaceAnchor2D& support) const {
    if (!haveSupport) return {1, 0};
    if (creature->SupportCount > 1) {
        // Starting at the infinities, the first usable foot becomes both ends. If there is none,
        // the span is minus infinity, the width test fails and the normal is used instead.
        Vector2 left(Infinity, 0), right(-Infinity, 0);
        for (const ProceduralLeg2D& leg : creature->Legs) {
            if (!leg.Holds() || leg.anchor.body != support.body || leg.anchor.Normal().y <= 0.25f) continue;
            const Vector2 point = leg.anchor.Point();
            if (!CreatureMath2D::Finite(point)) continue;
            if (point.x < left.x) left = point;
            if (point.x > right.x) right = point;
        }
        // Feet closer than a tenth of a unit at size 1 give too unsteady a direction to measure
        // tilt by.
        if (right.x - left.x > 0.1f * creature->SizeScale()) return (right - left).Normalized();
    }
    const Vector2 normal = support.Normal();
    // The normal turned a quarter clockwise: (0, 1) for level ground gives (1, 0), pointing right
    // like the line between the feet.
    return {normal.y, -normal.x};
}

CreatureShotBlock2D CreatureCombatDriver2D::PostureBlock() const {
    const Block posture = EvaluatePosture();
    // Settling is reported only once nothing else is wrong, so the real cause isn't hidden behind
    // the wait.
    const bool settling = groundedCombatOnly && stableSeconds < std::max(stableBeforeFireSeconds, 0.0f);
    return posture == Block::None && settling ? Block::Settling : posture;
}

// --- Requests ---------------------------------------------------------------------------------------------------------

uint32_t CreatureCombatDriver2D::ControlEpoch() const { return motor ? motor->ControlEpoch : 0; }

bool CreatureCombatDriver2D::TargetCurrent(const CreatureObservation2D& target, const Ref<CreatureTargetProvider2D>& validator) {
    if (!target.visible || !target.Valid()) return false;
    // An id of 0 means no validator was given, and the observation stands by itself. One that was
    // given but is gone since fails the next line, so its target is no longer trusted.
    if (validator.Id() == 0) return true;
    return validator && validator->ActiveAndEnabled() && validator->IsObservationCurrent(target);
}

// Accepting a request doesn't fire; it is checked again in LateUpdate. A second one while the
// first is pending is turned down without touching LastBlock or the count.
bool CreatureCombatDriver2D::RequestShot(const CreatureObservation2D& target, int weaponIndex, Ref<CreatureTargetProvider2D> validator) {
    if (pending) return false;
    Block reason = PostureBlock();
    if (reason == Block::None && !TargetCurrent(target, validator)) reason = Block::TargetInvalid;
    if (reason == Block::None && Time::Now() < nextShot) reason = Block::CoolingDown;
    if (reason != Block::None) {
        LastBlock = reason;
        ++RejectedRequests;
        return false;
    }
    requestedTarget = target;
    requestedValidator = validator;
    requestedWeapon = weaponIndex;
    pendingAt = Time::Now();
    pendingVersion = commandVersion;
    pendingControlEpoch = ControlEpoch();
    // weaponNeedsCancel outlives pending, so a Cancel after the shot was dispatched still reaches
    // the weapon.
    pending = weaponNeedsCancel = true;
    return true;
}

// May be called every step: the version goes up each time, but the weapon hears of it once per
// accepted request.
void CreatureCombatDriver2D::Cancel() {
    ++commandVersion;
    requestedTarget = {};
    requestedValidator = nullptr;
    pending = false;
    if (std::exchange(weaponNeedsCancel, false) && weapon) weapon->CancelWeapon();
    if (creature && creature->Aim) creature->Aim->CancelPendingShots();
}

void CreatureCombatDriver2D::NotifyTargetUnavailable(Ref<Object> identity) {
    if (!identity || identity == requestedTarget.identity) Cancel();
}

void CreatureCombatDriver2D::SetCombatActive(bool value) {
    Active = value;
    if (value) return;
    Cancel();
    stableSeconds = 0;
}

void CreatureCombatDriver2D::ResetCombat() {
    Bind();
    Cancel();
    Active = true;
    nextShot = stableSeconds = 0;
    AcceptedShots = RefusedShots = RejectedRequests = 0;
    LastBlock = Block::Settling;
    // Part of each shot's number, so shots stay distinct although shotSequence starts from 0
    // again.
    ++lifeSequence;
    shotSequence = 0;
    if (weapon) weapon->ResetWeapon();
}

void CreatureCombatDriver2D::Reject(CreatureShotBlock2D reason) {
    LastBlock = reason;
    // Counts shots turned down after they were accepted as requests; RejectedRequests counts those
    // turned away at the door.
    ++RefusedShots;
}

void CreatureCombatDriver2D::OnDisable() {
    Cancel();
    stableSeconds = 0;
}

// --- Firing -----------------------------------------------------------------------------------------------------------

void CreatureCombatDriver2D::LateUpdate() {
    const Block posture = EvaluatePosture();
    // Updated before Dispatch, so the settling check already includes this frame.
    stableSeconds = CreatureGroundCombatRules2D::AccumulateStable(stableSeconds, Time::Delta(), posture == Block::None);
    if (pending) Dispatch();
    else if (posture != Block::None) LastBlock = posture;
}

CreatureShotBlock2D CreatureCombatDriver2D::CheckRequest() const {
    // A Cancel or a change of the motor's control since the request makes it void, even if the
    // posture and target are still good.
    if (commandVersion != pendingVersion || ControlEpoch() != pendingControlEpoch) return Block::ControlChanged;
    if (Block posture = PostureBlock(); posture != Block::None) return posture;
    // The aim point is a copy from the time of the request, so after 0.3 s it is too old to shoot
    // at.
    if (Time::Now() - pendingAt > 0.3f) return Block::StaleRequest;
    if (!TargetCurrent(requestedTarget, requestedValidator)) return Block::TargetInvalid;
    if (!weapon || !weapon->ActiveAndEnabled()) return Block::NoWeapon;
    if (!creature->Aim || requestedWeapon < 0 || requestedWeapon >= creature->tuning->cannonCount) return Block::InvalidWeapon;
    return Block::None;
}

// Everything is measured from the muzzle, not the body's middle, because the shot starts there.
CreatureShotBlock2D CreatureCombatDriver2D::CheckLine(Vector2 muzzle, Vector2 barrel) {
    const Vector2 way = requestedTarget.aimPoint - muzzle;
    if (!creature->Aim->Cannons()[static_cast<size_t>(requestedWeapon)].withinLimit) return Block::AimLimit;
    if (way.Length() > maximumRange * creature->SizeScale()) return Block::OutOfRange;
    if (AngleBetween(barrel, way) > aimTolerance) return Block::AimNotAligned;
    if (requireClearMuzzleLine &&
        !queries.LineClear(muzzle, requestedTarget.aimPoint, occluders, creature.get(), requestedTarget.identity.get())) {
        return Block::Obstructed;
    }
    return Block::None;
}

void CreatureCombatDriver2D::Dispatch() {
    static ProfilerSample sample("DUV.Combat.Dispatch");
    auto running = sample.Begin();
    // Cleared before the checks, so each request gets one attempt; after a refusal the caller must
    // ask again.
    pending = false;
    if (Block reason = CheckRequest(); reason != Block::None) {
        Reject(reason);
        return;
    }
    const CannonPose2D& cannon = creature->Aim->Cannons()[static_cast<size_t>(requestedWeapon)];
    Vector2 muzzle = cannon.muzzle, barrel = cannon.direction;
    Vector3 drawnMuzzle, drawnDirection;
    // The drawn muzzle is preferred where there is one, so the shot leaves from where the barrel
    // is seen; the aim pose serves otherwise.
    if (rig && rig->ActiveAndEnabled() && rig->TryGetMuzzle(requestedWeapon, drawnMuzzle, drawnDirection)) {
        muzzle = drawnMuzzle;
        barrel = drawnDirection;
    }
    if (Block reason = CheckLine(muzzle, barrel); reason != Block::None) {
        Reject(reason);
        return;
    }

    ++shotSequence;
    // The number packs creature, life and shot into one: the low part for life 1, shot 3 is
    // 1048576 + 3. Life and shot don't overlap while shotSequence stays below 1048576.
    const CreatureShotRequest2D shot{creature,
                                     requestedTarget.identity,
                                     team,
                                     requestedWeapon,
                                     static_cast<int64_t>(creature->Id()) << 32 ^ static_cast<int64_t>(lifeSequence) << 20 ^ shotSequence,
                                     muzzle,
                                     barrel.Normalized(),
                                     requestedTarget.aimPoint,
                                     maximumRange * creature->SizeScale()};
    // Noted before firing because a listener may call Cancel or ResetCombat, which change these.
    // The shot has then left, but it isn't counted or presented and sets no new wait.
    const uint32_t lifeBefore = lifeSequence, commandBefore = commandVersion;
    if (!weapon->TryFire(shot)) {
        Reject(Block::WeaponRefused);
        // A short pause keeps a weapon that refuses from being asked every frame.
        nextShot = Time::Now() + 0.08f;
        return;
    }
    // The weapon's own listeners may have ended this fight.
    if (!Active || !ActiveAndEnabled() || !creature->MotorEnabled || lifeBefore != lifeSequence || commandBefore != commandVersion) return;
    LastBlock = Block::None;
    ++AcceptedShots;
    // The longer interval wins: 0.2 here and 0.5 in the tuning give 0.5.
    nextShot = Time::Now() + std::max(minimumShotInterval, creature->tuning->shotInterval);
    Present(shot);
}

void CreatureCombatDriver2D::Present(const CreatureShotRequest2D& shot) {
    creature->Aim->PresentAcceptedShot(shot.weaponIndex, shot.muzzle, shot.direction);
    if (feedback) feedback->NotifyWeaponFired(shot.weaponIndex, shot.muzzle, shot.direction, 1);
    if (recoilDeltaSpeed > 0) {
        // The push is against the shot and multiplied by mass, so heavy and light bodies are meant
        // to gain the same speed. With recoilDeltaSpeed 0.5, mass 2 and size 4 it is 0.5 * 2 * 2 =
        // 2.
        creature->Nudge(-shot.direction * (recoilDeltaSpeed * creature->tuning->mass * std::sqrt(creature->SizeScale())));
    }
    // Raised last, so listeners find the recoil and counters already applied.
    ShotAccepted.Raise(shot);
}
