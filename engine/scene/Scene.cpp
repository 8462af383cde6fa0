/*
 * Holds the scenes and changes them at one fixed point. Load and Unload merely queue a
 * SceneOperation in `pending`; FinishLoads carries the queue out, removing and building scenes and
 * telling listeners. LoadInBackground holds its operation back until Prepare has built the
 * templates, which the scene then finds ready. `owned` owns the scenes while `all`, `active` and
 * `kept` point to them, so Remove has to clear each of these.
 */
#include "engine/scene/Scene.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/LifeCycle.h"
#include "engine/render/Rendering.h"
#include "engine/scene/Background.h"
#include "engine/scene/ObjectFile.h"

namespace {

std::vector<std::unique_ptr<Scene>> owned;
std::vector<Scene*> all;   // the kept objects first, then in order of loading
std::vector<Object*> loose;
std::vector<std::shared_ptr<SceneOperation>> pending;
Scene* active = nullptr;
Scene* kept = nullptr;     // of the kept objects
bool first = true;         // no scene has loaded yet

// "Scenes/Town" and "Town" both give "Town".
std::string BareName(std::string_view name) {
    constexpr std::string_view Folder = "Scenes/";
    if (name.starts_with(Folder)) name.remove_prefix(Folder.size());
    return std::string(name);
}

std::string FileOf(const std::string& name) { return "scenes/" + name + ".json"; }

// The new scene doesn't count as loaded yet; that is up to the caller.
Scene* Add(const std::string& name) {
    owned.push_back(std::make_unique<Scene>(name));
    all.push_back(owned.back().get());
    return all.back();
}

Scene& Kept() {
    if (!kept) {
        kept = Add("Kept");
        // Brings the last to the front: town, cave, kept becomes kept, town, cave.
        std::rotate(all.begin(), all.end() - 1, all.end());
    }
    return *kept;
}

// The templates that the scene's objects are copies of.
std::vector<std::string> TemplatesIn(const std::string& scene) {
    std::string file = FileOf(scene), text;
    std::vector<std::string> names;
    if (!Content::Read(file, text)) return names;
    try {
        JsonText json = JsonText::Parse(text, file);
        // Top entries are enough: finding a template builds it, and that finds the ones it stands
        // on or contains.
        for (Json one : json.Top().Items()) {
            Json name = one.IsString() ? one : one["template"];
            if (name.IsString()) names.emplace_back(name.AsString());
        }
    } catch (const JsonError&) {   // the load itself tells what is wrong
    }
    return names;
}

// A scene file is a list of objects and template names; "include" style splitting is done by templates.
std::vector<Object*> Build(Scene& scene) {
    std::string file = FileOf(scene.name), text;
    if (!Content::Read(file, text)) {
        Log::Error("The scene " + file + " cannot be read");
        return {};
    }
    try {
        JsonText json = JsonText::Parse(text, file);
        return ObjectFile::Build(json.Top(), &scene, file);
    } catch (const JsonError& error) {
        Log::Error(error.what());
        return {};
    }
}

}

void Scenes::Remove(Scene* scene) {
    // What callbacks create on the way goes too.
    constexpr int MostRounds = 100;
    for (int round = 0; !scene->roots.empty() && round < MostRounds; ++round) {
        // Walks a copy, because destroying changes `roots`. A callback may destroy another root of
        // the copy, hence the check. The limit on rounds ends the loop even if callbacks create
        // something new each time.
        for (const Ref<Object>& root : std::vector<Ref<Object>>(scene->roots.begin(), scene->roots.end())) {
            if (root) LifeCycle::DestroyTree(*root);
        }
    }
    for (const auto& operation : pending) {
        if (operation->scene == scene) operation->scene = nullptr;   // another scene may get its address
    }
    std::erase(all, scene);
    if (active == scene) active = nullptr;
    if (kept == scene) kept = nullptr;
    // Frees the scene, so it comes last. Callers that still need the name must copy it before.
    std::erase_if(owned, [scene](const auto& one) { return one.get() == scene; });
}

std::shared_ptr<SceneOperation> Scenes::Load(std::string_view name, LoadMode mode) {
    std::string bare = BareName(name);
    if (!CanLoad(bare)) {
        Log::Error("There is no scene " + bare);
        return nullptr;
    }
    auto operation = std::make_shared<SceneOperation>();
    operation->name = bare;
    operation->mode = mode;
    pending.push_back(operation);
    return operation;
}

std::shared_ptr<SceneOperation> Scenes::LoadInBackground(std::string_view name, LoadMode mode) {
    std::shared_ptr<SceneOperation> operation = Load(name, mode);
    if (operation) Prepare(operation);
    return operation;
}

