#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Object;

// One way to change what stands on a grid: to put something down, or to take it away.
class IBuildingState {
public:
    virtual ~IBuildingState() = default;
    virtual void EndState() = 0;
    virtual Ref<Object> OnAction(Cell gridPoz, bool CzySprawdzacCanIPlace) = 0;   // what was put down; may be none
    virtual void UpdateState(Cell gridPosition) = 0;                               // the pointer is on another cell
    virtual bool CheckCanIPlaceStructure(Cell gridPosition) = 0;
};
