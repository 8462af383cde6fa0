/*
 * Tells him how much of a resource he lacks and holds the game's time meanwhile. WhatNeed fills
 * the window for one type and amount; BtnExit, which Escape reaches too, lets time go on and
 * unloads it.
 */
#include "game/ui/windows/NeedMoney_UI.h"

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/Revive_UI.h"

DESCRIBE(NeedMoney_UI, MyLoader, IkonkaCzegoPotrzebuje, TitleText, CoPotrzebujeTExt, KontenerGems, KontenerCoins, KontenerLifeShot,
         BtnExitObj, BtnExit)

void NeedMoney_UI::Start() { hold.Begin(0.001f); }

void NeedMoney_UI::WhatNeed(Zasoby::ItemType type, int amount) {
    Log::Message("WhatNeed");
    // With 50 needed and 20 in store, 30 are missing. Without a store the whole amount counts as
    // missing.
    int missing = amount - (ZasobyNaStatku::instance ? ZasobyNaStatku::instance->IleTegoMamWZasobach(type) : 0);
    CoPotrzebujeTExt->SetText(Language::Text("Need1") + " " + std::to_string(missing) + " " + Language::Text("Need2"));
    if (Ref<Bibl_AllZasoby> library = Assets::Find<Bibl_AllZasoby>("AllZasoby")) {
        TitleText->SetText(Language::Text(library->GetItemName(type)));
        IkonkaCzegoPotrzebuje->SetSprite(library->GetCurrencyIcon(type));
    }
    // Only these three have a hint of their own; for other types the containers stay as they were.
    if (type != Zasoby::Gems && type != Zasoby::Coins && type != Zasoby::LifeShot) return;
    if (KontenerGems) KontenerGems->SetActive(type == Zasoby::Gems);
    if (KontenerCoins) KontenerCoins->SetActive(type == Zasoby::Coins);
    if (KontenerLifeShot) KontenerLifeShot->SetActive(type == Zasoby::LifeShot);
}

void NeedMoney_UI::Update() {
    if (Input::WentDown(Key::Escape) && MyLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void NeedMoney_UI::BtnExit() {
    hold.End();
    // A revive window that is open behind this one starts its countdown over.
    if (Revive_UI::instance) Revive_UI::instance->ResetCzasOdliczania();
    MyLoader->UnloadUI();
}

void NeedMoney_UI::OnDestroy() {
    // Covers a window that goes away without BtnExit.
    hold.End();
    if (GameMenager::instance) GameMenager::instance->OtwieramOknoBrakujeKasu = false;
}
