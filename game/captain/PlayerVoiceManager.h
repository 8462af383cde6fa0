#pragma once

#include "engine/object/Component.h"

// Plays the captain's remarks.
class PlayerVoiceManager : public Component {
public:
    enum class PlayerVoiceType : int { GoToTheShip = 0, OnLevelBegin = 1, Bravo = 2 };
};
