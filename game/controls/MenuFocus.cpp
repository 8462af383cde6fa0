/*
 * Decides which control is selected as the player changes between keys, gamepad and mouse. A
 * menu's MenuFocusBootstrap finds its default control and registers it with the
 * InputDeviceWatcher, while RememberAsLastSelected reports what was selected since. When the
 * active controller changes, the watcher picks from these two or clears the selection. The watcher
 * is reached through its static Instance, and the menus also work while there is none.
 */
#include "game/controls/MenuFocus.h"

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(InputDeviceWatcher)
DESCRIBE(MenuFocusBootstrap, ExplicitDefault, SelectOnEnable, ReselectNow)
DESCRIBE(RememberAsLastSelected)

// The mouse and fingers need nothing selected.
static bool KeysInUse() {
    const InputPlayer* player = Controllers::Player(0);
    const Controller* last = player ? player->LastActive() : nullptr;
    // Before any controller has been used, keys are assumed except on mobile.
    return last ? last->kind != ControllerKind::Mouse : !ControlSystemManager::IsMobile();
}

void SelectForKeys(const Ref<Control>& control) {
    if (!KeysInUse()) return;
    EventSystem::ExpectKeys();
    control->Select();
}

static bool CanBeSelected(const Ref<Control>& control) { return control && control->takesKeys && control->Interactable() && control->object->Active(); }

void InputDeviceWatcher::OnCreate() {
    Instance = this;
    _player = Controllers::Player(0);
    // The player is kept, so that OnDestroy takes the handler off the same one.
    if (_player) _player->lastActiveChanged.Add(this, &InputDeviceWatcher::OnControllerChange);
}

void InputDeviceWatcher::OnDestroy() {
    if (_player) _player->lastActiveChanged.Remove(this, &InputDeviceWatcher::OnControllerChange);
}

void InputDeviceWatcher::OnControllerChange(const Controller& controller) {
    Ref<EventSystem> events = EventSystem::Current();
    // A gamepad reselects even when something is selected, since that may lie behind a window. The
    // keyboard does so just when nothing is selected.
    if (controller.kind == ControllerKind::Joystick) ReselectUI();
    else if (controller.kind == ControllerKind::Keyboard && events && !events->Selected()) ReselectUI();
    else if (controller.kind == ControllerKind::Mouse && events && !Input::Typing()) events->Select(nullptr);   // a text being written keeps it
}

void InputDeviceWatcher::ReselectUI() {
    Ref<EventSystem> events = EventSystem::Current();
    if (!events) return;
    // What lies behind a window would be pressed unseen.
    auto inFront = [&](const Ref<Control>& control) { return CanBeSelected(control) && EventSystem::Reachable(*control) && !events->LeftBehind(*control->object); };
    // The order matters: first the control used last, then the menu's default, then whatever is
    // selected now if it can still be reached. Failing all three, the event system picks its
    // first.
    if (_lastSelected && inFront(_lastSelected->Get<Control>())) events->Select(_lastSelected);
    else if (inFront(_currentDefault)) events->Select(_currentDefault->object);
    else if (Ref<Object> now = events->Selected(); !now || !inFront(now->Get<Control>())) events->SelectFirst();
}

void InputDeviceWatcher::SetLastSelected(Ref<Object> go) {
    // Null is ignored, so the last real selection stays remembered.
    if (go) _lastSelected = go;
}

void InputDeviceWatcher::ClearCurrentDefault(Ref<Control> sel) {
    // When one menu opens before another closes, the closing one must not wipe the default that
    // the new one has just set.
    if (_currentDefault == sel) _currentDefault = nullptr;
}

Ref<Control> MenuFocusBootstrap::FindFirstSelectable() const {
    for (const Ref<Control>& control : object->GetAllBelow<Control>()) {
        if (CanBeSelected(control)) return control;
    }
    return nullptr;
}

void MenuFocusBootstrap::OnEnable() {
    // ExplicitDefault is taken even if it can't be selected yet; ReselectNow checks that later.
    // The result is kept because OnDisable needs the same control to clear it.
    _resolvedDefault = ExplicitDefault ? ExplicitDefault : FindFirstSelectable();
    if (InputDeviceWatcher::Instance) InputDeviceWatcher::Instance->SetCurrentDefault(_resolvedDefault);
    if (SelectOnEnable && KeysInUse()) StartRoutine(SelectFirst());
}

// In a menu that has just come up, its controls wake after it.
Routine MenuFocusBootstrap::SelectFirst() {
    // Waits one frame at most. If the control still isn't ready, ReselectNow falls back on the
    // watcher.
    if (_resolvedDefault && !_resolvedDefault->ActiveAndEnabled()) co_await NextFrame();
    ReselectNow();
}

void MenuFocusBootstrap::OnDisable() {
    if (InputDeviceWatcher::Instance) InputDeviceWatcher::Instance->ClearCurrentDefault(_resolvedDefault);
}

void MenuFocusBootstrap::ReselectNow() {
    Ref<EventSystem> events = EventSystem::Current();
    if (!events) return;
    // CanBeSelected also turns down null, so a menu without a usable control goes to the watcher
    // as well.
    if (CanBeSelected(_resolvedDefault)) SelectForKeys(_resolvedDefault);
    else if (InputDeviceWatcher::Instance) InputDeviceWatcher::Instance->ReselectUI();
}

void RememberAsLastSelected::OnSelect(SelectEvent&) {
    if (InputDeviceWatcher::Instance) InputDeviceWatcher::Instance->SetLastSelected(object);
}
