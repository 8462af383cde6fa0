/*
 * Tests whether the ship stays in one piece without a room by really taking the room's tiles out
 * of the tilemap, flooding what is left from one cell and putting the tiles back. The flood
 * succeeds if it reaches as many cells as the tilemap counts. The methods are const, yet the
 * tilemap is changed for the duration of the test.
 */
#include "game/ship/layout/TilemapConnectivityChecker.h"

#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/Room.h"

bool TilemapConnectivityChecker::CzyMoznaUsunacPokoj(const Ref<Room>& room) const {
    if (!room) {
        Log::Warning("Pokój do usunięcia jest null!");
        return false;
    }
    if (room->NieMoznaUsuwacZeStatku) return false;
    std::vector<std::pair<Cell, Ref<Tile>>> taken;
    for (Cell cell : PobierzKafelkiPokoju(*room)) {
        // Only cells with a tile are remembered, so empty ones within the bounds stay empty
        // afterwards.
        if (Ref<Tile> tile = _tilemap->GetTile(cell)) taken.emplace_back(cell, tile);
        _tilemap->SetTile(cell, nullptr);
    }
    // No return may come between here and the loop that puts the tiles back. If this was the last
    // room, nothing is left to start from and the answer is false.
    bool whole = CzyTilemapaJestSpojna();
    for (const auto& [cell, tile] : taken) _tilemap->SetTile(cell, tile);
    Log::Message(std::string("Czy można usunąć pokój: ") + (whole ? "True" : "False"));
    return whole;
}

std::vector<Cell> TilemapConnectivityChecker::PobierzKafelkiPokoju(const Room& room) const {
    Bounds bounds = room.GetBounds();
    // The end cell is left out: with unit cells, bounds from (0, 0) to (3, 2) give x 0 to 2 and y
    // 0 to 1, six cells.
    Cell low = _grid->WorldToCell({bounds.Min().x, bounds.Min().y, 0}), end = _grid->WorldToCell({bounds.Max().x, bounds.Max().y, 0});
    std::vector<Cell> cells;
    for (int x = low.x; x < end.x; ++x) {
        for (int y = low.y; y < end.y; ++y) cells.emplace_back(x, y, 0);
    }
    return cells;
}

std::optional<Cell> TilemapConnectivityChecker::ZnajdzPierwszyTile() const {
    std::optional<Cell> first;
    _tilemap->Bounds().Each([&](Cell cell) {
        if (!first && _tilemap->HasTile(cell)) first = cell;
    });
    return first;
}

std::vector<Cell> TilemapConnectivityChecker::GetNeighbors(Cell cell) {
    return {cell + Cell(0, 1, 0), cell + Cell(0, -1, 0), cell + Cell(-1, 0, 0), cell + Cell(1, 0, 0)};
}

bool TilemapConnectivityChecker::CzyTilemapaJestSpojna() const {
    std::optional<Cell> first = ZnajdzPierwszyTile();
    if (!first) {
        Log::Error("Nie znaleziono startowego kafelka, statek nie istnieje!");
        return false;
    }
    std::vector<Cell> queue{*first};
    std::unordered_set<Cell> visited{*first};
    // Nothing is taken out of the queue; next just moves on. A ship of 10001 cells still passes,
    // the 10002nd cell ends the search.
    for (size_t next = 0; next < queue.size(); ++next) {
        if (next == Most) {
            Log::Error("Przekroczono limit iteracji w BFS, możliwe zapętlenie!");
            return false;
        }
        for (Cell neighbour : GetNeighbors(queue[next])) {
            // insert reports whether the cell is new, so each one is queued once and the loop
            // ends.
            if (_tilemap->HasTile(neighbour) && visited.insert(neighbour).second) queue.push_back(neighbour);
        }
    }
    // With 12 tiles and 9 reached, 3 are cut off and the answer is false.
    return static_cast<int>(visited.size()) == ZliczTileStatku();
}

int TilemapConnectivityChecker::ZliczTileStatku() const { return _tilemap->Count(); }
