#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class Body;
class Collider;
class MobileFlagMotion;
class Rope2D;

// What hangs on a mech: a flag, a cable, and the pieces that remain of it.

// Holds a flag on its back. It sways, leans against the way it walks, and changes sides with it.
class CreatureFlagMount2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    Ref<Object> mastSocket;                      // the flag's pivot is held here; none: at the anchor
    Vector3 anchor{-0.55f, 0.75f, 0};            // local
    Vector3 swayPivot;                           // in the flag's own units
    float swayAmplitude = 4, swayPeriod = 3.2f;  // degrees, s
    float movementLean = 3;                      // degrees at most
    float SwayDegrees = 0;

    void ResetSway();

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<MobileFlagMotion> motion;
    float swayPhase = 0, lean = 0, lastFacing = 0;
};

// Hangs a cable anew when its mech was put elsewhere or changed its size.
class CreatureMechCableLifecycle2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    void RequestReset() { pendingReset = true; }

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<Rope2D> rope;
    bool pendingReset = false;
};

// A piece of wreck: it starts at rest, and touches the world a moment later, when it is clear of the others.
class CreatureMechWreckFragment2D : public Component {
public:
    void EnableWorldContacts();

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void Stop();
    Ref<Body> body;
    Ref<Collider> shape;
};
