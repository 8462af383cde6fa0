/*
 * Keeps the tiles of a map in chunks of 16 by 16 cells and converts between cells and places in
 * the world. An edit goes through Put, which stores a small number for the tile, keeps the counts
 * and versions right and lets the old and new tile mark pictures stale. PictureAt chooses a stale
 * picture only when somebody asks for it; a rule tile then reads its neighbours back from the map.
 * Reading content places tiles by SetTile, while copying a map takes over its chunks and tables
 * whole.
 */
#include <algorithm>

#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"

DESCRIBE(Grid, cellSize, cellGap)
DESCRIBE(Tilemap, color, anchor, tiles)
DESCRIBE(TileRule, around, sprites, turned, mirrored)
DESCRIBE(Tile, sprite, color, solid)
DESCRIBE_FROM(RuleTile, Tile, rules, friends)

// --- Grid

namespace {

// The corner of a cell must come back as that cell, whatever a turned, scaled or far away grid loses on the way.
// `far`: how far from the world's origin the place lies.
int Part(float at, float pitch, float far) {
    // The default z pitch is 0: all depths then fall into layer 0 instead of dividing by zero.
    if (pitch == 0) return 0;
    // Rounding may leave a corner just short of its cell, so the quotient is nudged up before the
    // floor: by a fixed 1e-5 and by a share that grows with the distance. With pitch 1 at 10000
    // the share is 0.003, so 2.998 still becomes cell 3.
    return FloorToInt(at / pitch + 1e-5f + std::max(std::fabs(at), far) * 3e-7f / std::fabs(pitch));
}

Cell CellAt(Vector3 local, Vector3 pitch, Vector3 world = {}) {
    float far = std::max(std::fabs(world.x), std::fabs(world.y));
    return {Part(local.x, pitch.x, far), Part(local.y, pitch.y, far), Part(local.z, pitch.z, 0)};
}
Vector3 CornerOf(Cell cell, Vector3 pitch) {
    return {static_cast<float>(cell.x) * pitch.x, static_cast<float>(cell.y) * pitch.y,
            static_cast<float>(cell.z) * pitch.z};
}

}

Vector3 Grid::CellToLocal(Cell cell) const { return CornerOf(cell, Pitch()); }
Cell Grid::WorldToCell(Vector3 world) const { return CellAt(object->PointToLocal(world), Pitch(), world); }
Vector3 Grid::CellToWorld(Cell cell) const { return object->PointToWorld(CellToLocal(cell)); }
// Half the cell size, not half the pitch, so the gap stays outside: with size 1 and gap 0.5, cell
// 2 starts at 3 and has its centre at 3.5.
Vector3 Grid::CellCenter(Cell cell) const { return object->PointToWorld(CellToLocal(cell) + cellSize * 0.5f); }

// --- Tilemap

Tilemap::Tilemap() = default;
Tilemap::~Tilemap() = default;

Ref<Grid> Tilemap::GetGrid() const {
    // The grid found last is kept until this object no longer lies below it, so a move to another
    // parent is noticed at the next call.
    if (!grid || !object->IsBelow(*grid->object)) grid = object->GetAbove<Grid>(true);
    return grid;
}

Vector3 Tilemap::Pitch() const {
    Ref<Grid> cells = GetGrid();
    return cells ? cells->Pitch() : Vector3(1, 1, 0);
}
Cell Tilemap::WorldToCell(Vector3 world) const { return CellAt(object->PointToLocal(world), Pitch(), world); }
Vector3 Tilemap::CellToWorld(Cell cell) const { return object->PointToWorld(CornerOf(cell, Pitch())); }
Vector3 Tilemap::CellCenter(Cell cell) const {
    Ref<Grid> cells = GetGrid();
    return object->PointToWorld(CornerOf(cell, Pitch()) + (cells ? cells->cellSize : Vector3(1, 1, 0)) * 0.5f);
}

