#pragma once

#include "engine/object/Component.h"

class InGameUILoader;

// The end of a run that the captain didn't survive.
class GameOver_UI : public Component {
public:
    Ref<InGameUILoader> MojaScenaLoader;
    void BtnHome();
};
