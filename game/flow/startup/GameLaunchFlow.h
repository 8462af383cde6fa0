#pragma once

#include <string>

#include "engine/data/Text.h"

// The way through the first scenes: Loading, then the title, then the game. Two requests travel along: to go straight on
// to the game once more, and to enter the player's ship there.
class GameLaunchFlow {
public:
    static constexpr const char* LoadingSceneName = "Loading";
    static constexpr const char* MainMenuSceneName = "MainMenu_Parallax";
    static constexpr const char* GameplaySceneName = "GamePlay";

    static void ResetState();             // when the program starts
    static void ContinueFromLoading();    // the loading scene is up
    static std::string ResolveGameplayScene(const Text& configuredScene);
    static void StartSelectedSlot(const std::string& gameplayScene);
    static void ReloadGameplayThroughLoading();   // after another saved game took the place of this one

    static bool IsGameplayReloadPending() { return _reloadGameplayAfterLoading; }
    static bool ShouldEnterMyShipAfterGameplayLoad() { return _enterMyShipAfterGameplayLoad; }
    static bool ConsumeEnterMyShipRequest();      // true once after each request
    static void CancelEnterMyShipRequest() { _enterMyShipAfterGameplayLoad = false; }

private:
    static inline bool _reloadGameplayAfterLoading = false, _enterMyShipAfterGameplayLoad = false;
};
