#pragma once

#include <string>

#include "engine/object/Component.h"

// A button over the game for whoever has no pointer: A presses it, or what stands for another action. The press that closed a
// window in front of it doesn't count.
class PressedByGamepad : public Component {
public:
    std::string action = "UISubmit";   // of content/data/Input.json

    void OnEnable();
    void Update();

private:
    double freeSince = 0;   // real time since which nothing lies over it
};
