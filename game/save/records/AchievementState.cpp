/*
 * Describes the achievement records to the engine, supplies the fixed catalog of achievements with
 * their step targets, and fills gaps in progress loaded from an older save. The catalog is shared
 * and read-only, while AchievementState is the player's own progress.
 */
#include "game/save/records/AchievementState.h"

#include "engine/object/Describe.h"

// A new achievement needs a value in the enum, a name here and an entry in the catalog. Since the
// numbers are saved, new values belong at the end.
DESCRIBE_ENUM(AchievementId, FirstContact, HomeSweetHome, GoodAsNew, NewRecruit, SpaceExplorer, QuiteAJourney, FullTank, Builder, ShipArchitect, NothingLeft, BigHunt, MovingDay, Salvager, GrowingCrew, GettingCrowded, PlanetHopper, IronFever, CactusHunter, PirateTrouble, PirateHunter, PirateNightmare, Survivor, NotMyProblem, UnderAttack, WhatABlast, CloseCall, BattleReady, BigGameHunter, VeteranCaptain, SpaceLegend)
DESCRIBE(PlanetResourceProgress, Required, Collected)
DESCRIBE(AchievementState, Version, Backfilled, ShipHistoryBackfilled, ModulesBuilt, PiratesKilled, CactiKilled, ShipEventsCompleted,
         EmergenciesSurvived, Day, Unlocked, VisitedLocations, VisitedPlanets, BuiltModuleTypes, Receipts, VisitId, PlanetId, AttackId,
         PlayedCalendarDates, VisitMeat, VisitIron, PlayerHelpedDuringAttack, VisitReceipts, PlanetResources)

const std::vector<AchievementDefinition>& AchievementCatalog::All() {
    using enum AchievementId;
    // Built on the first call and then shared by all callers, so references to it stay valid. A
    // target above 1 makes an entry incremental: SpaceExplorer with 3 is, FirstContact with 1 is
    // not.
    static const std::vector<AchievementDefinition> all = {
        {FirstContact, "First Contact", 1},
        {HomeSweetHome, "Home Sweet Home", 1},
        {GoodAsNew, "Good as New", 1},
        {NewRecruit, "New Recruit", 1},
        {SpaceExplorer, "Space Explorer", 3},
        {QuiteAJourney, "Quite a Journey", 6},
        {FullTank, "Full Tank", 1},
        {Builder, "Builder", 5},
        {ShipArchitect, "Ship Architect", 1},
        {NothingLeft, "Nothing Left", 1},
        {BigHunt, "Big Hunt", 1},
        {MovingDay, "Moving Day", 1},
        {Salvager, "Salvager", 1},
        {GrowingCrew, "Growing Crew", 1},
        {GettingCrowded, "Getting Crowded", 1},
        {PlanetHopper, "Planet Hopper", 30},
        {IronFever, "Iron Fever", 1},
        {CactusHunter, "Cactus Hunter", 20},
        {PirateTrouble, "Pirate Trouble", 1},
        {PirateHunter, "Pirate Hunter", 25},
        {PirateNightmare, "Pirate Nightmare", 100},
        {Survivor, "Survivor", 20},
        {NotMyProblem, "Not My Problem", 1},
        {UnderAttack, "Under Attack!", 1},
        {WhatABlast, "What a Blast!", 1},
        {CloseCall, "Close Call", 1},
        {BattleReady, "Battle Ready", 1},
        {BigGameHunter, "Big Game Hunter", 1},
        {VeteranCaptain, "Veteran Captain", 30},
        {SpaceLegend, "Space Legend", 50},
    };
    return all;
}

void AchievementState::Normalize() {
    // Only null fields are replaced, so a second call changes nothing. Unlocked stands apart from
    // the loop because its set holds ids and the others hold strings.
    if (!Unlocked) Unlocked = New;
    for (auto* set : {&VisitedLocations, &VisitedPlanets, &BuiltModuleTypes, &Receipts, &PlayedCalendarDates, &VisitReceipts}) {
        if (!*set) *set = New;
    }
    if (!PlanetResources) PlanetResources = New;
}
