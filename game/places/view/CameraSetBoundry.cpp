/*
 * Copies a place's edges to the camera's limits and to two walls, and lifts them again, at once or
 * over a second. It listens to the game's moments from OnEnable to OnDisable. The methods share
 * the tween `widening`: setting new edges kills it first, or a widening still under way would go
 * on moving them.
 */
#include "game/places/view/CameraSetBoundry.h"

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/places/Generowanie_Miejsca.h"

DESCRIBE(CameraSetBoundry, Generowanie_MiejscaSkr, BoundryBoxRight, BoundryBoxLeft, SetBoundry, WylaczAllBoundry, WylaczBoundryImidiatly)

static Ref<CameraBoundaries> Limits() {
    Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    return rig ? rig->object->Get<CameraBoundaries>() : nullptr;
}

static void Use(CameraBoundaries& limits, bool on) { limits.useLeft = limits.useRight = limits.useTop = limits.useBottom = on; }

void CameraSetBoundry::OnEnable() {
    if (!Generowanie_MiejscaSkr) Generowanie_MiejscaSkr = object->Get<Generowanie_Miejsca>();
    Actions::SetBoundry.Add(this, &CameraSetBoundry::SetBoundry);
    Actions::WylaczAllCameraBoundry.Add(this, &CameraSetBoundry::WylaczAllBoundry);
    Actions::WylaczBoundryImidiatly.Add(this, &CameraSetBoundry::WylaczBoundryImidiatly);
}

void CameraSetBoundry::OnDisable() {
    Actions::SetBoundry.Remove(this, &CameraSetBoundry::SetBoundry);
    Actions::WylaczAllCameraBoundry.Remove(this, &CameraSetBoundry::WylaczAllBoundry);
    Actions::WylaczBoundryImidiatly.Remove(this, &CameraSetBoundry::WylaczBoundryImidiatly);
    if (Engine::Playing() && Camera::Main()) WylaczBoundryImidiatly();   // the next place may have no edges
}

void CameraSetBoundry::ShowWalls(bool on) {
    for (const Ref<Object>& wall : {BoundryBoxRight, BoundryBoxLeft}) {
        if (wall) wall->SetActive(on);
    }
}

void CameraSetBoundry::SetBoundry() {
    widening.Kill();
    const Generowanie_Miejsca& place = *Generowanie_MiejscaSkr;
    ShowWalls(true);
    // Both walls take the bottom edge as their height and differ only in x. They are placed before
    // the camera is looked up, so they stand even if it has no limits.
    if (BoundryBoxRight) BoundryBoxRight->SetPosition({place.CamRightBoundry, place.CamBottomBoundry, 0});
    if (BoundryBoxLeft) BoundryBoxLeft->SetPosition({place.CamLeftBoundry, place.CamBottomBoundry, 0});
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    limits->left = place.CamLeftBoundry;
    limits->right = place.CamRightBoundry;
    limits->top = place.CamTopBoundry;
    limits->bottom = place.CamBottomBoundry;
    Use(*limits, true);
}

void CameraSetBoundry::WylaczAllBoundry() {
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    constexpr float Room = 10, Seconds = 1;   // world units on each side, s
    widening.Kill();
    widening = Tweens::Make(limits, Seconds, [](bool) {}, [limits, given = 0.0f](float way) mutable {
        // `given` remembers how far the tween had come, so each call adds just the difference. If
        // `way` goes from 0 to 0.25 and then to 0.6, the edges move out by 2.5, then by 3.5, and
        // by 10 in all once it reaches 1.
        float more = Room * (way - std::exchange(given, way));
        limits->left -= more;
        limits->right += more;
        limits->top += more;
        limits->bottom -= more;
    });
    // The limits stay in use while they widen, so the view is let go gradually; the end of the
    // tween switches them off.
    widening.OnComplete([limits] { Use(*limits, false); });
    // The walls don't wait for the tween: they go at once.
    ShowWalls(false);
}

void CameraSetBoundry::WylaczBoundryImidiatly() {
    Ref<CameraBoundaries> limits = Limits();
    if (!limits) return;
    widening.Kill();
    Use(*limits, false);
    ShowWalls(false);
}
