/*
 * Rescales its object in each LateUpdate by the height that the main camera shows, so that it
 * keeps a least share of the view.
 */
#include "game/interaction/GrowsWithTheView.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"

DESCRIBE(GrowsWithTheView, share)

void GrowsWithTheView::LateUpdate() {
    const float least = Engine::IsPhone() ? share : share / 2;   // a mouse hits smaller things
    const float shorterSide = std::min(1.0f, Screen::Aspect());
    // A share of 0.085 on a wide phone screen with a half height of 10 gives 1.7; at 5 it stays 1.
    if (Ref<Camera> camera = Camera::Main()) object->SetLocalScale(std::max(1.0f, least * shorterSide * 2 * camera->ShownHalfHeight()));
}
