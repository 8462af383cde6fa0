// What each page of the settings shows, and what its controls change.

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Text.h"
#include "engine/language/Language.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/services/Web.h"
#include "game/common/Actions.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/GDPR_Script.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/pieces/Makers.h"
#include "game/ui/settings/ControlsChoiceView.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/settings/SettingsDialogData.h"
#include "game/ui/settings/SettingsDialogPresentation.h"

namespace {

// Runs before the first scene, so its texts can already come in the stored language. An empty code
// means none is stored, and the language stays as it is.
const EngineHook speakTheChosenLanguage(Engine::Moment::BeforeFirstScene, [] {
    std::string code = GameSettingsService::LanguageCode();
    if (!code.empty()) Language::Set(code);
});

// Looked up at each call, so the callbacks of an open page also follow when Current is pointed
// elsewhere.
ISettingsDialogData& Data() { return *SettingsDialogData::Current; }

// Descriptions stand as they are written; titles, labels and buttons in capitals.
std::string Sentence(const char* term, const char* fallback) {
    // A term without a translation, or with a blank one, gives the English fallback.
    std::string text = Language::Text(term);
    return IsBlank(text) ? fallback : text;
}
// Only the translation is put in capitals; the fallback is returned as written, so it has to be
// passed in capitals already.
std::string T(const char* term, const char* fallback) {
    std::string text = Language::Text(term);
    return IsBlank(text) ? fallback : UpperCase(text);
}

std::string Small(const std::string& text) { return "<size=45%><color=#BDA5DB><nobr>" + text + "</nobr></color></size>"; }

// Apply comes right after the id is set, because the id chooses the preset, and before any buttons
// are added, so NavigationRows can tell by ThemeOverride whether the page is dressed. Scrolling is
// off here; pages that may grow tall turn it on again with NoScroll(false).
DialogBuilder CompactDialog(const char* id, const std::string& title) {
    DialogBuilder dialog = Dialogs::Create(id);
    dialog.Title(title).NoScroll().CloseButton().CloseOnEscape().ButtonsLayout(DialogButtonLayout::Vertical);
    SettingsDialogPresentation::Apply(dialog);
    return dialog;
}

// The callback is empty: the press is answered by whoever awaits the dialog, as ShowDataOptions
// does with result.Is("cloud"). The id is therefore part of the contract, and it also names the
// row's icon.
void Row(DialogBuilder& dialog, const char* id, const std::string& label) { dialog.Button(id, label, {}, DialogButtonStyle::Custom); }

// The id "back" is what NavigationRows goes by to leave this button plain.
void Back(DialogBuilder& dialog) { dialog.Button("back", T("Back", "BACK"), {}, DialogButtonStyle::Secondary).CancelButton("back"); }

// Ways to other pages: picture, text, arrow.
DialogBuilder NavigationRows(const DialogBuilder& dialog) {
    // Without a theme of its own the page has no preset, and its rows stay plain text.
    if (!dialog.Build()->ThemeOverride) return dialog;
    // Changes the button specs inside the request itself, not copies of them, so it has to be
    // called after the last button has been added.
    for (const Shared<DialogButtonSpec>& button : dialog.Build()->Buttons) {
        if (button->Id == "back") continue;
        // Icons are found by the button's id; only "ad_privacy" borrows the picture of "privacy".
        // An id without an icon passes null.
        button->WithIcon(SettingsDialogPresentation::Icon(button->Id == "ad_privacy" ? "privacy" : button->Id));
        button->TrailingIcon = SettingsDialogPresentation::Icon("next");
        button->AlignLabelLeft = true;
    }
    return dialog;
}

}

// --- Main

DialogBuilder SettingsDialogController::BuildMainDialog() {
    std::string version = "v" + std::string(Engine::Version);
    // HasGameData may be answered by a replacement that knows nothing of DataCr, so the instance
    // and its data are tested as well before the seed is read.
    if (Data().HasGameData() && DataCr::instance && DataCr::instance->InstDataKlas) {
        version += " · Seed: " + std::to_string(DataCr::instance->InstDataKlas->SeedSwiata);
    }
    DialogBuilder dialog = CompactDialog("settings_main", T("Settings", "SETTINGS") + "\n" + Small(version));
    Row(dialog, "sound", T("Sound", "SOUND"));
    Row(dialog, "gameplay", T("Rozgrywka", "GAMEPLAY"));
    Row(dialog, "controls", T("Controls", "CONTROLS"));
    Row(dialog, "language", T("Language", "LANGUAGE"));
    Row(dialog, "help", T("Help & Info", "HELP & INFO"));
    if (Data().HasGameData()) dialog.Button("main_menu", T("EXIT TO MAIN MENU", "EXIT TO MAIN MENU"), {}, DialogButtonStyle::Cancel);
    return NavigationRows(dialog);
}

