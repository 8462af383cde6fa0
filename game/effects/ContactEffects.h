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
