#pragma once

#include <unordered_map>

#include "engine/object/Asset.h"
#include "game/save/records/GridPlacement.h"

// What stands on a grid, rectangle by rectangle. Planets share the list with their record.
class GridData : public Asset {
public:
    List<GridPlacement> placements = New;   // replace it or append to it, but take things out with RemoveObjectAt

    // A size counts cells to the right and up from the position.
    bool CanPlaceObjecetAt(Cell gridPosition, Cell objectSize) const;   // nothing is in the way
    // Throws when something is.
    void AddObjectAt(Cell gridPosition, Cell objectSize, int ID, int placedObjectIndex, Shared<PlanetCell> obiektKomorki);
    const GridPlacement* At(Cell gridPosition) const;                   // the first one that covers the cell; may be none
    int GetRepresentationIndex(Cell gridPosition) const;                // the index of its object; -1: none
    void RemoveObjectAt(Cell gridPosition);                             // those that begin there

private:
    const std::unordered_map<Cell, size_t>& Covered() const;
    mutable std::unordered_map<Cell, size_t> covered;   // which placement was the first on a cell
    mutable List<GridPlacement> counted;                // the list that this tells of
    mutable size_t count = 0;                           // and how much of it
};
