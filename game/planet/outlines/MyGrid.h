#pragma once

#include "game/planet/outlines/CellField.h"

class Grid;

// Ground that is painted with the mouse: a click switches a large cell, which covers three by three small ones, and the
// outlines follow at once.
class MyGrid : public Component {
public:
    Ref<Grid> DubbleGrid;              // of the large cells
    int sizeX = 30, sizeY = 20;        // small cells
    float noiseResolution = 0.1f;      // steps of the noise from large cell to large cell
    float resolution = 1;              // units, a small cell
    float HeightTreashold = 0.5f;      // a large cell begins as ground where the noise reaches this
    Ref<Object> circleParent, circlePrefab, spriteOutlinePrefab;   // the last two are templates

    CellField cellData, bigCellData;   // small cells, large ones
    std::vector<ZestawShepow> ZestawBigShepow;   // groups of large cells; those that touch across are two
    std::vector<ZestawShepow> borderShapes;      // of the small cells' groups

    void UpdateTeren();

    void Start();
    void Update();

private:
    void CreateGrid(CellField& field, Cell size, float cell, Vector2 offset, const Ref<Object>& parent, float scale);
    std::vector<Vector2> FindEdgePath(const std::vector<Cell>& border);
    std::vector<Ref<Object>> shown;    // outlines
};
