#pragma once

#include <functional>
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/physics/Layers.h"

class Collider;
class EfektRozw;
struct Contact;

// The gate in a planet's sky: the lander comes in through it. Armed, it is the way out for whoever touches it:
// the captain in his lander, if he doesn't steer on within a moment, or alone where he came without it.
class EnterExitFromPlanet : public Component, public Listed<EnterExitFromPlanet> {
public:
    Ref<Object> Koniec;                             // its far end: where the lander comes out, and goes in
    LayerMask LayerKtoryWykrywa = LayerMask(0);     // who sets it off
    Ref<Collider> Kol;                              // its trigger
    Ref<EfektRozw> EfektOnEnter, EfektExit;
    Ref<Object> WlaczOnExit;                        // comes on with AktywukExit, until somebody leaves
    Ref<Object> Ring;                               // what opens and closes
    bool JestemWyjsciem = false;                    // armed
    std::function<void()> OnExit;

    void WlaczWyjsciePo(float poIlu, std::function<void()> OnExitAction);   // arms it after s; it fires once
    void OnEnterEfekt();
    void AktywukExit();
    void Open();                                    // switches it on
    void Close(std::function<void()> then = {});    // and off at the end

    void OnCreate();
    void OnEnable();
    void OnTriggerBegin(const Contact& contact);
    void Arm();                                     // who rests in it already goes, too

private:
    Routine MiganieKolCo();
    Routine DrawIn(Ref<Object> lander);
    void Leave();
    Vector3 fullSize;
    bool Wyszedl = false, blinked = false;
    RoutineHandle drawing;                          // him in
};
