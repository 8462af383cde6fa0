/*
 * Moves backdrop layers with the camera. Start records where the layer and camera are, and the
 * per-frame or physics step then sets the local position from that start plus a share of the
 * camera's way. Positions are computed afresh each time, so no error builds up, but other changes
 * to the layer's local position are overwritten.
 */
#include "game/scenery/Parallaxa.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/common/MyFunction.h"

DESCRIBE(Parallaxa, MyFunctionSkr, Cam, ParallaxEffect, ParlaaxEffectY, StartLocalPos, CameraPositionOrigin, startCamPosition)
DESCRIBE(Parallaxa_new, MyFunctionSkr, Cam, ParallaxEffect, ParlaaxEffectY, StartLocalPos, StartParentPos, startCamPosition)
DESCRIBE(ParallaxBackgroundPositioner, backgroundObject, targetXPostion, MyFunctionSkr, mainCamere, screenWithInWorldUnits, ParallaxaSkr, Set)

static Ref<Object> FindCamera(const Ref<MyFunction>& blackboard) {
    // The rig's object is preferred to the main camera's own, but only once a main camera exists.
    if (blackboard && Camera::Main()) {
        if (Ref<CameraRig> rig = blackboard->CameraRig()) return rig->object;
    }
    Ref<Camera> camera = Camera::Main();
    return camera ? camera->object : nullptr;
}

// Solves the layer's movement for a point on it, with the camera origin at 0. For world 10, share
// 0.5 and start 2 the result is 3: the layer then stands at 10 * 0.5 + 2 = 7, and 7 + 3 = 10.
static Vector3 Adjusted(Vector3 world, float x, float y, Vector3 start) { return {world.x * (1 - x) - start.x, world.y * (1 - y) - start.y, -start.z}; }

// A place is started before its layers are.
void Parallaxa::OnCreate() {
    if (!Cam) Cam = FindCamera(MyFunctionSkr);
}

void Parallaxa::Start() {
    // Tried again for a camera that did not exist yet in OnCreate.
    if (!Cam) Cam = FindCamera(MyFunctionSkr);
    StartLocalPos = object->LocalPosition();
    if (Cam) startCamPosition = Cam->Position();
}

void Parallaxa::LateUpdate() {
    if (!Cam) return;
    Vector3 way = Cam->Position() - CameraPositionOrigin;
    // With a share of 0.8, a camera that went 10 moves the layer 8, so it slides back 2 on the
    // screen.
    object->SetLocalPosition({way.x * ParallaxEffect + StartLocalPos.x, way.y * ParlaaxEffectY + StartLocalPos.y, StartLocalPos.z});
}

Vector3 Parallaxa::GetAdjustedPosition(Vector3 world) const { return Adjusted(world, ParallaxEffect, ParlaaxEffectY, StartLocalPos); }

void Parallaxa_new::Start() {
    if (!Cam) Cam = FindCamera(MyFunctionSkr);
    StartLocalPos = object->LocalPosition();
    if (Ref<Object> parent = object->Parent()) StartParentPos = parent->Position();
    if (Cam) startCamPosition = Cam->Position();
}

void Parallaxa_new::PhysicsStep() {
    if (!Cam) return;
    Ref<Object> parent = object->Parent();
    // The parent already carries the layer along, so its way is taken off: camera 10 and parent 4
    // leave 6.
    Vector3 way = Cam->Position() - startCamPosition - ((parent ? parent->Position() : Vector3()) - StartParentPos);
    object->SetLocalPosition({way.x * ParallaxEffect + StartLocalPos.x, way.y * ParlaaxEffectY + StartLocalPos.y, StartLocalPos.z});
}

Vector3 Parallaxa_new::GetAdjustedPosition(Vector3 world) const { return Adjusted(world, ParallaxEffect, ParlaaxEffectY, StartLocalPos); }

void ParallaxBackgroundPositioner::Set() {
    Vector3 position = backgroundObject->Position();
    targetXPostion = position.x;
    mainCamere = MyFunctionSkr->WorldCamera();
    screenWithInWorldUnits = mainCamere->ShownSize().x;
    float half = backgroundObject->Get<Renderer>()->WorldBounds().extents.x;
    // Puts the right edge at the left edge of a view centred on the scaled target. For x 20, share
    // 0.5, width 16 and half 3 the centre is -1, the right edge 2. Each call starts from the
    // current position, so a second one shifts it again.
    position.x = targetXPostion * ParallaxaSkr->ParallaxEffect - screenWithInWorldUnits * 0.5f - half;
    backgroundObject->SetPosition(position);
}
