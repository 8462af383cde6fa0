#include "game/places/view/PlaceView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/places/view/BoundryControll.h"

DESCRIBE(PlaceView, left, right, bottom, top, height, clearOfControls)

static Ref<CameraBoundaries> Limits() {
    Ref<Camera> camera = Camera::Main();
    return camera ? camera->object->Get<CameraBoundaries>() : nullptr;
}

void PlaceView::OnEnable() {
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    Vector3 here = object->Position();
    if (left != right || bottom != top) {   // none are left of the place before
        limits->useLeft = limits->useRight = left != right;
        limits->useBottom = limits->useTop = bottom != top;
    }
    limits->left = here.x + left;
    limits->right = here.x + right;
    limits->top = here.y + top;
    ShowHeight();
    CloseField();
    Actions::OnGameIsBegin.Add(this, &PlaceView::CloseField);   // whoever comes finds the field open
}

void PlaceView::Update() {
    if (upright != Screen::Upright()) ShowHeight();
    Rise();
    if (clearOfControls) ShowBeyondEdges();
}

void PlaceView::ShowBeyondEdges() {
    constexpr Vector2 Thumbs(0.15f, 0.2f), Weapons(0.12f, 0);   // parts of the view that they cover
    if (Ref<CameraBoundaries> limits = Limits()) limits->beyond = ControlSystemManager::UsesTouch() ? Thumbs : Weapons;
}

void PlaceView::Rise() {
    constexpr float Lag = 0.4f;   // s
    const Ref<CameraRig> rig = Camera::Main() ? Camera::Main()->object->Get<CameraRig>() : nullptr;
    if (!rig) return;
    const float before = raised;
    raised = SmoothDamp(raised, upright ? ClearOfThumbs(*rig) : ClearOfBars(*rig), rising, Lag, Time::Delta());
    rig->offsetY += raised - before;
}

// Thumbs hide more of an upright picture than the bars at its top: he sees as far down as up between them.
float PlaceView::ClearOfThumbs(const CameraRig& rig) {
    constexpr float Lower = 0.08f;   // part of the height
    return -Lower * rig.ScreenSize().y;
}

// Who digs below his lander sees it under them, until he is too deep.
float PlaceView::ClearOfBars(const CameraRig& rig) const {
    constexpr float Bars = 0.15f, Most = 0.17f;   // parts of the height
    constexpr float Roof = 2.2f, Fades = 4;       // world units above its middle, and beside the view
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    if (!clearOfControls || !lander || !lander->Active()) return 0;
    const Vector2 view = rig.ScreenSize(), from = lander->Position().XY() - rig.Wanted() + Vector2(0, raised);
    const float hidden = from.y + Roof - view.y * (0.5f - Bars), most = view.y * Most;
    const float near = Clamp01((view.x / 2 + Fades - std::fabs(from.x)) / Fades);
    return near * Clamp(std::min(hidden, 2 * most - hidden), 0.0f, most);
}

float PlaceView::UprightScale() { return Screen::Upright() ? 2 : 1; }

void PlaceView::ShowHeight() {
    upright = Screen::Upright();
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    constexpr float ForThumbs = 0.2f;   // of the height, below the place: they would lie over the deepest caves
    if (bottom != top) limits->bottom = object->Position().y + bottom - (upright ? height * ForThumbs : 0);
    if (height > 0) Show(height);
}

void PlaceView::Show(float height) {
    Ref<Camera> camera = Camera::Main();
    Ref<CameraRig> rig = camera ? camera->object->Get<CameraRig>() : nullptr;
    if (!rig) return;
    rig->SetHalfHeight(height / 2 * UprightScale());
    rig->ResetStartScreenSize(rig->ScreenSize());
    Ref<CameraZoomToFit> fit = rig->object->Get<CameraZoomToFit>();
    if (!fit) return;
    constexpr float Widest = 1.3f;   // times; on a phone he is small enough then
    fit->most = std::min(height, rig->HalfHeight() * Widest);
    fit->smoothness = 0.6f;   // he may have left his ship during an attack, which slows it
    fit->ResetSize();
}

void PlaceView::CloseField() {
    if (left == right) return;
    constexpr float Far = 1000;   // world units: where there is no limit
    const float low = bottom == top ? -Far : bottom, high = bottom == top ? Far : top;
    Vector3 here = object->Position();
    Vector3 centre = here + Vector3(left + right, low + high) / 2;
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(centre, here.y + high, here.y + low, here.x + left, here.x + right);
}

void PlaceView::OnDisable() {
    Actions::OnGameIsBegin.Remove(this, &PlaceView::CloseField);
    Ref<CameraBoundaries> limits = Engine::Playing() && Camera::Main() ? Limits() : nullptr;
    if (limits) limits->beyond = {};
    if (limits && raised != 0) limits->object->Get<CameraRig>()->offsetY -= std::exchange(raised, 0.0f);
    if (limits && left != right) limits->useLeft = limits->useRight = limits->useBottom = limits->useTop = false;
    if (limits && left != right && BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
}
