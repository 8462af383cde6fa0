#pragma once

#include "engine/object/AuthoredEvent.h"
#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"
#include "game/creatures2d/motion/CreatureLandingPlanner2D.h"

enum class CreatureRecoveryState2D { Observing, BackingOff, WaitingForReplan, TestingBypass, Bypassing, Unreachable };
enum class CreatureRecoveryReason2D {
    None, NoProgress, PathUnavailable, LandingUnavailable, UnsafeRetreat, NoSafeBypass, AttemptLimit, BypassTimeout, SupportLost
};

// Notices when a creature gets nowhere, and helps: a step back and another way, then a hop over the obstacle. After a few
// attempts the goal counts as unreachable.
class CreatureRouteRecovery2D : public Component {
public:
    float noProgressSeconds = 1.3f;
    float minimumProgressPerSecond = 0.09f;      // at size 1
    int maximumAttempts = 2;
    float retreatSeconds = 0.38f, replanWaitSeconds = 0.7f, attemptCooldown = 0.8f;
    bool allowLocalFlightBypass = true;
    float bypassDistance = 3.2f, bypassHeight = 2.4f;   // at size 1
    float bypassTimeout = 12;
    AuthoredEvent<> onRecoveryStarted, onReplanRequested, onUnreachable;

    CreatureRecoveryState2D State = CreatureRecoveryState2D::Observing;
    CreatureRecoveryReason2D Reason = CreatureRecoveryReason2D::None;
    int RecoveryCount = 0, ReplanCount = 0;
    int Attempts = 0;                            // for this goal
    float StalledSeconds() const { return stalled; }

    void Bind(Ref<ProceduralCreature2D> owner, Ref<CreatureAgentMotor2D> ownerMotor, Ref<CreatureNavigationProvider2D> provider);
    // What to do instead of what the way's provider says; mostly the same.
    CreatureSteering2D Filter(const CreatureSteering2D& answer, const CreatureNavigationRequest2D& request, float dt);
    void ResetRecovery();
    void PauseObservation();                     // it stands for good reason

    void OnDisable() { ResetRecovery(); }

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureNavigationProvider2D> navigation;
    CreatureWorldQueries2D queries;
    Vector2 goal, episodeGoal, previousPosition, blockedAt, liftPoint;
    float accumulatedProgress = 0, stalled = 0, stateAge = 0, cooldown = 0, lastTick = -999, direction = 1, probeDelay = 0;
    SurfaceAnchor2D carriedSample;               // where it was, on the ground that carries it
    CreatureLandingSite2D bypassSite;
    bool haveGoal = false, haveSample = false;
    int probeIndex = 0, bypassStage = 0;

    void Change(CreatureRecoveryState2D value);
    CreatureSteering2D Observe(const CreatureSteering2D& answer, const CreatureNavigationRequest2D& request, float dt);
    bool SampleProgress(Vector2 toward, float dt);
    CreatureSteering2D BeginRecovery(CreatureRecoveryReason2D reason, const CreatureNavigationRequest2D& request);
    CreatureSteering2D WaitForReplan(const CreatureSteering2D& answer);
    CreatureSteering2D TestBypass(float dt);
    CreatureSteering2D Bypass();
    bool TryPlanBypass();
    void Replan(Vector2 stuckAt);
    CreatureSteering2D Fail(CreatureRecoveryReason2D reason);
    CreatureSteering2D Hold() const;
    CreatureSteering2D BackOff() const;
    CreatureJetpack2D* Jetpack() const;
};
