/*
 * Chooses which scene follows the loading scene, and carries two requests across scene changes in
 * static flags. A flag is set before the scene is loaded and cleared by the one who consumes it,
 * so each request works once. Replaced save data leads back through the loading scene into the
 * game. Resetting the state also connects the diagnostics to the program's notices.
 */
#include "game/flow/startup/GameLaunchFlow.h"

#include <strings.h>

#include <utility>

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/save/DataCr.h"

static const EngineHook reset(Engine::Moment::BeforeFirstScene, GameLaunchFlow::ResetState);

static const auto replaced = DataCr::Replaced.Add(GameLaunchFlow::ReloadGameplayThroughLoading);

void GameLaunchFlow::ResetState() {
    _reloadGameplayAfterLoading = _enterMyShipAfterGameplayLoad = false;
    static Event<>::Token lowMemory = 0;
    static uint64_t errors = 0;
    // The old handlers go before new ones are added, so that a second reset does not record each
    // notice twice.
    Engine::lowMemory.Remove(lowMemory);
    Log::RemoveHandler(errors);
    lowMemory = Engine::lowMemory.Add(AdLifecycleDiagnostics::LowMemory);
    errors = Log::AddHandler(AdLifecycleDiagnostics::RecordError);
}

void GameLaunchFlow::ContinueFromLoading() {
    AdLifecycleDiagnostics::Log("boot_loading engine=" + std::string(Engine::Version));
    bool reload = std::exchange(_reloadGameplayAfterLoading, false);
    Scenes::Load(reload ? GameplaySceneName : MainMenuSceneName);
}

std::string GameLaunchFlow::ResolveGameplayScene(const Text& configuredScene) {
    // Blank names and the loading scene itself, in any case of letters, fall back to the game:
    // "loading" gives "GamePlay". Loading it again would lead to the title instead.
    bool chosen = configuredScene && !IsBlank(*configuredScene) && strcasecmp(configuredScene->c_str(), LoadingSceneName) != 0;
    return chosen ? *configuredScene : GameplaySceneName;
}

void GameLaunchFlow::StartSelectedSlot(const std::string& gameplayScene) {
    AdLifecycleDiagnostics::Log("slot_selected");
    // A reload left over from before must not divert a later pass through the loading scene.
    _reloadGameplayAfterLoading = false;
    _enterMyShipAfterGameplayLoad = true;
    Scenes::Load(gameplayScene);
}

void GameLaunchFlow::ReloadGameplayThroughLoading() {
    _reloadGameplayAfterLoading = _enterMyShipAfterGameplayLoad = true;   // whatever the player was at: its scene is gone
    Scenes::Load(LoadingSceneName);
}

bool GameLaunchFlow::ConsumeEnterMyShipRequest() { return std::exchange(_enterMyShipAfterGameplayLoad, false); }
