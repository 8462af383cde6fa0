#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class LineRef;
class OnEnableAddToLinaUchwyt;
class SpriteRenderer;

// On a pirate ship: hangs each of its ropes on the nearest holder that is free, and takes away the others.
class WlacznikLinWStatku : public Component {
public:
    std::vector<Ref<LineRef>> AllLinaRef;
    std::vector<Ref<OnEnableAddToLinaUchwyt>> AllLinaUchwyt;   // still free
    void NaKoniecGenerowania();
};

// Sorts a picture by its cell of the place's grid: lower rows lie in front, and within a row what is farther right.
class sortOrder : public Component {
public:
    Ref<SpriteRenderer> SpriteRendererSkr;
    static int CalculateSortingOrder(Cell cellPosition) { return cellPosition.x - 1000 * cellPosition.y; }
    void OnEnable();
};
