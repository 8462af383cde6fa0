#include "game/hud/bars/UI_Weapons.h"

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/controls/ControlSystemManager.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"

DESCRIBE(UI_Weapons, Kontener, TextIleAmmo, WeaponImage, ProgressBar, BiblioBroni, IkoNieskonczonosci, MaxWifthOfIcon, NextWeapon)

void UI_Weapons::OnEnable() {
    Actions::ShowWeaponUI.Add(this, &UI_Weapons::ShowWeaponUI);
    Actions::ChangeWeapon.Add(this, &UI_Weapons::ChangeWeapon);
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
    Actions::ChangeAmmo.Remove(this, &UI_Weapons::ChangeAmmo);
    Actions::StartReload.Remove(this, &UI_Weapons::StartReload);
    Actions::EndReload.Remove(this, &UI_Weapons::EndReload);
}

void UI_Weapons::ShowWeaponUI(bool Show) { Kontener->SetActive(Show); }

void UI_Weapons::ChangeWeapon(Ref<WeaponObject> weaponObject) {
    reloadTime = 0;
    WybranaBron = weaponObject;
    if (!weaponObject) return;
    WeaponImage->SetSprite(weaponObject->IconGun);
    WeaponImage->SetNativeSize();
    RectTransform* place = RectTransform::Of(*WeaponImage->object);
    float width = place->SizeDelta().x;
    if (width > MaxWifthOfIcon) place->SetSizeDelta(place->SizeDelta() * (MaxWifthOfIcon / width));
    WeaponClass* owned = BiblioBroni->GetWeaponClassByGun(weaponObject);
    ChangeAmmo(owned ? owned->Ile : 0);
}

void UI_Weapons::ChangeAmmo(int ammo) {
    if (!WybranaBron) return;
    IkoNieskonczonosci->SetActive(WybranaBron->InfonityAmmo);
    TextIleAmmo->SetText(WybranaBron->InfonityAmmo ? "" : std::to_string(ammo));
    ShowMagazine();
}

void UI_Weapons::ShowMagazine() {
    if (WybranaBron) ProgressBar->SetFillAmount(static_cast<float>(WybranaBron->AmmoInMagazineT) / static_cast<float>(std::max(WybranaBron->MagazineT, 1)));
}

void UI_Weapons::StartReload(float time) {
    reloadTime = time;
    reloaded = 0;
}

void UI_Weapons::EndReload() {
    reloadTime = 0;
    ShowMagazine();
}

void UI_Weapons::NextWeapon() {
    Actions::WlaczStateWalki.Raise();
    Actions::NextWeapon.Raise();
}

void UI_Weapons::Update() {
    if (reloadTime > 0) ProgressBar->SetFillAmount((reloaded += Time::Delta()) / reloadTime);
    if (Kontener->Active() && ControlSystemManager::GetNextWeaponButtonDown(Controllers::Player(0))) NextWeapon();
}
