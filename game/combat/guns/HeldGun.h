#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class BoneTurner;
class PlayerWeapon;
class Skeleton;
class SpriteRenderer;

// Shows the weapon that a figure holds. It sits on what turns with the gun, at the shoulder, beside the BoneTurner that
// stretches the arm. Whoever aims steeply upwards holds it before his helmet, not over his face.
class HeldGun : public Component {
public:
    Ref<PlayerWeapon> holder;
    Ref<SpriteRenderer> picture;      // of the weapon
    Ref<Skeleton> figure;
    std::string arm = "arm_far";      // its shoulder
    Ref<Object> muzzle;               // is kept at the end of the barrel, which is where the picture ends
    float recoil = 0.12f;             // units it jumps back at a shot, times the weapon's own

    void Kick() { kick = 1; }         // a shot was fired

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    Vector3 BesideHelmet() const;     // from where it is held otherwise
    void PlaceMuzzle(Vector3 grip);
    Vector3 place;                    // of the picture at rest
    float kick = 0;
    Ref<BoneTurner> reach;
};
