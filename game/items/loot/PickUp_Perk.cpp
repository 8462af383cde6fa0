/*
 * Shows a perk lying about and, when it is collected, stores it for the next trip. OnEnable picks
 * the perk, unless one was set beforehand, and SetImage shows it as a sprite or as an object in
 * the sprite's place. Collect saves it by name, plays the effects, posts a note and gives the
 * object back, so the same pick-up may later return through OnEnable with another perk.
 */
#include "game/items/loot/PickUp_Perk.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Layers.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkCollectEffect.h"
#include "game/items/perks/PerkData.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"

DESCRIBE(PickUp_Perk, perkData, WybranyPerk, SpriteRenderer, WeaponPickUpSound, OdKiedyPrzyciagamSet, PrzyciagalnySet, OnZebranyT)

void PickUp_Perk::OnEnable() {
    std::vector<Ref<Perk>> all = perkData->Found();
    for (const Ref<Perk>& had : perkData->GetPerkiNaStart()) {
        // Only narrows the random draw; a perk that was set beforehand is shown even if he has it.
        if (had->singleUse) std::erase(all, had);   // a second one would do nothing
    }
    // Remembered for good, because after the first draw WybranyPerk is filled and would look like
    // a perk set by hand. With nothing left to draw, the previous perk stays.
    anyPerk = anyPerk || !WybranyPerk;   // the pool hands it out again
    if (anyPerk && !all.empty()) WybranyPerk = Random::Of(all);
    SetImage(WybranyPerk);
}

void PickUp_Perk::SetImage(const Ref<Perk>& perkk) {
    WybranyPerk = perkk;
    if (!SpriteRenderer || !perkk) return;
    // An icon object is used only when the perk asks for it and has one; otherwise icon is null
    // and the sprite serves.
    const Ref<Object> icon = perkk->GO_JakoIkonka && perkk->GO_Ikonka ? MyFunction::CzyWObiekcieJestTagZIkonka(perkk->GO_Ikonka) : nullptr;
    // With neither kind of icon the old picture stays, though WybranyPerk has changed already.
    if (!icon && !perkk->icon) return;
    if (thing) Destroy(thing);
    thing = icon;
    // Full transparency hides the renderer's own sprite behind the icon object; white brings it
    // back when a reused pick-up shows a sprite again.
    SpriteRenderer->color = icon ? Color(0, 0, 0, 0) : Color::White;
    if (!icon) return void(SpriteRenderer->sprite = perkk->icon);
    MyFunction::PrzygotujIkonke(icon);
    icon->SetParent(SpriteRenderer->object, false);
    icon->SetLocalPosition({});
    icon->SetLocalScale(1);
    const int copies = Layers::Find("DrawnCopies");
    // Set on each renderer's object too, as the layer of the root is not relied on to reach the
    // parts below it.
    icon->layer = copies;
    for (const Ref<Renderer>& part : icon->GetAllBelow<Renderer>(true)) part->object->layer = copies;
}

// One of its kind, found or worn, for his next trip.
bool PickUp_Perk::WaitsAlready() const {
    std::vector<Ref<Perk>> his = perkData->GetPerkiNaStart();
    for (const TypEkwipunku slot : {TypEkwipunku::PowerUp, TypEkwipunku::Pomocnik}) {
        for (const Ref<SO_Equipment_Item>& item : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Equipped(slot)) {
            // Worn items of another type carry no perk to compare and are passed over.
            if (auto* worn = dynamic_cast<SO_PowerUp*>(item.get())) his.push_back(worn->perk);
        }
    }
    return std::ranges::count(his, WybranyPerk) > 0;
}

void PickUp_Perk::Collect(Ref<Object>) {
    // A second call after the pick-up has gone would add the perk twice.
    if (!object->Active() || !WybranyPerk) return;
    Log::Message("Zbieram perk", this);
    Actions::CollectLoot.Raise(object);
    if (WeaponPickUpSound) WeaponPickUpSound->Play(3, 1);
    // Asked before the perk is stored, so that the new one cannot count as its own duplicate. The
    // no-break space keeps the +1 on the line of the name.
    const std::string more = WaitsAlready() ? "\u00a0+1" : "";
    perkData->DodajPerkiZdobytePozaGra(WybranyPerk->name);
    constexpr float AboveHim = 5;   // world units
    if (PerkCollectEffect::instance) PerkCollectEffect::instance->PokazAnimacjeZbieraniaPerka(WybranyPerk, object->Position() + Vector3(0, AboveHim));
    if (const Ref<MenagerPowiadomien> notices = FindAny<MenagerPowiadomien>()) {
        // Holds its own copies of the perk and the suffix, so the note stays right after this
        // pick-up has gone back and drawn another perk. The text is put together when the note
        // asks for it.
        const auto text = [=, perk = WybranyPerk] { return Language::Text("PerkFound/Note") + " " + Language::Text(perk->GetTytulNameForTransl()) + more + "\n" + Language::Text(perk->GetOpisNameForTransl()); };
        notices->Add(WybranyPerk->icon, text, true);
    }
    // Stays last, since the steps above still need the object and its perk.
    GiveBackOrDestroy(object);
}
