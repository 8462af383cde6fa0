#pragma once

#include <functional>
#include <memory>
#include <stop_token>

#include "engine/time/Task.h"
#include "engine/time/TimeScale.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/interface/SettingsWindow.h"

class ISettingsControls;

// The settings: a chain of dialogs, one page at a time, on the title screen and in play alike. What the player changes
// counts at once. While they are open the game stands nearly still and sounds muffled.
class SettingsDialogController : public SettingsWindow {
public:
    static void Show();
    static void Close();                 // from any page

    static void OpenFeedbackEmail();     // to the makers
    static void RateApp();               // the store's page

private:
    enum class Page { Main = 0, Sound = 1, Gameplay = 2, Controls = 3, Language = 4, Help = 5 };
    using Build = std::function<DialogBuilder()>;

    static Task<> RunAsync();
    static Task<> FollowTheScreen();     // pages look different on lying and upright screens

    // Each shows its page and tells the next one.
    static Task<Page> ShowPage(Page page);
    static Task<Page> ShowMainPage();
    static Task<Page> ShowSoundPage() { return ShowSubPage(BuildSoundDialog); }
    static Task<Page> ShowGameplayPage() { return ShowSubPage(BuildGameplayDialog); }
    static Task<Page> ShowControlsPage();
    static Task<Page> ShowLanguagePage();
    static Task<Page> ShowHelpPage();
    static Task<Page> ShowSubPage(Build build);                  // one that only leads back
    static Task<DialogResult> ShowLocalizedAsync(Build build);   // rebuilt in place when the language changes
    static void RefreshOpenPage();
    static bool IsBackNavigation(const DialogResult& result) { return result.Is("back"); }
    static bool ShallEnd();              // somebody closed the settings meanwhile

    // The game meanwhile.
    static void BeginModalState();
    static void EndModalState();
    static void SetAudioMuffled(bool muffled);

    // --- Pages and what they do (SettingsPages.cpp)
    static DialogBuilder BuildMainDialog();
    static DialogBuilder BuildSoundDialog();
    static DialogBuilder BuildGameplayDialog();
    static DialogBuilder BuildControlsUnavailableDialog();
    static DialogBuilder BuildControlsDialog(std::shared_ptr<ISettingsControls> controls);
    static DialogBuilder BuildLanguageEmptyDialog();
    static DialogBuilder BuildLanguageDialog();
    static DialogBuilder BuildHelpDialog();
    static DialogBuilder BuildDataDialog();
    static DialogBuilder BuildResetDialog();
    static DialogBuilder BuildSaveErrorDialog();
    static DialogBuilder BuildPrivacyErrorDialog();

    static Task<bool> ExitToMainMenu();  // true: the settings end
    static Task<> ShowDataOptions();
    static Task<> ResetAllData();
    static Task<> ShowAdPrivacyOptions();

    static inline Build openRequestFactory;           // of the page on the screen
    static inline std::stop_source sessionCancellation;
    static inline bool closeRequested = false;        // the settings end with the page on the screen
    static inline bool sceneTransitionStarted = false;
    static inline std::string lastRow, lastHelpRow;   // of the main page, of "Help & info": who comes back finds himself there
    static inline TimeHold hold;
    static inline bool playerInputStopped = false, virtualJoystickBlocked = false;
};
