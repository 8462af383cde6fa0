/*
 * Runs a load through four states: wait for a full intake, swallow it, work by the clock, pause
 * for a moment and begin again. SetWJakimStanie cancels the looks of the old state and schedules
 * those of the new one, and the looks decide when to move on. Finished products are counted in
 * doWyplucia and put out by WyplujProdukt, which runs beside the states and may outlast them.
 * State, start time and that count are saved, so a load goes on by the time passed when the
 * machine is enabled again.
 */
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"

#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/ProgressBar.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/TimeManager.h"
#include "game/hints/Hints.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"

// CallLater and CancelCalls name methods as text, and those names stand in this list too; a
// renamed method has to be changed in each place.
DESCRIBE(MaszynaPrzetwarzajaca, MojaNazwa, ObiektZapisywalny, IleSekundTrwaPrzetwarzanie, IloscProduktowNaWsad, OpoznienieMiedzyProduktami, InputPulki, OutputPulki,
         ZamknijWsadPrzedPobraniem, ZamknijWsad, OtworzWsad, PracaIdle, ZamknijOutput, OtworzOutput, FedbackNaPrzyjecieWInput, OnTakieFromOutputEvent, OnWyplutyGotowy,
         SkalaWypelnienia, IleCzegoPotrzbujeEvent, WhatItLacks, progressBar, DzwiekPetliPrzetwarzania, PunktDzwiekuPrzetwarzania, PunktDzwiekuGotowegoProduktu,
         GlosnoscDzwiekuPrzetwarzania, MinimalnyDystansDzwieku, MaksymalnyDystansDzwieku, DzwiekUtworzonegoProduktu, GlosnoscDzwiekuGotowegoProduktu,
         SprawdzjCzyPolkaInputZaladowana, CzekamNaRozpoczecieProdkcji, EfektWessaniaToCoByloWeWsadzie, Przetwarzam, CzekamNaOdbior, WyplujProdukt, BookTheTray)

void MaszynaPrzetwarzajaca::OnCreate() {
    SavedMachine::OnCreate();
    if (InputPulki) InputPulki->NaPrzyjecieEvent.Add(this, &MaszynaPrzetwarzajaca::NaPrzyjecieWInput);
}

void MaszynaPrzetwarzajaca::OnEnable() {
    if (!Dane_Miejsca_Manager::instance || !InputPulki || !OutputPulki) return;
    if (!loaded) LoadDane();
    BeginToSave();
    OutputPulki->NaPobranieEvent.Add(this, &MaszynaPrzetwarzajaca::OnTakeFromOutputEventFunction);
    const Stan before = stan == Stan::None ? Stan::CzekamNaWsad : stan;
    // SetWJakimStanie ignores the state it is already in, so without this reset neither calls nor
    // effects would start. StartPrzetwarzania isn't touched: a load of 5 s begun 60 s ago is
    // finished at the first look.
    stan = Stan::None;   // its calls and looks begin anew
    SetWJakimStanie(before);
    // Later than the booking at 0.1 s: a product put out before it would be booked by
    // WyplujProdukt and counted once more with the tray.
    if (doWyplucia > 0) CallLater("WyplujProdukt", 0.5f);
    if (OutputPulki->MagazynNaStatku) CallLater("BookTheTray", 0.1f);   // its goods are loaded then, and nobody has compared them with the book yet
}

// In older games this tray was no storage: what lay on it stands in no book.
void MaszynaPrzetwarzajaca::BookTheTray() {
    Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    // The flag keeps the goods from being booked twice. Without ZasobyNaStatku it stays unset, so
    // the next enabling tries again.
    if (!ZasobyNaStatku::instance || place.LoadBool(Key(MojaNazwa + "Booked"))) return;
    ZasobyNaStatku::instance->DodajeZasobyDoMagazynow(OutputPulki->CoPrzyjmujeNaPulke, OutputPulki->IleMamTowaru());
    place.SaveBool(Key(MojaNazwa + "Booked"), true);
}

void MaszynaPrzetwarzajaca::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
    UstawDzwiekPrzetwarzania(false);
    if (OutputPulki) OutputPulki->NaPobranieEvent.Remove(this, &MaszynaPrzetwarzajaca::OnTakeFromOutputEventFunction);
}

// --- States

