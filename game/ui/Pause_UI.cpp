/*
 * Holds the run while the pause screen is up. Start stops the controls, slows time and changes the
 * sound; the buttons clear the pause flag and unload the scene, and OnDestroy puts back time,
 * sound and the joystick.
 */
#include "game/ui/Pause_UI.h"

#include "engine/Engine.h"
#include "engine/audio/SoundMixer.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/time/TimeScale.h"
#include "game/combat/DeathEffectManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/flow/interface/InGameUILoader.h"
#include "game/presentation/AudioManager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ui/SettingsDialogController.h"

DESCRIBE(Pause_UI, MojaScenaLoader, BtnExit, BtnGoHome, BtnSettings)

static Ref<DeathEffectManager> Captain() {
    Ref<Object> hero = MyFunction::Shared()->Player;
    // Null when there is no player; both callers check for it.
    return hero ? hero->Get<DeathEffectManager>() : nullptr;
}

void Pause_UI::Start() {
    opened = true;
    Ref<GameMenager> flow = GameMenager::instance;
    // Remembered so that closing gives back the value found here, not simply false.
    if (Ref<DeathEffectManager> captain = Captain()) NiesmiertelnoscPlayeraPrzedPauza = captain->Niesmiertelny;
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PushVirtualJoystickBlock();
    if (flow) {
        flow->Pauza = true;
        flow->StopSterowanieZajaca();
    }
    // At this scale one second of the run takes 200 real ones.
    TimeScale::MoveTo(0.005f);
    if (AudioManager::instance) AudioManager::instance->SnapShotPausa->TransitionTo(0.001f);
}

void Pause_UI::Update() {
    // One press closes one layer: with the settings or another scene on top, Escape isn't meant
    // for this screen.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza() && !SettingsDialogController::IsOpen) BtnExit();
}

void Pause_UI::BtnExit() {
    if (GameMenager::instance) {
        GameMenager::instance->Pauza = false;
        // Steering is handed back here and not in OnDestroy, as BtnGoHome leaves the run for good.
        GameMenager::instance->StartSterowanieZajaca();
    }
    MojaScenaLoader->UnloadUI();
}

void Pause_UI::BtnGoHome() {
    GameMenager::instance->Pauza = false;
    GameMenager::instance->BtnKoniecGry();
    DataCr::instance->SaveZmienne(true);
    MojaScenaLoader->UnloadUI();
}

void Pause_UI::BtnSettings() { SettingsDialogController::Show(); }

void Pause_UI::OnDestroy() {
    // A screen destroyed before its Start has pushed no joystick block, and popping one would take
    // away somebody else's.
    if (!opened || !GameMenager::instance || !Engine::Playing()) return;
    if (Ref<DeathEffectManager> captain = Captain()) captain->Niesmiertelny = NiesmiertelnoscPlayeraPrzedPauza;
    if (AudioManager::instance) AudioManager::instance->SnapNomral->TransitionTo(0.001f);
    TimeScale::MoveTo(1);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
}
