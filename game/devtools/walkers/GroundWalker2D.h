#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"

class GroundFoot2D;
class TargetJoint;

// How a stuck foot gets free, step by step.
enum class FootRescuePhase : uint8_t { None, BackOff, Lift, Transfer, IgnoreObstacle, WaitingForSpace };

struct RescueState {
    FootRescuePhase phase = FootRescuePhase::None;
    float stallTime = 0;               // how long it has pushed against something in vain
    float age = 0, phaseAge = 0;
    float nextSearch = 0;              // for a free point
    float blockPinUntil = 0;           // it may not plant before
    float avoidUntil = 0;              // nor until then near where it was stuck
    Vector2 start, retreat, lifted, exit;
    Vector2 away;                      // out of the blocker
    Ref<Collider> blocker;
    Ref<Collider> ignored;             // what it passes through just now
    Ref<Collider> rejectedSupport;     // what it touched when it got stuck
    Vector2 rejectedLocal;
    bool ownsIgnore = false;
    bool warned = false;
};

// Walks on two or four legs by physics alone: planted feet hold on to the ground, the body is pushed to its height above
// them and leans with the slope, and two groups of legs take turns to step. Feet look for their landing, climb what is
// in the way, and free themselves when they are stuck. Distances are world units, angles degrees, times seconds.
class GroundWalker2D : public Component {
public:
    struct LegState {
        Ref<TargetJoint> pin;             // holds a planted foot
        bool planted = false, stepping = false;
        Ref<Collider> support;            // what it stands on
        Vector2 localPlant;               // where, in the support's space
        float lostTime = 0;               // without touching the ground
        Vector2 stepStart, stepTarget;
        Ref<Collider> landingSupport;
        Vector2 localLanding;
        float stepAge = 0, stepDuration = 0;
        int landings = 0;
        bool highStep = false;            // up, across and down, over something
        float apexY = 0, bodyStartY = 0;
        float retryAfter = 0;
        Vector2 previousGuide;
        Vector2 recoveryTarget;           // of a free foot
        bool recoveryInitialized = false;
        RescueState rescue;
    };
    struct Leg : LegState {
        std::string name;
        Ref<GroundFoot2D> foot;
        Vector2 hipLocal;                 // turned with the body
        float restX = 0;                  // where the foot rests beside the body's centre
        int gaitGroup = 0;                // 0 or 1
    };

    float rigGeometryScale = 1;           // of all built-in distances
    float rigForceScale = 1;              // of the force that holds planted feet down
    std::vector<Leg> legs;                // 2 or 4, half of them in each group
    LayerMask groundMask = LayerMask::All();
    bool keyboardControl = true;

    float walkSpeed = 2.2f;
    float bodyHeight = 1.02f;             // of its centre above the ground
    float maxLegReach = 1.88f;
    float stepHeight = 0.32f;
    float stepThreshold = 0.22f;          // a foot this far off its place steps
    float maxStepUp = 1.05f;
    float minGroundNormalY = 0.55f;       // ground that is steeper carries no foot

    bool enableObstacleClimbing = true;
    float obstacleLookAhead = 1.45f;
    float footClearance = 0.24f;          // above what a high step crosses
    float bodyClimbLead = 0.75f;          // 0 to 1: how early the body rises
    float climbSpeedMultiplier = 0.3f;
    float climbStepSeconds = 0.64f;
    float climbMinRise = 0.18f;           // a higher landing is climbed
    int minimumClimbSupports = 2;
    float obstacleScanInterval = 0.06f;

    bool extendUnsupportedFeet = true;    // they reach down for ground
    float unsupportedExtension = 0.87f;   // of the leg's reach
    float unsupportedLoweringSpeed = 3.5f;

    float supportTiltInfluence = 0.7f;    // 0: the body follows the ground's slope, 1: the line between its feet
    float maxBodyTilt = 30;
    float bodyTiltSmoothTime = 0.15f;
    float minimumSupportSpan = 0.3f;

    float bodyMass = 2, gravityScale = 1.35f;
    float bodyPositionGainX = 65, bodyVelocityGainX = 16, bodyPositionGainY = 180, bodyVelocityGainY = 26;
    float footMass = 0.28f, footPositionGain = 1600, footVelocityGain = 80, maxFootForce = 120;
    float pinFrequency = 12, pinMaxForce = 700;
    float contactGrace = 0.08f;           // a planted foot may lack contact for so long
    float jumpVelocity = 5.6f, jumpLockSeconds = 0.22f;

