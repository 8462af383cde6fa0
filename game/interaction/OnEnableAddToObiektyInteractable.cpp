/*
 * Keeps a thing listed while it is switched on: among the usable objects of a MyFunction and, if
 * it draws the captain, in the shared PlayerAttractors. A query then picks the nearest attractor
 * out of those that the InteractionController saw at its last look. With no controller, or while
 * somebody has claimed the focus, nothing draws him.
 */
#include "game/interaction/OnEnableAddToObiektyInteractable.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/interaction/InteractionController.h"
#include "game/ship/walls/ForFix.h"

DESCRIBE(OnEnableAddToObiektyInteractable, Dystans, myFunction, PrzyciagajGracza, DystansPrzyciagania, PredkoscPrzyciagania, DystansZatrzymania, ProgInputu)

using Thing = OnEnableAddToObiektyInteractable;

static void AddOnce(std::vector<Ref<Thing>>& list, Thing* thing) {
    if (std::ranges::find(list, Ref<Thing>(thing)) == list.end()) list.emplace_back(thing);
}

void Thing::Subskrubuj() {
    // The fallback is stored, so Unsubskrubuj later erases from the same list that this one added
    // to.
    if (!myFunction) myFunction = MyFunction::Shared();
    if (myFunction) AddOnce(myFunction->ObiektyInteractable, this);
}

void Thing::Unsubskrubuj() {
    if (myFunction) std::erase(myFunction->ObiektyInteractable, this);
}

void Thing::ConfigurePlayerAttraction(bool enabled, float range, float speed, float stopDistance, float inputThreshold) {
    PrzyciagajGracza = enabled;
    DystansPrzyciagania = std::max(range, 0.0f);
    PredkoscPrzyciagania = std::max(speed, 0.0f);
    DystansZatrzymania = std::max(stopDistance, 0.0f);
    ProgInputu = Clamp(inputThreshold, 0.01f, 0.5f);
    // While it is switched off just the values change; OnEnable lists it with them later.
    if (ActiveAndEnabled()) ListAttraction();
}

void Thing::ListAttraction() {
    if (PrzyciagajGracza) AddOnce(PlayerAttractors, this);
    else std::erase(PlayerAttractors, this);
}

void Thing::OnEnable() {
    Subskrubuj();
    ListAttraction();
}

void Thing::OnDisable() {
    std::erase(PlayerAttractors, this);
    Unsubskrubuj();
}

bool Thing::TryGetClosestPlayerAttractor(Vector2 playerPosition, Vector2& targetPosition, float& speed, float& stopDistance, float& inputThreshold) {
    targetPosition = {};
    speed = stopDistance = 0;
    inputThreshold = 0.1f;
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (!eye || !eye->SprawdzajWUpdateCzyCoWidzi) return false;
    // Empty references have to go first, as the loop dereferences each entry.
    std::erase(PlayerAttractors, nullptr);
    const Thing* nearest = nullptr;
    constexpr float Beside = 1.5f;   // world units; from farther aside a hole only holds whom it can be welded by: he stays where he was left
    float best = Infinity;
    for (size_t i = PlayerAttractors.size(); i-- > 0;) {   // of two as near the newer one
        const Ref<Thing>& one = PlayerAttractors[i];
        const Vector2 place = one->object->Position().XY();
        const float distance = Distance(place, playerPosition);
        // With Dystans 2, a hole 2.2 away is skipped if 1.8 of that is sideways, but stays in the
        // running if it is 1.0.
        if (one->object->Get<ForFix>() && distance > one->Dystans && std::fabs(place.x - playerPosition.x) > Beside) continue;
        if (!one->PrzyciagajGracza || distance > one->DystansPrzyciagania || distance >= best) continue;
        if (std::ranges::find(eye->TeKtoreWidzi, one) == eye->TeKtoreWidzi.end()) continue;
        best = distance;
        nearest = one.get();
    }
    if (!nearest) return false;
    targetPosition = nearest->object->Position().XY();
    speed = nearest->PredkoscPrzyciagania;
    stopDistance = nearest->DystansZatrzymania;
    const Ref<ForFix> hole = nearest->object->Get<ForFix>();
    // Without a hole, place equals playerPosition and the thing itself remains the target. A stop
    // distance of 0 lets him reach the point that SeenFrom gave instead of halting short of it.
    if (const Vector2 place = hole ? hole->SeenFrom(playerPosition) : playerPosition; place != playerPosition) {
        targetPosition = place;   // first he steps out of the door
        stopDistance = 0;
    }
    inputThreshold = nearest->ProgInputu;
    // The result decides, not the outputs: at speed 0 they are filled in and it still says false.
    return speed > 0;
}
