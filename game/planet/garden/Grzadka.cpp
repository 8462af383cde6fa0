/*
 * Keeps one garden bed between free and sown, and remembers that in the record of the place. A
 * focused captain sends off a seed from the ship's stores; TakeZasoby receives it and Zasiej saves
 * the species and has SetStan plant it. After the harvest UsunZasianaRosline clears the bed and
 * runs Inicjacja again, the same way in as at the start.
 */
#include "game/planet/garden/Grzadka.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/garden/Roslina.h"
#include "game/planet/garden/WlasciwosciRosliny.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Grzadka, BiblRoslin, ZasianaNaStart, RoslinaNaStart, PozSpamowania, MyKol, PokazGdyNieMaNasionka, CoIlePokazujZeCzegosNieMasz)

static Dane_Miejsca_Manager& Record() { return *Dane_Miejsca_Manager::instance; }
// Saved records are found by these two keys: a bed "X" uses "XZasiana" and "CoZasianeX". Another
// spelling would leave beds that are already saved unsown.
static std::string SownKey(const std::string& bed) { return bed + "Zasiana"; }
static std::string SpeciesKey(const std::string& bed) { return "CoZasiane" + bed; }

void Grzadka::Start() {
    // Taken before Inicjacja, since the bed's keys, and through Place() those of its plant, are
    // built from it.
    place = object->Position();
    MyName = ObiektZapisywalny::NameDoZapisu("Grzadka", place);
    Inicjacja();
}

void Grzadka::Inicjacja() {
    // Not yet in the record, or just harvested: such a bed sows itself again each time, so it
    // isn't offered to the captain.
    if (ZasianaNaStart && !Record().LoadBool(SownKey(MyName))) {
        Zasiej(*RoslinaNaStart);
        plant->SamaSiePodlewa = true;
        return;
    }
    CoZasiane = Record().LoadString(SpeciesKey(MyName));
    // The flag is asked first, so a free bed doesn't log a species that can't be found. A sown bed
    // whose species is gone from the library counts as free.
    const bool sown = Record().LoadBool(SownKey(MyName)) && BiblRoslin->GetRosline(CoZasiane);
    SetStan(sown ? JakiStan::Zasiana : JakiStan::CzekamNaZasianie);
    if (sown && ZasianaNaStart) plant->SamaSiePodlewa = true;
}

void Grzadka::SetStan(JakiStan value) {
    // The same state twice does nothing, which keeps a second plant from growing on the first.
    // CoZasiane must be set before a change to Zasiana, because SpamujRosline reads it.
    if (StanT == value) return;
    StanT = value;
    const bool free = value == JakiStan::CzekamNaZasianie;
    if (Ref<OnEnableAddToObiektyInteractable> offer = object->Get<OnEnableAddToObiektyInteractable>()) free ? offer->Subskrubuj() : offer->Unsubskrubuj();
    if (MyKol) MyKol->SetEnabled(free);
    if (!free) SpamujRosline();
}

void Grzadka::SpamujRosline() {
    const Ref<WlasciwosciRosliny> species = BiblRoslin->GetRosline(CoZasiane);
    if (!species) return;
    plant = Copy(species->PrefabRosliny, PozSpamowania->Position(), PozSpamowania->Rotation(), PozSpamowania)->Get<Roslina>();
    // StartujRosline names its record by this bed's place, and the harvest gives the bed free
    // through it.
    plant->mojaGrzadka = this;
}

void Grzadka::Zasiej(const WlasciwosciRosliny& species) {
    CoZasiane = species.NazwaRosliny;
    Record().SaveBool(SownKey(MyName), true);
    Record().SaveString(SpeciesKey(MyName), CoZasiane);
    SetStan(JakiStan::Zasiana);
}

void Grzadka::UsunZasianaRosline() {
    if (plant) Destroy(Ref<Object>(plant->object));
    plant = nullptr;
    Record().UsunDaneZBool(SownKey(MyName));
    // Without this a bed that sows itself would go from Zasiana to Zasiana, and SetStan would
    // return before it made the new plant.
    StanT = JakiStan::None;
    Inicjacja();
}

void Grzadka::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
// The harvest drops only the sown flag; here the species goes too, so nothing of the bed stays in
// the record.
void Grzadka::UsunZmienneTegoObiektu() {
    Record().UsunDaneZBool(SownKey(MyName));
    Record().UsunDaneZString(SpeciesKey(MyName));
}

// --- The captain comes with a seed. His purse holds coins alone: seeds come from the ship.

Ref<WlasciwosciRosliny> Grzadka::SpeciesThatIsToBeHad() const {
    for (const Ref<WlasciwosciRosliny>& species : BiblRoslin->AllPlants) {
        // Without a ship's store no species is found, so OnFocused returns before it uses the
        // store.
        if (ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(species->JakiegoNasionkaPotrzebuje, 1)) return species;
    }
    return nullptr;
}

bool Grzadka::CanInteract(float) {
    if (StanT != JakiStan::CzekamNaZasianie) return false;
    if (SpeciesThatIsToBeHad()) return true;
    // No hint while a seed is in the air. With the default 12, a hint at 20 s allows the next one
    // after 32 s.
    if (PokazGdyNieMaNasionka && LeciNiasionko == 0 && Time::Now() - CzasOstatniegoPokazania > CoIlePokazujZeCzegosNieMasz) {
        CzasOstatniegoPokazania = Time::Now();
        PokazGdyNieMaNasionka->SetActive(true);
    }
    return false;
}

void Grzadka::OnFocused(Ref<Object> ObiektPlayer) {
    constexpr float Pause = 5;   // s from one seed to the next
    if (StanT != JakiStan::CzekamNaZasianie || LeciNiasionko > 0 || Time::Now() - LastPoproszonePodlewanie <= Pause) return;
    const Ref<WlasciwosciRosliny> species = SpeciesThatIsToBeHad();
    if (!species) return;
    LastPoproszonePodlewanie = Time::Now();
    // Paid for at departure. TakeZasoby either sows the seed or hands it back to the store.
    ZasobyNaStatku::instance->PobierzZasoby(species->JakiegoNasionkaPotrzebuje, 1);
    ZasobyEmiter::instance->SpamujZasony(ObiektPlayer->Position(), species->JakiegoNasionkaPotrzebuje, object, SposobPrzenoszenia::Niewidoczny, 1, 0.7f, false, {});
}

void Grzadka::TakeZasoby(int, Zasoby::ItemType typ, ::SposobPrzenoszenia) {
    LeciNiasionko = 0;
    const Ref<WlasciwosciRosliny> species = BiblRoslin->GetByType(typ);
    // The bed may have been sown while the seed was flying, or nothing grows from this type; then
    // it is put into the store.
    if (species && StanT != JakiStan::Zasiana) Zasiej(*species);
    else ZasobyNaStatku::Przechowaj(typ, 1);
}
