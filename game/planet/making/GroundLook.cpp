/*
 * Dresses a planet's ground with moss, edges, back walls and cave furniture, and mends them where
 * cells are dug or filled. Dress measures how far cells lay from the sky before anybody dug; back
 * walls follow from that, then the depth textures, corners, moss and furniture, in an order where
 * later steps read what earlier ones wrote. Afterwards Stands, Walled and Sky ask the tilemaps
 * afresh, and ShowGround carries a changed cell to the shaders' texture and to the furniture round
 * it. A wall that gives way during play waits in fading, which Update runs down.
 */
#include "game/planet/making/GroundLook.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/making/SurfaceSights.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(GroundLook, ground, soil, rockBed, corners, cornerTiles, moss, mossTile, bareMossTile, furniture, hangingTile, standingTile, dripTiles, ladderTile, ladderTopTile, Dress, Undress)

static constexpr const char* DrawnByDepths[] = {"Materials/Ground", "Materials/Cave"};
static constexpr int Wide = 3;   // cells: an opening to the sky
static constexpr int Below = 2;   // cells from the sky: there it never shows
static constexpr int LongestLadder = 8;   // cells
static constexpr uint8_t Full = 255, Rock = 240, Covered = 100, Empty = 0;   // in what the shaders see
// The share has to be exceeded, not met. A lone cell with sky at one side shows 1 of its 4 sides,
// 0.25: more than Niche, so its wall goes, but less than Hollow, so a tunnel just begun keeps it.
static constexpr float Hollow = 0.34f, Niche = 0.24f;   // more of their sides than a tunnel's first cells show to the sky, and a little less
static constexpr Cell Sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
static constexpr Cell Around[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};

void GroundLook::OnEnable() {
    Actions::CellIsDestroy.Add(this, &GroundLook::CellIsDestroy);
    Actions::WysiadlZeStatku.Add(this, &GroundLook::LanderStands);
}
void GroundLook::OnDisable() {
    Actions::CellIsDestroy.Remove(this, &GroundLook::CellIsDestroy);
    Actions::WysiadlZeStatku.Remove(this, &GroundLook::LanderStands);
}

void GroundLook::OnDestroy() {
    if (!shownDepths) return;
    for (const char* drawn : DrawnByDepths) Assets::Find<Material>(drawn)->values.Set("_DepthsPlace", Vector4(0, 0, 0, 0));
    Discard(shownDepths);
    Discard(shownLevels);
}

// Neither deep nor the textures are emptied, for Dress writes them anew. A leftover in fading
// would have Update take walls out of the next planet, and one in taken would keep standing
// furniture off its cells.
void GroundLook::Undress() {
    moss->ClearAll();
    furniture->ClearAll();
    corners->ClearAll();
    fading.clear();
    taken.clear();
}

Ref<GroundLook> GroundLook::Here() { return GeneratorPlanety::instance ? GeneratorPlanety::instance->object->Get<GroundLook>() : nullptr; }

bool GroundLook::Mossy(Cell cell) {
    const Ref<GroundLook> look = Here();
    return look && look->moss->HasTile(cell);
}

bool GroundLook::Free(Cell cell) {
    const Ref<GroundLook> look = Here();
    return look && look->moss->GetTile(cell) == look->mossTile;
}

void GroundLook::GiveRoom(Cell cell) {
    SurfaceSights::GiveRoom(cell);
    // Free is true only where Here() finds something, so that needs no second test. The swapped
    // tile makes Free false while Mossy stays true.
    if (Free(cell)) Here()->moss->SetTile(cell, Here()->bareMossTile);
    // The thing stands in the cell above the ground given. insert tells whether that cell is new,
    // so Furnish runs once for it and drops a standing tile, which taken now forbids.
    if (const Ref<GroundLook> look = Here(); look && look->taken.insert(cell + Cell(0, 1)).second) look->Furnish(cell + Cell(0, 1));
}

void GroundLook::LanderStands() {
    constexpr float Legs = 2, Below = 2.5f;   // of its middle, units
    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
    if (!lander) return;
    for (float aside : {-Legs, 0.0f, Legs}) GiveRoom(moss->WorldToCell(lander->Position() + Vector3(aside, -Below)));
    SurfaceSights::KeepClearOf(lander->Position());
}

