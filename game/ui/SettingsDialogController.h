#pragma once

#include <functional>
#include <string>

#include "engine/time/Task.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/flow/input/ControlType.h"

// The settings: a chain of dialogs, one page at a time, on the title screen and in play alike. What the player changes
// counts at once. While they are open the game stands nearly still and sounds muffled.
class SettingsDialogController {
public:
    static inline bool IsOpen = false;   // until everything is as it was before
    static void Show();
    static void Close();                 // from any page

private:
    enum class Page { Main, Sound, Gameplay, Controls, Language, Help, None };
    using Build = std::function<DialogBuilder()>;

    static Task<> RunAsync();
    static Task<Page> ShowPage(Page page);
    static Task<DialogResult> ShowLocalizedAsync(Build build);   // rebuilt in place when the language changes
    static void RefreshOpenPage();
    static void BeginModalState();
    static void EndModalState();

    // --- Pages (SettingsPages.cpp)
    static DialogBuilder BuildMainDialog();
    static DialogBuilder BuildSoundDialog();
    static DialogBuilder BuildGameplayDialog();
    static DialogBuilder BuildControlsDialog();
    static DialogBuilder BuildLanguageDialog();
    static DialogBuilder BuildHelpDialog();
    static DialogBuilder BuildDataDialog();
    static void ChooseControls(ControlType type);

    static Task<bool> ExitToMainMenu();  // true: the settings end
    static Task<> ShowDataOptions();
    static Task<> ResetAllData();
    static Task<> ShowAdPrivacyOptions();
    static Task<> Say(std::string title, std::string text);

    static inline Build openRequestFactory;
    static inline bool closeRequested = false, sceneTransitionStarted = false;
    static inline bool playerInputStopped = false, virtualJoystickBlocked = false;
};
