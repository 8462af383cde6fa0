#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"

class EfektRozw;

// Flies about a planet, finds ore in the ground, and marks it for the player.
class Dron : public Component {
public:
    static constexpr float DystRange = 15;   // how far it sees ore, in units
    Ref<Object> TargetDoKToregoIde, TargetToRot;   // deposits: where it flies, what it looks at
    Ref<Object> Look;                              // what turns and leans
    Ref<EfektRozw> EfektNaDkrycie, EfektSzukanie;  // where it found one; where it flies next
    float Speed = 4;

    void OnEnable();
    void Update();
    void OnDisable() { CancelCalls(); }

    void WybierzCel();        // another deposit, every ten seconds
    void SzukajWPoblizu();    // one of the nearest, every second
    void Zaznacz();

private:
    std::vector<Ref<Object>> Deposits(float range) const;
    Vector3 velocity;
};

// Stands where hidden ore lies, with a crosshair over it, until it comes to light.
class OreMark : public Component, public Listed<OreMark> {
public:
    Ref<Object> deposit;
    void Start();
    void Update();
};
