#pragma once

#include <string>

#include "engine/object/Event.h"

class Entity;

enum class MilestoneKind {
    SaveLoaded,
    PlanetReady,
    PlanetLanded,
    PirateShipEntered,
    LeaveExpedition,
    ModuleBuilt,
    ShipHistoryLoaded,
    ModuleMoved,
    ModuleRepaired,
    ModuleSalvaged,
    CrewChanged,
    CapsuleDelivered,
    FuelAdded,
    EnemyDied,
    AttackStarted,
    AttackWon,
    AttackAborted,
    PlayerDefense,
    ShipEmergencyResolved,
    ShipOpportunityCompleted,
    MissionCompleted,
    MegaBossDefeated,
    DayReached,
    BombCascade,   // After: so many bombs have set each other off
};

// Something that the player has just achieved.
struct GameplayMilestone {
    MilestoneKind Kind;
    Ref<Entity> Source;   // who reports it, if that matters
    std::string Id;       // of the thing that happened, if it has one
    int Before = 0, After = 0, Maximum = 0;
};

// Gameplay tells here what the player has done; achievements, leaderboards and analytics listen. Nothing is kept.
class GameplayMilestones {
public:
    static inline Event<const GameplayMilestone&> Raised;

    static void Report(MilestoneKind kind, Ref<Entity> source = nullptr, const std::string& id = "", int before = 0, int after = 0,
                       int maximum = 0) {
        if (!Raised.Empty()) Raised.RaiseGuarded({kind, source, id, before, after, maximum});
    }
};
