#pragma once

#include "game/enemies/steering/Steering.h"

// Towards the nearest target.
class SeekBehaviour : public SteeringBehaviour {
public:
    float targetRechedThreshold = 0.5f;      // units: it has arrived
    float JakDlugoMozeBycBezRuchu = 2;       // a tenth for each vote without moving; then it tries another way
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;

private:
    void Watch();   // how long it has stood still
    bool reachedLastTarget = true;
    Vector2 goal, last;
    float still = 0;
};

// Away from a point, and round it.
class FleeBehaviour : public SteeringBehaviour {
public:
    float targetReachedThreshold = 0.5f;
    float approachingSpeed = 0.2f, OrbitSpeed = 0.2f;   // weights of away and aside
    float RaydDistance = 2;                  // so far ahead it looks for walls
    float jakDlugoMozeBycBezRuchu = 2;       // s, then it turns round
    int Kierunek = 1;                        // of the circle
    LayerMask MaskaSciany;
    Ref<Collider> MyKol;                     // its own, which is no wall
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;

private:
    Vector2 last;
    float since = 0;                         // game time at which it moved
};

// Against colliders that an ObstacleDetector found. All ground is one collider: there take the one with rays.
class ObstacleAvoidanceBehaviour : public SteeringBehaviour {
public:
    float radius = 5, agentColliderSize = 0.6f;
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;
};

class ObstacleAvoidanceBehaviourWithRaycasts : public SteeringBehaviour {
public:
    float detectionRadius = 5;
    float stuckTimeThreshold = 2;   // s on one spot
    LayerMask obstacleLayer;
    Ref<Collider> MyKol;
    bool isStuck = false;           // it has stood for longer
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;

private:
    void WatchForStanding();
    Vector2 stoodAt;
    float standsFor = 0;            // s
};

// Against others of the list of enemies that come too near.
class GroupCollisionAvoidanceBehaviour : public SteeringBehaviour {
public:
    float avoidanceRadius = 1, avoidanceStrength = 1;
    Ref<MyFunction> MyFunctionsSkr;
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;
};

// Towards a place of its own on a ring round the target.
class SurroundBehaviour : public SteeringBehaviour {
public:
    float surroundRadius = 3, weight = 1;
    Ref<MyFunction> MyFunctionsSkr;
    void GetSteering(Votes& danger, Votes& interest, AIData& aiData) override;
};

// Finds somebody who can be seen.
class TargetDetector : public Detector {
public:
    float targetDetectionRange = 5;
    LayerMask playerLayerMask, obstacleLayerMask;   // whom; what hides him
    void Detect(AIData& aiData) override;

private:
    Ref<Object> Find() const;
    bool Sees(Vector2 place) const;
};

class ObstacleDetector : public Detector {
public:
    float detectionRadius = 5;
    LayerMask layerMask;
    void Detect(AIData& aiData) override;
};
