#pragma once

#include "engine/math/Vector.h"

// What legs, heads and flight share.
namespace CreatureMath2D {

inline Vector2 Rotate(Vector2 v, float degrees) { return ::Rotate(v, degrees); }
inline Vector2 Perp(Vector2 v) { return v.Perpendicular(); }
inline bool Finite(Vector2 p) { return std::isfinite(p.x) && std::isfinite(p.y); }

// The share of the way that something goes in dt when it closes in at this rate (1/s).
inline float ExpBlend(float response, float dt) { return 1 - std::exp(-response * dt); }
inline float Approach(float response, float dt) { return Clamp01(ExpBlend(response, dt)); }

// A smooth move with a lift in the middle.
Vector2 Swing(Vector2 start, Vector2 target, float progress, float height);

// Bends a leg of two bones so that it reaches for the target. `end` is where it got to.
void SolveTwoBone(Vector2 hip, Vector2 target, float upper, float lower, float bendSign, Vector2& knee, Vector2& end);

// The push of one foot: against the ground, and along it as far as the grip allows.
Vector2 ClampSupportForce(float massShare, float normalAcceleration, float tangentAcceleration, float grip, Vector2 normal);

// How far time has gone since the last physics step, 0 to 1: what is drawn lies this far between its last two poses.
float StepFraction();

}
