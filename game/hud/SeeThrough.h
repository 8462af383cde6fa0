#pragma once

#include "engine/object/Component.h"

// A corner of the screen through which the fight below it shows.
class SeeThrough : public Component {
public:
    float opacity = 0.35f;   // while the captain or an enemy is there
    void Update();

private:
    bool HidesSomebody() const;
};
