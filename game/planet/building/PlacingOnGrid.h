#pragma once

#include <memory>

#include "engine/object/Component.h"
#include "game/planet/building/IBuildingState.h"

class GridManager;
class Vector3Var;

// Follows a pointer over the grid while something is put down or taken away.
class PlacingOnGrid : public Component {
public:
    Ref<GridManager> grid;                  // none: that of the planet
    Ref<Vector3Var> PozPointer;             // where the pointer is

    Cell PointedCell() const;
    bool CanIPlaceStructure() const;
    bool Placing() const { return static_cast<bool>(_buildingState); }

    void Start();
    void Update();

protected:
    void Begin(std::unique_ptr<IBuildingState> state);   // after the last one was ended
    void End();
    std::unique_ptr<IBuildingState> _buildingState;

private:
    Cell lastDetectedGridPosition;
};
