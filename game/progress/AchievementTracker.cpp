/*
 * Holds the rules by which deeds become counts and unlocked achievements in one saved record.
 * Callers report facts; receipts and sets in the record drop repeats, counters go up, and
 * EvaluateTotals compares them with the steps in the catalogue. Unlock raises Unlocked once per
 * achievement, and Changed tells the owner that the record differs from what was saved. As the
 * state lies in the record, visits and attacks carry on after a reload.
 */
#include "game/progress/AchievementTracker.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Text.h"

AchievementTracker::AchievementTracker(Shared<AchievementState> state, std::vector<std::string> requiredTypes)
    : State(std::move(state)), requiredModuleTypes(std::move(requiredTypes)) {
    if (!State) throw std::invalid_argument("state");
    State->Normalize();
}

int AchievementTracker::Progress(AchievementId id) const {
    switch (id) {
        case AchievementId::SpaceExplorer: return static_cast<int>(State->VisitedLocations.size());
        case AchievementId::QuiteAJourney: return State->ShipEventsCompleted;
        case AchievementId::Builder: return State->ModulesBuilt;
        case AchievementId::PlanetHopper: return static_cast<int>(State->VisitedPlanets.size());
        case AchievementId::CactusHunter: return State->CactiKilled;
        case AchievementId::PirateHunter:
        // Achievements that share a counter differ only in the steps that the catalogue asks for.
        case AchievementId::PirateNightmare: return State->PiratesKilled;
        case AchievementId::Survivor: return State->EmergenciesSurvived;
        case AchievementId::VeteranCaptain:
        case AchievementId::SpaceLegend: return State->Day;
        default: return State->Unlocked->Contains(id) ? 1 : 0;
    }
}

bool AchievementTracker::Unlock(AchievementId id) {
    // Add fails for an achievement that is already there, so callers may repeat an unlock freely
    // without a second notice or save.
    if (!State->Unlocked->Add(id)) return false;
    Unlocked.Raise(id);
    Changed.Raise();
    return true;
}

void AchievementTracker::EvaluateTotals() {
    for (const AchievementDefinition& one : AchievementCatalog::All()) {
        if (one.Incremental && Progress(one.Id) >= one.Steps) Unlock(one.Id);
    }
    auto built = [this](const std::string& type) { return State->BuiltModuleTypes->Contains(type); };
    if (!requiredModuleTypes.empty() && std::ranges::all_of(requiredModuleTypes, built)) Unlock(AchievementId::ShipArchitect);
    // Raised even if nothing was unlocked: callers have just changed a counter and leave it to
    // this method to report that.
    Changed.Raise();
}

bool AchievementTracker::Receipt(const std::string& category, const std::string& id) {
    // The category keeps equal ids apart: "event:7" and "kill:7" are two receipts. A blank id is
    // refused, so an event without one doesn't count.
    return !IsBlank(id) && State->Receipts->Add(category + ":" + id);
}

// --- Places

void AchievementTracker::VisitLocation(const std::string& location, bool planet) {
    if (IsBlank(location)) return;
    bool fresh = State->VisitedLocations->Add(location);
    if (planet) {
        // Add stands before "|| fresh" so that it runs even for a known location. The other way
        // round, the planet could be left out of its set.
        fresh = State->VisitedPlanets->Add(location) || fresh;
        Unlock(AchievementId::FirstContact);
    }
    if (fresh) EvaluateTotals();
}

void AchievementTracker::BeginVisit(const std::string& planet, const std::string& visit) {
    // The same visit reported again, as after a restart, keeps its meat, iron and receipts. A new
    // visit begins from zero.
    if (visit.empty() || State->VisitId == visit) return;
    State->VisitId = visit;
    State->PlanetId = planet;
    State->VisitMeat = State->VisitIron = 0;
    State->VisitReceipts->Clear();
    Changed.Raise();
}

void AchievementTracker::EndVisit() {
    State->PlanetId = State->VisitId = std::nullopt;
    State->VisitMeat = State->VisitIron = 0;
    State->VisitReceipts->Clear();
    Changed.Raise();
}

void AchievementTracker::Collect(const std::string& visit, const std::string& receipt, bool meat, bool iron, int amount) {
    // Adding the receipt is the last condition, so a delivery refused for another reason doesn't
    // use it up.
    if (State->PlanetId.value_or("").empty() || amount < 1 || State->VisitId != visit || receipt.empty() || !State->VisitReceipts->Add(receipt)) return;
    static constexpr int Enough = 10;
    // After 7, a delivery of 25 gives min(10, 7 + 10) = 10. Capping the amount first prevents
    // overflow, and the capped sum lets the tests below compare for equality.
    auto add = [amount](int& delivered) { delivered = std::min(Enough, delivered + std::min(amount, Enough)); };
    if (meat) add(State->VisitMeat);
    if (iron) add(State->VisitIron);
    if (State->VisitMeat == Enough) Unlock(AchievementId::BigHunt);
    if (State->VisitIron == Enough) Unlock(AchievementId::IronFever);
    Changed.Raise();
}

void AchievementTracker::RegisterPlanetResources(const std::string& planet, const std::vector<std::string>& required) {
    // The first list registered for a planet stands, and once the achievement is won no more lists
    // are stored.
    if (planet.empty() || State->PlanetResources->Contains(planet) || State->Unlocked->Contains(AchievementId::NothingLeft)) return;
    Shared<PlanetResourceProgress> progress = New;
    for (const std::string& cell : required) progress->Required->Add(cell);
    State->PlanetResources[planet] = progress;
    Changed.Raise();
}

