#include "game/ship/windows/Bud_Window.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/interface/Themes.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Spamer_Cen_zeStoreItem.h"

DESCRIBE(Bud_Window, body, buttonBuy, icon, nameText, TextFromLevel, spamerCenZeStoreItem, glow, ribbon, FF_NiestacMnie, NaOdwrcanie, EfektOdblokowaniaFeedback, KontStrony,
         Tyl_nameText, Tyl_OpisText, purpose, Boundry, LockKlodka, costsToken, CenaKont, KolorStacMnie, KolorNieStacMnie, KolorLock, KolorTlaLock, KolorTlaOdblkowanego, KolorTla, BtnBuduj,
         PokazDrugaStrone)

void Bud_Window::Inicjuj(Ref<BudowanieUI> menu, Ref<SO_StoreShipPart> part, int fromZone) {
    budowanieUI = menu;
    So_Part = part;
    zone = fromZone;
    object->name = part->ItemName();
    spamerCenZeStoreItem->SpamCene(part);
    part->Odblkowany ? SetUnLock() : SetLock();
}

// The row keeps the card's place; what moves lies in it. Its room is made just before it can be seen: all of them at once
// would halt the game, and so would the first one while the window still opens.
void Bud_Window::ComeIn(float delay) {
    constexpr float Below = -1000, Opens = 0.05f;   // canvas units; from above they would be cut off under the title; s
    body->SetLocalPosition({0, Below, 0});
    Tweens::Wait(delay + Opens, [this] { So_Part->ShowIcon(icon); }).SetRealTime().SetTarget(this);
    Tweens::MoveLocal(body, {0, 0, 0}, 0.4f).SetEase(Ease::OutCubic).SetDelay(delay).SetRealTime();
}

void Bud_Window::ShowPrice() {
    spamerCenZeStoreItem->SpamCene(So_Part);
    if (!Locked) SetUnLock();
}

void Bud_Window::Select() { buttonBuy->_button->Select(); }

// --- How it looks -------------------------------------------------------------------------------------------------------

void Bud_Window::ShowLocked(bool locked) {
    Locked = locked;
    LockKlodka->SetActive(locked);
    costsToken->SetActive(So_Part->TakesToken());
    TextFromLevel->object->SetActive(locked && (!So_Part->Odblkowany || !budowanieUI->WhatComesFirst().empty()));
    CenaKont->SetActive(!locked);
    buttonBuy->object->SetActive(!locked);
    KolorTla->SetColor(locked ? KolorTlaLock : KolorTlaOdblkowanego);
    Boundry->SetColor(locked ? KolorLock : So_Part->czyMnieStac ? KolorStacMnie : KolorNieStacMnie);
    glow->SetActive(!locked && So_Part->czyMnieStac);
    budowanieUI->ShowRibbon(*ribbon, locked ? nullptr : So_Part);
    buttonBuy->ChangeStyle(So_Part->czyMnieStac ? Style::Secondary : Style::Disable);
    RefreshLocalizedText();
}

void Bud_Window::RefreshLocalizedText() {
    if (!So_Part) return;
    std::string title = Language::Text("_" + So_Part->ItemName() + "_Tytul");
    buttonBuy->SetOneLineText(Language::Text("BuildRoom"));
    Tyl_nameText->SetText(title);
    purpose->SetText(So_Part->Purpose());
    std::string back = Format(Language::Text("Build/AtMost"), {So_Part->MaxIleMozeBycNaStatku});   // what it is for stands in front
    for (const char* what : {"Build/", "Recipe_"}) {
        const std::string recipe = what + So_Part->ItemName();
        if (!Language::Has(recipe)) continue;
        back = Language::Text(recipe) + "\n\n" + back;
        break;
    }
    if (So_Part->TakesToken()) back += "\n\n" + Language::Text("Build/TakesToken");
    Tyl_OpisText->SetText(back);
    if (Locked) TextFromLevel->SetText(So_Part->Odblkowany ? budowanieUI->WhatComesFirst() : Language::Text("Zone") + " " + std::to_string(zone));
    else title += "\n<size=60%>" + Format(Language::Text("Build/OwnedCount"), {So_Part->Standing()}) + "</size>";
    nameText->SetText(title);
}

void Bud_Window::OnEnable() {
    Language::changed.Add(this, &Bud_Window::RefreshLocalizedText);
    RefreshLocalizedText();
}
void Bud_Window::OnDisable() { Language::changed.Remove(this, &Bud_Window::RefreshLocalizedText); }

// --- What it does -------------------------------------------------------------------------------------------------------

void Bud_Window::BtnBuduj() {
    constexpr float Notices = 1;   // s that he needs to see what the button says now
    if (Locked) return budowanieUI->Hurry();
    if (budowanieUI->PressBegan() < unlockedAt + Notices) return;
    if (!So_Part->czyMnieStac && FF_NiestacMnie) FF_NiestacMnie->Play();
    budowanieUI->BtnBuduj(So_Part);
}

void Bud_Window::PokazDrugaStrone() {
    KtoraStronaPokazana = 1 - KtoraStronaPokazana;
    if (NaOdwrcanie) NaOdwrcanie->Play();
    Tweens::Scale(body, {0, 1, 1}, 0.1f).SetEase(Ease::InQuad).SetRealTime().OnComplete([this] {
        for (size_t i = 0; i < KontStrony.size(); ++i) KontStrony[i]->SetActive(static_cast<int>(i) == KtoraStronaPokazana);
        Tweens::Scale(body, {1, 1, 1}, 0.1f).SetEase(Ease::OutQuad).SetRealTime();
    });
}

void Bud_Window::Announce() {
    const bool selected = buttonBuy->_button->IsSelected();
    SetLock();
    TextFromLevel->object->SetActive(false);
    buttonBuy->object->SetActive(true);
    buttonBuy->ChangeStyle(Style::Secondary);
    buttonBuy->SetOneLineText(Language::Text("UnlockRoom"));
    std::string costs;   // away from the button: unlocking is free, building isn't
    for (const ZasobyInfo& one : So_Part->priceData.ItemsList) costs += "  <sprite name=" + MyShip_Manager::PobierzNazweZasobu(one.Type) + "> " + std::to_string(one.ilosc);
    if (!costs.empty()) nameText->SetText(nameText->Text() + "\n<size=60%>" + Language::Text("Build/Costs") + costs + "</size>");
    costsToken->SetActive(false);
    constexpr float Small = 0.6f;
    LockKlodka->SetLocalScale(Small);   // where its price will stand
    LockKlodka->Get<RectTransform>()->SetAnchoredPosition(CenaKont->Get<RectTransform>()->AnchoredPosition());
    if (selected) buttonBuy->_button->Select();
}

void Bud_Window::EfektOdblokowania() {
    if (EfektOdblokowaniaFeedback) EfektOdblokowaniaFeedback->Play();
}

void Bud_Window::Unlock() {
    if (StoreManager::instance) StoreManager::instance->Odblokuj(So_Part);
    SetUnLock();
    unlockedAt = Time::RealNow();
}