// The game is saved first; what can't be saved is not left.
Task<bool> SettingsDialogController::ExitToMainMenu() {
    // The device's settings are written first, so they are kept even when saving the game fails.
    // The result is true when the session is ending or the main menu is being loaded; after a
    // failed save it is whatever ShallEnd says once the error has been closed.
    Data().Save();
    bool saved = co_await Data().SaveGameAsync(sessionCancellation.get_token());
    if (ShallEnd()) co_return true;
    if (!saved) {
        if (DataCr::instance) DataCr::instance->TakeFailure();
        co_await ShowLocalizedAsync(BuildSaveErrorDialog);
        co_return ShallEnd();
    }
    // Set before the load is asked for, so that whatever the load sets off already finds the flag
    // up.
    sceneTransitionStarted = true;
    Data().ReturnToMainMenu();
    co_return true;
}

// The id picks the preset, and with it the look: "settings_save_error" is one of those that get
// the warning icon.
static DialogBuilder Alert(const char* id, const std::string& title, const std::string& text) {
    DialogBuilder dialog = CompactDialog(id, title);
    dialog.Text(text).Button("ok", "OK", {}, DialogButtonStyle::Primary);
    return dialog;
}

DialogBuilder SettingsDialogController::BuildSaveErrorDialog() {
    return Alert("settings_save_error", T("Settings save error", "SAVE ERROR"),
                 Sentence("Settings save error description", "The game could not be saved. Please try again before returning to the main menu."));
}

// --- Sound, play

DialogBuilder SettingsDialogController::BuildSoundDialog() {
    // A plain pointer to the static lookup, to keep the rows short. Each control writes its value
    // through Data() as it is changed; nothing on this page calls Save.
    auto icon = SettingsDialogPresentation::Icon;
    DialogBuilder dialog = CompactDialog("settings_sound", T("Sound", "SOUND"));
    dialog.Slider("music", T("Music", "MUSIC"), Data().MusicVolume(), [](float value) { Data().SetMusicVolume(value); }).RowDetails("", icon("music"));
    dialog.Slider("sfx", T("Sound fx", "SOUND FX"), Data().SfxVolume(), [](float value) { Data().SetSfxVolume(value); }).RowDetails("", icon("sfx"));
    dialog.Toggle("room_acoustics", T("Room acoustics", "ROOM ACOUSTICS"), Data().RoomAcousticsEnabled(), [](bool on) { Data().SetRoomAcousticsEnabled(on); })
        .RowDetails("", icon("room_acoustics"));
    dialog.Toggle("vibration", T("VIBRATION", "VIBRATION"), Data().VibrationEnabled(), [](bool on) { Data().SetVibrationEnabled(on); })
        .RowDetails("", icon("vibration"));
    Back(dialog);
    return dialog;
}

DialogBuilder SettingsDialogController::BuildGameplayDialog() {
    DialogBuilder dialog = CompactDialog("settings_gameplay", T("Rozgrywka", "GAMEPLAY"));
    // The rows here carry descriptions and take more height, so the scrolling that CompactDialog
    // turned off is allowed again.
    dialog.NoScroll(false);
    dialog.Toggle("voice", T("Voice Reactions", "VOICE REACTIONS"), Data().VoiceReactionsEnabled(), [](bool on) { Data().SetVoiceReactionsEnabled(on); })
        .RowDetails(Sentence("Settings voice description", "Crew members play short voice lines in key moments."), SettingsDialogPresentation::Icon("voice"));
    dialog.Toggle("shake", T("Camera Shake", "CAMERA SHAKE"), Data().CameraShakeEnabled(), [](bool on) { Data().SetCameraShakeEnabled(on); })
        .RowDetails(Sentence("Settings shake description", "Adds camera shake during explosions and other big events."), SettingsDialogPresentation::Icon("shake"));
    Back(dialog);
    return dialog;
}

