/*
 * Turns the solid cells of a tile map into collision shapes, chunk by chunk: boxes for the filled
 * area and one-sided edges for its rim. RebuildTiles starts over when map, trigger or place
 * differ; otherwise it compares version numbers and gives only changed chunks to RebuildChunk.
 * That one takes over the boxes and edges that stayed the same and makes the others anew. The
 * pieces of boxes belong to the collider while chunks merely point at them, so both have to be
 * kept in step, which DropBoxes, DropChunk and DropTiles do when shapes go.
 */
#include <algorithm>
#include <utility>

#include "engine/physics/World.h"
#include "engine/tiles/Tilemap.h"

namespace {

constexpr int Size = Tilemap::ChunkSize;

// The solid cells of a chunk and of the ring around it.
class SolidCells {
public:
    // The ring lets boxes and edges see over the border of the chunk, so no rim arises between two
    // chunks that are both solid there.
    SolidCells(const Tilemap& map, Cell low) {
        for (int y = -1; y <= Size; ++y) {
            for (int x = -1; x <= Size; ++x) solid[y + 1][x + 1] = map.Solid(low + Cell(x, y));
        }
    }
    // Takes -1 to Size for both, corners of the ring included.
    bool operator()(int x, int y) const { return solid[y + 1][x + 1]; }

private:
    bool solid[Size + 2][Size + 2];
};

using Box = TileShapes::Box;

// As few boxes as a simple walk finds: rows, then equal rows on each other.
std::vector<Box> Boxes(const SolidCells& solid) {
    std::vector<Box> boxes;
    size_t open = 0;   // boxes that reached the row below start here
    for (int y = 0; y < Size; ++y) {
        size_t rowStart = boxes.size();
        for (int x = 0; x < Size; ++x) {
            if (!solid(x, y)) continue;
            int end = x;
            while (end < Size && solid(end, y)) ++end;
            auto below = std::find_if(boxes.begin() + static_cast<std::ptrdiff_t>(open),
                                      boxes.begin() + static_cast<std::ptrdiff_t>(rowStart), [&](const Box& box) {
                                          // The search range may still hold boxes that ended
                                          // earlier, so the last condition checks that this one
                                          // reaches up to row y.
                                          return box.x == x && box.width == end - x && box.y + box.height == y;
                                      });
            if (below != boxes.begin() + static_cast<std::ptrdiff_t>(rowStart))
                ++below->height;
            else
                boxes.push_back({x, y, end - x, 1, 0, nullptr});
            // The cell at end is empty or past the row, so the loop may step over it.
            x = end;
        }
        while (open < boxes.size() && boxes[open].y + boxes[open].height <= y) ++open;
    }
    for (Box& box : boxes) {
        // Bits of open: 1 left, 2 right, 4 the row before, 8 the row after. One empty cell along a
        // side is enough: with three cells in a row and two on top of them, the lower box has bit
        // 8.
        for (int y = box.y; y < box.y + box.height; ++y) box.open |= (solid(box.x - 1, y) ? 0 : 1) | (solid(box.x + box.width, y) ? 0 : 2);
        for (int x = box.x; x < box.x + box.width; ++x) box.open |= (solid(x, box.y - 1) ? 0 : 4) | (solid(x, box.y + box.height) ? 0 : 8);
    }
    return boxes;
}

bool SamePlace(const FlatPlace& a, const FlatPlace& b) {
    // Single precision gets coarser far out, so the tolerance grows: about 0.00001 near the origin
    // and 0.0003 where the coordinates add up to 1000.
    float size = std::fabs(a.origin.x) + std::fabs(a.origin.y);
    return (a.right - b.right).LengthSquared() < 1e-12f && (a.up - b.up).LengthSquared() < 1e-12f &&
           (a.origin - b.origin).LengthSquared() <= 1e-10f + size * size * 1e-13f;
}

}

bool PhysicsWorld::TilesChanged(const ColliderState& collider) const {
    if (!collider.tiles || !collider.tiles->map) return true;
    return collider.tiles->version != collider.tiles->map->SolidVersion();
}

