/*
 * Cuts the filled cells of a generated planet into blocks at least two cells wide and two high,
 * with empty rows directly above and below. FindRectangles first copies the cells' state into
 * flags, then walks them row by row from the bottom, starting a block at each filled cell that no
 * earlier block has marked. It needs a planet that has already been drawn, since both the grid
 * size and the cells come from the generator.
 */
#include "game/planet/grid/GridSerach.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/planet/making/GeneratorPlanety.h"

DESCRIBE(GridSerach, GenerPlanetaSkr, FindRectangles)

bool GridSerach::At(const Flags& flags, int x, int y) {
    // Cells outside the flags read as empty, so callers may ask for the row below or above a block
    // without checking the edge first.
    return x >= 0 && y >= 0 && x < static_cast<int>(flags.size()) && y < static_cast<int>(flags[static_cast<size_t>(x)].size()) &&
           flags[static_cast<size_t>(x)][static_cast<size_t>(y)];
}

void GridSerach::FindRectangles() {
    int width = std::max(GenerPlanetaSkr->SizeGrid_X, 0), height = std::max(GenerPlanetaSkr->SizeGrid_Y, 0);
    foundRectangles.clear();
    isUsed.assign(static_cast<size_t>(width), std::vector<bool>(static_cast<size_t>(height)));
    visited = isUsed;
    for (const auto& [key, cell] : GenerPlanetaSkr->GridCellsDictionary) {
        Cell at = cell->PozycjaNaGridzie2D();
        if (cell->isUsed && at.x >= 0 && at.y >= 0 && at.x < width && at.y < height) isUsed[static_cast<size_t>(at.x)][static_cast<size_t>(at.y)] = true;
    }
    // Row 0 and column 0 never start a block.
    for (int y = 1; y < height; ++y) {
        for (int x = 1; x < width; ++x) {
            if (At(isUsed, x, y) && !At(visited, x, y)) FindRectangleFrom(x, y);
        }
    }
}

// The narrowest block that fits is taken.
void GridSerach::FindRectangleFrom(int startX, int startY) {
    if (Extent - startY < 2) return;
    int highest = std::max(std::min(Extent - startY, 10), 2);
    // Width grows in the outer loop, so a slab 6 wide and 3 high becomes three blocks of 2 by 3.
    // Height 2 fails there because the row above is still filled.
    for (int width = 2; width <= 20; ++width) {
        for (int height = 2; height <= highest; ++height) {
            if (!CanFormRectangle(startX, startY, width, height)) continue;
            MarkVisited(startX, startY, width, height);
            foundRectangles.push_back({startX, startY, width, height});
            return;
        }
    }
}

bool GridSerach::CanFormRectangle(int x, int y, int width, int height) const {
    if (x + width > Extent || y + height > Extent) return false;
    for (int column = x; column < x + width; ++column) {
        // The sides are not looked at, which is what lets a long slab be split into neighbouring
        // blocks.
        if (At(isUsed, column, y - 1) || At(isUsed, column, y + height)) return false;
        for (int row = y; row < y + height; ++row) {
            if (!At(isUsed, column, row)) return false;
        }
    }
    return true;
}

void GridSerach::MarkVisited(int x, int y, int width, int height) {
    for (int column = x; column < x + width; ++column) {
        // Indexing without At is possible because CanFormRectangle found each of these cells
        // filled, hence within the flags.
        for (int row = y; row < y + height; ++row) visited[static_cast<size_t>(column)][static_cast<size_t>(row)] = true;
    }
}
