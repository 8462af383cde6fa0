/*
 * Moves a cloud above the nearest active enemy within range of the captain, or beside him if there
 * is none, and switches a bolt on once it is in place. One timer serves both the flash and the
 * pause between strokes. While the bolt is on, the cloud stays where it is.
 */
#include "game/items/perks/TameCloud.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/items/perks/Follower.h"

DESCRIBE(TameCloud, MyFunction, Bolt, Range, Above, Pause)

void TameCloud::OnEnable() {
    // Counted before it joins the list itself: the first cloud gets 0, the third 3.6.
    aside = 1.8f * static_cast<float>(Present.size());
    Listed::OnEnable();
    rest = Pause;
    Bolt->SetActive(false);
}

Ref<Object> TameCloud::Target(Vector2 captain) const {
    Ref<Object> nearest;
    float best = Range;
    for (const Ref<Object>& enemy : MyFunction->EnemyList) {
        // An empty or inactive enemy is given the full range as its distance, which the next line
        // rejects, as it does one exactly at the limit.
        const float distance = enemy && enemy->Active() ? Distance(enemy->Position().XY(), captain) : Range;
        if (distance >= best) continue;
        nearest = enemy;
        best = distance;
    }
    return nearest;
}

void TameCloud::Update() {
    const Ref<Object>& player = MyFunction->Player;
    if (!player) return;
    constexpr float Flash = 0.25f;   // s it is seen
    const Vector3 beside(-1.8f - aside, 2.4f + 0.2f * std::sin(Time::Now() * 2));
    rest -= Time::Delta();
    // With a pause of 1.3 the bolt goes out when the timer has fallen to 1.05.
    if (Bolt->Active()) return Bolt->SetActive(rest > Pause - Flash);
    const Ref<Object> target = Target(player->Position().XY());
    const Vector3 place = target ? target->Position() + Vector3(0, Above) : player->Position() + beside;
    DriftTo(*object, place, 5);
    if (!target || rest > 0 || Distance(place, object->Position()) > 1) return;
    Bolt->SetActive(true);
    rest = Pause;
}
