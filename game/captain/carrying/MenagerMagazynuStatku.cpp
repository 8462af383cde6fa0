/*
 * Fills the lander's hold on another planet and empties it into the ship's shelves and chest at
 * home. On the way in, CzyMogePrzyjacRzeczyNaStatek checks the weight, WysylamZasoby counts what
 * is in flight, and TakeZasoby turns that into cargo when it lands. On the way out, ZrzucToCoWioze
 * starts the routine Unload, which sends off one unit at a time and finishes in EndUnloading, as
 * does a disabling in the middle of it. The last part tells whether the ship is about to leave for
 * a new zone.
 */
#include "game/captain/carrying/MenagerMagazynuStatku.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerVoiceType.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(MenagerMagazynuStatku, magazynStatku, myFunction, PrzyjecieEfekt, DzwiekDodaniaDoStatku, DzwiekOddajmowaniaZeStatku, BrakMiejscaSound,
         ZrzucToCoWioze, ZrzucToCoMamButton, TellThatItIsFull)

void MenagerMagazynuStatku::OnCreate() { instance = this; }

void MenagerMagazynuStatku::OnEnable() {
    // BrakMiejsca and KomunikatWracajDoStatku each let their message through once, so clearing
    // them here allows it again after each enabling.
    Zrzucam = BrakMiejsca = KomunikatWracajDoStatku = false;
    WagaTegoCoLeciDoMnie = quietUntil = 0;
    JestemNaInnejPlanecie = GameMenager::instance && GameMenager::instance->JestemNaInnejPlnecie;
    if (JestemNaInnejPlanecie) UpdateTextAll();
}

void MenagerMagazynuStatku::UpdateTextAll() {
    Ref<TextResources_Manager> row = GameMenager::instance->TextResources_Manager_InMiniShip;
    if (!row) return;
    // ShowCounts writes only the types still aboard, so rows of other goods have to go first.
    row->UsunWszysktie();
    magazynStatku->ShowCounts();
}

void MenagerMagazynuStatku::Sound(const Ref<AudioEvent_>& sound) {
    if (sound) sound->PlayInPoz(object->Position(), 3, 1);
}

// --- Loading

bool MenagerMagazynuStatku::CzyMogePrzyjacRzeczyNaStatek(Zasoby::ItemType typ) {
    constexpr float Rounding = 0.001f;
    // What is in flight counts as if it were aboard. With a limit of 8, 5 aboard and 2 flying, a
    // unit of 1 fits and one of 1.5 is refused. The small allowance keeps float sums from refusing
    // a load that fits exactly. Asking reserves nothing, but a refusal marks the hold as full.
    if (magazynStatku->Waga() + WagaTegoCoLeciDoMnie + MagazynStatku::WagaOf(typ) <= magazynStatku->MaxWaga + Rounding) return true;
    magazynStatku->JestemPelny = true;
    return false;
}

// A hold without capacity counts as full, which also avoids dividing by zero.
float MenagerMagazynuStatku::ProcentZapelnienia() const { return magazynStatku->MaxWaga > 0 ? magazynStatku->Waga() / magazynStatku->MaxWaga : 1; }

bool MenagerMagazynuStatku::CzyMamWMagazynieTyleTejRzeczy(Zasoby::ItemType typ, int ile) const { return magazynStatku->JakieZasobyMam().Get(typ) >= ile; }

// To be called when goods set off: otherwise several units in the air could each pass the check
// for the same free space.
void MenagerMagazynuStatku::WysylamZasoby(int ilosc, Zasoby::ItemType typ) { WagaTegoCoLeciDoMnie += MagazynStatku::WagaOf(typ) * static_cast<float>(ilosc); }

void MenagerMagazynuStatku::TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia) {
    Log::Message("TakeZasoby " + Zasoby::NameOf(typ), this);
    // Takes off what WysylamZasoby added. It stops at zero, because goods that land unannounced
    // would otherwise leave a negative weight and let in more than the hold can carry.
    WagaTegoCoLeciDoMnie = std::max(0.0f, WagaTegoCoLeciDoMnie - MagazynStatku::WagaOf(typ) * static_cast<float>(ilosc));
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    if (!JestemNaInnejPlanecie && ZasobyNaStatku::instance) {   // at home already
        Sound(DzwiekDodaniaDoStatku);
        return ZasobyNaStatku::instance->DodajZasobDoSkrzyni(typ, ilosc);
    }
    for (int i = 0; i < ilosc; ++i) Dodanie(typ);
    constexpr float Full = 0.999f;
    // Slightly below 1, so that rounding can't hide a full hold: 7.995 of 8 gives 0.9994 and
    // counts as full.
    if (ProcentZapelnienia() < Full || KomunikatWracajDoStatku || !JestemNaInnejPlanecie) return;
    KomunikatWracajDoStatku = magazynStatku->JestemPelny = true;
    TellThatItIsFull();
}

