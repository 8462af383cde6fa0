/*
 * Runs a plant bed as a cycle of three states: sow, grow, wait for the harvest.
 * SprawdzajCoWyprodGdyMnieNieBylo drives it, calls ZasiwamOwoce or UtworzPlony when their turn
 * comes, and SetStan makes the scene match. Growth isn't counted up but derived from
 * StartProdukcji, which is saved with the state and the box index. OnEnable reads the save before
 * the first SetStan and before the checks begin.
 */
#include "game/ship/machines/ChodowlaRoslinZNasion.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/TimeManager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(ChodowlaRoslinZNasion, InputPulkiList, ListaRoslin, Owoce, OutputPulki, WlaczGdyCzekamNaZasianie, CzasRosnieciaWSekundach, ObiektZapisywalny,
         SkalaWzrostuEvent, FedbackCzekamNaZasianie, FedbackOnGotowy, NaZebranyFedback, SprawdzajCoWyprodGdyMnieNieBylo)

void ChodowlaRoslinZNasion::OnEnable() {
    // WczytajDane clamps the index to the size of InputPulkiList minus 1, which needs at least one
    // box.
    if (!Dane_Miejsca_Manager::instance || InputPulkiList.empty() || !OutputPulki) return;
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
    const bool empty = stan == Stan::CzekamNaZasianie;
    if (WlaczGdyCzekamNaZasianie) WlaczGdyCzekamNaZasianie->SetActive(empty);
    // KtoraRoslinaZasiana has to be set before this runs, for it picks the one plant that is
    // shown.
    for (int i = 0; i < std::ssize(ListaRoslin); ++i) ListaRoslin[static_cast<size_t>(i)]->SetActive(!empty && i == KtoraRoslinaZasiana);
    SkalaWzrostuEvent.Raise(stan == Stan::CzekamNaZbior ? 1.0f : 0.0f);
}

void ChodowlaRoslinZNasion::SprawdzajCoWyprodGdyMnieNieBylo() {
    if (stan == Stan::CzekamNaZasianie) return ZasiwamOwoce();
    if (stan == Stan::CzekamNaZbior) {
        if (OutputPulki->CzyMamTowar()) return;
        // Sowing is left to the next check, so the sign for an empty bed is seen in between.
        SetStan(Stan::CzekamNaZasianie);
        return Play(NaZebranyFedback);
    }
    // 4 s after sowing with a time of 10 s give 0.4. An absence of an hour gives 360, which still
    // means one harvest, as the next sowing starts from the current time. The minimum of 0.1
    // prevents a division by zero.
    const auto grown = static_cast<float>((TimeManager::GetAktualnyCzas() - StartProdukcji).TotalSeconds()) / std::max(CzasRosnieciaWSekundach, 0.1f);
    if (grown < 1) return SkalaWzrostuEvent.Raise(grown);
    UtworzPlony();
}

// Each kind has its turn.
void ChodowlaRoslinZNasion::ZasiwamOwoce() {
    const int boxes = static_cast<int>(InputPulkiList.size());
    for (int i = 1; i <= boxes; ++i) {
        // With 3 boxes and box 1 sown last, the order is 2, 0, 1: the same kind comes again only
        // if the others are empty.
        const int next = (KtoraRoslinaZasiana + i) % boxes;
        Pulki& seeds = *InputPulkiList[static_cast<size_t>(next)];
        if (!seeds.CzyMamTowar()) continue;
        seeds.PobieramZasobZPulki(nullptr, 1, false);
        KtoraRoslinaZasiana = next;
        StartProdukcji = TimeManager::GetAktualnyCzas();
        SetStan(Stan::WProdukcji);
        return Play(FedbackCzekamNaZasianie);
    }
}

void ChodowlaRoslinZNasion::UtworzPlony() {
    const auto kind = static_cast<size_t>(KtoraRoslinaZasiana);
    // The tray gets its type first, since the call that adds the fruit names none.
    if (kind < Owoce.size()) OutputPulki->CoPrzyjmujeNaPulke = Owoce[kind];
    OutputPulki->AddPrzedmiotOdrazu(1);
    SetStan(Stan::CzekamNaZbior);
    Play(FedbackOnGotowy);
}

// --- The saved game

void ChodowlaRoslinZNasion::WczytajDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    loaded = true;
    const int saved = place.LoadInt(Key("Stan"));
    // A number other than 1 or 2 makes the bed start empty.
    stan = saved == 1 || saved == 2 ? static_cast<Stan>(saved) : Stan::CzekamNaZasianie;
    KtoraRoslinaZasiana = std::clamp(place.LoadInt(Key("KtoraRoslinaZasiana")), 0, static_cast<int>(InputPulkiList.size()) - 1);
    StartProdukcji = place.LoadPastTime(Key("Start"));
}

void ChodowlaRoslinZNasion::ZapiszDane(Dane_Miejsca_Manager& place) {
    place.SaveInt(Key("Stan"), static_cast<int>(stan));
    place.SaveInt(Key("KtoraRoslinaZasiana"), KtoraRoslinaZasiana);
    place.SaveDateTime(Key("Start"), StartProdukcji);
}

void ChodowlaRoslinZNasion::UsunTenObiektGdyWPrieview() {
    // Shows the chosen plant at full scale, without laying a fruit on the tray.
    SetStan(Stan::CzekamNaZbior);
    SavedMachine::UsunTenObiektGdyWPrieview();
}

void ChodowlaRoslinZNasion::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key("Stan"));
    place.DeleteInt(Key("KtoraRoslinaZasiana"));
    place.DeleteDateTime(Key("Start"));
}
