#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/creatures2d/motion/CreatureFlightMotion2D.h"
#include "game/creatures2d/motion/CreatureLandingPlanner2D.h"
#include "game/creatures2d/motion/CreatureMoveIntent2D.h"

enum class CreatureJetpackState2D { Stowed, Deploying, Takeoff, Flying, Landing, Settling, Retracting };

// A creature's flight pack. It unfolds, makes sure that there is room above, takes off, flies, finds a safe place to land
// and folds away. In each step it turns what is asked of the creature into what its body does. Mechs land without thrust:
// they drop onto their feet.
class CreatureJetpack2D : public Component {
public:
    bool flightEnabled = true;
    bool installFlightMotionIfMissing = true;
    CreatureFlightFeel2D defaultFlightFeel = CreatureFlightFeel2D::Balanced;
    float deploySeconds = 0.35f, takeoffSeconds = 0.55f, retractSeconds = 0.4f;
    float groundedConfirmSeconds = 0.16f;        // of stable footing before it counts as landed
    float landingDescentInput = 0.3f;            // of the climb speed
    float takeoffClearance = 0.8f;               // room above the body, at size 1
    float maximumFlightSeconds = 0;              // 0: no limit
    bool autoLandNearGround = true;
    bool installLandingPlannerIfMissing = true;
    Ref<CreatureLandingPlanner2D> landingPlanner;
    float autoLandingProbeInterval = 0.12f, autoLandingGraceSeconds = 0.65f;
    int minimumLandingFeet = 2;
    float supportAcquireTimeout = 1.1f;          // s to find stable footing, at size 1
    bool allowManualLandingCancel = true;        // by input, when the game steers
    float manualCancelThreshold = 0.22f, manualCancelGraceSeconds = 0.65f;
    AuthoredEvent<> onDeploy, onIgnition, onShutdown, onLanded, onStowed, onTakeoffBlocked, onLandingAborted, onLandingUnavailable;

    Event<CreatureJetpackState2D> StateChanged;
    CreatureJetpackState2D State = CreatureJetpackState2D::Stowed;
    float Deployment = 0;                        // of the pods, 0 to 1
    float Thrust = 0;                            // of the exhaust, 0 to 1
    bool EngineRunning = false;
    bool Exhausted = false;                      // flown too long; standing clears it
    int CompletedLandings = 0, AbortedApproaches = 0, ManualLandingCancels = 0;
    bool LandingUnavailable = false;             // no safe place was found
    CreatureLandingIssue2D LastLandingIssue = CreatureLandingIssue2D::None;

    bool ControlsFlight() const { return State != CreatureJetpackState2D::Stowed && State != CreatureJetpackState2D::Retracting; }
    bool AwaitingNewFlightCommand() const { return rearmRequired; }   // the old one was held through a landing
    bool AutoLandingInProgress() const { return autoApproach; }
    bool SafePlanner() const { return landingPlanner && landingPlanner->ActiveAndEnabled(); }
    bool PassiveLanding() const;
    bool CanRequestFlight() const { return ActiveAndEnabled() && flightEnabled && !Exhausted; }

    void Bind(Ref<ProceduralCreature2D> owner);
    // `directControl`: the game steers, not the creature's own brain.
    CreatureMoveIntent2D Simulate(const CreatureMoveIntent2D& requested, float dt, LayerMask obstacles, bool directControl);
    void ResetForSpawn(bool shutdownEvent);
    void RearmTakeoff() { rearmRequired = false; }
    bool HasRoomToTakeOff(LayerMask obstacles);   // above it, where it stands
    bool ResumeFlightControl(Vector2 input);     // out of a landing
    bool BeginEmergencyDescent();                // engine off; it falls onto its feet
    bool HasStableLandingSupport() const;

    void OnDisable() { ResetForSpawn(true); }

private:
    // What one step works with.
    struct Request {
        CreatureMoveIntent2D move;
        float dt;
        LayerMask obstacles;
        bool direct;
        bool fresh = false, wantsFlight = false, wantsLanding = false;
    };

    Ref<ProceduralCreature2D> creature;
    Ref<CreatureFlightMotion2D> flightMotion;
    CreatureWorldQueries2D queries;
    float stateTime = 0, groundedTime = 0, airTime = 0, blockedCooldown = 0;
    float autoProbeCountdown = 0, autoLandingInhibit = 0, landingRetryDelay = 0;
    Vector2 landingEntryInput;
    bool bound = false, rearmRequired = false, previousFly = false, previousUp = false;
    bool autoApproach = false, landingWarningSent = false;

    void EnsureBound();
    void ChangeState(CreatureJetpackState2D next);
    void SetEngine(bool on);
    void BlockTakeoff();
    void ReadWishes(Request& request);
    CreatureMoveIntent2D StepState(Request& request);
    CreatureMoveIntent2D StepStowed(const Request& request);
    CreatureMoveIntent2D StepDeploying(const Request& request);
    CreatureMoveIntent2D StepTakeoff(const Request& request);
    CreatureMoveIntent2D StepFlying(const Request& request);
    CreatureMoveIntent2D StepRetracting(const Request& request);

    // --- Landing (CreatureJetpackLanding.cpp)
    void CancelByInput(Request& request);
    void BeginLanding(const CreatureMoveIntent2D& request, bool automatic, LayerMask mask);
    bool ProbeAutoLanding(const Request& request);
    CreatureMoveIntent2D StepLanding(const Request& request);
    CreatureMoveIntent2D StepPassiveLanding(const Request& request);
    CreatureMoveIntent2D StepSettling(const Request& request);
    bool WantsAway(const Request& request) const { return request.wantsFlight && (!autoApproach || request.fresh); }
    bool TickPlanner(const Request& request);
    void Touchdown(const Request& request);
    void CancelLanding();
    void CutLandingThrust();
    void SignalAbort(CreatureLandingIssue2D why);
    void RecoverLift(CreatureLandingIssue2D why);
    void WarnUnavailable();
};
