#pragma once

#include <array>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Body;
class Collider;
class MyFunction;

// How fliers find their way without paths. Behaviours vote on eight directions: for some of them ("interest"), against
// others ("danger"); the solver makes one direction of it, and the mover flies there. Either EnemyAI drives them, which is
// for shooters, or a tree does by its task BehaviourAI, which is for those who dive.

using Votes = std::array<float, 8>;   // clockwise from straight up, 0 to 1
const std::array<Vector2, 8>& EightDirections();

// What one of them knows.
class AIData : public Component {
public:
    std::vector<Ref<Object>> targets;
    std::vector<Ref<Collider>> obstacles;
    Ref<Object> currentTarget;
    Vector2 PozycjaTargetu;            // to be fled from; trees write it
};

// On the enemy or on a child of it.
class SteeringBehaviour : public Component {
public:
    // Raises votes, never lowers them.
    virtual void GetSteering(Votes& danger, Votes& interest, AIData& aiData) = 0;
};

class Detector : public Component {
public:
    virtual void Detect(AIData& aiData) = 0;
};

class ContextSolver : public Component {
public:
    // Of length 1, or zero when it is best to stay.
    Vector2 GetDirectionToMove(const std::vector<Ref<SteeringBehaviour>>& behaviours, AIData& aiData);
};

// Turns a direction into the speed of the body.
class EnemyMover : public Component {
public:
    float Speed = 5, MaxSpeed = 5;
    float Acceleration = 10, Deceleration = 10;   // units/s²
    AuthoredEvent<int> ZmianakKierunkuNaX;        // it looks to the right (1) or left (-1) now

    void MovmentInpit(Vector2 input);             // until the next one

    void OnEnable();
    void PhysicsStep();

private:
    Ref<Body> body;
    Vector2 InputT;
    int Kierunek = 1;
};

// Detects, chases and attacks.
class EnemyAI : public Component {
public:
    std::vector<Ref<SteeringBehaviour>> steeringBehaviours;
    std::vector<Ref<Detector>> detectors;
    float detectionDelay = 0.05f, aiUpdateDelay = 0.06f, attackDelay = 1;   // s
    float attackDistance = 0.5f;                  // both a little more for each
    AuthoredEvent<Vector2> OnMovementInput, OnPointerInput;   // where to, and where the target is; each frame
    AuthoredEvent<> OnAttackPressed, Tick;

    void PerformDetection();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    Routine ChaseAndAttack();
    Vector2 movementInput;
    bool following = false;
    float RandAddattackDistance = 0, RandAddAtackDeley = 0;
};

// Hands a tree's direction on to the mover.
class Input_Transfer : public Component {
public:
    AuthoredEvent<Vector2> OnMovementInput;
    void SetInput(Vector2 input) { OnMovementInput.Raise(input); }
};
