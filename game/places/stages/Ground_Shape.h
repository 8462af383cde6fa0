#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class OutlineShape;
class SpriteRenderer;

// A piece of flat ground. The next one begins where it ends.
class Ground_Shape : public Component {
public:
    Ref<Object> Koniec;                                    // its far end
    Ref<OutlineShape> SpriteOutlineControllerSkr;          // lower left, upper left, upper right, lower right corner
    Ref<SpriteRenderer> cover, soil;                       // what grows along its upper edge, and the earth below; may be none

    void SetEnd(Vector3 place);                            // in the world: its upper right corner lies there
};
