#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

// Switches things on as soon as the captain stands on the planet. Earlier, the first wave would wait around the lander.
class WakesWhenLanded : public Component {
public:
    std::vector<Ref<Object>> wakes;

    void OnEnable() { CallLater("Look", 0.2f, 0.2f); }
    void OnDisable() { CancelCalls(); }

private:
    void Look();
};
