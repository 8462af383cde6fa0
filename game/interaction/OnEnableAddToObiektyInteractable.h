#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class MyFunction;

// Beside an IInteractable: lists it among what the captain can use while it is switched on. It can also draw him the
// last bit of the way while the player doesn't steer.
class OnEnableAddToObiektyInteractable : public Component {
public:
    float Dystans = 2;                    // from how far it can be used, world units
    Ref<MyFunction> myFunction;           // none: the game's own
    bool PrzyciagajGracza = false;        // it draws him at all
    float DystansPrzyciagania = 2.25f;    // from how far, world units
    float PredkoscPrzyciagania = 5;       // units/s
    float DystansZatrzymania = 0.15f;     // and how close
    float ProgInputu = 0.1f;              // the player's push that is stronger than it, 0 to 1
    static inline std::vector<Ref<OnEnableAddToObiektyInteractable>> PlayerAttractors;

    // For things that are usable now and then while they stay switched on.
    void Subskrubuj();
    void Unsubskrubuj();
    void ConfigurePlayerAttraction(bool enabled, float range, float speed, float stopDistance, float inputThreshold);

    // The nearest one that he sees and in whose reach he is. False: nothing draws him.
    static bool TryGetClosestPlayerAttractor(Vector2 playerPosition, Vector2& targetPosition, float& speed, float& stopDistance, float& inputThreshold);

    void OnEnable();
    void OnDisable();

private:
    void ListAttraction();
};
