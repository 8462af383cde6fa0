/*
 * Turns the velocity a flying creature wants into a smoothed acceleration, and a tilt that goes
 * with it. TrySolve samples the creature, begins a new state if none is active, and keeps the
 * frame that Step returns. TryApplyBodyPose then turns that frame's angular acceleration into
 * forces on the front and rear bodies, so it needs a successful TrySolve first. The state filters
 * its values over time; SetFeel and FlightChanged reset it, and the next solve starts from the
 * tilt of that moment. ResolveFacing works apart from this, with a timer of its own.
 */
#include "game/creatures2d/motion/CreatureFlightMotion2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

DESCRIBE_ENUM(CreatureFlightFeel2D, Balanced, Heavy, Agile)
DESCRIBE(CreatureFlightMotionSettings2D, strength, cruiseLean, accelerationLean, verticalLean, maximumPitch,
         targetSmoothSeconds, verticalCruiseLean, verticalThrustRock, verticalSwayAngle, verticalResponseSeconds,
         poseFrequency, poseDampingRatio, maximumAngularAcceleration, useInertialAcceleration, driveResponse,
         brakingResponse, maximumHorizontalAcceleration, maximumVerticalAcceleration, maximumJerk, hoverAngle, hoverHeight,
         hoverFrequency, takeoffRock, takeoffRockSeconds, blendInSeconds, reverseFacingDelay)
DESCRIBE(CreatureFlightMotion2D, settings, varyHoverByInstance, SetFeel)

namespace {

using Settings = CreatureFlightMotionSettings2D;

// Every setting with its three feels and its bounds.
struct Row {
    // A pointer to the member lets one loop clamp or fill the settings. useInertialAcceleration
    // has no row, so Sanitize and Preset leave it alone.
    float Settings::* field;
    float balanced, heavy, agile, minimum, maximum;
};
// Step and its helpers divide by several of these, such as blendInSeconds and
// maximumHorizontalAcceleration, so their minimum must stay above 0.
constexpr Row Rows[] = {
    {&Settings::strength, 1, 1, 1, 0, 2},
    {&Settings::cruiseLean, 7, 4.5f, 9, 0, 20},
    {&Settings::accelerationLean, 13, 8, 16, 0, 25},
    {&Settings::verticalLean, 2, 1, 3, 0, 8},
    {&Settings::maximumPitch, 25, 17, 29, 5, 35},
    {&Settings::targetSmoothSeconds, 0.09f, 0.12f, 0.065f, 0.02f, 0.8f},
    {&Settings::verticalCruiseLean, 3.2f, 1.8f, 4.2f, 0, 10},
    {&Settings::verticalThrustRock, 4, 2.3f, 5.2f, 0, 8},
    {&Settings::verticalSwayAngle, 0.9f, 0.45f, 1.3f, 0, 4},
    {&Settings::verticalResponseSeconds, 0.14f, 0.22f, 0.1f, 0.03f, 0.6f},
    {&Settings::poseFrequency, 1.7f, 1.15f, 2.1f, 0.4f, 3},
    {&Settings::poseDampingRatio, 0.8f, 0.95f, 0.72f, 0.45f, 1.4f},
    {&Settings::maximumAngularAcceleration, 720, 380, 1000, 90, 1800},
    {&Settings::driveResponse, 3.6f, 2.8f, 4.5f, 1, 10},
    {&Settings::brakingResponse, 4.3f, 3.7f, 5.2f, 1, 10},
    {&Settings::maximumHorizontalAcceleration, 18, 13, 23, 3, 35},
    {&Settings::maximumVerticalAcceleration, 22, 18, 25, 3, 35},
    {&Settings::maximumJerk, 140, 90, 210, 20, 400},
    {&Settings::hoverAngle, 1.1f, 0.6f, 1.5f, 0, 4},
    {&Settings::hoverHeight, 0.025f, 0.015f, 0.032f, 0, 0.08f},
    {&Settings::hoverFrequency, 0.55f, 0.4f, 0.7f, 0.15f, 1.5f},
    {&Settings::takeoffRock, 7, 4.5f, 9, 0, 15},
    {&Settings::takeoffRockSeconds, 0.7f, 0.95f, 0.55f, 0.2f, 1.5f},
    {&Settings::blendInSeconds, 0.2f, 0.27f, 0.14f, 0.05f, 0.7f},
    {&Settings::reverseFacingDelay, 0.18f, 0.23f, 0.12f, 0, 0.4f},
};

// The shortest way round: 270 becomes -90.
float Unwound(float degrees) { return DeltaAngle(0, degrees); }
float Signed(float value) { return Clamp(value, -1, 1); }

}

