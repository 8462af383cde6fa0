/*
 * Turns the damage a mech takes into a kneel, a blind volley or a retreat, and plays the effects
 * that go with them. NotifyDamage counts the hits and raises pending flags; the kneel and the
 * retreat wait there until TryBeginFault and TryConsumeRetreat take them up, and TryDesperateAim
 * reads the hit counts directly. A kneel and a volley exclude each other: starting the first ends
 * the second. Shots fired in a volley open the watch in which further hits call for a retreat.
 * CancelBehaviour undoes what these change in the brain and the body, so death, despawning,
 * disabling and spawning all go through it.
 */
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"

#include <limits>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"

DESCRIBE(CreatureQztTactics2D, weakPoint, weakPointHalfSize, rearDamageMultiplier, weakPointDamage, faultDamageThreshold, faultDamageWindow,
         faultSeconds, faultCooldown, kneelHeight, faultEffect, recoveryEffect, pressureSeconds, pressureHits, desperateCooldown, desperateShots,
         desperateSpread, desperateEffect, retreatAfterDesperation, retreatHits, retreatBurstWindow, retreatWatchSeconds, retreatCooldown,
         footEffect, headEffect, engineEffect, landingEffect, departureEffect)

namespace {

constexpr float SameFire = 0.45f;   // s; hits closer together belong together
constexpr Vector2 Up{0, 1};

// The result tells whether the effect was really started, and the counters rely on that.
bool Play(const Ref<EfektRozw>& effect, Vector2 at, Vector2 way) {
    if (!effect || !effect->ActiveAndEnabled()) return false;
    effect->object->SetPosition(at);
    effect->RozwalTo(at, way);
    return true;
}

}

void CreatureQztTactics2D::OnCreate() {
    core = object->Get<ProceduralCreature2D>();
    life = object->Get<CreatureAgentLife2D>();
    brain = object->Get<CreatureAgent2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    sensor = object->Get<CreatureQztPlayerSensor2D>();
    warning = object->Get<CreatureQztAttackWarning2D>();
    life->onSpawned.Add(this, &CreatureQztTactics2D::ResetForSpawn);
    life->onDied.Add(this, &CreatureQztTactics2D::CancelBehaviour);
    life->onDespawned.Add(this, &CreatureQztTactics2D::CancelBehaviour);
    if (Ref<CreatureFeedbackBridge2D> feedback = object->Get<CreatureFeedbackBridge2D>()) feedback->FeedbackDispatched.Add(this, &CreatureQztTactics2D::OnSignal);
}

// --- Hits

int CreatureQztTactics2D::AdjustDamage(int damage, Vector2 point, Vector2 direction) {
    // Damage passes through unchanged unless the hit meets each of the conditions for the weak
    // point.
    if (!ActiveAndEnabled() || !weakPoint || !core->Ready) return damage;
    const float s = core->SizeScale();
    const Vector2 ahead = core->Axis() * core->Facing;
    // The direction is the shot's travel, so a hit from behind goes the way the mech faces. The
    // limit of 0.25 lets in shots up to about 75 degrees off that line.
    if (Dot(direction.Normalized(), ahead) < 0.25f) return damage;   // from ahead
    const float beforeIt = Dot(point - weakPoint->Position().XY(), ahead), behindBody = -Dot(point - core->Position(), ahead);
    // The hit may lie only slightly ahead of the weak point and not far behind the body. Both
    // limits grow with the mech's size.
    if (beforeIt > 0.12f * s || behindBody > core->tuning->bodyLength / 2 + core->tuning->bodyRadius + 0.2f * s) return damage;
    // The height is checked in the weak point's own frame, so the zone turns with the part.
    if (std::abs(weakPoint->PointToLocal(point).y) > weakPointHalfSize.y) return damage;

    ++WeakPointHits;
    // The damage mark stays on until the next spawn or until this is disabled.
    if (weakPointDamage) weakPointDamage->SetActive(true);
    // The product is rounded, not cut: 5 * 1.5 = 7.5 gives 8. It is done in double so that a huge
    // value can be capped before the cast, which would be undefined beyond the range of int.
    double more = std::nearbyint(static_cast<double>(damage) * static_cast<double>(rearDamageMultiplier));
    return static_cast<int>(std::min(more, static_cast<double>(std::numeric_limits<int>::max())));
}

