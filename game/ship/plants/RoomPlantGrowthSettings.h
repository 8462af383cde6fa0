#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Ref.h"

class Grid;
class Object;
class Room;
class Sprite;

// The cells of a room on which plants grow and fires burn: row by row from the lower left.
struct RoomPlantGridLayout {
    int Columns = 1, Rows = 1;
    Rect LocalArea;   // which they cover, in the room

    RoomPlantGridLayout() = default;
    RoomPlantGridLayout(int columns, int rows, Rect localArea);

    int CellCount() const { return Columns * Rows; }
    float CellWidth() const { return LocalArea.width / static_cast<float>(Columns); }
    float CellHeight() const { return LocalArea.height / static_cast<float>(Rows); }
    Vector2 CellCenter(int cell) const;                       // in the room
    int GetCellIndex(Vector2 normalizedPosition) const;       // 0 to 1 each way
    int GetNearestCellIndex(Vector2 localPosition) const;     // never outside
};

// How a plant may grow in a room.
struct RoomPlantGrowthSettings {
    bool CanBeInfected = true;            // by the plant of a neighbouring room
    bool StartsWithSeed = false;          // planted when it is built; it has water of its own
    bool SeedIsPermanent = false;
    Vector2 SeedPosition01{0.5f, 0.5f};   // as parts of the grid
    Vector2 FallbackCellSize{2, 2};       // without a ship's grid
    Vector2 InteriorPadding;              // between the room's edge and its cells
    std::vector<int> ExcludedCells;       // where nothing grows
    float SecondsBetweenSteps = 2, InitialDelay = 1;
    int MaxStepsPerFrame = 1;
    Ref<Object> PlantPrefab;              // template; carries the plant's own values
    Ref<Sprite> PlaceholderSprite;
    Color PlaceholderColor{0.2f, 0.85f, 0.25f, 1};
    float CellScale = 0.35f, Jitter = 0.12f, ScaleJitter = 0.15f, RotationJitter = 20;
    int VisualSeed = 173;
    std::string SortingLayerName = "Default";
    int SortingOrder = 5;

    bool IsCellExcluded(int index) const;
    RoomPlantGridLayout ResolveLayout(const Ref<Room>& room, const Ref<Grid>& shipGrid) const;   // both may be none
};
