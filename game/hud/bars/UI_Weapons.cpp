#include "game/hud/bars/UI_Weapons.h"

#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/controls/ControlSystemManager.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ui/pieces/TextSize.h"

DESCRIBE(UI_Weapons, Kontener, TextIleAmmo, WeaponImage, ProgressBar, BiblioBroni, tool, trigger, another, word, gadgets, MaxWifthOfIcon, NextWeapon, HideWord)

void UI_Weapons::OnEnable() {
    Actions::ShowWeaponUI.Add(this, &UI_Weapons::ShowWeaponUI);
    Actions::ChangeWeapon.Add(this, &UI_Weapons::ChangeWeapon);
    Actions::CollectLoot.Add(this, &UI_Weapons::Found);
    Actions::ChangeAmmo.Add(this, &UI_Weapons::ChangeAmmo);
    Actions::StartReload.Add(this, &UI_Weapons::StartReload);
    Actions::EndReload.Add(this, &UI_Weapons::EndReload);
    // The captain may have been there before.
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    ShowWeaponUI(holder && holder->ActiveAndEnabled());
    if (holder) ChangeWeapon(holder->WybranaBrom);
}

void UI_Weapons::OnDisable() {
    Actions::ShowWeaponUI.Remove(this, &UI_Weapons::ShowWeaponUI);
    Actions::ChangeWeapon.Remove(this, &UI_Weapons::ChangeWeapon);
    Actions::CollectLoot.Remove(this, &UI_Weapons::Found);
    Actions::ChangeAmmo.Remove(this, &UI_Weapons::ChangeAmmo);
    Actions::StartReload.Remove(this, &UI_Weapons::StartReload);
    Actions::EndReload.Remove(this, &UI_Weapons::EndReload);
}

// On phones.
static bool FiresByItself() {
    return ControlSystemManager::Instance && ControlSystemManager::UsesTouch(ControlSystemManager::Instance->ActiveControlType);
}

void UI_Weapons::ShowWeaponUI(bool Show) {
    Kontener->SetActive(Show);
    HideWord();
}

// Weapons change by themselves where one is picked up or has run dry. Found shots are gone once he is home.
void UI_Weapons::TellOf(const WeaponObject& taken) const {
    constexpr const char* SparesTold = "SparesTold";
    const WeaponClass* before = BiblioBroni->GetWeaponClassByGun(WybranaBron);
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    const bool fights = captain && captain->Get<PlayerStateMenager>() && captain->Get<PlayerStateMenager>()->HasAttackTargetInRange();   // then the rest can wait
    const std::string former = Language::Text("Weapon_" + WybranaBron->weaponName);
    std::string text = Language::Text("Weapon_" + taken.weaponName);
    if (before && before->Ile < 1 && !WybranaBron->InfonityAmmo) text = former + ": " + Language::Text("Weapon/Empty");
    else if (!taken.InfonityAmmo && fights) text = (foundAt == Time::Now() ? Language::Text("Weapon/New") + ": " : "") + text;
    else if (!taken.InfonityAmmo) text += ": " + Language::Text("Weapon/Found");
    else if (holder && holder->Spared() == WybranaBron && !(DataCr::instance && DataCr::instance->LoadBool(SparesTold))) {
        text = former + ": " + Language::Text("Weapon/Spares");
        if (DataCr::instance) DataCr::instance->SaveBool(SparesTold, true);
    }
    word->Text->SetText(text);
    word->SetSizeOfImageToText();
}

void UI_Weapons::Found(Ref<Object> loot) {
    if (loot && loot->Get<PickUp_Weapon>()) foundAt = Time::Now();
}

void UI_Weapons::HideWord() { word->object->SetActive(false); }

void UI_Weapons::ChangeWeapon(Ref<WeaponObject> weaponObject) {
    constexpr float Read = 3;   // s
    if (weaponObject && WybranaBron && weaponObject != WybranaBron) {
        word->object->SetActive(true);   // first: on an upright phone it takes another place then
        TellOf(*weaponObject);
        CancelCalls();
        CallLater("HideWord", Read);
    }
    reloading = false;
    WybranaBron = weaponObject;
    if (!weaponObject) return;
    ShowHand();
    WeaponClass* owned = BiblioBroni->GetWeaponClassByGun(weaponObject);
    ChangeAmmo(owned ? owned->Ile : 0);
}

void UI_Weapons::ChangeAmmo(int ammo) {
    if (!WybranaBron) return;
    TextIleAmmo->SetText(WybranaBron->InfonityAmmo ? "" : std::to_string(ammo));
}

static bool Digs() {
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<PlayerStateMenager> hands = captain ? captain->Get<PlayerStateMenager>() : nullptr;
    return hands && hands->CurrentState() == hands->KopanieState.get();
}

void UI_Weapons::ShowHand() {
    if (!WybranaBron) return;
    const bool digs = tool && Digs();
    TextIleAmmo->object->Parent()->SetActive(!digs && !WybranaBron->InfonityAmmo);
    const Ref<Sprite>& held = digs ? tool : WybranaBron->IconGun;
    if (WeaponImage->GetSprite() == held) return;
    WeaponImage->SetSprite(held);
    WeaponImage->SetNativeSize();
    RectTransform* place = RectTransform::Of(*WeaponImage->object);
    float width = place->SizeDelta().x;
    if (width > MaxWifthOfIcon) place->SetSizeDelta(place->SizeDelta() * (MaxWifthOfIcon / width));
}

void UI_Weapons::StartReload(float) { reloading = true; }
void UI_Weapons::EndReload() { reloading = false; }

void UI_Weapons::NextWeapon() {
    Actions::WlaczStateWalki.Raise();
    Actions::NextWeapon.Raise();
}

// Empty while he reloads; then it fills up at once.
void UI_Weapons::ShowMagazine() {
    constexpr float Speed = 4;   // rings/s
    if (!WybranaBron) return;
    float left = reloading ? 0 : static_cast<float>(WybranaBron->AmmoInMagazineT) / static_cast<float>(std::max(WybranaBron->MagazineT, 1));
    ProgressBar->SetFillAmount(MoveTowards(ProgressBar->FillAmount(), left, Speed * Time::Delta()));
    ProgressBar->object->Parent()->SetActive(ProgressBar->FillAmount() < 1);
}

void UI_Weapons::PullTrigger() const {
    trigger->Target()->pointerTarget = FiresByItself();
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    if (holder && trigger->Now() == Control::State::Pressed) holder->OnFireHold(true);
}

// A finger needs it large. Else it is only looked at, and hides less of the fight.
void UI_Weapons::FitItsUse() {
    constexpr float OnlySeen = 0.68f;
    const float size = FiresByItself() ? 1 : OnlySeen;
    if (object->LocalScale().x == size) return;
    object->SetLocalScale(size);
    for (const Ref<Object>& read : {Ref<Object>(word->object), gadgets}) {
        if (read) read->SetLocalScale(1 / size);
    }
}

void UI_Weapons::Update() {
    FitItsUse();
    ShowMagazine();
    ShowHand();
    another->object->SetActive(Kontener->Active() && BiblioBroni->CzyMamAmmoPozaBroniaPodsawoaa());
    if (!Kontener->Active()) return;
    PullTrigger();
    if (ControlSystemManager::GetNextWeaponButtonDown(Controllers::Player(0))) NextWeapon();
}
