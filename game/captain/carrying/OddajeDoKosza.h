#pragma once

#include "engine/object/Component.h"

class Kosz;
class MyFunction;
class ToCoNiose;
class Vector3Var;

// Who stops before a bin throws in what he carries, piece by piece; not what a shelf there waits for.
class OddajeDoKosza : public Component {
public:
    Ref<ToCoNiose> ToCoNioseSkr;
    Ref<MyFunction> myFunction;
    Ref<Kosz> WybranyKosz;
    float ZAsieg = 0.9f;               // world units: not from what stands beside it
    Ref<Vector3Var> MyVelocity;

    void CoSekunde();                  // looks for one
    void OddajeDoKoszaF();             // the next piece
    void OnEnable() { CallLater("CoSekunde", 1, 0.2f); }
    void OnDisable() { CancelCalls(); }

private:
    Ref<Kosz> KoszKtoryJestNajblizej() const;
    bool ShelfWaits() const;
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
