/*
 * Picks points in the world where things can be put. Searches on the ground go through cells and
 * ask CzyCosJest about their neighbours, while searches in the open take points within the bounds
 * of GridManager and keep those that pass InTheOpen. Except for WithinReach, which fills a vector
 * of its own, each search leaves its result in DostepnePoycjeWordPos. The grid, the GridManager
 * and both tile layers must be there before a search starts.
 */
#include "game/planet/terrain/SpamPozNaPlanecie.h"

#include <algorithm>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/tiles/Grid.h"
#include "game/common/OnLayer.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/FindRandomPozOnGrid.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(SpamPozNaPlanecie, TilesZiemi, TilesKamieni, MaskaPlayera)

namespace {

constexpr float Clear = 5;   // world units from the ground

// Open means that the circle meets no collider. Only the Platforms layer is asked, so things on
// other layers don't count.
bool InTheOpen(Vector3 point) { return !Physics::OverlapCircle(point.XY(), Clear, ContactFilter(LayerMask(1 << OnLayer::Platforms))); }

Vector3 CornerOf(Cell cell) { return MyGlobalGrid::Instance->grid->CellToWorld(cell); }
float CellSize() { return GridManager::instance->tileSize; }

}

// Asks the live cells of both layers, so a cell counts as free once it has left their
// dictionaries.
bool SpamPozNaPlanecie::CzyCosJest(int x, int y) const { return TilesZiemi->GridCellsDict.Contains({x, y}) || TilesKamieni->GridCellsDict.Contains({x, y}); }

bool SpamPozNaPlanecie::CzyJestTamPlayer(int x, int y) const {
    constexpr float Near = 3;   // world units
    // The circle lies about the cell's corner, not its middle.
    return static_cast<bool>(Physics::OverlapCircle(CornerOf({x, y}).XY(), Near, ContactFilter(MaskaPlayera)));
}

// --- On the ground and above it

// The corner of each cell of the ground that fits, moved by so many cells.
template <class Fits>
List<Vector3> SpamPozNaPlanecie::Collect(Fits fits, Vector3 offset) {
    DostepnePoycjeWordPos->clear();
    // Walks the generator's cells, which needn't be live any more. The callers' tests therefore
    // begin by asking whether the cell itself is still ground.
    for (const auto& [at, cell] : TilesZiemi->generPlaneta->GridCellsDictionary) {
        // With a tile size of 2, a corner at (10, 20) and an offset of (0.5, 1.5) give (11, 23),
        // the middle of the cell above.
        if (fits(at.x, at.y)) DostepnePoycjeWordPos->push_back(cell->PozWSwiecie() + offset * CellSize());
    }
    return DostepnePoycjeWordPos;
}

List<Vector3> SpamPozNaPlanecie::DostepnePozycje() {
    // A new list, so that one handed out earlier keeps its content; the other searches overwrite
    // theirs in place.
    DostepnePoycjeWordPos = New;
    std::unordered_set<Cell> listed;
    for (const auto& [at, cell] : TilesZiemi->GridCellsDict) {
        Cell above = at + Cell(0, 2);
        // For earth at (4, 7) both (4, 8) and (4, 9) must be free, and the earth must have at
        // least one layer. The point is then half a cell to the right of the corner of (4, 9).
        if (!cell->warstwy || cell->warstwy->empty() || CzyCosJest(at.x, at.y + 1) || CzyCosJest(above.x, above.y) || !listed.insert(above).second) continue;
        DostepnePoycjeWordPos->push_back(CornerOf(above) + Vector3(CellSize() / 2, 0));
    }
    return DostepnePoycjeWordPos;
}

List<Vector3> SpamPozNaPlanecie::DostepnePozycje_NAD_Powierzchnia() {
    return Collect([this](int x, int y) { return CzyCosJest(x, y) && !CzyCosJest(x, y + 1); }, {0.5f, 1.5f});
}

List<Vector3> SpamPozNaPlanecie::DostepnePozycje_NA_Powierzchni() {
    return Collect([this](int x, int y) { return CzyCosJest(x, y) && !CzyCosJest(x, y + 1); }, {0.5f, 0.5f});
}

List<Vector3> SpamPozNaPlanecie::PozycjeNaPowierzchni() {
    // Only the cell above the middle one must be free; over its two neighbours there may be
    // ground.
    return Collect([this](int x, int y) { return CzyCosJest(x, y) && CzyCosJest(x - 1, y) && CzyCosJest(x + 1, y) && !CzyCosJest(x, y + 1); }, {0.5f, 1.5f});
}

