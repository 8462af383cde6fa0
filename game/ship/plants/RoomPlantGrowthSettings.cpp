/*
 * Divides a room into a grid of cells and converts between cell numbers and positions.
 * ResolveLayout takes the room's size, the padding and the wanted cell size, and the layout it
 * returns does the conversions. Cells are numbered row by row, so number = row * Columns + column.
 */
#include "game/ship/plants/RoomPlantGrowthSettings.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/tiles/Grid.h"
#include "game/interiors/Room.h"

DESCRIBE(RoomPlantGrowthSettings, CanBeInfected, StartsWithSeed, SeedIsPermanent, SeedPosition01, FallbackCellSize, InteriorPadding, ExcludedCells,
         SecondsBetweenSteps, InitialDelay, MaxStepsPerFrame, PlantPrefab, PlaceholderSprite, PlaceholderColor, CellScale, Jitter, ScaleJitter,
         RotationJitter, VisualSeed, SortingLayerName, SortingOrder)

RoomPlantGridLayout::RoomPlantGridLayout(int columns, int rows, Rect localArea)
    : Columns(std::max(columns, 1)), Rows(std::max(rows, 1)), LocalArea(localArea) {}

Vector2 RoomPlantGridLayout::CellCenter(int cell) const {
    float column = static_cast<float>(cell % Columns), row = static_cast<float>(cell / Columns);
    return {LocalArea.x + (column + 0.5f) * CellWidth(), LocalArea.y + (row + 0.5f) * CellHeight()};
}

int RoomPlantGridLayout::GetCellIndex(Vector2 normalizedPosition) const {
    // Halves go to the even neighbour.
    auto pick = [](float part, int count) { return static_cast<int>(std::nearbyint(std::clamp(part, 0.0f, 1.0f) * static_cast<float>(count - 1))); };
    return pick(normalizedPosition.x, Columns) + pick(normalizedPosition.y, Rows) * Columns;
}

int RoomPlantGridLayout::GetNearestCellIndex(Vector2 localPosition) const {
    // A position outside the area goes to the closest edge cell. With an area from 1 and cells 2
    // wide, 6.5 gives 5.5 / 2 = 2.75, so column 2.
    auto pick = [](float offset, float size, int count) { return static_cast<int>(std::clamp(std::floor(offset / size), 0.0f, static_cast<float>(count - 1))); };
    return pick(localPosition.x - LocalArea.x, CellWidth(), Columns) + pick(localPosition.y - LocalArea.y, CellHeight(), Rows) * Columns;
}

bool RoomPlantGrowthSettings::IsCellExcluded(int index) const {
    return std::ranges::find(ExcludedCells, index) != ExcludedCells.end();
}

RoomPlantGridLayout RoomPlantGrowthSettings::ResolveLayout(const Ref<Room>& room, const Ref<Grid>& shipGrid) const {
    static constexpr float Least = 0.01f;
    auto along = [](float size, float padding, float cell, int& count, float& start, float& inner) {
        size = std::max(size, Least);
        // Less than half the size on either side, so some room for cells is left however large the
        // padding.
        start = std::clamp(padding, 0.0f, size * 0.49f);
        inner = std::max(size - 2 * start, Least);
        // Rounded up, so cells shrink rather than stick out: 7 across with cells of 2 gives 4
        // cells of 1.75. The small deduction keeps an exact fit from gaining a cell by rounding
        // error. A count of zero is raised to 1 by the layout's constructor.
        count = static_cast<int>(std::ceil(inner / std::max(std::fabs(cell), Least) - 0.0001f));
    };
    Vector2 cell = shipGrid ? Vector2(shipGrid->cellSize.x, shipGrid->cellSize.y) : FallbackCellSize;
    int columns = 1, rows = 1;
    Rect area;
    along(room ? static_cast<float>(room->Width) : 0, InteriorPadding.x, cell.x, columns, area.x, area.width);
    along(room ? static_cast<float>(room->Height) : 0, InteriorPadding.y, cell.y, rows, area.y, area.height);
    return {columns, rows, area};
}
