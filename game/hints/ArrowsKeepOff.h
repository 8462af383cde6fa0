#pragma once

#include <optional>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"

// Buttons and gauges near the edge of the screen, and what must be read in the world: arrows stay below or above them, and
// beside a column of them. Those at the edge of the screen keep off whoever must be seen, too.
class ArrowsKeepOff : public Component, public Listed<ArrowsKeepOff> {
public:
    bool showsThrough = false;   // an arrow at a thing in sight may lie there
    static Vector2 Clear(Vector2 place, float size, bool inSight, int tries = 4);   // pixels; of an arrow so large
    static bool Cover(Vector3 thing);                                 // so a mark on it would lie there
    // Pixels: the middle of a free place for a box: the nearest one to where it is, or the uppermost one, of several the one
    // nearest to the screen's middle. Beside those who must be seen it lies in the upper 30 % of the screen. None: there is no room for it.
    static std::optional<Vector2> FreePlace(Vector2 size, std::optional<Vector2> now, const Object& box, const std::vector<Rect>& seen);
    static std::vector<Rect> Beside(const Object& box);   // pixels: what else there is on the canvases

private:
    Rect Area() const;   // pixels
};
