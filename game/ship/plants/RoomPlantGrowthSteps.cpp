/*
 * Grows a plant cell by cell inside its room and seeds it into neighbouring rooms. A step gathers
 * free cells beside watered ones, draws one by weight and records it with the cell it grew from.
 * Once enough of the room is covered, steps also try the openings. Draws come from NextRandom, so
 * adding or reordering one changes how a saved plant goes on growing.
 */
#include <algorithm>
#include <cmath>

#include "engine/object/Object.h"
#include "game/interiors/Room.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/RoomPlantGrowth.h"

// --- Growing

bool RoomPlantGrowth::TryGrowOneStep() {
    if (!initialized || state.Phase != PlantGrowthPhase::GrowingInterior || GetWaterGrowthMultiplier() <= 0) return false;
    // Kept from before the step, so spreading is tried once: at the start when the threshold was
    // already passed, or at the end when this very cell reaches it.
    const bool reached = HasReachedSpreadThreshold();
    if (reached) TrySpreadIfReady();
    BuildCandidateList();
    auto checkFull = [this] {
        if (static_cast<int>(state.OccupiedCells.size()) >= growable) state.Phase = PlantGrowthPhase::InteriorFull;
    };
    dirty = true;
    // No candidate doesn't mean a full room, since free cells may lie beside dry ones only. The
    // phase then stays as it is and later steps can try again.
    if (candidates.empty()) {
        checkFull();
        return false;
    }
    const int cell = ChooseGrowthCandidate();
    CellInfo& info = cells[static_cast<size_t>(cell)];
    info.grown = true;
    info.parent = info.candidateParent;
    // Both lists grow together: the same position holds a cell and its parent.
    state.OccupiedCells.push_back(cell);
    state.ParentCells.push_back(info.parent);
    ScheduleFruitForCell(cell);
    Show(cell);
    RefreshInteractionProxy();
    RequestReach();
    if (!reached && HasReachedSpreadThreshold()) TrySpreadIfReady();
    checkFull();
    return true;
}

void RoomPlantGrowth::AddCandidate(int cell, int from) {
    CellInfo& info = cells[static_cast<size_t>(cell)];
    // A cell beside several branches is listed once, with the first of them as its parent. Twice
    // in the list, it would be drawn twice as often.
    if (info.excluded || info.grown || info.candidateParent != NotGrown) return;
    info.candidateParent = from;
    candidates.push_back(cell);
}

