/*
 * Makes a flag's cloth stream, bend and flutter in answer to wind and to the movement of whatever
 * carries it. LateUpdate gathers frame time until a sample is due, measures the carrier's
 * velocity, its change and the turning in the flag's own axes, and feeds them to three damped
 * springs, whose positions ApplyResponse hands to the flag. Jumps, mirroring and a changed source
 * lead to ResetMotion, so they aren't read as speed. A pause for visibility keeps the state; a
 * plain disable drops it.
 */
#include <cmath>

#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/scenery/hanging/MobileFlag2D.h"

DESCRIBE(MobileFlagMotion, movementSource, movementInfluence, localWind, allowDirectionFlip, verticalInfluence, rotationInfluence, smoothingTime, damping,
         inertia, speedInfluence, accelerationInfluence, sampleRate, sleepOffscreen, teleportDistance, ResetMotion)

namespace {

Vector3 Shortened(Vector3 v, float longest) {
    float length = v.Length();
    return length > longest ? v * (longest / length) : v;
}

Vector3 Unit(Vector3 v) {
    float length = v.Length();
    return length < 0.00001f ? Vector3() : v / length;
}

}

// --- Spring

void MobileFlagSpring::Step(float target, float frequency, float damping, float dt) {
    if (dt <= 0) return;
    frequency = std::max(frequency, 0.01f);
    // Below 1 the spring still swings, which keeps swing above zero for the divisions below.
    damping = Clamp(damping, 0.05f, 0.95f);
    // The exact solution of a damped spring, not a sum of small steps, so it stays stable at a
    // long dt. For a fixed target, two steps of 1/60 s end where one of 1/30 s does.
    float c = frequency * damping, decay = std::exp(-c * dt), swing = frequency * std::sqrt(1 - damping * damping);
    float x = Position - target, v = Velocity, cosine = std::cos(swing * dt), sine = std::sin(swing * dt);
    Position = decay * (cosine * x + sine * (v + c * x) / swing) + target;
    Velocity = decay * (cosine * v - sine * (c * v + frequency * frequency * x) / swing);
}

// Takes away only the speed that leads further out, so the spring can swing back from the limit at
// once.
void MobileFlagSpring::Limit(float minimum, float maximum) {
    if (Position < minimum) {
        Position = minimum;
        Velocity = std::max(Velocity, 0.0f);
    } else if (Position > maximum) {
        Position = maximum;
        Velocity = std::min(Velocity, 0.0f);
    }
}

// --- Life

Object& MobileFlagMotion::Source() const { return movementSource ? *movementSource : *object; }

bool MobileFlagMotion::FlagIsSeen() const {
    Ref<MeshRenderer> renderer = flag ? flag->FlagRenderer() : nullptr;
    return renderer && renderer->Visible();
}

void MobileFlagMotion::OnEnable() {
    flag = object->Get<MobileFlag2D>();
    visibilitySuspended = false;
    if (!initialized) {
        ResetMotion();
        return;
    }
    nearDirection.Velocity = tipDirection.Velocity = verticalBend.Velocity = flutterImpulse = 0;
    RestartSampling();
    ApplyResponse();
}

void MobileFlagMotion::OnDisable() {
    if (visibilitySuspended) return;   // its state waits for the flag to be seen again
    // The next OnEnable then starts with ResetMotion.
    initialized = false;
    if (flag) flag->ClearMotionResponse();
}

void MobileFlagMotion::SuspendForVisibility() {
    if (!sleepOffscreen || !Enabled()) return;
    // Set before disabling, because OnDisable reads it to decide whether the state is kept.
    visibilitySuspended = true;
    SetEnabled(false);
}

// Wakes only what SuspendForVisibility put to sleep; a component switched off for another reason
// stays off.
void MobileFlagMotion::ResumeForVisibility() {
    if (visibilitySuspended && object->Active()) SetEnabled(true);
}

void MobileFlagMotion::SetMovementSource(Ref<Object> source) {
    movementSource = source;
    RestartSampling();
}

void MobileFlagMotion::SetSleepOffscreen(bool on) {
    sleepOffscreen = on;
    if (!on) ResumeForVisibility();
}

// --- Movement

void MobileFlagMotion::Axes(Vector3& right, Vector3& up) const {
    const Matrix& world = object->ToWorld();
    right = Unit(world.right);
    up = Unit(world.up);
}

void MobileFlagMotion::RestartSampling() {
    sampledSource = &Source();
    lastPosition = sampledSource->Position();
    filteredVelocity = {};
    Axes(lastRight, lastUp);
    hasVelocity = false;
    elapsed = 0;
}

void MobileFlagMotion::ResetMotion() {
    float side = localWind.x < 0 && allowDirectionFlip ? -1.0f : 1.0f;
    preferredSide = side;
    nearDirection.Reset(side);
    tipDirection.Reset(side);
    verticalBend.Reset(0);
    flutterBoost = flutterImpulse = 0;
    initialized = true;
    RestartSampling();
    ApplyResponse();
}

void MobileFlagMotion::ApplyResponse() {
    if (!flag) return;
    flag->SetDirectionalResponse(nearDirection.Position, tipDirection.Position, verticalBend.Position,
                                 Clamp((nearDirection.Position - tipDirection.Position) * 0.22f, -0.28f, 0.28f), flutterBoost);
}

