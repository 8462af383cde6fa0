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

    struct ShapeData {
        std::vector<Vector2> Path;     // world
        int ID = 0;                    // of its group
        Ref<OutlineShape> ZespShape;   // what is seen of it
    };

    CellField cellData, bigCellData;   // small cells, large ones
    std::vector<ZestawShepow> ZestawBigShepow;   // groups of large cells; those that touch across are two
    std::vector<ZestawShepow> borderShapes;      // of the small cells' groups
    std::vector<ShapeData> ZestawZespamowanychShapeData;   // the outlines

    void UpdateTeren();
    const CellData* GetCellDataByWorldPoz(Vector3 position) const;   // the small cell that lies exactly there, or none
    // Round the lowest of them, anticlockwise, each once.
    static std::vector<Cell> SortBorderPoints(std::vector<Cell>& points);

    void Start();
    void Update();

private:
    void CreateGrid(CellField& field, Cell size, float cell, Vector2 offset, const Ref<Object>& parent, float scale);
    std::vector<Vector2> FindEdgePath(const std::vector<Cell>& border);
};