void MaszynaPrzetwarzajaca::SetWJakimStanie(Stan value) {
    if (value == stan) return;
    // WyplujProdukt isn't in the list, so products of the last load keep coming out whatever the
    // state.
    for (const char* look : {"SprawdzjCzyPolkaInputZaladowana", "CzekamNaRozpoczecieProdkcji", "EfektWessaniaToCoByloWeWsadzie", "Przetwarzam", "CzekamNaOdbior"}) CancelCalls(look);
    stan = value;
    switch (value) {
        case Stan::None: break;
        case Stan::CzekamNaWsad:
            if (progressBar) progressBar->Hide();
            InputPulki->Zablokowany = false;
            Play(OtworzWsad);
            Fill();
            CallLater("SprawdzjCzyPolkaInputZaladowana", 1, 1);
            break;
        case Stan::PobieramToCoWeWsadzie:
            InputPulki->Zablokowany = true;
            if (ZamknijWsadPrzedPobraniem) Play(ZamknijWsad);
            Fill();
            CallLater("CzekamNaRozpoczecieProdkcji", 0, 0.2f);
            break;
        case Stan::Przetwarzam:
            if (progressBar) {
                progressBar->Show();
                // With 5 s the range is -0.625 to 5, so at 0 the bar is already a ninth full.
                progressBar->SetRange(-IleSekundTrwaPrzetwarzanie / 8, IleSekundTrwaPrzetwarzanie);   // an empty one looks broken
                progressBar->Set(0);
            }
            InputPulki->Zablokowany = true;
            // The shelf has been emptied by now, but listeners are told 1, as the load is still
            // inside.
            SkalaWypelnienia.Raise(1);
            Play(ZamknijWsad);
            Play(PracaIdle);
            Play(ZamknijOutput);
            CallLater("Przetwarzam", 1, 1);
            break;
        case Stan::CzekamNaOdbior:
            if (progressBar) progressBar->Hide();
            if (PracaIdle) PracaIdle->Stop();
            Play(OtworzOutput);
            // Called once, with no repeat: a second later the machine waits for the next load,
            // even if products are still to come out; FreeRoom counts those.
            CallLater("CzekamNaOdbior", 1);
            break;
    }
    UstawDzwiekPrzetwarzania(stan == Stan::Przetwarzam);
}

void MaszynaPrzetwarzajaca::SprawdzjCzyPolkaInputZaladowana() {
    if (InputPulki->CzyJestemPelny()) return SetWJakimStanie(Stan::PobieramToCoWeWsadzie);
    if (!WhatItLacks.empty()) TellWhatItLacks();
}

void MaszynaPrzetwarzajaca::TellWhatItLacks() const {
    constexpr float Beside = 4.5f, Above = 3;   // world units
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<ZbieraZMagazynu> feet = captain ? captain->Get<ZbieraZMagazynu>() : nullptr;
    if (!feet || !feet->StandsStill() || ToCoNiose::CaptainCarries()) return;
    const Vector3 way = captain->Position() - object->Position();
    // A captain 2 to the side and 1 above is told, one 5 to the side is not.
    if (std::abs(way.x) < Beside && way.y > 0 && way.y < Above) Hints::Tell(WhatItLacks);
}

int MaszynaPrzetwarzajaca::Load() const { return std::max(IloscProduktowNaWsad, 1); }

// A tray for 10 with 6 on it, 1 on its way and 2 still to come out has room for 1.
int MaszynaPrzetwarzajaca::FreeRoom() const {
    return OutputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - OutputPulki->obecnaLiczbaPrzedmiotow - OutputPulki->PrzedmiotyKtoreDoMnieLeca - doWyplucia;
}

// A load larger than the tray needs only an empty tray: 12 products for 10 places would otherwise
// wait forever. Przetwarzam cuts the yield to the same 10.
bool MaszynaPrzetwarzajaca::TrayHasRoom() const { return FreeRoom() >= std::min(Load(), OutputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac()); }

void MaszynaPrzetwarzajaca::CzekamNaRozpoczecieProdkcji() {
    if (!TrayHasRoom()) return;
    // Without this the look would go on every 0.2 s and schedule the swallowing again and again.
    CancelCalls("CzekamNaRozpoczecieProdkcji");
    CallLater("EfektWessaniaToCoByloWeWsadzie", 0, 0.3f);
}

void MaszynaPrzetwarzajaca::EfektWessaniaToCoByloWeWsadzie() {
    // One piece goes with each call, and the call that finds the shelf empty starts the clock.
    // Three pieces go at 0, 0.3 and 0.6 s, and work begins at 0.9 s. Time spent waiting for the
    // tray doesn't count as work.
    if (InputPulki->CzyMamTowar()) {
        InputPulki->UsunPierwszyObiekt();
        return Play(FedbackNaPrzyjecieWInput);
    }
    StartPrzetwarzania = TimeManager::GetAktualnyCzas();
    SetWJakimStanie(Stan::Przetwarzam);
}

void MaszynaPrzetwarzajaca::Przetwarzam() {
    const double passed = (TimeManager::GetAktualnyCzas() - StartPrzetwarzania).TotalSeconds();
    IleSekundDoKonca = std::max(static_cast<int>(IleSekundTrwaPrzetwarzanie - passed), 0);
    if (progressBar) progressBar->MoveTo(static_cast<float>(passed));
    // However long nobody played, one load is finished here, as the next one has to be swallowed
    // first.
    if (passed <= IleSekundTrwaPrzetwarzanie) return;
    doWyplucia += std::min(Load(), OutputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac());
    SetWJakimStanie(Stan::CzekamNaOdbior);
    WyplujProdukt();
}

