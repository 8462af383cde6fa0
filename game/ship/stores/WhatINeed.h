#pragma once

#include "engine/object/Component.h"
#include "game/items/store/Zasoby.h"

class PlayBackwordTweenAnimation;
class SpriteRenderer;

// A number over something that lacks so many pieces.
class HowManyMissing : public Component {
public:
    void Show(int count, Zasoby::ItemType type);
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
