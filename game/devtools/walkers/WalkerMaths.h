#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Body;
class Collider;

// What both kinds of walkers share.
namespace WalkerMaths {

// The acceleration that brings an error to zero, and stays calm with any gains and any step.
template <class T>
T StablePD(T error, T velocityError, float positionGain, float velocityGain, float dt) {
    return (error * positionGain + velocityError * velocityGain) / (1 + velocityGain * dt + positionGain * dt * dt);
}

inline float Smooth01(float progress) { return SmoothStep(0, 1, progress); }

// A point of the world in the space of a collider that may move, and back.
Vector2 ToSupport(const Ref<Collider>& support, Vector2 world);
Vector2 FromSupport(const Ref<Collider>& support, Vector2 local);
Vector2 SupportVelocity(const Ref<Collider>& support, Vector2 world);
bool Usable(const Ref<Collider>& collider);   // it is there and on

}

// The lab's keys.
namespace WalkerInput {

float Horizontal();   // -1: A or left, 1: D or right, 0: both or none
bool JumpPressed();   // Space, in this frame
bool ResetPressed();  // R

}