void GroundLook::CellIsDestroy(Cell cell) {
    // The steps from here on ask Stands, so the cell must already be gone from both ground
    // tilemaps when the event comes.
    ShowGround(cell);
    moss->SetTile(cell, nullptr);
    TurnEdges(cell);
    // Tries the nine squares that hold the cell: their lower left corners run from two cells left
    // and below up to the cell itself.
    for (int i = 0; i < Wide * Wide; ++i) OpenWide(cell - Cell(i % Wide, i / Wide), false);
    OpenThin(cell, Hollow, false);
    if (Sky(cell)) {
        for (Cell side : Sides) OpenThin(cell + side, Hollow, false);
    }
    if (fading.erase(cell)) Unwall(cell);   // nobody has seen it yet
}

// Where a hill or the land's upmost cells were, the sky reaches on wherever a square of that many cells has room, and into
// niches beside it. What was dug below them keeps its wall, however wide it is.
void GroundLook::OpenWide(Cell corner, bool atOnce) {
    const auto all = [](Cell from, auto&& suits) {
        for (int i = 0; i < Wide * Wide; ++i) {
            if (!suits(from + Cell(i % Wide, i / Wide))) return false;
        }
        return true;
    };
    const auto free = [&](Cell at) { return !Stands(at) && !Deep(at); };
    const auto sky = [&](Cell at) { return Sky(at); };
    std::vector<Cell> next = {corner}, beside;
    while (!next.empty()) {
        const Cell from = next.back();
        next.pop_back();
        const bool inside = Inside(from) && Inside(from + Cell(Wide - 1, Wide - 1));
        // An opened square is all sky from then on and fails this test, which is what ends the
        // search.
        if (!inside || !all(from, free) || all(from, sky)) continue;
        // The square moved by one shares six of its nine cells with this one. So the sky must
        // already be three cells wide beside it, and a step opens at most the three cells in which
        // they differ.
        if (std::ranges::none_of(Sides, [&](Cell side) { return all(from + side, sky); })) continue;
        for (int i = 0; i < Wide * Wide; ++i) {
            const Cell at = from + Cell(i % Wide, i / Wide);
            if (Walled(at)) Open(at, atOnce);
            for (Cell side : Sides) beside.push_back(at + side);
        }
        for (Cell side : Sides) next.push_back(from + side);
    }
    // Niches wait until the wide sky is final, since their share of it depends on that. Cells
    // listed twice do no harm: OpenThin returns where no wall is left.
    for (Cell at : beside) OpenThin(at, Niche, atOnce);
}

// No wall is left at a corner in the air, nor in a hollow that shows the sky on more than this share of its sides: a hill
// that was dug away, a gap below a bridge.
void GroundLook::OpenThin(Cell from, float most, bool atOnce) {
    constexpr size_t Largest = 30;   // cells
    // Five cells in a row, open only upwards, show 5 of 12 sides, 0.42: above Hollow but below
    // Pit, so a shallow trench keeps its wall.
    constexpr float Pit = 0.5f;      // however wide and flat, it shows less
    if (!Walled(from) || Stands(from)) return;
    // Two sides to the sky are enough, whatever the share. The neighbours then have one more such
    // side and are tried too; this ends because an opened cell is no longer Walled.
    if (std::ranges::count_if(Sides, [&](Cell side) { return Sky(from + side); }) > 1) {
        Open(from, atOnce);
        for (Cell side : Sides) OpenThin(from + side, most, atOnce);
        return;
    }
    std::vector<Cell> hollow = {from};
    int sky = 0, edges = 0;
    bool pit = true;   // the sky is above it alone
    for (size_t i = 0; i < hollow.size() && hollow.size() <= Largest; ++i) {
        for (Cell side : Sides) {
            const Cell at = hollow[i] + side;
            if (Stands(at) || !Walled(at)) {
                ++edges;
                sky += Sky(at);
                pit = pit && (side.y > 0 || !Sky(at));
            } else if (std::ranges::find(hollow, at) == hollow.end()) {
                hollow.push_back(at);
            }
        }
    }
    if (pit || std::ranges::any_of(hollow, [&](Cell at) { return Deep(at); })) most = Pit;
    if (hollow.size() > Largest || static_cast<float>(sky) <= most * static_cast<float>(edges)) return;
    for (Cell at : hollow) Open(at, atOnce);
}

