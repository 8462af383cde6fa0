/*
 * Restarts the game from inside: destroys the objects of all scenes except what leads to a reset
 * manager, waits until they are gone, sets the services up again and loads the title. The
 * manager's object is kept across scenes, so its routine outlives the sweep.
 */
#include "game/flow/startup/GameResetManager.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/progress/AchievementManager.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/LeaderboardManager.h"
#include "game/ship/rooms/RoomAcousticsManager.h"

DESCRIBE(GameResetManager, ResetGame)

// Everything at or below it, but for the way to a reset manager.
static void DestroyOthers(Object& object) {
    // A branch without a manager goes as a whole. An object that carries one stays with all its
    // children, and one that only leads to it stays while its other children are swept.
    if (!object.GetBelow<GameResetManager>(true)) return Destroy(Ref<Object>(&object));
    if (object.Get<GameResetManager>()) return;
    for (Object* child : std::vector<Object*>(object.Children())) DestroyOthers(*child);
}

void GameResetManager::OnCreate() {
    if (instance) return Destroy(Ref<Object>(object));
    instance = this;
    Scenes::Keep(object);
}

void GameResetManager::ResetGame() {
    Log::Message("<color=orange>Reset gry rozpoczęty...</color>");
    StartRoutine(Restart());
}

Routine GameResetManager::Restart() {
    co_await NextFrame();
    for (Scene* scene : std::vector<Scene*>(Scenes::All())) {
        for (Object* root : std::vector<Object*>(scene->roots)) DestroyOthers(*root);
    }
    Log::Message("<color=green>Wszystkie obiekty poza GameResetManager zostały usunięte</color>");
    co_await EndOfFrame();
    co_await NextFrame();   // now they are gone
    // Comes after the sweep, which would otherwise take any object these calls create.
    AchievementManager::Ensure();
    LeaderboardManager::Ensure();
    AnalyticsManager::StartTelemetry();
    RoomAcousticsManager::Bootstrap();
    Scenes::Load(GameLaunchFlow::MainMenuSceneName);
}
