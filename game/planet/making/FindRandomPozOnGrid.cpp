/*
 * Picks points in a rectangular area, either as middles of evenly divided fields or as corners of
 * squares that must not overlap. The field functions keep no state. The square generator remembers
 * taken tiles for as long as it lives, so a second request to the same object also avoids the
 * squares of the first. Wherever chance is involved it starts from the seed given with the call.
 */
#include "game/planet/making/FindRandomPozOnGrid.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"

std::vector<Vector3> FindRandomPozOnGrid::GetRandomCellsCenters(const Bounds& bounds, int NaIlePodzielicX, int NaIlePodzielicY, int ileMaZwrocic, int seed) {
    Vector3 low = bounds.Min();
    // A box 12 wide in 4 columns has fields 3 wide, with middles 1.5, 4.5, 7.5 and 10.5 from its
    // left side.
    Vector2 field(2 * bounds.extents.x / static_cast<float>(NaIlePodzielicX), 2 * bounds.extents.y / static_cast<float>(NaIlePodzielicY));
    std::vector<Vector3> centers, chosen;
    for (int i = 0; i < NaIlePodzielicX; ++i) {
        for (int j = 0; j < NaIlePodzielicY; ++j) {
            centers.emplace_back(low.x + field.x * (static_cast<float>(i) + 0.5f), low.y + field.y * (static_cast<float>(j) + 0.5f), bounds.center.z);
        }
    }
    SeededRandom random(seed);
    for (int i = 0; i < ileMaZwrocic && !centers.empty(); ++i) {
        auto taken = centers.begin() + random.Range(0, static_cast<int>(centers.size()));
        chosen.push_back(*taken);
        // Taking the drawn field out prevents it from coming twice. The others keep their order,
        // and the choice for a seed depends on that order.
        centers.erase(taken);
    }
    return chosen;
}

std::vector<Vector3> FindRandomPozOnGrid::GenerateGridCenters(const Bounds& bounds, Vector2 cellSize) {
    Vector3 low = bounds.Min();
    // Rounding down leaves out fields that would stick out: a box 10 wide with cells of 3 has 3
    // columns, and 1 unit stays free on the right. Neither side of the cell may be zero.
    int columns = FloorToInt(2 * bounds.extents.x / cellSize.x), rows = FloorToInt(2 * bounds.extents.y / cellSize.y);
    std::vector<Vector3> centers;
    for (int i = 0; i < columns; ++i) {
        for (int j = 0; j < rows; ++j) {
            centers.emplace_back(low.x + cellSize.x * (static_cast<float>(i) + 0.5f), low.y + cellSize.y * (static_cast<float>(j) + 0.5f), 0.0f);
        }
    }
    return centers;
}

bool FindRandomPozOnGrid::CzyCalyBoundsNachodziNaTenDrugi(const Bounds& bounds1, const Bounds& bounds2) {
    // Two opposite corners are enough, because the boxes are aligned to the axes.
    return bounds2.Contains(bounds1.Min()) && bounds2.Contains(bounds1.Max());
}

// The tile counts are declared before zajetePozycje in the class and are therefore ready when its
// size is computed from them. Without the lower limit of 0, a negative count would turn into a
// huge size.
RandomPositionGenerator::RandomPositionGenerator(Rect bounds, float tileSize)
    : bounds(bounds), tileSize(tileSize), maxGridX(std::max(0, FloorToInt(bounds.width / tileSize))),
      maxGridY(std::max(0, FloorToInt(bounds.height / tileSize))), zajetePozycje(static_cast<size_t>(maxGridX) * static_cast<size_t>(maxGridY)) {}

std::vector<Vector3> RandomPositionGenerator::ZnajdzRandomowePozycjeKtoreSieNieNakladaja(int ileObiektow, int rozmiarObiektu, int seed) {
    constexpr int MostTries = 1000;
    SeededRandom random(seed);
    std::vector<Vector3> found;
    // A square of 3 tiles in an area 10 wide has 8 possible columns, 0 to 7. A square larger than
    // the area gives zero or less, and then no draw is tried.
    int columns = maxGridX - rozmiarObiektu + 1, rows = maxGridY - rozmiarObiektu + 1;   // where a corner may lie
    for (int i = 0; i < ileObiektow; ++i) {
        Cell corner;
        bool fits = false;
        for (int tries = 0; columns > 0 && rows > 0 && tries < MostTries && !fits; ++tries) {
            corner.x = random.Range(0, columns);
            corner.y = random.Range(0, rows);
            fits = CzyMoznaUmiescic(corner, rozmiarObiektu);
        }
        // The first square without a place ends the whole request, and those found so far are
        // returned. As corners are drawn by chance, 1000 misses do not prove that the area is
        // full.
        if (!fits) {
            Log::Warning("Nie znaleziono wystarczającej liczby dostępnych pozycji.");
            return found;
        }
        found.emplace_back(bounds.x + tileSize * static_cast<float>(corner.x), bounds.y + tileSize * static_cast<float>(corner.y), 0.0f);
        ZaznaczPozycje(corner, rozmiarObiektu);
    }
    return found;
}

bool RandomPositionGenerator::CzyMoznaUmiescic(Cell start, int rozmiarObiektu) const {
    for (int x = 0; x < rozmiarObiektu; ++x) {
        for (int y = 0; y < rozmiarObiektu; ++y) {
            // Index checks no limits. The start has to leave room for the whole square, as the
            // corners drawn above do; ZnaczPozycje relies on the same.
            if (zajetePozycje[Index(start.x + x, start.y + y)]) return false;
        }
    }
    return true;
}

void RandomPositionGenerator::ZaznaczPozycje(Cell start, int rozmiarObiektu) {
    for (int x = 0; x < rozmiarObiektu; ++x) {
        for (int y = 0; y < rozmiarObiektu; ++y) zajetePozycje[Index(start.x + x, start.y + y)] = true;
    }
}
