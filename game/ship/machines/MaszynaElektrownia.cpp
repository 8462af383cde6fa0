/*
 * Burns a full intake piece by piece and turns each piece into energy for the battery. A look once
 * a second drives the work: it shuts the plant when the intake is full, moves a piece from
 * InputPulki to InsidePulka, counts its seconds and sends it on when they are over. Zamkniety and
 * InPrzetwarzanie carry the state from one look to the next and are saved together with the count.
 * The looks start only after OnEnable has found both shelves, so the later steps use them
 * unchecked.
 */
#include "game/ship/machines/MaszynaElektrownia.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/ui/ProgressBar.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/machines/Bateria.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(MaszynaElektrownia, ObiektZapisywalny, IleSekundTrwaPrzetwarzanieJednegoProduktu, InputPulki, InsidePulka, progressBar, EfektOtwarcia, EfektZamkniecia, EfektPracy,
         EfektPobrania, JakCZestoAnimacjaIdle, SprawdzamCzyJestemWPelniZaladowany, Pracuje)

void MaszynaElektrownia::OnEnable() {
    if (!Dane_Miejsca_Manager::instance || !InputPulki || !InsidePulka) return;
    if (!loaded) LoadDane();
    BeginToSave();
    if (progressBar) {
        progressBar->SetRange(0, static_cast<float>(IleSekundTrwaPrzetwarzanieJednegoProduktu));
        progressBar->Set(static_cast<float>(IleJuzPrzetwarzam));
    }
    // Not a change of state: this brings the shelf's lock, the effect and the bar into line with
    // the flag that was loaded.
    SetShut(Zamkniety);
    CallLater("SprawdzamCzyJestemWPelniZaladowany", 1, 1);   // its shelves have their goods by then
    CallLater("Pracuje", 0.1f, std::max(JakCZestoAnimacjaIdle, 0.1f));
}

void MaszynaElektrownia::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
}

void MaszynaElektrownia::SetShut(bool shut) {
    Zamkniety = InputPulki->Zablokowany = shut;
    Play(shut ? EfektZamkniecia : EfektOtwarcia);
    if (!progressBar) return;
    if (shut) progressBar->Show();
    else progressBar->Hide();
}

void MaszynaElektrownia::Pracuje() {
    if (Zamkniety) Play(EfektPracy);
}

void MaszynaElektrownia::SprawdzamCzyJestemWPelniZaladowany() {
    // The battery is asked only while the plant is open; once shut, it burns its load to the last
    // piece.
    if (!Zamkniety) {
        // What no battery has room for isn't burnt.
        if (!InputPulki->CzyJestemPelny() || !Bateria::instance || Bateria::instance->CzyBateriaPelna()) return;
        SetShut(true);
    }
    if (!InsidePulka->CzyMamTowar()) PobieramPorduktDoPrzetwazania();
    if (!InPrzetwarzanie) return SetShut(false);   // nothing is left to burn
    // With 5 s a piece takes six looks: the first takes it and counts 1, the fifth counts 5, the
    // sixth resets the count and finishes it. The next piece is taken one look later.
    if (IleJuzPrzetwarzam < IleSekundTrwaPrzetwarzanieJednegoProduktu) {
        ++IleJuzPrzetwarzam;
        if (progressBar) progressBar->MoveTo(static_cast<float>(IleJuzPrzetwarzam));
        return;
    }
    IleJuzPrzetwarzam = 0;
    if (progressBar) progressBar->Set(0);
    KoniecPrzetwarzania();
}

void MaszynaElektrownia::PobieramPorduktDoPrzetwazania() {
    InPrzetwarzanie = InputPulki->CzyMamTowar();
    if (!InPrzetwarzanie) return;
    InputPulki->UsunPierwszyObiekt();
    InsidePulka->AddPrzedmiotOdrazu(1);
    Play(EfektPobrania);
}

void MaszynaElektrownia::KoniecPrzetwarzania() {
    constexpr float Pause = 0.3f;   // s until it is drawn to the battery
    InPrzetwarzanie = false;
    InsidePulka->UsunZPulkiJedenObiekt();
    if (!Bateria::instance) Log::Error("Bateria.instance == null", this);
    else if (ZasobyEmiter::instance) {
        // The callback looks Bateria::instance up anew, since the battery may be gone by the time
        // the unit arrives.
        ZasobyEmiter::instance->SpamujZasony(InsidePulka->object->Position(), InsidePulka->CoPrzyjmujeNaPulke, Bateria::instance->object, SposobPrzenoszenia::Niewidoczny, 1, Pause, true, {0, 1},
                                             [](int arrived) { if (Bateria::instance) Bateria::instance->DodajEnergie(static_cast<float>(arrived)); }, {}, true);
    }
    if (!InputPulki->CzyMamTowar()) SetShut(false);
}

// --- The saved game

void MaszynaElektrownia::LoadDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    InPrzetwarzanie = place.LoadBool(Key("MaszynaInPrzetwarzanie"));
    // A saved 9 with 5 s becomes 5, so the piece is over at the next look. The inner max keeps the
    // upper bound from falling below 0, as std::clamp needs bounds in order.
    IleJuzPrzetwarzam = std::clamp(place.LoadInt(Key("MaszynaIleJuzPrzetwarzam")), 0, std::max(IleSekundTrwaPrzetwarzanieJednegoProduktu, 0));
    Zamkniety = place.LoadBool(Key("MaszynaZamkniety"));
    loaded = true;
}

void MaszynaElektrownia::ZapiszDane(Dane_Miejsca_Manager& place) {
    place.SaveBool(Key("MaszynaInPrzetwarzanie"), InPrzetwarzanie);
    place.SaveInt(Key("MaszynaIleJuzPrzetwarzam"), IleJuzPrzetwarzam);
    place.SaveBool(Key("MaszynaZamkniety"), Zamkniety);
}

void MaszynaElektrownia::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key("MaszynaIleJuzPrzetwarzam"));
    for (const char* flag : {"MaszynaInPrzetwarzanie", "MaszynaZamkniety"}) place.UsunDaneZBool(Key(flag));
}