void MaszynaPrzetwarzajaca::WyplujProdukt() {
    if (doWyplucia <= 0) return;
    if (OutputPulki->CzyJestemPelny()) return CallLater("WyplujProdukt", 1);   // something else came onto its tray while it worked
    --doWyplucia;
    OutputPulki->UmiescNaPulce(OutputPulki->CoPrzyjmujeNaPulke);
    if (OutputPulki->MagazynNaStatku && ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajeZasobyDoMagazynow(OutputPulki->CoPrzyjmujeNaPulke, 1);
    if (DzwiekUtworzonegoProduktu) {
        const Ref<Object> place = PunktDzwiekuGotowegoProduktu ? PunktDzwiekuGotowegoProduktu : Ref<Object>(object);
        DzwiekUtworzonegoProduktu->PlayInPoz(place->Position(), 4, GlosnoscDzwiekuGotowegoProduktu);
    }
    OnWyplutyGotowy.Raise();
    if (doWyplucia > 0) CallLater("WyplujProdukt", std::max(OpoznienieMiedzyProduktami, 0.01f));
}

// --- What it wants

int MaszynaPrzetwarzajaca::IlePotrzebujeT() const { return InputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - InputPulki->obecnaLiczbaPrzedmiotow; }
Zasoby::ItemType MaszynaPrzetwarzajaca::ZasobyInfo() const { return InputPulki->CoPrzyjmujeNaPulke; }

void MaszynaPrzetwarzajaca::Fill() {
    // With 3 pieces of 4 this raises 0.75, and the next line a need of 1. The max keeps a shelf
    // without places from dividing by 0.
    SkalaWypelnienia.Raise(static_cast<float>(InputPulki->obecnaLiczbaPrzedmiotow) / static_cast<float>(std::max(InputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac(), 1)));
    IleCzegoPotrzbujeEvent.Raise(IlePotrzebujeT(), ZasobyInfo());
}

void MaszynaPrzetwarzajaca::NaPrzyjecieWInput() {
    Play(FedbackNaPrzyjecieWInput);
    Fill();
}

void MaszynaPrzetwarzajaca::UstawDzwiekPrzetwarzania(bool odtwarzaj) {
    if (!odtwarzaj) {
        if (dzwiekPrzetwarzaniaSource) dzwiekPrzetwarzaniaSource->Stop();
        return;
    }
    if (!DzwiekPetliPrzetwarzania) return;
    // The source is made at the first need and kept, so its clip, volume and distances are taken
    // from the fields just once.
    if (!dzwiekPrzetwarzaniaSource) {
        Ref<Object> place = Object::Create("_ProductionLoopAudio", PunktDzwiekuPrzetwarzania ? PunktDzwiekuPrzetwarzania : Ref<Object>(object));
        place->SetLocalPosition({});
        dzwiekPrzetwarzaniaSource = place->Add<SoundSource>();
        dzwiekPrzetwarzaniaSource->clip = DzwiekPetliPrzetwarzania;
        dzwiekPrzetwarzaniaSource->loop = true;
        dzwiekPrzetwarzaniaSource->positional = 1;
        dzwiekPrzetwarzaniaSource->volume = GlosnoscDzwiekuPrzetwarzania;
        dzwiekPrzetwarzaniaSource->minDistance = MinimalnyDystansDzwieku;
        dzwiekPrzetwarzaniaSource->maxDistance = std::max(MinimalnyDystansDzwieku, MaksymalnyDystansDzwieku);
        dzwiekPrzetwarzaniaSource->group = Assets::Find<MixerGroup>("Mixer/Fx");
    }
    if (dzwiekPrzetwarzaniaSource->Playing()) return;
    dzwiekPrzetwarzaniaSource->SetTime(Random::Range(0.0f, DzwiekPetliPrzetwarzania->Length()));   // two of them don't hum as one
    dzwiekPrzetwarzaniaSource->Play();
}

// --- The saved game

void MaszynaPrzetwarzajaca::LoadDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    const int saved = place.LoadInt(Key(MojaNazwa + "Stan"));
    // The numbers of Stan stand in saved games, so they must keep their meaning. One outside 1 to
    // 4 starts the machine with an open intake.
    stan = saved >= 1 && saved <= 4 ? static_cast<Stan>(saved) : Stan::CzekamNaWsad;
    StartPrzetwarzania = place.LoadPastTime(Key(MojaNazwa + "StartPrzetwarzania"));
    doWyplucia = std::clamp(place.LoadInt(Key(MojaNazwa + "DoWyplucia")), 0, Load());
    loaded = true;
}

void MaszynaPrzetwarzajaca::ZapiszDane(Dane_Miejsca_Manager& place) {
    place.SaveInt(Key(MojaNazwa + "Stan"), static_cast<int>(stan));
    place.SaveDateTime(Key(MojaNazwa + "StartPrzetwarzania"), StartPrzetwarzania);
    place.SaveInt(Key(MojaNazwa + "DoWyplucia"), doWyplucia);
}

void MaszynaPrzetwarzajaca::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key(MojaNazwa + "Stan"));
    place.DeleteInt(Key(MojaNazwa + "DoWyplucia"));
    place.DeleteDateTime(Key(MojaNazwa + "StartPrzetwarzania"));
    // Written by BookTheTray and not by ZapiszDane, so it is easily forgotten here.
    place.UsunDaneZBool(Key(MojaNazwa + "Booked"));
}
