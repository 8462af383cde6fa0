/*
 * Declares the tuning, the per-step input and output, and the memory behind weighted flight.
 * CreatureFlightMotionState2D::Step takes the settings and one sample of the creature and returns
 * a frame with an acceleration, a target angle and an angular acceleration. The component below
 * keeps one state and one frame between steps, and TargetPitch, AppliedAcceleration and
 * AngularAcceleration read that stored frame without computing a new one. The jetpack code drives
 * the component from outside: it picks the feel, resets it and tells it when a landing is under
 * way.
 */
#pragma once

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"

enum class CreatureFlightFeel2D { Balanced, Heavy, Agile };

// How flight feels. Angles in degrees, times in seconds, all for a creature of size 1.
struct CreatureFlightMotionSettings2D {
    float strength = 1;                       // of leans and bobs
    float cruiseLean = 7, accelerationLean = 13, verticalLean = 2;
    float maximumPitch = 25, targetSmoothSeconds = 0.09f;
    float verticalCruiseLean = 3.2f, verticalThrustRock = 4, verticalSwayAngle = 0.9f, verticalResponseSeconds = 0.14f;
    float poseFrequency = 1.7f, poseDampingRatio = 0.8f, maximumAngularAcceleration = 720;
    bool useInertialAcceleration = true;
    float driveResponse = 3.6f, brakingResponse = 4.3f;
    float maximumHorizontalAcceleration = 18, maximumVerticalAcceleration = 22, maximumJerk = 140;
    float hoverAngle = 1.1f, hoverHeight = 0.025f, hoverFrequency = 0.55f;
    float takeoffRock = 7, takeoffRockSeconds = 0.7f;
    float blendInSeconds = 0.2f, reverseFacingDelay = 0.18f;

    void Sanitize();
    static CreatureFlightMotionSettings2D Preset(CreatureFlightFeel2D feel);
    static float Safe(float value, float fallback, float minimum, float maximum);
    // Makes a separate shared object, so edits through the result leave this one as it was. A new
    // component starts from such a copy of the defaults.
    Shared<CreatureFlightMotionSettings2D> Copy() const { return Shared<CreatureFlightMotionSettings2D>::New(*this); }
};

struct CreatureFlightSample2D {
    Vector2 velocity, desiredVelocity;
    float size = 1, facing = 1;
    float flightSpeed = 0, climbSpeed = 0;
    // The angle is in degrees but its rate is in radians, so convert one of them before combining
    // the two.
    float angleDegrees = 0, angularVelocityRadians = 0;
    float groundDistance = 99, standHeight = 0;
    float driveFactor = 1;
    bool landing = false;
};

struct CreatureFlightFrame2D {
    // A default-built frame is marked invalid and has zero for its angles and hover velocity.
    bool valid = false;
    Vector2 acceleration;
    float targetAngleDegrees = 0, angularAccelerationRadians = 0, hoverVelocity = 0;
};

// The memory of one flight.
class CreatureFlightMotionState2D {
public:
    bool Active = false;
    float Age = 0;

    // Assigns a freshly built state, so private fields go back to their initialisers too. A new
    // field needs an initialiser of its own to be reset here.
    void Reset() { *this = {}; }
    void Begin(float angleDegrees, int seed, float facing, bool playTakeoff);
    CreatureFlightFrame2D Step(CreatureFlightMotionSettings2D& settings, const CreatureFlightSample2D& sample, float dt);

    // False for NaN as well as for both infinities.
    static bool Finite(float value) { return std::isfinite(value); }
    static bool Finite(Vector2 value) { return Finite(value.x) && Finite(value.y); }
    // The share of a gap to close in this step. The exponential makes it independent of how time
    // is cut up: response 3.6 over 0.1 s closes 0.30 of the gap, and two steps of 0.05 s together
    // close the same. With dt 0 it gives 0, and with a positive response it does not pass 1.
    static float Blend(float response, float dt) { return 1 - std::exp(-response * dt); }
    static float AngularVelocity(Vector2 separation, Vector2 relativeVelocity);
    // The force on the front chunk that turns the pair; the rear one gets the opposite.
    static Vector2 ForceCouple(Vector2 separation, float rearMass, float frontMass, float angularAcceleration);

private:
    float phase = 0, takeoffFacing = 1, targetAngle = 0;
    float filteredBankAcceleration = 0, hoverWeight = 0, previousHoverOffset = 0, approachWeight = 0;
    float verticalWeight = 0, verticalAcceleration = 0, verticalFacing = 1;
    Vector2 motorAcceleration;
    bool launchRock = false;

    float Lean(const CreatureFlightMotionSettings2D& s, const CreatureFlightSample2D& x) const;
    void Accelerate(const CreatureFlightMotionSettings2D& s, Vector2 missing, float velocityX, float root, float dt);
};

// Gives flight weight: speed builds up and dies away, the body leans into it, rocks at take-off and bobs when it hovers.
class CreatureFlightMotion2D : public Component {
public:
    Shared<CreatureFlightMotionSettings2D> settings = CreatureFlightMotionSettings2D().Copy();
    bool varyHoverByInstance = true;
    bool LandingApproach = false;      // calmer leans
    bool LastSampleRejected = false;

    float TargetPitch() const { return frame.targetAngleDegrees; }
    float ActualPitch() const;
    Vector2 AppliedAcceleration() const { return frame.acceleration; }
    // The frame holds radians; callers get degrees, so 2 in the frame reads as about 114.6.
    float AngularAcceleration() const { return frame.angularAccelerationRadians * RadToDeg; }
    bool Solving() const;

    void ResetState();
    void SetFeel(CreatureFlightFeel2D feel);
    // The jetpack's Simulate sets this again in each step it completes, so a value set by other
    // code lasts until then.
    void SetLandingApproach(bool value) { LandingApproach = value; }
    void FlightChanged(bool flying);
    // False: the body flies by its own plain rule in this step.
    bool TrySolve(ProceduralCreature2D& creature, Vector2 desired, float dt, float driveFactor, Vector2& acceleration);
    bool TryApplyBodyPose(float stabilityFactor);
    float ResolveFacing(float horizontalInput, float horizontalVelocity, float current, float topSpeed, float size, float dt);

    void OnEnable();
    void OnDisable() { ResetState(); }

private:
    Ref<ProceduralCreature2D> owner;
    CreatureFlightMotionState2D state;
    CreatureFlightFrame2D frame;
    bool pendingTakeoff = false;
    float pendingFacing = 0, turnTime = 0;

    void EnsureSettings();
};
