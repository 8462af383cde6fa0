/*
 * Small helpers that tasks share: they turn a figure's container to a side, measure angles and
 * directions, look along a ray and ask what the camera shows. A component beside them writes a
 * bool into a tree's variable by name.
 */
#include "game/enemies/minds/Conventions.h"

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/common/MyFunction.h"

DESCRIBE(ChangeVariableInBehTree, tree, BoolName, SetSharedBool)

void ChangeVariableInBehTree::SetSharedBool(bool value) { tree->SetValue(BoolName, value); }

namespace Minds {

static float Turn(int side) { return side > 0 ? 180.0f : 0.0f; }

void TurnLocal(const Ref<Object>& container, int side) {
    Vector3 angles = container->LocalEulerAngles();
    container->SetLocalEulerAngles({angles.x, Turn(side), angles.z});
}

void TurnWorld(const Ref<Object>& container, int side, bool keepsZ) {
    // Unlike TurnLocal this clears x, and z too unless it is kept, so a tilted container is set
    // upright.
    container->SetEulerAngles({0, Turn(side), keepsZ ? container->EulerAngles().z : 0});
}

float AngleTo(Vector3 from, Vector3 to) {
    float angle = AngleOf((to - from).XY());
    // Straight down comes as -90 and leaves as 270.
    return angle < 0 ? angle + 360 : angle;
}

Vector3 Towards(Vector3 from, Vector3 to) {
    Vector3 way = to - from;
    float length = way.Length();
    return length < 1e-5f ? Vector3() : way * (1 / length);
}

RayHit Look(const Object& eye, float distance, LayerMask layers) { return Physics::Ray(const_cast<Object&>(eye).Position().XY(), eye.Right().XY(), distance, ContactFilter(layers, false)); }
bool OnScreen(const Object& object) { return MyFunction::Shared()->CzyWKamerze(const_cast<Object&>(object).Position()); }
Rect View(float more) {
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    // Without a camera the margin is laid around an empty default Rect.
    const Rect view = camera ? camera->ShownRect() : Rect();
    return Rect::FromCorners(view.Min() - Vector2(more, more), view.Max() + Vector2(more, more));
}

}
