#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// What a flier without a mind of its own aims with: it follows the target of its EnemyAI. Once it warns, it turns at once to where the
// target is by then, and holds still.
class PointedGun : public Component {
public:
    float speed = 200;   // degrees/s
    float still = 0.8f;  // s that it holds still

    void PointAt(Vector2 place);   // in each frame
    void HoldStill();

private:
    float until = 0;     // s, game time
    Vector2 target;      // the last one
};