// Infinity counts as broken, not as large: a cruiseLean of 50 becomes 20, but an infinite one
// falls back to 7.
float CreatureFlightMotionSettings2D::Safe(float value, float fallback, float minimum, float maximum) {
    return std::isfinite(value) ? Clamp(value, minimum, maximum) : fallback;
}

void CreatureFlightMotionSettings2D::Sanitize() {
    for (const Row& row : Rows) this->*row.field = Safe(this->*row.field, row.balanced, row.minimum, row.maximum);
}

CreatureFlightMotionSettings2D CreatureFlightMotionSettings2D::Preset(CreatureFlightFeel2D feel) {
    Settings settings;
    for (const Row& row : Rows) {
        // A value that is neither Heavy nor Agile gets the balanced column.
        settings.*row.field = feel == CreatureFlightFeel2D::Heavy   ? row.heavy
                              : feel == CreatureFlightFeel2D::Agile ? row.agile
                                                                    : row.balanced;
    }
    return settings;
}

// --- One flight -------------------------------------------------------------------------------------------------------

float CreatureFlightMotionState2D::AngularVelocity(Vector2 separation, Vector2 relativeVelocity) {
    const float squared = separation.LengthSquared();
    // Radians per second: a separation of (2, 0) and a relative velocity of (0, 1) give 2 / 4 =
    // 0.5. Bodies that almost coincide have no usable direction and give 0.
    return squared <= 1e-6f ? 0 : Cross(separation, relativeVelocity) / squared;
}

Vector2 CreatureFlightMotionState2D::ForceCouple(Vector2 separation, float rearMass, float frontMass, float angularAcceleration) {
    if (!Finite(separation) || !Finite(rearMass) || !Finite(frontMass) || !Finite(angularAcceleration) ||
        separation.Length() < 0.001f || rearMass <= 0 || frontMass <= 0) {
        return {};
    }
    // The force for one body; the other gets its opposite. Masses 1 and 3, a separation of 2 and 4
    // rad/s² give 0.75 * 4 * 2 = 6. That moves the two apart at 6 + 2 = 8 across the line, which
    // is 4 * 2 as asked.
    return separation.Perpendicular() * (rearMass * frontMass / (rearMass + frontMass) * angularAcceleration);
}

void CreatureFlightMotionState2D::Begin(float angleDegrees, int seed, float facing, bool playTakeoff) {
    Reset();
    Active = true;
    launchRock = playTakeoff;
    takeoffFacing = verticalFacing = Sign(facing);
    // Starts at the tilt the body already has, so the first step does not pull it towards level.
    targetAngle = Finite(angleDegrees) ? Unwound(angleDegrees) : 0;
    // The cast keeps the remainder positive for a negative seed, so the phase lies between 0 and
    // one full turn.
    phase = static_cast<float>(static_cast<uint32_t>(seed) % 4093) / 4093 * 2 * Pi;
}