void GroundLook::Open(Cell at, bool atOnce) {
    // An entry in fading makes Walled false at once, so the searches see sky here while the tile
    // is still drawn. Update takes the tile away later.
    if (atOnce) Unwall(at);
    else fading[at] = 1;
}

void GroundLook::Unwall(Cell at) {
    for (const Ref<Tilemap>& behind : {ground->TileDrugiPlan, ground->TileDrugiPlanMaska}) {
        if (behind) behind->SetTile(at, nullptr);
    }
    ShowGround(at);
}

void GroundLook::Update() {
    // From 1 at 2 a second, a wall lasts half a second; halfway its blue value is 255 * 0.5, cut
    // to 127.
    constexpr float Pace = 2;   // a second
    for (auto at = fading.begin(); at != fading.end();) {
        at->second -= Pace * Time::Delta();
        if (at->second > 0) {
            ShowGround(at->first);
            ++at;
            continue;
        }
        const Cell gone = at->first;
        at = fading.erase(at);
        Unwall(gone);
    }
}

int GroundLook::BelowMouth(Cell at) const {
    const auto hole = [&](Cell cell) { return !Stands(cell) && (Walled(cell) || HasLadder(cell)); };
    if (!hole(at)) return -1;
    Cell mouth = at;
    while (hole(mouth + Cell(0, 1)) && mouth.y - at.y < LongestLadder) ++mouth.y;
    const auto walls = [&](Cell cell) { return Stands(cell - Cell(1, 0)) + Stands(cell + Cell(1, 0)); };
    // The cell above the mouth must be sky and the one under it open, so a dent one cell deep gets
    // no ladder. If the mouth is at y 20, a cell at 18 gives 2 and the mouth itself 0.
    if (!Sky(mouth + Cell(0, 1)) || !hole(mouth - Cell(0, 1)) || (walls(mouth) < 2 && !HasLadder(mouth))) return -1;
    // It reaches the floor; above a deep cave it ends where the shaft does. What hangs there stays while any wall beside it does.
    const bool hangs = HasLadder(at);
    bool held = false;
    // A hanging ladder is judged from the mouth down, so its cells agree and go together. A new
    // one is judged from its own cell down: it needs both walls there or somewhere lower, or a
    // floor, within the eight cells.
    Cell floor = hangs ? mouth : at;
    for (; hole(floor) && mouth.y - floor.y < LongestLadder; --floor.y) held |= walls(floor) >= (hangs ? 1 : 2);
    return held || (!hangs && Stands(floor)) ? mouth.y - at.y : -1;
}

bool GroundLook::HasLadder(Cell at) const {
    const Ref<Tile> hangs = furniture->GetTile(at);
    return hangs && (hangs == ladderTile || hangs == ladderTopTile);
}

