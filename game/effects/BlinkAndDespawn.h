#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class SpriteRenderer;

// Blinks faster and faster, then goes back to its pool.
class BlinkAndDespawn : public Component {
public:
    Ref<SpriteRenderer> ObjToBlink;
    std::string PoolName = "P";
    float BlinkDuration = 2, StartBlinkingAfter = 5;   // s
    void OnEnable() { StartRoutine(BlinkAndDespawnRoutine()); }

private:
    Routine BlinkAndDespawnRoutine();
};

// Gives its object back to its pool some time after it was switched on. What the pool doesn't know stays.
class UsunZPooliPoCzasie : public Component {
public:
    std::string PoolName = "P";
    float TimeToDespawen = 1, RandomTime = 0;   // s, up to so much more
    void Usun();
    void OnEnable();

private:
    Routine Poczekaj();
    float TimeToDespaweTTn = 0;
};
