/*
 * Ticks the plants that asked for it and works out anew, when asked, which cells water reaches.
 * Rooms in `all` share the water pass; those in `active` get a tick. A request merely sets
 * `connectivityDirty` and enables the component, so several before one Update cost a single pass.
 */
#include "game/ship/plants/ShipPlantGrowthScheduler.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/ship/plants/RoomPlantGrowth.h"

DESCRIBE(ShipPlantGrowthScheduler)

static bool Has(const std::vector<Ref<RoomPlantGrowth>>& list, const Ref<RoomPlantGrowth>& one) { return std::ranges::find(list, one) != list.end(); }

void ShipPlantGrowthScheduler::Track(const Ref<RoomPlantGrowth>& growth) {
    if (!growth || Has(all, growth)) return;
    all.push_back(growth);
    RequestConnectivityRefresh();
}

void ShipPlantGrowthScheduler::Untrack(const Ref<RoomPlantGrowth>& growth) {
    Unregister(growth);
    if (std::erase(all, growth) > 0) RequestConnectivityRefresh();
}

void ShipPlantGrowthScheduler::Register(const Ref<RoomPlantGrowth>& growth) {
    if (!Has(active, growth)) active.push_back(growth);
    SetEnabled(true);
}

void ShipPlantGrowthScheduler::RequestConnectivityRefresh() {
    connectivityDirty = true;
    SetEnabled(true);
}

void ShipPlantGrowthScheduler::Update() {
    // While he chooses a place for a room, the next ones keep what they drink through it.
    const bool moving = std::ranges::any_of(all, [](const Ref<RoomPlantGrowth>& one) { return one && one->IsBeingMoved(); });
    // While a room is being moved the flag stays set, which keeps the component enabled below and
    // tries again next frame.
    if (connectivityDirty && !moving) RefreshConnectivity();
    const float delta = std::min(Time::Delta(), MaxAcceptedDeltaTime);
    if (delta <= 0) return;
    // The loop walks a copy, so `active` may change during a tick: a room taken out meanwhile
    // fails `Has` and is skipped, a new one waits for the next frame.
    const std::vector<Ref<RoomPlantGrowth>> now = active;
    for (size_t i = now.size(); i-- > 0;) {
        if (!Has(active, now[i]) || (now[i] && now[i]->SchedulerTick(delta))) continue;
        std::erase(active, now[i]);
    }
    if (!connectivityDirty && active.empty()) SetEnabled(false);
}

void ShipPlantGrowthScheduler::RefreshConnectivity() {
    connectivityDirty = false;
    std::erase_if(all, [](const Ref<RoomPlantGrowth>& one) { return !one; });
    const std::vector<Ref<RoomPlantGrowth>> rooms = all;
    // Bounds the rounds if the rooms never settle: with 4 and 6 cells, at most 11.
    int guard = 1;
    for (const Ref<RoomPlantGrowth>& one : rooms) {
        one->PrepareHydrationPass();
        guard += one->ConnectivityCellCount();
    }
    for (const Ref<RoomPlantGrowth>& one : rooms) one->SeedHydrationFromRoot();
    for (bool changed = true; changed && guard > 0; --guard) {
        changed = false;
        for (const Ref<RoomPlantGrowth>& one : rooms) {
            // `|=` runs both steps even when the first has already changed something.
            changed |= one->PropagateHydrationWithinRoom();
            changed |= one->PropagateHydrationAcrossConnections();
        }
    }
    for (const Ref<RoomPlantGrowth>& one : rooms) one->CompleteHydrationPass();
}

// The first one of the farthest goes.
bool ShipPlantGrowthScheduler::TryRemoveFarthestHydratedNode(const Ref<RoomPlantGrowth>& waterSource) {
    Ref<RoomPlantGrowth> owner;
    int farthest = -1, found = -1;
    for (const Ref<RoomPlantGrowth>& one : all) {
        int cell = -1, distance = -1;
        // Starting from -1 lets distance 0 count. Of 3, 5 and 5, the first 5 is kept.
        if (!one || !one->TryGetFarthestHydratedCell(waterSource, cell, distance) || distance <= farthest) continue;
        owner = one;
        farthest = distance;
        found = cell;
    }
    return owner && owner->RemoveSingleCell(found, false) == 1;
}
