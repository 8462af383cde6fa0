#pragma once

#include <string_view>
#include <vector>

#include "engine/data/Shared.h"
#include "game/save/records/SerializableVectors.h"

struct PlanetCell;

// What occupies a rectangle of grid cells.
struct PlacmentData {
    std::vector<SerializableVector3Int> SerializedOccupiedPositions;
    Shared<PlanetCell> ObiektKomorki;   // the terrain cell, for terrain
    int ID = 0;                         // kind of the placed object
    int PlacedObjectIndex = 0;          // in the placer's list

    static constexpr std::string_view OnlyWritten[] = {"ID", "PlacedObjectIndex"};

    PlacmentData() = default;
    PlacmentData(const std::vector<Cell>& occupied, int id, int placedObjectIndex, Shared<PlanetCell> cell);

    std::vector<Cell> OccupiedPositions() const;
    void SetOccupiedPositions(const std::vector<Cell>& cells);
};

struct GridPlacement {
    int PosX = 0, PosY = 0, PosZ = 0;   // the cell where it begins
    PlacmentData Data;

    GridPlacement() = default;
    GridPlacement(Cell position, PlacmentData data) : Data(std::move(data)) { SetPosition(position); }

    Cell Position() const { return {PosX, PosY, PosZ}; }
    void SetPosition(Cell cell) {
        PosX = cell.x;
        PosY = cell.y;
        PosZ = cell.z;
    }
};
