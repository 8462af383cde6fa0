#pragma once

#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/data/Set.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"

// In the order of the catalog. Saved as numbers.
enum class AchievementId {
    FirstContact = 1,
    HomeSweetHome,
    GoodAsNew,
    NewRecruit,
    SpaceExplorer,
    QuiteAJourney,
    FullTank,
    Builder,
    ShipArchitect,
    NothingLeft,
    BigHunt,
    MovingDay,
    Salvager,
    GrowingCrew,
    GettingCrowded,
    PlanetHopper,
    IronFever,
    CactusHunter,
    PirateTrouble,
    PirateHunter,
    PirateNightmare,
    Survivor,
    NotMyProblem,
    UnderAttack,
    WhatABlast,
    CloseCall,
    BattleReady,
    BigGameHunter,
    VeteranCaptain,
    SpaceLegend,
};

struct AchievementDefinition {
    AchievementId Id;
    std::string Name;
    int Steps;          // the target
    bool Incremental;   // more than one step

    AchievementDefinition(AchievementId id, std::string name, int steps)
        : Id(id), Name(std::move(name)), Steps(steps), Incremental(steps > 1) {}
};

struct AchievementCatalog {
    static const std::vector<AchievementDefinition>& All();
};

// The mineable cells of a planet, each as "x:y:z", and those whose resource was brought home.
struct PlanetResourceProgress {
    Shared<Set<std::string>> Required = New, Collected = New;
};

// Progress towards all achievements, as the saved game holds it.
struct AchievementState {
    int Version = 1;
    bool Backfilled = false;              // older progress was taken over
    bool ShipHistoryBackfilled = false;   // earlier attacks on the ship were taken over
    int ModulesBuilt = 0, PiratesKilled = 0, CactiKilled = 0, ShipEventsCompleted = 0, EmergenciesSurvived = 0;
    int Day = 0;   // calendar days played
    Shared<Set<AchievementId>> Unlocked = New;
    Shared<Set<std::string>> VisitedLocations = New, VisitedPlanets = New, BuiltModuleTypes = New;
    Shared<Set<std::string>> Receipts = New;   // what was counted already: "build:", "kill:" or "event:" and an identity
    Text VisitId, PlanetId, AttackId;          // what is under way
    Shared<Set<std::string>> PlayedCalendarDates = New;   // local, "yyyy-MM-dd"
    int VisitMeat = 0, VisitIron = 0;                     // delivered in this visit, up to 10
    bool PlayerHelpedDuringAttack = false;
    Shared<Set<std::string>> VisitReceipts = New;
    Dictionary<std::string, Shared<PlanetResourceProgress>> PlanetResources = New;   // by the planet's name

    void Normalize();   // makes what an older saved game lacks
};
