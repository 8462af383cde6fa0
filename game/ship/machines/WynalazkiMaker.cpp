/*
 * Runs a workshop by one call a second: it finds an inventor, measures the current gadget by the
 * time since its start, and makes it once the time is up and he is present. Start loads the state,
 * makes up for the time away and then calls OnEnable, which does nothing until loaded is set. The
 * count, the list of gadgets and the start times are shared by the live path and the catch-up, and
 * go to the saved game through ZapiszDane.
 */
#include "game/ship/machines/WynalazkiMaker.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/ui/WorldText.h"
#include "game/common/Actions.h"
#include "game/common/TimeManager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/CreatorWynalazkow.h"
#include "game/ship/machines/PlayFeedback.h"

DESCRIBE(WynalazkiMaker, CreatorWynalazkowSkr, SpamPoz, ShipRoomsSO, MaksymalnaLiczbaDoWyprodukowania, CzasProdukcjiJednegoPrzedmiotuWSekundach, ObiektZapisywalny,
         ImpulsNaTworzenie, Pracuje, TextOdlicznie, SprawdzCoSekunde, UsunProdukt)

void WynalazkiMaker::Start() {
    if (!Dane_Miejsca_Manager::instance || !CreatorWynalazkowSkr) return;
    WczytajDane();
    // Needs the loaded start time, and has to come before the calls each second begin: Finish
    // would move that start to now, and the rest of the absence would be lost.
    SprawdzajCoWyprodGdyMnieNieBylo();
    OnEnable();
}

void WynalazkiMaker::OnEnable() {
    if (!loaded) return;
    BeginToSave();
    Actions::CollectLoot.Add(this, &WynalazkiMaker::UsunZebranyProdukt);
    // Erased first, so that the workshop stands in the list once however often it is enabled.
    std::erase(ShipRoomsSO->ListaObjWynalazPracowni, Ref<WynalazkiMaker>(this));
    ShipRoomsSO->ListaObjWynalazPracowni.emplace_back(this);
    CallLater("SprawdzCoSekunde", 1, 1);
}

void WynalazkiMaker::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
    SetObecny(false);
    std::erase(ShipRoomsSO->ListaObjWynalazPracowni, Ref<WynalazkiMaker>(this));
    Actions::CollectLoot.Remove(this, &WynalazkiMaker::UsunZebranyProdukt);
}

// --- The inventor

bool WynalazkiMaker::CzyJestemWolny() {
    // Asking also frees the post: a name that is not in the dictionary, or whose bearer has no
    // health left, is dropped here.
    const Shared<ZalogantData>* his = DataCr::instance->InstDataKlas->DictMyZaloganci->Find(PracownikName);   // he may still sit in the lander
    if (!his || (*his)->Zdrowie <= 0) PracownikName.clear();
    return PracownikName.empty();
}

void WynalazkiMaker::SetObecny(bool here) {
    ObecnyT = here;
    if (here) Play(Pracuje);
    else if (Pracuje) Pracuje->Stop();
}

// --- Work

float WynalazkiMaker::Elapsed() const { return static_cast<float>((TimeManager::GetAktualnyCzas() - StartProdukcjiJednegoPrzedmiotu).TotalSeconds()); }

// A new row waits until the last gadget of the former one is taken.
bool WynalazkiMaker::CzyMoznaRozpoczacProdukcje() const { return WyprodukowaneObiekty.empty() && DataCr::instance->CzyTakiLudekIstniatje(PracownikName); }

