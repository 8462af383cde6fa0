/*
 * Trades the places of an enemy and the captain in one call, with a puff at both. The early
 * returns come before the first puff, so a refused swap changes nothing.
 */
#include "game/enemies/minds/roaming/Swaps.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(Swaps, Puff, Swap)

void Swaps::Swap() {
    constexpr Vector2 Captain{0.9f, 2.2f};   // world units: he is higher than it
    constexpr float Higher = 0.55f;           // his middle, above its
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || !captain->Active() || MyFunction::Shared()->PlayerIsDead) return;
    // Both positions are read before either body moves. From (3, 1) and (8, 2) the captain goes to
    // (3, 1.55) and this one to (8, 1.45).
    const Vector2 mine = object->Position().XY(), his = captain->Position().XY(), there = mine + Vector2(0, Higher);
    if (Physics::OverlapBox(there, Captain, 0, ContactFilter(OnLayer::Walls, false))) return;
    for (Vector2 place : {mine, his}) Puff->RozwalTo(Vector3(place, 0));
    captain->Get<Body>()->SetPosition(there);
    object->Get<Body>()->SetPosition(his - Vector2(0, Higher));
}
