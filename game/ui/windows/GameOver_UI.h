#pragma once

#include "engine/object/Component.h"

class InGameUILoader;
class Label;

// The end of a run that the captain didn't survive.
class GameOver_UI : public Component {
public:
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<Label> result;         // how far he came, and how many enemies he beat
    Ref<Object> newBest;       // shown when that was never better
    void Start();
    void BtnHome();
};
