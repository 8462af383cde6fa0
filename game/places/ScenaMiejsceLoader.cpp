/*
 * Loads scenes in the background on top of the running game and tidies them before the caller
 * hears of them. Both loaders keep the name of their scene in `current` for unloading and the
 * running operation in `loading` for cancelling. `ScenLoader` reports that the scene is there;
 * `ScenaMiejsceLoader` looks up the place component and hands that over.
 */
#include "game/places/ScenaMiejsceLoader.h"

#include "engine/object/Describe.h"
#include "engine/render/Rendering.h"
#include "engine/scene/Scene.h"
#include "game/places/Generowanie_Miejsca.h"

DESCRIBE(ScenLoader, WczytanaScena)
DESCRIBE(ScenaMiejsceLoader)

// What a scene carries only to be looked at while it is edited goes; answers the top object with the wanted tag.
static Ref<Object> TidyLoaded(Scene& scene, std::string_view wanted) {
    // The first top object with the tag wins. `ScenLoader` ignores the answer and calls this for
    // the tidying alone.
    Ref<Object> found;
    for (const Ref<Object>& root : scene.Roots()) {
        if (root->tag == "UsunNaWczytanie") Destroy(root);
        if (!found && root->tag == wanted) found = root;
    }
    return found;
}

// Whoever asked for it hears nothing more.
static void Cancel(std::shared_ptr<SceneOperation>& loading) {
    // A finished operation is just let go, so the scene it brought stays loaded.
    if (loading && !loading->Done()) loading->Cancel();
    loading = nullptr;
}

// The first loader stays; a later one destroys its own object.
void ScenLoader::OnCreate() {
    if (Instance) Destroy(Ref<Object>(object));
    else Instance = this;
}

bool ScenLoader::CzyJakasScenaJestWczytana() const { return !WczytanaScena.empty() && Scenes::IsLoaded(WczytanaScena); }

void ScenLoader::CancelSceneLoading() { Cancel(loading); }

void ScenLoader::LoadScene(const std::string& name, std::function<void(bool)> then) {
    // The old scene goes first, while `current` still holds its name.
    UnloadScene();
    CancelSceneLoading();
    loading = Scenes::LoadInBackground(name, LoadMode::OnTop);
    if (!loading) return;
    current = name;
    loading->completed.Add(this, [then](Scene* scene) {
        // Without a scene the caller isn't called, so `then` gets no false.
        if (!scene) return;
        TidyLoaded(*scene, "");
        if (then) then(true);
    });
}

void ScenLoader::UnloadScene() {
    std::string name = std::exchange(current, {});
    if (!name.empty()) Scenes::Unload(name);
}

void ScenaMiejsceLoader::LoadScene(const std::string& name, Loaded then) {
    CancelSceneLoading();
    loading = Scenes::LoadInBackground(name, LoadMode::OnTop);
    if (!loading) return;
    current = name;
    loading->completed.Add(this, [then, name](Scene* scene) {
        if (!scene) return;
        Ref<Object> top = TidyLoaded(*scene, "Generowanie_Miejsca");
        Ref<Generowanie_Miejsca> place = top ? top->Get<Generowanie_Miejsca>() : nullptr;
        // A scene without a proper place is logged and `then` isn't called, so the caller can rely
        // on a component.
        if (!place) Log::Error("The place " + name + " has no object tagged Generowanie_Miejsca with a place component");
        else if (then) then(place);
    });
}

void ScenaMiejsceLoader::CancelSceneLoading() { Cancel(loading); }

void ScenaMiejsceLoader::UnloadScene(std::function<void()> then) {
    // The name is emptied at once, so a second call finds nothing to unload and returns without
    // calling `then`.
    std::string name = std::exchange(current, {});
    auto unloading = name.empty() ? nullptr : Scenes::Unload(name);
    if (!unloading) return;
    Rendering::FadeFromLast();
    if (then) unloading->completed.Add([then](Scene*) { then(); });
}