void PhysicsWorld::RebuildTiles(ColliderState& collider, const FlatPlace& objectPlace) {
    if (!collider.tiles) collider.tiles = std::make_unique<TileShapes>();
    TileShapes& tiles = *collider.tiles;
    Ref<Tilemap> map = collider.object->Get<Tilemap>();
    if (!map) {
        DropTiles(collider);
        return;
    }
    Vector3 pitch = map->Pitch();
    // With the pitch in the axes one cell is one unit, and the code below can count in cells.
    FlatPlace place(objectPlace.right * pitch.x, objectPlace.up * pitch.y, objectPlace.origin);
    bool trigger = collider.Counts().collider->trigger;
    if (tiles.map != map || tiles.trigger != trigger || !SamePlace(place, tiles.place)) {
        // Has to come before the replacement, as the old chunks are what leads to the pieces,
        // fixtures and bodies to be removed.
        DropTiles(collider);
        collider.tiles = std::make_unique<TileShapes>();
        collider.tiles->map = map;
        collider.tiles->place = place;
        collider.tiles->trigger = trigger;
        // Now map, trigger and place agree, so this goes only one level deep. It also fetches the
        // new shapes; the reference above belongs to the replaced ones.
        RebuildTiles(collider, objectPlace);
        return;
    }
    if (tiles.version == map->SolidVersion()) return;
    tiles.version = map->SolidVersion();
    for (auto chunk = tiles.chunks.begin(); chunk != tiles.chunks.end();) {
        if (map->Chunks().contains(chunk->first)) {
            ++chunk;
        } else {
            // Erasing the entry alone would leave its shapes behind in the solver and in the
            // collider.
            DropChunk(collider, chunk->second);
            chunk = tiles.chunks.erase(chunk);
        }
    }
    for (const auto& [key, source] : map->Chunks()) {
        TileShapes::Chunk& chunk = tiles.chunks[key];
        if (chunk.version == source->solidVersion) continue;
        chunk.version = source->solidVersion;
        RebuildChunk(collider, chunk, source->low);
    }
    collider.Counts().freshFor = search;
}

void PhysicsWorld::RebuildChunk(ColliderState& collider, TileShapes::Chunk& chunk, Cell low) {
    const TileShapes& tiles = *collider.tiles;
    SolidCells solid(*tiles.map, low);
    // Uses the stored place, not the latest one that merely passed SamePlace: cells that stayed
    // then give exactly the same numbers, which the comparison of edges needs.
    FlatPlace place = tiles.place;
    place.origin = place.Point({static_cast<float>(low.x), static_cast<float>(low.y)});
    // A collider without a body of its own gets a static one for each chunk. Triggers make no
    // fixtures and need none.
    if (!collider.body && !chunk.carrier && !tiles.trigger) {
        b2BodyDef def;
        chunk.carrier = solver.CreateBody(&def);
    }
    b2Body* carrier = collider.body ? collider.body->solved : chunk.carrier;

    // Only what changed is made anew.
    std::vector<Box> boxes = Boxes(solid);
    for (Box& box : boxes) {
        auto old = std::find_if(chunk.boxes.begin(), chunk.boxes.end(), [&](const Box& one) { return one.piece && one.Same(box); });
        if (old != chunk.boxes.end()) {
            // Taking the piece out of the old box marks it as still in use; DropBoxes skips boxes
            // without one.
            box.piece = std::exchange(old->piece, nullptr);
            continue;
        }
        // Only open sides are drawn in, so neighbouring boxes stay flush. A box from 2 to 5 that
        // is open on the left alone runs from 2.05 to 5 with an inset of 0.05, counted in cells.
        auto shape = [&](float inset) {
            Vector2 from(static_cast<float>(box.x) + (box.open & 1 ? inset : 0), static_cast<float>(box.y) + (box.open & 4 ? inset : 0));
            Vector2 to(static_cast<float>(box.x + box.width) - (box.open & 2 ? inset : 0),
                       static_cast<float>(box.y + box.height) - (box.open & 8 ? inset : 0));
            FlatPlace there = place;
            there.origin = place.Point((from + to) * 0.5f);
            return Convex::Box(there, to - from);
        };
        collider.pieces.push_back(MakePiece(collider, shape(0), false));
        box.piece = collider.pieces.back().get();
        // The rim stops what comes from outside. What got inside all the same is pushed out by a slightly smaller box.
        if (!tiles.trigger) box.piece->fixture = MakeFixture(collider, shape(0.05f), *carrier);
    }
    // From here on boxes holds the old ones, and those that still have a piece are no longer
    // wanted.
    std::swap(chunk.boxes, boxes);
    DropBoxes(collider, boxes);
    if (tiles.trigger) return;

    // The rim, with what is solid on its left. Each part knows where the rim came from and where it goes on.
    std::vector<TileShapes::Edge> edges;
    // Mirroring puts the solid side on the right, while the solver lets one-sided edges collide
    // from their right only. Swapping the ends below sets that straight.
    bool mirrored = Cross(place.right, place.up) < 0;
    for (Cell along : {Cell(1, 0), Cell(0, 1), Cell(-1, 0), Cell(0, -1)}) {
        // To the right of the direction: walking along (1, 0) the free cell is at (0, -1).
        Cell out(along.y, -along.x);
        auto exposed = [&](Cell cell) { return solid(cell.x, cell.y) && !solid(cell.x + out.x, cell.y + out.y); };
        auto inside = [](Cell cell) { return cell.x >= 0 && cell.y >= 0 && cell.x < Size && cell.y < Size; };
        for (int y = 0; y < Size; ++y) {
            for (int x = 0; x < Size; ++x) {
                Cell first(x, y);
                // Begins only at the first cell of a straight part. Parts end at the border of the
                // chunk, because the next chunk makes its own.
                if (!exposed(first) || (inside(first - along) && exposed(first - along))) continue;
                Cell last = first;
                while (inside(last + along) && exposed(last + along)) last = last + along;
                Vector2 way(static_cast<float>(along.x), static_cast<float>(along.y)),
                    side(static_cast<float>(out.x), static_cast<float>(out.y));
                // An end of a cell's outer side: for the way (1, 0), cell (2, 3) and -0.5 this is
                // (2, 3).
                auto corner = [&](Cell cell, float at) {
                    return Vector2(static_cast<float>(cell.x) + 0.5f, static_cast<float>(cell.y) + 0.5f) + way * at +
                           side * 0.5f;
                };
                // Where the rim goes on past an end: round the cell when the next one is empty,
                // outward when the cell beyond is solid too, else straight on, as at the border of
                // a chunk. The solver uses these neighbours to let things slide over the joint
                // without catching.
                auto turn = [&](Cell cell, Vector2 straight, Cell step) {
                    Cell next = cell + step, beyond = next + out;
                    if (!solid(next.x, next.y)) return -side;
                    return solid(beyond.x, beyond.y) ? side : straight;
                };
                Vector2 from = corner(first, -0.5f), to = corner(last, 0.5f);
                Vector2 before = from + turn(first, -way, Cell() - along), after = to + turn(last, way, along);
                TileShapes::Edge edge{place.Point(before), place.Point(from), place.Point(to), place.Point(after),
                                      nullptr};
                if (mirrored) {
                    std::swap(edge.before, edge.after);
                    std::swap(edge.from, edge.to);
                }
                edges.push_back(edge);
            }
        }
    }
    // Parts that stayed as they were keep their shape in the solver, and with it what lies on them its rest.
    auto same = [](const TileShapes::Edge& a, const TileShapes::Edge& b) {
        return a.from == b.from && a.to == b.to && a.before == b.before && a.after == b.after;
    };
    for (TileShapes::Edge& edge : edges) {
        auto old = std::find_if(chunk.edges.begin(), chunk.edges.end(),
                                [&](const TileShapes::Edge& one) { return one.fixture && same(one, edge); });
        if (old != chunk.edges.end()) {
            edge.fixture = std::exchange(old->fixture, nullptr);
            continue;
        }
        b2EdgeShape shape;
        shape.SetOneSided(ToB2(edge.before), ToB2(edge.from), ToB2(edge.to), ToB2(edge.after));
        // Without the solver's usual skin the rim lies exactly on the border of the cells.
        shape.m_radius = 0;
        edge.fixture = MakeFixture(collider, shape, *carrier);
    }
    for (const TileShapes::Edge& old : chunk.edges) {
        // What is left here was not taken over by a new edge.
        if (old.fixture) carrier->DestroyFixture(old.fixture);
    }
    chunk.edges = std::move(edges);
    if (collider.body) WeighAgain(*collider.body);
}

