/*
 * While the last active device is a gamepad, a press of the action submits the button on the same
 * object, provided that nothing has held the button back for 0.4 s of real time.
 */
#include "game/hud/buttons/PressedByGamepad.h"

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"

DESCRIBE(PressedByGamepad, action)

void PressedByGamepad::OnEnable() { freeSince = Time::RealNow(); }

void PressedByGamepad::Update() {
    constexpr double Pause = 0.4;   // s
    const Ref<EventSystem> events = EventSystem::Current();
    const InputPlayer* player = Controllers::Player(0);
    if (!events || !player || Controllers::Joysticks().empty()) return;
    const Ref<Button> button = object->Get<Button>();
    // A selected control gets UISubmit itself, so such a press mustn't reach this button as well.
    // Each frame spent blocked starts the wait again.
    if ((events->Selected() && action == "UISubmit") || !EventSystem::Reachable(*button)) freeSince = Time::RealNow();
    const Controller* last = player->LastActive();
    if (Time::RealNow() - freeSince < Pause || !last || last->kind != ControllerKind::Joystick || !player->WentDown(action)) return;
    SelectEvent press;
    button->OnSubmit(press);
}
