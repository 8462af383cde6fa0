#include "game/ship/machines/ChodowlaRoslinZNasion.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/flow/TimeManager.h"
#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(ChodowlaRoslinZNasion, InputPulki, OutputPulki, CzasRosnieciaWSekundach, ObiektZapisywalny, Roslina, SkalaWzrostuEvent, FedbackCzekamNaZasianie, FedbackOnGotowy,
         NaZebranyFedback, SprawdzajCoWyprodGdyMnieNieBylo)

void ChodowlaRoslinZNasion::OnEnable() {
    if (!Dane_Miejsca_Manager::instance || !InputPulki || !OutputPulki) return;
    if (!loaded) WczytajDane();
    BeginToSave();
    SetStan(stan);
    CallLater("SprawdzajCoWyprodGdyMnieNieBylo", 1, 1);   // its shelves have their goods by then
}

void ChodowlaRoslinZNasion::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
}

void ChodowlaRoslinZNasion::SetStan(Stan value) {
    stan = value;
    if (Roslina) Roslina->SetActive(stan != Stan::CzekamNaZasianie);
    SkalaWzrostuEvent.Raise(stan == Stan::CzekamNaZbior ? 1.0f : 0.0f);
}

void ChodowlaRoslinZNasion::SprawdzajCoWyprodGdyMnieNieBylo() {
    if (stan == Stan::CzekamNaZasianie) {
        if (!InputPulki->CzyMamTowar()) return;
        InputPulki->PobieramZasobZPulki(nullptr, 1, false);
        StartProdukcji = TimeManager::GetAktualnyCzas();
        SetStan(Stan::WProdukcji);
        return Play(FedbackCzekamNaZasianie);
    }
    if (stan == Stan::CzekamNaZbior) {
        if (OutputPulki->CzyMamTowar()) return;
        SetStan(Stan::CzekamNaZasianie);
        return Play(NaZebranyFedback);
    }
    const auto grown = static_cast<float>((TimeManager::GetAktualnyCzas() - StartProdukcji).TotalSeconds()) / std::max(CzasRosnieciaWSekundach, 0.1f);
    if (grown < 1) return SkalaWzrostuEvent.Raise(grown);
    OutputPulki->AddPrzedmiotOdrazu(1);
    SetStan(Stan::CzekamNaZbior);
    Play(FedbackOnGotowy);
}

// --- The saved game

void ChodowlaRoslinZNasion::WczytajDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    loaded = true;
    const int saved = place.LoadInt(Key("Stan"));
    stan = saved == 1 || saved == 2 ? static_cast<Stan>(saved) : Stan::CzekamNaZasianie;
    StartProdukcji = std::min(place.LoadDataTime(Key("Start")), TimeManager::GetAktualnyCzas());
}

void ChodowlaRoslinZNasion::ZapiszDane(Dane_Miejsca_Manager& place) {
    place.SaveInt(Key("Stan"), static_cast<int>(stan));
    place.SaveDateTime(Key("Start"), StartProdukcji);
}

void ChodowlaRoslinZNasion::UsunTenObiektGdyWPrieview() {
    if (Roslina) Roslina->SetActive(true);
    SkalaWzrostuEvent.Raise(1);
    SavedMachine::UsunTenObiektGdyWPrieview();
}

void ChodowlaRoslinZNasion::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key("Stan"));
    place.DeleteDateTime(Key("Start"));
}
