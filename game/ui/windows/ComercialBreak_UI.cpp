/*
 * Counts down in real seconds and then shows an interstitial ad, or closes at once when there is
 * none to show. CountDown leads to NaOdliczanieComplete, and from there the ad's callback or the
 * Failsafe ends in ExitScen. Opening the offers stops the count, and leaving the store through its
 * exit restarts it from the full length.
 */
#include "game/ui/windows/ComercialBreak_UI.h"

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/interface/InGameUILoader.h"
#include "game/ui/windows/NeedMoney_UI.h"

DESCRIBE(ComercialBreak_UI, JakDlugoOdliczaj, MyLoader, TitleText, progressBar, FedbackOnSecond, ExitScen, BtnWlaczOferte)

void ComercialBreak_UI::OnCreate() {
    instance = this;
    // Removed again in OnDestroy, so the engine doesn't call a window that is gone.
    Engine::focusChanged.Add(this, &ComercialBreak_UI::OnFocusChanged);
}

void ComercialBreak_UI::Start() {
    hold.Begin(0.001f);
    StartRoutine(CountDown());
}

Routine ComercialBreak_UI::CountDown() {
    ResetTime();
    while (IleSekund >= 1) {
        co_await RealSeconds(1);
        // The wait goes on without counting, so the count resumes where it stood, or from the full
        // length after a ResetTime.
        if (NeedMoney_UI::instance || StopOdliczanie) continue;
        --IleSekund;
        ++CzasOdliczania;
        ShowTime();
        if (FedbackOnSecond) FedbackOnSecond->Restart();
    }
    NaOdliczanieComplete();
}

void ComercialBreak_UI::ResetTime() {
    // CzasOdliczania drives the display and IleSekund the loop, so both are reset together.
    CzasOdliczania = 0;
    IleSekund = static_cast<int>(JakDlugoOdliczaj);
    ShowTime();
}

void ComercialBreak_UI::BtnWlaczOferte() {
    ResetTime();
    StopOdliczanie = true;
    GameMenager::instance->OpecCoinStoreOnOferty();
}

void ComercialBreak_UI::ShowTime() {
    // With a length of 5 and 2 seconds gone, the text is 3 and the bar 0.6. The length is divided
    // by and must be above zero.
    float left = JakDlugoOdliczaj - CzasOdliczania;
    TitleText->SetText(std::to_string(static_cast<int>(left)));
    progressBar->SetFillAmount(left / JakDlugoOdliczaj);
}

void ComercialBreak_UI::NaOdliczanieComplete() {
    Log::Message("NaOdliczanieComplete");
    Ref<ObslugaReklam> ads = ObslugaReklam::instance;
    // Missing ads also end here, so the pointer is set when the ad is shown below.
    if (!ads || !ads->CzyPokazacInterstitial()) AnulujReklame = true;
    if (AnulujReklame) return ExitScen();
    // Started before the ad, so the window can close even if the callback never comes.
    StartRoutine(Failsafe(10));
    ads->ShowInterstitial([self = Ref<ComercialBreak_UI>(this)] {
        Log::Message("NaOdliczanieComplete - Reklama Zakonczona");
        // The window may have closed before the ad reports back.
        if (self) self->ExitScen();
    });
}

Routine ComercialBreak_UI::Failsafe(float seconds) {
    Log::Message("Failsafe timeout started");
    co_await RealSeconds(seconds);
    if (!focused) co_return;   // the ad is still in front
    Log::Warning("Failsafe triggered – reklama się nie zakończyła w czasie");
    ExitScen();
}

void ComercialBreak_UI::ExitScen() {
    Log::Message("ExitScen");
    // OnDestroy ends the hold too, for a window that goes without passing here.
    hold.End();
    MyLoader->UnloadUI();
}

void ComercialBreak_UI::OnDestroy() {
    Engine::focusChanged.Remove(this, &ComercialBreak_UI::OnFocusChanged);
    hold.End();
    if (GameMenager::instance) GameMenager::instance->ComercialBreakOpen = false;
}
