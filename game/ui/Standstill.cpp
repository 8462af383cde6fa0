/*
 * Slows the run and mutes its dangers for a window, then puts things back. Each Begin pushes one
 * joystick block that End pops, so they belong in pairs.
 */
#include "game/ui/Standstill.h"

#include "engine/Engine.h"
#include "engine/audio/SoundMixer.h"
#include "engine/time/TimeScale.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/controls/ControlSystemManager.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioManager.h"

// Null when there is no player.
static Ref<DeathEffectManager> Captain() {
    Ref<Object> hero = MyFunction::Shared()->Player;
    return hero ? hero->Get<DeathEffectManager>() : nullptr;
}

void Standstill::Begin(float timeScale) {
    begun = true;
    if (Ref<DeathEffectManager> captain = Captain()) {
        // Kept before it is overwritten, so a captain who was already immortal stays so
        // afterwards.
        wasImmortal = captain->Niesmiertelny;
        captain->Niesmiertelny = true;
    }
    TimeScale::MoveTo(timeScale);
    if (AudioManager::instance) AudioManager::instance->SnapShotPausa->TransitionTo(0.001f);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PushVirtualJoystickBlock();
}

void Standstill::End() {
    // Lets End be called twice, as UI_Inventory does on leaving and on being destroyed.
    if (!begun || !Engine::Playing()) return;
    begun = false;
    if (Ref<DeathEffectManager> captain = Captain()) captain->Niesmiertelny = wasImmortal;
    TimeScale::MoveTo(1);
    if (AudioManager::instance) AudioManager::instance->SnapNomral->TransitionTo(0.001f);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
}
