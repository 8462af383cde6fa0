/*
 * Runs the settings as one session: RunAsync holds the game and muffles the sound, then shows page
 * after page until closeRequested is set, and finally saves and lets the game go on. A page waits
 * for its dialog and returns the next page; static fields carry what the pages, RefreshOpenPage
 * and Close share. openRequestFactory is the recipe of the dialog on the screen, so that a new
 * language or a turned screen can rebuild it. Close sets the flag, stops the session and closes
 * the dialog, which lets the loop run out.
 */
#include "game/ui/settings/SettingsDialogController.h"

#include "engine/Engine.h"
#include "engine/animation/Tween.h"
#include "engine/audio/LowPassFilter.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundListener.h"
#include "engine/language/Language.h"
#include "engine/time/TimeScale.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/interface/ZorizudozUrarodiProjectSettings.h"
#include "game/ui/settings/SettingsDialogData.h"

namespace {

// How everything sounded before the settings muffled it. It is kept until that is fully back: who reopens them on the
// way there must not take the muffled sound for the usual one.
struct ListenerSound {
    bool known = false;
    float previousListenerVolume = 1;
    Ref<LowPassFilter> settingsLowPass;   // beside the listener
    float previousCutoff = 22000;         // Hz
    bool previousFilterEnabled = false;
    Tween settingsAudioTween;
};
ListenerSound sound;

// Whatever fails, the steps after it are taken.
void Try(void (*step)()) {
    // The step is a plain function pointer: lambdas given to it can capture nothing and work on
    // statics. What isn't a std::exception goes on up.
    try {
        step();
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

}

static const EngineHook clear(Engine::Moment::ClearState, [] {
    SettingsDialogController::IsOpen = false;
    sound = {};
});

static const auto opens = SettingsWindow::Opens.Add(SettingsDialogController::Show);
static const auto closes = SettingsWindow::Closes.Add(SettingsDialogController::Close);

// The system may end a paused program without another word.
static const auto pauses = Engine::paused.Add([](bool pause) {
    if (pause && SettingsDialogController::IsOpen) SettingsDialogData::Current->Save();
});

void SettingsDialogController::Show() {
    if (IsOpen) return;
    ZorizudozUrarodiProjectSettings::RefreshLocalizedFont();
    RunAsync();
}

void SettingsDialogController::Close() {
    if (!IsOpen) return;
    // Set before the dialog closes: its waiting page may go on at once, and the loop in RunAsync
    // must then find the flag.
    closeRequested = true;
    sessionCancellation.request_stop();
    Dialogs::CloseCurrent();
}

// closeRequested is cleared at the end of RunAsync, but the stop stays requested until the next
// session, so a late asker still gets true.
bool SettingsDialogController::ShallEnd() { return closeRequested || sessionCancellation.stop_requested(); }

Task<> SettingsDialogController::RunAsync() {
    IsOpen = true;
    // A stop can't be taken back, so a session needs a new source. FollowTheScreen takes its token
    // from it and has to start after this.
    sessionCancellation = std::stop_source();
    closeRequested = sceneTransitionStarted = false;
    lastRow.clear();
    lastHelpRow.clear();
    Try([] { SetAudioMuffled(true); });
    BeginModalState();
    auto listening = Language::changed.Add(RefreshOpenPage);
    FollowTheScreen();
    try {
        SettingsDialogData::Current->MigrateLegacyIfNeeded();
        for (Page page = Page::Main; !closeRequested;) page = co_await ShowPage(page);
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
    Language::changed.Remove(listening);
    openRequestFactory = nullptr;
    sessionCancellation.request_stop();
    Try([] { SettingsDialogData::Current->Save(); });
    EndModalState();
    // From here the settings can be opened again, even while the sound still fades back.
    IsOpen = false;
    Try([] { SetAudioMuffled(false); });
    closeRequested = false;
}

Task<> SettingsDialogController::FollowTheScreen() {
    std::stop_token session = sessionCancellation.get_token();
    for (bool upright = Screen::Upright(); !session.stop_requested(); co_await NextFrame()) {
        // exchange stores the present state and yields the last one, so a turn refreshes the page
        // once, not in each following frame.
        if (std::exchange(upright, Screen::Upright()) != upright) RefreshOpenPage();
    }
}

// --- From page to page

Task<SettingsDialogController::Page> SettingsDialogController::ShowPage(Page page) {
    switch (page) {
        case Page::Sound: return ShowSoundPage();
        case Page::Gameplay: return ShowGameplayPage();
        case Page::Controls: return ShowControlsPage();
        case Page::Language: return ShowLanguagePage();
        case Page::Help: return ShowHelpPage();
        default: return ShowMainPage();
    }
}

Task<SettingsDialogController::Page> SettingsDialogController::ShowMainPage() {
    static constexpr std::pair<const char*, Page> Ways[] = {
        {"sound", Page::Sound}, {"gameplay", Page::Gameplay}, {"controls", Page::Controls}, {"language", Page::Language}, {"help", Page::Help}};
    // lastRow is read at each build, so a rebuilt page gets the same default button. After a visit
    // to the sound page it is "sound" when the loop comes back to Main.
    DialogResult result = co_await ShowLocalizedAsync([] { return std::move(BuildMainDialog().DefaultButton(lastRow)); });
    lastRow = result.ButtonId;
    for (auto [button, next] : Ways) {
        if (result.Is(button)) co_return next;
    }
    // Closing without a button ends the settings as well; just a "main_menu" that came to nothing
    // shows this page again.
    bool ends = true;
    if (result.Is("main_menu")) ends = co_await ExitToMainMenu();
    if (ends) closeRequested = true;
    co_return Page::Main;
}

Task<SettingsDialogController::Page> SettingsDialogController::ShowSubPage(Build build) {
    DialogResult result = co_await ShowLocalizedAsync(build);
    if (!IsBackNavigation(result)) closeRequested = true;   // the cross ends it all
    co_return Page::Main;
}

Task<SettingsDialogController::Page> SettingsDialogController::ShowControlsPage() {
    std::shared_ptr<ISettingsControls> controls = SettingsDialogData::Current->Controls();
    if (!controls) co_return co_await ShowSubPage(BuildControlsUnavailableDialog);
    Page next = co_await ShowSubPage([controls] { return BuildControlsDialog(controls); });
    // However the dialog ended, by back, cross or Close, a pairing still running stops with its
    // page.
    if (controls->IsPhysicalJoystickV2Pairing()) controls->CancelPhysicalJoystickV2Pairing();
    co_return next;
}

Task<SettingsDialogController::Page> SettingsDialogController::ShowLanguagePage() {
    return ShowSubPage(Language::Enabled().empty() ? BuildLanguageEmptyDialog : BuildLanguageDialog);
}

Task<SettingsDialogController::Page> SettingsDialogController::ShowHelpPage() {
    DialogResult result = co_await ShowLocalizedAsync([] { return std::move(BuildHelpDialog().DefaultButton(lastHelpRow)); });
    // Kept when the page comes again after one of its own buttons, forgotten on the way back to
    // Main.
    lastHelpRow = IsBackNavigation(result) ? "" : result.ButtonId;
    if (IsBackNavigation(result)) co_return Page::Main;
    if (result.Is("data")) co_await ShowDataOptions();
    else if (result.Is("ad_privacy")) co_await ShowAdPrivacyOptions();
    else if (result.CloseReason != DialogCloseReason::Button) closeRequested = true;
    co_return Page::Help;   // its other buttons led out of the game
}

Task<DialogResult> SettingsDialogController::ShowLocalizedAsync(Build build) {
    openRequestFactory = build;
    DialogResult result = co_await build().ShowAsync();
    openRequestFactory = nullptr;
    co_return result;
}

void SettingsDialogController::RefreshOpenPage() {
    if (!IsOpen || closeRequested || !openRequestFactory) return;
    ZorizudozUrarodiProjectSettings::RefreshLocalizedFont();
    Dialogs::RefreshCurrent(openRequestFactory().Build());
}

// --- The game meanwhile

void SettingsDialogController::BeginModalState() {
    hold.Begin(0.001f);
    Try([] {
        Ref<GameMenager> flow = GameMenager::instance;
        // Remembers whether the stop is ours: if the steering was already stopped,
        // playerInputStopped is false and EndModalState leaves it stopped.
        playerInputStopped = flow && !flow->StopSterowanieZajacaaB;
        if (playerInputStopped) flow->StopSterowanieZajaca();
    });
    Try([] {
        virtualJoystickBlocked = static_cast<bool>(ControlSystemManager::Instance);
        if (virtualJoystickBlocked) ControlSystemManager::Instance->PushVirtualJoystickBlock();
    });
}

// Another scene begins with the usual speed, and with a captain of its own.
void SettingsDialogController::EndModalState() {
    hold.End();
    if (sceneTransitionStarted) TimeScale::SetNow(1);
    Try([] {
        if (std::exchange(virtualJoystickBlocked, false) && ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
    });
    Try([] {
        bool stopped = std::exchange(playerInputStopped, false);
        if (stopped && !sceneTransitionStarted && GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    });
}

void SettingsDialogController::SetAudioMuffled(bool muffled) {
    constexpr float Open = 22000, Muffled = 1200;   // Hz
    // An earlier fade would go on pulling at the same values, and its end would clear known.
    sound.settingsAudioTween.Kill();
    // Opened again halfway back, known is still true: with a usual volume of 0.8 the target is
    // 0.32 again, not 0.4 times what is heard just then.
    if (muffled && !sound.known) sound = {true, Sound::volume};
    if (!sound.known) return;
    Ref<SoundListener> listener = SoundListener::Current();
    if (muffled && !sound.settingsLowPass && listener) {
        sound.settingsLowPass = listener->object->Get<LowPassFilter>();
        // Asked before a filter is added, so one of our own counts as off and is switched off, not
        // removed, after the fade back.
        sound.previousFilterEnabled = sound.settingsLowPass && sound.settingsLowPass->Enabled();
        if (!sound.settingsLowPass) {
            sound.settingsLowPass = listener->object->Add<LowPassFilter>();
            sound.settingsLowPass->cutoff = Open;
        }
        sound.previousCutoff = sound.settingsLowPass->cutoff;
        sound.settingsLowPass->SetEnabled(true);
    }
    // The fade starts from what sounds now, not from an end point, so turning round midway makes
    // no jump. From 22000 to 1200 Hz the middle is 11600.
    float volume = Sound::volume, newVolume = sound.previousListenerVolume * (muffled ? 0.4f : 1);
    float cutoff = sound.settingsLowPass ? sound.settingsLowPass->cutoff : Open, newCutoff = muffled ? Muffled : sound.previousCutoff;
    sound.settingsAudioTween = Tweens::Make(nullptr, 0.3f, [](bool) {}, [=](float way) {
        way = Clamp01(way);
        Sound::volume = Lerp(volume, newVolume, way);
        if (sound.settingsLowPass) sound.settingsLowPass->cutoff = Lerp(cutoff, newCutoff, way);
    });
    // Game time nearly stands still meanwhile; at a thousandth of the speed 0.3 s would last 300.
    sound.settingsAudioTween.SetRealTime();
    if (muffled) return;
    sound.settingsAudioTween.OnComplete([] {
        if (sound.settingsLowPass) sound.settingsLowPass->SetEnabled(sound.previousFilterEnabled);
        sound.known = false;
    });
}
