#pragma once

#include "engine/object/Component.h"

class InGameUILoader;
class Label;
class RectTransform;

// Shows a reward for a moment.
class Reward_Page_UI : public Component {
public:
    static inline Ref<Reward_Page_UI> instance;

    Ref<InGameUILoader> MyLoader;
    Ref<RectTransform> Kontener;   // receives the picture of the reward
    Ref<Label> text;

    void Inicjuj(Ref<Object> copy, const std::string& amount);
    void BtnExit();

    void OnCreate() { instance = this; }
    void Update();

private:
    Routine CloseSoon();
};
