/*
 * Finds how far water gets through the plants of joined rooms, then starts or stops withering by
 * the result. A pass clears the old marks, seeds a rooted plant at distance 0, spreads distances
 * along branches and through openings, and completes. Both spreading methods return whether
 * anything changed, so they can be repeated until nothing does. Distances only shrink between
 * clearing and completion, which brings the spreading to an end.
 */
#include <algorithm>

#include "game/interiors/Room.h"
#include "game/ship/plants/RoomPlantGrowth.h"

void RoomPlantGrowth::PrepareHydrationPass() {
    for (CellInfo& cell : cells) {
        cell.hydrated = false;
        cell.distance = Unreached;
    }
    waterSource = nullptr;
}

void RoomPlantGrowth::SeedHydrationFromRoot() {
    if (!ParticipatesInConnectivity() || !HasRootSeed()) return;
    CellInfo& seed = cells[static_cast<size_t>(GetSeedCellIndex())];
    seed.hydrated = true;
    seed.distance = 0;
    waterSource = this;
    UpdateDroughtState();
}

// Both ways along each branch; every cell ends with its distance to the nearest seed.
bool RoomPlantGrowth::PropagateHydrationWithinRoom() {
    if (!ParticipatesInConnectivity() || !waterSource) return false;
    bool changed = false;
    auto flow = [&changed](const CellInfo& from, CellInfo& to) {
        // The limit keeps the sum below Unreached, so a watered cell never ends up with the mark
        // of a dry one.
        if (!from.hydrated || from.distance > Unreached - 2 || from.distance + 1 >= to.distance) return;
        to.distance = from.distance + 1;
        to.hydrated = changed = true;
    };
    // Where parents are listed before their children, water runs down a whole branch in one call
    // but climbs only one cell from a tip, hence the result that asks for another call.
    for (int index : state.OccupiedCells) {
        CellInfo& cell = cells[static_cast<size_t>(index)];
        if (!Grown(cell.parent)) continue;
        CellInfo& parent = cells[static_cast<size_t>(cell.parent)];
        flow(parent, cell);
        flow(cell, parent);
    }
    return changed;
}

bool RoomPlantGrowth::PropagateHydrationAcrossConnections() {
    if (!ParticipatesInConnectivity() || !waterSource || !room) return false;
    bool changed = false;
    for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
        Ref<ConnectionPoint> entry;
        const Ref<RoomPlantGrowth> next = Beyond(point, entry);
        if (!next || !next->ParticipatesInConnectivity()) continue;
        const int cell = GetEntryCellIndex(point);
        // GetEntryCellIndex gives -1 for an opening it can't place, so this check must come before
        // the lookup in cells.
        if (!Hydrated(cell)) continue;
        const int distance = cells[static_cast<size_t>(cell)].distance;
        changed |= next->MarkHydratedFromSource(next->GetEntryCellIndex(entry), waterSource, distance >= Unreached - 1 ? Unreached : distance + 1);
    }
    return changed;
}

bool RoomPlantGrowth::MarkHydratedFromSource(int cell, const Ref<RoomPlantGrowth>& source, int distance) {
    // An equal distance is refused as well, or two rooms could report changes to each other
    // without end.
    if (!ParticipatesInConnectivity() || !source || !Grown(cell) || distance >= cells[static_cast<size_t>(cell)].distance) return false;
    cells[static_cast<size_t>(cell)].distance = distance;
    cells[static_cast<size_t>(cell)].hydrated = true;
    if (!HasRootSeed()) waterSource = source;   // else it drinks from its own tank, however near the next one is
    return true;
}

void RoomPlantGrowth::CompleteHydrationPass() {
    if (!initialized || paused) return;
    reachChanged = false;
    const std::vector<int> grown = state.OccupiedCells;
    for (int cell : grown) Hydrated(cell) ? CancelWithering(cell) : StartWithering(cell);
    // Set by StartWithering and CancelWithering only for cells that changed sides, so an unchanged
    // reach costs no redraw.
    if (reachChanged) Show();
    RefreshFruitPendingFlag();   // ripe fruit shows as soon as water is there
    RefreshWaterObjects();
    RefreshSchedulerRegistration();
}

bool RoomPlantGrowth::TryGetFarthestHydratedCell(const Ref<RoomPlantGrowth>& source, int& cell, int& distance) const {
    cell = distance = -1;
    if (!initialized || paused || !source || waterSource != source) return false;
    for (int one : state.OccupiedCells) {
        const CellInfo& info = cells[static_cast<size_t>(one)];
        // Of equally far cells the first listed wins: distances 0, 2, 2 give the second cell.
        if (!info.hydrated || info.distance == Unreached || info.distance <= distance || (settings->StartsWithSeed && IsPermanentSeed(one))) continue;
        cell = one;
        distance = info.distance;
    }
    return cell >= 0;
}
