/*
 * Builds each settings page afresh from the stored values, and carries out what takes more than
 * changing a value: leaving for the main menu, resetting, ad privacy. Sliders, toggles and
 * selectors call their setters at once. Buttons without a callback only end the dialog, and the
 * code that awaits it goes by the button's id. A closing can be asked for while a dialog is
 * awaited, so the tasks look at closeRequested after a wait, and raise it themselves when the
 * settings should end.
 */
#include <algorithm>

#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/services/Web.h"
#include "engine/window/Screen.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/flow/GameMenager.h"
#include "game/flow/TimeHolds.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/flow/startup/GDPR_Script.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/GameResetManager.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/LinkOpener.h"
#include "game/ui/SettingsDialogController.h"

// What each page of the settings shows, and what its controls change.

static const EngineHook speakTheChosenLanguage(Engine::Moment::BeforeFirstScene, [] {
    // Runs before the first scene, so that its texts already come in the stored language. With an
    // empty code the language stays as it is.
    std::string code = GameSettingsService::LanguageCode();
    if (!code.empty()) Language::Set(code);
});

static std::string T(const char* term) { return Language::Text(term); }
// Names are relative to icons/, so "speaker" finds icons/speaker.
static Ref<Sprite> Icon(const std::string& name) { return Assets::Find<Sprite>("icons/" + name); }

// Lying screens are low: rows stand closer there.
static Ref<DialogTheme> PageTheme() {
    // One changed copy is kept for all pages. The screen is measured at each call, so a page built
    // after the screen was turned gets the theme that fits. A square screen counts as upright and
    // gets no override.
    static Ref<DialogTheme> low;
    if (Screen::width <= Screen::height) return nullptr;
    if (!low) {
        // The spacing is changed on a copy, because the found theme also serves dialogs outside
        // the settings.
        low = Assets::Copy(Assets::Find<DialogTheme>("dialogs/Theme"));
        low->ButtonMinHeight = low->SettingsRowMinHeight = 74;
        low->ButtonVerticalPadding = low->ButtonSpacing = low->SectionSpacing = low->HeaderContentSpacing = 10;
        low->DialogPadding = 26;
    }
    return low;
}

// Takes a finished title, not a term. The vertical layout is only a start: a later ButtonsLayout
// call replaces it, as the reset question does.
static DialogBuilder CompactDialog(const char* id, const std::string& title) {
    DialogBuilder dialog = Dialogs::Create(id);
    dialog.Build()->ThemeOverride = PageTheme();
    dialog.Title(title).CloseButton().CloseOnEscape().ButtonsLayout(DialogButtonLayout::Vertical);
    return dialog;
}

// A way to another page or out into the world: picture, text, arrow.
static void Row(DialogBuilder& dialog, const char* id, const char* term, const char* icon, DialogCallback<> onClick = {}) {
    // Without onClick a press is left to whoever awaits the dialog and compares the id.
    dialog.Button(id, T(term), onClick, DialogButtonStyle::Custom);
    // Button() adds at the end, so back() is this row only until another button is added.
    DialogButtonSpec& row = *dialog.Build()->Buttons.back();
    row.WithIcon(Icon(icon));
    row.TrailingIcon = Icon("next");
    row.AlignLabelLeft = true;
}

// Here "back" is the cancel button as well, so one id stands for a step up. ShowDataOptions relies
// on it: an answer it doesn't know ends the settings.
static void Back(DialogBuilder& dialog) { dialog.Button("back", T("Back"), {}, DialogButtonStyle::Secondary).CancelButton("back"); }

// --- Main

DialogBuilder SettingsDialogController::BuildMainDialog() {
    DialogBuilder dialog = CompactDialog("settings_main", T("Settings"));
    // None of these rows has a callback: the id of the pressed one is the answer, so renaming an
    // id here means changing the code that compares it.
    Row(dialog, "sound", "Sound", "speaker");
    Row(dialog, "gameplay", "Rozgrywka", "film");
    Row(dialog, "controls", "Controls", "gamepad");
    Row(dialog, "language", "Language", "language");
    Row(dialog, "help", "Help & Info", "info");
    // Offered only with save data present, since ExitToMainMenu uses DataCr::instance without
    // asking again.
    if (DataCr::instance) dialog.Button("main_menu", T("EXIT TO MAIN MENU"), {}, DialogButtonStyle::Cancel);
    return dialog;
}

