/*
 * Keeps a companion near the captain, either drifting to a bobbing place beside him or sitting on
 * him and turning.
 */
#include "game/items/perks/Follower.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"

DESCRIBE(Follower, Place, Turns)

void DriftTo(Object& companion, Vector3 place, float pace) {
    constexpr float TooFar = 25;   // world units
    const bool late = Distance(place, companion.Position()) > TooFar;
    // At pace 4 and 0.02 s it covers 0.08 of what is left, so it slows down as it comes near.
    companion.SetPosition(late ? place : Lerp(companion.Position(), place, std::min(1.0f, pace * Time::Delta())));
}

void Follower::Update() {
    const Ref<Object>& player = MyFunction::Shared()->Player;
    if (!player) return;
    const Vector3 captain = player->Position();
    if (Turns != 0) {
        object->SetPosition(captain);
        return object->SetAngle(object->Angle() + Turns * Time::Delta());
    }
    // The side is read anew each frame from where it is, so it changes sides only when he has
    // passed it.
    const float side = object->Position().x < captain.x ? -1.0f : 1.0f;
    DriftTo(*object, captain + Vector3(side * Place.x, Place.y + 0.15f * std::sin(Time::Now() * 3)), 4);
}
