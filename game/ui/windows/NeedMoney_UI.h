#pragma once

#include "engine/object/Component.h"
#include "engine/time/TimeScale.h"
#include "game/common/goods/Zasoby.h"

class Button;
class InGameUILoader;
class Label;
class Picture;

// Tells how much of a resource is missing.
class NeedMoney_UI : public Component {
public:
    static inline Ref<NeedMoney_UI> instance;

    Ref<InGameUILoader> MyLoader;
    Ref<Picture> IkonkaCzegoPotrzebuje;
    Ref<Label> TitleText, CoPotrzebujeTExt;
    Ref<Object> KontenerGems, KontenerCoins, KontenerLifeShot;   // hints on where to get these
    Ref<Button> BtnExitObj;

    void WhatNeed(Zasoby::ItemType type, int amount);
    void BtnExit();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy();

private:
    TimeHold hold;
};
