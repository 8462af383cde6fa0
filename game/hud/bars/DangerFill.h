#pragma once

#include "engine/object/Component.h"

class Sprite;

// On the filled part of a bar: shows another picture while little is left.
class DangerFill : public Component {
public:
    Ref<Sprite> low;
    float below = 0.3f;   // part of the bar
    void Update();

private:
    Ref<Sprite> usual;
    bool danger = false;
};
