#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class EfektRozw;

// What being hurt does to a mech. Shots in its back count double; many at once bring it to its knees; hit by somebody whom
// it can't see, it fires a volley to where the shots came from, and if they go on, it wants to get away. Also the small
// noises of its body: steps, landings, head, engine.
class CreatureQztTactics2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    // --- Its weak point
    Ref<Object> weakPoint;                  // on its back; none: it has none
    Vector2 weakPointHalfSize{0.36f, 0.48f};
    float rearDamageMultiplier = 2;
    Ref<Object> weakPointDamage;            // shown from the first hit on

    // --- Kneeling
    int faultDamageThreshold = 36;          // so much damage
    float faultDamageWindow = 1.2f;         // within so many s
    float faultSeconds = 1.25f, faultCooldown = 8;
    float kneelHeight = 0.68f;              // of the height it stands at
    Ref<EfektRozw> faultEffect, recoveryEffect;

    // --- Volleys at somebody unseen
    float pressureSeconds = 0.65f;          // he must have fired for so long
    int pressureHits = 5;                   // and hit so often
    float desperateCooldown = 2;
    int desperateShots = 4;
    float desperateSpread = 12;             // degrees
    Ref<EfektRozw> desperateEffect;

    // --- Getting away, after a volley
    bool retreatAfterDesperation = true;
    int retreatHits = 3;
    float retreatBurstWindow = 0.8f, retreatWatchSeconds = 6, retreatCooldown = 8;

    Ref<EfektRozw> footEffect, headEffect, engineEffect, landingEffect, departureEffect;

    int WeakPointHits = 0, Faults = 0, DesperateAttempts = 0, RetreatTriggers = 0;
    int FootEffects = 0, LandingEffects = 0, HeadEffects = 0, EngineEffects = 0, DepartureEffects = 0;
    bool FaultActive = false;
    Vector2 LastDesperatePoint;

    bool FaultPending() const { return faultPending; }
    bool DesperateSequence() const { return desperateSequence; }
    bool RetreatArmed() const;
    bool RetreatPending() const { return retreatPending; }
    const Ref<Object>& WeakPoint() const { return weakPoint; }

    int AdjustDamage(int damage, Vector2 point, Vector2 direction);
    void NotifyDamage(int damage, Vector2 direction);

    bool TryBeginFault();
    void TickFault(float dt);
    void RestoreHeight();
    bool TryDesperateAim(CreatureCombatDriver2D& combat);
    void CompleteDesperateShot(CreatureCombatDriver2D& combat, bool emitted);
    void EndDesperate();
    bool TryConsumeRetreat(Vector2& clue);
    void ClearRetreat();

    void NotifyFlightPreparation() { departurePending = true; }
    void CancelFlightPreparation() { departurePending = false; }
    void CancelBehaviour();
    void ResetForSpawn();

    void OnCreate();
    void LateUpdate();
    void OnDisable();

private:
    bool AimsAtPlayer(const CreatureCombatDriver2D& combat) const;
    void NextDesperatePoint(const CreatureCombatDriver2D& combat);
    void NotePressure(Vector2 direction);
    void WatchForRetreat();
    void OnSignal(const CreatureSignal2D& signal);
    void ShowWork(Vector2 at);
    void ShowHead();

    Ref<ProceduralCreature2D> core;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureAgent2D> brain;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureQztPlayerSensor2D> sensor;
    Ref<CreatureQztAttackWarning2D> warning;

    // Game times, unless they count down.
    float retreatWatchUntil = 0, retreatBurstStart = 0, retreatLastHit = -999, nextRetreat = 0;
    int retreatHitCount = 0;
    bool retreatPending = false;
    Vector2 retreatClue;
    float lastHit = -999, pressureStart = 0, damageStart = 0, nextFault = 0, nextDesperate = 0;
    float faultLeft = 0, restHeight = 0, faultPulse = 0;   // s, world units, s
    float nextFoot = 0, nextHead = 0, nextLanding = 0;
    int pressureCount = 0, windowDamage = 0;
    Vector2 sourceDirection;                // to where the hits come from
    uint32_t version = 0;                   // of the life that kneels
    bool faultPending = false, faultFxPending = false, recoveryPending = false, desperateFxPending = false, departurePending = false;
    bool engineRunning = false, haveHead = false;
    Vector2 previousHead;
    bool desperateSequence = false;
    int desperateRemaining = 0, ordinaryBurstShots = 0;
    float ordinaryRecovery = 0, jitterSign = 1;
};
