/*
 * Decides when the goals of a place are reached, and guides the player with arrows and counts on
 * the way. The capsule and enemy missions look at shared lists once a second from a routine, while
 * the others wait for actions. Each start first cancels what is left of an earlier run, since the
 * same object is used again. All of them end by calling MisjaWykonana on the manager, which calls
 * back into their CancelMission and so stops their routines and takes off their handlers.
 */
#include "game/progress/missions/PlaceMissions.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "engine/object/Object.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/hints/PointerManager.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/UI_Mision_Menager.h"

static const PlanetaData& Planet() { return *Place_Manager::instance->LoadedPlanetData; }

// --- Capsules ----------------------------------------------------------------------------------------------------------

static std::vector<Ref<Object>>& Capsules() {
    // This is the shared list itself, not a copy. Null entries are dropped at each call, so that
    // its size counts only capsules that are still there.
    std::vector<Ref<Object>>& list = MyFunction::Shared()->ObiektyZasobyDoZebrania;
    std::erase(list, nullptr);
    return list;
}

static void PointAt(const Ref<Object>& target) {
    PointerManager& pointers = *PointerManager::instance;
    const bool towed = target->layer == OnLayer::TowLine;   // somebody has it already
    if (!towed && !pointers.IsThisTargetOnTheList(target)) pointers.AddPointer(target, pointers.SmallArrow, true, true, true, 0.04f, false, false);
}

// The nearest one is returned even when PointAt sets no arrow because it is being towed. At equal
// distance the earlier entry of the list wins.
Ref<Object> PointAtNearestCastaway() {
    const std::vector<Ref<Object>>& waiting = Capsules();
    const Vector3 lander = MyFunction::Shared()->StatekPlayer->Position();
    const auto nearest = std::ranges::min_element(waiting, {}, [lander](const Ref<Object>& one) { return Distance(one->Position(), lander); });
    if (nearest == waiting.end()) return nullptr;
    PointAt(*nearest);
    return *nearest;
}

void RescueMission::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    _missionsManager = missionsManager;
    isMissionActive = true;
    looking = _missionsManager->StartRoutine(SprawdzamCzyWszystkieKapsulyZebrane());
    Actions::ZasobZebranyPrzezPlayera.Add(this, &RescueMission::ZasobZebranyPrzezPlayera);
    Actions::ZasobZebranyPrzezStatek.Add(this, &RescueMission::ZasobZebranyPrzezStatek);
}

void RescueMission::CancelMission() {
    isMissionActive = false;
    looking.Stop();
    Actions::ZasobZebranyPrzezPlayera.Remove(this, &RescueMission::ZasobZebranyPrzezPlayera);
    Actions::ZasobZebranyPrzezStatek.Remove(this, &RescueMission::ZasobZebranyPrzezStatek);
}

Routine RescueMission::SprawdzamCzyWszystkieKapsulyZebrane() {
    // Waits before the first look, so a place without capsules is done after about a second and
    // not within StartMission.
    do co_await Seconds(1);
    while (!Capsules().empty());
    // This comes last because it leads back to CancelMission, which stops this very routine.
    _missionsManager->MisjaWykonana(this);
}

void RescueMission::ZasobZebranyPrzezPlayera(Ref<Object> target) {
    PointerManager& pointers = *PointerManager::instance;
    pointers.RemovePointer(target);
    if (const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer) {
        if (pointers.IsThisTargetOnTheList(lander)) return;
        PointAt(lander);
    }
    if (Capsules().size() == 1) Actions::GoToTheShip.Raise();
}

void RescueMission::ZasobZebranyPrzezStatek(Ref<Object> target) {
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    PointerManager::instance->RemovePointer(target);
    // The arrow to the lander is taken off even if it is needed again: with no capsule left, the
    // next line sets it anew.
    PointerManager::instance->RemovePointer(lander);
    PointAt(Capsules().empty() ? lander : Capsules().front());
}

// --- Enemies -----------------------------------------------------------------------------------------------------------

void KillAllEnemy::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    _missionsManager = missionsManager;
    isMissionActive = true;
    looking = _missionsManager->StartRoutine(Sprawdzam());
}

void KillAllEnemy::CancelMission() {
    isMissionActive = false;
    looking.Stop();
}

bool KillAllEnemy::CzySaWrogowie() const { return !MyFunction::Shared()->EnemyList.empty(); }

// Looks go in rounds of four, and one sighting spoils the whole round. If the last enemy falls
// after 1.5 s, the look at 1 s has seen it, so the round from 5 s to 8 s is the first empty one
// and the mission is done at about 8 s, not 5.5 s.
Routine KillAllEnemy::Sprawdzam() {
    for (bool anybody = true; anybody;) {
        anybody = false;
        for (int look = 0; look < 4; ++look) {
            co_await Seconds(1);
            anybody |= CzySaWrogowie();
        }
    }
    MisjaWykonana();
}

void KillAllEnemy::MisjaWykonana() {
    Actions::GoToTheShip.Raise();
    _missionsManager->MisjaWykonana(this);
}

