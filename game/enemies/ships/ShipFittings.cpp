/*
 * Finds free cells around the tiles of a ship and mounts copies of templates on them. The searches
 * only read the maps and return candidate cells; the mounting methods take such a list by value
 * and draw cells from it at random. For masts, antennas and 2x2 blocks they first take the hull
 * cells in the way off both hulls, then Mount places the copy and registers it with the ship body,
 * whose tilemap then shows the cell as taken. Masts and antennas also reserve the cells above
 * their foot, which most later searches respect. The random numbers must be seeded before any
 * mounting; NaKoniecGenerowania does this itself.
 */
#include <algorithm>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/tiles/Tilemap.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/HullPatch.h"
#include "game/enemies/ships/Statek2D.h"

namespace {

using Cells = std::vector<Cell>;
constexpr Cell Up(0, 1), Down(0, -1), Left(-1, 0), Right(1, 0);

Cell Times(Cell way, int count) { return {way.x * count, way.y * count, 0}; }
// The anchor is the lower left cell of the four.
Cells Square(Cell anchor) { return {anchor, anchor + Right, anchor + Up, anchor + Up + Right}; }
Cells Column(Cell foot) { return {foot, foot + Up, foot + Times(Up, 2), foot + Times(Up, 3)}; }

template <class Call>
void EachTaken(const Tilemap& map, Call call) {
    map.Bounds().Each([&](Cell cell) {
        if (map.HasTile(cell)) call(cell);
    });
}

// Takes these cells off a hull's list, and their tiles away.
void Leave(HullPatch& hull, const Cells& cells) {
    // Cells that are not on the hull's list keep their tile, so callers may pass a whole column or
    // square without checking what lies in it.
    for (Cell cell : cells) {
        if (std::erase(hull.usedCells, cell) > 0) hull.tilemap->SetTile(cell, nullptr);
    }
}

}

// --- Small steps

bool GenerujStatek::Reserved(Cell cell) const { return TileZakazane->HasTile(cell); }
bool GenerujStatek::Open(const Tilemap& tilemap, Cell cell) const { return !tilemap.HasTile(cell) && !Reserved(cell); }
// Leave erases from usedCells while it walks the cells it was given; the copy keeps that loop
// sound even if a caller passes the hull's own usedCells.
void GenerujStatek::LeaveFront(const Cells& cells) { Leave(*GenerFrontSkr, Cells(cells)); }
void GenerujStatek::LeaveBack(const Cells& cells) { Leave(*GenerBackSkr, Cells(cells)); }

// The list must not be empty, which each caller checks first. Removing the cell keeps a later draw
// from returning the same entry.
Cell GenerujStatek::Draw(Cells& cells) {
    auto one = cells.begin() + random->Range(0, static_cast<int>(cells.size()));
    Cell cell = *one;
    cells.erase(one);
    return cell;
}

Ref<Object> GenerujStatek::Mount(const Ref<Object>& source, Cell anchor, int size) {
    constexpr float HalfCell = 1.5f;
    Ref<Object> block = Copy(source, Ref<Object>(object));
    // A cell is 3 units wide, so the middle lies 1.5 from the anchor's corner for one cell and 3
    // for a block of 2 x 2.
    const float middle = HalfCell * static_cast<float>(size);
    block->SetPosition(Statek2DSkr->Tilemap_->CellToWorld(anchor) + Vector3(middle, middle, 0));
    Statek2DSkr->AddFragment(size == 2 ? Square(anchor) : Cells{anchor}, block);
    return block;
}

// --- Where there is room

Cells GenerujStatek::ZnajdzWolneMiejscaObokKomorka1x3(const Tilemap& tilemap) const {
    Cells found;
    EachTaken(tilemap, [&](Cell cell) {
        // A gap one cell wide is reached from both sides: tiles on (0, 0) and (2, 0) both offer
        // (1, 0), so it can be listed twice.
        for (Cell side : {cell + Left, cell + Right}) {
            // The side cell and the three above it must be open, the same four cells that a mast
            // or antenna clears from the hulls.
            const bool high = std::ranges::all_of(Column(side), [&](Cell one) { return Open(tilemap, one); });
            const bool apart = std::ranges::none_of(HullPatch::GetNeighbors(side), [&](Cell one) { return Reserved(one); });
            if (high && apart) found.push_back(side);
        }
    });
    return found;
}