// --- Controls

DialogBuilder SettingsDialogController::BuildControlsUnavailableDialog() {
    // Stands in for the controls page when there is no ISettingsControls, since
    // BuildControlsDialog uses its argument without a test.
    DialogBuilder dialog = CompactDialog("settings_controls_unavailable", T("Controls", "CONTROLS"));
    dialog.Text(Sentence("Controls unavailable", "Controls are available after starting a game."));
    Back(dialog);
    return dialog;
}

// The tests run from top to bottom and the first that fits gives the name. What none of them
// catches is called drag, so a newly added type appears as TOUCH & DRAG until it gets a line of
// its own.
static std::string ControlLabel(ControlType type) {
    if (ControlSystemManager::UsesVirtualJoystick(type)) return T("Virual Joystick", "VIRTUAL JOYSTICK");
    if (ControlSystemManager::UsesPhysicalJoystick(type)) return T("PhysicJoystick", "CONTROLLER");
    if (ControlSystemManager::UsesKeyboardMouse(type)) return T("Keyboard & Mouse", "KEYBOARD & MOUSE");
    if (type == ControlType::TapToMove) return T("Tap to move", "TAP / FOLLOW");
    return T("Drag Control", "TOUCH & DRAG");
}

// Needs controls that aren't null. Building the page can change the game: if the active type isn't
// among those on offer, the first one on offer is switched on.
DialogBuilder SettingsDialogController::BuildControlsDialog(std::shared_ptr<ISettingsControls> controls) {
    DialogBuilder dialog = CompactDialog("settings_controls", T("Controls", "CONTROLS"));
    dialog.NoScroll(false);
    std::vector<ControlType> available;
    // Keeps the manager's order but drops repeats and types that can't be activated now. From A,
    // B, A with B not ready, only A remains.
    for (ControlType type : controls->GetAvailableControlTypes()) {
        bool listed = std::find(available.begin(), available.end(), type) != available.end();
        if (!listed && controls->CanActivateControlTypeNow(type)) available.push_back(type);
    }
    auto chosen = std::find(available.begin(), available.end(), controls->ActiveControlType());
    // Happens without the player's doing, so SetPreferredControlType isn't called here, unlike in
    // the selector below. With nothing on offer, chosen stays at the end and nothing is switched.
    if (chosen == available.end() && !available.empty()) {
        chosen = available.begin();
        controls->SwitchSterowanie(*chosen);
    }
    if (Ref<Object> carousel = Templates::Find("Interface/SettingsControlsChoice")) {
        // The callback holds the shared pointer, so the controls live at least as long as it does.
        // ModeChanged is set before Bind, so a change reported during Bind isn't missed; the page
        // is then rebuilt because the sliders below depend on the active type.
        dialog.Prefab(carousel, 420, [controls](Ref<Object> made) {
            Ref<ControlsChoiceView> view = made->Get<ControlsChoiceView>();
            if (!view) return;
            view->ModeChanged = RefreshOpenPage;
            view->Bind(controls);
        });
    } else {
        // The plain selector, used when the carousel's template isn't found. With three types and
        // the second one active the start index is 1; when none is active it is 0, because the
        // distance to the end would lie one past the last name.
        std::vector<std::string> names;
        for (ControlType type : available) names.push_back(ControlLabel(type));
        dialog.Selector("control_type", names, chosen == available.end() ? 0 : static_cast<int>(chosen - available.begin()),
                        [controls, available](int index, const std::string&) {
                            // The list is captured by value, so the index fits the names on show
                            // even if the available types have changed since.
                            controls->SwitchSterowanie(available.at(static_cast<size_t>(index)));
                            // Stores what is active after the switch and not what was asked for,
                            // so a switch that didn't take effect isn't remembered as the player's
                            // wish.
                            Data().SetPreferredControlType(controls->ActiveControlType());
                            RefreshOpenPage();
                        },
                        false);
    }
    // Read only now, after the possible switch above, so that the sliders belong to the type
    // really in use.
    ControlType active = controls->ActiveControlType();
    if (active == ControlType::ScreenRelativeDrag) {
        // The range in the label is plain text, while the slider takes its limits from the two
        // constants; whoever changes one must change the other.
        dialog.Slider("screen_drag_sensitivity", T("Drag sensitivity", "DRAG SENSITIVITY") + " <nobr>(0.75x - 1.5x)</nobr>", Data().ScreenRelativeDragSensitivity(),
                      [](float value) { Data().SetScreenRelativeDragSensitivity(value); }, GameSettingsService::MinScreenRelativeDragSensitivity,
                      GameSettingsService::MaxScreenRelativeDragSensitivity);
        // Applies to the section added last, so it must directly follow its Slider call. A value
        // of 1.5 reads as 1.5×.
        dialog.Build()->Sections.back()->SliderValueFormat = "0.##'×'";
    }
    if (ControlSystemManager::SupportsAirMomentum(active)) {
        dialog.Slider("air_momentum", T("Air Momentum", "AIR MOMENTUM"), Data().GetAirMomentum(active),
                      [active](float value) { Data().SetAirMomentum(active, value); });
        dialog.Build()->Sections.back()->SliderValueFormat = "0.0";
    }
    Back(dialog);
    return dialog;
}

