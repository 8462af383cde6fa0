#pragma once

#include <functional>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class Animator;
class Label;
class Camera;
class MyFunction;
class Picture;
class RectTransform;

// Small things that screens are made of.

// A ring that empties. A new countdown replaces the running one, whose callback never runs.
class CirclePrel : public Component {
public:
    Ref<Picture> Prel;
    Ref<Object> Goes, TakesOff;   // its sign; the one of a lander about to leave
    float MaxTime = 0, TimeToPrel = 0;   // s, of the latest countdown
    std::function<void()> AkacjaNaKoniec;
    void Odliczaj(float TimeT, std::function<void()> OnComplete);
    void Show(const Ref<Object>& sign);   // one of the two
    void BeginAnew() { Odliczaj(MaxTime, AkacjaNaKoniec); }
    void Wait(bool on) { Tween.Pause(on); }
    void OnDisable() { Tween.Kill(); }

private:
    ::Tween Tween;
};

// As large as its parent; or, with BadzKWadratem, a square as high as that. Once.
class MatchParentSize : public Component {
public:
    bool BadzKWadratem = false;
    void SetSize();
    void OnCreate() { CallLater("SetSize", 0.05f); }
};

// Covers the part of the screen that is free of notches and round corners.
class Safe_Area_UI : public Component {
public:
    void Refresh();
    void OnCreate() { Refresh(); }
    void Update() { Refresh(); }

private:
    Rect lastSafeArea;
};

// A background that is as large as its text.
class SetSizeToText : public Component {
public:
    Ref<RectTransform> _rectTransform;   // the background
    Ref<Label> Text;
    float MinWidth = 200, MaxWidth = 800, MinHeight = 100, MaxHeight = 300;
    void UpdateText(const std::string& text);
    void SetSizeOfImageToText();
};

// A window's exit: a gamepad's cancel button selects it, and then presses it. Escape closes windows by itself.
class SelectOnCanel : public Component {
public:
    void Update();
};

class SetBtnSelectedOnEnable : public Component {
public:
    Ref<Object> targetToSelect;   // none: its own object
    void OnEnable();
};

// Covers the screen while scenes change.
class UI_ScenLoadPrzejscie : public Component {
public:
    Ref<Object> ObjDoWylaczeniaNaKoniecAnim;
    Ref<Animator> Anim;           // its flag "Wlacz" tells whether the cover is on
    void UIScenPrzejscie(bool wlacz);
    void WylaczObj();
    void OnEnable();
    void OnDisable();
};

// Another darkness while it is active, inside buildings for example.
class OnEnableChangeGlobalLight : public Component {
public:
    Color ZmienNaKolor{0, 0, 0, 1};
    void ZmianaKoloruNaStart();
    void OnEnable();
    void OnDisable();

private:
    Color CashedColor;
};

// The world isn't drawn while it is active.
class OnEnableWylaczMainCamera : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDisable();

private:
    Ref<Camera> hidden;
};
