#pragma once

#include <string>
#include <vector>

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/math/Rect.h"
#include "engine/physics/Physics.h"
#include "game/common/Values.h"

class Animator;
class AudioEvent_;
class Body;
class BehaviourTree;

// What the minds of enemies have in common. Their trees stand in content/data/Minds; the tasks in this folder are their
// leaves. A field that several tasks of a tree name alike is bound to one variable of it: "Kierunek": "$Kierunek".
//
// `Kierunek` is where an enemy looks and walks: 1 to the right, -1 to the left. Its figure hangs below a container, `Kontener`,
// that is turned half round for 1: figures are drawn to look left.

using Shared_Animator = TreeValue<Ref<Animator>>;
using Shared_AudioEvent_ = TreeValue<Ref<AudioEvent_>>;
using Shared_LayerMask = TreeValue<LayerMask>;
using Shared_Rigidbody2D = TreeValue<Ref<Body>>;
using Shared_Vector3Var = TreeValue<Ref<Vector3Var>>;   // one place that somebody keeps up to date: the captain's
using Shared_Object = TreeValue<Ref<Object>>;
using Shared_Objects = TreeValue<std::vector<Ref<Object>>>;

// Lets scenes and events switch a variable of a tree.
class ChangeVariableInBehTree : public Component {
public:
    Ref<BehaviourTree> tree;
    std::string BoolName;
    void SetSharedBool(bool value);
};

namespace Minds {

// Turns the container to this side; its other angles stay. In its own space or in the world.
void TurnLocal(const Ref<Object>& container, int side);
void TurnWorld(const Ref<Object>& container, int side, bool keepsZ = false);

float AngleTo(Vector3 from, Vector3 to);      // degrees, 0 to 360, counter-clockwise from the right
Vector3 Towards(Vector3 from, Vector3 to);    // of length 1; zero when both are one place
RayHit Look(const Object& eye, float distance, LayerMask layers);   // along its x axis
bool OnScreen(const Object& object);
Rect View(float more);                        // what the player sees of the world, and so many units around it

}
