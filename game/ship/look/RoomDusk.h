#pragma once

#include "engine/math/Color.h"
#include "engine/object/Component.h"

class SpriteRenderer;

// Over the furniture of a room, behind the figures: it is a little darker where the captain isn't. Who looks at the whole
// ship sees all rooms alike.
class RoomDusk : public Component {
public:
    using Needs = Types<SpriteRenderer>;

    Ref<SpriteRenderer> inside;   // the room's; the dusk takes its shape
    float strength = 0.1f;        // 0 to 1

    void Start();
    void Update();

private:
    float now = 0;
};
