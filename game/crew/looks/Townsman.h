#pragma once

#include <string>

#include "engine/object/Component.h"

// Beside a figure's skeleton and animator: somebody who lives in a city, dressed like that person of the crew. He cheers when
// the lander comes near.
class Townsman : public Component {
public:
    std::string hair;
    void Start();
    void Update();
};
