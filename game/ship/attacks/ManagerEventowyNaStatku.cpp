/*
 * Runs the clock to the next attack on the ship, begins the attack and ends it again. CoSekunda
 * lowers the clock and queues an OdpalAtakNaStatek once IsDue holds; that event later calls
 * AtakNaStatek, which sets JestAtakNaStatek and starts the wave. A completed defence mission leads
 * through MisjaWykonana to KoniecAtakuNaStatek, while a wave that can't start or shows nobody goes
 * to AbortFailedAttack. Both ends clear the flag, refill the clock and give the ship back through
 * SterujLudkiemPoChwoli. The clock and the number of wins are kept with the saved place.
 */
#include "game/ship/attacks/ManagerEventowyNaStatku.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/data/Guid.h"
#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/ObronaStatku.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/SavedKeys.h"
#include "game/ship/attacks/DebrisFieldScheduler.h"
#include "game/ship/attacks/OdpalAtakNaStatek.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sound/AudioManager.h"

DESCRIBE(ManagerEventowyNaStatku, KtoryToAtak, KiedyPierwszyAtak, CoIleAtakNaStatek, CzasDoAtakuNaStatek, ZonePierwszegoAtaku,
         OpoznieniePierwszegoAtakuWZone, JestAtakNaStatek, On_Tick, FedbackStartSpamowanieWrogow, CoSekunda, SterujLudkiemPoChwoli)

static int Level() { return DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0; }

// --- Life

void ManagerEventowyNaStatku::OnEnable() {
    // OnDisable stopped the watchdog, so an attack that still runs gets a new one with its full
    // wait.
    if (JestAtakNaStatek) attackSpawnWatchdog = StartRoutine(Watchdog());
    Actions::BeforeSaveZmienne.Add(this, &ManagerEventowyNaStatku::WyslijDaneDoDataCR);
    Actions::MisjaWykonana.Add(this, &ManagerEventowyNaStatku::MisjaWykonana);
    // Below level 2 the tick isn't started at all, so On_Tick stays silent too.
    if (Level() < 2) return;
    PrzyspieszPierwszyAtakWDocelowejZone();
    CallLater("CoSekunda", 1, 1);
}

void ManagerEventowyNaStatku::Start() {
    LoadDane();
    GameplayMilestones::Report(MilestoneKind::ShipHistoryLoaded, this, "", 0, KtoryToAtak);
    // LoadDane has just rewritten the clock, so a cap set before it would be lost.
    PrzyspieszPierwszyAtakWDocelowejZone();
}

void ManagerEventowyNaStatku::OnDisable() {
    attackSpawnWatchdog.Stop();
    Actions::BeforeSaveZmienne.Remove(this, &ManagerEventowyNaStatku::WyslijDaneDoDataCR);
    Actions::MisjaWykonana.Remove(this, &ManagerEventowyNaStatku::MisjaWykonana);
    CancelCalls("CoSekunda");
}

// He left in the middle of it, or the ship closes.
void ManagerEventowyNaStatku::OnDestroy() {
    if (!Engine::Playing()) return;
    GameplayMilestones::Report(MilestoneKind::AttackAborted);
    ShipEventGameplayBridge::TryResolveShipAttack();
    if (MissionsManager::instance) MissionsManager::instance->ResetWhenGameOver();
}

// --- The seconds until the next one

void ManagerEventowyNaStatku::LoadDane() {
    constexpr int MostWon = 1000, Longest = 3600;   // beyond these a saved game is broken
    constexpr int Settles = 30;                     // s for who goes on with a closed game
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    int& left = CzasDoAtakuNaStatek->Value;
    // The default goes in first and stays when there is no saved place or no saved clock.
    left = KiedyPierwszyAtak;
    if (!place || !place->dane_miejsca->DictInt->Contains("CzasDoAtakuNaStatek")) return;
    KtoryToAtak = std::clamp(place->LoadInt(SavedKeys::AttacksWon), 0, MostWon);
    // A negative clock is valid, it means overdue: -40 is kept, while 5000 is dropped for the
    // default. The widening is needed because abs of the smallest int overflows.
    if (int saved = place->LoadInt("CzasDoAtakuNaStatek"); std::abs(static_cast<long long>(saved)) <= Longest) left = saved;
    if (left <= 0 && !MyShip_Manager::instance->SO_ShipRooms->BylNaMisji()) left = Settles;
}

// Runs before each save through BeforeSaveZmienne, and directly after a win.
void ManagerEventowyNaStatku::WyslijDaneDoDataCR() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    if (!place) return;
    place->SaveInt("CzasDoAtakuNaStatek", CzasDoAtakuNaStatek->Value);
    place->SaveInt(SavedKeys::AttacksWon, KtoryToAtak);
}