void MenagerMagazynuStatku::Dodanie(Zasoby::ItemType typ) {
    magazynStatku->Dodanie(typ, 1);
    Sound(DzwiekDodaniaDoStatku);
}

void MenagerMagazynuStatku::KomunikatBrakMiejsca() {
    constexpr float Pause = 8;   // s: he may stand beside it with his hands full
    // Repeated refusals within the pause give one message, which follows the first of them after
    // 0.2 s.
    if (CallPending("TellThatItIsFull") || Time::Now() < quietUntil) return;
    quietUntil = Time::Now() + Pause;
    CallLater("TellThatItIsFull", 0.2f);
}

void MenagerMagazynuStatku::TellThatItIsFull() {
    Sound(BrakMiejscaSound);
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    // The sound and the effect come each time; the voice, the pointer and the event only the first
    // time until OnEnable clears the mark.
    if (std::exchange(BrakMiejsca, true)) return;
    Actions::PlayerVoice.Raise(PlayerVoiceType::GoToTheShip);
    const Ref<PointerManager>& pointers = PointerManager::instance;
    Ref<Object> lander = myFunction->StatekPlayer;
    if (pointers && lander && !pointers->IsThisTargetOnTheList(lander)) pointers->AddPointer(lander, pointers->SmallArrow, true, true, false, 0.04f, false, true);
    Actions::OnShipIsFullEvent.Raise();
}

// --- Unloading

Ref<OnEnablAddMagazineShelf> MenagerMagazynuStatku::MagazynKtoryMozetoPrzyjac(Zasoby::ItemType item) {
    // The first shelf in the list that takes this very type and has room wins. Null sends the unit
    // to the chest instead.
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (!shelf || !shelf->PulkaSkrypt || !shelf->PulkaSkrypt->MagazynNaStatku) continue;
        if (shelf->PulkaSkrypt->CoPrzyjmujeNaPulke == item && shelf->PulkaSkrypt->CzyMogePrzyjacZasob(item)) return shelf;
    }
    return nullptr;
}

// Called wherever a unit ends up, on a shelf, in the chest or in store, so that a capsule is
// reported whichever way it went.
static void Delivered(Zasoby::ItemType type) {
    if (type == Zasoby::KomoraHiber) GameplayMilestones::Report(MilestoneKind::CapsuleDelivered);
}

void MenagerMagazynuStatku::WyslijNaPolke(const Ref<OnEnablAddMagazineShelf>& shelf, Zasoby::ItemType type, Vector3 from, bool zaksiegowane) {
    shelf->PulkaSkrypt->OpenRoletaEvent.Raise(true);
    shelf->PulkaSkrypt->WyslamPrzedmiotDoCiebie();
    // The callback runs on landing, so it keeps plain values and looks up the stock only then.
    // With zaksiegowane it doesn't add the unit to the stock but calls ZdejmijNadmiar for its
    // type.
    ZasobyEmiter::instance->SpamujZasony(from, type, shelf->PulkaSkrypt->object, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, false, {0, 1}, [type, zaksiegowane](int count) {
        const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
        if (stock && zaksiegowane) stock->ZdejmijNadmiar(type);
        else if (stock) stock->DodajeZasobyDoMagazynow(type, count);
        Delivered(type);
    }, {}, zaksiegowane);
    if (instance) instance->Sound(instance->DzwiekOddajmowaniaZeStatku);
}

void MenagerMagazynuStatku::ZrzucToCoMamButton() {
    // Zrzucam stays set after an unloading, so without this the button would do nothing a second
    // time.
    Zrzucam = false;
    ZrzucToCoWioze();
}

void MenagerMagazynuStatku::ZrzucToCoWioze() {
    if (std::exchange(Zrzucam, true)) return;
    magazynStatku->JestemPelny = false;
    if (!magazynStatku->CoNaStatku.empty()) StartRoutine(Unload());
}

