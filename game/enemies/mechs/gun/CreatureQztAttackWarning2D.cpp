/*
 * Warns of a mech's shot: it fixes the point to be shot at and shows it with a ring, a line and a
 * rising sound. The agent's windup starts BeginWarning, and LateUpdate retries the aim until
 * Commit locks a copy of the observation. From then on each frame renews sound, lines and colours
 * while the agent winds up or fires. Every end goes through CancelWarning, which also gives back
 * the muzzle check that Commit switched off. Lines fade toward a target weight, except where
 * HideImmediately cuts them off.
 */
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/show/CreatureQztMechFeedback2D.h"
#include "game/sound/AudioManager.h"

DESCRIBE(CreatureQztAttackWarning2D, ring, cross, sight, aimEffect, transitionSeconds, targetingSound, targetingVolume, chargeEffect, sightWidth,
         minimumLinePixels, reticleWidths, chargePitch, reticleStartRadius, reticleEndRadius, sightOpacity, headAimTolerance,
         approximateAimAfterSeconds, approximateAimTolerance)

namespace {

constexpr int RingPoints = 24;

// Touches the line only when its state changes, and bears a missing one.
void Show(const Ref<LineRenderer>& line, bool on) {
    if (line && line->Enabled() != on) line->SetEnabled(on);
}

}

void CreatureQztAttackWarning2D::OnCreate() {
    brain = object->Get<CreatureAgent2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    life = object->Get<CreatureAgentLife2D>();
    sensor = object->Get<CreatureQztPlayerSensor2D>();
    creature = object->Get<ProceduralCreature2D>();
    feedback = object->Get<CreatureQztMechFeedback2D>();
    if (brain) brain->onWindup.Add(this, &CreatureQztAttackWarning2D::BeginWarning);
    if (combat) combat->ShotAccepted.Add(this, &CreatureQztAttackWarning2D::ShotAccepted);
    if (creature) creature->PresentationReset.Add(this, &CreatureQztAttackWarning2D::ResetPresentation);
    // The lines may be switched on in the template, so they start hidden.
    HideImmediately();
}

// --- How far it is

bool CreatureQztAttackWarning2D::Committed() const {
    // A lock alone isn't enough: death, a pause or an agent that left windup and burst ends it,
    // even before CancelWarning has run.
    if (!warned || !ActiveAndEnabled() || !life || !life->Alive || !brain || !brain->Enabled() || CreatureQztPlayerSensor2D::Paused()) return false;
    return brain->State == CreatureAgentState2D::Windup || brain->State == CreatureAgentState2D::Burst;
}

float CreatureQztAttackWarning2D::ChargeDuration() const { return brain ? brain->windupSeconds : 0; }

float CreatureQztAttackWarning2D::ChargeProgress() const {
    // Counts from the lock, not from the start of aiming. With a windup of 0.8 s, 0.2 s after the
    // lock give 0.25. The floor of 0.01 prevents a division by zero.
    return brain ? Clamp01((Time::Now() - startedAt) / std::max(brain->windupSeconds, 0.01f)) : 0;
}

// Grants 0.03 s of slack: for a windup of 0.8 s, 0.77 s are enough.
bool CreatureQztAttackWarning2D::WasWarned() const { return warned && brain && Time::Now() - startedAt >= brain->windupSeconds - 0.03f; }

bool CreatureQztAttackWarning2D::Visible() const { return ring && ring->Enabled(); }

bool CreatureQztAttackWarning2D::Ready() const { return combat && combat->ReadyForGroundCombat(); }

// --- Aiming, until it is sure

void CreatureQztAttackWarning2D::BeginWarning() {
    // Must come before a new lock. Otherwise Commit would save the check that the last warning
    // switched off, and it would stay off for good.
    CancelWarning();
    waitingForAim = true;
    aimStartedAt = Time::Now();
    // If the head is on target already, the lock falls at once, without waiting for LateUpdate.
    TryCommit();
}

// Looks for a point to lock. At first only a head that is locked and within its tolerance will do;
// after a delay the line of the first gun is accepted if it passes close enough. locked is written
// in any case, so it counts only when true is returned.
bool CreatureQztAttackWarning2D::TryAim(const CreatureObservation2D& target, Vector2& locked) {
    const CreatureAim2D& aim = *creature->Aim;
    locked = target.aimPoint;
    ApproximateAim = false;
    if (aim.Locked && AngleBetween(aim.HeadForward, locked - aim.HeadPosition) <= headAimTolerance) return true;
    // A delay of zero or less turns the approximate way off.
    if (approximateAimAfterSeconds <= 0 || Time::Now() - aimStartedAt < approximateAimAfterSeconds || creature->tuning->cannonCount < 1) return false;
    const CannonPose2D& gun = aim.Cannons()[0];
    Vector2 way = target.aimPoint - gun.muzzle;
    // One sum tests both parts, since an infinite or undefined part makes the sum so too.
    if (!gun.withinLimit || !std::isfinite(gun.direction.x + gun.direction.y) || AngleBetween(gun.direction, way) > approximateAimTolerance) return false;
    // The point lies on the gun's own line, as far off as the target but within 95% of the range.
    // With range 10 and scale 1, a target at 12 is locked at 9.5, one at 6 at 6.
    locked = gun.muzzle + gun.direction * std::min(way.Length(), 0.95f * combat->maximumRange * creature->SizeScale());
    return ApproximateAim = true;
}

