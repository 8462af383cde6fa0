/*
 * Runs the offer to revive from its price to its outcome. Start sets up the buttons and starts
 * CountDown; a button leads to GetRevive, through Pay where something is due, and time running out
 * leads to NaOdliczanieComplete. Both outcomes pass through Wyjscie, which sets reviveResolved.
 * They check that flag first, so a revive and the end of the run exclude each other.
 */
#include "game/ui/windows/Revive_UI.h"

#include "engine/animation/Feedback.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/Coins_UI.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/Reward_Page_UI.h"

DESCRIBE(Revive_UI, JakDlugoOdliczaj, CeneWGemsachNaStart, progressBar, Text, stake, BtnNoThenks, FedbackOnSecond, BtnDiamenty, BtnReklama, MyLoader,
         GetReviveZaDiamnetyy, GetReviveZaReklame, NaOdliczanieComplete)

static bool ShipHolds(Zasoby::ItemType type, int amount) {
    // An amount of 0 needs no stores at all, so the free offer holds even when there is no ship.
    return amount == 0 || (ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(type, amount));
}

void Revive_UI::Start() {
    standstill.Begin();
    // With no revive so far in this run the price is 0. From the first one on it is
    // CeneWGemsachNaStart, the same for each further revive.
    bool first = !GameMenager::instance || GameMenager::instance->IleByloReviveWTymGamePlay < 1;
    if (GameMenager::instance) GameMenager::instance->StopSterowanieZajaca();
    CenaWGemach = first ? 0 : CeneWGemsachNaStart;
    stake->SetActive(GameMenager::instance && GameMenager::instance->TripBeginsAnew());
    const std::string revive = Language::Text("Revive");
    if (first) BtnDiamenty->SetTextUpAndDown(revive, Language::Text("Free"));
    else BtnDiamenty->SetTextUpAndIconAndText(revive, Zasoby::Gems, std::to_string(CenaWGemach));
    BedePlacilCureShotem = !first && ShipHolds(Zasoby::LifeShot, 1);
    BtnReklama->object->SetActive(BedePlacilCureShotem);
    if (BedePlacilCureShotem) BtnReklama->SetTextUpAndIconAndText(revive, Zasoby::LifeShot, "1");
    StartRoutine(CountDown());
}

Routine Revive_UI::CountDown() {
    ResetCzasOdliczania();
    while (IleSekund > 0) {
        // Real seconds, because the standstill has nearly stopped the game's own time.
        co_await RealSeconds(1);
        // A second spent in one of these windows isn't counted, so buying gems or looking at a
        // reward doesn't use up the offer.
        if (StopOdliczanie || NeedMoney_UI::instance || Coins_UI::instance || Reward_Page_UI::instance) continue;
        --IleSekund;
        ShowTime();
        if (FedbackOnSecond) FedbackOnSecond->Restart();
    }
    NaOdliczanieComplete();
}

void Revive_UI::ResetCzasOdliczania() {
    StopOdliczanie = false;
    IleSekund = static_cast<int>(JakDlugoOdliczaj);
    ShowTime();
}

void Revive_UI::ShowTime() {
    float left = static_cast<float>(IleSekund) / JakDlugoOdliczaj;
    progressBar->SetFillAmount(left);
    Text->SetText(std::to_string(IleSekund));
    // Of 5 seconds, 4 left give 0.8 and keep the button hidden, 3 left give 0.6 and show it. A
    // reset to the full time hides it again.
    BtnNoThenks->SetActive(left < 0.7f);
}

// The caller has checked that the goods are there. They are taken and saved before the revive; at
// amount 0 the stores aren't touched, as there may be none.
void Revive_UI::Pay(Zasoby::ItemType type, int amount) {
    if (amount > 0) ZasobyNaStatku::instance->PobierzZasoby(type, amount);
    if (Ref<AudioEvent_> sound = MyFunction::Shared()->PurchaseSound) sound->Play(2, 1);
    DataCr::instance->SaveZmienne(true);
    GetRevive();
}

void Revive_UI::GetReviveZaDiamnetyy() {
    if (reviveResolved) return;
    if (ShipHolds(Zasoby::Gems, CenaWGemach)) return Pay(Zasoby::Gems, CenaWGemach);
    if (Ref<AudioEvent_> sound = MyFunction::Shared()->ErrorSound) sound->Play(2, 1);
    if (GameMenager::instance) GameMenager::instance->BrakujeKasu(Zasoby::Gems, CenaWGemach);
}

void Revive_UI::GetReviveZaReklame() {
    if (reviveResolved) return;
    if (BedePlacilCureShotem) Pay(Zasoby::LifeShot, 1);
    else GetRevive();
}

void Revive_UI::GetRevive() {
    if (reviveResolved) return;
    Wyjscie();
    GameMenager::instance->StartSterowanieZajaca();
    GameMenager::instance->RevivePlayer();
}

void Revive_UI::NaOdliczanieComplete() {
    if (reviveResolved) return;
    Wyjscie();
    GameMenager::instance->OknaGameOver();
}

void Revive_UI::Wyjscie() {
    // Set before the window unloads, so that a countdown or a click still on its way finds the
    // offer settled.
    reviveResolved = true;
    AdLifecycleDiagnostics::Log("revive_ui_exit rewarded=False");
    standstill.End();
    MyLoader->UnloadUI();
}
