#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"

class EfektRozw;
class SpriteRenderer;

// Colours a room template from two colours: its parts say by their tag which one they take. For whoever makes templates.
class RoomKolor : public Component {
public:
    Color KolorWalls, KolorWnetrze;                                   // of walls, and of the inside
    std::vector<Ref<SpriteRenderer>> Walls, WallsBlik, WallsBok;      // walls, their shine and their sides
    std::vector<Ref<SpriteRenderer>> Wnetrze, WnetrzeBok;             // the inside and its sides
    std::vector<Ref<EfektRozw>> EfektRozwWnetrze, EfektRozwWalls;     // what flies when they break

    void Inicialize();
};
