/*
 * Keeps one IBuildingState running while the grid is visible, and tells it about the pointer only
 * when that enters another cell. Derived classes choose the state, pass it to Begin and call End,
 * which hides the grid and lets the state clean up.
 */
#include "game/planet/building/PlacingOnGrid.h"

#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/common/Values.h"
#include "game/planet/grid/GridManager.h"

DESCRIBE(PlacingOnGrid, grid, PozPointer)

void PlacingOnGrid::Start() {
    if (!grid) grid = GridManager::instance;
}

Cell PlacingOnGrid::PointedCell() const { return grid->grid->WorldToCell(grid->GetSelectedMapPosition(PozPointer->position)); }

bool PlacingOnGrid::CanIPlaceStructure() const { return _buildingState && _buildingState->CheckCanIPlaceStructure(PointedCell()); }

void PlacingOnGrid::Update() {
    if (!_buildingState) return;
    Cell cell = PointedCell();
    if (cell == lastDetectedGridPosition) return;
    lastDetectedGridPosition = cell;
    _buildingState->UpdateState(cell);
}

void PlacingOnGrid::Begin(std::unique_ptr<IBuildingState> state) {
    grid->SetGridMaterial();
    grid->GridVizualization->object->SetActive(true);
    _buildingState = std::move(state);
    // The first cell is reported here, since Update stays silent until the pointer leaves it.
    lastDetectedGridPosition = PointedCell();
    _buildingState->UpdateState(lastDetectedGridPosition);
}

void PlacingOnGrid::End() {
    if (!_buildingState) return;
    grid->GridVizualization->object->SetActive(false);
    _buildingState->EndState();
    _buildingState = nullptr;
}
