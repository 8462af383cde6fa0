/*
 * Opens and closes windows that are scenes loaded on top, and passes the settings dialog on to
 * SettingsWindow instead. LoadUI and LoadAndGetRootObj both go through StartLoading, which turns
 * down a window that is open or being loaded; the list of requests is shared by all loaders.
 * Whether a window is open is asked of Scenes or SettingsWindow, so a loader keeps no state about
 * it.
 */
#include "game/interface/InGameUILoader.h"

#include <strings.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/render/Rendering.h"
#include "game/common/Moment.h"
#include "game/interface/SettingsWindow.h"

DESCRIBE(InGameUILoader, ScenName, fades, LoadUI)

namespace {

// Two requests for one window before the first is done would open it twice.
std::vector<std::shared_ptr<SceneOperation>> loading;

constexpr float Fades = 0.15f;   // s in which a window comes or goes

const EngineHook clear(Engine::Moment::ClearState, [] { loading.clear(); });

}

bool InGameUILoader::IsSettingsDialogTarget() const {
    if (IsBlank(ScenName)) return false;
    std::string name = ScenName;
    std::replace(name.begin(), name.end(), '\\', '/');
    while (name.ends_with('/')) name.pop_back();
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole name is compared.
    // Both "Setings_UI" and "UI\setings_ui/" match.
    return strcasecmp(name.c_str() + (name.rfind('/') + 1), "Setings_UI") == 0;
}

bool InGameUILoader::IsLaboratoryResultScreen() const { return Moment::IsLab() && ScenName == "GameOver"; }

// Null doesn't always mean that nothing opens: the settings dialog has no scene operation, so it
// is opened and the answer is still null.
std::shared_ptr<SceneOperation> InGameUILoader::StartLoading() {
    if (IsLaboratoryResultScreen()) return nullptr;
    if (IsSettingsDialogTarget()) {
        SettingsWindow::Opens.Raise();
        return nullptr;
    }
    // Finished requests go first; a window that was opened and closed again would otherwise count
    // as on its way.
    std::erase_if(loading, [](const auto& one) { return one->Done(); });
    bool onItsWay = std::any_of(loading.begin(), loading.end(), [this](const auto& one) { return one->name == ScenName; });
    if (onItsWay || CzyTakaScenaJestJuzWczytana()) return nullptr;
    std::shared_ptr<SceneOperation> load = Scenes::Load("Scenes/" + ScenName, LoadMode::OnTop);
    if (!load) return nullptr;
    loading.push_back(load);
    if (fades) load->completed.Add([](Scene*) { Rendering::FadeFromLast(Fades); });
    return load;
}

bool InGameUILoader::AnyOnItsWay() {
    // Done requests stay in the list until a later StartLoading, so they are skipped here.
    return std::ranges::any_of(loading, [](const auto& one) { return !one->Done(); });
}

void InGameUILoader::LoadUI() { StartLoading(); }

// onUnloaded runs before this returns when there is no operation to wait for, as with the settings
// dialog.
void InGameUILoader::UnloadUI(std::function<void()> onUnloaded) {
    std::shared_ptr<SceneOperation> unload;
    if (IsSettingsDialogTarget()) SettingsWindow::Closes.Raise();
    else unload = Scenes::Unload(ScenName);
    if (unload && fades) unload->completed.Add([](Scene*) { Rendering::FadeFromLast(Fades); });
    if (!onUnloaded) return;
    if (unload) unload->completed.Add([onUnloaded](Scene*) { onUnloaded(); });
    else onUnloaded();
}

bool InGameUILoader::CzyTakaScenaJestJuzWczytana() const {
    return IsSettingsDialogTarget() ? SettingsWindow::IsOpen : Scenes::IsLoaded(ScenName);
}

bool InGameUILoader::CzyScenaJestNajwyzsza() const {
    return IsSettingsDialogTarget() ? SettingsWindow::IsOpen : IsInFront(ScenName);
}

bool InGameUILoader::IsInFront(std::string_view scene) {
    // The key that closes one window must not close the next one as well.
    if (std::ranges::any_of(Scenes::All(), &Scene::Leaving)) return false;
    std::vector<Scene*> scenes = Scenes::Loaded();
    return !scenes.empty() && scenes.back() == Scenes::Find(scene);
}

Ref<Object> InGameUILoader::ZwracamRootaWczytanejSceny() const {
    Scene* scene = Scenes::Find(ScenName);
    return scene && !scene->roots.empty() ? scene->roots.front() : nullptr;
}