// The game is saved first; what can't be saved is not left.
Task<bool> SettingsDialogController::ExitToMainMenu() {
    GameSettingsService::Save();
    DataCr::instance->SaveZmienne(true);
    // Tells of the last save, so it has to be read before anything else saves.
    bool saved = DataCr::instance->LastLocalSaveSucceeded();
    // When the settings are closing already, they end here without loading the menu.
    if (closeRequested) co_return true;
    if (!saved) {
        co_await Say("Settings save error", "Settings save error description");
        // After a failed save the settings stay open, unless they were closed while the message
        // was showing.
        co_return closeRequested;
    }
    // Set before the load, so that whatever ends the settings can tell that the scene is changing.
    sceneTransitionStarted = true;
    Scenes::Load(GameLaunchFlow::MainMenuSceneName);
    co_return true;
}

// Takes terms, not finished texts. They are translated inside the builder, so a rebuild after a
// language change shows the message in the new language. The builder holds its own copies of both
// strings, because it may run again during the wait.
Task<> SettingsDialogController::Say(std::string title, std::string text) {
    co_await ShowLocalizedAsync([=] {
        DialogBuilder dialog = CompactDialog("settings_message", Language::Text(title));
        dialog.Text(Language::Text(text)).Button("ok", T("OK")).DefaultButton("ok");
        return dialog;
    });
}

// --- Sound, play

DialogBuilder SettingsDialogController::BuildSoundDialog() {
    DialogBuilder dialog = CompactDialog("settings_sound", T("Sound"));
    // The current value sets where the slider stands, and the setter is called with each change,
    // so there is nothing to confirm or undo on leaving the page. The empty first detail leaves
    // the row with a picture only.
    dialog.Slider("music", T("Music"), GameSettingsService::MusicVolume(), GameSettingsService::SetMusicVolume).RowDetails("", Icon("music"));
    dialog.Slider("sfx", T("Sound fx"), GameSettingsService::SfxVolume(), GameSettingsService::SetSfxVolume).RowDetails("", Icon("speaker"));
    dialog.Toggle("room_acoustics", T("Room acoustics"), GameSettingsService::RoomAcousticsEnabled(), GameSettingsService::SetRoomAcousticsEnabled).RowDetails("", Icon("wave"));
    dialog.Toggle("vibration", T("VIBRATION"), GameSettingsService::VibrationEnabled(), GameSettingsService::SetVibrationEnabled).RowDetails("", Icon("vibration"));
    Back(dialog);
    return dialog;
}

DialogBuilder SettingsDialogController::BuildGameplayDialog() {
    DialogBuilder dialog = CompactDialog("settings_gameplay", T("Rozgrywka"));
    // Works like the sound page, but each row also explains itself with a translated description.
    dialog.Toggle("voice", T("Voice Reactions"), GameSettingsService::VoiceReactionsEnabled(), GameSettingsService::SetVoiceReactionsEnabled)
        .RowDetails(T("Settings voice description"), Icon("crew"));
    dialog.Toggle("shake", T("Camera Shake"), GameSettingsService::CameraShakeEnabled(), GameSettingsService::SetCameraShakeEnabled)
        .RowDetails(T("Settings shake description"), Icon("camera"));
    Back(dialog);
    return dialog;
}

// --- Controls

struct ControlLook {
    // A key for T, and a full asset path that doesn't go through Icon. Both point to literals,
    // which live as long as the program, so the struct can be copied freely.
    const char *term, *picture;
};
// The checks run from top to bottom and the first match wins. A type that none of them knows gets
// the look of drag control, so a new kind of control needs its own line above the last return.
static ControlLook LookOf(ControlType type) {
    if (ControlSystemManager::UsesVirtualJoystick(type)) return {"Virual Joystick", "cards/controls-joystick"};
    if (ControlSystemManager::UsesPhysicalJoystick(type)) return {"PhysicJoystick", "cards/controls-gamepad"};
    if (ControlSystemManager::UsesKeyboardMouse(type)) return {"Keyboard & Mouse", "cards/controls-keyboard"};
    if (type == ControlType::TapToMove) return {"Tap to move", "cards/controls-tap"};
    return {"Drag Control", "cards/controls-drag"};
}

void SettingsDialogController::ChooseControls(ControlType type) {
    ControlSystemManager& controls = *ControlSystemManager::Instance;
    // Three outcomes: a type that can be used now is switched to and stored; PhysicJoystickV2 that
    // can't be used yet is only requested, with nothing stored here; for others nothing changes.
    if (controls.CanActivateControlTypeNow(type)) {
        controls.SwitchSterowanie(type);
        // Stores what the manager reports as active after the switch rather than what was asked
        // for.
        GameSettingsService::SetPreferredControlType(controls.ActiveControlType);
    } else if (type == ControlType::PhysicJoystickV2) {
        controls.RequestPhysicalJoystickV2Selection();
    }
    // Needed after a refused choice too: the rebuilt selector goes back to the type that is really
    // active, and the picture follows the pairing.
    RefreshOpenPage();
}

