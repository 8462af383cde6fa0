#include "game/ui/pieces/ControlEffects.h"

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/ui/Slider.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE_FROM(UI_ButtonEfect, ButtonScaleOnPress, OnClickSound)
DESCRIBE(SliderJoystickInput, slider, step, playerId)

void UI_ButtonEfect::OnPointerDown(PointerEvent& event) {
    ButtonScaleOnPress::OnPointerDown(event);
    Ref<Button> button = object->Get<Button>();
    if (OnClickSound && button && button->Interactable()) OnClickSound->Play(3, 1);
}

void SliderJoystickInput::OnCreate() {
    if (!slider) slider = object->Get<Slider>();
}

void SliderJoystickInput::Update() {
    const InputPlayer* player = Controllers::Player(playerId);
    if (!slider || !player || !slider->IsSelected()) return;
    if (player->WentDown("UILeft")) slider->Set(Clamp01(slider->Value() - step));
    else if (player->WentDown("UIRight")) slider->Set(Clamp01(slider->Value() + step));
}
