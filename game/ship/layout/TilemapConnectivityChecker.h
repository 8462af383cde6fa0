#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Grid;
class Room;
class Tilemap;

// Does the ship hold together without one of its rooms? Cells hold on to each other by their sides, not by corners.
class TilemapConnectivityChecker {
public:
    TilemapConnectivityChecker() = default;
    TilemapConnectivityChecker(Ref<Tilemap> tilemap, Ref<Grid> grid) : _tilemap(tilemap), _grid(grid) {}

    bool CzyMoznaUsunacPokoj(const Ref<Room>& room) const;        // false also for one that is fixed to the ship
    std::vector<Cell> PobierzKafelkiPokoju(const Room& room) const;   // the cells that it covers
    bool CzyTilemapaJestSpojna() const;                           // are all cells in one piece?
    std::optional<Cell> ZnajdzPierwszyTile() const;               // none: there is no ship
    int ZliczTileStatku() const;

private:
    static std::vector<Cell> GetNeighbors(Cell cell);
    static constexpr size_t Most = 10001;                         // cells; a larger ship counts as broken

    Ref<Tilemap> _tilemap;
    Ref<Grid> _grid;
};
