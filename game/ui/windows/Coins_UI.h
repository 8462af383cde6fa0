#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/time/TimeScale.h"

class AudioEvent_;
class CustomButton;
class InGameUILoader;
class MyFunction;
class RectTransform;
class ScrollView;

enum class KategorieSklepu : int { Oferty = 0, Currency = 1, Free = 2 };

// The store of coins and gems: a page that scrolls sideways, with a tab for each of its parts.
class Coins_UI : public Component {
public:
    static inline Ref<Coins_UI> instance;            // the open one

    Ref<InGameUILoader> MyLoader;
    Ref<MyFunction> myFunction;
    Ref<ScrollView> scrollRect;
    std::vector<Ref<CustomButton>> buttons;          // tabs, in the order of KategorieSklepu
    std::vector<Ref<RectTransform>> categories;      // what they lead to, in the page
    KategorieSklepu WybranaKategoria = KategorieSklepu::Oferty;
    Ref<AudioEvent_> DzwiekPrzwijania;               // another tab lights up

    void UstawNaOferty();
    void ScroolToKateogria(KategorieSklepu category) { ScrollTo(static_cast<int>(category)); }
    void ScrollTo(int index);
    void WybranyPrzycisk(int index);                 // lights the tab up
    void CheckScrollPosition();                      // the tab follows a dragged page
    void BtnExit();

    void OnCreate();
    void Start();
    void Update();
    void OnDestroy();

private:
    Routine ShowOnceArranged(KategorieSklepu category);
    float previousScrollPosition = 0, pageWidth = 0;   // canvas units
    Tween scrolling;
    TimeHold hold;
};

// Opens the store from anywhere.
class Btn_OpenCurrencyStore : public Component {
public:
    KategorieSklepu category = KategorieSklepu::Currency;   // shown first
    void OnClick();
};
