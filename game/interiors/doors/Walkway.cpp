#include "game/interiors/doors/Walkway.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/common/MyFunction.h"

DESCRIBE(Walkway)

void Walkway::Update() {
    constexpr float Meant = 0.25f, Touching = 0.15f;   // s; units between his soles and it
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<UfoControll> hero = captain ? captain->Get<UfoControll>() : nullptr;
    const Ref<Collider> body = hero ? captain->Get<Collider>() : nullptr, floor = object->Get<Collider>();
    if (!body) return;
    const Bounds his = body->GetBounds(), own = floor->GetBounds();
    const Vector2 push = hero->Push();
    const float feet = his.Min().y - own.Max().y;
    const bool here = std::fabs(his.center.x - own.center.x) < own.extents.x + his.extents.x, below = his.center.y < own.center.y;
    const bool stands = feet < Touching && his.center.y > own.Max().y;   // at its end his round sole sinks lower
    const bool down = here && stands && push.y < -0.4f && std::fabs(push.x) < -1.3f * push.y;   // halfway aside, too: a wall may hold him there
    pressed = down ? pressed + Time::Delta() : 0;
    const bool within = here && feet < -Touching && his.Max().y > own.Min().y;
    const bool up = below && push.y > std::max(0.3f, std::fabs(push.x) / 2);   // not who only pushes against a wall
    const bool now = pressed > Meant || (here && up) || (passes && within);
    if (std::exchange(passes, now) != now) Physics::Ignore(*floor, *body, now);
}
