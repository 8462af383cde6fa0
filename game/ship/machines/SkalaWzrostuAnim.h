#pragma once

#include <string>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class Animator;

// Shows how far something has grown by a place in a clip: its start is 0, its end 1. Whoever only looks at it, in a menu or
// before it is built, sees it full-grown.
class SkalaWzrostuAnim : public Component, public IUsun {
public:
    Ref<Animator> Anim;
    std::string AnimClipName;                  // its state, which stands still

    void SetAnim(float Skala);                 // 0 to 1; it glides there
    void UsunTenObiektGdyWPrieview() override { Show(Full); }
    void UsunZmienneTegoObiektu() override { Show(Full); }

private:
    static constexpr float Full = 0.999f;
    void Show(float place);
    float CurrentTimAnim = 0;
    Tween way;
};
