#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

class Tile;

// Smooth noise over a grid, one column and one row wider than that.
class NoiseHaights {
public:
    NoiseHaights() = default;
    NoiseHaights(float resolution, int columns, int rows, float offset);
    float At(Cell cell) const { return values[static_cast<size_t>(cell.x) * static_cast<size_t>(height) + static_cast<size_t>(cell.y)]; }
    Cell Size() const { return {width, height}; }

private:
    int width = 0, height = 0;
    std::vector<float> values;   // column by column
};

// One layer of the ground: what it is drawn with, and the noise that says where it lies.
class SO_TilesNoise : public Asset {
public:
    Ref<Tile> TilesZiemi;
    float HeightTreashold = 0.5f;   // the layer is where the noise reaches this
    float NoiseResolution = 0.1f;   // steps of the noise from cell to cell
    float NoiseOffset = 0.1f;       // keeps the layers apart
    NoiseHaights heights;             // of the planet drawn last

    void SetHeights(int columns, int rows, float planetOffset) { heights = NoiseHaights(NoiseResolution, columns, rows, NoiseOffset + planetOffset); }
    bool IsAt(Cell cell) const { return heights.At(cell) >= HeightTreashold; }
};