CreatureFlightFrame2D CreatureFlightMotionState2D::Step(Settings& s, const CreatureFlightSample2D& x, float dt) {
    // The checks come before the first write, so a rejected sample leaves state and settings as
    // they were. The negated comparison also catches a size that is not a number. groundDistance
    // is not checked here, because a broken one just counts as height 0 below.
    if (!Active || !Finite(dt) || dt <= 0 || dt > 0.1001f || !(x.size > 0)) return {};
    for (float value : {x.size, x.facing, x.flightSpeed, x.climbSpeed, x.angleDegrees, x.angularVelocityRadians, x.standHeight, x.driveFactor}) {
        if (!Finite(value)) return {};
    }
    if (!Finite(x.velocity) || !Finite(x.desiredVelocity)) return {};

    // Time constants grow with the root of the size and rates shrink with it: at size 0.25 the
    // root is 0.5 and the motion runs twice as fast.
    const float size = Clamp(x.size, 0.25f, 3), root = std::sqrt(size);
    const float topSpeed = std::max(x.flightSpeed, 0.1f), topClimb = std::max(x.climbSpeed, 0.1f);
    const Vector2 v = x.velocity, wanted = x.desiredVelocity;
    // Writes the corrected values back into the caller's settings, and must come before the
    // divisions below.
    s.Sanitize();
    Age += dt;
    const float slow = Clamp01(Blend(7 / root, dt));
    approachWeight += slow * (static_cast<float>(x.landing) - approachWeight);
    const float blend = SmoothStep(0, 1, Age / (root * s.blendInSeconds));

    // It bobs when it hovers free of the ground.
    const float height = Finite(x.groundDistance) ? Clamp01((x.groundDistance - x.standHeight - 0.12f * size) / (0.9f * size)) : 0;
    const float pace = std::max(std::max(std::fabs(v.x), std::fabs(wanted.x)) / topSpeed, std::max(std::fabs(v.y), std::fabs(wanted.y)) / topClimb);
    // The bobbing fades with speed and is gone at a pace of 0.625; at 0.25 the factor is 0.6. A
    // landing approach or low height weakens it too.
    hoverWeight += Clamp01(Blend(4 / root, dt)) * ((1 - approachWeight) * height * Clamp01(1 - 1.6f * pace) - hoverWeight);
    // Wraps after 100 turns, not one, because Lean also uses 1.31 and 1.73 times the phase. Those
    // come to 131 and 173 whole turns, so the wrap causes no jump.
    phase = Repeat(phase + 2 * Pi * s.hoverFrequency * dt / root, 200 * Pi);
    const float offset = blend * hoverWeight * size * s.hoverHeight * s.strength * std::sin(phase);
    // The bobbing acts as an extra velocity, taken from the change in offset and limited so that a
    // sudden change does not kick the body.
    const float hoverVelocity = Clamp((offset - previousHoverOffset) / dt, -0.35f * root, 0.35f * root);
    previousHoverOffset = offset;

    Accelerate(s, wanted + Vector2(0, hoverVelocity) - v, v.x, root, dt);
    // Without inertia the missing velocity acts directly, with a gain of 6 and a limit of 25. The
    // drive factor scales only the result, not the stored motorAcceleration.
    const Vector2 acceleration = (s.useInertialAcceleration ? motorAcceleration
                                                            : ClampLength((wanted + Vector2(0, hoverVelocity) - v) * 6, 25)) *
                                 Clamp01(x.driveFactor);

    const float smooth = Blend(1 / (root * s.targetSmoothSeconds), dt);
    const float vertical = Clamp01(Blend(1 / (root * s.verticalResponseSeconds), dt));
    filteredBankAcceleration += smooth * (acceleration.x - filteredBankAcceleration);
    verticalAcceleration += vertical * (acceleration.y - verticalAcceleration);
    // Glides between -1 and 1, so the vertical lean passes through zero on a turn instead of
    // flipping over.
    verticalFacing += slow * (Sign(x.facing) - verticalFacing);
    verticalWeight += vertical * (Clamp01(std::max(std::fabs(wanted.y), std::fabs(v.y)) / topClimb) - verticalWeight);

    // Close to the ground 45 percent of the lean remains, and a full landing approach leaves a
    // fifth of that. A lean of 10 at half height gives 7.25 degrees once blended in, at strength
    // 1.
    const float pitch = Lean(s, x) * (0.45f + 0.55f * height) * blend * s.strength * (1 - 0.8f * Clamp01(approachWeight));
    targetAngle += smooth * Unwound(Clamp(pitch, -s.maximumPitch, s.maximumPitch) - targetAngle);
    // Begin may have started beyond the limit, and easing alone would leave the target outside for
    // a while.
    targetAngle = Clamp(targetAngle, -s.maximumPitch, s.maximumPitch);

    // Capped by the step length so that the spring cannot overshoot within one step: at 0.02 s the
    // cap is 25, against about 10.7 for the balanced feel at size 1.
    const float frequency = std::min(2 * Pi * s.poseFrequency / root, 0.5f / dt);
    const float most = s.maximumAngularAcceleration * DegToRad / size;
    // A damped spring towards the target. Balanced, at size 1 and with no turning, an error of 10
    // degrees asks for about 19.9 rad/s², which the limit of 720 degrees cuts to about 12.6.
    const float turn = frequency * frequency * Unwound(targetAngle - x.angleDegrees) * DegToRad -
                       2 * s.poseDampingRatio * frequency * x.angularVelocityRadians;
    CreatureFlightFrame2D frame{true, acceleration, targetAngle, Clamp(turn, -most, most), hoverVelocity};
    frame.valid = Finite(frame.acceleration) && Finite(frame.targetAngleDegrees) && Finite(frame.angularAccelerationRadians);
    return frame;
}

