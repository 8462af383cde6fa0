/*
 * Fills a shelf with one button for each weapon there is, shows what the chosen one can do and
 * puts it in the captain's hands. Start builds the buttons and chooses one through OnClick, the
 * same path a press takes. EquipItem changes the weapon and then refreshes the marks from
 * PlayerWeapon, so the window keeps no record of its own of what is held. The standstill begun in
 * Start ends in OnDestroy.
 */
#include "game/ui/UI_Equipment.h"

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/windows/CharacterEquipData.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"

DESCRIBE(Btn_Equipowalny, Ikonka, shots, IkonkaTlo, TloZaznaczone, inHand)
DESCRIBE(UI_Details, TextTitile, TextOpis, stats, damage, fireRate, range)
DESCRIBE(UI_Equipment, MojaScenaLoader, uiDetails, AllBilibWeapons, MyBilbBroni, shelf, slot, Btn_Equip, health, EquipItem, BtnExit)

namespace {

// Null when there is no captain; callers then treat nothing as held.
Ref<PlayerWeapon> Hands() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    return captain ? captain->GetBelow<PlayerWeapon>(true) : nullptr;
}

// He goes on his next trip with it.
void Remember(const std::string& weaponName) {
    // An existing main weapon entry is renamed and one is added only when there is none, so
    // repeated choices don't pile up.
    CharacterEquipData& equipment = *DataCr::instance->InstDataKlas->CharacterEquipData;
    EqipDataItem* main = equipment.GetEkwipunekFromEqipDataItemsList_ByType(TypEkwipunku::BronGlowna);
    if (main) main->name = weaponName;
    else equipment.EqipDataItemsList->push_back({weaponName, TypEkwipunku::BronGlowna});
}

}

// --- One weapon

void Btn_Equipowalny::Show(Ref<WeaponObject> shown, const BiblioBroni& owned) {
    weapon = shown;
    // Null means that he doesn't own it: the icon goes dark, its background shows and the count
    // stays empty.
    const WeaponClass* his = const_cast<BiblioBroni&>(owned).GetWeaponClassByGun(weapon);
    Ikonka->SetSprite(weapon->IconGun);
    Ikonka->SetColor(his ? Color::White : Color::Hex(0x1d1446));
    IkonkaTlo->SetActive(!his);
    shots->SetText(!his ? "" : weapon->InfonityAmmo ? "∞" : std::to_string(his->Ile));
}

void UI_Details::ShowItem(const WeaponObject& weapon, bool owned) {
    TextTitile->SetText(owned ? Language::Text("Weapon_" + weapon.weaponName) : "?");
    TextOpis->SetText(Language::Text(owned ? "Weapon_" + weapon.weaponName + "_Desc" : "WeaponUnknown"));
    stats->SetActive(owned);
    // Full bars: the most that any weapon has.
    damage->SetFillAmount(static_cast<float>(weapon.DamageT) / 6);
    // A smaller FireRateT fills more. The floor of 0.1 prevents a division by zero and caps the
    // bar at full: 0.5 gives 0.2, and 0.05 gives 1.
    fireRate->SetFillAmount(0.1f / std::max(weapon.FireRateT, 0.1f));
    range->SetFillAmount(weapon.RangeAtackT / 16);
}

// --- The window

void UI_Equipment::Open() {
    // A second call while the window is loaded does nothing, so it can't be stacked on itself.
    if (!Scenes::IsLoaded("UI_Equipment")) Scenes::Load("Scenes/UI_Equipment", LoadMode::OnTop);
}

void UI_Equipment::Start() {
    standstill.Begin();
    for (const WeaponClass& one : AllBilibWeapons->WeaponsInf) {
        Ref<Object> shown = Copy(slot, shelf->object);
        shown->SetActive(true);
        Ref<Btn_Equipowalny> btn = shown->Get<Btn_Equipowalny>();
        btn->Show(one.JakaBron, *MyBilbBroni);
        shown->Get<Button>()->clicked.Add(Ref<Entity>(this), [this, btn] { OnClick(btn); });
        BtnsList.push_back(btn);
    }
    Ref<PlayerWeapon> hands = Hands();
    Ref<Life> life = hands ? hands->object->Get<Life>() : nullptr;
    health->SetText(life ? std::to_string(life->LifeT) : "");
    ShowWhatIsInHand();
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) {
        // The first button is clicked because nothing is chosen yet, then the held weapon's takes
        // over. Without a held one the first stays chosen.
        if (!chosen || (hands && btn->weapon == hands->WybranaBrom)) OnClick(btn);
    }
}

void UI_Equipment::ShowWhatIsInHand() {
    Ref<PlayerWeapon> hands = Hands();
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) btn->inHand->SetActive(hands && btn->weapon == hands->WybranaBrom);
}

void UI_Equipment::OnClick(Ref<Btn_Equipowalny> btn) {
    if (chosen) chosen->TloZaznaczone->SetActive(false);
    chosen = btn;
    chosen->TloZaznaczone->SetActive(true);
    const WeaponClass* his = MyBilbBroni->GetWeaponClassByGun(chosen->weapon);
    uiDetails->ShowItem(*chosen->weapon, his);
    Ref<PlayerWeapon> hands = Hands();
    bool hasShots = his && (chosen->weapon->InfonityAmmo || his->Ile > 0);
    // Needs a captain, and a weapon that he owns, has shots for and doesn't hold already.
    Btn_Equip->SetInteractable(hasShots && hands && hands->WybranaBrom != chosen->weapon);
}

void UI_Equipment::EquipItem() {
    Ref<PlayerWeapon> hands = Hands();
    if (!hands || !chosen) return;
    // Must come first, as both refreshes below read WybranaBrom. The last one also turns the equip
    // button off.
    hands->WybieramBron(chosen->weapon, false);
    if (DataCr::instance) Remember(chosen->weapon->weaponName);
    ShowWhatIsInHand();
    OnClick(chosen);
}

void UI_Equipment::Update() {
    // Escape counts only while this scene is the topmost, so a window above it can have the key.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void UI_Equipment::BtnExit() { MojaScenaLoader->UnloadUI(); }