Cells GenerujStatek::SzukamPotencjalnychMiejscNaKlocec2x2() const {
    std::unordered_set<Cell> free(GenerFrontSkr->usedCells.begin(), GenerFrontSkr->usedCells.end());
    Cells found;
    for (Cell anchor : GenerFrontSkr->usedCells) {
        const Cells square = Square(anchor);
        if (!std::ranges::all_of(square, [&](Cell one) { return free.contains(one); })) continue;
        // Claimed cells leave the set, so the squares found never overlap and several anchors can
        // be drawn from one list without a new search. Which squares win depends on the order of
        // usedCells.
        for (Cell one : square) free.erase(one);
        found.push_back(anchor);
    }
    Log::Message("Znaleziono " + std::to_string(found.size()) + " grup 2x2.", this);
    return found;
}

Cells GenerujStatek::SzukamPotencjalnychMiejscNaKlocec2x2NadDwiemaKomorkami(const Tilemap& tilemap) const {
    std::unordered_set<Cell> claimed;
    Cells found;
    EachTaken(tilemap, [&](Cell base) {
        // Each base cell serves one pair. Over a free row of tiles from x = 0 to 4, the pairs are
        // 0 and 1, then 2 and 3; 4 has no right neighbour and is left out.
        if (claimed.contains(base) || !tilemap.HasTile(base + Right) || claimed.contains(base + Right)) return;
        // Two rows above the base must be open, three cells wide: one column more on the right
        // than the block itself covers.
        for (int x = 0; x < 3; ++x) {
            for (int y = 1; y < 3; ++y) {
                if (!Open(tilemap, base + Cell(x, y))) return;
            }
        }
        claimed.insert({base, base + Right});
        found.push_back(base + Up);
    });
    return found;
}

// Nothing is mounted on what was mounted before.
bool GenerujStatek::IsHull(const Tilemap& tilemap, Cell cell) const { return tilemap.GetTile(cell) == Statek2DSkr->RuleTile_FoTest; }

Cells GenerujStatek::FreeBeside(const Tilemap& tilemap, int side) const {
    Cells found;
    EachTaken(tilemap, [&](Cell cell) {
        if (!IsHull(tilemap, cell)) return;
        const Cell first = cell + Cell(side, 0);
        // For a hull cell (4, 2) and side 1 these are (5, 2), (6, 2) and (7, 2). With three open
        // cells demanded, no cell can be on both the right and the left list of the same map.
        if (!Open(tilemap, first) || !Open(tilemap, cell + Cell(2 * side, 0)) || !Open(tilemap, cell + Cell(3 * side, 0))) return;
        if (std::ranges::none_of(HullPatch::GetNeighbors(first), [&](Cell one) { return Reserved(one); })) found.push_back(first);
    });
    return found;
}

Cells GenerujStatek::ListaDostepnychWolnychMiejscNaDole(const Tilemap& tilemap) const {
    Cells found;
    EachTaken(tilemap, [&](Cell cell) {
        // Three cells straight down must be without tiles. Unlike the other searches, this one
        // does not ask for reserved cells.
        if (IsHull(tilemap, cell) && !tilemap.HasTile(cell + Down) && !tilemap.HasTile(cell + Times(Down, 2)) && !tilemap.HasTile(cell + Times(Down, 3))) found.push_back(cell + Down);
    });
    return found;
}

Cells GenerujStatek::ListaDostepnychWolnychMiejscNaGorze(const Tilemap& tilemap) const {
    Cells found;
    EachTaken(tilemap, [&](Cell cell) {
        const Cell first = cell + Up;
        const bool high = std::ranges::all_of(Column(first), [&](Cell one) { return Open(tilemap, one); });
        // The cells left and right of the foot must be open too, so nothing already on the map
        // touches its sides.
        if (high && IsHull(tilemap, cell) && Open(tilemap, first + Left) && Open(tilemap, first + Right)) found.push_back(first);
    });
    return found;
}

// --- What is mounted there