void CreatureQztTactics2D::NotifyDamage(int damage, Vector2 direction) {
    if (!ActiveAndEnabled() || !life->Alive || CreatureQztPlayerSensor2D::Paused()) return;
    const float now = Time::Now();
    // The window is counted from its first hit and doesn't slide. With a window of 2 s, hits at 0
    // and 1.5 s add up, while one at 2.5 s starts a new sum.
    if (now - damageStart > faultDamageWindow) {
        windowDamage = 0;
        damageStart = now;
    }
    windowDamage += damage;
    if (windowDamage >= faultDamageThreshold && now >= nextFault && !FaultActive) {
        windowDamage = 0;
        // The kneel is only asked for here. The cooldown already runs from this moment, however
        // long the mech takes to get its feet down.
        faultPending = true;
        nextFault = now + faultCooldown;
    }
    // Damage without a direction counts towards a kneel, but can't say where the shooter is.
    if (direction.LengthSquared() < 0.0001f) return;
    // This must come first, because the retreat clue is built from the sourceDirection it updates.
    NotePressure(direction);
    WatchForRetreat();
}

void CreatureQztTactics2D::NotePressure(Vector2 direction) {
    const float now = Time::Now();
    // Turned round, the shot's travel points back to the shooter.
    const Vector2 back = -direction.Normalized();
    if (now - lastHit > SameFire) {
        pressureCount = 0;
        pressureStart = now;
        sourceDirection = back;
    } else {
        // Within a series each hit pulls the direction only 30% its way, so one stray shot doesn't
        // swing the aim.
        sourceDirection = Lerp(sourceDirection, back, 0.3f).Normalized();
    }
    lastHit = now;
    ++pressureCount;
}

// --- Kneeling

bool CreatureQztTactics2D::TryBeginFault() {
    // The request stays pending when this refuses, so a mech hit in the air kneels after it lands.
    if (!faultPending || !life->Alive || core->Flying || core->SupportCount < 2) return false;
    if (!motor->jetpack || motor->jetpack->State != CreatureJetpackState2D::Stowed) return false;
    // The volley ends first, so the brain has its ordinary burst settings back before it is
    // switched off.
    EndDesperate();
    faultPending = false;
    FaultActive = faultFxPending = true;
    faultLeft = faultSeconds;
    faultPulse = 0;
    restHeight = core->tuning->standHeight;
    // The life's version is noted so that a kneel can't carry over into the mech's next life.
    version = life->LifeVersion;
    ++Faults;
    brain->SetEnabled(false);
    motor->ClaimControl(CreatureControlOwner2D::Autonomous);
    return true;
}

void CreatureQztTactics2D::TickFault(float dt) {
    if (!life->Alive || life->LifeVersion != version) return CancelBehaviour();
    faultLeft -= dt;
    // It goes down in the first 0.25 s and comes up in the last 0.3 s. With 0.15 s left the value
    // is 0.5, halfway up.
    const float kneel = std::min(Clamp01((faultSeconds - faultLeft) * 4), Clamp01(faultLeft / 0.3f));
    // At full kneel the height is restHeight * kneelHeight. With kneelHeight 0.6, half a kneel
    // gives 0.8 of the normal height.
    core->tuning->standHeight = restHeight * (1 + (kneelHeight - 1) * kneel);
    motor->TrySubmit(CreatureMoveIntent2D::Idle(), CreatureControlOwner2D::Autonomous);
    if (faultLeft > 0) return;
    // The height has to be restored while FaultActive is still set, since RestoreHeight does
    // nothing without it. CancelBehaviour keeps the same order.
    RestoreHeight();
    FaultActive = false;
    recoveryPending = true;
    brain->SetEnabled(true);
    brain->ResumeCombat();
}

void CreatureQztTactics2D::RestoreHeight() {
    if (FaultActive && restHeight > 0) core->tuning->standHeight = restHeight;
}

// --- Volleys

bool CreatureQztTactics2D::AimsAtPlayer(const CreatureCombatDriver2D& combat) const {
    const CreatureObservation2D& target = brain->Observation();
    if (!sensor->IsObservationCurrent(target) || !core->Aim || !core->Aim->Locked) return false;
    // The warning's own tolerance goes before the driver's, if there is a warning.
    const float tolerance = warning ? warning->headAimTolerance : combat.aimTolerance;
    return AngleBetween(core->Aim->HeadForward, target.aimPoint - core->Aim->HeadPosition) <= tolerance;
}

