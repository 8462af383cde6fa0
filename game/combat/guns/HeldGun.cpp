#include "game/combat/guns/HeldGun.h"

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"

DESCRIBE(HeldGun, holder, picture, figure, arm, hand, recoil, Kick)

void HeldGun::OnEnable() {
    place = picture->object->LocalPosition();
    picture->SetEnabled(false);
    if (figure) figure->afterLocalPose.Add(this, &HeldGun::StretchArm);
}

void HeldGun::OnDisable() {
    if (figure) figure->afterLocalPose.Remove(this, &HeldGun::StretchArm);
}

void HeldGun::LateUpdate() {
    if (const Bone* shoulder = figure ? figure->FindBone(arm) : nullptr) object->SetPosition(figure->WorldPosition(*shoulder));
    bool shown = holder && !holder->HideGunB && holder->WybranaBrom;
    picture->SetEnabled(shown);
    if (!shown) return;
    picture->sprite = holder->WybranaBrom->IconGun;
    // Never upside down.
    bool left = object->ToWorld().right.x < 0;
    picture->object->SetLocalScale({picture->object->LocalScale().x, std::fabs(picture->object->LocalScale().y) * (left ? -1.0f : 1.0f), 1});
    kick = std::max(kick - Time::Delta() * 8, 0.0f);
    picture->object->SetLocalPosition(place - Vector3(kick * kick * recoil, 0));
}

void HeldGun::StretchArm(Skeleton& skeleton) {
    if (!picture->Enabled()) return;
    Bone* upper = skeleton.FindBone(arm);
    Bone* lower = skeleton.FindBone(hand);
    if (!upper || !lower) return;
    float parents = 0;
    for (const Bone* bone = upper->parent; bone; bone = bone->parent) parents += bone->local.rotation;
    Vector3 aim = skeleton.object->ToWorld().Inverse().Vector(object->ToWorld().right);   // as the figure sees it
    const BonePose& way = skeleton.Setup(*lower);                                          // from the shoulder to the hand
    upper->local.rotation = AngleOf(aim.XY()) - AngleOf({way.x, way.y}) - parents;
}
