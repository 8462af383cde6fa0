/*
 * Tells the object under a fresh click or touch that it was pressed, unless the interface covers
 * that place. Cameras are asked from the topmost down, and the first one with a collider there
 * ends the search.
 */
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"

namespace {

bool Pressed(Vector2& screen) {
    screen = Input::Pointer();
    // The mouse goes before touches, and of the touches the first that began counts.
    if (Input::WentDown(MouseButton::Left)) return true;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != TouchPhase::Began) continue;
        screen = touch.position;
        return true;
    }
    return false;
}

}

void Physics::TellPresses() {
    Vector2 screen;
    if (!Pressed(screen) || EventSystem::IsOverInterface(screen)) return;
    // The last camera draws on top.
    std::vector<Ref<Camera>> cameras = Camera::All();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        // The camera's layers become the filter, so it cannot press what it leaves out.
        Ref<Collider> front = FrontAt((*camera)->ScreenToPlane(screen), (*camera)->layers);
        if (!front) continue;
        front->object->Notify(Callback::OnPress);
        return;
    }
}