DialogBuilder SettingsDialogController::BuildControlsDialog() {
    DialogBuilder dialog = CompactDialog("settings_controls", T("Controls"));
    Ref<ControlSystemManager> controls = ControlSystemManager::Instance;
    // Without a manager the page has only a text and the way back, so ChooseControls can't be
    // reached from it and may count on the instance.
    if (!controls) {
        dialog.Text(T("Controls unavailable"));
        Back(dialog);
        return dialog;
    }
    ControlType active = controls->ActiveControlType;
    std::vector<ControlType> types = controls->GetAvailableControlTypes();
    std::vector<std::string> names;
    // Names keep the order of types, so an index in the selector is also an index in types.
    for (ControlType type : types) names.push_back(T(LookOf(type).term));
    auto chosen = std::find(types.begin(), types.end(), active);
    bool pairing = controls->IsPhysicalJoystickV2Pairing;
    // During pairing the picture and prompt are those of the awaited controller, while the
    // selector still stands on the active type.
    dialog.Image(Assets::Find<Sprite>(LookOf(pairing ? ControlType::PhysicJoystickV2 : active).picture), pairing ? T("Controller pairing prompt") : "", 190);
    // An active type that isn't in the list shows the first entry; the third of four gives index
    // 2. The callback holds its own copy of types, as the local one is gone by the time the player
    // chooses.
    dialog.Selector("control_type", names, chosen == types.end() ? 0 : static_cast<int>(chosen - types.begin()),
                    [types](int index, const std::string&) { ChooseControls(types.at(static_cast<size_t>(index))); }, false);
    auto slider = [&](const char* id, const char* term, float value, DialogCallback<float> changed, float low, float high, const char* format) {
        dialog.Slider(id, T(term), value, changed, low, high);
        // The format goes to the newest section, so it must be set right after Slider() has added
        // it.
        dialog.Build()->Sections.back()->SliderValueFormat = format;
    };
    // Shown for this one type only; its limits come from the service.
    if (active == ControlType::ScreenRelativeDrag) {
        slider("screen_drag_sensitivity", "Drag sensitivity", GameSettingsService::ScreenRelativeDragSensitivity(), GameSettingsService::SetScreenRelativeDragSensitivity,
               GameSettingsService::MinScreenRelativeDragSensitivity, GameSettingsService::MaxScreenRelativeDragSensitivity, "0.##'×'");
    }
    if (ControlSystemManager::SupportsAirMomentum(active)) {
        // Momentum is kept for each control type. The callback holds the type that was active when
        // the page was built, which stays right because ChooseControls rebuilds the page after a
        // switch.
        slider("air_momentum", "Air Momentum", GameSettingsService::GetAirMomentum(active), [active](float value) { GameSettingsService::SetAirMomentum(active, value); }, 0, 1, "0.0");
    }
    Back(dialog);
    return dialog;
}

// --- Language

DialogBuilder SettingsDialogController::BuildLanguageDialog() {
    DialogBuilder dialog = CompactDialog("settings_language", T("Language"));
    std::vector<std::string> names;
    int now = 0;
    for (const LanguageInfo& one : Language::Enabled()) {
        // Taken before the name is added, so the size is the index it will get: with two names in
        // the list, the current language gets 2. Without a match the first is shown.
        if (one.code == Language::Current().code) now = static_cast<int>(names.size());
        names.push_back(one.name);
    }
    dialog.Text(T("Settings language description"));
    dialog.Selector("language", names, now,
                    [](int index, const std::string&) {
                        // The index counts through the same Enabled() list that gave the names.
                        // The code is copied, so it doesn't depend on that list while the page is
                        // rebuilt.
                        const std::string code = Language::Enabled().at(static_cast<size_t>(index)).code;
                        GameSettingsService::SetLanguageCode(code);
                        Language::Set(code);   // rebuilds this page
                        // Raised last, so listeners that ask for texts get them in the new
                        // language.
                        Actions::ZmianaJezyka.Raise();
                    },
                    false);
    Back(dialog);
    return dialog;
}

// --- Help, data

