#include "game/planet/making/GroundLook.h"

#include <algorithm>
#include <cstdlib>
#include <span>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(GroundLook, ground, crust, crustDepth, waves, waveTiles, corners, cornerTiles, deepCornerTiles, rockCornerTile, moss, mossTile, bareMossTile, furniture, hangingTile, standingTile, Dress, Undress)

static constexpr const char* DrawnByDepths[] = {"Materials/Ground", "Materials/Cave"};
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
}

void GroundLook::Undress() {
    moss->ClearAll();
    furniture->ClearAll();
    corners->ClearAll();
    for (const Ref<Tilemap>& side : waves) side->ClearAll();
}

Ref<GroundLook> GroundLook::Here() { return GeneratorPlanety::instance ? GeneratorPlanety::instance->object->Get<GroundLook>() : nullptr; }

bool GroundLook::Mossy(Cell cell) {
    const Ref<GroundLook> look = Here();
    return look && look->moss->HasTile(cell);
}

void GroundLook::GiveRoom(Cell cell) {
    const Ref<GroundLook> look = Here();
    if (look && look->moss->GetTile(cell) == look->mossTile) look->moss->SetTile(cell, look->bareMossTile);
}

void GroundLook::LanderStands() {
    constexpr float Legs = 2, Below = 2.5f;   // of its middle, units
    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
    if (!lander) return;
    for (float aside : {-Legs, 0.0f, Legs}) GiveRoom(moss->WorldToCell(lander->Position() + Vector3(aside, -Below)));
}

void GroundLook::CellIsDestroy(Cell cell) {
    ShowGround(cell);
    moss->SetTile(cell, nullptr);
    for (size_t i = 0; i < waves.size(); ++i) {
        waves[i]->SetTile(cell, nullptr);
        waves[i]->SetTile(cell - Sides[i], nullptr);   // it would stand out into the hole
    }
    TurnEdges(cell);
    for (Cell near : {cell, cell - Cell(1, 0), cell + Cell(1, 0), cell - Cell(0, 1)}) OpenToSky(near);
}

// What was dug away from above and from a side was a hill: no wall is left there, as it is in a pit or a tunnel.
void GroundLook::OpenToSky(Cell dug) {
    const Ref<Tilemap>& wall = ground->TileDrugiPlan;
    auto sky = [&](Cell at) { return !Stands(at) && !wall->HasTile(at); };
    if (!wall || Stands(dug) || !wall->HasTile(dug) || !sky(dug + Cell(0, 1)) || !(sky(dug - Cell(1, 0)) || sky(dug + Cell(1, 0)))) return;
    for (const Ref<Tilemap>& behind : {wall, ground->TileDrugiPlanMaska}) {
        if (behind) behind->SetTile(dug, nullptr);
    }
    ShowGround(dug);
    for (Cell next : {dug - Cell(1, 0), dug + Cell(1, 0), dug - Cell(0, 1)}) OpenToSky(next);
}

void GroundLook::Furnish(Cell at) {
    constexpr uint32_t Kind = 0x1A, Rare = 9;
    const uint32_t chosen = SkyHash::OfCell(at.x, at.y, Kind) % Rare;
    const bool inside = !Stands(at) && Walled(at), hangs = inside && chosen == 0 && Stands(at + Cell(0, 1)), stands = inside && chosen == 1 && Stands(at - Cell(0, 1));
    const Ref<Tile> look = hangs ? hangingTile : stands ? standingTile : nullptr;
    if (look || furniture->HasTile(at)) furniture->SetTile(at, look);
}

