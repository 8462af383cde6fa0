#pragma once

#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "game/creatures2d/motion/CreatureSteering2D.h"
#include "game/enemies/mechs/Mechs.h"

class AudioEvent_;
class EfektRozw;
class LineRenderer;
struct CreatureShotRequest2D;

// Announces a mech's shots. When it aims at somebody, it locks the point where he stands, and from then on the shot can't
// go anywhere else: a ring closes around the point, a line leads to it from the muzzle, a hum climbs.
class CreatureQztAttackWarning2D : public Component {
public:
    static constexpr int Order = MechOrder::Warning;

    Ref<LineRenderer> ring, cross, sight;      // the cross is always off
    Ref<EfektRozw> aimEffect;                  // at the head, once it aims
    Ref<AudioEvent_> targetingSound;
    float targetingVolume = 0.5f;
    Ref<EfektRozw> chargeEffect;               // its sound is the hum
    Vector2 chargePitch{0.65f, 1.4f};          // at its start and end, as all pairs here
    float transitionSeconds = 0.5f;            // to fade ring and line in and out
    float sightWidth = 0.08f, sightOpacity = 0.55f;
    float minimumLinePixels = 2.2f;
    Vector2 reticleWidths{0.08f, 0.12f};
    float reticleStartRadius = 0.65f, reticleEndRadius = 0.35f;
    float headAimTolerance = 2;                // degrees
    float approximateAimAfterSeconds = 0;      // then this is enough; 0: never
    float approximateAimTolerance = 22;

    static constexpr Color Amber{1, 0.65f, 0.08f, 0.85f}, Red{1, 0.12f, 0.04f, 0.95f};

    CreatureObservation2D LockedObservation;
    bool ApproximateAim = false, ChargeLoopPlaying = false;
    int AimEffects = 0;

    bool Committed() const;                    // a shot was announced, and comes
    bool Charging() const { return Committed() && !chargeCompleted; }
    float ChargeProgress() const;              // 0 to 1
    float ChargeDuration() const;              // s
    Vector2 LockedPoint() const { return LockedObservation.aimPoint; }
    bool Visible() const;
    bool WasWarned() const;                    // for long enough

    void BeginWarning();
    void CancelWarning();
    void ShotAccepted(const CreatureShotRequest2D& shot);
    void ResetPresentation();
    void HideImmediately();
    void SetVisualTarget(bool show);

    void OnCreate();
    void LateUpdate();
    void OnDisable();

private:
    void TryCommit();
    bool TryAim(const CreatureObservation2D& target, Vector2& locked);
    bool Ready() const;
    void Commit(const CreatureObservation2D& target, Vector2 locked);
    void StopCharge();
    void StopTargetingSound();
    void UpdateChargeSound();
    void UpdateGeometry();
    void Fade();

    Ref<CreatureAgent2D> brain;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureQztPlayerSensor2D> sensor;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureQztMechFeedback2D> feedback;

    float startedAt = 0, aimStartedAt = 0;     // game time
    bool warned = false, waitingForAim = false, savedMuzzleCheck = false, chargeCompleted = false;
    bool chargeAudioRequested = false, targetingAudioRequested = false;
    float chargeAudioDelay = 0;

    float visualWeight = 0, visualFrom = 0, visualTarget = 0, visualElapsed = 0;
    float ringBaseWidth = 0, sightBaseWidth = 0;
    Color ringColor = Color::Clear, sightStartColor = Color::Clear, sightEndColor = Color::Clear;
};
