/*
 * Eases the look of title buttons and cards toward their current state. Events set flags, Update
 * moves the amounts between 0 and 1 in real time, and ApplyVisuals turns them into scale, alpha
 * and colour. Initialize sets the start state and draws it at once.
 */
#include "game/ui/title/MenuVisuals.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

DESCRIBE(MainMenuButtonVisual)
DESCRIBE(MainMenuSlotVisual)

void MenuHighlight::SetHighlighted(bool highlighted, bool playSound) {
    // A repeated state ends here, so pointing at an item that is already selected does not call
    // `_onHighlight` again.
    if (highlighted == _highlighted) return;
    _highlighted = highlighted;
    if (highlighted && playSound && _onHighlight) _onHighlight();
}

// --- Buttons

void MainMenuButtonVisual::Initialize(Ref<Label> label, Ref<Picture> underline, bool highlighted, std::function<void()> onHighlight,
                                      bool animateLabelColor) {
    _label = label;
    _underline = underline;
    _highlighted = highlighted;
    _onHighlight = std::move(onHighlight);
    _animateLabelColor = animateLabelColor;
    _amount = highlighted ? 1 : 0;
    ApplyVisuals();
}

void MainMenuButtonVisual::Update() {
    // A full change takes 1/7 s, about 0.14 s; a reversal goes on from the amount reached.
    _amount = MoveTowards(_amount, _highlighted ? 1.0f : 0.0f, 7 * Time::RealDelta());
    ApplyVisuals();
}

void MainMenuButtonVisual::ApplyVisuals() {
    if (_label) {
        if (_animateLabelColor) _label->SetColor(Lerp(NormalColor, HighlightColor, _amount));
        _label->object->SetLocalScale(1 + 0.045f * _amount);
    }
    if (_underline) {
        _underline->SetAlpha(0.95f * _amount);
        _underline->object->SetLocalScale({0.15f + 0.85f * _amount, 1, 1});
    }
}

// --- Cards

static constexpr float GrowSeconds = 0.38f;

void MainMenuSlotVisual::Initialize(Ref<Picture> frame, std::function<void()> onHighlight) {
    _frame = frame;
    _onHighlight = std::move(onHighlight);
    _highlighted = _pressed = false;
    _amount = _pressAmount = 0;
    _revealTime = -1;
    ApplyVisuals();
}

void MainMenuSlotVisual::PlayReveal(float delay) {
    _revealTime = 0;
    _revealDelay = delay;
    ApplyVisuals();
}

void MainMenuSlotVisual::Update() {
    float passed = Time::RealDelta();
    _amount = MoveTowards(_amount, _highlighted ? 1.0f : 0.0f, 6.5f * passed);
    _pressAmount = MoveTowards(_pressAmount, _pressed ? 1.0f : 0.0f, (_pressed ? 16.0f : 10.0f) * passed);
    // With a delay of 0.1 the clock runs to 0.48 s, then -1 ends the reveal and the size stays 1.
    if (_revealTime >= 0 && (_revealTime += passed) >= _revealDelay + GrowSeconds) _revealTime = -1;
    ApplyVisuals();
}

void MainMenuSlotVisual::ApplyVisuals() {
    float size = 1;
    if (_revealTime >= 0) {
        float part = (_revealTime - _revealDelay) / GrowSeconds, x = std::min(part, 1.0f) - 1;
        // x runs from -1 to 0: the size is 0 at the start, 0.94 halfway, about 1.01 at three
        // quarters and 1 at the end.
        size = part < 0 ? 0 : 1 + 1.55f * x * x * x + 0.55f * x * x;   // a little too far, then back
    }
    // The factors multiply: highlighted and fully pressed gives 1.018 * 0.91, about 0.93.
    object->SetLocalScale(size * (1 + 0.018f * _amount) * (1 - 0.09f * _pressAmount));
    if (_frame) _frame->SetColor(Lerp(NormalColor, HighlightColor, _amount));
}

void MainMenuSlotVisual::OnDisable() {
    _pressed = false;
    object->SetLocalScale(1);
}
