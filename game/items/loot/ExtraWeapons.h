#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

class Button;
struct Gesture;
class Label;
class MyFunction;
class Picture;
class SO_Gadzets;
class Sprite;

// Something special that the captain can do now and then.
class ExtraWeaponSO : public Asset {
public:
    Ref<Sprite> icon;
    float CoolDownTime = 5;                 // s until he can do it again
    Color Kolor{0.36f, 0.61f, 1, 1};        // of its button
    Event<> used;                           // he has done it: only now it costs a piece
    virtual void Activate(const Ref<Object>& /*player*/) {}
    virtual void Deactivate(const Ref<Object>& /*player*/) {}
};

// Time nearly stands still while he aims a bomb.
class BombLauncherSO : public ExtraWeaponSO {
public:
    Ref<Object> ObjektLauncher;             // template with a BombaLauncher
    void Activate(const Ref<Object>& player) override;
    void Deactivate(const Ref<Object>& player) override;   // he threw it, or thought better of it
};

// The button of one of them: it fills up while it cools down, and breathes when it is ready.
class ExtraWeapon_Ikon : public Component {
public:
    Ref<SO_Gadzets> gadget;
    Ref<Button> button;
    Ref<Picture> Prel, IkonKontener, Tlo;   // how far it has cooled down, the icon, what lies behind
    Ref<Label> count;
    Ref<Object> KontToScale;
    Ref<Object> key;                        // what uses it, while it is the next one
    float CoolDownTime = 0;                 // s left

    void Show(const Ref<SO_Gadzets>& shown, float cooling);
    bool IsReady() const { return CoolDownTime <= 0; }
    bool IsUsable() const;                  // ready, some are left, and he isn't in his lander
    void Update();

private:
    void Use();
    void Look();
    bool usable = false;                    // as it looks
    Tween _tweenScale;
};

// The captain's gadgets over the game. Who presses one aims until he lets go; a key takes the first one that is ready.
class ExtraWeapon_Manager : public Component {
public:
    static bool HasAny();                   // shown on the screen just now
    Ref<MyFunction> myFuncion;
    Ref<Object> ExtraWeapon_Ikon_IkonPrefab;   // template
    std::vector<Ref<ExtraWeapon_Ikon>> ListaZespamowanych;

    void SpamujToCoMam();                   // those he has with him
    void OnClicked(int Index);
    void AutoWlaczenie();                   // the first that is ready
    void OnEnable();
    void Update();
    void OnDisable();

private:
    static inline Ref<ExtraWeapon_Manager> instance;
    void OnTouchStarted(const Gesture& gesture);
    int NextReady() const;                  // or the one that he aims; less than 0: none is
};