// The motor answers with a delay, brakes harder than it drives, and never jerks.
void CreatureFlightMotionState2D::Accelerate(const Settings& s, Vector2 missing, float velocityX, float root, float dt) {
    if (!s.useInertialAcceleration) {
        // Cleared so that switching inertia on again does not start from an old value.
        motorAcceleration = {};
        return;
    }
    // Braking means the missing velocity points against the motion: flying at 5 and wanting 2
    // misses -3. The jerk limit is per step: 140 * 0.02 = 2.8 at size 1.
    const float response = velocityX * missing.x < 0 ? s.brakingResponse : s.driveResponse, jerk = s.maximumJerk * dt / root;
    const float x = Clamp(missing.x * response / root, -s.maximumHorizontalAcceleration, s.maximumHorizontalAcceleration);
    const float y = Clamp(missing.y * 6 / root, -s.maximumVerticalAcceleration, s.maximumVerticalAcceleration);
    motorAcceleration = {MoveTowards(motorAcceleration.x, x, jerk), MoveTowards(motorAcceleration.y, y, jerk)};
}

float CreatureFlightMotionState2D::Lean(const Settings& s, const CreatureFlightSample2D& x) const {
    const float climb = Signed(x.velocity.y / std::max(x.climbSpeed, 0.1f));
    // Ratios are cut to -1..1, so a setting is the most degrees its term can add. Level flight to
    // the right leans negative and to the left positive; the vertical terms need verticalFacing to
    // be mirrored.
    float lean = -s.cruiseLean * Signed(x.velocity.x / std::max(x.flightSpeed, 0.1f)) -
                 s.accelerationLean * Signed(filteredBankAcceleration / s.maximumHorizontalAcceleration) +
                 verticalFacing * ((s.verticalLean + s.verticalThrustRock) * Signed(verticalAcceleration / s.maximumVerticalAcceleration) +
                                   s.verticalCruiseLean * climb) +
                 s.verticalSwayAngle * verticalWeight * std::sin(1.31f * phase + 0.45f);
    const float rock = Age / (std::sqrt(Clamp(x.size, 0.25f, 3)) * s.takeoffRockSeconds);
    // Zero at both ends, so the rock starts and stops without a jump; halfway through, the
    // balanced feel adds about 3.7 degrees. The facing is the one from Begin, so a turn in the air
    // does not flip it.
    if (launchRock && rock < 1) lean += std::exp(-1.3f * rock) * std::sin(Pi * rock) * takeoffFacing * s.takeoffRock;
    return lean + (std::sin(phase) + 0.22f * std::sin(1.73f * phase + 0.7f)) * s.hoverAngle * hoverWeight;
}

// --- The component ----------------------------------------------------------------------------------------------------

void CreatureFlightMotion2D::EnsureSettings() {
    // Settings that are already assigned are kept.
    if (!settings) settings = Settings().Copy();
}

void CreatureFlightMotion2D::OnEnable() {
    owner = object->Get<ProceduralCreature2D>();
    EnsureSettings();
    ResetState();
    if (owner) owner->RefreshFlightMotionBinding();
}

void CreatureFlightMotion2D::ResetState() {
    state.Reset();
    pendingFacing = turnTime = 0;
    LandingApproach = LastSampleRejected = false;
    frame = {};
}

