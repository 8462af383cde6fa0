#pragma once

#include <string>

#include "engine/object/Component.h"

class Animator;

// The gun in a character's hands.
class PlayerWeapon : public Component {
public:
    Ref<Animator> animator;          // its layer 1 holds the gun
    std::string AnimSetup = "Gun";   // the state that shows it
    bool HideGunB = false;           // hidden; it doesn't fire then

    void HideGun();
    void HideGunOff();               // shows it
};
