#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/ui/Graphic.h"

class Sprite;
struct PointerEvent;
struct SelectEvent;

// How a control tints its picture, times a factor; parts may exceed 1.
struct ControlColors {
    Color normal, highlighted{1.08f, 1.08f, 1.08f}, pressed{0.78f, 0.78f, 0.82f}, selected{1.15f, 1.15f, 1.15f},
        disabled{0.6f, 0.6f, 0.65f, 0.7f};
    float multiplier = 1;
    float fade = 0.08f;   // s of real time
};

// Whatever a person works with pointer, keys or gamepad: buttons, toggles, sliders, text fields.
class Control : public Component {
public:
    using Needs = Types<RectTransform>;
    enum class State : uint8_t { Normal, Highlighted, Pressed, Selected, Disabled };
    enum class Transition : uint8_t { None, Tint };

    bool Interactable() const { return interactable; }   // its own switch
    void SetInteractable(bool on);
    bool Usable() const;     // and those of all groups above; it is on and active
    bool takesKeys = true;   // keys and gamepads can select it

    Ref<Graphic> Target() const { return target; }   // the one that is tinted; at first that on its own object
    void SetTarget(Ref<Graphic> graphic);
    const ControlColors& Colors() const { return colors; }
    void SetColors(const ControlColors& value);
    void SetTransition(Transition value);

    // Beside the tint: other pictures for its target, and a part that sinks with it, such as the label.
    Ref<Sprite> pressedPicture, offPicture;
    Ref<RectTransform> face;
    float sink = 6;      // canvas units
    Ref<Object> focus;   // shown while keys or a gamepad have selected it; none: a frame around it is made

    void Select();
    bool IsSelected() const;
    State Now() const;
    virtual void ShowState(bool atOnce = false);   // tints its target for the state it is in

    static const std::vector<Control*>& All();   // active and enabled ones

    void OnEnable();
    void OnDisable();
    void OnPointerEnter(PointerEvent& event);
    void OnPointerExit(PointerEvent& event);
    void OnPointerDown(PointerEvent& event);
    void OnPointerUp(PointerEvent& event);
    void OnSelect(SelectEvent& event);
    void OnDeselect(SelectEvent& event);

protected:
    void Press(bool down);
    Ref<Graphic> target;
    ControlColors colors;
    Transition transition = Transition::Tint;
    bool interactable = true;

private:
    void ShowParts(State now);
    void MakeFocus();
    bool hovered = false, pressed = false, selectedByKeys = false;
    bool pictureChanged = false, sunk = false;
    Ref<Sprite> usualPicture;
};

class Button : public Control {
public:
    AuthoredEvent<> clicked;   // raising it runs the listeners in any state

    void OnPointerClick(PointerEvent& event);
    void OnSubmit(SelectEvent& event);
};

class ToggleGroup;

// On or off, with an optional mark that shows while it is on.
class Toggle : public Control {
public:
    AuthoredEvent<bool> changed;

    bool IsOn() const { return on; }
    void Set(bool value);   // tells listeners when it changes
    void SetQuietly(bool value);
    void SetMark(Ref<Graphic> graphic);
    void SetGroup(Ref<ToggleGroup> value);

    void OnEnable();
    void OnPointerClick(PointerEvent& event);
    void OnSubmit(SelectEvent& event);

private:
    friend class ToggleGroup;
    void ShowMark();
    bool on = false;
    Ref<Graphic> mark;
    Ref<ToggleGroup> group;
};

// Of its toggles one is on at a time.
class ToggleGroup : public Component {
public:
    bool allowsNone = false;
    Ref<Toggle> Chosen() const;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> members;
};
