#include "game/interaction/OnEnableAddToObiektyInteractable.h"

#include "engine/object/Describe.h"

DESCRIBE(OnEnableAddToObiektyInteractable, PrzyciagajGracza, DystansPrzyciagania, PredkoscPrzyciagania, DystansZatrzymania, ProgInputu)

Ref<OnEnableAddToObiektyInteractable> OnEnableAddToObiektyInteractable::TryGetClosestPlayerAttractor(Vector2 playerPosition) {
    Ref<OnEnableAddToObiektyInteractable> nearest;
    float best = Infinity;
    for (const Ref<OnEnableAddToObiektyInteractable>& one : PlayerAttractors) {
        if (!one || !one->PrzyciagajGracza || one->PredkoscPrzyciagania <= 0) continue;
        float distance = Distance(one->object->Position().XY(), playerPosition);
        if (distance > one->DystansPrzyciagania || distance >= best) continue;
        best = distance;
        nearest = one;
    }
    return nearest;
}