void ManagerEventowyNaStatku::PrzyspieszPierwszyAtakWDocelowejZone() {
    // Can only shorten the wait: with a limit of 10, a clock at 120 becomes 10 and one at 7 stays.
    // That makes it harmless to call repeatedly.
    if (KtoryToAtak == 0 && !JestAtakNaStatek && Level() == ZonePierwszegoAtaku) CzasDoAtakuNaStatek->Value = std::min(CzasDoAtakuNaStatek->Value, OpoznieniePierwszegoAtakuWZone);
}

void ManagerEventowyNaStatku::OpoznijAtakPoOdblokowaniuPrzycisku(int opoznienieSekundy) {
    // The first attack in its own area is exempt, or the delay would undo the shortening.
    if (KtoryToAtak == 0 && Level() == ZonePierwszegoAtaku) return;
    // Adds the whole delay instead of filling up to it: with 20 asked for, 5 becomes 25, and 20
    // stays 20.
    if (CzasDoAtakuNaStatek->Value < opoznienieSekundy) CzasDoAtakuNaStatek->Value += opoznienieSekundy;
}

bool ManagerEventowyNaStatku::IsDue() const {
    const Ref<GameMenager>& flow = GameMenager::instance;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    // The clock runs on below 0 while something blocks the attack, so the first tick after the
    // block is lifted finds it due.
    const bool overdue = Level() > 1 && CzasDoAtakuNaStatek->Value <= 0 && !JestAtakNaStatek;
    return overdue && flow && ship && !flow->EfektPrzejsciaDoNowegoZone && !flow->BylEfektOdblNowejArea && ship->StanStatkuT() == MyShip_Manager::StanStatku::None;
}

static bool IsQueued() { return MyEventManager::instance && MyEventManager::instance->CzyTegoRodzajuEventJestWQue(typeid(OdpalAtakNaStatek)); }

void ManagerEventowyNaStatku::CoSekunda() {
    if (Level() > 1) --CzasDoAtakuNaStatek->Value;
    // The clock stays at or below 0 while the event waits in the queue, so without IsQueued
    // another one would be added with each tick.
    if (IsDue() && MyEventManager::instance && !IsQueued()) MyEventManager::instance->AddEvent(std::make_shared<OdpalAtakNaStatek>());
    On_Tick.Raise();
}

// --- An attack

// One that is overdue may not come for a long time, and behind a leap none comes before he has opened the map again.
bool ManagerEventowyNaStatku::IsNear() const {
    const bool leapt = GameMenager::instance && GameMenager::instance->BylEfektOdblNowejArea;
    // Counts both sides of zero: with Close at 6, a clock from 5 down to -5 is near, and at -6 it
    // no longer is.
    return JestAtakNaStatek || (!leapt && std::abs(CzasDoAtakuNaStatek->Value) < Close);
}

bool ManagerEventowyNaStatku::IsNext() { return instance && (instance->IsNear() || instance->IsDue() || IsQueued()); }

// Before the first win each fifth level has a peak: level 5 gives 20. After one win the same level
// gives 7, and level 3 with two wins also gives 7.
int ManagerEventowyNaStatku::WaveLevel(int level, int won) { return won == 0 && level % 5 == 0 ? 4 * level : level + 2 * won; }

// Needs GameMenager and MyShip_Manager to exist; both are dereferenced unchecked.
void ManagerEventowyNaStatku::AtakNaStatek() {
    constexpr int LastToldLevel = 4;
    GameMenager& flow = *GameMenager::instance;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    if (ship.ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania) ship.Btn_NieBudujRezygnuj();
    if (AudioManager::instance) AudioManager::instance->LoadMusic(flow.MuzykaWalka2, 0);
    ship.WylaczWlaczKameraDrag(false);
    ship.SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::None);
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    flow.MyFunctionSkr->WlaczZoomToFitTarget();
    // Has to be set before the wave is tried, because AbortFailedAttack returns at once when it is
    // false.
    JestAtakNaStatek = true;
    if (MyShipPage::instance) MyShipPage::instance->LimitView();
    // The same id is reported again with the win, so the two reports can be matched.
    achievementAttackId = Guid::New();
    GameplayMilestones::Report(MilestoneKind::AttackStarted, this, achievementAttackId);
    // A wave that doesn't start leaves here, before the mission, the voice and the watchdog; the
    // abort refills the clock.
    if (!WaveSpamerWokolStatku::instance || !WaveSpamerWokolStatku::instance->StartSpamingWaveLevel(WaveLevel(Level(), KtoryToAtak))) return AbortFailedAttack();

    CzasDoAtakuNaStatek->Value = KiedyPierwszyAtak;
    // This mission is what ends a won attack: its completion comes back through MisjaWykonana.
    if (const Ref<MissionsManager>& missions = MissionsManager::instance) missions->AddMisionToComplete(missions->ObronaStatku.get());
    const auto runsThere = [] { return ShipIsAttacked() && !ObslugaDzialek::HoldsCaptain(); };
    const bool hasGun = ObslugaDzialek::instance && !ObslugaDzialek::instance->Dzialka.empty();
    const bool gunHelps = hasGun && !WaveSpamerWokolStatku::instance->BossPortalPending();   // a leech may keep out of its reach
    const std::string told = Language::Text(gunHelps ? "Tut_Biegnij_do_dzialka" : "ShootThemYourself");
    if (Level() <= LastToldLevel && MagaerKomunikatow::instance) MagaerKomunikatow::instance->Warn(told, 10, runsThere);
    if (const Ref<PlayerVoiceManager>& voice = PlayerVoiceManager::instance) voice->PlayZOpoznieniem(voice->atakNaStatekList, 1.5f);
    if (FedbackStartSpamowanieWrogow) FedbackStartSpamowanieWrogow->Play();
    ShipEventGameplayBridge::TryStartShipAttack(WaveSpamerWokolStatku::instance->object);
    attackSpawnWatchdog = StartRoutine(Watchdog());
}

