#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "game/creatures2d/body/SurfaceAnchor2D.h"
#include "game/creatures2d/mind/CreatureFlightBudget2D.h"
#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"
#include "game/creatures2d/mind/CreatureTargetProvider2D.h"

enum class CreatureAgentState2D {
    Patrol, Pursue, Investigate, Windup, Burst, Recover, Travel, Manual, Dead, LandingForCombat, Stabilizing, Staggered, WaitingForRoute
};

// Why it flies, or doesn't.
enum class CreatureFlightDecision2D {
    WalkingFirst, GroundRouteBlocked, FlightPermitted, InTransit, LandingToFight, LandingToRest, GroundCooldown, NoSafeLanding, Suspended,
    ExternalControl
};

// A creature's brain. Once a physics step it senses, decides, and hands one command to the motor. It walks first, flies
// only when the way on foot is blocked, lands before it fights, and fires in bursts from a firm stand. When the game takes
// the motor, it only watches.
class CreatureAgent2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Brain;

    // Each of these that is none is the one on its object.
    Ref<CreatureTargetProvider2D> targetProvider;
    Ref<CreatureNavigationProvider2D> navigation;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureCombatDriver2D> combat;
    bool installRecoveryIfMissing = true;
    Ref<CreatureRouteRecovery2D> recovery;

    bool autonomous = true;
    bool allowAutomaticFlight = true;
    int team = 0;
    float maximumLandingSeconds = 8;             // then it drops onto its feet
    Shared<CreatureEconomicalFlightSettings2D> flightPolicy = Shared<CreatureEconomicalFlightSettings2D>::New();
    float senseInterval = 0.16f;                 // s
    float lastSeenMemory = 1.5f;                 // s for which it looks after a lost target
    float desiredRange = 5, rangeHysteresis = 1; // at size 1
    float windupSeconds = 0.45f, recoverSeconds = 1, burstTimeout = 3;
    int burstShots = 3;
    float patrolHalfWidth = 3;                   // world units around its home
    AuthoredEvent<> onWindup, onTargetAcquired, onTargetLost;

    int EmergencyDescents = 0;
    CreatureAgentState2D State = CreatureAgentState2D::Patrol;
    CreatureNavStatus2D NavigationStatus = CreatureNavStatus2D::Moving;
    CreatureFlightDecision2D FlightDecision = CreatureFlightDecision2D::WalkingFirst;
    bool LandingRedirected = false;
    std::string WaitReason;                      // why it holds still

    bool EmergencyDescentActive() const { return emergencyDescent; }
    const CreatureObservation2D& Observation() const { return observation; }
    float FlightSeconds() const { return flightBudget.AirSeconds; }
    float GroundCooldownRemaining() const;
    int FlightStarts() const { return flightBudget.Starts; }
    bool LandingCommitted() const { return landingCommitted; }
    Vector2 LandingGoal() const { return landingHint; }
    float LandingSeconds() const { return landingAge; }
    bool OwnsControl() const;
    bool SearchTravel() const { return travelling && searchTravel; }
    bool SingleSupportTransit() const { return travelling && singleSupportTransit; }
    bool AirOrJetBusy() const;
    bool GroundedStowed() const;
    bool LaunchSupported() const;

    void Rebind();
    void SetAutonomous(bool value);
    void NotifyTargetUnavailable(Ref<Object> identity);   // none: whichever it has
    void ResetBrain(Vector2 spawn);
    void SetAlive(bool value);
    void Submit(const CreatureMoveIntent2D& intent);
    void StopOwned() { Submit(CreatureMoveIntent2D::Idle()); }

    // --- Travel (CreatureAgentTravel.cpp): points of the body's middle
    void TravelTo(Vector2 point);
    void TravelTo(Ref<Object> anchor, Vector2 localBodyPoint);   // carried by a moving object
    void TravelToRecovery(Vector2 point);                        // may take off from a single foot
    void TravelToSearch(Vector2 point);                          // keeps looking on the way
    void RetryNavigation();
    bool CanRedirectLanding() const;
    bool TryRedirectLanding(Vector2 hint);                       // once a landing

    void ResumeCombat();                                         // after the game moved it

    void OnCreate() { Rebind(); }
    void OnEnable();
    void PhysicsStep();
    void OnDisable();

private:
    Ref<ProceduralCreature2D> creature;
    CreatureObservation2D observation;
    CreatureFlightBudget2D flightBudget;
    CreatureWorldQueries2D queries;
    float senseCountdown = 0, seenAt = -999, stateTime = 0, landingAge = 0, retryAt = 0, airPathWait = 0, combatLandingProbeDelay = 0;
    Vector2 home, lastKnown, travelDestination, landingHint, travelLocalPoint;
    Ref<Object> travelAnchor;
    bool homeSet = false, travelling = false, patrolRight = true, alive = true, observedAutonomous = true;
    bool landingCommitted = false, triedFallback = false, budgetInitialized = false, emergencyDescent = false;
    bool anchoredTravel = false, singleSupportTransit = false, searchTravel = false;
    int burstStart = 0;
    SurfaceAnchor2D lastGround;                  // where it last stood

    void Change(CreatureAgentState2D state);
    void EndTravel();
    void ForgetLanding();
    void DropPlans();
    void OnBodyReset();
    void RememberSupport();
    float SenseEvery() const;
    void Sense(float dt);
    void See(const CreatureObservation2D& fresh);
    void TickNoTarget(float dt);
    bool HoldThroughStagger();

    void Navigate(Vector2 destination, float dt, bool permitFlight);
    void StopOnRoute(CreatureNavStatus2D status, float dt, bool gaveUp);
    void TickTravel(float dt);
    void BeginLanding(CreatureFlightDecision2D reason, const Vector2* hint = nullptr);
    void LandNow(CreatureFlightDecision2D reason, float dt, const Vector2* hint = nullptr);
    void TickLanding(float dt);
    void TryFallbackLanding();
    bool TryTravelLandingHint(Vector2& hint);
    bool TryCombatLandingHint(Vector2& hint);

    void TickCombat(float dt);
    void ContinueCycle();
    void HoldStance();
    void CancelTargetWork();
};
