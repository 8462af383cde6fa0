#include "game/combat/guns/PickUp_Weapon.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Contact.h"
#include "engine/render/SpriteRenderer.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(PickUp_Weapon, WeponObj, SpriteRenderer, ExtraAmmo, OnZebranyT, Collect)

void PickUp_Weapon::SetImage(Ref<WeaponObject> WeaponO) {
    if (SpriteRenderer && WeaponO) SpriteRenderer->sprite = WeaponO->IconGun;
}

void PickUp_Weapon::OnTriggerBegin(const Contact& contact) {
    if (contact.Tag() == "Player") Collect();
}

void PickUp_Weapon::Collect() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    if (!holder || !WeponObj || !object->ActiveSelf()) return;
    Actions::CollectLoot.Raise(object);
    holder->ZebralemBron(WeponObj, ExtraAmmo + WeponObj->MagazineT);
    ExtraAmmo = 0;
    OnZebranyT.Raise();
    Pool* pool = Pools::Find("P");
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else Destroy(Ref<Object>(object));
}
