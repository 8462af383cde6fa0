#include "game/sky/space/DrawnTogether.h"

#include <algorithm>
#include <utility>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/window/Screen.h"

DESCRIBE(DrawnTogether, squeezed, higher)

void DrawnTogether::MoveTo(Vector3 local) {
    object->SetLocalPosition(local);
    place = local.XY();
    shownAspect = 0;
}

void DrawnTogether::Start() {
    MoveTo(object->LocalPosition());
    width = object->LocalScale().x;
}

void DrawnTogether::LateUpdate() {
    constexpr float Usual = 16 / 9.0f, Closest = 0.36f, Widest = 1.3f;
    if (std::exchange(shownAspect, Screen::Aspect()) == Screen::Aspect()) return;
    const float share = Clamp(shownAspect / Usual, Closest, Widest);
    const Vector3 scale = object->LocalScale();
    object->SetLocalPosition({place.x * share, place.y + higher * std::max(1 - share, 0.0f), object->LocalPosition().z});
    if (squeezed) object->SetLocalScale({width * share, scale.y, scale.z});
}
