#pragma once

#include <string>

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"
#include "game/enemies/mechs/Mechs.h"

enum class CreatureQztBehaviour2D { Patrol, Attack, Search, SearchPlatforms, Retreat, PatrolPlatforms };

// What makes a creature a gunner on the ground. The library's brain chases and fires by itself; this decides when a mech
// holds its ground, flinches, steps back, turns to whoever shoots it from behind, looks for him where he was last, moves to
// another shelf, and gets itself free when it is stuck. It runs just before the brain.
//   CreatureQztGroundAi2D.cpp           each step, in order
//   CreatureQztGroundAiReactions.cpp    hits, short steps, looking about
//   CreatureQztGroundAiMoves.cpp        from one shelf to another
//   CreatureQztGroundAiUnstick.cpp      getting free
class CreatureQztGroundAi2D : public Component, public Listed<CreatureQztGroundAi2D> {
public:
    static constexpr int Order = MechOrder::GroundAi;

    bool autonomous = true;
    float evadeDistance = 1.4f;                  // at size 1
    float moveSeconds = 1.35f;                   // at least, for a short step
    float evadeCooldown = 2.8f, betweenBurstsCooldown = 4.5f;
    float closeBlindSpot = 1.45f;                // nearer than that he is too close, at size 1
    float patrolLookAngle = 24, patrolLookPeriod = 5.5f;   // degrees, s
    float recoveryDelay = 2.5f, recoveryCooldown = 8;
    int maximumRecoveryAttempts = 2;
    float searchLookSeconds = 3.5f;
    float searchPlatformMinRange = 6, searchPlatformMaxRange = 24;             // world units, as all distances below
    float patrolTransferMinSeconds = 12, patrolTransferMaxSeconds = 20;
    float patrolTransferMinDistance = 6, patrolTransferMaxDistance = 13;
    float unstickDelay = 2.2f, unstickSideSeconds = 0.75f, unstickFlightSeconds = 0.8f;

    std::string Reaction = "szuka gracza";
    int PatrolPlatformMoves = 0, PatrolPlatformArrivals = 0, LandingRedirects = 0, RetreatMoves = 0, RetreatArrivals = 0, RetreatFailures = 0;
    int SearchPlatformMoves = 0, SearchPlatformArrivals = 0, SearchReacquisitions = 0, RecoveryMoves = 0, RecoveryFailures = 0;
    int UnstickAttempts = 0, UnstickJumps = 0, UnstickFlights = 0, ThreatTurns = 0, SearchTurns = 0, Evades = 0, SpacingMoves = 0, BurstSteps = 0;
    bool LookingAround = false;
    float PatrolLookDegrees = 0;

    void SetAutonomous(bool value);
    void ApplyForSpawn();
    void NotifyIncomingHit(Vector2 direction, Vector2 point);

    // --- For a look into its head
    bool Autonomous() const { return autonomous; }
    const Ref<CreatureAgent2D>& Brain() const { return brain; }
    CreatureQztBehaviour2D Behaviour() const;
    bool VisibleTarget() const;
    bool TargetOutsideBlindSpot() const;
    bool HasFiringPosition() const;
    bool HoldingAttack() const;                  // it keeps its ground to shoot
    bool PositionGoalReached() const;
    bool Repositioning() const { return moving; }
    bool HitReactionPending() const { return hitPending; }
    bool TurningBack() const { return facePending; }
    bool Unsticking() const { return unstickActive; }
    int UnstickQueryCount() const { return unstickQueries.Queries; }
    bool ChoosingPatrolPlatform() const { return patrolRequested; }
    bool MovingToPatrolPlatform() const { return moving && patrolMove; }
    bool ChoosingLandingPlatform() const { return landingSearchActive; }
    bool ChoosingRetreatPlatform() const { return retreatRequested; }
    bool Retreating() const { return moving && retreatMove; }
    bool ChoosingSearchPlatform() const { return searchRequested; }
    bool MovingToSearchPlatform() const { return moving && searchMove; }
    bool RecoveryPending() const { return recoveryRequested; }
    bool RecoveringPosition() const { return moving && recoveryMove; }
    int RecoveryAttempts() const { return recoveryAttempts; }
    Vector2 PatrolGoal() const { return positionGoal; }
    Vector2 SearchGoal() const { return positionGoal; }
    Vector2 SearchSnapshot() const { return searchSnapshot; }

    void OnCreate();
    void Update();
    void PhysicsStep();
    void LateUpdate();
    void OnDisable();

private:
    enum class Move : uint8_t { Position, Recovery, Search, Retreat, Patrol };

