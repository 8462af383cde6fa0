#pragma once

#include "engine/object/Component.h"

class Sprite;
class SpriteRenderer;

// The view of the ship puts out all fires and closes all holes at once. While that can be paid, the board that leads there
// shows what it would help against; when there is much of it, an arrow leads to the board, and words tell why.
class ShipBoardHelp : public Component {
public:
    Ref<Object> Board;
    Ref<SpriteRenderer> Icon;      // on the board
    Ref<Sprite> Fire, Holes;       // that it shows instead of its own

    void Start();
    void Look();

private:
    Ref<Sprite> usual;
    enum { Nothing, Flames, Leaks } trouble = Nothing;   // much of it, which the board would help against
};
