#pragma once

#include <vector>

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
    std::vector<Ref<SpriteRenderer>> bands;                // moss and layers of earth, as long as the piece

    void SetEnd(Vector3 place);                            // in the world: its upper right corner lies there
};
