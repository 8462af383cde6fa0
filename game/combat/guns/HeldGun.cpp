#include "game/combat/guns/HeldGun.h"

#include "engine/animation/BoneTurner.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"

DESCRIBE(HeldGun, holder, picture, figure, arm, muzzle, recoil, Kick)

void HeldGun::OnEnable() {
    place = picture->object->LocalPosition();
    picture->SetEnabled(false);
    reach = object->Get<BoneTurner>();
    if (reach) reach->SetEnabled(false);
}

void HeldGun::LateUpdate() {
    if (const Bone* shoulder = figure ? figure->FindBone(arm) : nullptr) object->SetPosition(figure->WorldPosition(*shoulder));
    bool shown = holder && !holder->HideGunB && holder->WybranaBrom;
    picture->SetEnabled(shown);
    if (reach) reach->SetEnabled(shown);
    if (!shown) return;
    picture->sprite = holder->WybranaBrom->IconGun;
    // Never upside down.
    bool left = object->ToWorld().right.x < 0;
    picture->object->SetLocalScale({picture->object->LocalScale().x, std::fabs(picture->object->LocalScale().y) * (left ? -1.0f : 1.0f), 1});
    kick = std::max(kick - Time::Delta() * 8, 0.0f);
    picture->object->SetLocalPosition(place - Vector3(kick * kick * recoil * holder->WybranaBrom->Recoil, 0));
    PlaceMuzzle();
}

void HeldGun::PlaceMuzzle() {
    if (!muzzle || !picture->sprite) return;
    Vector3 scale = picture->object->LocalScale();
    constexpr float Height = 0.17f;   // of all barrels over the grip
    muzzle->SetLocalPosition(place + Vector3(picture->sprite->Area().Max().x * scale.x, Height * scale.y));
}
