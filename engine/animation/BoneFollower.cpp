/*
 * Places its object from a named bone whenever the skeleton raises afterWorldPose, with the hook
 * held from OnEnable to OnDisable. A bone that isn't found leaves the object where it is.
 */
#include "engine/animation/BoneFollower.h"

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"

DESCRIBE(BoneFollower, bone, offset, angle, rotates)

void BoneFollower::OnEnable() {
    skeleton = object->GetAbove<Skeleton>(true);
    if (!skeleton) return;
    skeleton->afterWorldPose.Add(this, &BoneFollower::Follow);
    // Once at once, or the object would stay at its old place until the next pose.
    Follow(*skeleton);
}

void BoneFollower::OnDisable() {
    if (skeleton) skeleton->afterWorldPose.Remove(this, &BoneFollower::Follow);
}

void BoneFollower::Follow(Skeleton& from) {
    const Bone* followed = from.FindBone(bone);
    if (!followed) return;
    Vector2 place = followed->position + followed->right * offset.x + followed->up * offset.y;
    object->SetPosition(from.object->PointToWorld(Vector3(place)));
    if (rotates) object->SetRotation(from.object->Rotation() * Quaternion::Euler({0, 0, followed->Rotation() + angle}));
}
