/*
 * Takes a plant from seed to ripe by turns of water and waiting. ChceWody calls for water,
 * Podlewam counts it and raises the phase as soon as there is enough, WlaczamOdliczanie waits, and
 * SprawdzIZaktualizujWzrost calls again. Progress is saved with the moment of the last full
 * watering, so StartujRosline can go on from there, time away included.
 */
#include "game/planet/garden/Roslina.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/TimeManager.h"
#include "game/planet/garden/ChceWodyWzywacz.h"
#include "game/planet/garden/Grzadka.h"
#include "game/planet/garden/WlasciwosciRosliny.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE(Roslina, wlasciwosciRosliny, SamaSiePodlewa, WlaczGdyNapojony, GroObject, WzywaWodeObject)

static Dane_Miejsca_Manager& Record() { return *Dane_Miejsca_Manager::instance; }

void Roslina::StartujRosline() {
    MyPozName = ObiektZapisywalny::NameDoZapisu(wlasciwosciRosliny->name, mojaGrzadka ? mojaGrzadka->Place() : object->Position());
    ileMaBycPodlan = wlasciwosciRosliny->JakCzestoPodlewac_OverLifeT;
    ileByloPodlane = std::max(Record().LoadInt(Key("IleByloPodlane")), 0);
    // Should the species have fewer phases than the record says, the plant counts as ripe.
    SetFazaWzrostu(std::clamp(Record().LoadInt(Key("FazaWzrostu")), 0, ileMaBycPodlan));
    if (Ripe()) return;
    if (SamaSiePodlewa) return Ripen();
    // No phase has had its full water yet, so there is no time to wait for.
    if (!Record().CzyJestDataTime(Key("CzasOstatniegoPodlania"))) return ChceWody();
    czasOstatniegoPodlania = Record().LoadPastTime(Key("CzasOstatniegoPodlania"));
    SprawdzIZaktualizujWzrost();
}

void Roslina::SetFazaWzrostu(int phase) {
    fazaWzrostuT = phase;
    // One of 3 phases gives 0.33. A species without phases is ripe at once, and nothing is divided
    // by 0.
    const float grown = ileMaBycPodlan > 0 ? static_cast<float>(phase) / static_cast<float>(ileMaBycPodlan) : 1;
    if (Ref<IGrow> look = GroObject ? GroObject->Get<IGrow>() : nullptr) look->Grow(grown);
    // Each new phase ends the call for water, so ChceWody has to come after this method.
    WzywaWodeObject->object->SetActive(false);
}

// --- Water

void Roslina::ChceWody() { WzywaWodeObject->Wolaj(wlasciwosciRosliny->IleWodyNaFazeWzrostu() - ileByloPodlane); }

void Roslina::Podlewam(int Ille) {
    const int needs = wlasciwosciRosliny->IleWodyNaFazeWzrostu();
    if (Ripe() || ileByloPodlane >= needs) return;
    ileByloPodlane += Ille;
    if (ileByloPodlane >= needs) {
        // What is too much is lost: with 33 needed and 30 there, 10 more fill the phase and the
        // next one starts at 0, not 7.
        ileByloPodlane = 0;
        czasOstatniegoPodlania = TimeManager::GetAktualnyCzas();
        if (WlaczGdyNapojony) WlaczGdyNapojony->SetActive(true);
        SetFazaWzrostu(fazaWzrostuT + 1);
        Record().SaveDateTime(Key("CzasOstatniegoPodlania"), czasOstatniegoPodlania);
        Record().SaveInt(Key("FazaWzrostu"), fazaWzrostuT);
        if (!Ripe()) WlaczamOdliczanie();
    }
    Record().SaveInt(Key("IleByloPodlane"), ileByloPodlane);
}

// --- Time

void Roslina::WlaczamOdliczanie() {
    // Counted from the watering, not from now: who returns after 4 of 10 s waits 6 more.
    const DateTime end = czasOstatniegoPodlania + TimeSpan::FromSeconds(wlasciwosciRosliny->IleSekundMaJednaFazaWzrostu());
    TimeManager::instance->SheduleEvent([self = Ref<Roslina>(this)] {
        if (self) self->SprawdzIZaktualizujWzrost();
    }, end);
}

void Roslina::SprawdzIZaktualizujWzrost() {
    if (Ripe()) return;
    const double passed = (TimeManager::GetAktualnyCzas() - czasOstatniegoPodlania).TotalSeconds();
    if (passed >= wlasciwosciRosliny->IleSekundMaJednaFazaWzrostu()) ChceWody();
    else WlaczamOdliczanie();
}

// --- Ripe, and harvested

void Roslina::OdRazuGotowaNaStart() { Ripen(); }

void Roslina::Ripen() {
    // The argument sets ileMaBycPodlan before the call, so the fraction comes out as 1.
    SetFazaWzrostu(ileMaBycPodlan = wlasciwosciRosliny->JakCzestoPodlewac_OverLifeT);
    Record().SaveInt(Key("FazaWzrostu"), fazaWzrostuT);
}

void Roslina::ZrywajRoslineUsunWszystkieDaneZZapisu() {
    // These go before the restart, or StartujRosline would read the old phase and find the plant
    // ripe.
    Record().DeleteInt(Key("IleByloPodlane"));
    Record().DeleteInt(Key("FazaWzrostu"));
    Record().DeleteDateTime(Key("CzasOstatniegoPodlania"));
    // A single crop leaves its bed, which destroys the plant. A wild plant, or one that bears
    // again, starts over in place.
    if (wlasciwosciRosliny->IleRazyMozeOwocowac == 1 && mojaGrzadka) mojaGrzadka->UsunZasianaRosline();
    else StartujRosline();
}
