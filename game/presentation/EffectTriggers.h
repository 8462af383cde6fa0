#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class EfektRozw;
class MyFunction;
struct Contact;

// Fires effects when it bumps into something hard enough.
class OnColisionEfect : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    float MocKolizji = 0;                 // least speed against each other, units/s
    bool TylkoJesliNaWkranie = false;     // only between the screen's left and right edge
    bool W_miejscuKolizji = false;        // at the contact, not at its own place
    std::vector<Ref<EfektRozw>> Efekt;
    void EfektNaKol(Vector3 position);
    void OnCollisionBegin(const Contact& contact);
};

// Fires effects when something of the right layer and tag enters.
class OnTrigerEfekt : public Component {
public:
    LayerMask MaskaNaKtoraReaguje = LayerMask::All();
    std::string TagNaKtoryReaguje;        // empty: any
    AuthoredEvent<> OnEnter;              // afterwards
    std::vector<Ref<EfektRozw>> Efekt;
    void OnTriggerBegin(const Contact& contact);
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

// Types its text anew a moment after it was switched on.
class OnEnableResetTextAnimations : public Component {
public:
    void ResetTextAnimation();
    void OnEnable() { CallLater("ResetTextAnimation", 0.001f); }
};
