#pragma once

#include "engine/input/VirtualMouse.h"
#include "engine/object/Component.h"
#include "game/common/ControlType.h"

class Camera;
class Canvas;
class Picture;
class RectTransform;
class SpriteRenderer;

// The game's own mouse pointer while a place is played with keyboard and mouse. It is an object of the world, shown over
// everything; the system's pointer hides meanwhile.
class MyMousePointer : public Component {
public:
    static constexpr int PointerSortingOrder = 32767;
    static inline Ref<MyMousePointer> instance;

    Ref<Object> pointerPrefab;      // made when there is no pointer
    Ref<Object> pointerTransform;
    VirtualMouse mouse;
    Ref<Camera> mainCamera;
    bool hideHardwarePointer = true;
    bool clampToScreen = true;
    float smooth = 0;               // part of the way it covers in a 60th of a second; 0: all
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Canvas> pointerOverlayCanvas;
    Ref<RectTransform> pointerOverlayRect;
    Ref<Picture> pointerOverlayImage;

    void ApplyCursorFor(ControlType control);

    void OnCreate() { instance = this; }
    void OnEnable();
    void Start();
    void LateUpdate();
    void OnDisable();

private:
    void OnChangeControls();
    void OnFocusChanged(bool focused);
    void MakeOverlay();
    void PlaceOverlay();
    Vector3 restScale{1, 1, 1};
};
