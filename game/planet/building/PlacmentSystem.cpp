/*
 * Puts down and removes objects on a grid that remembers which cells are taken. Both modes are
 * states that PlacingOnGrid feeds with the pointed cell, and PlaceStructure carries out whichever
 * one is active. The object list and the grid data are tied by an index: placing stores it with
 * the cells, and removing reads it back to find the object. The two must therefore change
 * together.
 */
#include "game/planet/building/PlacmentSystem.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/planet/grid/GridData.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/building/PreviewSystem.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(ObjectData, Name, ID, Size, Prefab)
DESCRIBE(ObjectsDatabaseSO, objectsData)
DESCRIBE(ObjectPlacer)
DESCRIBE_FROM(PlacmentSystem, PlacingOnGrid, objectsDatabase, gridData, previewSystem, objectPlacer, StartPlacment, StartRemoving, PlaceStructure, CancelPlacement)

int ObjectPlacer::PlaceObject(const Ref<Object>& prefab, Vector3 position) {
    placedObjects.push_back(Copy(prefab, position, prefab->LocalRotation()));
    // The index of the new entry, which AddObjectAt stores in the grid data.
    return static_cast<int>(placedObjects.size()) - 1;
}

void ObjectPlacer::RemoveObjectAt(int index) {
    if (index < 0 || index >= static_cast<int>(placedObjects.size())) return;
    Ref<Object>& placed = placedObjects[static_cast<size_t>(index)];
    if (placed) Destroy(placed);
    // The gap stays, because erasing the entry would shift the indices that the grid data holds
    // for later objects.
    placed = nullptr;
}

namespace {

class PlacementState : public IBuildingState {
public:
    PlacementState(const PlacmentSystem& system, int ID) : system(system) {
        const std::vector<ObjectData>& known = system.objectsDatabase->objectsData;
        auto found = std::ranges::find(known, ID, &ObjectData::ID);
        if (found == known.end()) throw std::runtime_error("nie ma takiego ID " + std::to_string(ID) + " w bazie danych " + system.objectsDatabase->name);
        // A copy, so the choice doesn't depend on the database list afterwards.
        selected = *found;
        system.previewSystem->StartShowingPlacmentPreview(selected.Prefab, selected.Size);
    }

    void EndState() override { system.previewSystem->StopShowingPreview(); }
    void UpdateState(Cell cell) override { system.previewSystem->UpdatePostion(system.grid->grid->CellToWorld(cell), CheckCanIPlaceStructure(cell)); }
    bool CheckCanIPlaceStructure(Cell cell) override { return system.gridData->CanPlaceObjecetAt(cell, selected.Size); }

    Ref<Object> OnAction(Cell cell, bool) override {
        // The second argument is ignored: taken cells are refused whatever the caller asks for.
        if (!CheckCanIPlaceStructure(cell)) return nullptr;
        int index = system.objectPlacer->PlaceObject(selected.Prefab, system.grid->grid->CellToWorld(cell));
        system.gridData->AddObjectAt(cell, selected.Size, selected.ID, index, nullptr);
        return system.objectPlacer->placedObjects[static_cast<size_t>(index)];
    }

private:
    const PlacmentSystem& system;   // it owns this state
    ObjectData selected;
};

class RemovingState : public IBuildingState {
public:
    explicit RemovingState(const PlacmentSystem& system) : system(system) { system.previewSystem->StartShowingRemovingPreview(); }

    void EndState() override { system.previewSystem->StopShowingPreview(); }
    void UpdateState(Cell cell) override { system.previewSystem->UpdatePostion(system.grid->grid->CellToWorld(cell), CheckCanIPlaceStructure(cell)); }
    // The reverse of placing: a cell is valid here when not even an object of 1 by 1 would fit, so
    // the preview shows where there is something to remove.
    bool CheckCanIPlaceStructure(Cell cell) override { return !system.gridData->CanPlaceObjecetAt(cell, {1, 1}); }

    Ref<Object> OnAction(Cell cell, bool) override {
        const GridPlacement* placement = system.gridData->At(cell);
        if (!placement) {
            Log::Message("nic tu nie ma");
            return nullptr;
        }
        // Read before the removal, since placement points into the grid data that RemoveObjectAt
        // changes.
        Cell origin = placement->Position();
        system.objectPlacer->RemoveObjectAt(placement->Data.PlacedObjectIndex);
        system.gridData->RemoveObjectAt(origin);
        return nullptr;
    }

private:
    const PlacmentSystem& system;
};

}

void PlacmentSystem::StartPlacment(int ID) {
    // Ends the running state first; Begin would otherwise replace it without its EndState being
    // called.
    End();
    Begin(std::make_unique<PlacementState>(*this, ID));
}

void PlacmentSystem::StartRemoving() {
    End();
    Begin(std::make_unique<RemovingState>(*this));
}

// Removes as well, if StartRemoving came last. Either mode is over after one attempt, even when it
// changed nothing.
void PlacmentSystem::PlaceStructure() {
    if (Placing()) _buildingState->OnAction(PointedCell(), true);
    End();
}
