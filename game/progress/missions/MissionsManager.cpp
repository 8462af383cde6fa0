/*
 * Starts missions, keeps the list of those that run, and ends them. AddMisionToComplete lists and
 * starts one; it leaves the list when it reports itself through MisjaWykonana, gives up, or is
 * taken off from outside. UI_Mision_Menager searches the same list to find a window by kind, so
 * closing a window that way has to come before the mission is taken off. The mission objects are
 * made once with the manager and used again for later runs.
 */
#include "game/progress/missions/MissionsManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/progress/missions/ObronaStatku.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/progress/tutorials/StorageTutorials.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"

DESCRIBE(MissionsManager, myFunction, UIMisionMenager, MisjeWykonaneEvent)

MissionsManager::MissionsManager()
    : RescueMission(std::make_unique<::RescueMission>()), KillAllEnemy(std::make_unique<::KillAllEnemy>()), DestroyTheShip(std::make_unique<::DestroyTheShip>()),
      HuntDownTheBugsMision(std::make_unique<::HuntDownTheBugsMision>()), WydobadzCaleZloto(std::make_unique<::WydobadzCaleZloto>()),
      ObronaStatku(std::make_unique<::ObronaStatku>()), Tu_LecPoZasobyDoNaprStatku_(std::make_unique<Tu_LecPoZasobyDoNaprStatku>()),
      Tut_NaPlaneciePierwszRaz_(std::make_unique<Tut_NaPlaneciePierwszRaz>()), Tut_NaprawStatek_(std::make_unique<Tut_NaprawStatek>()),
      Tu_UpgradeStatku_(std::make_unique<Tu_UpgradeStatku>()), Tut_TeemUI_(std::make_unique<Tut_TeemUI>()),
      Tu_Jadalnia_(std::make_unique<Tu_Jadalnia>()), Tu_Gadzety_(std::make_unique<Tu_Gadzety>()) {}

// Defined here, where the mission types are complete: the header only declares them, and
// unique_ptr needs the whole type to delete its object.
MissionsManager::~MissionsManager() = default;

void MissionsManager::OnEnable() {
    Actions::ResetWhenGameOver.Add(this, &MissionsManager::ResetWhenGameOver);
    Actions::NowyLewelRozpoczety.Add(this, &MissionsManager::NowyLewelRozpoczety);
}

void MissionsManager::OnDisable() {
    Actions::ResetWhenGameOver.Remove(this, &MissionsManager::ResetWhenGameOver);
    Actions::NowyLewelRozpoczety.Remove(this, &MissionsManager::NowyLewelRozpoczety);
    CancelAllMisions();
}

// --- The beginning of one

Mission& MissionsManager::Kind(MisionType misionType) const {
    switch (misionType) {
        case MisionType::RescueMission: return *RescueMission;
        case MisionType::KillAllEnemy: return *KillAllEnemy;
        case MisionType::DestroyTheShip: return *DestroyTheShip;
        case MisionType::HuntDownTheBugsMision: return *HuntDownTheBugsMision;
        case MisionType::WydobadzCaleZloto: return *WydobadzCaleZloto;
        case MisionType::ObronaStatku: return *ObronaStatku;
    }
    // Reached by a number outside 0 to 5 that was cast to MisionType, such as 6.
    throw std::out_of_range("misionType: there is no kind " + std::to_string(static_cast<int>(misionType)));
}

void MissionsManager::UruchomMisje(MisionType misionType) { AddMisionToComplete(&Kind(misionType)); }

void MissionsManager::AddMisionToComplete(Ref<Mission> mission) {
    // Listed before it starts, so that whatever StartMission sets off already finds it among the
    // running ones.
    MissionsToComplete.push_back(mission);
    mission->StartMission(this);
}

bool MissionsManager::CzyTakaMisjaJestDodana(const Ref<Mission>& mission) const { return std::ranges::find(MissionsToComplete, mission) != MissionsToComplete.end(); }

bool MissionsManager::CzyTakaMisjaJestWTrakcie(MisionType misionType) const {
    return std::ranges::any_of(MissionsToComplete, [&](const Ref<Mission>& mission) { return mission->misionType == misionType; });
}

// --- The end of one

bool MissionsManager::TakeOff(const Ref<Mission>& mission) {
    auto place = std::ranges::find(MissionsToComplete, mission);
    if (place == MissionsToComplete.end()) return false;
    MissionsToComplete.erase(place);
    return true;
}

void MissionsManager::MisjaWykonana(Ref<Mission> mission) {
    Log::Message("Misja wykonana", this);
    // Cancelled while it is still listed: HuntDownTheBugsMision closes its window in
    // CancelMission, and SkasujMisje looks for it through this list.
    mission->CancelMission();
    // A mission that was not on the list earns no milestone, but the action below goes out all the
    // same.
    if (TakeOff(mission)) GameplayMilestones::Report(MilestoneKind::MissionCompleted);
    Actions::MisjaWykonana.Raise(mission->misionType);
    // With two running, the first one done leaves one entry and nothing more happens; the second
    // empties the list and ends them all.
    if (MissionsToComplete.empty()) EndMissions();
}

// The window goes first, because SkasujMisje searches the list that TakeOff shortens. No
// MisjaWykonana is raised, yet an empty list still ends the missions.
void MissionsManager::CancelWybranaMisja(Ref<Mission> mission) {
    UIMisionMenager->SkasujMisje(mission->misionType);
    TakeOff(mission);
    mission->CancelMission();
    if (MissionsToComplete.empty()) EndMissions();
}

// Unlike CancelWybranaMisja, it skips EndMissions even when the list becomes empty, and does
// nothing for a mission that is not listed.
void MissionsManager::CancelMissionWithoutCompletion(Ref<Mission> mission) {
    if (!CzyTakaMisjaJestDodana(mission)) return;
    UIMisionMenager->SkasujMisje(mission->misionType);
    TakeOff(mission);
    mission->CancelMission();
}

void MissionsManager::EndMissions() {
    Actions::WszystkieMisjeWykonane.Raise();
    MisjeWykonaneEvent.Raise();
}

// --- The end of all

void MissionsManager::CancelAllMisions() {
    // Walks a copy, so that the loop holds even if the list changes while a mission is being
    // cancelled.
    for (const Ref<Mission>& mission : std::vector(MissionsToComplete)) mission->CancelMission();
    RescueMission->CancelMission();
    KillAllEnemy->CancelMission();
    if (UIMisionMenager) UIMisionMenager->UsunWszystkieOkna();
}

void MissionsManager::NowyLewelRozpoczety() {
    // Cancel before clearing: the emptied list could no longer tell which missions have to be
    // stopped.
    CancelAllMisions();
    MissionsToComplete.clear();
}