bool CreatureQztTactics2D::TryDesperateAim(CreatureCombatDriver2D& combat) {
    const float now = Time::Now();
    if (!sensor || desperateSequence || FaultActive || faultPending || sensor->BlindActive()) return false;
    // The fire must be dense, long and fresh: enough hits, spread over pressureSeconds, the last
    // no more than 0.6 s ago.
    if (now < nextDesperate || pressureCount < pressureHits || now - pressureStart < pressureSeconds || now - lastHit > 0.6f) return false;
    // A known source has a length near 1, so a short vector means there is none. A mech whose head
    // is already on the player has no need to fire blind.
    if (sourceDirection.LengthSquared() < 0.5f || AimsAtPlayer(combat)) return false;
    desperateSequence = true;
    desperateRemaining = desperateShots;
    // The brain's ordinary values are kept for EndDesperate, which has to run before another
    // volley may save them again.
    ordinaryBurstShots = std::exchange(brain->burstShots, 3);
    ordinaryRecovery = std::exchange(brain->recoverSeconds, 0.1f);
    jitterSign = Random::Value() < 0.5f ? -1 : 1;
    ++DesperateAttempts;
    nextDesperate = now + desperateCooldown;
    NextDesperatePoint(combat);
    return true;
}

// To one side of where the hits came from, then to the other.
void CreatureQztTactics2D::NextDesperatePoint(const CreatureCombatDriver2D& combat) {
    // The shot goes wide on purpose. With desperateSpread 20 it is 7 to 20 off the line, and the
    // side changes with each shot.
    const Vector2 way = Rotate(sourceDirection, jitterSign * Random::Range(0.35f * desperateSpread, desperateSpread));
    jitterSign = -jitterSign;
    LastDesperatePoint = core->Position() + way * (combat.maximumRange * core->SizeScale() * 0.78f);
    desperateFxPending = true;
    brain->ResumeCombat();
    sensor->BeginBlindAim(LastDesperatePoint, 6);
}

void CreatureQztTactics2D::CompleteDesperateShot(CreatureCombatDriver2D& combat, bool emitted) {
    // The volley may already have been ended from elsewhere. Then only the blind aim is left to
    // close.
    if (!desperateSequence) {
        if (sensor) sensor->EndBlindAim();
        return;
    }
    --desperateRemaining;
    // A shot that wasn't emitted ends the whole volley, even with shots remaining.
    if (emitted) {
        // The first emitted shot opens the watch for a retreat. Later shots find it armed and
        // don't lengthen it.
        if (retreatAfterDesperation && Time::Now() >= nextRetreat && !RetreatArmed() && !retreatPending) {
            retreatHitCount = 0;
            retreatBurstStart = 0;
            retreatLastHit = -999;
            retreatWatchUntil = Time::Now() + retreatWatchSeconds;
        }
        // The sensor is asked last, only when another blind shot would otherwise follow. If it
        // gets the player back, the volley ends early.
        if (desperateRemaining > 0 && !faultPending && !retreatPending && !sensor->TryResumeVisiblePlayer()) return NextDesperatePoint(combat);
    }
    EndDesperate();
}

void CreatureQztTactics2D::EndDesperate() {
    // The settings are written back only if a volley was on, or stale values would replace the
    // brain's own. The cooldown starts again here, so it counts from the volley's end.
    if (std::exchange(desperateSequence, false)) {
        brain->burstShots = ordinaryBurstShots;
        brain->recoverSeconds = ordinaryRecovery;
        nextDesperate = Time::Now() + desperateCooldown;
    }
    desperateRemaining = 0;
    if (sensor) sensor->EndBlindAim();
}

// --- Getting away

bool CreatureQztTactics2D::RetreatArmed() const { return retreatAfterDesperation && Time::Now() < retreatWatchUntil; }

void CreatureQztTactics2D::WatchForRetreat() {
    const float now = Time::Now();
    if (!RetreatArmed() || retreatPending || now < nextRetreat) return;
    // The count starts over after a gap in the fire and also when the series has lasted too long,
    // so slow, steady hits don't add up without end.
    if (now - retreatLastHit > SameFire || now - retreatBurstStart > retreatBurstWindow) {
        retreatHitCount = 0;
        retreatBurstStart = now;
    }
    retreatLastHit = now;
    // The hit just taken is included: with retreatHits 3, the third one sets off the retreat.
    if (++retreatHitCount < retreatHits) return;
    retreatPending = true;
    ++RetreatTriggers;
    // The clue is a point five sizes away towards the shooters, not a known position.
    retreatClue = core->Position() + sourceDirection * (5 * core->SizeScale());
}

bool CreatureQztTactics2D::TryConsumeRetreat(Vector2& clue) {
    // The clue is copied before ClearRetreat wipes it. It is written even when the answer is
    // false, so the caller must go by the result.
    clue = retreatClue;
    if (!retreatPending) return false;
    ClearRetreat();
    nextRetreat = Time::Now() + retreatCooldown;
    return true;
}

void CreatureQztTactics2D::ClearRetreat() {
    retreatPending = false;
    retreatWatchUntil = retreatBurstStart = 0;
    // A time so far back makes the next hit start a new series.
    retreatLastHit = -999;
    retreatHitCount = 0;
    retreatClue = {};
}