void WynalazkiMaker::SprawdzCoSekunde() {
    if (CzyJestemWolny()) {
        Say("READY!");
        const Ref<ObslugaZachowania> inventor = ZalogaManager::instance ? ZalogaManager::instance->ZrobWynalazce() : nullptr;
        if (!inventor) return;
        // Without a name the workshop counts as free at the next call and looks again.
        PracownikName = inventor->ZalogantDataLoaded->Name.value_or("");
        const IStanZachowania* does = inventor->obecnyStan.get();
        // These three states are not broken off. He has the post all the same, but is not sent to
        // work at once.
        const bool busy = dynamic_cast<const CrewStates::ObronaStatku*>(does) || dynamic_cast<const StanIdeSpac*>(does) || dynamic_cast<const StanChceJesc*>(does);
        if (!busy) inventor->UstawStan<StanPracuje>();   // he comes at once
    }
    if (stan == Stan::Brak && CzyMoznaRozpoczacProdukcje()) {
        stan = Stan::WProdukcji;
        StartProdukcji = StartProdukcjiJednegoPrzedmiotu = TimeManager::GetAktualnyCzas();
        IloscWyprodukowanych = 0;
    }
    if (stan != Stan::WProdukcji) return;
    // At least 1, so that the division below is not by zero.
    const auto each = static_cast<float>(std::max(CzasProdukcjiJednegoPrzedmiotuWSekundach, 1));
    // With 15 s for each and 6 s gone, 9 are left and the progress is 1 - 9 / 15 = 0.4.
    const float left = each - Elapsed();
    UpdateProgres(1 - left / each);
    if (left > 0) return ShowTextIlePozstalo(left);
    // The start time stays as it is, so the gadget is made at the first call that finds him here.
    if (!ObecnyT) return Say("Waiting!");
    Finish();
}

void WynalazkiMaker::Finish() {
    // The next gadget counts from now, not from when this one was due: time spent waiting for him
    // is not credited.
    StartProdukcjiJednegoPrzedmiotu = TimeManager::GetAktualnyCzas();
    UpdateProgres(0);
    Play(ImpulsNaTworzenie);
    TworzObiekt();
    Say("READY!");
    if (++IloscWyprodukowanych >= MaksymalnaLiczbaDoWyprodukowania) stan = Stan::Brak;
}

// What he has made since the last time, and how far the next one is.
void WynalazkiMaker::SprawdzajCoWyprodGdyMnieNieBylo() {
    // Only a saved name and a running row are asked for; whether he was present plays no part in
    // the catch-up.
    if (PracownikName.empty() || stan != Stan::WProdukcji) return;
    const auto each = static_cast<float>(std::max(CzasProdukcjiJednegoPrzedmiotuWSekundach, 1));
    const float elapsed = Elapsed();
    // The cap of 1000 keeps the cast within the range of int after a very long absence; the clamp
    // then allows no more than the row still lacks. With 15 s for each, 40 s gone and none of
    // three made, 40 / 15 gives 2.
    const int made = std::clamp(static_cast<int>(std::min(elapsed / each, 1000.0f)), 0, MaksymalnaLiczbaDoWyprodukowania - IloscWyprodukowanych);
    IloscWyprodukowanych += made;
    // The remainder is carried over: of those 40 s, 10 belong to the third gadget, so its start is
    // set 10 s back.
    if (IloscWyprodukowanych >= MaksymalnaLiczbaDoWyprodukowania) stan = Stan::Brak;
    else StartProdukcjiJednegoPrzedmiotu = TimeManager::GetAktualnyCzas() - TimeSpan::FromSeconds(std::fmod(elapsed, each));
    for (int i = 0; i < made; ++i) TworzObiekt();
    Log::Message("Wyprodukowane podczas nieobecnosci: " + std::to_string(made));
}

void WynalazkiMaker::TworzObiekt() { TworzObiektZName(CreatorWynalazkowSkr->CoBedeGenerowal()); }

void WynalazkiMaker::TworzObiektZName(const std::string& id) {
    Ref<Object> gadget = CreatorWynalazkowSkr->SpamWynalazekByName(id, (SpamPoz ? SpamPoz : Ref<Object>(object))->Position());
    if (!gadget) return;   // nobody could ever take it
    if (Ref<Body> body = gadget->Get<Body>()) body->SetVelocity({Random::Range(-1.0f, 1.0f), static_cast<float>(Random::Range(5, 10))});   // several don't lie on one spot
    // The id is kept beside the object because the saved game holds ids, from which WczytajDane
    // makes the gadgets anew.
    WyprodukowaneObiekty.push_back({id, gadget});
}