List<Vector3> SpamPozNaPlanecie::PozycjeNaPowierzchniDlaStatku() {
    auto fits = [this](int x, int y) {
        for (int column = x - 1; column <= x + 1; ++column) {
            if (!CzyCosJest(column, y)) return false;
        }
        // For ground at (5, 10) the ship needs (4..6, 10) solid, (4..6, 11..12) free of ground and
        // captain, and (5, 13) and (5, 14) free of ground. The point is the middle of (5, 12).
        if (CzyCosJest(x, y + 3) || CzyCosJest(x, y + 4)) return false;
        for (int column = x - 1; column <= x + 1; ++column) {
            for (int row = y + 1; row <= y + 2; ++row) {
                if (CzyCosJest(column, row) || CzyJestTamPlayer(column, row)) return false;
            }
        }
        return true;
    };
    return Collect(fits, {0.5f, 2.5f});
}

std::vector<Vector3> SpamPozNaPlanecie::WithinReach(Vector3 somebody, int leastSteps, int mostSteps) const {
    const Grid& grid = *MyGlobalGrid::Instance->grid;
    const Bounds place = GridManager::instance->GetBounds();
    std::vector<Cell> edge{grid.WorldToCell(somebody)};
    // The search spreads in rings, one step each. The start is known from the outset, so it is
    // never among the results.
    std::unordered_set<Cell> known(edge.begin(), edge.end());
    std::vector<Vector3> found;
    for (int steps = 1; steps <= mostSteps; ++steps) {
        std::vector<Cell> next;
        for (Cell at : edge) {
            for (Cell way : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)}) {
                const Cell to = at + way;
                const Vector3 middle = grid.CellCenter(to);
                if (CzyCosJest(to.x, to.y) || !place.Contains({middle.x, middle.y, place.center.z}) || !known.insert(to).second) continue;
                next.push_back(to);
                // Nearer cells aren't listed but still carry the search on. With 2 and 3 as
                // limits, only cells whose shortest way takes 2 or 3 steps are found.
                if (steps >= leastSteps) found.push_back(middle);
            }
        }
        edge = std::move(next);
    }
    return found;
}

// --- In the open

Vector3 SpamPozNaPlanecie::PozycjaPozaMapaLeftTopRight() {
    constexpr Vector3 Inside(5, 8, 0);   // world units; in a corner, too, or the walls around the place would hold it
    Bounds place = GridManager::instance->GetBounds();
    Vector3 low = place.Min() + Inside, high = place.Max() - Inside, point;
    constexpr int Tries = 20;   // ground may reach the edge
    for (int i = 0; i < Tries; ++i) {
        // Top, right or left; the bottom edge is never drawn.
        switch (Random::Range(0, 3)) {
            case 0: point = {Random::Range(low.x, high.x), high.y}; break;
            case 1: point = {high.x, Random::Range(low.y, high.y)}; break;
            default: point = {low.x, Random::Range(low.y, high.y)};
        }
        // If no try succeeds, the last point is returned all the same, and ground may then be near
        // it.
        if (InTheOpen(point)) break;
    }
    *DostepnePoycjeWordPos = {point};
    return point;
}

List<Vector3> SpamPozNaPlanecie::PozycjaPozaMApaKtoraNieKolidujeZZiemia() {
    constexpr int Fields = 10, All = 500;
    Bounds grid = GridManager::instance->GetBounds();
    Vector3 low = grid.Min(), high = grid.Max();
    std::vector<Vector3> open = FindRandomPozOnGrid::GetRandomCellsCenters(grid, Fields, Fields, All, 1);
    std::erase_if(open, [](Vector3 point) { return !InTheOpen(point); });
    DostepnePoycjeWordPos->clear();
    auto addNearest = [&](auto toTheEdge) {
        // Without open points this stays infinite and nothing is copied. Points that tie are all
        // taken.
        float least = Infinity;
        for (Vector3 point : open) least = std::min(least, toTheEdge(point));
        std::ranges::copy_if(open, std::back_inserter(*DostepnePoycjeWordPos), [&](Vector3 point) { return Approximately(toTheEdge(point), least); });
    };
    addNearest([&](Vector3 point) { return std::min(point.y - low.y, high.y - point.y); });
    // A second pass, for the left and right edges. A point that is nearest in both passes is
    // listed twice.
    addNearest([&](Vector3 point) { return std::min(point.x - low.x, high.x - point.x); });
    return DostepnePoycjeWordPos;
}

List<Vector3> SpamPozNaPlanecie::PozycjaObjOWielkosciBezKolizjiNaGridzie(Vector2 size) {
    constexpr float Rim = 10;   // world units
    Bounds inner = GridManager::instance->GetBounds();
    // Takes the rim off on both sides, as the centre stays where it is.
    inner.extents = inner.extents - Vector3(Rim, Rim);
    *DostepnePoycjeWordPos = FindRandomPozOnGrid::GenerateGridCenters(inner, size);
    std::erase_if(*DostepnePoycjeWordPos, [](Vector3 point) { return !InTheOpen(point); });
    return DostepnePoycjeWordPos;
}
