/*
 * Lets an object's position, rotation or scale swing towards a goal, with one independent spring
 * for each axis. Enabling starts from the present value; LateUpdate then takes the goal from the
 * target, if there is one, advances the springs and writes the result back. Without a target the
 * goal stays where it was last set.
 */
#include "engine/animation/Spring.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE_ENUM(SpringPose::Part, Position, LocalPosition, Rotation, Scale)
DESCRIBE(SpringPose, part, target, offset, frequency, damping, realTime, SetNow, MoveTo, Bump)

// The exact motion of a damped spring over the step, so that no step length makes it burst.
void Spring::Advance(float seconds, float frequency, float damping) {
    float w = 2 * Pi * frequency, distance = value - goal;
    if (w <= 0 || seconds <= 0) return;
    // Close to 1 `swing` nears zero and `b` would divide by it, so the other formula takes over.
    // Damping above 1 moves just as 1 does.
    if (damping < 0.9999f) {
        float swing = w * std::sqrt(1 - damping * damping), fade = std::exp(-damping * w * seconds);
        float c = std::cos(swing * seconds), s = std::sin(swing * seconds);
        float b = (velocity + damping * w * distance) / swing;
        // `distance` keeps the state from before the step, which the velocity below still needs.
        value = goal + fade * (distance * c + b * s);
        velocity = fade * (velocity * c - (distance * swing + damping * w * b) * s);
    } else {
        float fade = std::exp(-w * seconds), b = velocity + w * distance;
        value = goal + fade * (distance + b * seconds);
        velocity = fade * (velocity - w * b * seconds);
    }
}

Vector3 SpringPose::Read(Object& from) const {
    switch (part) {
        case Part::Position: return from.Position();
        case Part::LocalPosition: return from.LocalPosition();
        case Part::Rotation: return from.EulerAngles();
        default: return from.LocalScale();
    }
}

void SpringPose::Write(Vector3 value) {
    switch (part) {
        case Part::Position: object->SetPosition(value); break;
        case Part::LocalPosition: object->SetLocalPosition(value); break;
        case Part::Rotation: object->SetEulerAngles(value); break;
        default: object->SetLocalScale(value);
    }
}

void SpringPose::SetNow(Vector3 value) {
    x.Set(value.x);
    y.Set(value.y);
    z.Set(value.z);
    Write(value);
}

void SpringPose::MoveTo(Vector3 value) { x.goal = value.x, y.goal = value.y, z.goal = value.z; }

// The goal stays, so the object swings out and comes back.
void SpringPose::Bump(Vector3 velocity) {
    x.velocity += velocity.x;
    y.velocity += velocity.y;
    z.velocity += velocity.z;
}

void SpringPose::OnEnable() { SetNow(Read(*object)); }

void SpringPose::LateUpdate() {
    if (target) {
        // For rotation, 350 with a goal of 10 becomes a goal of 370: 20 degrees onwards instead of
        // 340 back.
        Vector3 goal = Read(*target) + offset, now = Value();
        // The shorter way round.
        if (part == Part::Rotation) goal = now + Vector3(DeltaAngle(now.x, goal.x), DeltaAngle(now.y, goal.y), DeltaAngle(now.z, goal.z));
        MoveTo(goal);
    }
    float seconds = realTime ? Time::RealDelta() : Time::Delta();
    x.Advance(seconds, frequency.x, damping.x);
    y.Advance(seconds, frequency.y, damping.y);
    z.Advance(seconds, frequency.z, damping.z);
    Write(Value());
}