// --- Its end

void CreatureQztTactics2D::CancelBehaviour() {
    RestoreHeight();
    // The flag is remembered because the brain is switched on again only if a kneel had switched
    // it off.
    const bool wasKneeling = std::exchange(FaultActive, false);
    pressureCount = windowDamage = 0;
    faultPulse = faultLeft = 0;
    faultPending = faultFxPending = recoveryPending = desperateFxPending = departurePending = false;
    lastHit = -999;
    ClearRetreat();
    EndDesperate();
    if (wasKneeling && life->Alive) brain->SetEnabled(true);
}

void CreatureQztTactics2D::ResetForSpawn() {
    CancelBehaviour();
    // The times are zeroed after the cancel, since ending a volley sets nextDesperate.
    nextRetreat = nextFault = nextDesperate = nextFoot = nextHead = nextLanding = pressureStart = 0;
    damageStart = Time::Now();
    WeakPointHits = Faults = DesperateAttempts = RetreatTriggers = 0;
    FootEffects = LandingEffects = HeadEffects = EngineEffects = DepartureEffects = 0;
    // Forgetting the head's direction keeps the first look of a new life from counting as a turn.
    engineRunning = haveHead = false;
    LastDesperatePoint = {};
    if (weakPointDamage) weakPointDamage->SetActive(false);
}

void CreatureQztTactics2D::OnDisable() {
    CancelBehaviour();
    if (weakPointDamage) weakPointDamage->SetActive(false);
}

// --- What is seen and heard of it

void CreatureQztTactics2D::LateUpdate() {
    // A volley can lose its blind aim without a shot being completed. This check closes it, unless
    // a warned shot is already committed, and it stands before the pause and death checks so that
    // they don't hold it up.
    if (desperateSequence && !sensor->BlindActive() && !(warning && warning->Committed())) EndDesperate();
    if (!life->Alive || !core->Ready || CreatureQztPlayerSensor2D::Paused()) return;
    ShowWork(weakPoint ? weakPoint->Position().XY() : core->VisualPosition());
    ShowHead();
}

void CreatureQztTactics2D::ShowWork(Vector2 at) {
    faultPulse -= Time::Delta();
    // The effect plays at once when the kneel starts and then every 0.42 s while it lasts.
    if (std::exchange(faultFxPending, false) || (FaultActive && faultPulse <= 0)) {
        Play(faultEffect, at, Up);
        faultPulse = 0.42f;
    }
    // The flag is taken down whether or not the effect could play, so a missed effect isn't played
    // late.
    if (std::exchange(departurePending, false) && Play(departureEffect, core->VisualPosition() - Vector2(0, core->tuning->bodyRadius), Up)) ++DepartureEffects;
    if (std::exchange(recoveryPending, false)) Play(recoveryEffect, at, Up);
    if (std::exchange(desperateFxPending, false)) Play(desperateEffect, core->VisualPosition(), sourceDirection);
    const bool running = motor->jetpack && motor->jetpack->EngineRunning;
    if (running && !engineRunning && Play(engineEffect, at, Up)) ++EngineEffects;
    // This is stored even if nothing played, so each engine start gets one try.
    engineRunning = running;
}

void CreatureQztTactics2D::ShowHead() {
    if (!core->Aim) return;
    const Vector2 forward = core->Aim->HeadForward;
    if (!std::exchange(haveHead, true)) previousHead = forward;
    // The old direction is kept until the effect is due, so slow turns add up: four of 4 degrees
    // reach the limit of 16.
    if (Time::Now() < nextHead || AngleBetween(previousHead, forward) < 16) return;
    previousHead = forward;
    nextHead = Time::Now() + 0.8f;
    if (Play(headEffect, core->Aim->HeadPosition, forward)) ++HeadEffects;
}

void CreatureQztTactics2D::OnSignal(const CreatureSignal2D& signal) {
    if (!life->Alive || CreatureQztPlayerSensor2D::Paused()) return;
    const float now = Time::Now();
    if (signal.kind == CreatureSignalKind2D::FootPlanted && now >= nextFoot) {
        // The wait is set even if the effect fails to play, which limits the tries as well.
        nextFoot = now + 0.18f;
        if (Play(footEffect, signal.position, signal.normal)) ++FootEffects;
    } else if (signal.kind == CreatureSignalKind2D::Landed && now >= nextLanding) {
        nextLanding = now + 0.3f;
        // A landing also holds back the step effect, so feet planted in the same moment don't add
        // theirs on top.
        nextFoot = now + 0.18f;
        if (Play(landingEffect ? landingEffect : footEffect, signal.position, signal.normal)) ++LandingEffects;
    }
}