DialogBuilder SettingsDialogController::BuildHelpDialog() {
    DialogBuilder dialog = CompactDialog("settings_help", T("Help & Info"));
    dialog.Subtitle("Velmor " + std::string(Engine::Version));
    // Rows with a callback lead out of the game. "ad_privacy" and "data" have none and are
    // answered by id.
    Row(dialog, "feedback", "Feedback", "pencil", [] { Web::WriteMail("feedback@example.org", "Velmor v(" + std::string(Engine::Version) + ") - feedback", ""); });
    Row(dialog, "rate", "Rate App", "star", [] { Web::OpenStorePage("velmor"); });
    Row(dialog, "privacy", "PRIVACY POLICY", "shield", [] { Web::OpenPage(LinkOpener::Privacy); });
    if (GDPR_Script::PrivacyOptionsRequired()) Row(dialog, "ad_privacy", "Ad privacy choices", "lock");
    Row(dialog, "terms", "TERMS OF USE", "link", [] { Web::OpenPage(LinkOpener::Terms); });
    Row(dialog, "data", "Data options", "save");
    Back(dialog);
    return dialog;
}

DialogBuilder SettingsDialogController::BuildDataDialog() {
    DialogBuilder dialog = CompactDialog("settings_data", T("Data options"));
    // Without save data there is only the text and the way back; outside a run, with no
    // GameMenager, only the cloud row; with both, the reset as well, which needs both objects.
    if (DataCr::instance) Row(dialog, "cloud", "Cloud Save", "cloud-up");
    if (DataCr::instance && GameMenager::instance) dialog.Button("reset", T("Reset Game"), {}, DialogButtonStyle::Danger);
    if (!DataCr::instance) dialog.Text(T("Settings no game"));
    Back(dialog);
    return dialog;
}

Task<> SettingsDialogController::ShowDataOptions() {
    DialogResult result = co_await ShowLocalizedAsync(BuildDataDialog);
    if (closeRequested) co_return;
    // Asked again, because the save data may have gone during the wait.
    if (result.Is("cloud") && DataCr::instance) {
        DataCr::instance->SaveZmienne(true);
        // Sent only when the local save worked, so a failed save is not followed by an upload.
        if (DataCr::instance->LastLocalSaveSucceeded()) DataCr::instance->SendDataToCloud();
    } else if (result.Is("reset")) {
        co_await ResetAllData();
    } else if (!result.Is("back")) {
        // Reached by closing the dialog, and by "cloud" when the save data is gone. "back" changes
        // nothing and simply returns.
        closeRequested = true;
    }
}

Task<> SettingsDialogController::ResetAllData() {
    DialogResult result = co_await ShowLocalizedAsync([] {
        DialogBuilder dialog = CompactDialog("settings_reset_confirm", T("Reset Game"));
        dialog.Text(T("Settings reset scope")).Button("cancel", T("No"), {}, DialogButtonStyle::Cancel).Button("confirm", T("Yes"), {}, DialogButtonStyle::Danger);
        // No is both the default and the cancel button, so only a deliberate Yes confirms.
        dialog.ButtonsLayout(DialogButtonLayout::Horizontal).DefaultButton("cancel").CancelButton("cancel");
        return dialog;
    });
    // Both objects are used below and may have gone while the question was open.
    if (!result.Confirmed() || closeRequested || !DataCr::instance || !GameMenager::instance) co_return;
    // Reset comes before the save, so that the save holds the state after it. The cloud's turn
    // comes next, then the running game's.
    DataCr::instance->RestujDane();
    DataCr::instance->SaveZmienne(false);
    DataCr::instance->SkasujCloudDate();
    GameMenager::instance->ResetujGreWymazWszystkieDane();
    // Both flags go up before the scene changes: the settings end, and they end because of a
    // change of scene.
    closeRequested = sceneTransitionStarted = true;
    if (GameResetManager::Instance()) GameResetManager::Instance()->ResetGame();
    else Scenes::Load(GameLaunchFlow::MainMenuSceneName);
}

Task<> SettingsDialogController::ShowAdPrivacyOptions() {
    // -1 while waiting, then 0 for false or 1 for true. Shared, so that the callback and this task
    // both keep it alive.
    auto answer = std::make_shared<int>(-1);
    GDPR_Script::ShowPrivacyOptionsAsync([answer](bool completed) { *answer = completed; });
    while (*answer < 0) co_await NextFrame();
    // Only a false answer brings a message, and not when the settings were closed meanwhile.
    if (*answer == 0 && !closeRequested) co_await Say("Ad privacy choices", "Ad privacy error");
}