    bool Standing() const;
    bool Stowed() const;
    bool StandsFirm() const { return Standing() && SupportCount() >= 2; }
    int SupportCount() const;
    bool HopActive() const;
    bool SearchMemoryValid() const;                      // where it saw him
    bool Desperate() const;                      // fires blindly
    Vector2 Observed() const;
    Vector2 Position() const;
    float Size() const;
    void ApplyControl();
    void CancelWork();
    void ResetReaction();
    void DropReactions();

    // --- Each step
    void UpdateAttackPriority();
    void Think();
    bool React();
    bool Reposition();
    void ObserveBurst();
    void DescribeState();

    // --- Reactions
    void TickThreat();
    void TickTurnAfterMove();
    bool TickFlinch();
    bool TickSearchEnd();
    void UpdateSearch();
    void Centre();
    void BeginMove(float away, float distance, const char* reason);
    bool MakeRoom();
    void TickMove();

    // --- From shelf to shelf
    void BeginPositionMove(Vector2 goal, Vector2 observedPoint, Move kind);
    void TickPositionMove();
    void DescribeMove();
    void FinishMove();
    bool TickRetreat();
    bool TickPlatformSearch();
    bool TickPatrolTransfer();
    bool BusyForPatrol() const;
    void TickRecovery();
    bool Stuck() const;
    void TickLandingRelocation();
    void TickLandingSearch();
    void RestoreFlightBudget();
    void DelayRecovery();
    void SchedulePatrolTransfer();
    void CancelSearchSelection();
    void CancelPatrolSelection();

    // --- Getting free
    bool TickUnstick();
    void SampleProgress();
    bool SeemsStuck() const;
    void BeginUnstick();
    bool DriveUnstick();
    void EndUnstick();

    Ref<CreatureAgent2D> brain;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureQztPlayerSensor2D> sensor;
    Ref<CreatureQztWalkPath2D> routes;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureQztTransit2D> transit;
    Ref<CreatureQztAttackWarning2D> warning;
    Ref<CreatureQztTactics2D> tactics;
    Ref<CreatureQztCombatPosition2D> positions;
    CreatureWorldQueries2D unstickQueries;

    // Times are game times, unless they say "For", "Age" or "Gap": those count seconds.
    bool patrolRequested = false, patrolMove = false, retreatRequested = false, retreatMove = false;
    bool searchRequested = false, searchMove = false, searchUsed = false, recoveryRequested = false, recoveryMove = false;
    float nextPatrolTransferAt = 0, searchLookFor = 0;
    Vector2 searchSnapshot;
    bool landingSearchTried = false, landingSearchActive = false;
    float landingStalledFor = 0;
    float stuckFor = 0, nextRecoveryAt = 0;
    int recoveryAttempts = 0, recoveryShotCount = 0;

    float motionlessFor = 0, commandedProgress = 0, recoilUntil = 0, unstickNextAt = 0, unstickAge = 0, unstickDirection = 1;
    Vector2 motionSample;
    int motionImpactCount = 0, unstickPhase = 0;
    bool unstickActive = false, savedLedgeGuard = true, unstickJumped = false, unstickRose = false;

    bool moving = false, positionMove = false;   // a step of any kind; one to another shelf
    bool adjustedFlightBudget = false, adjustedLandingDescent = false;
    float savedContinuousFlight = 0, savedLandingDescent = 0;
    Vector2 positionGoal;
    float moveProgress = 0, moveUntil = 0;
    bool savedFlightPermission = true;

    bool threatPending = false, hitPending = false, facePending = false, burstSeen = false, burstStepPending = false;
    bool barrelPastHim = false;                  // he was so near that it could not turn its gun to him
    float threatFacing = 1, threatReadyAt = 0;
    float hitReadyAt = 0, hitExpiresAt = 0, nextEvadeAt = 0, nextRoomAt = 0, nextSpacingAt = 0, nextBurstStepAt = 0, burstStepAt = 0, awayFromHit = 1;
    float faceAfterMove = 1, faceUntil = 0;
    int burstStart = 0;

    float ordinaryAttackRange = 5;               // what the brain was given
    int attackShotCount = 0;
    float attackIdleFor = 0, attackContactGap = 0, lastAttackAt = -999;
    float nextSearchTurn = 0, lookPhase = 0, centerUntil = 0;
    bool wasSearching = false, centeringPatrol = false, paused = false;
};
