#pragma once

#include <vector>

#include "engine/render/Sprite.h"
#include "engine/ui/Graphic.h"

class GridLayout;

// Faint slots in each place where a grid has room for one, so that a shelf with a single thing doesn't look forgotten. Lies
// behind the grid, as wide as it may grow.
class EmptySlots : public Graphic {
public:
    Ref<GridLayout> grid;
    Ref<Sprite> sprite;
    std::vector<Ref<Sprite>> ghosts;   // what may lie there one day, taken in turns
    void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) override;
};
