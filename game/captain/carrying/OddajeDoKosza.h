#pragma once

#include "engine/object/Component.h"

class Kosz;
class MyFunction;
class ToCoNiose;
class Vector3Var;

// Who comes near a bin throws in what he carries, piece by piece.
class OddajeDoKosza : public Component {
public:
    Ref<ToCoNiose> ToCoNioseSkr;
    Ref<MyFunction> myFunction;
    Ref<Kosz> WybranyKosz;
    float ZAsieg = 2;                  // world units: not through the next ceiling
    Ref<Vector3Var> MyVelocity;

    void CoSekunde();                  // looks for one
    void OddajeDoKoszaF();             // the next piece
    void OnEnable() { CallLater("CoSekunde", 1, 0.2f); }
    void OnDisable() { CancelCalls(); }

private:
    Ref<Kosz> KoszKtoryJestNajblizej() const;
};

// The button "Throw away": each press sends one piece to the ship's first bin.
class DropButtonListener : public Component {
public:
    Ref<ToCoNiose> toCoNiose;          // none: the nearest above

    void OnEnable();
    void OnDisable();

private:
    void Offer();                      // or no longer
    void Drop();
};
