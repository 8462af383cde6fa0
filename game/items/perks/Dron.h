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
    static inline std::vector<Ref<Object>> marked;
    Vector3 velocity;
};

// Stands where hidden ore lies, until it comes to light. In sight one of each vein shines, clear of texts and buttons;
// when none is in sight, an arrow leads to the nearest.
class OreMark : public Component, public Listed<OreMark> {
public:
    Ref<Object> deposit;
    void Update();

private:
    static void ShowAll();
    bool InSight() const;
    void Show(bool on) const;
};
