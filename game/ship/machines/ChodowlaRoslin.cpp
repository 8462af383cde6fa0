/*
 * Runs a crop through growing and waiting for harvest. Ripeness is worked out from the saved start
 * time, so nothing has to run in between. OnEnable loads once and starts a repeating check, which
 * ripens the crop; sowing follows once the tray is empty, from that check or from the taking
 * itself.
 */
#include "game/ship/machines/ChodowlaRoslin.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "game/common/TimeManager.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(ChodowlaRoslin, OutputPulki, CzasRosnieciaWSekundach, ObiektZapisywalny, SkalaWzrostuEvent, FedbackOnTake, FedbackOnGotowy, SprawdzajCoWyprodGdyMnieNieBylo)

void ChodowlaRoslin::OnCreate() {
    SavedMachine::OnCreate();
    if (OutputPulki) OutputPulki->NaPobranieEvent.Add(this, &ChodowlaRoslin::OnTakeFromOutputEventFunction);
}

void ChodowlaRoslin::OnEnable() {
    // The check and the loading use both without asking again, so neither starts when one is
    // missing.
    if (!Dane_Miejsca_Manager::instance || !OutputPulki) return;
    if (!loaded) WczytajDane();
    BeginToSave();
    CallLater("SprawdzajCoWyprodGdyMnieNieBylo", 0.5f, 1);   // its tray has its goods by then
}

void ChodowlaRoslin::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
}

void ChodowlaRoslin::ZasiwamOwoce() {
    StartProdukcji = TimeManager::GetAktualnyCzas();
    StanProdukcji = Stan::WProdukcji;
    SkalaWzrostuEvent.Raise(0);
}

void ChodowlaRoslin::SprawdzajCoWyprodGdyMnieNieBylo() {
    // Happens once after loading a ripe crop: with 1 left on the tray, 2 are added. An empty tray
    // gets nothing and is sown anew below.
    const bool left = std::exchange(comesBack, false) && OutputPulki->CzyMamTowar();
    if (const int missing = Crop - OutputPulki->IleMamTowaru(); left && missing > 0) OutputPulki->AddPrzedmiotOdrazu(missing);
    if (StanProdukcji != Stan::WProdukcji) {
        if (!OutputPulki->CzyMamTowar()) return ZasiwamOwoce();
        return SkalaWzrostuEvent.Raise(1);   // ripe, also for who comes back aboard
    }
    // With 10 s to grow, 4 s give 0.4. A long absence gives far more than 1, but still a single
    // crop. The lower limit avoids dividing by zero.
    StopienUrosniecia = static_cast<float>((TimeManager::GetAktualnyCzas() - StartProdukcji).TotalSeconds()) / std::max(CzasRosnieciaWSekundach, 0.1f);
    SkalaWzrostuEvent.Raise(std::min(StopienUrosniecia, 1.0f));
    if (StopienUrosniecia < 1) return;
    StanProdukcji = Stan::CzekamNaZbior;
    OutputPulki->AddPrzedmiotOdrazu(Crop);
    if (FedbackOnGotowy) FedbackOnGotowy->Play();
}

void ChodowlaRoslin::OnTakeFromOutputEventFunction() {
    if (FedbackOnTake) FedbackOnTake->Play();
    if (StanProdukcji == Stan::CzekamNaZbior && !OutputPulki->CzyMamTowar()) ZasiwamOwoce();
}

// --- The saved game

void ChodowlaRoslin::WczytajDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    loaded = true;
    const int saved = place.LoadInt(Key("Stan"));
    // An unknown number counts as no crop yet, and sowing follows.
    StanProdukcji = saved == 1 || saved == 2 ? static_cast<Stan>(saved) : Stan::Brak;
    comesBack = StanProdukcji == Stan::CzekamNaZbior;
    StartProdukcji = place.LoadPastTime(Key("Start"));
    static constexpr const char* FirstOne = "PierwszyRazChodZiemniaki";   // the first crop of a game is ripe at once
    if (StanProdukcji != Stan::Brak) return;
    ZasiwamOwoce();
    if (!DataCr::instance || DataCr::instance->LoadBool(FirstOne)) return;
    // With 10 s to grow, the start moves 9 s back, so one second remains.
    StartProdukcji = StartProdukcji - TimeSpan::FromSeconds(CzasRosnieciaWSekundach - 1);
    DataCr::instance->SaveBool(FirstOne, true);
}

void ChodowlaRoslin::ZapiszDane(Dane_Miejsca_Manager& place) {
    place.SaveInt(Key("Stan"), static_cast<int>(StanProdukcji));
    place.SaveDateTime(Key("Start"), StartProdukcji);
}

void ChodowlaRoslin::UsunTenObiektGdyWPrieview() {
    SkalaWzrostuEvent.Raise(1);
    SavedMachine::UsunTenObiektGdyWPrieview();
}

// Must name the same keys as ZapiszDane, or old values would stay in the save.
void ChodowlaRoslin::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key("Stan"));
    place.DeleteDateTime(Key("Start"));
}