    bool enableFootRecovery = true;
    float stuckDetectSeconds = 0.16f;
    float stuckTargetError = 0.18f;       // a foot this near to its target is not stuck
    float stuckProgressSpeed = 0.1f;
    float rescueBackOff = 0.16f, rescueLift = 0.42f;
    bool allowFootObstacleIgnore = true;  // it may pass through what holds it
    float ghostTimeout = 0.24f;
    bool allowSafeFootReset = true;       // it may appear at a free point
    float emergencyReachFactor = 1.04f;
    float rescueSkin = 0.018f;
    float replantDelay = 0.1f;
    bool logRecovery = false;

    // --- Steering
    void SetMoveInput(float value) { externalMoveInput = Clamp(value, -1, 1); }
    void SetKeyboardControl(bool on) { keyboardControl = on; }
    void Jump() { jumpQueued = true; }
    void ResetToSpawn();
    void SetWalkSpeed(float value) { walkSpeed = Clamp(value, U(0.4f), U(4)); }
    // Lifts a foot off the ground; false when it can't be had.
    bool ReleaseFoot(int index, float reacquireDelay);

    // --- How it goes
    const Ref<::Body>& Body() const { return body; }
    bool IsReady() const { return ready; }
    bool IsGrounded() const { return grounded; }
    float MoveIntent() const { return moveInput; }
    float WalkSpeed() const { return walkSpeed; }
    float MinGroundNormalY() const { return minGroundNormalY; }
    bool IsBodyBlocked() const { return bodyBlocked; }
    bool IsClimbing() const;
    float DesiredBodyTilt() const { return smoothedTilt; }
    bool HasBilateralSupport() const { return bilateral; }
    int RequiredSupports() const { return LegCount() == 2 ? 1 : 2; }
    int RequiredClimbSupports() const { return std::min(minimumClimbSupports, LegCount() - 1); }

    int LegCount() const { return static_cast<int>(legs.size()); }
    int PinnedCount() const;
    int SwingCount() const;
    int StepCount() const { return stepCount; }
    int ClimbStepCount() const { return climbSteps; }
    int FailedClimbStepCount() const { return failedClimbSteps; }
    int SupportLossCount() const { return supportLosses; }
    float MaximumPinError() const { return maximumPinError; }   // farthest a planted foot ever slipped
    int RecoveryCount() const { return rescueStarts; }
    int GhostRecoveryCount() const { return rescueIgnores; }
    int SafeFootResetCount() const { return rescueResets; }
    int RestoredPairCount() const { return rescueRestores; }
    int ActiveRecoveryCount() const;
    int IgnoredPairCount() const;

    Vector2 PhysicsPoint(Vector2 local) const;   // of the body, in the world
    Vector2 GetHipWorld(int index) const { return HipOf(At(index)); }
    float GetLegReach(int index) const { return ReachOf(At(index)); }
    const Ref<GroundFoot2D>& GetFoot(int index) const { return At(index).foot; }
    int GetLegStepCount(int index) const { return At(index).landings; }
    bool IsFootPlanted(int index) const { return At(index).planted; }
    FootRescuePhase GetRecoveryPhase(int index) const { return At(index).rescue.phase; }

    bool ClimbedLately(Vector2& where) const;   // in the last two seconds

    bool IsGround(const Ref<Collider>& collider) const;

    void OnCreate();
    void Update();
    void PhysicsStep();
    void OnDisable();

private:
    float U(float value) const { return rigGeometryScale * value; }
    const Leg& At(int index) const { return legs.at(static_cast<size_t>(index)); }
    Vector2 HipOf(const Leg& leg) const { return PhysicsPoint(leg.hipLocal); }
    float ReachOf(const Leg& leg) const;
    bool Moving() const { return std::fabs(moveInput) > 0.01f; }
    int CountLegs(bool (*which)(const Leg&)) const;
    void KeepInBounds();
    std::string WhatIsWrong() const;
    void SetUpBody();
    void SetUpFoot(Leg& leg);
    void LeaveGround();

