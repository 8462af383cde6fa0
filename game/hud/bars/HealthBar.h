#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/object/Object.h"
#include "game/common/fights/Contracts.h"

class Label;
class Life;
class MyFunction;
class Picture;
class Pool;
class RectTransform;

// The life of an actor, over its head. A white bar behind shows what it just lost.
class HealthBar : public Component, public Listed<HealthBar>, public IHealthObserver {
public:
    static constexpr int Order = 100;   // after all movement

    Ref<MyFunction> MyFunctions;
    Ref<Label> Text;                    // the number; may be none
    Ref<Object> Target;
    Ref<Picture> foregroundImage, foregroundImageWhite;
    float updateSpeedSeconds = 0.5f;
    float PosOffset = 0;                // above the target, world units
    bool HPlayera = false;              // the captain's stays while he has half his life or less
    float clearest = 1;                 // its opacity near the captain
    float Proc = 1;                     // shown, 0 to 1
    bool Dodaje = false, Animuje = false;

    Ref<Object> ZespamowanyHealthBar() const override { return object; }
    Ref<Object> Target_() const override { return Target; }
    void SetTarget(Ref<Object> target) override;
    void SetOffset(float offsetY) override { PosOffset = offsetY; }
    void SetHealth(float proc, int Life, int Demage, bool DodajeT) override { HandleHelthChange(proc, Life, Demage, DodajeT); }
    void HandleHelthChange(float proc, int Life, int Demage, bool DodajeT);
    void Wylacz();

    void LateUpdate();
    void OnDisable();

private:
    Routine Fill(float part, bool adds);
    void Follow();
    void Fade();                        // on trips: far ones would be the loudest thing in the dusk
    void MakeRoom();
    RoutineHandle filling;
    float raised = 0;                   // canvas units, above what it would lie over
    Rect lies;                          // pixels
    bool newOwner = false;              // it shows somebody else's life still
};

// A bar in the world that tells how far some work has come. Life bars and the captain's thoughts go above it.
class WorkBar : public Component, public Listed<WorkBar> {
public:
    static float RoomAbove(const Rect& bar);   // pixels that this one has to rise by
    static std::vector<Rect> Areas();          // pixels; lower ones first, on the same thing
};

// A number that pops up where somebody was hit or healed.
class HitPoints : public Component {
public:
    static constexpr int Order = 100;

    Ref<MyFunction> MyFunctions;
    Ref<Label> TextM;
    Ref<Object> InSideObj;              // the part that tilts
    Color KolorDodatnie{0.6f, 1, 0.5f}, KolorUjemne{1, 0.4f, 0.3f};
    float PosOffset = 1;                // world units

    void NaKoniec();                    // it is over

    void OnEnable();
    void LateUpdate();

private:
    Vector3 StartPoz;
    Ref<Object> Target;
};

// The captain's own life, at the top of the screen. A perk that gives him more makes it longer.
class CaptainGauge : public Component {
public:
    Ref<RectTransform> fill;   // as much of its parent as he has left
    Ref<Label> number;
    void Update();

private:
    int shown = -1, extra = 0;
    float usual = 0;           // its length without a perk
};
