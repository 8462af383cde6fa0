/*
 * Decides some seconds after the start whether a reward box appears on the ship, and opens it when
 * it is clicked. LootBoxManager checks progress, uranium and saved times, puts the rewards into a
 * box and switches it on. LootBox_Launcher points at the free one with an arrow, and on a click
 * loads the reward window, for the other kind by way of an ad. Both use the same saved counters
 * and times: what opening writes decides when the next box is offered.
 */
#include "game/items/loot/LootBox_Launcher.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/common/TimeManager.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE_ENUM(LootBox_Launcher::Typ, Free, ForAds)
DESCRIBE(LootBox_Launcher, JakiTyp, CzyWlaczony, TimeToOpen, OffsetY, ScenLoader, WlaczNaStart)
DESCRIBE(LootBoxManager, LootFree, LootForAds, CzyDawacLootBox, TestFreeBox, TestBoxForStart)

// In the saved game.
static constexpr const char *Opened = "FreeLootBox", *Falls = "IleGameOverow" /* since the last free one */, *FreeTime = "FreeLootBoxOpenTime", *AdTime = "AdsLootBoOpenTime";

// --- The box

static bool ShipIsCalm() { return MyShip_Manager::instance && MyShip_Manager::instance->IsCalm(); }

bool LootBox_Launcher::CanInteract(float) { return CzyWlaczony && ShipIsCalm() && !CaptainRuns(); }

void LootBox_Launcher::Update() {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    // Only the free box gets an arrow. It is looked at each frame, because the ship's calm and the
    // hints may change while the box stands there.
    if (JakiTyp != Typ::Free || !pointers) return;
    if (!CzyWlaczony || !ShipIsCalm() || Hints::LeadsHim(Hints::ShuttleReady)) pointers->RemovePointer(object);   // he reads "where the arrow points"
    else if (!pointers->IsThisTargetOnTheList(object)) pointers->AddPointer(object, pointers->SmallArrow, true, true, true, 0.04f, false, true);
}

void LootBox_Launcher::OnDisable() {
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->RemovePointer(object);
}

void LootBox_Launcher::OnClick(int) {
    if (!ShipIsCalm()) return;
    if (Hangar::instance) Hangar::instance->BlockBoarding(true);   // it stands within the lander's reach
    // Holds its own copies of the loader and the rewards, since the window may come after this box
    // has been switched off.
    auto open = [loader = ScenLoader, rewards = JakaNagroda] {
        loader->LoadAndGetRootObj<UI_DanieNagrody>([rewards](Ref<UI_DanieNagrody> window) {
            if (window) window->DajNagrodeZBoxa(rewards);
        });
    };
    if (JakiTyp == Typ::Free) {
        OpenFreeLootBox();
        open();
    } else {
        // Saved before the ad begins, so the wait for the next one counts from the click, whether
        // or not the ad is watched to its end.
        DataCr::instance->SaveDateTime(AdTime, TimeManager::GetAktualnyCzas());
        if (ObslugaReklam::instance) ObslugaReklam::instance->PokazReklameZNagroda(open, nullptr);
    }
    // Off at once, so a second click can't open it again; OnDisable then takes the arrow away.
    object->SetActive(false);
}

void LootBox_Launcher::OpenFreeLootBox() {
    DataCr& store = *DataCr::instance;
    store.SaveInt(Opened, store.LoadInt(Opened) + 1);
    store.SaveInt(Falls, 0);
    store.SaveDateTime(FreeTime, TimeManager::GetAktualnyCzas());
}

// --- When boxes are there

void LootBoxManager::Start() {
    if (!MyShip_Manager::instance) return;   // a room on its own
    // Noted now, because the decision comes 12 s later and he may be alive again by then.
    BylGameOver = MyFunction::Shared()->PlayerIsDead;
    if (BylGameOver) DataCr::instance->SaveInt(Falls, DataCr::instance->LoadInt(Falls) + 1);
    CallLater("CzyDawacLootBox", 12);
}

static void Offer(const Ref<Object>& box, std::vector<UI_DanieNagrody::NagrodaComp> rewards) {
    box->GetBelow<LootBox_Launcher>(true)->JakaNagroda = std::move(rewards);
    box->SetActive(true);
}

// How long ago. It counts from now when none was opened yet, or when the clock was set back; else the box would never come.
static TimeSpan Since(const char* opened) {
    const DateTime now = TimeManager::GetAktualnyCzas(), then = DataCr::instance->LoadDataTime(opened);
    if (then > now || !DataCr::instance->CzyDatatTimeZawietaKlucz(opened)) DataCr::instance->SaveDateTime(opened, now);
    // The local value is still the old one after the save: opened at 15:00 with the clock now at
    // 14:00 gives minus one hour, which is raised to 0.
    return std::max(now - then, TimeSpan());
}

void LootBoxManager::CzyDawacLootBox() {
    constexpr int Beginner = 5, Poor = 50;   // free boxes opened; uranium
    const DataCr& store = *DataCr::instance;
    if (!Engine::IsPhone() || !store.LoadBool(SavedKeys::OpeningDone)) return;
    const int opened = store.LoadInt(Opened), level = store.InstDataKlas->Level;
    // The very first box, from level 2 on, has its own package and comes alone.
    if (opened < 1 && level > 1) return Offer(LootFree, UI_DanieNagrody::GenerujPierwszaPaczke());

    // Since stands last in the second condition because it may save a time: that happens only when
    // level and uranium already fit.
    if (opened < Beginner && BylGameOver) {
        Offer(LootFree, UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod());
    } else if (level >= 5 && ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Uranium) <= Poor && Since(FreeTime).TotalHours() >= 16) {
        Offer(LootFree, UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod());
    }
    if (opened >= 2 && Since(AdTime).Minutes() >= 4) Offer(LootForAds, UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod());
}

void LootBoxManager::TestFreeBox() { Offer(LootFree, UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod()); }
void LootBoxManager::TestBoxForStart() { Offer(LootFree, UI_DanieNagrody::GenerujPierwszaPaczke()); }