void MenagerMagazynuStatku::Watch(const Ref<Object>& place) {
    // `watched` changes only along with the camera's targets, so that the next call knows which
    // one to remove.
    if (watched == place || !Engine::Playing()) return;
    Ref<CameraRig> camera = myFunction->CameraRig();
    if (!camera) return;
    if (watched) camera->RemoveTarget(watched, 0.6f);
    watched = place;
    if (watched) camera->AddTarget(watched, 1, 1, 0.6f);
}

Routine MenagerMagazynuStatku::Unload() {
    unloading = true;
    // Has to be asked before the loop, which empties the hold.
    const bool rescued = magazynStatku->JakieZasobyMam().Get(Zasoby::KomoraHiber) > 0;
    if (MyShip_Manager::instance) MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow);
    std::vector<Zasoby::ItemType>& hold = magazynStatku->CoNaStatku;
    while (!hold.empty()) {
        Zasoby::ItemType type = hold.back();
        // The unit leaves the hold before the routine can pause. If it is stopped at a wait, this
        // unit is already dealt with and EndUnloading books only those left, none of them twice.
        hold.pop_back();
        if (Ref<OnEnablAddMagazineShelf> shelf = MagazynKtoryMozetoPrzyjac(type)) {
            if (!watched || type == Zasoby::KomoraHiber) Watch(shelf->object);   // above all he sees where the one goes whom he rescued
            WyslijNaPolke(shelf, type, object->Position());
        } else if (Ref<Object> chest = myFunction->SkrzyniaInventory) {
            ZasobyEmiter::instance->SpamujZasony(object->Position(), type, chest, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1}, [type](int count) {
                if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(type, count);
                Delivered(type);
            });
            Sound(DzwiekOddajmowaniaZeStatku);
        } else {
            // With neither shelf nor chest there is nowhere to fly to, so the unit is stored at
            // once.
            ZasobyNaStatku::Przechowaj(type, 1);
            Delivered(type);
        }
        // Coins can be many: fifty of them ask for half a second of waiting instead of five.
        co_await Seconds(type == Zasoby::Coins ? 0.01f : 0.1f);
    }
    co_await Seconds(1);
    constexpr float Longest = 5;   // s; whatever is told afterwards may stop the time
    // Goods are booked when they land, so the end waits for them, but no longer than this in case
    // something never arrives.
    for (float waited = 0; waited < Longest && ZasobyEmiter::CosLeci(); waited += Time::Delta()) co_await NextFrame();
    EndUnloading();
    if (rescued) KomoraHibernacyjna::TellWhoWaits();
    // Saved last, so that what has landed by now is included.
    DataCr::instance->SaveZmienne(true);
}

// Cut short, too: then the rest goes into the chest at once.
void MenagerMagazynuStatku::EndUnloading() {
    // Lets the ending run once per unloading. It also keeps OnDisable from touching the hold when
    // nothing was being unloaded, as when he leaves a planet with cargo aboard.
    if (!std::exchange(unloading, false)) return;
    Watch(nullptr);
    for (Zasoby::ItemType type : std::exchange(magazynStatku->CoNaStatku, {})) {
        if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(type, 1);
        Delivered(type);
    }
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    // Only the state set by Unload is taken back; one that somebody else has set since then stays.
    if (ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow) ship->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    if (!CzyLeceDoNowejGalaktyki()) Actions::SprawdzNaCoMnieStac.Raise();
}

void MenagerMagazynuStatku::OnDisable() {
    CancelCalls();
    EndUnloading();
}

// --- Another zone

// Unless the map has opened it meanwhile.
bool MenagerMagazynuStatku::CzyLeceDoNowejGalaktyki() {
    return MyShip_Manager::instance && GameMenager::instance->EfektPrzejsciaDoNowegoZone && DataCr::instance->LoadBool(GameMenager::AreaWon);
}

void MenagerMagazynuStatku::KartaBedzieszLecialDoNowejGalaktyki() {
    // Asked before the mark is cleared, since the answer depends on it. Clearing it makes the leap
    // happen once: a second call finds no mark and returns.
    const bool leaps = CzyLeceDoNowejGalaktyki();
    GameMenager::instance->EfektPrzejsciaDoNowegoZone = false;
    if (!leaps) return;
    GameMenager::instance->AskForRateApp([] {
        // The answer may come later, when the ship or the game manager is gone, so both are looked
        // up again.
        if (GameMenager::instance && MyShip_Manager::instance) GameMenager::instance->GameOverUI->LoadUI();
    });
}
