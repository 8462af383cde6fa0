#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// On something that the captain can use: it draws him the last bit of the way while the player doesn't steer. Whoever
// owns it switches it off while it can't be used.
class OnEnableAddToObiektyInteractable : public Component {
public:
    bool PrzyciagajGracza = false;        // it draws him at all
    float DystansPrzyciagania = 2.25f;    // from how far, world units
    float PredkoscPrzyciagania = 5;       // units/s
    float DystansZatrzymania = 0.15f;     // and how close
    float ProgInputu = 0.1f;              // the player's push that is stronger than it, 0 to 1

    // The nearest one in whose reach he is; none: nothing draws him.
    static Ref<OnEnableAddToObiektyInteractable> TryGetClosestPlayerAttractor(Vector2 playerPosition);

    void OnEnable() { PlayerAttractors.push_back(this); }
    void OnDisable() { std::erase(PlayerAttractors, this); }

private:
    static inline std::vector<Ref<OnEnableAddToObiektyInteractable>> PlayerAttractors;
};
