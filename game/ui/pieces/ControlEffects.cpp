/*
 * Adds a click sound to a button's shrinking, and lets a gamepad step a slider.
 */
#include "game/ui/pieces/ControlEffects.h"

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/ui/Slider.h"
#include "game/common/AudioEvent_.h"

DESCRIBE_FROM(UI_ButtonEfect, ButtonScaleOnPress, OnClickSound)
DESCRIBE(SliderJoystickInput, slider, step, playerId)

void UI_ButtonEfect::OnPointerDown(PointerEvent& event) {
    ButtonScaleOnPress::OnPointerDown(event);
    Ref<Button> button = object->Get<Button>();
    // A button that can't be used still goes through the base class, but stays silent.
    if (OnClickSound && button && button->Interactable()) OnClickSound->Play(3, 1);
}

void SliderJoystickInput::OnCreate() {
    if (!slider) slider = object->Get<Slider>();
}

void SliderJoystickInput::Update() {
    const InputPlayer* player = Controllers::Player(playerId);
    if (!slider || !player) return;
    float way = player->WentDown("UILeft") ? -step : player->WentDown("UIRight") ? step : 0;
    // Counts from the value at the end of the last Update, so the slider's own move this frame is
    // overwritten: 0.50 becomes 0.55, and 0.98 stops at 1.
    if (way != 0 && slider->IsSelected()) slider->Set(Clamp01(before + way));   // instead of the slider's own step
    before = slider->Value();
}
