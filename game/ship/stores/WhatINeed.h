#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class PlayBackwordTweenAnimation;
class SpriteRenderer;

// Over the lander: how much of its fuel is there, as "1/3".
class TankLevel : public Component {
public:
    void Show(int missing, Zasoby::ItemType type);
};

// A sign that shows for three seconds what is needed here.
class WhatINeed : public Component {
public:
    Ref<SpriteRenderer> SpriteR;
    Ref<::PlayBackwordTweenAnimation> PlayBackwordTweenAnimation;   // hides it
    bool AutoOn = false;                                            // shows ItemType whenever it is switched on
    Zasoby::ItemType ItemType = Zasoby::Empty;

    void ShowWhotINeed(Zasoby::ItemType itemType);
    void Wylacz();
    void OnEnable();
    void OnDisable() { CancelCalls(); }
};
