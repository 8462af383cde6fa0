#pragma once

#include "engine/math/Matrix.h"
#include "engine/object/Component.h"

class Rope2D;

// The sample scene "Cable": a mech's gun sweeps, drives on, stops and hops, and its cable hangs after it.
class MechCablePreview : public Component {
public:
    Ref<Object> Weapon;
    Ref<Rope2D> Cable;
    bool Animate = true;

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void Draw();
    void Reset();
    void Place();

    Vector3 origin;
    Quaternion weaponRotation;
    float elapsed = 0, scale = 1;
    bool hidden = false;
};

// The sample scene "Glass": a prop breaks where it is clicked.
class BCBreakOnClickExample : public Component {
public:
    Ref<class BCDestructible2D> destructible;   // none: the one on its own object

    void OnCreate();
    void OnPress();
};
