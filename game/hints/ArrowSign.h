#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Sprite;

// How an arrow to this thing looks, or to what belongs to it.
class ArrowSign : public Component {
public:
    enum class Side { Above, Below, Left, Right, AwayFromHim /* left or right */ };

    Ref<Sprite> picture;      // at the arrow that leads here from beyond the screen's edge; none: that of the room
    Ref<Object> at;           // what it points at; none: the thing's own place
    Side side = Side::Above;   // where it stands, or opposite, where there is no room for it
    float rim = 0;            // world units from there to where the arrow ends; 0: as large as its collider

    static Ref<Sprite> PictureOf(const Object& thing);
    static Vector2 WayAt(const Ref<ArrowSign>& sign, Vector2 thing);   // in which the arrow points there, if it can; none: as usual
};
