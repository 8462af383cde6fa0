/*
 * Gives each tile of a map a block that can break, and lets the blocks step aside and return as
 * tiles go and come. OnCreate fills the list once; after that Follow compares it with the map, on
 * enabling and whenever this map's tiles change.
 */
#include "game/ship/walls/WallBlocks.h"

#include <set>

#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"
#include "game/ship/walls/BoxLife.h"

DESCRIBE(WallBlocks, block, lined)

void WallBlocks::OnCreate() {
    map = object->Get<Tilemap>();
    // A copy of a room that stood already has them.
    for (Object* child : object->Children()) {
        if (Ref<BoxLife> life = child->Get<BoxLife>()) blocks.push_back({map->WorldToCell(child->Position()), life});
    }
    // Blocks found among the children are taken as they are; a second set would lie on top of
    // them.
    if (!blocks.empty() || !block) return;
    map->Bounds().Each([this](Cell cell) {
        if (!map->HasTile(cell)) return;
        Ref<BoxLife> life = Copy(block, map->CellCenter(cell), {}, object)->Get<BoxLife>();
        life->TileMapParent = map;
        blocks.push_back({cell, life});
    });
}

void WallBlocks::OnEnable() {
    Tilemap::tilesChanged.Add(this, &WallBlocks::OnTilesChanged);
    Follow();
}

void WallBlocks::OnDisable() { Tilemap::tilesChanged.Remove(this, &WallBlocks::OnTilesChanged); }

void WallBlocks::OnTilesChanged(const Ref<Tilemap>& changed) {
    if (changed == map) Follow();
}

void WallBlocks::Follow() {
    std::set<int> open;   // columns with a way through
    for (const Block& one : blocks) {
        if (!one.life) continue;
        one.life->object->SetActive(one.life->IsDestroyed() || map->HasTile(one.cell));   // a broken one took its tile itself
        if (!map->HasTile(one.cell)) open.insert(one.cell.x);
    }
    // A second pass, because one missing tile opens its whole column: without a tile at (5, 0),
    // all blocks with x = 5 lose their lining, even those visited before it.
    for (const Block& one : blocks) {
        const Ref<Object> lining = one.life ? one.life->object->FindChild("Lining") : nullptr;
        if (lining) lining->SetActive(lined && !open.contains(one.cell.x));
    }
}