// --- Language

DialogBuilder SettingsDialogController::BuildLanguageEmptyDialog() {
    DialogBuilder dialog = CompactDialog("settings_language_empty", T("Language", "LANGUAGE"));
    dialog.Text(Sentence("Settings no languages", "No languages available"));
    Back(dialog);
    return dialog;
}

DialogBuilder SettingsDialogController::BuildLanguageDialog() {
    DialogBuilder dialog = CompactDialog("settings_language", T("Language", "LANGUAGE"));
    std::vector<std::string> names;
    // The size before adding is the index the next name will get: if the current language is
    // third, two names are in the list and now becomes 2. If no enabled language matches, it stays
    // 0 and the first one is shown.
    int now = 0;
    for (const LanguageInfo& one : Language::Enabled()) {
        if (one.code == Language::Current().code) now = static_cast<int>(names.size());
        names.push_back(one.ownName);
    }
    dialog.Text(Sentence("Settings language description", "Language changes apply instantly. Fonts update to support your language."));
    dialog.Selector("language", names, now,
                    [](int index, const std::string&) {
                        // Relies on Enabled() having the same order as when the names were
                        // gathered. The code is copied, so it stays valid whatever Language::Set
                        // does to the list.
                        std::string code = Language::Enabled().at(static_cast<size_t>(index)).code;
                        // Stored before Language::Set, so the rebuild it causes already finds the
                        // new code. The event comes last, when the new language is in force.
                        Data().SetLanguageCode(code);
                        Language::Set(code);   // rebuilds this page
                        Actions::ZmianaJezyka.Raise();
                    },
                    false);
    Back(dialog);
    return dialog;
}

// --- Help

DialogBuilder SettingsDialogController::BuildHelpDialog() {
    DialogBuilder dialog = CompactDialog("settings_help", T("Help & Info", "HELP & INFO") + " " + Small("v" + std::string(Engine::Version)));
    // Buttons with a callback do their work themselves; the two made by Row, "ad_privacy" and
    // "data", leave the press to the code awaiting the page.
    dialog.Button("feedback", T("Feedback", "FEEDBACK"), OpenFeedbackEmail, DialogButtonStyle::Custom);
    dialog.Button("rate", T("Rate App", "RATE APP"), RateApp, DialogButtonStyle::Custom);
    dialog.Button("privacy", T("PRIVACY POLICY", "PRIVACY POLICY"), [] { Web::OpenPage(Makers::Ours().privacyPage); }, DialogButtonStyle::Custom);
    if (GDPR_Script::PrivacyOptionsRequired()) Row(dialog, "ad_privacy", T("Ad privacy choices", "AD PRIVACY CHOICES"));
    dialog.Button("terms", T("TERMS OF USE", "TERMS OF USE"), [] { Web::OpenPage(Makers::Ours().termsPage); }, DialogButtonStyle::Custom);
    Row(dialog, "data", T("Data options", "DATA OPTIONS"));
    Back(dialog);
    return NavigationRows(dialog);
}

void SettingsDialogController::OpenFeedbackEmail() {
    // Takes at most the first 20 characters, so a long system description doesn't swell the
    // subject line.
    std::string system(FirstCharacters(Engine::SystemText(), 20));
    std::string subject = "Velmor v(" + std::string(Engine::Version) + ") System - (" + system + ") - feedback";
    Web::WriteMail(Makers::Ours().mail, subject, "");
}