void WynalazkiMaker::UsunZebranyProdukt(Ref<Object> taken) {
    // Loot that is not in this list leaves the count alone. A gadget taken while the row still
    // runs makes room for one more in it.
    if (std::erase_if(WyprodukowaneObiekty, [&](const Gadget& one) { return one.object == taken; }) > 0) IloscWyprodukowanych = std::max(IloscWyprodukowanych - 1, 0);
}

void WynalazkiMaker::UsunProdukt() {
    // Only the entry and the count go; the object itself is not destroyed here.
    if (!WyprodukowaneObiekty.empty()) UsunZebranyProdukt(Ref<Object>(WyprodukowaneObiekty.front().object));
}

// --- What it shows

void WynalazkiMaker::Say(const char* term) {
    if (TextOdlicznie) TextOdlicznie->SetText(Language::Text(term));
}

void WynalazkiMaker::ShowTextIlePozstalo(float seconds) {
    const int left = static_cast<int>(seconds);
    char text[32];
    // Parts of a second are cut off, and hours wrap at 24: 3725 s shows 01:02:05.
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", left / 3600 % 24, left / 60 % 60, left % 60);
    if (TextOdlicznie) TextOdlicznie->SetText(text);
}

// --- The saved game

void WynalazkiMaker::WczytajDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    loaded = true;
    // Each number but that of WProdukcji is read as Brak, so a stored value outside the enum
    // cannot get in.
    stan = place.LoadInt(Key("Stan")) == static_cast<int>(Stan::WProdukcji) ? Stan::WProdukcji : Stan::Brak;
    StartProdukcji = place.LoadPastTime(Key("StartProdukcji"));
    StartProdukcjiJednegoPrzedmiotu = place.LoadPastTime(Key("StartProdukcjiJednegoPrzedmiotu"));
    PracownikName = place.LoadString(Key("PracownikName"));
    for (const std::string& id : place.LoadListString(Key("CoWyprodukowalem"))) {
        // A list longer than the limit, as after the limit was lowered, is cut off there.
        if (static_cast<int>(WyprodukowaneObiekty.size()) < MaksymalnaLiczbaDoWyprodukowania) TworzObiektZName(id);
    }
    // Set after the gadgets are back, and held to the limit: the catch-up uses the limit minus
    // this as an upper bound, which must not fall below 0.
    IloscWyprodukowanych = std::clamp(place.LoadInt(Key("IloscWyprodukowanych")), 0, MaksymalnaLiczbaDoWyprodukowania);
}

void WynalazkiMaker::ZapiszDane(Dane_Miejsca_Manager& place) {
    List<std::string> ids = New;
    for (const Gadget& one : WyprodukowaneObiekty) ids->push_back(one.id);
    // The keys have to be the same here, in WczytajDane and in UsunDane; a new value needs a line
    // in all three.
    place.SaveInt(Key("Stan"), static_cast<int>(stan));
    place.SaveDateTime(Key("StartProdukcji"), StartProdukcji);
    place.SaveDateTime(Key("StartProdukcjiJednegoPrzedmiotu"), StartProdukcjiJednegoPrzedmiotu);
    place.SaveInt(Key("IloscWyprodukowanych"), IloscWyprodukowanych);
    place.SaveString(Key("PracownikName"), PracownikName);
    place.SaveListString(Key("CoWyprodukowalem"), ids);
}

void WynalazkiMaker::UsunDane(Dane_Miejsca_Manager& place) {
    for (const char* number : {"Stan", "IloscWyprodukowanych"}) place.DeleteInt(Key(number));
    for (const char* moment : {"StartProdukcji", "StartProdukcjiJednegoPrzedmiotu"}) place.DeleteDateTime(Key(moment));
    place.UsunDaneZString(Key("PracownikName"));
    place.DeleteListString(Key("CoWyprodukowalem"));
}
