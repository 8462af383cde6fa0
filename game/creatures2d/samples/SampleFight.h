#pragma once

#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureGraphNavigator2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

template <class... T>
struct Types;   // engine/object/Describe.h

// A small test weapon: slow, bright bolts that push what they hit.
class SampleGun : public CreatureWeaponPort2D {
public:
    float speed = 14, push = 1.1f;   // world units/s; change of a light creature's speed
    bool TryFire(const CreatureShotRequest2D& request) override;
};

class SampleBolt : public Component {
public:
    CreatureShotRequest2D shot;
    float speed = 14, push = 1;
    void Update();

private:
    float travelled = 0;
    void Hit(const RayHit& hit) const;
};

// A creature with a mind and a gun that can be beaten, and comes back where it started.
class SampleFighter : public Component {
public:
    using Needs = Types<CreatureAgentLife2D, CreatureTargetMarker2D, CreatureRegistrySensor2D, CreatureGraphNavigator2D, CreatureJetpack2D,
                        CreatureAgentMotor2D, SampleGun, CreatureCombatDriver2D, CreatureAgent2D>;
    int team = 1;
    int health = 6;
    float range = 5;           // from which it shoots, at size 1
    bool flies = true;
    Ref<CreatureWaypointGraph2D> ways;
    void Start();
    void Hurt(Vector2 impulse);

private:
    Vector2 home;
    int left = 0;
    void Return();
};
