/*
 * Turns a barrel to the nearest enemy in plain view and fires at a set pace. One timer runs down
 * each frame, and a target is sought only when it is out. What the search finds also sets the next
 * wait: the full pause after a shot, a short one if nobody was seen. An escort that stands is held
 * on its ground every frame, whether it may fire or not.
 */
#include "game/items/perks/Escort.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/shots/FireBullet.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"

DESCRIBE(Escort, MyFunction, Look, Barrel, Gun, Range, Pause, Stands)

static LayerMask Walls() {
    static const LayerMask walls = Layers::Mask({"19_WallPlatform", "22-Ziemia", "23-KolStatku"});
    return walls;
}

// The nearest one that no wall hides.
Ref<Object> Escort::Target() const {
    std::vector<Ref<Object>> seen;
    for (const Ref<Object>& enemy : MyFunction->EnemyList) {
        if (enemy && enemy->Active()) EnemyAimPoints::AppendTargets(enemy, seen);
    }
    const Vector2 here = object->Position().XY();
    Ref<Object> nearest;
    float best = Range;
    for (const Ref<Object>& one : seen) {
        const float distance = Distance(one->Position().XY(), here);
        // The distance is tested first, so a line is cast only for one that would be the new
        // nearest. Since best starts at Range, a target at exactly that distance is left out.
        if (distance >= best || Physics::Line(here, one->Position().XY(), ContactFilter(Walls(), false))) continue;
        nearest = one;
        best = distance;
    }
    return nearest;
}

// Where it comes down: it doesn't slide off.
void Escort::Stand() {
    constexpr float Feet = 0.5f;   // world units below its middle
    const Ref<Body> body = object->Get<Body>();
    // Takes away sideways and upward speed but leaves the fall: (3, -2) becomes (0, -2), and (3,
    // 1) becomes (0, 0).
    if (body && Physics::OverlapCircle(object->Position().XY() - Vector2(0, Feet), 0.15f, ContactFilter(Walls(), false))) body->SetVelocity({0, std::min(body->Velocity().y, 0.0f)});
}

void Escort::Update() {
    if (Stands) Stand();
    if (Look) Look->SetAngle(0);
    rest -= Time::Delta();
    if (rest > 0) return;
    constexpr float LooksAgain = 0.2f;   // s
    const Ref<Object> target = Target();
    rest = target ? Pause : LooksAgain;
    if (!target) return;
    const float angle = AngleOf((target->Position() - Barrel->Position()).XY());
    Barrel->SetAngle(angle);
    // Past 90 degrees to either side the barrel would lie upside down, so it is mirrored: at 170
    // degrees it is, at 60 it isn't.
    Barrel->SetLocalScale({1, std::fabs(DeltaAngle(0, angle)) > 90 ? -1.0f : 1.0f, 1});
    Gun->Fire();
}
