/*
 * Declares four kinds of pick-up behind the common ICollect interface. Through it a collector can
 * ask whether a thing may be pulled, from what distance and what it gives, and then call Collect.
 * Most answers simply return fields that are set per object, and questions a class does not
 * override keep ICollect's own answer.
 */
#pragma once

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "game/items/loot/Collect.h"

class AudioEvent_;
class MyFunction;
class SpriteRenderer;

// Overrides neither of the pull questions, so ICollect decides how coins are drawn in.
class CoinLoot : public Component, public ICollect {
public:
    // Keeps the count of collected coins and shows the coin flying to the display.
    Ref<MyFunction> MyFunctionSkr;
    Ref<AudioEvent_> OnCollectSound;
    int ile = 1;   // coins
    AuthoredEvent<> OnZebranyT;

    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    Zasoby::ItemType CoDaje() const override { return Zasoby::Coins; }
    void Collect(Ref<Object> collector) override;
};

// Makes the captain feel better.
class PickUp_Life : public Component, public ICollect, public IPlayerAutoCollectPolicy {
public:
    // Life points per heart, before whatever limit AddLife applies.
    static constexpr int Heals = 3;
    Ref<MyFunction> MyFunctionT;
    Ref<AudioEvent_> PickUpSound, NabijanieZycia;
    Ref<Object> EfektPart;         // template: plays on the captain
    AuthoredEvent<> OnZebranyT;
    // Handed out by Przyciagalny; the distance below is handed out by OdKiedyPrzyciagam. Neither
    // is checked in Collect.
    bool CzyPrzyciagaj = true;
    float OdKiedyPrzyciagamSet = 10;
    bool onlyWhenHurt = false;     // it waits until the captain has lost a third of his life

    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    bool Przyciagalny() const override { return CzyPrzyciagaj; }
    float OdKiedyPrzyciagam() const override { return OdKiedyPrzyciagamSet; }
    // Limits only automatic collecting. Collect called directly heals at any level of life.
    bool CzyGraczMozeZbieracAutomatycznie() const override;
    void Collect(Ref<Object> collector) override;

private:
    // Expects a gain above zero and a captain that exists; Collect checks both first.
    void ShowHealing(int gained, const Ref<Object>& captain) const;
};

// One unit of a resource.
class PickUp_Zasob : public Component, public ICollect {
public:
    // Both are off by default: the unit is neither pulled nor left to helpers unless its object
    // says so.
    bool CzyPrzyciagalnye = false, CzyMoogaGoZbieracPomocnicyT = false;
    Zasoby::ItemType JakiItem = Zasoby::Ruda;
    Ref<::SpriteRenderer> SpriteRenderer;   // shows it
    Ref<AudioEvent_> WeaponPickUpSound;
    float OdKiedyPrzyciagamSet = 10;
    AuthoredEvent<> OnZebranyT;

    // Changes what the pick-up gives, not just how it looks.
    void SetImage(Zasoby::ItemType itemT);
    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    bool Przyciagalny() const override { return CzyPrzyciagalnye; }
    Zasoby::ItemType CoDaje() const override { return JakiItem; }
    float OdKiedyPrzyciagam() const override { return OdKiedyPrzyciagamSet; }
    bool CzyMoogaGoZbieracPomocnicy() const override { return CzyMoogaGoZbieracPomocnicyT; }
    void Collect(Ref<Object> collector) override;
    // Redraws on each switching on, so a JakiItem that was assigned directly gets its matching
    // icon.
    void OnEnable() { SetImage(JakiItem); }
};

// Something happens when it is taken.
class OnPickUpEvent : public Component, public Listed<OnPickUpEvent>, public ICollect {
public:
    AuthoredEvent<> OnPickUp;
    float OdKiedyPrzyciagamSet = 2;
    bool SetCzyPrzycigalany = false;

    // There is no separate event for being collected: OnPickUp serves both.
    AuthoredEvent<>& OnZebrany() override { return OnPickUp; }
    bool Przyciagalny() const override { return SetCzyPrzycigalany; }
    float OdKiedyPrzyciagam() const override { return OdKiedyPrzyciagamSet; }
    void Collect(Ref<Object> collector) override;
};
