#pragma once

#include "game/planet/outlines/CellField.h"

class Mesh;

// Fills the high parts of a field of noise and, step by step, draws a line around each of them. `Circkle`s show how it
// goes about it.
class MarchingSquers : public Component {
public:
    int size = 15;                     // samples a side
    float noiseResolution = 0.1f;      // steps of the noise from sample to sample
    float resolution = 1;              // units from sample to sample
    float HeightTreashold = 0.5f;      // ground is where the noise reaches this
    Ref<Object> circleParent, circlePrefab, spriteOutlinePrefab;   // the last two are templates

    CellField cellData;
    std::vector<ZestawShepow> borderShapes;   // of all groups

    void MyUpdateAll();
    void Test();                       // finds the groups and their outlines, at a pace that can be watched
    bool IsPartOfGroup(int x, int y);  // it belongs to a block of two by two

    void Start();
    void OnDestroy();

private:
    float Height(int x, int y) const { return heights[static_cast<size_t>(x * (size + 1) + y)]; }
    void SetHeights();
    void CreateGrid();
    void CreateMesh();
    void MarchSquer(bool a, bool b, bool c, bool d, int offsetX, int offsetY);
    Routine Dalej();
    Routine FindEdgePath(ZestawShepow border);

    std::vector<float> heights;        // one more column and row than samples, which stay 0
    Ref<Mesh> mesh;
    Ref<Object> outlines;
};
