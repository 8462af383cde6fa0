/*
 * Small helpers that select an object, make sure an event system exists and tell whether cancel
 * was pressed.
 */
#include "game/dialogs/views/DialogNavigationUtility.h"

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/TextInput.h"

void DialogNavigationUtility::Select(Ref<Object> target) {
    Ref<EventSystem> events = EventSystem::Current();
    // An inactive or missing target leaves the present selection as it is.
    if (target && events && target->Active()) events->Select(target);
}

void DialogNavigationUtility::EnsureEventSystem(Ref<Object> owner) {
    if (!EventSystem::Current()) Object::Create("[Zorizudoz Urarodi EventSystem]", owner)->Add<EventSystem>();
}

bool DialogNavigationUtility::IsCancelPressedThisFrame() {
    if (TextInput::CancelledThisFrame()) return false;   // it ended the typing, no more
    const InputPlayer* player = Controllers::Player(0);
    // Without a first player, the keyboard alone is asked.
    return Input::WentDown(Key::Escape) || (player && player->WentDown("UICancel"));
}
