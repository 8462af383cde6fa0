#pragma once

#include <optional>
#include <vector>

#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Tile;
class Tilemap;

// A connected patch of cells that grows from a seed: one layer of a pirate ship's hull. The middle of its field lies on
// cell (0, 0) of the tilemap.
class HullPatch : public Component {
public:
    int gridWidth = 10, gridHeight = 10;   // the field, in cells
    int blobSize = 20;                     // cells that each growth aims at
    struct GridRow {
        std::vector<bool> cells;           // by y: taken or not
    };
    std::vector<GridRow> grid;             // by x
    Ref<Tilemap> tilemap;                  // where it is painted
    Ref<Tile> tileBrush;
    std::vector<Cell> usedCells;           // on the tilemap, in the order in which they were taken
    int Seed = 0;                          // of the last one

    void Clean();
    void Delete() { Clean(); }
    void InitializeGrid();
    void AdjustUsedCellsOffset(Cell offset);
    void DrawBlobOnTilemap();
    bool IsInsideGrid(Cell cell) const { return cell.x >= 0 && cell.x < gridWidth && cell.y >= 0 && cell.y < gridHeight; }
    static std::vector<Cell> GetNeighbors(Cell cell);
    std::vector<Cell>& Shuffle(std::vector<Cell>& list);
    void GenerateBlobVer2(int startX, int startY);   // a walk that never crosses itself

protected:
    bool Take(Cell cell);                  // false: it lies outside, or is taken
    bool CanTake(Cell cell) const;
    void Use(Cell cell);                   // lists it once
    std::vector<Cell> ShuffledNeighbors(Cell cell);
    void Finish();                         // moves it onto the tilemap
    std::optional<SeededRandom> random;
};

// The front hull: a compact patch with a ragged edge.
class GenerFront : public HullPatch {
public:
    void Create(int SeedUzyty);
    void GenerateBlobVer3(int startX, int startY);
};

// The rear hull: a core with one trailing arm.
class GenerTyl : public HullPatch {
public:
    void Create(int seed);
    void CreateCombined();                 // again, with the chance it already has
    void GenerateBlob(int startX, int startY);
};