void AchievementTracker::CollectPlanetResource(const std::string& planet, const std::string& resource) {
    Shared<PlanetResourceProgress> progress = planet.empty() ? nullptr : State->PlanetResources->Get(planet);
    if (!progress || !progress->Required || !progress->Required->Contains(resource)) return;
    if (!progress->Collected) progress->Collected = New;
    if (!progress->Collected->Add(resource)) return;
    // Only required cells get into the collected set, so equal sizes mean that the two sets match.
    if (progress->Collected.size() == progress->Required.size()) {
        Unlock(AchievementId::NothingLeft);
        // The lists of other planets have no further use after the unlock and would only swell the
        // record.
        State->PlanetResources->Clear();
    }
    Changed.Raise();
}

// --- The ship

void AchievementTracker::ModuleBuilt(const std::string& receipt, const std::string& type) {
    if (!Receipt("build", receipt)) return;
    ++State->ModulesBuilt;
    if (!type.empty()) State->BuiltModuleTypes->Add(type);
    Unlock(AchievementId::HomeSweetHome);
    EvaluateTotals();
}

void AchievementTracker::CrewOnShip(int currentLivingCrew) {
    if (currentLivingCrew >= 3) Unlock(AchievementId::GrowingCrew);
    if (currentLivingCrew >= 10) Unlock(AchievementId::GettingCrowded);
}

void AchievementTracker::WeaponsOnShip(int currentWeapons) {
    if (currentWeapons >= 7) Unlock(AchievementId::BattleReady);
}

void AchievementTracker::Refuel(int before, int after, int maximum, bool playerAction) {
    // The filling must cross the mark: 90 to 100 of 100 counts, topping up a tank that is already
    // full doesn't.
    if (playerAction && maximum > 0 && before < after && before < maximum && after >= maximum) Unlock(AchievementId::FullTank);
}

void AchievementTracker::BeginAttack(const std::string& id) {
    // Repeating the start of the running attack must not wipe out that the player has helped.
    if (id.empty() || State->AttackId == id) return;
    State->AttackId = id;
    State->PlayerHelpedDuringAttack = false;
    Changed.Raise();
}

void AchievementTracker::PlayerDefenseAction() {
    if (!State->AttackId || State->PlayerHelpedDuringAttack) return;
    State->PlayerHelpedDuringAttack = true;
    Changed.Raise();
}

void AchievementTracker::FinishAttack(const std::string& id, bool survived) {
    if (id.empty() || State->AttackId != id) return;
    if (survived) {
        Unlock(AchievementId::UnderAttack);
        if (!State->PlayerHelpedDuringAttack) Unlock(AchievementId::NotMyProblem);
        // Uses the attack's id as receipt, so a resolved emergency reported with the same id isn't
        // counted again.
        CompleteShipEvent(id, true);
    }
    State->AttackId = std::nullopt;
    Changed.Raise();
}

void AchievementTracker::CompleteShipEvent(const std::string& id, bool emergency) {
    if (!Receipt("event", id)) return;
    ++State->ShipEventsCompleted;
    if (emergency) ++State->EmergenciesSurvived;
    EvaluateTotals();
}

void AchievementTracker::BackfillShipHistory(int completedAttacks) {
    if (State->ShipHistoryBackfilled) return;
    State->ShipHistoryBackfilled = true;
    if (completedAttacks > 0) {
        // The larger number is taken, not the sum, as both may hold the same attacks: 4 counted
        // and 6 in the history give 6.
        State->ShipEventsCompleted = std::max(State->ShipEventsCompleted, completedAttacks);
        State->EmergenciesSurvived = std::max(State->EmergenciesSurvived, completedAttacks);
        Unlock(AchievementId::UnderAttack);
    }
    EvaluateTotals();
}

// --- Fights and days

void AchievementTracker::EnemyKilled(const std::string& receipt, bool pirate, bool cactus, bool onPirateShip, bool onPlanet) {
    // The receipt is taken only for kills of interest, so other enemies don't fill the record.
    if ((!pirate && !cactus) || !Receipt("kill", receipt)) return;
    if (pirate) {
        ++State->PiratesKilled;
        if (onPirateShip) Unlock(AchievementId::PirateTrouble);
    }
    if (cactus && onPlanet) ++State->CactiKilled;
    EvaluateTotals();
}

void AchievementTracker::MissionCompleted(float hp, float maximum) {
    // At a maximum of 100, 4 points left count and 6 don't. A captain with none left is excluded.
    if (hp > 0 && maximum > 0 && hp <= maximum * 0.05f) Unlock(AchievementId::CloseCall);
}

void AchievementTracker::BombCascade(int distinctBombs, bool onPlanet) {
    if (distinctBombs >= 3 && onPlanet) Unlock(AchievementId::WhatABlast);
}

void AchievementTracker::RecordCalendarDay(DateTime localDate) {
    if (!State->PlayedCalendarDates->Add(localDate.Format("yyyy-MM-dd"))) return;
    int days = static_cast<int>(State->PlayedCalendarDates.size());
    // Day is the higher of the dates played and the day reported by the game. With Day at 5, a
    // third date leaves it at 5, but Changed is still raised so that the date gets saved.
    if (State->Day < days) DayReached(days);
    else Changed.Raise();
}

void AchievementTracker::DayReached(int absoluteDay) {
    // The day never goes down here, so a lower report changes nothing.
    if (State->Day >= absoluteDay) return;
    State->Day = absoluteDay;
    EvaluateTotals();
}
