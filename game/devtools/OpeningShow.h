#pragma once

#include "engine/object/Component.h"

// The sample scene "Opening": a new game from its first picture on. It lies in a folder of its own, so no saved game is in
// danger.
class OpeningShow : public Component {
public:
    void Start();
};
