#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class SpriteRenderer;

// Lays its active sprites out in one centred row.
class SpriteGridArranger : public Component {
public:
    std::vector<Ref<SpriteRenderer>> sprites;
    float spacing = 1;
    void ArrangeSprites();
    void Start() { ArrangeSprites(); }
};