// Only where water reaches. Along the diagonals while there are any, if the plant likes them.
void RoomPlantGrowth::BuildCandidateList() {
    candidates.clear();
    for (CellInfo& cell : cells) cell.candidateParent = NotGrown;
    const int columns = layout.Columns, rows = layout.Rows;
    // Diagonal steps never leave the cells of one chessboard colour, so the straight ones are
    // needed to reach the other. They get their turn when no diagonal is free.
    for (bool diagonal : {true, false}) {
        if (diagonal && !(profile && profile->GrowDiagonally)) continue;
        static constexpr int Diagonal[4][2] = {{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}, Straight[4][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
        for (int from : state.OccupiedCells) {
            if (!Hydrated(from)) continue;
            for (const auto& way : diagonal ? Diagonal : Straight) {
                const int column = from % columns + way[0], row = from / columns + way[1];
                // Column and row are checked apart, because the bare index would wrap: with 4
                // columns, the cell right of 3 would be 4, at the start of the next row.
                if (column >= 0 && column < columns && row >= 0 && row < rows) AddCandidate(row * columns + column, from);
            }
        }
        if (!candidates.empty()) return;
    }
}

int RoomPlantGrowth::ChooseGrowthCandidate() {
    auto weight = [this](int cell) {
        const int column = cell % layout.Columns, row = cell / layout.Columns;
        const bool edge = column == 0 || column == layout.Columns - 1 || row == 0 || row == layout.Rows - 1;
        return edge && profile ? static_cast<uint32_t>(std::max(profile->EdgeGrowthWeight, 1)) : 1u;
    };
    uint32_t total = 0;
    for (int cell : candidates) total += weight(cell);
    // Needs at least one candidate, or this divides by zero; TryGrowOneStep returns before that.
    // With weights 3 and 1, rolls 0 to 2 take the first cell and 3 takes the second.
    uint32_t roll = NextRandom() % total;
    for (int cell : candidates) {
        if (roll < weight(cell)) return cell;
        roll -= weight(cell);
    }
    return candidates.back();
}

float RoomPlantGrowth::InitialDelay() const { return std::max(profile ? profile->InitialDelay : settings->InitialDelay, 0.0f); }

float RoomPlantGrowth::CurrentInterval() const {
    const float seconds = !profile ? settings->SecondsBetweenSteps : HasReachedSpreadThreshold() ? profile->SecondsBetweenLateSteps : profile->SecondsBetweenSteps;
    return std::max(seconds, 0.05f);
}

int RoomPlantGrowth::RollBurstStepCount() {
    if (!profile || !profile->UseGrowthBursts) return 1;
    // The upper end is never below the lower, so the modulus is at least 1. Limits 3 and 5 give 3
    // + (0 to 2), while 4 and 2 give 4.
    const int low = std::max(profile->MinStepsPerBurst, 1), high = std::max(profile->MaxStepsPerBurst, low);
    return low + static_cast<int>(NextRandom() % static_cast<uint32_t>(high - low + 1));
}

float RoomPlantGrowth::GetDelayAfterSuccessfulStep() {
    if (!profile || !profile->UseGrowthBursts || HasReachedSpreadThreshold()) return CurrentInterval();
    if (state.StepsRemainingInBurst < 1) state.StepsRemainingInBurst = RollBurstStepCount();
    // A burst of 3 counts 2, 1, 0: two short delays, then one of the pauses below, with the next
    // burst rolled already.
    if (--state.StepsRemainingInBurst > 0) return std::max(profile->SecondsBetweenSteps, 0.05f);
    state.StepsRemainingInBurst = RollBurstStepCount();
    const bool longOne = NextRandom01() < std::clamp(profile->LongPauseChance, 0.0f, 1.0f);
    return longOne ? RollRange(profile->MinLongPause, profile->MaxLongPause) : RollRange(profile->MinBurstPause, profile->MaxBurstPause);
}

// --- Into the next rooms

// Always the same for a room.
int RoomPlantGrowth::GetSpreadThresholdCellCount() const {
    const float low = std::clamp(profile ? profile->MinCoverageBeforeSpread : 0.3f, 0.05f, 0.95f);
    const float high = std::clamp(profile ? profile->MaxCoverageBeforeSpread : 0.6f, low, 0.95f);
    // Taken from the room's starting random state rather than the running one, so growing doesn't
    // move the threshold. With 21 growable cells, limits 0.3 and 0.6 and a part of 0.5, it is
    // 9.45, rounded up to 10.
    const float part = std::min(static_cast<float>((CreateInitialRandomState() & 0xFFFFFF) ^ 2718285u) / 16777215.0f, 1.0f);
    return std::clamp(static_cast<int>(std::ceil((low + (high - low) * part) * static_cast<float>(growable))), 1, std::max(growable, 1));
}

// The plant on the other side of an opening, and where it is entered.
Ref<RoomPlantGrowth> RoomPlantGrowth::Beyond(const Ref<ConnectionPoint>& point, Ref<ConnectionPoint>& entry) {
    // The entry may be set even when no plant is returned, so callers test the plant first.
    entry = point ? point->ConnectedConnectionPoint : nullptr;
    if (!entry) return nullptr;
    const Ref<Room> next = entry->RoomSkr ? entry->RoomSkr : point->ConnectedRoom;
    return next ? next->object->Get<RoomPlantGrowth>() : nullptr;
}

int RoomPlantGrowth::GetEntryCellIndex(const Ref<ConnectionPoint>& point) const {
    if (!initialized || !room || !point || !point->object->IsBelow(*room->object)) return -1;
    // An opening lies at or beyond the edge of the cells as a rule, so the nearest cell stands in
    // for it.
    return layout.GetNearestCellIndex(room->object->PointToLocal(point->object->Position()).XY());
}

bool RoomPlantGrowth::TrySpreadIfReady() {
    if (state.SpreadCooldownRemaining > 0 || !room) return false;
    std::vector<std::pair<Ref<RoomPlantGrowth>, int>> ways;
    for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
        Ref<ConnectionPoint> entry;
        const Ref<RoomPlantGrowth> next = Beyond(point, entry);
        // A neighbour joined by two usable openings is listed twice, and so is twice as likely to
        // be chosen.
        if (next && next->initialized && !next->HasPlant() && next->settings->CanBeInfected && Hydrated(GetEntryCellIndex(point))) ways.emplace_back(next, next->GetEntryCellIndex(entry));
    }
    if (ways.empty()) return false;
    const auto& [next, cell] = ways[NextRandom() % static_cast<uint32_t>(ways.size())];
    // A refusal, such as an excluded entry cell, starts no cooldown, so a later step may try
    // again.
    if (!next->TrySeedCell(cell)) return false;
    state.SpreadCooldownRemaining = profile ? RollRange(profile->MinSpreadCooldown, profile->MaxSpreadCooldown) : RollRange(45, 75);
    return dirty = true;
}

bool RoomPlantGrowth::TrySeedCell(int cell) {
    if (!initialized || !settings->CanBeInfected || HasPlant() || !Valid(cell) || cells[static_cast<size_t>(cell)].excluded) return false;
    Plant(cell);
    Show(cell);
    RefreshSchedulerRegistration();
    // Without a water source GetWaterGrowthMultiplier returns 0 and the new plant stands still, so
    // it has to ask for a hydration pass.
    RequestReach();
    return true;
}