// --- The pirate ship ---------------------------------------------------------------------------------------------------

void DestroyTheShip::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    _missionsManager = missionsManager;
    // No routine is needed here, so isMissionActive stays false while this mission runs.
    Actions::WysadzStatek.Add(this, &DestroyTheShip::MisjaWykonana);
}

void DestroyTheShip::CancelMission() { Actions::WysadzStatek.Remove(this, &DestroyTheShip::MisjaWykonana); }

void DestroyTheShip::MisjaWykonana() {
    _missionsManager->MisjaWykonana(this);
    // Raised after the manager has taken the mission off, so listeners find it no longer running.
    Actions::NiechStatekPodleciPodPlayera.Raise();
}

// --- Counts ------------------------------------------------------------------------------------------------------------

void CountingMission::Open(Ref<MissionsManager> manager, std::string lineTerm, int howMany) {
    missionsManagerTemp = manager;
    term = std::move(lineTerm);
    all = left = howMany;
    manager->UIMisionMenager->AddMisionToComplete(this, "", Format(Language::Text(term), {0, all}));
    // CancelMission leaves this handler in place, so it is removed before it is added and a second
    // run does not translate twice.
    Language::changed.Remove(this, &CountingMission::Translate);
    Language::changed.Add(this, &CountingMission::Translate);
    // With nothing to count no action may ever come, so the line is crossed out at once and the
    // mission ends 3 s later.
    if (all == 0) Show(0);
}

std::string CountingMission::Line() const {
    // Turns what is left into what is done: with all = 5 and left = 2 it reads 3 of 5.
    std::string line = Format(Language::Text(term), {all - left, all});
    return left > 0 ? line : "<s>" + line + "</s>";
}

void CountingMission::Translate() {
    // The language may change after the window is gone; Rewrite then finds none and does nothing.
    if (missionsManagerTemp && missionsManagerTemp->UIMisionMenager) missionsManagerTemp->UIMisionMenager->Rewrite(this, Line());
}

void CountingMission::Show(int remaining) {
    // Once the finish is under way further counts are ignored, so it is not started twice and the
    // crossed-out line stays as it is.
    if (finishing) return;
    left = remaining;
    UI_Mision_Menager& windows = *missionsManagerTemp->UIMisionMenager;
    windows.UpdateTextWMisji(this, "", Line());
    windows.EfektPunchOknaMiji(this);
    if (left <= 0) finishing = missionsManagerTemp->StartRoutine(Finish());
}

Routine CountingMission::Finish() {
    co_await Seconds(3);
    missionsManagerTemp->MisjaWykonana(this);
}

void CountingMission::CancelMission() {
    finishing.Stop();
    // Show tests this handle, so it is emptied and not just stopped; otherwise the next run would
    // never update its line.
    finishing = {};
}

void CountingMission::CloseWindow() {
    // The window is found by kind among the running missions, so this works only while the mission
    // is still listed. On the first start no manager is known yet, hence the check.
    if (missionsManagerTemp && missionsManagerTemp->UIMisionMenager) missionsManagerTemp->UIMisionMenager->SkasujMisje(misionType);
}

void HuntDownTheBugsMision::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    Open(missionsManager, "mission_hunt", Planet().IleWrogowZMieskiem);
    Actions::WrogZMieskiemZabity.Add(this, &HuntDownTheBugsMision::OnEnemyWithMeatKilled);
}

void HuntDownTheBugsMision::CancelMission() {
    Actions::WrogZMieskiemZabity.Remove(this, &HuntDownTheBugsMision::OnEnemyWithMeatKilled);
    CountingMission::CancelMission();
    CloseWindow();
}

void HuntDownTheBugsMision::OnEnemyWithMeatKilled(int remainingEnemies) { Show(remainingEnemies); }

static int UraniumLeft() {
    // Only the first uranium deposit counts. Without a list or such a deposit the result is 0,
    // which Open takes as a goal already reached.
    const PlanetaData& planet = Planet();
    if (!planet.ResourceMineraly) return 0;
    for (const IleResourcow& deposit : planet.ResourceMineraly) {
        if (deposit.Typ == Zasoby::Uranium) return deposit.Ilosc;
    }
    return 0;
}

void WydobadzCaleZloto::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    Open(missionsManager, "mission_uranium", UraniumLeft());
    Actions::OdjecieMineralowZPlanety.Add(this, &WydobadzCaleZloto::OdjecieMineralowZPlanety);
}

void WydobadzCaleZloto::CancelMission() {
    Actions::OdjecieMineralowZPlanety.Remove(this, &WydobadzCaleZloto::OdjecieMineralowZPlanety);
    // CloseWindow is not called here, so when the mission is done its crossed-out line stays on
    // the screen.
    CountingMission::CancelMission();
}

// The action carries no number, so the planet is read again: from 12 at the start to 10 now, the
// line shows 2 of 12.
void WydobadzCaleZloto::OdjecieMineralowZPlanety() { Show(UraniumLeft()); }
