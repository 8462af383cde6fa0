#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/object/Component.h"

class Generowanie_Miejsca;
class SceneOperation;

// Loads one scene on top of the game at a time; the next one takes its place. There is one for all.
class ScenLoader : public Component {
public:
    static inline Ref<ScenLoader> Instance;
    std::string WczytanaScena;                 // the scene that the question below is about
    bool CzyJakasScenaJestWczytana() const;    // it is loaded

    void LoadScene(const std::string& sceneToLoad, std::function<void(bool)> OnScenLoadedT);
    void CancelSceneLoading();                 // unless it is there already
    void UnloadScene();

    void OnCreate();

private:
    std::string current;
    std::shared_ptr<SceneOperation> loading;
};

// The same for places: hands over the place component on the loaded scene's object tagged "Generowanie_Miejsca".
class ScenaMiejsceLoader : public Component {
public:
    using Loaded = std::function<void(Ref<Generowanie_Miejsca>)>;
    void LoadScene(const std::string& sceneToLoad, Loaded OnScenLoadedT);
    void CancelSceneLoading();
    void UnloadScene(std::function<void()> OnUnloaded = nullptr);   // called when it is gone; never when none was there

private:
    std::string current;
    std::shared_ptr<SceneOperation> loading;
};