Tilemap::Chunk* Tilemap::Look(Cell cell) const {
    Cell key = ChunkKey(cell);
    // Remembers the last chunk found, since neighbouring cells mostly share one. The pointer
    // survives growth of the map because each chunk is allocated on its own, but whoever clears
    // `chunks` must reset it. Misses are not remembered, so a chunk made later is found.
    if (lastChunk && key == lastKey) return lastChunk;
    auto found = chunks.find(key);
    if (found == chunks.end()) return nullptr;
    lastKey = key;
    return lastChunk = found->second.get();
}

Ref<Tile> Tilemap::GetTile(Cell cell) const { return kinds[KindAt(cell)].tile; }
bool Tilemap::Solid(Cell cell) const { return kinds[KindAt(cell)].solid; }

// A number stands for a tile together with its solidity when it was placed. If the tile's `solid`
// changes later, the next placing gets a new number and cells set earlier keep their old answer. 0
// is reserved for the empty cell.
uint16_t Tilemap::KindOf(const Ref<Tile>& tile) {
    if (!tile) return 0;
    for (size_t i = 1; i < kinds.size(); ++i) {
        if (kinds[i].tile == tile && kinds[i].solid == tile->solid) return static_cast<uint16_t>(i);
    }
    kinds.push_back({tile, tile->solid});
    return static_cast<uint16_t>(kinds.size() - 1);
}

void Tilemap::SolidChanged(Cell cell) {
    ++solidVersion;
    // What is solid right beside a chunk shapes its rim too.
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            // A cell at (15, 15) reaches four chunks this way, one in the middle only its own.
            if (Chunk* chunk = Look(cell + Cell(x, y))) chunk->solidVersion = solidVersion;
        }
    }
}

void Tilemap::Put(Cell cell, const Ref<Tile>& tile) {
    uint16_t kind = KindOf(tile);
    Chunk* chunk = Look(cell);
    uint16_t before = chunk ? chunk->kinds[Index(cell)] : 0;
    // The same number again leaves counts, versions and neighbours alone; clearing a cell without
    // a chunk ends here too, so no chunk is made for it.
    if (before == kind) return;
    if (!chunk) {
        Cell key = ChunkKey(cell);
        auto& made = chunks[key];
        made = std::make_unique<Chunk>();
        made->low = {key.x * ChunkSize, key.y * ChunkSize, key.z};
        chunk = made.get();
    }
    chunk->kinds[Index(cell)] = kind;
    // 1 when an empty cell is filled, -1 when it is emptied, 0 when one tile replaces another; in
    // the last case the bounds can't move.
    int change = (kind ? 1 : 0) - (before ? 1 : 0);
    chunk->filled += change;
    count += change;
    if (change) boundsChanged = true;
    // A tint outlives the swap of one tile for another, but not the emptying of its cell.
    if (!kind) tints.erase(cell);
    // Swapping two solid tiles leaves the solid versions as they are.
    if (kinds[before].solid != kinds[kind].solid) SolidChanged(cell);
    // Marks the cell itself, whatever the two tiles' own RefreshTile does.
    RefreshTile(cell);
    // Both the tile that went and the one that came tell their neighbours.
    if (Ref<Tile> gone = kinds[before].tile) gone->RefreshTile(cell, *this);
    if (tile) tile->RefreshTile(cell, *this);
}

void Tilemap::SetTile(Cell cell, Ref<Tile> tile) {
    if (GetTile(cell) == tile) return;
    Put(cell, tile);
    tilesChanged.Raise(this);
}

void Tilemap::SetTiles(const std::vector<Cell>& cells, Ref<Tile> tile) {
    for (Cell cell : cells) Put(cell, tile);
    // Put raises nothing itself, which is what keeps this to a single event.
    if (!cells.empty()) tilesChanged.Raise(this);
}

void Tilemap::ClearAll() {
    if (chunks.empty()) return;
    chunks.clear();
    tints.clear();
    // Would otherwise point to a chunk just destroyed.
    lastChunk = nullptr;
    count = 0;
    boundsChanged = true;
    // The versions go on counting instead of starting over, so a chunk made later in the same
    // place gets a look number its forerunner never had.
    ++lookVersion;
    ++solidVersion;
    tilesChanged.Raise(this);
}