void GroundLook::TurnEdge(Cell corner) {
    const Cell around[] = {corner, corner - Cell(1, 0), corner - Cell(1, 1), corner - Cell(0, 1)};
    const Tilemap &earth = *ground->TmapContrZiemia->tilemap, &rock = *ground->TmapContrKamien->tilemap;
    size_t soft = 0, hard = 0, hole = 0;
    for (size_t i = 0; i < 4; ++i) {
        if (rock.HasTile(around[i])) ++hard;
        else if (earth.HasTile(around[i])) ++soft;
        else hole = i;
    }
    const size_t beyond = (hole + 2) % 4;
    Ref<Tile> look;
    if (soft == 3 && hard == 0) look = (earth.GetTile(around[beyond]) == crust ? cornerTiles : deepCornerTiles)[beyond];
    else if (hard == 3 || soft + hard == 3) look = rockCornerTile;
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

    size_t Index(Cell at) const { return static_cast<size_t>(at.x * rows + at.y); }
    bool Inside(Cell at) const { return at.x >= 0 && at.y >= 0 && at.x < columns && at.y < rows; }
    bool Solid(Cell at) const { return Inside(at) && (layers[Index(at)].earth || layers[Index(at)].rock); }
    // A hollow that ground surrounds, a narrow pit, or a cave with a mouth; a wide bay lies outdoors.
    bool Sheltered(Cell at) const {
        constexpr int WidestPit = 4, HighestMouth = 7;   // cells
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
    std::vector<int> Depths(int most, std::span<const Cell> steps) const;
};

std::vector<int> FirstGround::Depths(int most, std::span<const Cell> steps) const {
    constexpr int Far = 1 << 20;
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
    for (size_t i = 0; i < next.size(); ++i) {
        const Cell at = next[i];
        const int depth = depths[Index(at)] + 1;
        for (Cell step : steps) {   // into a cave through its walls alone
            if (depth <= most && Inside(at + step) && (depth > 1 || Solid(at + step))) reach(at + step, depth);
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
    FirstGround all{ground->Untouched(), ground->SizeGrid_X, ground->SizeGrid_Y};
    const std::vector<int> depths = all.Depths(crustDepth, Sides);
    const std::vector<char> covered = all.Covered(depths);
    auto enclosed = [&](Cell at) {   // at most one of its sides shows the sky
        return std::ranges::count_if(Sides, [&](Cell side) { return all.Inside(at + side) && covered[all.Index(at + side)]; }) >= 3;
    };
    Cell first = ground->Grid->WorldToCell(GridManager::instance->GetBottmLeftOfGridInWorldPoz());
    Tilemap& earth = *ground->TmapContrZiemia->tilemap;
    std::vector<Cell> outdoors, walls, lighter, mossy, dug;
    for (int x = 0; x < all.columns; ++x) {
        for (int y = 0; y < all.rows; ++y) {
            Cell at(x, y), above(x, y + 1), onMap = first + at;
            int depth = depths[all.Index(at)];
            if (all.layers[all.Index(at)].back && !all.Solid(at) && depth == 0) outdoors.push_back(onMap);
            if (!all.layers[all.Index(at)].back && (all.Solid(at) ? enclosed(at) : covered[all.Index(at)])) walls.push_back(onMap);
            if (all.Solid(at) && !Stands(onMap)) dug.push_back(onMap);
            if (!all.Solid(at) || !Stands(onMap)) continue;
            if (depth <= crustDepth && earth.HasTile(onMap)) lighter.push_back(onMap);
            if (!all.Inside(above) || depths[all.Index(above)] == 0) mossy.push_back(onMap);
        }
    }
    // No dark wall stands in the open air, and no sky shines through below ground.
    for (const Ref<Tilemap>& behind : {ground->TileDrugiPlan, ground->TileDrugiPlanMaska}) {
        if (!behind) continue;
        behind->SetTiles(outdoors, nullptr);
        if (ground->So_TileDrugiePlan) behind->SetTiles(walls, ground->So_TileDrugiePlan->TilesZiemi);
    }
    for (Cell at : dug) OpenToSky(at);
    constexpr int Deepest = 12;   // cells: below it, all is equally dark
    ShowDepths(all.Depths(Deepest, Around), all.columns, all.rows);
    earth.SetTiles(lighter, crust);
    corners->color = earth.color;
    for (int x = 0; x <= all.columns; ++x) {
        for (int y = 0; y <= all.rows; ++y) TurnEdge(first + Cell(x, y));
    }
    for (const Ref<Tilemap>& side : waves) side->color = earth.color;
    for (Cell at : lighter) SoftenBorder(at);
    moss->SetTiles(mossy, mossTile);
    for (int x = 0; x < all.columns; ++x) {
        for (int y = 0; y < all.rows; ++y) Furnish(first + Cell(x, y));
    }
}

static constexpr uint8_t Full = 255, Empty = 0;

// The shaders draw the shadow round holes by it, and the light in their mouths.
void GroundLook::ShowGround(Cell at) {
    for (int up = -1; up <= 1; ++up) Furnish(at + Cell(0, up));
    if (!shownDepths) return;
    const Cell place = at - ground->Grid->WorldToCell(GridManager::instance->GetBottmLeftOfGridInWorldPoz());
    if (place.x < 0 || place.y < 0 || place.x >= shownDepths->Width() || place.y >= shownDepths->Height()) return;
    auto& pixel = shownDepths->Pixels()[static_cast<size_t>(place.y * shownDepths->Width() + place.x)];
    pixel.g = Stands(at) ? Full : Empty;
    pixel.b = Walled(at) ? Full : Empty;
    shownDepths->Changed(place.x, place.y, 1, 1);
}

// The shader of the ground darkens it with them.
void GroundLook::ShowDepths(const std::vector<int>& depths, int columns, int rows) {
    constexpr int Step = 17, Darkest = 15;   // 255 / 15 a cell
    const Vector3 corner = GridManager::instance->GetBottmLeftOfGridInWorldPoz();
    const Cell first = ground->Grid->WorldToCell(corner);
    if (!shownDepths || shownDepths->Width() != columns || shownDepths->Height() != rows) shownDepths = Texture::Make(columns, rows);
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            const auto tone = static_cast<uint8_t>(Step * std::min(depths[static_cast<size_t>(x * rows + y)], Darkest));
            shownDepths->Pixels()[static_cast<size_t>(y * columns + x)] = {tone, Stands(first + Cell(x, y)) ? Full : Empty, Walled(first + Cell(x, y)) ? Full : Empty, 255};
        }
    }
    shownDepths->Changed();
    for (const char* drawn : DrawnByDepths) {
        const Ref<Material> material = Assets::Find<Material>(drawn);
        material->values.Set("_Depths", shownDepths);
        material->values.Set("_DepthsPlace", Vector4(corner.x, corner.y, 1 / GridManager::instance->tileSize, 0));
    }
}

// Some of it may be dug.
bool GroundLook::Stands(Cell at) const { return ground->TmapContrZiemia->tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); }

bool GroundLook::Walled(Cell at) const { return ground->TileDrugiPlan && ground->TileDrugiPlan->HasTile(at); }

void GroundLook::SoftenBorder(Cell at) {
    const Tilemap& earth = *ground->TmapContrZiemia->tilemap;
    for (size_t i = 0; i < waves.size(); ++i) {
        const Cell deeper = at - Sides[i];
        if (earth.GetTile(at) == crust && earth.HasTile(deeper) && earth.GetTile(deeper) != crust) waves[i]->SetTile(deeper, waveTiles[i]);
    }
}

void GroundLook::Filled(const std::vector<Cell>& earth, const Ref<Tile>& soil) {
    ground->TmapContrZiemia->tilemap->SetTiles(earth, soil ? soil : crust);
    for (Cell at : earth) {
        for (const Ref<Tilemap>& side : waves) side->SetTile(at, nullptr);
    }
    for (Cell at : earth) {
        moss->SetTile(at - Cell(0, 1), nullptr);   // it was the surface
        moss->SetTile(at, Stands(at + Cell(0, 1)) ? nullptr : mossTile);
        ShowGround(at);
        TurnEdges(at);
        SoftenBorder(at);
        for (Cell side : Sides) SoftenBorder(at + side);
    }
}