void GroundLook::Furnish(Cell at, bool first) {
    constexpr uint32_t Kind = 0x1A, Rare = 9;
    // The hash depends on the cell alone, so a later call repeats the choice. 0 gives hangingTile
    // and 1 standingTile; 1 to 3 can otherwise give a hanging drip, 7 and 8 a standing one, and 4
    // to 6 stay bare.
    const uint32_t chosen = SkyHash::OfCell(at.x, at.y, Kind) % Rare;
    const bool inside = !Stands(at) && Walled(at), hangs = inside && Stands(at + Cell(0, 1)), stands = inside && Stands(at - Cell(0, 1)) && !taken.contains(at);
    const auto drips = [&](const Ref<Tile>& stones, Cell way) {   // they take their time, and need room
        // Digging brings no new ones: they come with the first dressing and later can only stay.
        // One that hangs at y 10 wants 9 and 8 open and walled too, so a cave three cells high.
        return (first || furniture->GetTile(at) == stones) && !Stands(at + way) && Walled(at + way) && !Stands(at + way + way) && Walled(at + way + way);
    };
    const int below = BelowMouth(at);
    const auto choose = [&]() -> Ref<Tile> {
        if (below >= 0) return below == 0 ? ladderTopTile : ladderTile;
        if (hangs && chosen == 0) return hangingTile;
        if (stands && chosen == 1) return standingTile;
        if (hangs && chosen < 4 && drips(dripTiles[0], Cell(0, -1))) return dripTiles[0];
        if (stands && chosen > 6 && drips(dripTiles[1], Cell(0, 1))) return dripTiles[1];
        return nullptr;
    };
    const Ref<Tile> look = choose();
    if (!look && !furniture->HasTile(at)) return;
    // Asked before SetTile, which would replace the tile that HasLadder looks for.
    if (!first && !look && HasLadder(at)) ground->TmapContrZiemia->Crumble(furniture->CellCenter(at));
    furniture->SetTile(at, look);
    // This also runs when a tile goes, which turns a former ladder top from Covered back to Empty.
    // Where ground stands now, inside is false and the pixel is left as it is.
    if (Color32* pixel = ShownAt(at); pixel && inside) pixel->g = below == 0 ? Covered : Empty;
}

void GroundLook::TurnEdge(Cell corner) {
    // Counter-clockwise from the upper right, the order of cornerTiles. With a single gap the tile
    // opposite it is taken: a gap at 3, the lower right, gives (3 + 2) % 4 = 1, the upper left.
    // With more gaps hole goes unused.
    const Cell around[] = {corner, corner - Cell(1, 0), corner - Cell(1, 1), corner - Cell(0, 1)};
    size_t solid = 0, hole = 0;
    for (size_t i = 0; i < 4; ++i) {
        if (Stands(around[i])) ++solid;
        else hole = i;
    }
    const Ref<Tile> look = solid == 3 ? cornerTiles[(hole + 2) % 4] : nullptr;
    if (look || corners->HasTile(corner)) corners->SetTile(corner, look);
}

void GroundLook::TurnEdges(Cell around) {
    for (Cell corner : {Cell(0, 0), Cell(1, 0), Cell(0, 1), Cell(1, 1)}) TurnEdge(around + corner);
}

namespace {

// A planet as it was before anybody dug.
struct FirstGround {
    std::vector<GeneratorPlanety::Layers> layers;
    int columns, rows;