void CreatureQztAttackWarning2D::TryCommit() {
    // Giving up here leaves waitingForAim as it is; LateUpdate decides whether to try again or
    // cancel.
    if (!creature || !creature->Aim || !brain || !combat || !sensor || !sensor->IsObservationCurrent(brain->Observation())) return;
    Vector2 locked;
    if (TryAim(brain->Observation(), locked)) Commit(brain->Observation(), locked);
}

void CreatureQztAttackWarning2D::Commit(const CreatureObservation2D& target, Vector2 locked) {
    LockedObservation = target;
    LockedObservation.aimPoint = locked;
    // The locked point stands still, so the copy carries no speed.
    LockedObservation.velocity = {};
    LockedObservation.visible = true;
    savedMuzzleCheck = std::exchange(combat->requireClearMuzzleLine, false);   // whoever hides meanwhile is shot at all the same
    warned = true;
    waitingForAim = chargeCompleted = false;
    chargeAudioDelay = 0;
    startedAt = Time::Now();
    SetVisualTarget(true);

    // The lock holds even so; only the sound and the effect are left out.
    if (!life || !life->Alive || CreatureQztPlayerSensor2D::Paused()) return;
    Vector2 head = creature->Aim->HeadPosition;
    if (targetingSound && ring) {
        // Played from the ring, while the charge sound belongs to this component, so that each can
        // be stopped without the other.
        targetingSound->PlayInPoz(head, 1, targetingVolume, ring);
        targetingAudioRequested = true;
    }
    if (aimEffect && aimEffect->ActiveAndEnabled() && Ready()) {
        aimEffect->object->SetPosition(head);
        aimEffect->RozwalTo(head, creature->Aim->HeadForward);
        ++AimEffects;
    }
}

// --- Its end

void CreatureQztAttackWarning2D::CancelWarning() {
    StopCharge();
    StopTargetingSound();
    // Only a committed warning has saved a check; without this test an old value would overwrite
    // the driver's setting.
    if (warned && combat) combat->requireClearMuzzleLine = savedMuzzleCheck;
    warned = waitingForAim = ApproximateAim = false;
    LockedObservation = {};
    // Only starts the fade. Callers that need the lines gone at once call HideImmediately as well.
    SetVisualTarget(false);
}

// Ends the sounds but not the warning: lock and lines last through the burst, until Committed
// fails.
void CreatureQztAttackWarning2D::ShotAccepted(const CreatureShotRequest2D&) {
    StopCharge();
    StopTargetingSound();
}