void Tilemap::RefreshTile(Cell cell) {
    Chunk* chunk = Look(cell);
    if (!chunk) return;
    chunk->stale[Index(cell)] = true;
    LookChanged(*chunk);
}

void Tilemap::RefreshAll() {
    for (auto& [key, chunk] : chunks) {
        chunk->stale.fill(true);
        LookChanged(*chunk);
    }
}

CellBounds Tilemap::Bounds() const {
    if (!boundsChanged) return bounds;
    boundsChanged = false;
    bounds = {};
    if (count == 0) return bounds;
    constexpr int Far = std::numeric_limits<int>::max();
    Cell low(Far, Far, Far), high(-Far, -Far, -Far);
    for (const auto& [key, chunk] : chunks) {
        // A chunk stays in the map after its last tile is gone.
        if (chunk->filled == 0) continue;
        for (int y = 0; y < ChunkSize; ++y) {
            for (int x = 0; x < ChunkSize; ++x) {
                if (!chunk->kinds[static_cast<size_t>(y * ChunkSize + x)]) continue;
                Cell cell = chunk->low + Cell(x, y);
                low = {std::min(low.x, cell.x), std::min(low.y, cell.y), std::min(low.z, cell.z)};
                high = {std::max(high.x, cell.x), std::max(high.y, cell.y), std::max(high.z, cell.z)};
            }
        }
    }
    // `high` is the last filled cell itself, hence the one more: tiles from x -1 to 2 give a width
    // of 4.
    return bounds = {low, high - low + Cell(1, 1, 1)};
}

const Tilemap::Picture& Tilemap::PictureAt(const Chunk& chunk, int x, int y) const {
    // Choosing late changes the chunk's stale marks and picture numbers, though to callers it only
    // looks like reading.
    auto& changing = const_cast<Chunk&>(chunk);
    size_t index = static_cast<size_t>(y * ChunkSize + x);
    if (changing.stale[index]) {
        changing.stale[index] = false;
        Picture picture;
        if (Ref<Tile> tile = kinds[chunk.kinds[index]].tile)
            picture.sprite = tile->SpriteAt(chunk.low + Cell(x, y), *this, picture.turn);
        // Equal pictures share one number. Entry 0 is the blank one, so an empty cell ends its
        // search at once.
        size_t known = 0;
        while (known < pictures.size() &&
               !(pictures[known].sprite == picture.sprite && pictures[known].turn.quarters == picture.turn.quarters &&
                 pictures[known].turn.mirrored == picture.turn.mirrored)) {
            ++known;
        }
        if (known == pictures.size()) pictures.push_back(picture);
        changing.pictures[index] = static_cast<uint16_t>(known);
    }
    // The reference holds only until a later call adds a picture and the vector moves.
    return pictures[chunk.pictures[index]];
}

Ref<Sprite> Tilemap::GetSprite(Cell cell) const {
    const Chunk* chunk = Look(cell);
    return chunk ? PictureAt(*chunk, cell.x & 15, cell.y & 15).sprite : nullptr;
}

const Color* Tilemap::TintAt(Cell cell) const {
    if (tints.empty()) return nullptr;
    auto found = tints.find(cell);
    return found == tints.end() ? nullptr : &found->second;
}

void Tilemap::SetTileColor(Cell cell, Color tint) {
    Chunk* chunk = Look(cell);
    // Empty cells get no tint, which matches Put dropping it when a cell is emptied.
    if (!chunk || !HasTile(cell)) return;
    tints[cell] = tint;
    LookChanged(*chunk);
}

void Tilemap::TakeTilesOf(const Tilemap& other) {
    chunks.clear();
    // Chunks are copied, not shared. Their numbers point into `kinds` and `pictures`, so those
    // tables must come along.
    for (const auto& [key, chunk] : other.chunks) chunks[key] = std::make_unique<Chunk>(*chunk);
    tints = other.tints;
    kinds = other.kinds;
    pictures = other.pictures;
    count = other.count;
    lastChunk = nullptr;
    boundsChanged = true;
    // Newer than either map has been: 7 here and 4 there make 8. Whoever compares versions thus
    // sees each chunk as changed.
    lookVersion = std::max(lookVersion, other.lookVersion) + 1;
    solidVersion = std::max(solidVersion, other.solidVersion) + 1;
    for (auto& [key, chunk] : chunks) {
        chunk->lookVersion = lookVersion;
        chunk->solidVersion = solidVersion;
    }
}

