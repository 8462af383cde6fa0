#pragma once

#include "engine/object/Component.h"

class Label;

// The zone of space that the captain has reached.
class TextKtoryLewel : public Component {
public:
    Ref<Label> Text;
    void NowyLewelRozpoczety(int Lewel);
    void OnEnable();
    void OnDisable();

private:
    void Write();
    int level = 0;   // 0: none began yet
};

// The same as a number, for developers.
class TextLevel : public Component {
public:
    enum class TypTextu { Level, Stage };
    Ref<Label> TextLeve;
    TypTextu TypTextuSet = TypTextu::Level;
    void UpdateTextLevel();
    void Start() { UpdateTextLevel(); }
    void OnEnable();
    void OnDisable();
};