void PhysicsWorld::DropBoxes(ColliderState& collider, const std::vector<TileShapes::Box>& boxes) {
    for (const Box& box : boxes) {
        if (!box.piece) continue;
        DropPiece(collider, *box.piece);
        // The piece must be in the list, as the result is used unchecked. Filling the gap with the
        // last one is quick but doesn't keep the order of pieces.
        auto place = std::find_if(collider.pieces.begin(), collider.pieces.end(), [&](const auto& piece) { return piece.get() == box.piece; });
        std::swap(*place, collider.pieces.back());
        collider.pieces.pop_back();
    }
}

// Edges may sit on the collider's body or on the carrier, so each is removed through the body it
// is on. The carrier goes last, since destroying it takes its fixtures along.
void PhysicsWorld::DropChunk(ColliderState& collider, TileShapes::Chunk& chunk) {
    DropBoxes(collider, chunk.boxes);
    chunk.boxes.clear();
    for (const TileShapes::Edge& edge : chunk.edges) edge.fixture->GetBody()->DestroyFixture(edge.fixture);
    chunk.edges.clear();
    if (chunk.carrier) solver.DestroyBody(chunk.carrier);
    // RebuildChunk makes a new carrier only when it finds none here.
    chunk.carrier = nullptr;
}

void PhysicsWorld::DropTiles(ColliderState& collider) {
    if (!collider.tiles) return;
    for (auto& [key, chunk] : collider.tiles->chunks) DropChunk(collider, chunk);
    collider.tiles->chunks.clear();
    // With the old number RebuildTiles would take the emptied shapes for current and return early.
    collider.tiles->version = 0;
}
