#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class MyFunction;

// A layer of the backdrop: follows the camera by a share of its way, so that it seems far away (1: it keeps its place on
// the screen).
class Parallaxa : public Component {
public:
    static constexpr int Order = -500;    // right after the camera has moved

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> Cam;                      // none: the camera rig's object
    float ParallaxEffect = 0, ParlaaxEffectY = 0;
    Vector3 StartLocalPos;                // where the layer began
    Vector3 CameraPositionOrigin;         // where the camera is when the layer sits there
    Vector3 startCamPosition;

    // The place on this layer that is seen at the world position when the camera looks at it.
    Vector3 GetAdjustedPosition(Vector3 world) const;

    void OnCreate();
    void Start();
    void LateUpdate();
};

// The same by the way the camera went since the start; what the parent went is taken off.
class Parallaxa_new : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> Cam;
    float ParallaxEffect = 0, ParlaaxEffectY = 0;
    Vector3 StartLocalPos, StartParentPos, startCamPosition;

    Vector3 GetAdjustedPosition(Vector3 world) const;

    void Start();
    void PhysicsStep();
};

// Puts a background beside the screen once, as far as its layer asks.
class ParallaxBackgroundPositioner : public Component {
public:
    Ref<Object> backgroundObject;
    float targetXPostion = 0;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Camera> mainCamere;
    float screenWithInWorldUnits = 0;
    Ref<Parallaxa> ParallaxaSkr;
    void Set();
};
