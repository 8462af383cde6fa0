/*
 * Fits a distant object to the screen: MoveTo and Start store the place meant for 16 by 9, and
 * LateUpdate works out the shown place from it whenever the aspect changes. When squeezed, its
 * depth also follows the main camera each frame.
 */
#include "game/sky/space/DrawnTogether.h"

#include <algorithm>
#include <utility>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"

DESCRIBE(DrawnTogether, squeezed, higher)

void DrawnTogether::MoveTo(Vector3 local) {
    object->SetLocalPosition(local);
    place = local.XY();
    // No screen has this aspect, so the next LateUpdate places the object anew.
    shownAspect = 0;
}

void DrawnTogether::Start() {
    MoveTo(object->LocalPosition());
    width = object->LocalScale().x;
    depth = object->LocalPosition().z;
}

void DrawnTogether::LateUpdate() {
    if (squeezed) KeepDistance();
    constexpr float Usual = 16 / 9.0f, Closest = 0.36f, Widest = 1.3f;
    if (std::exchange(shownAspect, Screen::Aspect()) == Screen::Aspect()) return;
    // An upright 9 by 16 gives 0.32, raised to 0.36: x = 10 becomes 3.6, and y gains 0.64 of
    // higher.
    const float share = Clamp(shownAspect / Usual, Closest, Widest);
    const Vector3 scale = object->LocalScale();
    object->SetLocalPosition({place.x * share, place.y + higher * std::max(1 - share, 0.0f), object->LocalPosition().z});
    if (squeezed) object->SetLocalScale({width * share, scale.y, scale.z});
}

// From a camera that draws back to show all of a large ship: else its edges come into the picture.
void DrawnTogether::KeepDistance() {
    constexpr float UsualCamera = -50;
    const Ref<Camera>& camera = Camera::Main();
    const Vector3 local = object->LocalPosition();
    // A camera at -80 moves it 30 back; one nearer than -50 leaves it at its depth.
    if (camera) object->SetLocalPosition({local.x, local.y, depth + std::min(camera->object->Position().z - UsualCamera, 0.0f)});
}