// The operation is taken by value so that it lives as long as this coroutine, over several frames.
Task<> Scenes::Prepare(std::shared_ptr<SceneOperation> operation) {
    // Less than 1 keeps FinishLoads from touching the operation.
    operation->prepared = 0;
    co_await Background::Turn();
    std::vector<std::string> templates = TemplatesIn(operation->name);
    for (size_t i = 0; i < templates.size() && !operation->cancelled; ++i) {
        Templates::Find(templates[i]);
        // Four templates give 0, 0.25, 0.5 and 0.75; 1 is set after the loop and lets the load go
        // ahead, also when there were no templates.
        operation->prepared = static_cast<float>(i) / static_cast<float>(templates.size());
        co_await Background::Turn();
    }
    operation->prepared = 1;
}

std::shared_ptr<SceneOperation> Scenes::Unload(std::string_view name) {
    Scene* scene = Find(BareName(name));
    if (!scene) return nullptr;
    scene->leaving = true;
    auto operation = std::make_shared<SceneOperation>();
    operation->name = scene->name;
    // Known from the start. If the scene goes in another way first, Remove sets this to null, and
    // FinishLoads completes the operation without removing anything.
    operation->scene = scene;
    operation->unload = true;
    pending.push_back(operation);
    return operation;
}

bool Scenes::CanLoad(std::string_view name) { return Content::Exists(FileOf(BareName(name))); }

Scene* Scenes::Active() {
    // Also happens after the active scene was removed, so callers get a scene in any case.
    if (!active) active = Make("Untitled");
    return active;
}

Scene* Scenes::Find(std::string_view name) {
    std::string bare = BareName(name);
    // Backwards, so that of several scenes with one name the latest is found.
    for (size_t i = all.size(); i-- > 0;) {
        if (all[i]->name == bare && all[i]->Loaded()) return all[i];
    }
    return nullptr;
}

std::vector<Scene*> Scenes::Loaded() {
    std::vector<Scene*> result;
    for (Scene* scene : all) {
        if (scene->Loaded()) result.push_back(scene);
    }
    return result;
}

const std::vector<Scene*>& Scenes::All() { return all; }

Scene* Scenes::Make(std::string_view name) {
    Scene* scene = Add(std::string(name));
    scene->loaded = true;
    return scene;
}

void Scenes::Move(Ref<Object> root, Scene& to) {
    // Only a root belongs to a scene directly, so the object leaves its parent first.
    if (root->parent) root->SetParent(nullptr);
    if (root->scene == &to) return;
    root->Detach();
    root->Attach(nullptr, &to);
}

void Scenes::Keep(Ref<Object> object) { Move(object, Kept()); }

void Scenes::FinishLoads() {
    // What is asked for on the way waits for the next frame.
    for (const auto& operation : std::vector(pending)) {
        // Ends without raising any event; the last line of the method then drops it from the
        // queue.
        if (operation->cancelled) {
            operation->done = true;
            continue;
        }
        // Stays in `pending` and is looked at again in the next call.
        if (operation->prepared < 1 || !operation->allowActivation) continue;
        if (operation->unload) {
            if (std::find(all.begin(), all.end(), operation->scene) != all.end()) Remove(operation->scene);
            operation->scene = nullptr;
            operation->done = true;
            unloaded.RaiseGuarded(operation->name);
            operation->completed.RaiseGuarded(nullptr);
            continue;
        }
        if (operation->mode == LoadMode::Alone) {
            Rendering::FadeFromLast();
            // A copy, since Remove shortens `all` and Kept may add to it. The kept scene survives
            // here.
            for (Scene* scene : std::vector(all)) {
                if (scene == &Kept()) continue;
                std::string name = scene->name;
                Remove(scene);
                unloaded.RaiseGuarded(name);
            }
        }
        Scene* scene = Add(operation->name);
        // Set before Activate, so objects that ask for the active scene while they come to life
        // get this one.
        if (operation->mode == LoadMode::Alone) active = scene;
        LifeCycle::Activate(Build(*scene));
        // Set after Activate: callbacks during it still see the scene as not loaded.
        scene->loaded = true;
        operation->scene = scene;
        operation->done = true;
        loaded.RaiseGuarded(scene, operation->mode);
        operation->completed.RaiseGuarded(scene);
        if (std::exchange(first, false)) Engine::Reach(Engine::Moment::AfterFirstScene);
    }
    // Works on the real queue, not the copy, so operations added during the loop remain.
    std::erase_if(pending, [](const auto& operation) { return operation->done; });
}

// Whoever holds an operation sees it done, but `completed` isn't raised. Unlike a load with
// LoadMode::Alone, this removes the kept objects too, and the next load counts as the first again.
void Scenes::Clear() {
    for (const auto& operation : pending) operation->done = true;
    pending.clear();
    for (Scene* scene : std::vector(all)) Remove(scene);
    first = true;
}

std::vector<Object*>& Scenes::Loose() { return loose; }
