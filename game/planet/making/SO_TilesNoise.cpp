/*
 * Samples Perlin noise once for a whole grid, so that a layer can later be tested by a plain
 * lookup.
 */
#include "game/planet/making/SO_TilesNoise.h"

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Tile.h"

DESCRIBE(SO_TilesNoise, TilesZiemi, HeightTreashold, NoiseResolution, NoiseOffset)

NoiseHaights::NoiseHaights(float resolution, int columns, int rows, float offset)
    : width(columns + 1), height(rows + 1), values(static_cast<size_t>(width) * static_cast<size_t>(height)) {
    // The extra column and row are not sampled and stay 0. `height` is the stride here and in At,
    // so both must agree.
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            values[static_cast<size_t>(x) * static_cast<size_t>(height) + static_cast<size_t>(y)] =
                PerlinNoise(static_cast<float>(x) * resolution + offset, static_cast<float>(y) * resolution + offset);
        }
    }
}