void SettingsDialogController::RateApp() { Web::OpenPage(Makers::Ours().storePage); }

DialogBuilder SettingsDialogController::BuildPrivacyErrorDialog() {
    return Alert("settings_ad_privacy", T("Ad privacy choices", "AD PRIVACY CHOICES"),
                 Sentence("Ad privacy error", "Privacy choices could not be opened. Check your connection and try again."));
}

Task<> SettingsDialogController::ShowAdPrivacyOptions() {
    // Turns the callback into something that can be awaited. The lambda holds its own copy of the
    // source, so it can answer whenever the callback comes; the wait lasts until then. The error
    // page appears only on a false answer, and not when the settings are ending anyway.
    TaskSource<bool> answer;
    GDPR_Script::ShowPrivacyOptionsAsync([answer](bool completed) { answer.Answer(completed); });
    bool completed = co_await answer.GetTask();
    if (!completed && !ShallEnd()) co_await ShowLocalizedAsync(BuildPrivacyErrorDialog);
}

// --- Saved data

DialogBuilder SettingsDialogController::BuildDataDialog() {
    DialogBuilder dialog = CompactDialog("settings_data", T("Data options", "DATA OPTIONS"));
    // The cloud row needs a running game, and the note takes its place otherwise. Reset is asked
    // separately, since it needs more than the data alone.
    if (Data().HasGameData()) Row(dialog, "cloud", T("Cloud Save", "CLOUD SAVE"));
    else dialog.Text(Sentence("Settings no game", "Available while you play."));
    if (Data().CanResetGame()) dialog.Button("reset", T("Reset Game", "RESET GAME"), {}, DialogButtonStyle::Danger);
    Back(dialog);
    return NavigationRows(dialog);
}

Task<> SettingsDialogController::ShowDataOptions() {
    DialogResult result = co_await ShowLocalizedAsync(BuildDataDialog);
    // Asked again after each wait in this file's tasks, because the session may have ended in the
    // meantime.
    if (ShallEnd()) co_return;
    if (result.Is("cloud")) {
        bool saved = co_await Data().SaveGameAsync(sessionCancellation.get_token());
        // Sent only after the local save has succeeded, so the cloud isn't given a state that the
        // disk doesn't have.
        if (saved && !ShallEnd()) Data().SendDataToCloud();
    } else if (result.Is("reset")) {
        co_await ResetAllData();
    } else if (!IsBackNavigation(result)) {
        // Neither a choice nor a way back: the player closed the dialog, which closes the settings
        // as a whole and not just this page.
        closeRequested = true;
    }
}

DialogBuilder SettingsDialogController::BuildResetDialog() {
    DialogBuilder dialog = CompactDialog("settings_reset_confirm", T("Reset Game", "RESET GAME"));
    dialog.Text(Sentence("Settings reset scope", "Progress, items and currency in the active save slot will be reset. Its cloud copy will also be deleted "
                                             "where cloud saving is supported. This cannot be undone."));
    dialog.Button("cancel", T("No", "NO"), {}, DialogButtonStyle::Cancel).Button("confirm", T("Yes", "YES"), {}, DialogButtonStyle::Danger);
    // Overrides the vertical layout from CompactDialog. Both the default and the cancel button are
    // "cancel", so a reset has to be chosen on purpose.
    dialog.ButtonsLayout(DialogButtonLayout::Horizontal).DefaultButton("cancel").CancelButton("cancel");
    return dialog;
}

Task<> SettingsDialogController::ResetAllData() {
    DialogResult result = co_await ShowLocalizedAsync(BuildResetDialog);
    // CanResetGame is asked anew because the game may have gone while the question stood open, and
    // ResetGameDataAsync uses its objects without a test.
    if (!result.Confirmed() || ShallEnd() || !Data().CanResetGame()) co_return;
    co_await Data().ResetGameDataAsync(sessionCancellation.get_token());
    if (ShallEnd()) co_return;
    // Both flags go up before RestartGame, which may tear down the scene. If the session ended
    // during the reset, the data stays reset but no restart is started from here.
    closeRequested = sceneTransitionStarted = true;
    Data().RestartGame();
}
