#pragma once

#include "engine/object/Component.h"

struct SelectEvent;

// A button over the game for whoever has no pointer: A selects it, A again presses it. Walking on, or a while without
// either, lets go of it.
class SelectedByGamepad : public Component {
public:
    float stays = 3;   // selected, s of real time

    void Update();
    void OnMove(SelectEvent& event);

private:
    double until = 0;   // real time
};
