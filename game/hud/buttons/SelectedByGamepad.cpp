/*
 * A gamepad submit selects this control if nothing else is selected and it can be reached. The
 * selection goes when its real time runs out, or at a move, which is marked as used.
 */
#include "game/hud/buttons/SelectedByGamepad.h"

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"

DESCRIBE(SelectedByGamepad, stays)

void SelectedByGamepad::Update() {
    const Ref<EventSystem> events = EventSystem::Current();
    const InputPlayer* player = Controllers::Player(0);
    if (!events || !player) return;
    const Ref<Object> selected = events->Selected();
    if (selected == object && Time::RealNow() > until) return events->Select(nullptr);
    const Controller* last = player->LastActive();
    if (selected || !last || last->kind != ControllerKind::Joystick || !player->WentDown("UISubmit")) return;
    if (!EventSystem::Reachable(*object->Get<Control>())) return;
    // Set before selecting: a deadline already past would make the next Update drop the selection
    // again.
    until = Time::RealNow() + stays;
    events->Select(object);
}

void SelectedByGamepad::OnMove(SelectEvent& event) {
    event.used = true;
    EventSystem::Current()->Select(nullptr);
}
