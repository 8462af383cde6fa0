#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Something far away, placed for a screen of 16 by 9. On a phone held upright it stands nearer to the middle, so that it is
// seen there, too.
class DrawnTogether : public Component {
public:
    bool squeezed = false;      // itself, too, and as far from the camera as ever: for what reaches from edge to edge
    float higher = 0;           // so far up, too, on a phone held upright

    void MoveTo(Vector3 local);

    void Start();
    void LateUpdate();

private:
    void KeepDistance();
    Vector2 place;
    float width = 1, depth = 0, shownAspect = 0;
};