    // GroundWalkerGait.cpp: where feet land, how they hold on and how they get there
    bool GroundRay(float x, RayHit& hit);
    float SupportGroundY();
    Vector2 LandingOn(const Leg& leg, const RayHit& hit) const;
    bool TryLanding(const Leg& leg, float x, RayHit& hit, Vector2& landing);
    bool Pin(Leg& leg);
    void Unpin(Leg& leg);
    Vector2 PlantPoint(const Leg& leg) const;
    void UpdateBinding(Leg& leg, float dt);
    void DriveFoot(Leg& leg, Vector2 target, Vector2 targetVelocity, float dt);
    void UpdateGait();
    float GroupError(int group) const;
    bool TryStartStep(Leg& leg);
    void BeginStep(Leg& leg, const RayHit& hit, Vector2 target, bool high);
    void UpdateStep(Leg& leg, float dt);
    Vector2 GuideStep(Leg& leg, float progress, Vector2 target, float dt, Vector2& velocity) const;
    void AbortStep(Leg& leg);
    void RecoverFoot(Leg& leg, int supportBeforeFeet, float dt);

    // GroundWalkerBody.cpp: what carries and turns the body
    void DriveBody(float dt);
    bool DriveGrounded(float wantedSpeed, float dt);
    float BodyLevel(float meanGround);
    void TurnBody(float dt);
    float SupportHeightCap(const Leg* excluded, float futureX, int keep);
    float CalculateSupportTilt(Vector2 normals);
    void SmoothTilt(float target, float dt);

    // GroundWalkerClimb.cpp: over what is in the way
    Vector2 QueryBodySize() const;
    bool BodySegmentClear(Vector2 start, Vector2 end);
    float BodyObstacleDistance(float direction, float distance);
    bool FootSegmentClear(const Leg& leg, Vector2 start, Vector2 end, bool leavingSupport = false);
    bool FootPathClear(const Leg& leg);
    bool TryStartClimb();
    bool ValidateClimbPath(const Leg& leg, const RayHit& hit, Vector2 target);
    bool OrdinaryArcClear(const Leg& leg, Vector2 landing);
    bool TryClearanceStep(Leg& leg, const RayHit& hit, Vector2 landing);

    // GroundWalkerRescue.cpp: out of where a foot is stuck
    bool MonitorFootStall(Leg& leg, Vector2 target, float dt);
    void StartFootRescue(Leg& leg, Ref<Collider> blocker, Vector2 normal);
    void UpdateFootRescue(Leg& leg, float dt);
    void EscalateRecovery(Leg& leg);
    void EnterRecoveryPhase(RescueState& rescue, FootRescuePhase phase);
    bool TryPassThrough(Leg& leg);
    bool TryFindSafePoint(const Leg& leg, Vector2& point);
    bool PointIsFree(const Leg& leg, Vector2 point);
    Vector2 FootCenterAt(const Leg& leg, Vector2 point) const;
    Vector2 ClampRescueTarget(const Leg& leg, Vector2 target) const;
    bool TrySafeReset(Leg& leg);
    bool RestoreOwnedPair(Leg& leg, bool requireSeparation);
    void FinishRecovery(Leg& leg);
    void ReleaseRecoveryOnShutdown(Leg& leg);
    bool CanReplant(const Leg& leg) const;

    Ref<::Body> body;
    Ref<Collider> bodyCollider;
    ContactFilter groundFilter;
    std::array<RayHit, 32> rayHits;
    std::array<float, 4> supportCaps{};
    std::array<Vector2, 4> pathPoints;
    std::array<Ref<Collider>, 32> rescueOverlaps;

    Vector2 spawnPosition;
    float targetX = 0;                   // where the body is pulled to
    float moveInput = 0, externalMoveInput = 0;
    float airLock = 0, groupCooldown = 0, scanTimer = 0;
    int preferredGroup = 0;
    bool jumpQueued = false, ready = false, grounded = false, bilateral = false, bodyBlocked = false, warnedRayBuffer = false;
    float timeNow = 0;
    float smoothedTilt = 0, tiltVelocity = 0;
    int stepCount = 0, supportLosses = 0, climbSteps = 0, failedClimbSteps = 0;
    int rescueStarts = 0, rescueIgnores = 0, rescueResets = 0, rescueRestores = 0;
    float maximumPinError = 0;
    Vector2 lastClimbPoint;
    float lastClimbTime = -100;
};