void CreatureQztAttackWarning2D::StopCharge() {
    // Keeps UpdateChargeSound from starting the loop again while the burst still runs.
    chargeCompleted = true;
    chargeAudioDelay = 0;
    if (std::exchange(chargeAudioRequested, false) && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(this);
    ChargeLoopPlaying = false;
    if (feedback) feedback->StopWeaponCharge();
}

void CreatureQztAttackWarning2D::StopTargetingSound() {
    if (std::exchange(targetingAudioRequested, false) && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(ring);
}

void CreatureQztAttackWarning2D::ResetPresentation() {
    CancelWarning();
    HideImmediately();
    AimEffects = 0;
}

void CreatureQztAttackWarning2D::OnDisable() {
    CancelWarning();
    HideImmediately();
}

// --- After each frame

void CreatureQztAttackWarning2D::LateUpdate() {
    if (!brain || !life || !life->Alive || !brain->Enabled() || CreatureQztPlayerSensor2D::Paused()) {
        // Cancels only if there is something to end, so a dead or paused mech doesn't stop its
        // sounds anew each frame.
        if (warned || waitingForAim || chargeAudioRequested || targetingAudioRequested) CancelWarning();
        return HideImmediately();
    }
    if (waitingForAim) {
        bool aims = brain->State == CreatureAgentState2D::Windup || brain->State == CreatureAgentState2D::Burst;
        // Waiting ends as soon as the agent leaves windup and burst, or its observation is out of
        // date.
        if (aims && Ready() && sensor && sensor->IsObservationCurrent(brain->Observation())) TryCommit();
        else CancelWarning();
    }
    // Comes after the aiming, so a lock made just now gets its geometry in the same frame.
    if (Committed() && Ready()) {
        SetVisualTarget(true);
        UpdateChargeSound();
        UpdateGeometry();
    } else if (warned) {
        CancelWarning();
    }
    // Runs after a cancel too, fading the lines with the places and colours they had last.
    Fade();
}

void CreatureQztAttackWarning2D::UpdateChargeSound() {
    if (chargeCompleted || !chargeEffect || !chargeEffect->ActiveAndEnabled()) return;
    // Renews the loop about every 0.05 s and not each frame: with frames of 0.02 s, on every
    // third.
    chargeAudioDelay -= Time::Delta();
    if (chargeAudioDelay > 0) return;
    chargeEffect->object->SetPosition(creature->Aim->Cannons()[0].muzzle);
    float charge = SmoothStep(0, 1, ChargeProgress());
    ChargeLoopPlaying = chargeEffect->MaintainSoundLoop(this, 0.2f + 0.8f * charge, Lerp(chargePitch.x, chargePitch.y, charge));
    chargeAudioRequested = true;
    chargeAudioDelay = 0.05f;
}

void CreatureQztAttackWarning2D::UpdateGeometry() {
    float charge = ChargeProgress();
    Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    // The width in the world of so many pixels. Two pixels, a half height of 5 and a screen 1000
    // high give 2 * 2 * 5 / 1000 = 0.02.
    float thinnest = camera ? minimumLinePixels * 2 * camera->ShownHalfHeight() / static_cast<float>(std::max(1, Screen::height)) : 0;
    ringBaseWidth = std::max(thinnest, Lerp(reticleWidths.x, reticleWidths.y, charge));
    sightBaseWidth = std::max(thinnest, sightWidth);

    if (ring) {   // open to the right
        float radius = Lerp(reticleStartRadius, reticleEndRadius, charge);
        ring->points.resize(RingPoints);
        for (int i = 0; i < RingPoints; ++i) {
            // Runs from 30 degrees at point 0 to 330 at point 23, which leaves a gap of 60.
            float angle = 30 + static_cast<float>(i) * 300 / (RingPoints - 1);
            ring->points[static_cast<size_t>(i)] = LockedPoint() + Direction(angle) * radius;
        }
    }
    if (sight) sight->points = {creature->Aim->Cannons()[0].muzzle, LockedPoint()};

    Color color = Lerp(Amber, Red, charge);
    // Squared, so the ring stays faint at first: 0.25, then about 0.39 at half charge and 0.8 at
    // full.
    ringColor = color.WithAlpha(0.25f + 0.55f * charge * charge);
    sightStartColor = color.WithAlpha(0.35f * sightOpacity);
    sightEndColor = color.WithAlpha((0.55f + 0.45f * charge) * sightOpacity);
}

// --- Fading

void CreatureQztAttackWarning2D::SetVisualTarget(bool show) {
    float goal = show ? 1 : 0;
    // LateUpdate asks for the same goal each frame; without this the fade would begin again every
    // time.
    if (visualTarget == goal) return;
    // Starts from the present weight, so a fade that turns round halfway doesn't jump.
    visualFrom = visualWeight;
    visualTarget = goal;
    visualElapsed = 0;
}

void CreatureQztAttackWarning2D::HideImmediately() {
    // The target goes to zero as well, or Fade would bring the lines back.
    visualWeight = visualFrom = visualTarget = visualElapsed = 0;
    Show(ring, false);
    Show(cross, false);
    Show(sight, false);
    if (sight) sight->look.widthMultiplier = 0;
}

void CreatureQztAttackWarning2D::Fade() {
    if (visualWeight <= 0 && visualTarget <= 0) return;
    float whole = std::max(transitionSeconds, 0.01f);
    visualElapsed = std::min(visualElapsed + std::max(Time::Delta(), 0.0f), whole);
    // With a transition of 0.2 s, a fade in from 0 stands at 0.5 after 0.1 s.
    visualWeight = Lerp(visualFrom, visualTarget, SmoothStep(0, 1, visualElapsed / whole));
    Show(ring, visualWeight > 0);
    Show(sight, visualWeight > 0);
    Show(cross, false);
    auto faded = [&](Color color) { return color.WithAlpha(color.a * visualWeight); };
    if (ring) {
        ring->SetColors(faded(ringColor), faded(ringColor));
        ring->look.widthMultiplier = ringBaseWidth;
    }
    if (sight) {
        sight->SetColors(faded(sightStartColor), faded(sightEndColor));
        // The sight also thins out as it fades, while the ring keeps its width and only loses
        // opacity.
        sight->look.widthMultiplier = visualWeight * sightBaseWidth;
    }
}
