#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class BoxLife;
class Tilemap;

// On a map of a ship's walls or floor: each of its tiles is a block that can break. An opening takes tiles away; their
// blocks step aside until it is closed. They keep their order for ever, because saved games number them.
class WallBlocks : public Component {
public:
    static constexpr int Order = -50;   // before others look for the blocks

    Ref<Object> block;                  // template; carries BoxLife
    bool lined = true;                  // closed sides keep him off the hull

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    struct Block {
        Cell cell;
        Ref<BoxLife> life;
    };
    void OnTilesChanged(const Ref<Tilemap>& changed);
    void Follow();
    std::vector<Block> blocks;          // by rows from the lowest one up, each from left to right
    Ref<Tilemap> map;
};