void CreatureFlightMotion2D::SetFeel(CreatureFlightFeel2D feel) {
    // Replaces the settings as a whole, so single values changed before are lost.
    settings = Settings::Preset(feel).Copy();
    state.Reset();
}

void CreatureFlightMotion2D::FlightChanged(bool flying) {
    state.Reset();
    // Kept until the next TrySolve, where the tilt and facing for the start are known.
    pendingTakeoff = flying;
}

// The frame stays valid after a landing, so Flying has to be asked as well.
bool CreatureFlightMotion2D::Solving() const { return frame.valid && owner && owner->Flying; }

float CreatureFlightMotion2D::ActualPitch() const { return owner && owner->Ready ? AngleOf(owner->Axis()) : 0; }

bool CreatureFlightMotion2D::TrySolve(ProceduralCreature2D& creature, Vector2 desired, float dt, float driveFactor, Vector2& acceleration) {
    owner = &creature;
    acceleration = {};
    if (!creature.Ready || !creature.Flying || !creature.MotorEnabled) {
        state.Reset();
        return false;
    }
    EnsureSettings();
    const CreatureTuning& t = *creature.tuning;
    const Vector2 separation = creature.Front->Position() - creature.Rear->Position();
    const float angle = AngleOf(separation);
    if (!state.Active) {
        // Mixing in the id keeps creatures with the same seed from bobbing in step.
        state.Begin(angle, varyHoverByInstance ? t.seed ^ Id() : t.seed, creature.Facing, pendingTakeoff);
        // Used up here, so a state begun again in mid-flight does not rock a second time.
        pendingTakeoff = false;
    }
    const float turning = CreatureFlightMotionState2D::AngularVelocity(separation, creature.Front->Velocity() - creature.Rear->Velocity());
    frame = state.Step(*settings,
                       {creature.Velocity(), desired, creature.SizeScale(), creature.Facing, t.flightSpeed, t.climbSpeed, angle,
                        turning, creature.GroundDistance, t.standHeight, driveFactor, LandingApproach},
                       dt);
    LastSampleRejected = !frame.valid;
    acceleration = frame.acceleration;
    return frame.valid;
}

bool CreatureFlightMotion2D::TryApplyBodyPose(float stabilityFactor) {
    // Repeats the checks of TrySolve, which keeps the old frame when it returns early.
    if (!frame.valid || !owner || !owner->Ready || !owner->Flying || !owner->MotorEnabled) return false;
    const Vector2 force = CreatureFlightMotionState2D::ForceCouple(owner->Front->Position() - owner->Rear->Position(), owner->Rear->Mass(),
                                                                   owner->Front->Mass(), frame.angularAccelerationRadians) *
                          Clamp01(stabilityFactor);
    owner->Front->AddForce(force);
    // Equal and opposite forces turn the pair without pushing it anywhere as a whole.
    owner->Rear->AddForce(-force);
    return true;
}

// A creature in full flight brakes before it turns round.
float CreatureFlightMotion2D::ResolveFacing(float horizontalInput, float horizontalVelocity, float current, float topSpeed, float size, float dt) {
    EnsureSettings();
    const float wanted = Sign(horizontalInput);
    // current is compared exactly, so it has to be -1 or 1. A tiny input keeps the facing and
    // drops a turn that was waiting.
    if (std::fabs(horizontalInput) <= 0.04f || wanted == current) {
        pendingFacing = turnTime = 0;
        return current;
    }
    if (settings->reverseFacingDelay > 0) {
        // The wait starts anew when the wanted side changes.
        if (pendingFacing != wanted) turnTime = 0;
        pendingFacing = wanted;
        turnTime += dt;
        const bool stillMoving = horizontalVelocity * current > std::max(0.2f * topSpeed, 0.12f);
        // Turns once it is slow enough or the delay is over, whichever comes first. With a top
        // speed of 5 that means below 1, or after about 0.18 s for the balanced feel at size 1.
        if (stillMoving && turnTime < std::sqrt(Clamp(size, 0.25f, 3)) * settings->reverseFacingDelay) return current;
    }
    pendingFacing = turnTime = 0;
    return wanted;
}