namespace {

class TileContentValue : public ValueType {
public:
    TileContentValue() : ValueType(typeid(TileContent), sizeof(TileContent), false) {}

    void Copy(void* to, const void* from) const override {
        // Only the tiles go over; `map` keeps pointing to the owner of each value.
        static_cast<TileContent*>(to)->map->TakeTilesOf(*static_cast<const TileContent*>(from)->map);
    }

    void Read(const Json& from, void* value, Reading& reading) const override {
        Tilemap& map = *static_cast<TileContent*>(value)->map;
        Json low = from["low"], legend = from["legend"];
        Cell corner = low.IsMissing()
                          ? Cell()
                          : Cell(low.At(0).AsInt(), low.At(1).AsInt(), low.Size() > 2 ? low.At(2).AsInt() : 0);
        // Rows come from the top, so y counts down: of three rows the first gets 2 and the last 0,
        // which is the row of `low`.
        int y = static_cast<int>(from["rows"].Size());
        map.ClearAll();
        for (Json row : from["rows"].Items()) {
            --y;
            int x = 0;
            for (char letter : row.AsString()) {
                Cell cell = corner + Cell(x++, y);
                // Neither sign needs an entry in the legend.
                if (letter == '.' || letter == ' ') continue;
                Json name = legend[std::string_view(&letter, 1)];
                if (name.IsMissing())
                    throw JsonError(row, std::string("the legend does not tell what '") + letter + "' is");
                Ref<Tile> tile = Assets::Find<Tile>(std::string(name.AsString()));
                if (!tile) throw JsonError(name, "there is no tile \"" + std::string(name.AsString()) + "\"");
                map.SetTile(cell, tile);
            }
        }
    }

    void Write(JsonWriter& to, const void* value) const override {
        const Tilemap& map = *static_cast<const TileContent*>(value)->map;
        CellBounds bounds = map.Bounds();
        std::vector<Ref<Tile>> known;
        auto letter = [](size_t kind) { return static_cast<char>(kind < 26 ? 'a' + kind : 'A' + kind - 26); };
        to.StartObject();
        to.Key("low");
        to.StartArray();
        for (int part : {bounds.low.x, bounds.low.y, bounds.low.z}) to.Value(part);
        to.EndArray();
        to.Key("rows");
        to.StartArray();
        for (int y = bounds.size.y - 1; y >= 0; --y) {
            std::string row;
            for (int x = 0; x < bounds.size.x; ++x) {
                Ref<Tile> tile = map.GetTile(bounds.low + Cell(x, y));
                // The place in `known` decides the letter; a place equal to its size means a tile
                // not met before, which is added there.
                size_t kind = static_cast<size_t>(std::find(known.begin(), known.end(), tile) - known.begin());
                if (tile && kind == known.size()) known.push_back(tile);
                row += tile ? letter(kind) : '.';
            }
            to.Value(row);
        }
        to.EndArray();
        // Comes after the rows because `known` fills up only while they are written.
        to.Key("legend");
        to.StartObject();
        for (size_t kind = 0; kind < known.size(); ++kind) {
            to.Key(std::string(1, letter(kind)));
            to.Value(known[kind]->name);
        }
        to.EndObject();
        to.EndObject();
    }
};

}

const ValueType& TileContent::OwnValue() {
    static const TileContentValue type;
    return type;
}

// --- Tiles

