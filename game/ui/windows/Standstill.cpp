/*
 * Lets overlapping windows share one standstill. Each Standstill has its own time hold and
 * joystick block, while the captain's shield and the muffled sound hang on the shared count of
 * open windows: the first Begin turns them on, the last End turns them off.
 */
#include "game/ui/windows/Standstill.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/audio/SoundMixer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/sound/AudioManager.h"

bool BehindAWindow() {
    constexpr float Stands = 0.1f;   // of the time's speed
    return Time::Scale() <= Stands;
}

static int open = 0;   // windows

static void ShieldCaptain(bool on) {
    Ref<Object> hero = MyFunction::Shared()->Player;
    if (Ref<DeathEffectManager> captain = hero ? hero->Get<DeathEffectManager>() : nullptr) captain->behindWindow = on;
}

static const EngineHook clear(Engine::Moment::ClearState, [] { open = 0; });

void Standstill::Begin(float timeScale) {
    // Counting one window twice would leave the count above 0 after its End, and the captain
    // shielded for good.
    if (std::exchange(begun, true)) return;
    hold.Begin(timeScale);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PushVirtualJoystickBlock();
    if (open++ > 0) return;
    ShieldCaptain(true);
    if (AudioManager::instance) AudioManager::instance->SnapShotPausa->TransitionTo(0.001f);
}

void Standstill::End() {
    hold.End();
    if (!std::exchange(begun, false) || !Engine::Playing()) return;
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
    // With two windows open the first End leaves 1 and stops here, the second reaches 0 and
    // restores. A count already cleared must not fall below 0.
    if (open == 0 || --open > 0) return;
    ShieldCaptain(false);
    if (AudioManager::instance) AudioManager::instance->SnapNomral->TransitionTo(0.001f);
}
