#pragma once

#include <vector>

#include "engine/math/Rect.h"

// Evenly spread points of a box.
class FindRandomPozOnGrid {
public:
    // The middles of so many fields of the box, divided into columns and rows: fewer when there are fewer. The same seed
    // gives the same ones, each once.
    static std::vector<Vector3> GetRandomCellsCenters(const Bounds& bounds, int NaIlePodzielicX, int NaIlePodzielicY, int ileMaZwrocic, int seed);
    // The middles of all whole fields of that size, column by column.
    static std::vector<Vector3> GenerateGridCenters(const Bounds& bounds, Vector2 cellSize);
    static bool CzyCalyBoundsNachodziNaTenDrugi(const Bounds& bounds1, const Bounds& bounds2);   // the first lies within the second
};

// Places squares in an area so that none lies on another.
class RandomPositionGenerator {
public:
    RandomPositionGenerator(Rect bounds, float tileSize);

    // Their lower left corners; fewer when no room was found for all. Sizes count tiles.
    std::vector<Vector3> ZnajdzRandomowePozycjeKtoreSieNieNakladaja(int ileObiektow, int rozmiarObiektu, int seed);
    bool CzyMoznaUmiescic(Cell start, int rozmiarObiektu) const;
    void ZaznaczPozycje(Cell start, int rozmiarObiektu);   // taken from now on

private:
    Rect bounds;
    float tileSize;
    int maxGridX, maxGridY;
    std::vector<bool> zajetePozycje;   // taken tiles, column by column
    size_t Index(int x, int y) const { return static_cast<size_t>(x) * static_cast<size_t>(maxGridY) + static_cast<size_t>(y); }
};
