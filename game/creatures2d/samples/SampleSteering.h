#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/math/Vector.h"
#include "game/creatures2d/Creatures2D.h"

// Leads all creatures of the scene to the pointer, each to its own place around it. While the pointer rests they walk the
// course to and fro.
class SampleHerd : public Component {
public:
    float left = -10, right = 10;   // ends of the course
    float spacing = 2.4f;
    float pace = 1;                 // world units/s at which they go together
    void Start();
    void PhysicsStep();

private:
    std::vector<Ref<ProceduralCreature2D>> herd;   // from left to right
    Vector2 lastPointer;
    float led = -999;               // game time at which the pointer moved last
    float middle = 0;               // of the herd's places
    bool turned = false;

    Vector2 Goal();
};

// Steers a creature by keys: left and right, up to fly, down to land, space to jump. When nobody touches a key it shows what
// it can do: up, across, a moment's hover, and down onto the ledge.
class SamplePilot : public Component {
public:
    Vector2 ledge;                  // where the body's middle is when it stands there
    void Start();
    void PhysicsStep();

private:
    Vector2 home;
    float keyTime = -999;           // game time
    float showTime = 0;

    bool ReadKeys(CreatureMoveIntent2D& move);
    CreatureMoveIntent2D Show();
};

// Leads a creature with wings round in a lying eight.
class SampleFlutter : public Component {
public:
    Vector2 size{4, 1.2f};          // half of the eight, world units
    float seconds = 9;              // a round takes
    void Start();
    void PhysicsStep();

private:
    Vector2 middle;
};
