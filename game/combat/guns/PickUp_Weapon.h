#pragma once

#include "engine/object/Component.h"
#include "game/common/HasIcon.h"
#include "game/items/loot/Collect.h"

class Pool;
class SpriteRenderer;
class WeaponObject;

// A weapon that lies about until the captain comes near.
class PickUp_Weapon : public Component, public ICollect, public HasIcon {
public:
    Ref<WeaponObject> WeponObj;
    Ref<::SpriteRenderer> SpriteRenderer;   // shows it
    int ExtraAmmo = 0;                      // shots on top of one magazine; below 0: fewer
    float OdKiedyPrzyciagamSet = 10;        // world units
    bool PrzyciagalnySet = true;            // flies to him first
    AuthoredEvent<> OnZebranyT;

    void SetImage(Ref<WeaponObject> WeaponO);

    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    bool Przyciagalny() const override { return PrzyciagalnySet; }
    float OdKiedyPrzyciagam() const override { return OdKiedyPrzyciagamSet; }
    void Collect(Ref<Object> collector) override;
    int Shots() const;   // that it brings
    Ref<Object> MakeIcon() override;

    void OnCreate();
    void OnEnable() { SetImage(WeponObj); }
    void OnTaken(Pool& pool);    // what it was in its last life, also one that nobody took, is forgotten

private:
    Ref<WeaponObject> templatesWeapon;
    int templatesExtra = 0;
};
