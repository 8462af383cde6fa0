#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class FireBullet;
class MyFunction;

// A small gun that helps the captain: it fires at whoever it sees. One that flies along has a Follower, too.
class Escort : public Component {
public:
    Ref<::MyFunction> MyFunction;
    Ref<Object> Look, Barrel;         // what stays upright; what turns to its target
    Ref<FireBullet> Gun;
    float Range = 10;                 // world units
    float Pause = 0.7f;               // s between two shots
    bool Stands = false;              // it falls down where he threw it, and stays there

    void OnEnable() { rest = Pause; }
    void Update();

private:
    void Stand();
    Ref<Object> Target() const;
    float rest = 0;                   // s until it may fire
};
