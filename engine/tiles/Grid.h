#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A regular grid of cells that follows its object's place, rotation and scale. Tilemaps on it or below it use its
// cells.
class Grid : public Component {
public:
    Vector3 cellSize{1, 1, 0};
    Vector3 cellGap;

    Cell WorldToCell(Vector3 world) const;
    Vector3 CellToWorld(Cell cell) const;   // its lower left corner
    Vector3 CellCenter(Cell cell) const;    // in the world

    // The same in a grid's own space.
    Vector3 CellToLocal(Cell cell) const;
    Vector3 Pitch() const { return cellSize + cellGap; }
};
