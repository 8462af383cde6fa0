/*
 * Describes the grid records to the engine and converts occupied cells between the grid's Cell and
 * the serializable form kept in the save.
 */
#include "game/save/records/GridPlacement.h"

#include "engine/object/Describe.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(SerializableVector2Int, x, y)
DESCRIBE(SerializableVector3Int, x, y, z)
DESCRIBE(SerializableVector3, x, y, z)
DESCRIBE_ENUM(PlanetCell::Rodzaj, None, Ziemia, Kamien, ZiemiaUprawna, KamienNieRozwalalny, DrugiPlanZiemia)
DESCRIBE(PlanetCell, PozycjaNaGridzie2D_serialized, PozycjaNaGridzie_serialized, PozWSwiecie_serialized, isUsed, NieRozwalalny,
         NieMoznaKopac, Ukryty, Life, Jakirodzaj, Resource, warstwy)
DESCRIBE(PlacmentData, SerializedOccupiedPositions, ObiektKomorki, ID, PlacedObjectIndex)
DESCRIBE(GridPlacement, PosX, PosY, PosZ, Data)

PlacmentData::PlacmentData(const std::vector<Cell>& occupied, int id, int placedObjectIndex, Shared<PlanetCell> cell)
    : SerializedOccupiedPositions(occupied.begin(), occupied.end()), ObiektKomorki(std::move(cell)), ID(id), PlacedObjectIndex(placedObjectIndex) {}

// Builds a new vector on each call; changing it leaves the placement as it was, and
// SetOccupiedPositions is the way to write cells back.
std::vector<Cell> PlacmentData::OccupiedPositions() const {
    std::vector<Cell> cells;
    cells.reserve(SerializedOccupiedPositions.size());
    for (const SerializableVector3Int& cell : SerializedOccupiedPositions) cells.push_back(cell.ToVector3Int());
    return cells;
}

// Replaces the former cells; each Cell is converted to SerializableVector3Int on the way.
void PlacmentData::SetOccupiedPositions(const std::vector<Cell>& cells) { SerializedOccupiedPositions.assign(cells.begin(), cells.end()); }
