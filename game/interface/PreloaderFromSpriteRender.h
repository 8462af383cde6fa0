#pragma once

#include "engine/object/Component.h"

class SpriteRenderer;
class WorldText;

// A bar in the world, with the percentage beside it.
class PreloaderFromSpriteRender : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;   // its drawn width is the bar
    float changeDuration = 0.1f;          // s
    float originalWidth = 1;              // when full
    Ref<WorldText> Text;
    float CurrentWidth = 1;
    void Set(float pct);                  // 0 to 1
    void OnEnable() { CurrentWidth = originalWidth; }

private:
    Routine Change(float pct);
    RoutineHandle running;
};
