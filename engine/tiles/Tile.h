#pragma once

#include <array>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

class Sprite;
class Tilemap;

// How a tile lies in its cell: quarter turns counter-clockwise after mirroring left and right.
struct TileTurn {
    uint8_t quarters = 0;
    bool mirrored = false;
};

// What can lie in the cells of a tilemap: one picture, solid or not.
class Tile : public Asset {
public:
    Ref<Sprite> sprite;
    Color color;
    bool solid = true;   // a part of the map's TileCollider

    // A cell changed to or from this tile: says which cells look for their picture anew. Others may leave their
    // neighbours alone during mass edits.
    virtual void RefreshTile(Cell cell, Tilemap& map);
    virtual Ref<Sprite> SpriteAt(Cell cell, const Tilemap& map, TileTurn& turn) const { return sprite; }
    virtual bool Joins(const Tile* neighbour) const { return neighbour == this; }
};

// One look of a rule tile and the neighbours it wants. In content, `around` is three rows of three from top to bottom:
// '#' the same tile, '.' another or none, any other letter: either. The middle one is the cell itself.
struct TileRule {
    std::vector<std::string> around;
    std::vector<Ref<Sprite>> sprites;   // one of them, always the same for the same cell
    bool turned = false;                // also with neighbours and picture turned by quarters
    bool mirrored = false;              // also mirrored left and right

    void AfterRead();
    bool Fits(uint8_t same, TileTurn& turn) const;

    // Neighbours as bits, counter-clockwise from the right: right, upper right, up...
    uint8_t wanted = 0, refused = 0;
};

// Chooses its picture by its neighbours. The first rule that fits counts; without one the tile's own sprite is shown.
class RuleTile : public Tile {
public:
    std::vector<TileRule> rules;
    std::vector<Ref<Tile>> friends;   // count as the same

    void RefreshTile(Cell cell, Tilemap& map) override;
    Ref<Sprite> SpriteAt(Cell cell, const Tilemap& map, TileTurn& turn) const override;
    bool Joins(const Tile* neighbour) const override;
};
