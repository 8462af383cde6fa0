#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Event.h"
#include "engine/object/Object.h"

template <class T>
class Task;

enum class LoadMode : uint8_t {
    Alone,   // everything loaded so far goes, but for objects that are kept
    OnTop
};

// A loaded scene: objects that come and go together.
class Scene {
public:
    const std::string name;   // windows are found by it without "Scenes/"
    std::vector<Object*> roots;

    explicit Scene(std::string name) : name(std::move(name)) {}
    bool Loaded() const { return loaded && !leaving; }
    bool Leaving() const { return leaving; }   // until the end of the frame
    std::vector<Ref<Object>> Roots() const { return {roots.begin(), roots.end()}; }

private:
    friend class Scenes;
    bool loaded = false, leaving = false;
};

// A load or unload under way. It begins and ends between frames, never inside the call that asked for it.
class SceneOperation : public AsyncOperation {
public:
    std::string name;
    bool allowActivation = true;      // off: it waits at 0.9
    Event<Scene*> completed;          // after the scene's objects were enabled, before their starts; none once unloaded

    bool Done() const override { return done; }
    float Progress() const { return done ? 1 : 0.9f * prepared; }
    void Cancel() { cancelled = true; }   // while it waits; later loads go on
    Scene* GetScene() const { return scene; }

private:
    friend class Scenes;
    LoadMode mode = LoadMode::OnTop;
    Scene* scene = nullptr;   // the one to unload, or the one that was loaded
    float prepared = 1;       // of what it consists of, 0 to 1
    bool unload = false, done = false, cancelled = false;
};

class Scenes {
public:
    // In the next frame. None when there is no such scene. "Scenes/Pause" and "Pause" are one.
    static std::shared_ptr<SceneOperation> Load(std::string_view name, LoadMode mode = LoadMode::Alone);
    // The same without a jerk: its templates are read beforehand, in the time that frames leave.
    static std::shared_ptr<SceneOperation> LoadInBackground(std::string_view name, LoadMode mode = LoadMode::Alone);
    static std::shared_ptr<SceneOperation> Unload(std::string_view name);   // none when it is not loaded
    static bool CanLoad(std::string_view name);

    // The scene last loaded alone: objects made without a parent stand in it.
    static Scene* Active();
    static Scene* Find(std::string_view name);                 // loaded ones
    static bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
    static std::vector<Scene*> Loaded();                       // in order of loading; the last one is the topmost window
    static const std::vector<Scene*>& All();                   // also those that are leaving, and the kept objects
    static Scene* Make(std::string_view name);                 // an empty one
    static void Move(Ref<Object> root, Scene& to);
    static void Keep(Ref<Object> object);                      // over loads, at the top

    static inline Event<Scene*, LoadMode> loaded;              // before the starts
    static inline Event<const std::string&> unloaded;

    // The engine's side.
    static void FinishLoads();
    static void Clear();   // ends everything at once: at quit and between tests
    static std::vector<Object*>& Loose();   // objects outside scenes: templates

private:
    static Task<void> Prepare(std::shared_ptr<SceneOperation> operation);
    static void Remove(Scene* scene);
};
