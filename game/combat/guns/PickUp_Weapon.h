#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class SpriteRenderer;
class WeaponObject;
struct Contact;

// A weapon that lies about. The captain takes it by touching it.
class PickUp_Weapon : public Component {
public:
    Ref<WeaponObject> WeponObj;
    Ref<::SpriteRenderer> SpriteRenderer;   // shows it
    int ExtraAmmo = 0;                      // shots beside its magazine
    AuthoredEvent<> OnZebranyT;

    void SetImage(Ref<WeaponObject> WeaponO);
    void Collect();

    void OnEnable() { SetImage(WeponObj); }
    void OnTriggerBegin(const Contact& contact);
};
