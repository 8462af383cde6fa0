#pragma once

#include <functional>

#include "engine/math/Color.h"
#include "engine/object/Component.h"

class Label;
class Picture;
struct PointerEvent;
struct SelectEvent;

// What the parts of the title screen have in common: they tell when they are pointed at or selected.
class MenuHighlight : public Component {
public:
    void OnPointerEnter(PointerEvent&) { SetHighlighted(true); }
    void OnPointerExit(PointerEvent&) { SetHighlighted(false); }
    void OnSelect(SelectEvent&) { SetHighlighted(true); }
    void OnDeselect(SelectEvent&) { SetHighlighted(false); }
    void SetHighlighted(bool highlighted, bool playSound = true);

protected:
    std::function<void()> _onHighlight;
    bool _highlighted = false;
    float _amount = 0;   // 0 to 1, follows it
};

// A menu button: its text grows a little, and brightens if that is wanted.
class MainMenuButtonVisual : public MenuHighlight {
public:
    static constexpr Color NormalColor{0.55f, 0.95f, 0.98f, 0.84f}, HighlightColor{0.88f, 1, 1, 1};

    void Initialize(Ref<Label> label, Ref<Picture> underline, bool highlighted, std::function<void()> onHighlight,
                    bool animateLabelColor = true);
    void Update();

private:
    void ApplyVisuals();
    Ref<Label> _label;
    Ref<Picture> _underline;
    bool _animateLabelColor = true;
};

// A save-slot card and the buttons on it: grows into view, a little more while it is highlighted, and sinks while pressed.
class MainMenuSlotVisual : public MenuHighlight {
public:
    static constexpr Color NormalColor{1, 1, 1, 1}, HighlightColor{1.15f, 1.15f, 1.15f, 1};

    void Initialize(Ref<Picture> frame, std::function<void()> onHighlight);
    void PlayReveal(float delay);   // s of real time

    void OnPointerDown(PointerEvent&) { _pressed = true; }
    void OnPointerUp(PointerEvent&) { _pressed = false; }
    void Update();
    void OnDisable();

private:
    void ApplyVisuals();
    Ref<Picture> _frame;
    bool _pressed = false;
    float _pressAmount = 0;
    float _revealTime = -1, _revealDelay = 0;   // below 0: none runs
};
