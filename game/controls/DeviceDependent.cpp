/*
 * Fits objects to the device and to the way of steering: some are switched off where they have no
 * use, scroll views are clamped, and covering screens take the on-screen joystick away. Except for
 * the plain phone test, they do this through the manager and leave things as they are without one.
 */
#include "game/controls/DeviceDependent.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/ui/ScrollView.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(SetScrollNoElastic)
DESCRIBE(CoversTheGame)
DESCRIBE(WylaczJesliNieMobile)
DESCRIBE(WylaczJesliSterowanieJoystikiem, Check, SprawdzZOpoznieniem)

void SetScrollNoElastic::Start() {
    scrollRect = object->Get<ScrollView>();
    if (!scrollRect || !ControlSystemManager::Instance) return;
    // Read once: a later switch doesn't change the scroll view.
    ControlType type = ControlSystemManager::Instance->ActiveControlType;
    // Clamped, not free: a wheel would push the content out of sight for good.
    if (ControlSystemManager::UsesKeyboardMouse(type) || type == ControlType::PhysicJoystick) scrollRect->movement = ScrollView::Movement::Clamped;
}

void CoversTheGame::OnEnable() {
    // Remembers whether a push was really made, so that a manager appearing later gets no pop
    // without its push.
    blocks = static_cast<bool>(ControlSystemManager::Instance);
    if (blocks) ControlSystemManager::Instance->PushVirtualJoystickBlock();
}

void CoversTheGame::OnDisable() {
    // The exchange clears the mark, so one push is answered by at most one pop.
    if (std::exchange(blocks, false) && Engine::Playing() && ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
}

void WylaczJesliNieMobile::OnCreate() {
    if (!ControlSystemManager::IsMobile()) object->SetActive(false);
}

void WylaczJesliSterowanieJoystikiem::OnEnable() {
    CallLater("SprawdzZOpoznieniem", 0.1f);
    if (ControlSystemManager::Instance) {
        ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &WylaczJesliSterowanieJoystikiem::Check);
    }
    Check();
}

void WylaczJesliSterowanieJoystikiem::OnDisable() {
    if (!ControlSystemManager::Instance) return;
    ControlSystemManager::Instance->OnControlTypeChanged.Remove(this, &WylaczJesliSterowanieJoystikiem::Check);
}

void WylaczJesliSterowanieJoystikiem::Check() {
    if (ControlSystemManager::Instance) {
        object->SetActive(!ControlSystemManager::UsesPhysicalJoystick(ControlSystemManager::Instance->ActiveControlType));
    }
}
