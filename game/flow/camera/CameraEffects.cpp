/*
 * Fits the 2D camera's view to the main camera's distance, and fades a post-processing volume by
 * tweening its weight. Both directions of the fade share one tween and also switch the
 * GameMenager's post-processing camera.
 */
#include "game/flow/camera/CameraEffects.h"

#include <cmath>

#include "engine/Engine.h"
#include "engine/animation/Animator.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/PostVolume.h"
#include "game/common/Actions.h"
#include "game/flow/GameMenager.h"

DESCRIBE(FixCameraLight2d, MainKam, cam2D, Mnoznik, FixCam2dIsHome)
DESCRIBE(PostProcesingVolumeOnOff, PostProcessVolume, DuratoionOn, DuratoionOff, On, Off)
DESCRIBE(KameraPostProcessingDisable, Kam)

void FixCameraLight2d::LateUpdate() {
    // At z = -27 and 2.7 the half height is 10; at 2 it would be 13.5. A factor of zero or less
    // leaves it unchanged, which avoids dividing by zero.
    if (MainKam && cam2D && Mnoznik > 0) cam2D->halfHeight = std::fabs(MainKam->Position().z) / Mnoznik;
}

static void SwitchPostCamera(bool on) {
    if (GameMenager::instance && GameMenager::instance->CameraPosrPoc_Disable) GameMenager::instance->CameraPosrPoc_Disable->SetActive(on);
}

void PostProcesingVolumeOnOff::On() {
    // A fade-out still running ends here, and its end switches the object off. That has to happen
    // before the object is switched on below.
    _tween.Complete();
    Log::Message("Off On " + object->name, this);
    SwitchPostCamera(true);
    PostProcessVolume->weight = 0;
    PostProcessVolume->object->SetActive(true);
    _tween = Tweens::To(PostProcessVolume, PostProcessVolume->weight, 1, DuratoionOn);
}

void PostProcesingVolumeOnOff::Off() {
    Log::Message("Off " + object->name, this);
    SwitchPostCamera(false);
    if (!Engine::Playing() || !PostProcessVolume) return _tween.Kill();
    _tween.Complete();
    // Holds the volume itself, not this component, and tests it again because it may be gone when
    // the fade ends.
    _tween = Tweens::To(PostProcessVolume, PostProcessVolume->weight, 0, DuratoionOff).OnComplete([volume = PostProcessVolume] {
        if (volume) volume->object->SetActive(false);
    });
}

void KameraPostProcessingDisable::KameraPostProcessing(bool wlacz) { Kam->SetActive(wlacz); }
void KameraPostProcessingDisable::OnEnable() { Actions::KameraPostProcessing.Add(this, &KameraPostProcessingDisable::KameraPostProcessing); }
void KameraPostProcessingDisable::OnDisable() { Actions::KameraPostProcessing.Remove(this, &KameraPostProcessingDisable::KameraPostProcessing); }
