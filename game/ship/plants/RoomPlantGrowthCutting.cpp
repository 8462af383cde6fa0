/*
 * Takes cells off the plant, singly, by branch or by fire, and finds which cell a world position
 * means. The cuts erase the same index from OccupiedCells and ParentCells, which run in parallel,
 * after dropping the cell's fruit and withering. FinalizeCut then rebuilds the cell cache, redraws
 * and asks for a new water reach. A cut or burn aimed at a permanent seed removes nothing; fire
 * only dries it out.
 */
#include <algorithm>

#include "engine/object/Object.h"
#include "game/interiors/Room.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/PlantGrowthView.h"
#include "game/ship/plants/RoomPlantGrowth.h"

// Cells that grew from this one stay in the state, unlike in CutBranchFromCell. A burned permanent
// seed still counts as 0 removed.
int RoomPlantGrowth::RemoveSingleCell(int cell, bool burned) {
    if (!initialized || !Grown(cell)) return 0;
    if (IsPermanentSeed(cell)) {
        if (burned) ScorchPermanentSeed(cell);
        return 0;
    }
    if (!burned && view) view->PlayCutEffect(cell);
    RemoveFruitForCell(cell);
    RemoveWitheringForCell(cell);
    const auto at = std::ranges::find(state.OccupiedCells, cell) - state.OccupiedCells.begin();
    state.OccupiedCells.erase(state.OccupiedCells.begin() + at);
    state.ParentCells.erase(state.ParentCells.begin() + at);
    FinalizeCut();
    return 1;
}

int RoomPlantGrowth::CutBranchFromCell(int cell) {
    if (!initialized || !Grown(cell) || IsPermanentSeed(cell)) return 0;
    if (view) view->PlayCutEffect(cell);
    std::vector<int> branch{cell};
    // The branch grows while it is walked, so the loop goes by index. If 6 grew from 5, 7 from 6
    // and 9 from 5, cutting 6 collects 6 and 7 and returns 2. The search in branch keeps a cell
    // from being added twice, so even a ring of parents ends.
    for (size_t next = 0; next < branch.size(); ++next) {
        for (int one : state.OccupiedCells) {
            if (cells[static_cast<size_t>(one)].parent == branch[next] && std::ranges::find(branch, one) == branch.end()) branch.push_back(one);
        }
    }
    // From the back, so that erasing doesn't shift entries still to be visited.
    for (size_t i = state.OccupiedCells.size(); i-- > 0;) {
        const int one = state.OccupiedCells[i];
        if (std::ranges::find(branch, one) == branch.end()) continue;
        RemoveFruitForCell(one);
        RemoveWitheringForCell(one);
        state.OccupiedCells.erase(state.OccupiedCells.begin() + static_cast<ptrdiff_t>(i));
        state.ParentCells.erase(state.ParentCells.begin() + static_cast<ptrdiff_t>(i));
    }
    FinalizeCut();
    return static_cast<int>(branch.size());
}

static float SquaredDistanceToSegment(Vector2 point, Vector2 start, Vector2 end) {
    const Vector2 way = end - start;
    const float length = way.LengthSquared();
    // Clamping keeps the nearest point on the link: from (0,0) to (2,0), point (3,1) gives 1.5,
    // cut to 1, and a squared distance of 2. A link of almost no length counts as a point, which
    // avoids dividing by zero.
    const float part = length > 0.000001f ? std::clamp(Dot(point - start, way) / length, 0.0f, 1.0f) : 0;
    return (point - start - way * part).LengthSquared();
}

int RoomPlantGrowth::CutAtWorldPosition(Vector3 point, float worldRadius) {
    if (!initialized || !room) return 0;
    const Vector2 at = room->object->PointToLocal(point).XY();
    const float cellRadius = std::min(layout.CellWidth(), layout.CellHeight()) * (profile ? profile->CutRadiusInCells : 0.45f);
    float best = worldRadius > 0 ? worldRadius * worldRadius : cellRadius * cellRadius;
    int nearest = -1;
    for (int cell : state.OccupiedCells) {
        const int parent = cells[static_cast<size_t>(cell)].parent;
        // A link belongs to its child cell, so a hit between two cells cuts the child's side. A
        // cell without a parent is just a point.
        const Vector2 end = layout.CellCenter(cell), start = parent >= 0 ? layout.CellCenter(parent) : end;
        const float distance = SquaredDistanceToSegment(at, start, end);
        if (distance > best) continue;
        best = distance;
        nearest = cell;
    }
    // With nothing in range nearest is still -1, which CutBranchFromCell answers with 0.
    return CutBranchFromCell(nearest);
}

// Even a full interior goes back to growing, since a cell is free again, and the wait for the next
// step starts anew. The cache must be rebuilt first: until then Grown and Hydrated still answer
// for the removed cells.
void RoomPlantGrowth::FinalizeCut() {
    state.Phase = HasPlant() ? PlantGrowthPhase::GrowingInterior : PlantGrowthPhase::Empty;
    state.TimeUntilNextStep = CurrentInterval();
    dirty = true;
    RebuildOccupancyCache();
    Show();
    RequestReach();
    RefreshSchedulerRegistration();
}

bool RoomPlantGrowth::TryGetNearestCuttableNode(Vector3 point, float maxDistance, int& cell, Vector3& cellWorldPosition) const {
    cell = -1;
    cellWorldPosition = point;
    if (!initialized || !room) return false;
    // Unlimited is the largest float, so squaring it would overflow; it is used as it is.
    float nearest = maxDistance >= Unlimited ? Unlimited : maxDistance * maxDistance;
    for (int one : state.OccupiedCells) {
        if (IsPermanentSeed(one)) continue;
        const Vector3 at = GetNodePosition(one);
        const float distance = (at - point).LengthSquared();
        if (distance > nearest) continue;
        nearest = distance;
        cell = one;
        cellWorldPosition = at;
    }
    return cell >= 0;
}

// --- Fire

void RoomPlantGrowth::SetFireScorch(int cell, float progress) { scorch[cell] = std::clamp(progress, 0.0f, 1.0f); }

void RoomPlantGrowth::RefreshFireScorchVisuals() {
    if (view) Show();
}

void RoomPlantGrowth::ClearFireScorch(int cell) {
    if (scorch.erase(cell) > 0) RefreshFireScorchVisuals();
}

int RoomPlantGrowth::BurnSingleCell(int cell) {
    // Erased first, because the redraw that follows a removal would otherwise still find the
    // scorch.
    scorch.erase(cell);
    return RemoveSingleCell(cell, true);
}

// It stays, but is dry at once.
void RoomPlantGrowth::ScorchPermanentSeed(int cell) {
    RemoveFruitForCell(cell);
    RemoveWitheringForCell(cell);
    state.WaterAmount = 0;
    state.DroughtActive = true;
    state.DroughtCutCountdown = state.DroughtRecoveryRemainingSeconds = state.DroughtRecoveryStartProgress = 0;
    state.Phase = PlantGrowthPhase::GrowingInterior;
    // A drought already longer than BlackSeconds keeps its time: with 60, an elapsed 20 becomes
    // 60, but 80 stays 80.
    state.DroughtElapsedSeconds = std::max(state.DroughtElapsedSeconds, BlackSeconds());
    state.TimeUntilNextStep = std::max(state.TimeUntilNextStep, 0.25f);
    dirty = true;
    Show();
    RequestReach();
    RefreshWaterObjects();
    RefreshSchedulerRegistration();
}
