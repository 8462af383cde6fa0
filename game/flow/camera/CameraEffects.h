#pragma once

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class Camera;
class PostVolume;

// Keeps the lighting camera as large as the main one's view.
class FixCameraLight2d : public Component {
public:
    static constexpr int Order = 500;
    Ref<Object> MainKam;
    Ref<Camera> cam2D;
    float Mnoznik = 2.7f;              // the main camera's distance for each unit of half height
    void FixCam2dIsHome(bool IsHome) { Mnoznik = IsHome ? 2 : 2.7f; }
    void OnEnable() { LateUpdate(); }
    void LateUpdate();
};

// Fades a post-processing volume in and out; its object is off while it is out.
class PostProcesingVolumeOnOff : public Component {
public:
    Ref<PostVolume> PostProcessVolume;
    float DuratoionOn = 0.5f, DuratoionOff = 0.5f;   // s
    void On();
    void Off();

private:
    Tween _tween;
};

// A camera that is on while the game asks for the post-processing camera.
class KameraPostProcessingDisable : public Component {
public:
    Ref<Object> Kam;
    void KameraPostProcessing(bool wlacz);
    void OnEnable();
    void OnDisable();
};