    // By column, as depths and deep are too, while the textures run by row. It checks no bounds,
    // so ask Inside first.
    size_t Index(Cell at) const { return static_cast<size_t>(at.x * rows + at.y); }
    bool Inside(Cell at) const { return at.x >= 0 && at.y >= 0 && at.x < columns && at.y < rows; }
    bool Solid(Cell at) const { return Inside(at) && (layers[Index(at)].earth || layers[Index(at)].rock); }
    // A hollow that ground surrounds, a narrow pit, or a cave with a mouth; a wide bay lies outdoors.
    bool Sheltered(Cell at) const {
        constexpr int WidestPit = 4, HighestMouth = 7;   // cells
        // Starting at -1 turns distances into a count of open cells: a wall 2 to the right and one
        // 3 to the left give 4, still narrow enough for a pit.
        int walls = 0, width = -1, height = -1;
        bool roof = false;
        for (Cell side : Sides) {
            Cell wall = at;
            while (Inside(wall) && !Solid(wall)) wall = wall + side;
            walls += Inside(wall);
            width += std::abs(wall.x - at.x);
            height += std::abs(wall.y - at.y);
            roof = roof || (side.y > 0 && Inside(wall));
        }
        return walls == 4 || (walls == 3 && (roof ? height <= HighestMouth : width <= WidestPit));
    }
    // The bay of a crescent, the middle of a ring: there one looks out at the sky.
    bool InABay(Cell at) const {
        constexpr int WidestHollow = 8;   // cells
        if (layers[Index(at)].within) return false;
        int width = -1, height = -1;
        for (Cell side : Sides) {
            int& size = side.x ? width : height;
            for (Cell open = at; Inside(open) && !Solid(open); open = open + side) ++size;
        }
        return std::max(width, height) > WidestHollow;
    }
    bool Roofed(Cell at) const {
        while (Inside(at) && !Solid(at)) ++at.y;
        return Inside(at);
    }
    // No sky shows there: ground, or a hollow with a wall behind it.
    std::vector<char> Covered(const std::vector<int>& depths) const;
    // Cells from the open sky to each cell of the ground; 0: the sky itself. It comes in from outside the planet.
    std::vector<int> Depths() const;
};

std::vector<int> FirstGround::Depths() const {
    constexpr int Deepest = 12, Far = 1 << 20;   // below the deepest, all is equally dark
    std::vector<int> depths(layers.size(), Far);
    std::vector<Cell> next;
    auto reach = [&](Cell at, int depth) {
        if (depths[Index(at)] < Far) return;
        depths[Index(at)] = depth;
        next.push_back(at);
    };
    auto open = [&](Cell at) { return !Solid(at) && !(layers[Index(at)].within && Sheltered(at)); };
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            const bool last = x == 0 || y == 0 || x == columns - 1 || y == rows - 1;
            if ((last || !layers[Index({x, y})].within) && open({x, y})) reach({x, y}, 0);
        }
    }
    for (size_t i = 0; i < next.size(); ++i) {   // all of the sky first
        for (Cell side : Sides) {
            const Cell to = next[i] + side;
            if (Inside(to) && depths[Index(to)] == Far && open(to)) reach(to, 0);
        }
    }
    // The same list is walked again from its start, now with the whole sky as sources. Cells join
    // it in order of depth, so the first depth a cell gets is its least. From the sky the first
    // step must enter ground, so a cave beside its mouth is reached at 2 or more.
    for (size_t i = 0; i < next.size(); ++i) {
        const Cell at = next[i];
        const int depth = depths[Index(at)] + 1;
        for (Cell step : Around) {   // into a cave through its walls alone
            if (depth <= Deepest && Inside(at + step) && (depth > 1 || Solid(at + step))) reach(at + step, depth);
        }
    }
    return depths;
}

std::vector<char> FirstGround::Covered(const std::vector<int>& depths) const {
    std::vector<char> covered(layers.size());
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            const Cell at(x, y);
            covered[Index(at)] = Solid(at) || (layers[Index(at)].back ? depths[Index(at)] > 0 : Roofed(at) && Sheltered(at) && !InABay(at));
        }
    }
    return covered;
}

}

void GroundLook::Dress() {
    Tilemap& earth = *ground->TmapContrZiemia->tilemap;
    for (const auto& [at, cell] : ground->TmapContrKamien->GridCellsDict) {
        if (!earth.HasTile(at)) earth.SetTile(at, rockBed);
    }
    FirstGround all{ground->Untouched(), ground->SizeGrid_X, ground->SizeGrid_Y};
    const std::vector<int> depths = all.Depths();
    const std::vector<char> covered = all.Covered(depths);
    auto enclosed = [&](Cell at) {   // at most one of its sides shows the sky
        return std::ranges::count_if(Sides, [&](Cell side) { return all.Inside(at + side) && covered[all.Index(at + side)]; }) >= 3;
    };
    Cell first = ground->Grid->WorldToCell(GridManager::instance->GetBottmLeftOfGridInWorldPoz());
    std::vector<Cell> outdoors, walls, mossy;
    deep.assign(all.layers.size(), false);
    for (int x = 0; x < all.columns; ++x) {
        for (int y = 0; y < all.rows; ++y) {
            Cell at(x, y), above(x, y + 1), onMap = first + at;
            int depth = depths[all.Index(at)];
            if (all.layers[all.Index(at)].back && !all.Solid(at) && depth == 0) outdoors.push_back(onMap);
            // The land's top cell is one step from the sky, depth 1, and not deep; the one under
            // it, at 2, is. A cell dug later stays deep.
            deep[all.Index(at)] = all.Solid(at) && depth >= Below;
            if (!all.layers[all.Index(at)].back && (all.Solid(at) ? deep[all.Index(at)] || enclosed(at) : covered[all.Index(at)])) walls.push_back(onMap);
            if (!all.Solid(at) || !Stands(onMap)) continue;
            if (!all.Inside(above) || depths[all.Index(above)] == 0) mossy.push_back(onMap);
        }
    }
    // No dark wall stands in the open air, and no sky shines through below ground.
    for (const Ref<Tilemap>& behind : {ground->TileDrugiPlan, ground->TileDrugiPlanMaska}) {
        if (!behind) continue;
        behind->SetTiles(outdoors, nullptr);
        if (ground->So_TileDrugiePlan) behind->SetTiles(walls, ground->So_TileDrugiePlan->TilesZiemi);
    }
    const auto each = [&](auto&& open) {
        for (int x = 0; x < all.columns; ++x) {
            for (int y = 0; y < all.rows; ++y) open(Cell(x, y));
        }
    };
    // Both passes read the walls just set. They open at once, so nothing fades while a planet
    // appears, and the wide sky comes first because hollows are measured against it.
    each([&](Cell at) { OpenWide(first + at, true); });
    each([&](Cell at) { OpenThin(first + at, all.Solid(at) ? Hollow : Niche, true); });
    ShowDepths(depths, all.columns, all.rows);
    corners->color = ground->TmapContrZiemia->tilemap->color;
    for (int x = 0; x <= all.columns; ++x) {
        for (int y = 0; y <= all.rows; ++y) TurnEdge(first + Cell(x, y));
    }
    moss->SetTiles(mossy, mossTile);
    // Comes last, since it writes Covered over pixels of ladder tops that ShowDepths has filled.
    for (int x = 0; x < all.columns; ++x) {
        for (int y = 0; y < all.rows; ++y) Furnish(first + Cell(x, y), true);
    }
}

