#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/tiles/Tile.h"

class Grid;
class ValueType;

// A box of cells: x runs fastest, then y, then z, wherever cells are walked.
struct CellBounds {
    Cell low, size;

    bool Contains(Cell cell) const {
        Cell at = cell - low;
        return at.x >= 0 && at.y >= 0 && at.z >= 0 && at.x < size.x && at.y < size.y && at.z < size.z;
    }
    template <class Call>
    void Each(Call&& call) const {
        for (int z = 0; z < size.z; ++z) {
            for (int y = 0; y < size.y; ++y) {
                for (int x = 0; x < size.x; ++x) call(low + Cell(x, y, z));
            }
        }
    }
};

class Tilemap;

// A map's tiles as one value, so that copies and content files have them. In content:
//     "tiles": { "low": [-1, 0], "legend": { "#": "tiles/wall" }, "rows": ["###", "#.#"] }   the top row comes first
struct TileContent {
    Tilemap* map;

    static const ValueType& OwnValue();
};

// Tiles in the cells of the Grid on its object or above it. TilemapRenderer draws them, TileCollider makes them solid.
class Tilemap : public Component {
public:
    Color color;                     // tints all tiles
    Vector3 anchor{0.5f, 0.5f, 0};   // where in its cell a tile's picture has its pivot

    // Told after every change, once a call.
    static inline Event<Ref<Tilemap>> tilesChanged;

    Ref<Tile> GetTile(Cell cell) const;   // none: the cell is empty
    bool HasTile(Cell cell) const { return KindAt(cell) != 0; }
    void SetTile(Cell cell, Ref<Tile> tile);
    void SetTiles(const std::vector<Cell>& cells, Ref<Tile> tile);   // one notice for all
    void ClearAll();
    void RefreshTile(Cell cell);   // looks for its picture anew
    void RefreshAll();
    bool Solid(Cell cell) const;
    CellBounds Bounds() const;   // the smallest box around all tiles
    int Count() const { return count; }

    // Of one cell.
    void SetTileColor(Cell cell, Color tint);
    Ref<Sprite> GetSprite(Cell cell) const;

    // Like the grid's.
    Ref<Grid> GetGrid() const;
    Cell WorldToCell(Vector3 world) const;
    Vector3 CellToWorld(Cell cell) const;
    Vector3 CellCenter(Cell cell) const;
    Vector3 Pitch() const;

    // --- For those who draw and touch it: tiles lie in square chunks, each with numbers that grow with its changes.
    static constexpr int ChunkSize = 16;
    struct Chunk {
        Cell low;   // its first cell
        int filled = 0;
        uint32_t lookVersion = 1, solidVersion = 1;               // the second one also for changes right beside it
        std::array<uint16_t, ChunkSize * ChunkSize> kinds{};      // 0: empty; else a number for SolidKind and KindTile
        std::array<uint16_t, ChunkSize * ChunkSize> pictures{};   // see Picture
        std::array<bool, ChunkSize * ChunkSize> stale{};          // its picture must be chosen anew
    };
    struct Picture {
        Ref<Sprite> sprite;
        TileTurn turn;
    };
    uint32_t SolidVersion() const { return solidVersion; }
    const std::unordered_map<Cell, std::unique_ptr<Chunk>>& Chunks() const { return chunks; }   // by low / ChunkSize
    const Picture& PictureAt(const Chunk& chunk, int x, int y) const;                           // x, y within the chunk
    const Color* TintAt(Cell cell) const;   // few cells have one
    Ref<Tile> KindTile(uint16_t kind) const { return kinds[kind].tile; }

    ~Tilemap() override;
    Tilemap();
    void TakeTilesOf(const Tilemap& other);

private:
    struct Kind {
        Ref<Tile> tile;
        bool solid = false;
    };
    static Cell ChunkKey(Cell cell) { return {cell.x >> 4, cell.y >> 4, cell.z}; }
    static size_t Index(Cell cell) { return static_cast<size_t>((cell.y & 15) * ChunkSize + (cell.x & 15)); }
    Chunk* Look(Cell cell) const;
    uint16_t KindAt(Cell cell) const {
        const Chunk* chunk = Look(cell);
        return chunk ? chunk->kinds[Index(cell)] : 0;
    }
    uint16_t KindOf(const Ref<Tile>& tile);
    void Put(Cell cell, const Ref<Tile>& tile);
    void SolidChanged(Cell cell);
    void LookChanged(Chunk& chunk) { chunk.lookVersion = ++lookVersion; }

    std::unordered_map<Cell, std::unique_ptr<Chunk>> chunks;
    std::unordered_map<Cell, Color> tints;
    std::vector<Kind> kinds{1};
    mutable std::vector<Picture> pictures{1};
    mutable Cell lastKey;
    mutable Chunk* lastChunk = nullptr;
    mutable CellBounds bounds;
    mutable bool boundsChanged = false;
    int count = 0;
    uint32_t lookVersion = 1, solidVersion = 1;
    mutable Ref<Grid> grid;
    TileContent tiles{this};
};
