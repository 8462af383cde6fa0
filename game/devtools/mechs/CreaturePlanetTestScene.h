#pragma once

#include <string>

#include "engine/object/Component.h"
#include "game/planet/SO_SetPlanety.h"

class PlaceDebuggerController;
class Scene;
enum class LoadMode : uint8_t;

// Makes a calm planet for the mech lab, in the real game and with a saved game of its own. F5 makes it anew.
class CreaturePlanetTestScene : public Component {
public:
    Ref<SO_SetPlanety> planetPreset;
    int seed = 100, level = 2;
    SO_SetPlanety::TypPlanety shape = SO_SetPlanety::TypPlanety::Landscape;
    int radius = 30;                     // world units
    bool enableEnemyWaves = false;
    bool disablePlanetTimer = true;      // the air lasts for ever
    float startupTimeout = 45;           // s of real time

    std::string Status = "Uruchamianie managerów GamePlay...", TestSaveDirectory;
    bool Ready = false;                  // planet and captain stand

    static Ref<Object> Player();
    void Generate();

    void OnCreate();
    void Start() { StartRoutine(Boot()); }
    void OnEnable();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    Routine Boot();
    Routine WaitForPlanetAndPlayer();
    void OnSceneLoaded(Scene* scene, LoadMode);
    void Fail(const std::string& message);
    void Draw();

    Ref<PlaceDebuggerController> debugger;
    RoutineHandle waiting;
};
