/*
 * Decorates the surface on two tilemaps: banks at the foot of steps, and large sights spread far
 * apart. Dress clears both maps, sets the banks at once and puts off PlaceSights, which chooses
 * from the cells that GroundLook still calls free. While enabled, the component listens for
 * destroyed cells and takes away what depended on them. The static calls find the component on the
 * generator's object and do nothing without one.
 */
#include "game/planet/making/SurfaceSights.h"

#include <algorithm>
#include <cstdlib>

#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(SurfaceSights, ground, banks, sights, bankTiles, sightTiles, Dress, Undress, PlaceSights)

static constexpr Cell Up(0, 1), Right(1, 0);

void SurfaceSights::OnEnable() { Actions::CellIsDestroy.Add(this, &SurfaceSights::CellIsDestroy); }
void SurfaceSights::OnDisable() { Actions::CellIsDestroy.Remove(this, &SurfaceSights::CellIsDestroy); }

void SurfaceSights::Undress() {
    for (const Ref<Tilemap>& map : {banks, sights}) map->ClearAll();
}

void SurfaceSights::Dress() {
    constexpr float Planted = 0.5f;   // s: until plants have their places
    Undress();
    for (const auto& [at, cell] : ground->GridCellsDictionary) {
        if (GroundLook::Mossy(at)) LeanBank(at + Up);
    }
    // A second Dress within the delay starts the wait anew instead of leaving two calls pending.
    CancelCalls("PlaceSights");
    CallLater("PlaceSights", Planted);
}

bool SurfaceSights::Stands(Cell at) const { return ground->TmapContrZiemia->tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); }

void SurfaceSights::LeanBank(Cell foot) {
    const Tilemap& earth = *ground->TmapContrZiemia->tilemap;
    const bool left = Stands(foot - Right), right = Stands(foot + Right);
    // A bank needs a wall on exactly one side, nothing overhead, and earth rather than stone both
    // below it and in that wall.
    if (left == right || Stands(foot + Up) || !earth.HasTile(foot - Up) || !earth.HasTile(left ? foot - Right : foot + Right)) return;
    GroundLook::GiveRoom(foot - Up);
    banks->SetTile(foot, bankTiles[left ? 1 : 0]);
}

void SurfaceSights::PlaceSights() {
    constexpr int Apart = 8, Above = 6, High = 3;   // cells
    const auto roomy = [&](Cell at) {   // nothing hangs over an edge, and the sky is above
        for (int up = 1; up <= High; ++up) {
            if (Stands(at + Cell(0, up))) return false;
        }
        // Both neighbours must stand, and at most one of them may rise a step higher; between two
        // such steps the cell would be the bottom of a narrow pit.
        return Stands(at - Right) && Stands(at + Right) && !(Stands(at - Right + Up) && Stands(at + Right + Up));
    };
    std::vector<Cell> surface;
    for (const auto& [at, cell] : ground->GridCellsDictionary) {
        if (GroundLook::Free(at) && roomy(at)) surface.push_back(at);
    }
    // A hash of the coordinates replaces the dictionary's order, so the picks are scattered and
    // depend on the cells themselves.
    std::ranges::sort(surface, {}, [](Cell at) { return SkyHash::OfCell(at.x, at.y, 0x51); });
    std::vector<Cell> taken;
    for (Cell at : surface) {
        // Too near means close in both directions: 7 columns and 5 rows apart is refused, while 8
        // columns or 6 rows is enough.
        const auto near = [&](Cell other) { return std::abs(other.x - at.x) < Apart && std::abs(other.y - at.y) < Above; };
        if (std::ranges::any_of(taken, near)) continue;
        // With seed 7 and three tiles the indices run 1, 2, 0. The list must not be empty once a
        // cell is picked.
        sights->SetTile(at + Up, sightTiles[(static_cast<size_t>(ground->Seed) + taken.size()) % sightTiles.size()]);
        taken.push_back(at);
    }
    // Comes last, since it erases tiles that the loop may just have set around the lander.
    if (const Ref<Object> lander = MyFunction::Shared()->StatekPlayer) KeepClearOf(lander->Position());
}

Ref<SurfaceSights> SurfaceSights::Here() { return GeneratorPlanety::instance ? GeneratorPlanety::instance->object->Get<SurfaceSights>() : nullptr; }

void SurfaceSights::KeepClearOf(Vector3 lander) {
    constexpr int Aside = 2, Below = 2;   // cells
    const Ref<SurfaceSights> here = Here();
    if (!here) return;
    const Cell middle = here->sights->WorldToCell(lander);
    // Five columns by three rows, from the lander's own row downwards.
    for (int x = -Aside; x <= Aside; ++x) {
        for (int y = -Below; y <= 0; ++y) here->sights->SetTile(middle + Cell(x, y), nullptr);
    }
}

void SurfaceSights::GiveRoom(Cell cell) {
    const Ref<SurfaceSights> here = Here();
    if (!here) return;
    for (const Ref<Tilemap>& map : {here->banks, here->sights}) map->SetTile(cell + Up, nullptr);
}

void SurfaceSights::CellIsDestroy(Cell cell) {
    // A sight needs ground under it and on both sides, so losing this cell also ends the sights on
    // its two neighbours.
    for (Cell below : {cell - Right, cell, cell + Right}) sights->SetTile(below + Up, nullptr);
    // The bank above stood on this cell; the ones to its left and right leaned against it.
    for (Cell leant : {cell + Up, cell - Right, cell + Right}) banks->SetTile(leant, nullptr);
}
