/*
 * Fits the main camera to a rectangle given relative to this object: enabling sets the limits, the
 * shown height and the field of `BoundryControll`, and disabling switches them off again. `Update`
 * watches for the screen being turned, since the height and the lower limit depend on that.
 */
#include "game/places/PlaceView.h"

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/places/BoundryControll.h"

DESCRIBE(PlaceView, left, right, bottom, top, height)

static Ref<CameraBoundaries> Limits() {
    Ref<Camera> camera = Camera::Main();
    return camera ? camera->object->Get<CameraBoundaries>() : nullptr;
}

void PlaceView::OnEnable() {
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    Vector3 here = object->Position();
    // Equal edges mean no limit in that direction. The lower limit is missing here because
    // `ShowHeight` sets it.
    limits->useLeft = limits->useRight = left != right;
    limits->useBottom = limits->useTop = bottom != top;
    limits->left = here.x + left;
    limits->right = here.x + right;
    limits->top = here.y + top;
    ShowHeight();
    CloseField();
}

void PlaceView::Update() {
    if (upright != Screen::Upright()) ShowHeight();
}

float PlaceView::UprightScale() { return Screen::Upright() ? 1.6f : 1; }

void PlaceView::ShowHeight() {
    // Noted before the early return, so that `Update` calls this once per turn of the screen even
    // without a camera.
    upright = Screen::Upright();
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    constexpr float ForThumbs = 0.2f;   // of the height, below the place: they would lie over the deepest caves
    // With a height of 10 an upright screen may look 2 units deeper.
    limits->bottom = object->Position().y + bottom - (upright ? height * ForThumbs : 0);
    if (height > 0) Show(height);
}

void PlaceView::Show(float height) {
    Ref<Camera> camera = Camera::Main();
    Ref<CameraRig> rig = camera ? camera->object->Get<CameraRig>() : nullptr;
    if (!rig) return;
    // A height of 10 gives a half height of 5, or 8 on an upright screen.
    rig->SetHalfHeight(height / 2 * UprightScale());
    rig->ResetStartScreenSize(rig->ScreenSize());
    Ref<CameraZoomToFit> fit = rig->object->Get<CameraZoomToFit>();
    if (!fit) return;
    fit->most = height;   // twice what a lying screen shows
    fit->ResetSize();
}

void PlaceView::CloseField() {
    Vector3 here = object->Position();
    Vector3 centre = here + Vector3(left + right, bottom + top) / 2;
    // These are the plain edges, without the extra depth for thumbs.
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(centre, here.y + top, here.y + bottom, here.x + left, here.x + right);
}

void PlaceView::OnDisable() {
    Ref<CameraBoundaries> limits = Engine::Playing() ? Limits() : nullptr;
    if (limits) limits->useLeft = limits->useRight = limits->useBottom = limits->useTop = false;
    if (limits && BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
}
