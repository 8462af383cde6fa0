#pragma once

#include <vector>

#include "engine/object/Component.h"

class GeneratorPlanety;

// Finds slabs in a planet's terrain: blocks of filled cells with nothing right above and below them.
class GridSerach : public Component {
public:
    struct Block {
        int x, y, width, height;   // cells, from the lower left one
        bool operator==(const Block&) const = default;
    };
    static constexpr int Extent = 50;   // of the part that is searched; cells beyond the grid count as empty

    Ref<GeneratorPlanety> GenerPlanetaSkr;
    std::vector<Block> foundRectangles;

    void FindRectangles();
    void FindRectangleFrom(int startX, int startY);
    bool CanFormRectangle(int x, int y, int width, int height) const;
    void MarkVisited(int x, int y, int width, int height);

private:
    using Flags = std::vector<std::vector<bool>>;   // [x][y]
    static bool At(const Flags& flags, int x, int y);
    Flags isUsed, visited;
};
