#pragma once

#include "engine/object/Event.h"
#include "game/creatures2d/mind/CreatureTargetProvider2D.h"

// Why a creature doesn't fire.
enum class CreatureShotBlock2D {
    None, Inactive, NotReady, Airborne, JetpackActive, TakingOff, NoSupport, Unstable, Staggered, Settling, TargetInvalid, TargetHidden,
    NoWeapon, CoolingDown, InvalidWeapon, OutOfRange, AimLimit, AimNotAligned, Obstructed, WeaponRefused, Cancelled, StaleRequest,
    ControlChanged
};

struct CreatureShotRequest2D {
    Ref<ProceduralCreature2D> shooter;
    Ref<Object> target;
    int team = 0;
    int weaponIndex = 0;
    int64_t attackId = 0;            // another one for every shot
    Vector2 muzzle, direction;
    Vector2 targetPoint;
    float maximumDistance = 0;
};

// A creature's weapon. Derive from it to make the game's projectiles.
class CreatureWeaponPort2D : public Component {
public:
    virtual bool TryFire(const CreatureShotRequest2D& request) = 0;   // false: the weapon refuses
    virtual void ResetWeapon() {}    // at the start of every life
    virtual void CancelWeapon() {}   // what was asked for last counts no more
};

// How a creature stands, as far as firing goes.
struct CreatureGroundCombatSnapshot2D {
    bool ready = false, alive = false, flying = false, landing = false;
    bool jetpackPresent = false, jetpackStowed = false, engineRunning = false, takeoffRequested = false;
    int supports = 0, minimumSupports = 0;
    float relativeSpeed = 0, maximumRelativeSpeed = 0;
    float tilt = 0, maximumTilt = 0;             // degrees
    float stagger = 0, maximumStagger = 0;
};

namespace CreatureGroundCombatRules2D {
CreatureShotBlock2D Evaluate(const CreatureGroundCombatSnapshot2D& snapshot);
float AccumulateStable(float previous, float dt, bool stable);
inline bool Finite(float value) { return std::isfinite(value); }
}

// The only way for a creature to fire. Whoever wants a shot asks; late in the frame, when the barrels point where they do,
// the gate checks everything once more and hands the shot to the weapon.
class CreatureCombatDriver2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Gate;

    Ref<CreatureWeaponPort2D> weapon;            // none: the one on its object
    float maximumRange = 10;                     // at size 1
    float aimTolerance = 7;                      // degrees
    float minimumShotInterval = 0.28f;           // s
    float recoilDeltaSpeed = 0.1f;
    bool groundedCombatOnly = true;              // fires only from a firm stand
    int minimumSupportFeet = 2;
    float stableBeforeFireSeconds = 0.22f;
    float maximumRelativeSpeed = 1;              // towards the ground, at size 1
    float maximumBodyTilt = 28;                  // degrees
    float maximumFireStagger = 0.3f;
    bool requireGroundedForShot = true, allowShotsInFlight = false;   // without groundedCombatOnly
    bool requireClearMuzzleLine = true;
    LayerMask occluders = LayerMask::All().Without(FlameLayer);
    int team = 0;

    Event<const CreatureShotRequest2D&> ShotAccepted;
    int AcceptedShots = 0, RefusedShots = 0, RejectedRequests = 0;
    bool Active = true;
    CreatureShotBlock2D LastBlock = CreatureShotBlock2D::None;

    bool Pending() const { return pending; }
    float ReadyAt() const { return nextShot; }              // game time
    float StableSeconds() const { return stableSeconds; }
    CreatureShotBlock2D PostureBlock() const;
    bool ReadyForGroundCombat() const { return PostureBlock() == CreatureShotBlock2D::None; }

    void Bind();
    // The validator, if any, says whether the target still counts when the shot leaves. False: refused.
    bool RequestShot(const CreatureObservation2D& target, int weaponIndex, Ref<CreatureTargetProvider2D> validator);
    void Cancel();
    void NotifyTargetUnavailable(Ref<Object> identity);
    void ResetPosture() { stableSeconds = 0; }
    void SetCombatActive(bool value);
    void ResetCombat();                                     // for a new life
    void Reject(CreatureShotBlock2D reason);

    void OnCreate() { Bind(); }
    void LateUpdate();
    void OnDisable();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureVisualRig2D> rig;
    Ref<CreatureFeedbackBridge2D> feedback;
    Ref<CreatureJetpack2D> jetpack;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureAgentLife2D> life;
    CreatureWorldQueries2D queries;

    CreatureObservation2D requestedTarget;
    Ref<CreatureTargetProvider2D> requestedValidator;
    bool pending = false, weaponNeedsCancel = false;
    int requestedWeapon = 0;
    float pendingAt = 0, nextShot = 0, stableSeconds = 0;
    uint32_t lifeSequence = 0, shotSequence = 0, commandVersion = 0, pendingVersion = 0, pendingControlEpoch = 0;

    uint32_t ControlEpoch() const;
    CreatureShotBlock2D EvaluatePosture() const;
    Vector2 SupportTangent(bool haveSupport, const SurfaceAnchor2D& support) const;
    static bool TargetCurrent(const CreatureObservation2D& target, const Ref<CreatureTargetProvider2D>& validator);
    CreatureShotBlock2D CheckRequest() const;
    CreatureShotBlock2D CheckLine(Vector2 muzzle, Vector2 barrel);
    void Dispatch();
    void Present(const CreatureShotRequest2D& shot);
};
