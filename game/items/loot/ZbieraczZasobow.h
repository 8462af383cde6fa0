#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class AudioEvent_;
class MyFunction;
class ObjectPullerLina;
struct Contact;

// The captain's second line, for people only: whoever waits in a capsule is towed to the lander, one at a time. The rescue
// mission counts them, and they come home as sleepers.

// Waits to be fetched while it is active.
class OnEnableAddToZasoby : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDisable();
};

// Begins the rescue as soon as somebody comes near.
class CallsForRescue : public Component {
public:
    LayerMask Rescuers = LayerMask(0);
    void OnTriggerBegin(const Contact& contact);
};

// Takes what hangs on lines into the lander when it comes near.
class ShipDistanceResourceHandler : public Component {
public:
    std::vector<Ref<ObjectPullerLina>> ListaRzeczyKtoreCiagne;
    Ref<MyFunction> myFunction;
    LayerMask MaskaScian = LayerMask(0);     // what is in the way
    float OdKierdyPrzyciaga = 7;             // from how far, world units
    Ref<AudioEvent_> ZebranySound;           // of who is in the capsule

    void DodajDoListy(Ref<ObjectPullerLina> target);
    void SpradzajCoJakisCzas();
    void TakeAllIn();                        // at once: whoever hangs there comes along
    void OnDisable();

private:
    Routine TakeIn(Ref<Object> capsule);
    void Aboard(const Ref<Object>& capsule);
    std::vector<Ref<Object>> ListaPrzyciaganych;   // on their way in
};

// Hooks the nearest capsule in reach to the line, if it is free.
class ZbieraczZasobow : public Component {
public:
    Ref<MyFunction> myFunction;
    float OdKierdyPrzyciaga = 3;             // world units
    LayerMask MaskaScian = LayerMask(0);
    Ref<::ObjectPullerLina> ObjectPullerLina;
    Ref<::ShipDistanceResourceHandler> ShipDistanceResourceHandler;

    void SprawdzajCoJakisCzas();
    void OnEnable() { CallLater("SprawdzajCoJakisCzas", 0.1f, 0.1f); }
    void OnDisable();
};
