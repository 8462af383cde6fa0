/*
 * Scales a figure for the place it is in and shifts only its picture, while the body on the parent
 * object stays put. OnCreate notes the original values, OnEnable chooses the place, and LateUpdate
 * probes for ceiling and walls from the body and eases the picture aside. The object must have a
 * parent.
 */
#include "game/ship/look/SizeAboard.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/interiors/doors/Walkway.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/ship/hub/MyShipPage.h"

DESCRIBE(SizeAboard, scale, height)

void SizeAboard::OnCreate() {
    // Noted before OnEnable changes scale and bar, so that both can be put back elsewhere.
    feet = object->LocalPosition().y;
    elsewhere = object->LocalScale();
    if (const Ref<Life> life = object->Parent()->Get<Life>()) barElsewhere = life->OfsetBar;
}

void SizeAboard::OnEnable() {
    constexpr float Gap = 0.35f;   // world units between helmet and life bar
    const bool aboard = MyShipPage::instance.Alive();
    amongPirates = !aboard && FindAny<Kosmos_ObcyStatekPiracki>();
    object->SetLocalScale(aboard ? Vector3(scale, scale, 1) : elsewhere);
    if (const Ref<Life> life = object->Parent()->Get<Life>()) life->OfsetBar = aboard ? feet + height + Gap : barElsewhere;
}

void SizeAboard::LateUpdate() {
    constexpr float Lag = 0.08f, HalfAHelmet = 0.78f, Lamp = 0.12f;   // s, world units
    if (!MyShipPage::instance && !amongPirates) return;
    static const ContactFilter Hull(Layers::Mask({"23-KolStatku"}), false), PirateHull(Layers::Mask({"19_WallPlatform"}), false);
    const ContactFilter& walls = amongPirates ? PirateHull : Hull;
    // The height is given at the enlarged scale. With an original scale of 1 it is 4.2 / 1.74 +
    // 0.12, about 2.53.
    const float tall = amongPirates ? height * elsewhere.y / scale + Lamp : height;
    const Vector2 body = object->Parent()->Position().XY();
    const RayHit floor = Physics::Ray(body, {0, -1}, tall, walls), ceiling = Physics::Ray(body, {0, 1}, tall, walls);
    Vector2 wanted;
    if (ceiling && !ceiling.collider->object->Get<Walkway>()) {
        const float above = floor ? floor.distance + feet : Infinity;   // from the floor to his feet
        // How far the helmet would stick into the ceiling. With feet at -1, tall 4.2 and a ceiling
        // 2.5 up, that is 0.7; he sinks by it only if his feet are more than 0.7 above the floor.
        const float hidden = tall + feet - ceiling.distance;
        if (hidden < above) wanted.y = -std::max(hidden, 0.0f);   // else he is in a doorway
    }
    if (amongPirates) {
        for (float side : {-1.0f, 1.0f}) {
            if (const RayHit wall = Physics::Ray(body, {side, 0}, HalfAHelmet, walls)) wanted.x -= side * (HalfAHelmet - wall.distance);
        }
    }
    aside = SmoothDamp(aside, wanted, drift, Lag, Time::Delta());
    object->SetLocalPosition({aside.x, feet + aside.y, object->LocalPosition().z});
}
