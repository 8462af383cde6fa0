#include "game/items/perks/TameCloud.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"
#include "game/save/MyFunction.h"

DESCRIBE(TameCloud, MyFunction, Bolt, Range, Above, Pause)

void TameCloud::OnEnable() {
    rest = Pause;
    Bolt->SetActive(false);
}

Ref<Object> TameCloud::Target(Vector2 captain) const {
    Ref<Object> nearest;
    float best = Range;
    for (const Ref<Object>& enemy : MyFunction->EnemyList) {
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
    constexpr float Flash = 0.25f, TooFar = 25;   // s it is seen; world units: he went through a teleport
    const Vector3 beside(-1.8f, 2.4f + 0.2f * std::sin(Time::Now() * 2));
    rest -= Time::Delta();
    if (Bolt->Active()) return Bolt->SetActive(rest > Pause - Flash);
    const Ref<Object> target = Target(player->Position().XY());
    const Vector3 place = target ? target->Position() + Vector3(0, Above) : player->Position() + beside;
    const bool late = Distance(place, object->Position()) > TooFar;
    object->SetPosition(late ? place : Lerp(object->Position(), place, std::min(1.0f, 5 * Time::Delta())));
    if (!target || rest > 0 || Distance(place, object->Position()) > 1) return;
    Bolt->SetActive(true);
    rest = Pause;
}
