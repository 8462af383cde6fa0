/*
 * Grows the layers of a ship's hull cell by cell on a grid of booleans and paints them on a
 * tilemap. Both Create methods wipe the old patch, seed the random numbers, reset the grid, grow
 * from the middle of the field and end in Finish. While a patch grows, usedCells shares the grid's
 * coordinates, which start at 0; Finish shifts the list to those of the tilemap, so growth must be
 * over by then. Each random draw moves the sequence on, so a change in their number or order
 * changes the ship that a seed gives.
 */
#include "game/enemies/ships/HullPatch.h"

#include <algorithm>
#include <deque>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"

DESCRIBE(HullPatch, gridWidth, gridHeight, blobSize, tilemap, tileBrush)
DESCRIBE_FROM(GenerFront, HullPatch)
DESCRIBE_FROM(GenerTyl, HullPatch)

void HullPatch::Clean() {
    usedCells.clear();
    if (tilemap) tilemap->ClearAll();
}

void HullPatch::InitializeGrid() { grid.assign(static_cast<size_t>(gridWidth), {std::vector<bool>(static_cast<size_t>(gridHeight))}); }

void HullPatch::AdjustUsedCellsOffset(Cell offset) {
    for (Cell& cell : usedCells) cell = cell + offset;
}

void HullPatch::DrawBlobOnTilemap() {
    if (!tilemap || !tileBrush) return Log::Error("Tilemap lub TileBrush nie są przypisane.", this);
    std::vector<Cell> cells;
    for (int x = 0; x < gridWidth; ++x) {
        for (int y = 0; y < gridHeight; ++y) {
            if (grid[static_cast<size_t>(x)].cells[static_cast<size_t>(y)]) cells.emplace_back(x - gridWidth / 2, y - gridHeight / 2, 0);
        }
    }
    tilemap->SetTiles(cells, tileBrush);
}

void HullPatch::Finish() {
    // With a width of 11, -11 / 2 here and x - 11 / 2 in the drawing both shift by 5, so list and
    // tiles agree for odd sizes too. A second call would shift the list again.
    AdjustUsedCellsOffset({-gridWidth / 2, -gridHeight / 2, 0});
    DrawBlobOnTilemap();
}

// --- Growing

std::vector<Cell> HullPatch::GetNeighbors(Cell cell) {
    return {cell + Cell(1, 0, 0), cell + Cell(-1, 0, 0), cell + Cell(0, 1, 0), cell + Cell(0, -1, 0)};
}

std::vector<Cell>& HullPatch::Shuffle(std::vector<Cell>& list) {
    const int count = static_cast<int>(list.size());
    // Range leaves out its upper end, so entry i swaps with itself or with a later one.
    for (int i = 0; i < count; ++i) std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(random->Range(i, count))]);
    return list;
}

std::vector<Cell> HullPatch::ShuffledNeighbors(Cell cell) {
    std::vector<Cell> cells = GetNeighbors(cell);
    return Shuffle(cells);
}

bool HullPatch::CanTake(Cell cell) const { return IsInsideGrid(cell) && !grid[static_cast<size_t>(cell.x)].cells[static_cast<size_t>(cell.y)]; }

bool HullPatch::Take(Cell cell) {
    if (!CanTake(cell)) return false;
    grid[static_cast<size_t>(cell.x)].cells[static_cast<size_t>(cell.y)] = true;
    return true;
}

void HullPatch::Use(Cell cell) {
    if (std::ranges::find(usedCells, cell) == usedCells.end()) usedCells.push_back(cell);
}

void HullPatch::GenerateBlobVer2(int startX, int startY) {
    Cell at(startX, startY, 0);
    Take(at);
    // The start counts as the first cell: a blobSize of 20 means at most 19 steps.
    for (int count = 1; count < blobSize; ++count) {
        const std::vector<Cell> around = ShuffledNeighbors(at);
        auto next = std::ranges::find_if(around, [this](Cell cell) { return CanTake(cell); });
        if (next == around.end()) return;   // boxed in
        Take(*next);
        Use(at = *next);
    }
}

// --- The front

void GenerFront::Create(int SeedUzyty) {
    Seed = SeedUzyty;
    Clean();
    random.emplace(Seed);
    InitializeGrid();
    GenerateBlobVer3(gridWidth / 2, gridHeight / 2);
    Finish();
}

// One cell a pick, anywhere on its edge.
void GenerFront::GenerateBlobVer3(int startX, int startY) {
    std::vector<Cell> frontier{Cell(startX, startY, 0)};
    Take(frontier[0]);
    Use(frontier[0]);
    for (int count = 1; count < blobSize && !frontier.empty();) {
        auto picked = frontier.begin() + random->Range(0, static_cast<int>(frontier.size()));
        const std::vector<Cell> around = ShuffledNeighbors(*picked);
        auto next = std::ranges::find_if(around, [this](Cell cell) { return CanTake(cell); });
        if (next == around.end()) {
            // Taken cells are not freed during growth, so this one can never grow again. Dropping
            // it does not count as a pick, and on a full field the frontier runs empty and ends
            // the loop.
            frontier.erase(picked);
            continue;
        }
        Take(*next);
        Use(*next);
        frontier.push_back(*next);
        ++count;
    }
}

// --- The rear

void GenerTyl::Create(int seed) {
    Seed = seed;
    // The rear draws from another sequence than the front does for the same seed. The sum is
    // unsigned because signed overflow is undefined.
    random.emplace(static_cast<int32_t>(static_cast<uint32_t>(seed) + 100));
    Clean();
    InitializeGrid();
    GenerateBlobVer2(gridWidth / 2, gridHeight / 2);
    GenerateBlob(gridWidth / 2, gridHeight / 2);
    Finish();
}

// Needs an earlier Create, since random is empty until then.
void GenerTyl::CreateCombined() {
    Clean();
    InitializeGrid();
    GenerateBlob(gridWidth / 2, gridHeight / 2);
    GenerateBlobVer2(gridWidth / 2, gridHeight / 2);
    Finish();
}

// All around, ring by ring.
void GenerTyl::GenerateBlob(int startX, int startY) {
    std::deque<Cell> queue{Cell(startX, startY, 0)};
    Take(queue.front());
    for (int count = 1; count < blobSize && !queue.empty(); queue.pop_front()) {
        for (Cell next : ShuffledNeighbors(queue.front())) {
            // Cells taken earlier are neither counted nor queued, so in Create, with a blobSize of
            // 20, this adds up to 19 cells to a walk of up to 20.
            if (count >= blobSize || !Take(next)) continue;
            Use(next);
            queue.push_back(next);
            ++count;
        }
    }
}
