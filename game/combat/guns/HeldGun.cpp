#include "game/combat/guns/HeldGun.h"

#include "engine/animation/BoneTurner.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Matrix.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"

DESCRIBE(HeldGun, holder, picture, figure, arm, muzzle, recoil, Kick)

void HeldGun::OnCreate() { place = picture->object->LocalPosition(); }

void HeldGun::OnEnable() {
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
    const Vector3 aside = BesideHelmet(), grip = place + aside;
    if (reach) reach->angle = AngleOf({grip.x, -std::fabs(aside.y)});   // the figure itself is mirrored
    picture->object->SetLocalPosition(grip - Vector3(kick * kick * recoil * holder->WybranaBrom->Recoil, 0));
    PlaceMuzzle(grip);
}

Vector3 HeldGun::BesideHelmet() const {
    constexpr float Middle = 0.66f, Clear = 0.95f;   // of the helmet over the neck; what the barrel keeps from there
    constexpr float Furthest = 0.6f;                 // that he can reach
    const Bone* head = figure ? figure->FindBone("head") : nullptr;
    if (!head) return {};
    const Vector2 up = figure->object->ToWorld().Vector(Vector3(head->up)).XY().Normalized();
    const Vector2 helmet = figure->WorldPosition(*head).XY() + up * Middle - object->Position().XY();
    const Vector2 barrel = object->ToWorld().right.XY().Normalized();
    constexpr float Upright = 0.3f;   // a steeper barrel is before him, any other below his chin, also when it points behind him
    const float ahead = std::fabs(barrel.x) > Upright ? barrel.x : figure->object->ToWorld().right.x, front = ahead < 0 ? -1.0f : 1.0f;
    const float needed = Clamp(Clear - Cross(barrel, helmet) * front, 0, Furthest) * Clamp01(Dot(barrel, helmet) / 0.3f);
    return {-needed * 0.5f, -needed * front};
}

void HeldGun::PlaceMuzzle(Vector3 grip) {
    if (!muzzle || !picture->sprite) return;
    Vector3 scale = picture->object->LocalScale();
    constexpr float Height = 0.17f;   // of all barrels over the grip
    constexpr float Meets = 8;        // units away a shot from beside the helmet comes to where he aims
    muzzle->SetLocalPosition(grip + Vector3(picture->sprite->Area().Max().x * scale.x, Height * scale.y));
    muzzle->SetLocalEulerAngles({0, 0, AngleOf({Meets, place.y - grip.y})});
}
