#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class Grid;
class SpriteRenderer;

// Lines over the grid, shown while somebody builds.
class GridMaterial : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;
    void SetGridSize(Vector2 cells);      // across and up
    void SetColor(Color color);
};

// The rectangle of square tiles that a planet's ground is laid out on. Its lower left tile is tile (0, 0) of an engine
// grid. A visit gives it the size of its planet.
class GridManager : public Component {
public:
    static inline Ref<GridManager> instance;

    int width = 60, height = 60;          // tiles
    float tileSize = 3;                   // world units
    Ref<::Grid> grid;
    Ref<GridMaterial> GridVizualization;

    Vector3 StartPoz, LeftBottomPoz;      // world: its lower left corner at the start, and as of the last question
    Bounds BoundsOfWorld;                 // as of the last GetBounds

    void SetSizeOFGrud(Cell size);
    Vector3 GetBottmLeftOfGridInWorldPoz() const;
    Vector3 GetCenterOfGridInWorldPoz();
    Vector3 GetCenterTopInWorldPoz() const;
    Bounds GetBounds();                   // world; flat
    void SetBoundsOfWorld();
    bool IsPositionInsideGridBounds(Vector3 position) const { return BoundsOfWorld.Contains(position); }

    // A pointer that leaves the grid stays where it was last on it.
    Vector3 GetSelectedMapPosition(Vector3 position);
    bool ifPozIsOnGrid(Vector3 position) const;

    // Marks one of its tiles.
    class Tile : public Component {
    public:
        Ref<SpriteRenderer> sprajt;
        void Selekted();                  // stands out
        void Deselekted();                // is hardly seen
    };
    void SetGridMaterial();               // lays the lines over the grid as large as it is now

    void OnCreate() { instance = this; }
    void Start();

private:
    Vector3 LastPoz;
};

// Where the place's grid is found by those who know its cells.
class MyGlobalGrid : public Component {
public:
    static inline Ref<MyGlobalGrid> Instance;
    Ref<::Grid> grid;
    void OnCreate() { Instance = this; }
};