namespace {

// Place i is bit i of the neighbour masks. The steps go round in order, so two places on is a
// quarter turn and four the opposite side; TurnBits and MirrorBits rely on this.
constexpr std::array<Cell, 8> Around{Cell(1, 0),  Cell(1, 1),   Cell(0, 1),  Cell(-1, 1),
                                     Cell(-1, 0), Cell(-1, -1), Cell(0, -1), Cell(1, -1)};

uint8_t TurnBits(uint8_t bits, int quarters) {
    int by = quarters * 2 & 7;
    // Rotates the eight bits: right (1) turned by one quarter becomes 4, which is up. Without a
    // turn the right shift is by 8 and adds nothing, as the bits are widened to int first.
    return static_cast<uint8_t>(bits << by | bits >> (8 - by));
}
uint8_t MirrorBits(uint8_t bits) {
    uint8_t mirrored = 0;
    for (int i = 0; i < 8; ++i) {
        // Right (0) and left (4) trade places, 1 with 3 and 5 with 7, while up (2) and down (6)
        // stay.
        if (bits >> i & 1) mirrored |= static_cast<uint8_t>(1 << ((4 - i) & 7));
    }
    return mirrored;
}

}

void Tile::RefreshTile(Cell cell, Tilemap& map) { map.RefreshTile(cell); }

void RuleTile::RefreshTile(Cell cell, Tilemap& map) {
    map.RefreshTile(cell);
    // The neighbours' pictures may depend on this cell. They are only marked, without calling
    // their tiles, so the refresh doesn't spread further.
    for (Cell step : Around) map.RefreshTile(cell + step);
}

bool RuleTile::Joins(const Tile* neighbour) const {
    if (!neighbour) return false;
    if (neighbour == this) return true;
    // Friendship counts one way: the other tile joins this one only if its own list says so.
    return std::any_of(friends.begin(), friends.end(), [&](const Ref<Tile>& tile) { return tile == neighbour; });
}

void TileRule::AfterRead() {
    // The masks are derived from `around` and must be made again whenever it changes.
    wanted = refused = 0;
    for (size_t i = 0; i < Around.size(); ++i) {
        // Row 0 is the top, so the upper right step (1, 1) reads row 0, column 2. Missing rows or
        // letters leave that neighbour free.
        size_t row = static_cast<size_t>(1 - Around[i].y), column = static_cast<size_t>(1 + Around[i].x);
        if (row >= around.size() || column >= around[row].size()) continue;
        char want = around[row][column];
        if (want == '#') wanted |= static_cast<uint8_t>(1 << i);
        if (want == '.') refused |= static_cast<uint8_t>(1 << i);
    }
}

// Tries the plain form first, then its turns, then the mirrored ones, and the first that fits
// wins. A rule that wants up (4) finds only left (16) filled: one quarter turns 4 into 16, so the
// picture is turned once. `turn` is written only on success.
bool TileRule::Fits(uint8_t same, TileTurn& turn) const {
    for (int mirror = 0; mirror <= (mirrored ? 1 : 0); ++mirror) {
        for (int quarters = 0; quarters < (turned ? 4 : 1); ++quarters) {
            uint8_t want = TurnBits(mirror ? MirrorBits(wanted) : wanted, quarters);
            uint8_t refuse = TurnBits(mirror ? MirrorBits(refused) : refused, quarters);
            if ((same & want) != want || (same & refuse)) continue;
            turn = {static_cast<uint8_t>(quarters), mirror == 1};
            return true;
        }
    }
    return false;
}

Ref<Sprite> RuleTile::SpriteAt(Cell cell, const Tilemap& map, TileTurn& turn) const {
    uint8_t same = 0;
    for (size_t i = 0; i < Around.size(); ++i) {
        if (Joins(map.GetTile(cell + Around[i]).get())) same |= static_cast<uint8_t>(1 << i);
    }
    for (const TileRule& rule : rules) {
        // A rule without sprites is passed over, so that a later one can still fit.
        if (rule.sprites.empty() || !rule.Fits(same, turn)) continue;
        // Depends on the cell alone, so redrawing doesn't change the choice: a hash of 50 with
        // three sprites gives 50 / 7 = 7, then 7 % 3 = 1.
        return rule.sprites[std::hash<Cell>()(cell) / 7 % rule.sprites.size()];
    }
    return sprite;
}
