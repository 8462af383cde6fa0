/*
 * Runs the settings as a chain of dialogs over a game that is held still. Show starts RunAsync,
 * whose loop shows a page and takes the next one from its result, until that is None or Close was
 * called. BeginModalState and EndModalState frame the loop and share flags for what has to be
 * undone. The state is shared by the whole program, so IsOpen lets only one run go on at a time.
 */
#include "game/ui/SettingsDialogController.h"

#include "engine/Engine.h"
#include "engine/audio/SoundMixer.h"
#include "engine/language/Language.h"
#include "game/flow/GameMenager.h"
#include "game/flow/TimeHolds.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/presentation/AudioManager.h"
#include "game/save/GameSettingsService.h"

// Left true from an earlier session, the flag would make Show do nothing.
static const EngineHook closed(Engine::Moment::ClearState, [] { SettingsDialogController::IsOpen = false; });

// Only its address counts, as the key by which the time hold is begun and ended.
static const char HoldsTime = 0;
static Ref<MixerSnapshot> soundBefore;

void SettingsDialogController::Show() {
    if (!IsOpen) RunAsync();
}

void SettingsDialogController::Close() {
    if (!IsOpen) return;
    // Set before the dialog closes, because ShowPage reads it as soon as the dialog returns.
    closeRequested = true;
    Dialogs::CloseCurrent();
}

Task<> SettingsDialogController::RunAsync() {
    IsOpen = true;
    closeRequested = sceneTransitionStarted = false;
    BeginModalState();
    auto listening = Language::changed.Add(RefreshOpenPage);
    try {
        for (Page page = Page::Main; !closeRequested && page != Page::None;) page = co_await ShowPage(page);
    } catch (const std::exception& error) {
        // An error ends the pages but not the method: the lines below still have to release time,
        // controls and sound.
        Log::Exception(error);
    }
    Language::changed.Remove(listening);
    openRequestFactory = nullptr;
    GameSettingsService::Save();
    EndModalState();
    IsOpen = false;
}

// Back leads to the page above; the cross ends it all.
Task<SettingsDialogController::Page> SettingsDialogController::ShowPage(Page page) {
    static const std::pair<const char*, Page> Ways[] = {{"sound", Page::Sound}, {"gameplay", Page::Gameplay}, {"controls", Page::Controls}, {"language", Page::Language}, {"help", Page::Help}};
    Build build = page == Page::Sound      ? BuildSoundDialog
                  : page == Page::Gameplay ? BuildGameplayDialog
                  : page == Page::Controls ? BuildControlsDialog
                  : page == Page::Language ? BuildLanguageDialog
                  : page == Page::Help     ? BuildHelpDialog
                                           : BuildMainDialog;
    DialogResult result = co_await ShowLocalizedAsync(build);
    // Comes before the returns below, so a pairing is cancelled whichever way the page was left.
    if (page == Page::Controls && ControlSystemManager::Instance) ControlSystemManager::Instance->CancelPhysicalJoystickV2Pairing();
    // Asked before the result, which is no choice of the player's when Close ended the dialog.
    if (closeRequested) co_return Page::None;
    if (result.Is("back")) co_return Page::Main;
    if (page == Page::Main) {
        for (auto [button, next] : Ways) {
            if (result.Is(button)) co_return next;
        }
        // If the exit doesn't go through, the main page comes back; otherwise this falls through
        // to None.
        if (result.Is("main_menu") && !co_await ExitToMainMenu()) co_return Page::Main;
    } else if (page == Page::Help && result.CloseReason == DialogCloseReason::Button) {
        if (result.Is("data")) co_await ShowDataOptions();
        if (result.Is("ad_privacy")) co_await ShowAdPrivacyOptions();
        // After a side dialog the help page opens again, unless Close was called meanwhile.
        co_return closeRequested ? Page::None : Page::Help;
    }
    co_return Page::None;
}

Task<DialogResult> SettingsDialogController::ShowLocalizedAsync(Build build) {
    // Kept while the dialog is open, so that a change of language can build the same page anew.
    // Between pages it is null and RefreshOpenPage does nothing.
    openRequestFactory = build;
    DialogResult result = co_await build().ShowAsync();
    openRequestFactory = nullptr;
    co_return result;
}

void SettingsDialogController::RefreshOpenPage() {
    if (IsOpen && !closeRequested && openRequestFactory) Dialogs::RefreshCurrent(openRequestFactory().Build());
}

// --- The game meanwhile

void SettingsDialogController::BeginModalState() {
    TimeHolds::Begin(&HoldsTime, 0.001f);
    // Controls that were already stopped, as by the pause screen, aren't noted, so closing the
    // settings doesn't start them under it.
    if (Ref<GameMenager> flow = GameMenager::instance; flow && !flow->StopSterowanieZajacaaB) {
        flow->StopSterowanieZajaca();
        playerInputStopped = true;
    }
    if (ControlSystemManager::Instance) {
        ControlSystemManager::Instance->PushVirtualJoystickBlock();
        virtualJoystickBlocked = true;
    }
    // Taken before the change to the pause sound: settings opened from the pause screen go back to
    // its sound, not to the normal one.
    soundBefore = MixerSnapshot::Current();
    if (AudioManager::instance) AudioManager::instance->SnapShotPausa->TransitionTo(0.3f);
}

void SettingsDialogController::EndModalState() {
    // Reads and clears the flag in one step, so the block is popped only if it was pushed, and
    // only once.
    if (std::exchange(virtualJoystickBlocked, false) && ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
    TimeHolds::End(&HoldsTime);
    bool stopped = std::exchange(playerInputStopped, false);
    // With a scene transition under way, the run being left doesn't get its controls back.
    if (stopped && !sceneTransitionStarted && GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    if (soundBefore) soundBefore->TransitionTo(0.3f);
    else if (AudioManager::instance) AudioManager::instance->SnapNomral->TransitionTo(0.3f);
}
