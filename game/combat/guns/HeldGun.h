#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class PlayerWeapon;
class Skeleton;
class SpriteRenderer;

// Shows the weapon that a figure holds, and stretches its arm towards where the gun points. It sits on what turns with
// the gun, at the shoulder.
class HeldGun : public Component {
public:
    Ref<PlayerWeapon> holder;
    Ref<SpriteRenderer> picture;      // of the weapon
    Ref<Skeleton> figure;
    std::string arm = "arm_far", hand = "hand_far";   // bones
    float recoil = 0.12f;             // units it jumps back at a shot

    void Kick() { kick = 1; }         // a shot was fired

    void OnEnable();
    void LateUpdate();
    void OnDisable();

private:
    void StretchArm(Skeleton& skeleton);
    Vector3 place;                    // of the picture at rest
    float kick = 0;
};