// The shaders draw the shadow round holes by it, and the light in their mouths.
void GroundLook::ShowGround(Cell at) {
    if (Color32* pixel = ShownAt(at)) {
        pixel->g = Shown(at);
        const auto left = fading.find(at);
        pixel->b = left != fading.end() ? static_cast<uint8_t>(Full * left->second) : Walled(at) ? Full : Empty;
    }
    // Follows the pixel, because Furnish may put Covered over its green. It visits 17 rows in
    // three columns, as a ladder up to eight cells off can depend on this cell.
    for (int up = -LongestLadder; up <= LongestLadder; ++up) {   // a shaft beside may no longer be narrow
        for (int aside : {0, -1, 1}) Furnish(at + Cell(aside, up));
    }
}

Color32* GroundLook::ShownAt(Cell at) {
    if (!shownDepths || !Inside(at)) return nullptr;
    const Cell place = OnGrid(at);
    shownDepths->Changed(place.x, place.y, 1, 1);
    return &shownDepths->Pixels()[static_cast<size_t>(place.y * shownDepths->Width() + place.x)];
}

// The row up to which the land around each column reaches, by the lowest near it.
static std::vector<float> Levels(const std::vector<int>& depths, int columns, int rows) {
    constexpr int Near = 1;   // columns to each side
    const auto each = [&](auto&& level) {
        std::vector<float> all;
        for (int x = 0; x < columns; ++x) all.push_back(level(x));
        return all;
    };
    const std::vector<float> tops = each([&](int x) {
        int top = rows - 1;
        while (top >= 0 && depths[static_cast<size_t>(x * rows + top)] == 0) --top;
        return static_cast<float>(top);
    });
    const auto around = [&](const std::vector<float>& all, int x, auto&& add) {
        for (int near = std::max(x - Near, 0); near <= std::min(x + Near, columns - 1); ++near) {
            if (tops[static_cast<size_t>(near)] >= 0) add(all[static_cast<size_t>(near)]);   // land ends somewhere
        }
    };
    // Tops of 9, 12, 12, 12, 12 have 9, 9, 12, 12, 12 as the lowest nearby, and the means of those
    // are 9, 10, 11, 12, 12: a step becomes a slope that does not rise above the ground.
    const std::vector<float> lowest = each([&](int x) {
        float least = static_cast<float>(rows);
        around(tops, x, [&](float top) { least = std::min(least, top); });
        return least;
    });
    return each([&](int x) {
        float sum = 0, count = 0;
        around(lowest, x, [&](float one) {
            sum += one;
            ++count;
        });
        return count > 0 ? sum / count : 0;
    });
}

