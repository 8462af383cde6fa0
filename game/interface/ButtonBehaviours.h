#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class AudioEvent_;
class Button;
class Picture;
class RectTransform;
class ScrollView;
class SoundSource;
struct PointerEvent;
struct SelectEvent;

// Shrinks a little while it is pressed, also while the game stands still.
class ButtonScaleOnPress : public Component {
public:
    Vector3 pressedScale{0.9f, 0.9f, 0.9f};
    float duration = 0.1f;          // s of real time
    bool UseInicialScale = false;   // afterwards it has the scale it started with, not the next value
    Vector3 initialScaleT{1, 1, 1};

    void Start();
    void OnPointerDown(PointerEvent& event);
    void OnPointerUp(PointerEvent& event);

private:
    void ScaleTo(Vector3 scale);
    Ref<Button> button;
};

// What buttons sound like.
class ButtonSoundSO : public Asset {
public:
    Ref<AudioEvent_> buttonClick, buttonClickNotActive;   // pressed; pressed while it can't be used
};

class Button_Sound : public Component {
public:
    Ref<ButtonSoundSO> buttonSound;

    void OnCreate();
    void OnPointerDown(PointerEvent& event);

private:
    Ref<Button> button;
    Ref<SoundSource> source;   // where there is no audio service
};

// --- For keys and gamepads. A selection by pointer moves nothing.

// Shows a highlight while it is selected.
class On_BtoonSelected : public Component {
public:
    Ref<Object> GrafikaDoWlaczeniaGdySelected;

    void OnEnable();
    void OnSelect(SelectEvent& event);
    void OnDeselect(SelectEvent& event);
};

// Its horizontal list brings it to the middle.
class ScrollToSelfOnSelect : public Component {
public:
    Ref<RectTransform> shown;   // what comes to the middle; none: itself
    void OnCreate();
    void OnSelect(SelectEvent& event);

private:
    Ref<RectTransform> content;
    Ref<ScrollView> list;
};

// A click on it selects something else.
class SelectTargetOnClick : public Component {
public:
    Ref<Object> target;
    void OnCreate();

private:
    void OnClick();
};

class SetFirstSelectedButton : public Component {
public:
    void OnEnable();
};

// One stage on the map of a run's progress.
class Progress_Ikon : public Component {
public:
    Ref<Picture> Ikonka, Tlo, Tlo2;   // the stage, two backgrounds
    Ref<Object> IkoPlayer;            // where the player is
    Ref<Object> IkoHome;              // the ship
    Ref<Object> tick;                 // on a conquered stage; may be none

    void SetZdobyta();        // conquered
    void SetNotSelected();
    void SetSelected();
    void PlayerIsHere();
    void AimatePlayerIsHere();
    void AnimatePlayerIsOut();
};
