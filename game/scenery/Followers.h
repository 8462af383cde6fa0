#pragma once

#include <optional>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/scenery/hanging/SecondOrderDynamics.h"

// Takes another object along.
class TargetSetToMyPozAndRot : public Component {
public:
    Ref<Object> Target;
    void Update();
};

// Its up axis points at a target.
class AimToTarget : public Component {
public:
    Ref<Object> target;
    float Offset = 0;                  // degrees
    void Update();
};

// A point that springs towards a target that comes near, and never goes far.
class AttractPoint : public Component {
public:
    Ref<Object> target;
    float attractStartDistance = 5, maxAttractDistance = 3;   // world units
    float frequency = 0.5f, damping = 0.5f, attractStrength = 2;
    void Start();
    void Update();

private:
    std::optional<SecondOrderDynamics> follower;
    Vector2 home;
};

// Turns a figure left or right.
class ZmienKierunek : public Component {
public:
    Ref<Object> Kontener;
    int KierunekB = 1;                    // -1: left
    void ZmienKierunekF(int Kierunek);    // -1 or 1
};

// Keeps its own angle, whatever its parents do.
class noRot : public Component {
public:
    float RotOffsetZ = 0;   // degrees
    void LateUpdate();
};
