#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class ConnectionPoint;

// Builds what every room of pirates is made of: walls out of blocks that can be blown up, and a back wall of plates, from
// the room's width and height. Feet stand at its place's height; all walls lie within its boundary. The pieces of wall at
// a connection point belong to what that shows while it is closed.
class RoomShell : public Component {
public:
    static constexpr int Order = -60;      // before others look for the blocks
    static constexpr float Thickness = 0.5f, Plate = 3;   // world units
    Ref<Object> block, plate, lowPlate;    // templates: a piece of wall, 1.5 long; a back plate; one beside the floor
    Ref<Object> corner;                    // template: rounds the lower left one
    Ref<Object> roofing;                   // template: a part of what one stands on outside; may be none
    Ref<Object> left, right;               // what these walls hang below; none: the room
    Color color{0.49f, 0.31f, 0.42f, 1};   // of the back wall
    bool roofless = false;                 // a deck: no ceiling, low walls

    void OnCreate();

private:
    Ref<Object> Piece(const Ref<Object>& parent, Vector2 middle, float length, float angle) const;
    void Row(float y, float angle, const Ref<ConnectionPoint>& point, float width) const;
    void Side(float x, float angle, const Ref<ConnectionPoint>& point, const Ref<Object>& parent, float height) const;
    void Roof(float width, const Ref<ConnectionPoint>& hatch) const;
    void BackWall(float width, float height) const;
};
