#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"

// While it is enabled something burns here, or warns that it will: the crew waits or flies round it.
class BurningWay : public Component, public Listed<BurningWay> {
public:
    Vector2 end{3, 0};                // from here to there, in its own space

    void OnEnable();
    void OnDisable();

private:
    Rect area;                        // where whoever has his middle gets burnt
};
