/*
 * Overwrites or adds to one bone's local rotation in afterLocalPose, so that the bone points along
 * this object's x axis.
 */
#include "engine/animation/BoneTurner.h"

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"

DESCRIBE(BoneTurner, skeleton, bone, tip, angle, adds)

void BoneTurner::OnEnable() {
    // Kept apart from the authored field, so that OnDisable unhooks from the same skeleton even if
    // that field has changed since.
    hooked = skeleton ? skeleton : object->GetAbove<Skeleton>(true);
    if (hooked) hooked->afterLocalPose.Add(this, &BoneTurner::Turn);
}

void BoneTurner::OnDisable() {
    if (hooked) hooked->afterLocalPose.Remove(this, &BoneTurner::Turn);
}

void BoneTurner::Turn(Skeleton& figure) {
    Bone* turned = figure.FindBone(bone);
    if (!turned) return;
    float parents = 0;
    for (const Bone* above = turned->parent; above; above = above->parent) parents += above->local.rotation;
    float within = 0;   // from the bone's x axis to its tip
    if (Bone* end = tip.empty() ? nullptr : figure.FindBone(tip)) {
        const BonePose& way = figure.Setup(*end);
        within = AngleOf({way.x, way.y});
    }
    const Vector3 wanted = figure.object->ToWorld().Inverse().Vector(object->ToWorld().right);   // as the figure sees it
    // Local rotation counts from the parent, so the parents' sum comes off. Wanted 90, parents 30,
    // within 10: the bone gets 50, and its tip lies at 30 + 50 + 10 = 90.
    turned->local.rotation = (adds ? turned->local.rotation : 0) + AngleOf(wanted.XY()) + angle - within - parents;
}