// The shader of the ground darkens it with them.
void GroundLook::ShowDepths(const std::vector<int>& depths, int columns, int rows) {
    constexpr int Step = 17, Darkest = 15;   // 255 / 15 a cell
    const Vector3 corner = GridManager::instance->GetBottmLeftOfGridInWorldPoz();
    const Cell first = ground->Grid->WorldToCell(corner);
    if (!shownDepths || shownDepths->Width() != columns || shownDepths->Height() != rows) shownDepths = Texture::Make(columns, rows);
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            // Depth 3 gives 51 and 12 gives 204; what Depths left at Far is cut to 15 and gives
            // 255.
            const auto tone = static_cast<uint8_t>(Step * std::min(depths[static_cast<size_t>(x * rows + y)], Darkest));
            // Red is the depth, green what stands there, blue the wall behind. Pixels go by row
            // here, while depths goes by column.
            shownDepths->Pixels()[static_cast<size_t>(y * columns + x)] = {tone, Shown(first + Cell(x, y)), Walled(first + Cell(x, y)) ? Full : Empty, 255};
        }
    }
    shownDepths->Changed();
    if (!shownLevels || shownLevels->Width() != columns) shownLevels = Texture::Make(columns, 1);
    const std::vector<float> levels = Levels(depths, columns, rows);
    for (size_t x = 0; x < levels.size(); ++x) {
        // A level of 10.5 is stored as 10 in red and 127 in green.
        const float whole = std::floor(levels[x]);
        shownLevels->Pixels()[x] = {static_cast<uint8_t>(whole), static_cast<uint8_t>(Full * (levels[x] - whole)), 0, 255};
    }
    shownLevels->Changed();
    for (const char* drawn : DrawnByDepths) {
        const Ref<Material> material = Assets::Find<Material>(drawn);
        material->values.Set("_Depths", shownDepths);
        material->values.Set("_Levels", shownLevels);
        material->values.Set("_DepthsPlace", Vector4(corner.x, corner.y, 1 / GridManager::instance->tileSize, 0));
    }
}

// Some of it may be dug.
bool GroundLook::Stands(Cell at) const { return ground->TmapContrZiemia->tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); }

// Rock is asked for first: its cells may hold an earth tile too, such as rockBed, and would
// otherwise show as Full.
uint8_t GroundLook::Shown(Cell at) const { return ground->TmapContrKamien->tilemap->HasTile(at) ? Rock : Stands(at) ? Full : Empty; }

bool GroundLook::Walled(Cell at) const { return ground->TileDrugiPlan && ground->TileDrugiPlan->HasTile(at) && !fading.contains(at); }

Cell GroundLook::OnGrid(Cell at) const { return at - ground->Grid->WorldToCell(GridManager::instance->GetBottmLeftOfGridInWorldPoz()); }

bool GroundLook::Inside(Cell at) const {
    const Cell place = OnGrid(at);
    return place.x >= 0 && place.y >= 0 && place.x < ground->SizeGrid_X && place.y < ground->SizeGrid_Y;
}

bool GroundLook::Deep(Cell at) const {
    const Cell place = OnGrid(at);
    // Inside guards the index, and before the first Dress the list is empty and nothing is deep.
    return Inside(at) && !deep.empty() && deep[static_cast<size_t>(place.x * ground->SizeGrid_Y + place.y)];
}

bool GroundLook::Sky(Cell at) const { return !Stands(at) && !Walled(at) && Inside(at); }

void GroundLook::Filled(const std::vector<Cell>& earth) {
    // Set as a whole before the loop, so Stands knows the finished column: with y 5 and 4 filled
    // under open air, 5 gets the moss and 4 none.
    ground->TmapContrZiemia->tilemap->SetTiles(earth, soil);
    for (Cell at : earth) {
        moss->SetTile(at - Cell(0, 1), nullptr);   // it was the surface
        moss->SetTile(at, Stands(at + Cell(0, 1)) ? nullptr : mossTile);
        ShowGround(at);
        TurnEdges(at);
    }
}
