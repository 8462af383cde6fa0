#pragma once

#include "engine/object/Component.h"
#include "game/items/loot/Collect.h"

class AudioEvent_;
class Perk;
class PerkData;
class SpriteRenderer;

// A perk that lies about. It helps him on his next trip.
class PickUp_Perk : public Component, public ICollect {
public:
    Ref<PerkData> perkData;
    Ref<Perk> WybranyPerk;                  // none: any that he could choose
    Ref<::SpriteRenderer> SpriteRenderer;   // shows it
    Ref<AudioEvent_> WeaponPickUpSound;
    float OdKiedyPrzyciagamSet = 10;
    bool PrzyciagalnySet = true;
    AuthoredEvent<> OnZebranyT;

    void SetImage(const Ref<Perk>& perkk);
    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    bool Przyciagalny() const override { return PrzyciagalnySet; }
    float OdKiedyPrzyciagam() const override { return OdKiedyPrzyciagamSet; }
    void Collect(Ref<Object> collector) override;
    void OnEnable();

private:
    bool WaitsAlready() const;
    bool anyPerk = false;
    Ref<Object> thing;                      // shown in the picture's place
};