void GenerujStatek::SpamuMaszNaFrontWarstwie(Cells places) {
    if (places.empty()) return;
    const Cell foot = Draw(places);
    LeaveBack(Column(foot));
    LeaveFront(Column(foot));
    // With the foot on (2, 5) this reserves (2, 6) to (2, 8). The foot itself is marked on the
    // ship body by Mount.
    TileZakazane->SetTiles({foot + Up, foot + Times(Up, 2), foot + Times(Up, 3)}, Statek2DSkr->RuleTile_FoTest);
    Mount(MasztTemplate, foot);
}

void GenerujStatek::SpamujAntene(Cells places) {
    constexpr size_t Most = 100;
    Cells feet;
    while (feet.size() < Most && !places.empty()) {
        const Cell foot = Draw(places);
        // Without this the second entry would put another antenna on the same foot.
        std::erase(places, foot);   // a cell between two hulls is listed twice
        feet.push_back(foot);
    }
    // All feet are chosen before the hulls change, so the order of mounting has no effect on which
    // places are used.
    for (Cell foot : feet) LeaveBack(Column(foot));
    for (Cell foot : feet) {
        LeaveFront(Column(foot));
        TileZakazane->SetTiles({foot + Up, foot + Times(Up, 2), foot + Times(Up, 3)}, Statek2DSkr->RuleTile_FoTest);
        Mount(FrontAntenaTemplate, foot);
    }
}

void GenerujStatek::Spamuj2x2KlocekNaFrontowejWarstwie(Cells places) {
    // Two blocks at most, fewer when the places run out. The templates must not be empty, since
    // Any throws on an empty list.
    for (int left = 2; left > 0 && !places.empty(); --left) {
        const Cell anchor = Draw(places);
        LeaveFront(Square(anchor));
        LeaveBack(Square(anchor));
        PointAt(Mount(Any(FrontTwoByTwo), anchor, 2));
    }
}

void GenerujStatek::Spamuje2x2KlocekNaTylniejWarstwie(Cells places) {
    for (int left = 2; left > 0 && !places.empty(); --left) {
        const Cell anchor = Draw(places);
        LeaveBack(Square(anchor));
        LeaveFront(Square(anchor));
        Mount(Any(BackTwoByTwo), anchor, 2);
    }
    Log::Message("ListaPotencjalnychMiejscNaKlocec2x2NadDwiemaKomorkami " + std::to_string(places.size()), this);
}

// What points to the right stands on the right, so it is made for hulls on its left.
void GenerujStatek::NaKoniecGenerowania(int seed) {
    // A fresh sequence: what is mounted from here on depends on this seed and the body's tiles,
    // not on how many numbers earlier steps drew.
    random.emplace(seed);
    const Tilemap& body = *Statek2DSkr->Tilemap_;
    auto mount = [this](Cells& places, int least, int most, auto&& source) {
        // Range leaves out its upper end, so 1 and 3 give one or two pieces, and 5 and 20 give 5
        // to 19. Once the places run out, the rest of the rounds do nothing.
        for (int left = random->Range(least, most); left > 0; --left) {
            if (places.empty()) continue;
            const Cell place = Draw(places);
            // source is called once per piece, so each cannon is picked anew from its templates.
            Mount(source(), place);
        }
    };
    Cells right = ListaDostepnychWolnychMiejscPoPrawejStronie(body), left = ListaDostepnychWolnychMiejscPoLewejStronie(body);
    // Engines and cannons share this list, and Draw removes each used cell, so they cannot land on
    // one another.
    mount(right, 1, 3, [this] { return EngineLeft; });
    mount(right, 1, 3, [this] { return Any(CannonLeft); });
    mount(left, 1, 3, [this] { return Any(CannonRight); });
    // Searched only now, because the engines and cannons just mounted have changed the body's
    // tiles; the same holds for the top list below.
    Cells bottom = ListaDostepnychWolnychMiejscNaDole(body);
    mount(bottom, 1, 3, [this] { return EngineDown; });
    Cells top = ListaDostepnychWolnychMiejscNaGorze(body);
    mount(top, 5, 20, [this] { return BackAntenaTemplate; });
}