// Looks once, 15 s after the start. The attack passes if it is already over or if the active
// spawner still has attackers pending or present.
Routine ManagerEventowyNaStatku::Watchdog() {
    co_await Seconds(15);
    const Ref<WaveSpamerWokolStatku>& attackers = WaveSpamerWokolStatku::instance;
    if (!JestAtakNaStatek || (attackers && attackers->ActiveAndEnabled() && attackers->HasPendingOrActiveAttack())) co_return;
    Log::Error("Ship attack did not spawn any enemies; restoring ship controls.", this);
    AbortFailedAttack();
}

void ManagerEventowyNaStatku::AbortFailedAttack() {
    // A second call, or one after a win, does nothing.
    if (!std::exchange(JestAtakNaStatek, false)) return;
    GameplayMilestones::Report(MilestoneKind::AttackAborted);
    // A full interval passes before the next try. KtoryToAtak isn't raised, so at the same level
    // that wave is as strong as this one.
    CzasDoAtakuNaStatek->Value = CoIleAtakNaStatek;
    if (WaveSpamerWokolStatku::instance) WaveSpamerWokolStatku::instance->CancelPendingAttack();
    if (ObslugaDzialek::instance) ObslugaDzialek::instance->FinishObronaStatku();
    ShipAttackDebris::ConsumeSpawnedDuringAttack();
    ShipEventGameplayBridge::TryResolveShipAttack();
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    const Ref<Mission> defence = missions ? missions->ObronaStatku.get() : nullptr;
    // Completing the mission instead would count as a win. It may not have been added yet, when
    // the wave failed to start.
    if (defence && missions->CzyTakaMisjaJestDodana(defence)) missions->CancelMissionWithoutCompletion(defence);
    SterujLudkiemPoChwoli();
}

void ManagerEventowyNaStatku::MisjaWykonana(MissionsManager::MisionType missionType) {
    if (missionType == MissionsManager::MisionType::ObronaStatku) KoniecAtakuNaStatek();
}

void ManagerEventowyNaStatku::KoniecAtakuNaStatek() {
    // Stopped first, so that it can't look at an attack that is already won.
    attackSpawnWatchdog.Stop();
    if (std::exchange(JestAtakNaStatek, false)) GameplayMilestones::Report(MilestoneKind::AttackWon, this, achievementAttackId);
    ShipEventGameplayBridge::TryResolveShipAttack();
    CzasDoAtakuNaStatek->Value = CoIleAtakNaStatek;
    ++KtoryToAtak;
    // Comes after the clock and the count have changed, so that the new values are the ones
    // stored.
    WyslijDaneDoDataCR();
    DebrisFieldScheduler::GetOrCreate()->ScheduleAfterAttack();
    if (AudioManager::instance) AudioManager::instance->StopMusic();
    // Until this call the ship's state isn't reset here, and IsDue demands StanStatku::None.
    CallLater("SterujLudkiemPoChwoli", 3);
}

void ManagerEventowyNaStatku::SterujLudkiemPoChwoli() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship) return;
    // Reset even if the captain looks at the map; a state left at AtakNaStatek would keep IsDue
    // false.
    ship->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    if (MyShipPage::instance) MyShipPage::instance->LimitView();
    if (!ship->ScenKontener->Active()) return;   // he looks at the map by now
    ship->WylaczWlaczKameraDrag(false);
    ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::SterujLudkiem);
    if (AudioManager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzykaStatek, 2);
    Actions::SprawdzNaCoMnieStac.Raise();
}
