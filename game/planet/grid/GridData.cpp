/*
 * Answers what stands on which cell from a list of placed rectangles. Queries go through Covered,
 * a map from cell to list index that is brought up to date only when somebody asks. Adding just
 * appends to the list; removing makes the map start anew.
 */
#include "game/planet/grid/GridData.h"

#include <stdexcept>

#include "engine/object/Describe.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(GridData, placements)

static std::vector<Cell> Rectangle(Cell corner, Cell size) {
    // A size of 2 by 1 at (3, 4) gives (3, 4) and (4, 4). A size of 0 gives no cells, so nothing
    // is ever in its way.
    std::vector<Cell> cells;
    for (int x = 0; x < size.x; ++x) {
        for (int y = 0; y < size.y; ++y) cells.push_back(corner + Cell(x, y));
    }
    return cells;
}

const std::unordered_map<Cell, size_t>& GridData::Covered() const {
    // Another list, or one that has become shorter, is counted from the start.
    if (counted != placements || count > placements->size()) {
        covered.clear();
        counted = placements;
        count = 0;
    }
    // Reads only what was appended: after 5 of 7 placements just indices 5 and 6. try_emplace
    // leaves a cell with the first placement that took it.
    for (; count < placements->size(); ++count) {
        for (const SerializableVector3Int& cell : placements[count].Data.SerializedOccupiedPositions) covered.try_emplace(cell.ToVector3Int(), count);
    }
    return covered;
}

bool GridData::CanPlaceObjecetAt(Cell gridPosition, Cell objectSize) const {
    const auto& taken = Covered();
    for (Cell cell : Rectangle(gridPosition, objectSize)) {
        if (taken.contains(cell)) return false;
    }
    return true;
}

void GridData::AddObjectAt(Cell gridPosition, Cell objectSize, int ID, int placedObjectIndex, Shared<PlanetCell> obiektKomorki) {
    // Checked before anything changes, so the list is as it was when this throws.
    if (!CanPlaceObjecetAt(gridPosition, objectSize)) {
        throw std::runtime_error("Cannot place object at position (" + std::to_string(gridPosition.x) + ", " + std::to_string(gridPosition.y) + ", " +
                                 std::to_string(gridPosition.z) + ") - space is already occupied.");
    }
    placements->emplace_back(gridPosition, PlacmentData(Rectangle(gridPosition, objectSize), ID, placedObjectIndex, std::move(obiektKomorki)));
}

const GridPlacement* GridData::At(Cell gridPosition) const {
    auto found = Covered().find(gridPosition);
    // Points into the list, so don't keep it beyond the next change of the list.
    return found == covered.end() ? nullptr : &placements[found->second];
}

int GridData::GetRepresentationIndex(Cell gridPosition) const {
    const GridPlacement* placement = At(gridPosition);
    return placement ? placement->Data.PlacedObjectIndex : -1;
}

void GridData::RemoveObjectAt(Cell gridPosition) {
    // Compares the corner alone: for a 2 by 2 object at (0, 0), a call with (1, 1) takes nothing
    // out.
    std::erase_if(*placements, [&](const GridPlacement& one) { return one.Position() == gridPosition; });
    // Later indices have moved, and an append could bring the list back to its old length, which
    // Covered wouldn't notice.
    counted = nullptr;
}
