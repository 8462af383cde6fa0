#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"

class Body;
class ParticleSystem;
class Pool;
class Vector3Var;
struct Contact;

// How shots fly. All begin anew whenever their object is switched on. Speeds are units a second.

// A speed that may grow after the start.
struct SpeedRamp {
    float speed = 10;
    float toAdd = 0, duration = 3;   // so much more after s
    float Now(float seconds) const;
};

// Straight on, as fast as the shooter says.
class PociskSpeed : public Component, public ISpeed {
public:
    float mySpeed = 0;
    void SetupSpeed(float Speed) override { SpeedToSet = mySpeed = Speed; }
    void AddVToSpeed(float SpeedToAdd) override { mySpeed = SpeedToSet + SpeedToAdd; }
    void OnCreate() { templates = SpeedToSet = mySpeed; }
    void OnGivenBack(Pool&) { SetupSpeed(templates); }
    void Update();

private:
    float SpeedToSet = 0, templates = 0;
};

// The same with a body, which may be pushed on by a steady force.
class PociskSpeedRig : public Component, public ISpeed {
public:
    float mySpeed = 0;
    bool ConstantForce = false;
    float Force = 100;
    void SetupSpeed(float Speed) override;
    void AddVToSpeed(float SpeedToAdd) override;
    void OnCreate();
    void OnEnable();
    void OnGivenBack(Pool&) { SpeedToSet = mySpeed = templates; }
    void PhysicsStep();

private:
    Ref<Body> body;
    float SpeedToSet = 0, templates = 0;
    int Kierunek = 1;
};

// Turns after a target; looks for one now and then.
class HomingProjectile : public Component {
public:
    SpeedRamp speed;
    float rotationSpeed = 200;        // degrees/s
    float detectionRange = 10;
    LayerMask targetLayer;
    float targetSearchInterval = 2;   // s
    Ref<Object> target;
    void OnEnable();
    void Update();

private:
    void Search();
    float time = 0, timeSinceLastSearch = 0;
};

// Bounces off whatever it meets.
class BouncingProjectile : public Component {
public:
    SpeedRamp speed{5, 0, 3};
    void OnEnable();
    void PhysicsStep();
    void OnCollisionBegin(const Contact& contact);

private:
    Ref<Body> body;
    Vector2 direction;
    float time = 0;
};

// Weaves up and down.
class SinusoidalProjectile : public Component {
public:
    float speed = 10, amplitude = 1, frequency = 1;
    void OnEnable() { time = 0; }
    void Update();

private:
    float time = 0;
};

// Circles round its way.
class SpiralProjectile : public Component {
public:
    float speed = 10, spiralRadius = 1, spiralSpeed = 5;   // the last one in radians/s
    void OnEnable();
    void Update();

private:
    Vector2 start, direction;
    float time = 0;
};

// Flies out, hangs in the air for a moment, and comes back to the captain; walls send it back sooner. It hurts on both ways.
class ReturningProjectile : public Component {
public:
    float speed = 18;                 // at first
    float turnsAfter = 0.6f;          // s
    float spin = 900;                 // degrees/s of what is seen of it
    Ref<Object> Look;
    LayerMask walls;
    void OnEnable();
    void Update();
    void OnTriggerBegin(const Contact& contact);

private:
    void TurnBack();
    Vector2 direction;
    float time = 0;
    bool back = false;
};

// Flies to where the hero was when it started.
class HomingOnStart : public Component {
public:
    SpeedRamp speed;
    Ref<Vector3Var> PlayerPoz;
    void OnEnable();
    void Update();

private:
    Vector2 direction;
    float time = 0;
};

// Lets the particles of the system beside it rise and sink while they live.
class SinusoidalParticles : public Component {
public:
    float amplitude = 1, frequency = 1;   // units it moves in a 60th of a second; waves in a life
    void Start();
    void LateUpdate();

private:
    Ref<ParticleSystem> particles;
};