void MobileFlagMotion::LateUpdate() {
    if (!flag || !flag->FlagRenderer()) return;
    if (sleepOffscreen && !FlagIsSeen()) return SuspendForVisibility();
    float step = Time::Delta();
    if (step <= 0) return RestartSampling();
    elapsed += step;
    // Between 15 and 60 samples a second. At a sampleRate of 30 and 60 frames a second, every
    // second frame samples, with a dt of 1/30 s; the small tolerance below keeps rounding from
    // costing one more frame.
    float interval = sampleRate < 15 ? 0.06666667f : 1 / std::min(sampleRate, 60.0f);
    if (elapsed + 0.00001f < interval) return;
    float dt = std::exchange(elapsed, 0);

    Vector3 position = Source().Position(), right, up;
    Axes(right, up);
    bool jumped = dt > 0.25f || sampledSource != &Source() || Distance(position, lastPosition) > teleportDistance;
    // An axis turned by more than 90 degrees since the last sample, as when the object is
    // mirrored, or one that Unit made zero, can't give a sensible speed or turn.
    if (jumped || Dot(right, lastRight) < 0 || Dot(up, lastUp) < 0 || Dot(right, right) < 0.5f || Dot(up, up) < 0.5f) return ResetMotion();

    // What the carrier does, in the flag's own axes.
    Vector3 velocity = Shortened((position - lastPosition) / dt, 60);
    // The share depends on dt, so the sample rate hardly matters: one step of 0.52 at 1/30 s does
    // as much as two of 0.31 at 1/60 s.
    Vector3 filtered = filteredVelocity + (velocity - filteredVelocity) * Clamp01(1 - std::exp(-dt / 0.045f));
    // A change of velocity per sample, not per second, so it can be added to the springs as a
    // kick; the flutter below divides it by dt.
    Vector3 acceleration = hasVelocity ? Shortened(filtered - filteredVelocity, 12) : Vector3();
    filteredVelocity = filtered;
    float along = Dot(right, filtered), vertical = Dot(up, filtered), alongAccel = Dot(right, acceleration), verticalAccel = Dot(up, acceleration);
    float turning = std::atan2(right.y * lastRight.x - right.x * lastRight.y, Clamp(Dot(right, lastRight), -1, 1)) / dt;
    turning = Clamp(turning, -12, 12);
    lastPosition = position;
    lastRight = right;
    lastUp = up;
    hasVelocity = true;

    // Where the cloth wants to stream.
    float windX = localWind.x - along * movementInfluence;
    // Between the two thresholds the old side stays, so that weak wind doesn't flip the flag to
    // and fro.
    if (windX > 0.06f) preferredSide = 1;
    else if (windX < -0.06f) preferredSide = -1;
    // With flipping, a windX of 0.175 is half of 0.35 and gives 0.5 * 0.7 + 0.3 = 0.65 on the
    // preferred side. Without it, 0.6 is the calm position and the target never leaves 0.3 to 1.
    float nearTarget = allowDirectionFlip ? (std::min(std::fabs(windX) / 0.35f, 1.0f) * 0.7f + 0.3f) * preferredSide : Clamp(windX + 0.6f, 0.3f, 1);
    float bendTarget = Clamp(verticalInfluence * (localWind.y - vertical * movementInfluence - turning * rotationInfluence), -0.45f, 0.45f);

    float kick = movementInfluence * -(alongAccel * Clamp01(inertia));
    nearDirection.Velocity = Clamp(nearDirection.Velocity + kick, -18, 18);
    tipDirection.Velocity = Clamp(tipDirection.Velocity + 1.7f * kick, -18, 18);
    verticalBend.Velocity = Clamp(verticalBend.Velocity + movementInfluence * verticalAccel * inertia * -0.35f, -6, 6);

    float smoothing = Clamp(smoothingTime, 0.1f, 0.7f), lowest = allowDirectionFlip ? -1.12f : 0.22f;
    nearDirection.Step(nearTarget, 3.2f / smoothing, damping, dt);
    nearDirection.Limit(lowest, 1.12f);
    // Chases the near part after that has moved and been limited, with a lower frequency, so the
    // tip trails behind it.
    tipDirection.Step(nearDirection.Position, 2 / smoothing, damping, dt);
    tipDirection.Limit(lowest, 1.12f);
    verticalBend.Step(bendTarget, 2.5f / smoothing, damping, dt);
    verticalBend.Limit(-0.45f, 0.45f);

    flutterImpulse *= std::exp(-5 * dt);
    float raw = flutterImpulse + Vector2(along, vertical).Length() * speedInfluence + Vector2(alongAccel, verticalAccel).Length() / dt * accelerationInfluence;
    flutterBoost += Clamp01(1 - std::exp(-dt / 0.1f)) * (Clamp(raw, 0, 1.2f) - flutterBoost);
    ApplyResponse();
}

// --- Kicks

bool MobileFlagMotion::CanReceiveImpulse() const {
    return ActiveAndEnabled() && flag && flag->FlagRenderer() && (!sleepOffscreen || FlagIsSeen());
}

void MobileFlagMotion::AddImpulse(float strength) {
    // A NaN would stay in the springs, since each step starts from the last result.
    if (!CanReceiveImpulse() || !std::isfinite(strength)) return;
    strength = Clamp(strength, 0, 2);
    tipDirection.Velocity -= 2 * strength;
    verticalBend.Velocity += 0.7f * strength;
    flutterImpulse = Clamp(flutterImpulse + strength, 0, 1.5f);
}

void MobileFlagMotion::AddImpulse(Vector2 worldImpulse) {
    if (!CanReceiveImpulse() || !std::isfinite(worldImpulse.x) || !std::isfinite(worldImpulse.y)) return;
    Vector3 impulse = Shortened(worldImpulse, 4), right, up;
    Axes(right, up);
    nearDirection.Velocity += Dot(right, impulse);
    tipDirection.Velocity += 2 * Dot(right, impulse);
    verticalBend.Velocity += 0.7f * Dot(up, impulse);
    flutterImpulse = Clamp(flutterImpulse + impulse.Length() * 0.25f, 0, 1.5f);
}
