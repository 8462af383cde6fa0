#include "game/ship/look/SizeAboard.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/ship/hub/MyShipPage.h"

DESCRIBE(SizeAboard, scale, height)

void SizeAboard::OnCreate() {
    feet = object->LocalPosition().y;
    elsewhere = object->LocalScale();
    if (const Ref<Life> life = object->Parent()->Get<Life>()) barElsewhere = life->OfsetBar;
}

void SizeAboard::OnEnable() {
    constexpr float Gap = 0.35f;   // world units between helmet and life bar
    const bool aboard = MyShipPage::instance.Alive();
    object->SetLocalScale(aboard ? Vector3(scale, scale, 1) : elsewhere);
    if (const Ref<Life> life = object->Parent()->Get<Life>()) life->OfsetBar = aboard ? feet + height + Gap : barElsewhere;
}

void SizeAboard::LateUpdate() {
    constexpr float Lag = 0.08f;   // s
    if (!MyShipPage::instance) return;
    static const ContactFilter Walls(Layers::Mask({"23-KolStatku"}), false);
    const Vector2 body = object->Parent()->Position().XY();
    const RayHit floor = Physics::Ray(body, {0, -1}, height, Walls), ceiling = Physics::Ray(body, {0, 1}, height, Walls);
    float wanted = 0;
    if (ceiling) {
        const float above = floor ? floor.distance + feet : Infinity;   // from the floor to his feet
        const float hidden = height + feet - ceiling.distance;
        if (hidden < above) wanted = std::max(hidden, 0.0f);   // else he is in a doorway
    }
    lowered = SmoothDamp(lowered, wanted, sinking, Lag, Time::Delta());
    Vector3 place = object->LocalPosition();
    place.y = feet - lowered;
    object->SetLocalPosition(place);
}
