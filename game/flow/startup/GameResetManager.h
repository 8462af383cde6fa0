#pragma once

#include "engine/object/Component.h"

// Starts the game anew without starting the program anew: ends every object but its own, then opens the title screen.
class GameResetManager : public Component {
public:
    static Ref<GameResetManager> Instance() { return instance; }

    void ResetGame();

    void OnCreate();

private:
    Routine Restart();

    static inline Ref<GameResetManager> instance;
};
