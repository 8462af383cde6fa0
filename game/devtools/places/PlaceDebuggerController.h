#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Log.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/places/SetMiejsca.h"
#include "game/places/stages/GameStageManager.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/sky/planet/PlanetBackgroundSettings.h"

class Bibl_SetPlanet;
class BoxLife;
class DungeonCrator;
class GeneratorPlanety;
class ObslugaZachowania;
class PlanetBackgroundGenerator;
class Room;
class RoomListContener;
class Scene;
class Shader;
enum class LoadMode : uint8_t;

// The place lab: type a seed, press F5, and the captain stands there. `./play TestowanieMiejsc` opens it; F1 shows and hides
// its window. It plays in the real game with saved games in a folder of its own, or in the game that runs already, whose
// progress is as it was when the lab goes.
//   PlaceDebuggerController.cpp   starts the game below itself; makes, loads and unloads places
//   PlaceLabWindow.cpp            the window and its keys
//   PlaceLabCity.cpp              the far city behind a planet
//   PlaceLabWreck.cpp             a dead pirate ship in the ground, to be dug into
//   PlaceLabGuests.cpp            company and weapons for the captain
class PlaceDebuggerController : public Component {
public:
    enum class DebugCategory { Planeta, StatekPiracki, StrefaMapy };   // a preset, a pirate ship, a place of an area

    Ref<Bibl_SetPlanet> planetLibrary;
    Ref<SO_SetPlanety> customPlanetPreset;       // in place of the chosen one
    DebugCategory category = DebugCategory::Planeta;
    int seed = 100, level = 2, stage = 0;        // level: the area; stage: the place of it, from 0
    int presetIndex = 0;
    bool forceShape = false, forceRadius = false, spawnFountain = false;
    SO_SetPlanety::TypPlanety forcedShape = SO_SetPlanety::TypPlanety::Okragla;
    int forcedRadius = 20;                       // world units
    GameStageType pirateType = GameStageType::PirackiStatek_Areny;
    RodzajPrzejscia enter = RodzajPrzejscia::Statek, exit = RodzajPrzejscia::Statek;   // of a pirate ship
    bool visible = true;                         // the window
    bool suppressRoutineLogs = true;
    std::string status = "Gotowy. Wybierz miejsce i kliknij Generuj.";

    // --- The far city
    PlanetBackgroundSettings backgroundSettings;
    std::vector<PlanetBackgroundBuilding> backgroundBuildings;
    Ref<Shader> backgroundShader;
    Ref<PlanetBackgroundGenerator> backgroundCity;

    // --- The wreck
    Ref<Object> wreckDungeonPrefab;              // template; carries a DungeonCrator
    Ref<RoomListContener> wreckRoomSet;
    bool spawnPirateWreck = false, carveWreckInteriors = true;
    float wreckScale = 1;
    float wreckBurial = 0.45f;                   // so much of its height lies in the ground
    float wreckCarveInset = 0.15f;               // world units of ground left along its walls
    int wreckWallLife = 5;                       // blows
    float wreckBreachRadius = 3, wreckBreachTime = 0.35f;   // world units, s: what a broken wall sets off
    Ref<DungeonCrator> spawnedDebugWreck;
    int carvedWreckCells = 0, mineableWreckWalls = 0;

    // --- Guests
    std::vector<Ref<Object>> flyingWeapons, flyingPowerUps;   // templates

    bool IsReadyForPlanetTest() const { return foundationReady && !busy; }
    bool IsPanelVisible() const { return visible; }
    // True: the planet is on its way.
    bool GeneratePlanetForTest(Ref<SO_SetPlanety> preset, int testSeed, int testLevel, SO_SetPlanety::TypPlanety shape, int radius);
    void Generate();
    void GenerateNextCampaignFinale();
    void GenerateBackgroundCity();
    void SpawnDebugCrewMember();
    void SpawnDebugFlyingPickups();

    void OnCreate();
    void Start() { StartRoutine(Boot()); }
    void OnEnable();
    void OnDisable();
    void Update();
    void OnDestroy();

private:
    Routine Boot();
    void OnFoundationSceneLoaded(Scene* scene, LoadMode mode);
    void ConfigureFoundationScene();
    void ApplyLogFilter() const;
    static void Tell(const std::string& news);   // passes the filter
    void Fail(const std::string& why);           // stays in the status until the next place
    Routine LoadAreaPlace(Shared<SetMiejsca> place);
    Routine BringPlace(Shared<SetMiejsca> place);
    Routine WaitForScene(std::string scene);
    Routine UnloadAlone();
    Routine UnloadCurrentPlace();
    bool ApplyDebugSession();
    struct Progress {
        int level = 0, stage = 0, world = 0;
        bool landed = false;                     // he has learnt what there is to learn at his first landing
    };
    static Progress CurrentProgress();
    static void SetProgress(const Progress& progress);
    void BeforeSave();
    Routine PutBack(Progress progress);
    Ref<SO_SetPlanety> GetSelectedPlanetPreset();
    void SynchronizeCampaignFinaleCursor();

    void Draw();
    void DrawWindow();
    void DrawPlanetPanel();
    void DrawWreckSettings();
    void DrawPiratePanel();
    void DrawAreaPanel();
    void DrawRuntimeInfo() const;
    void DrawBackgroundCityPanel();
    bool DrawCityShape();
    void DrawCityLook();
    bool DrawCityLayers();
    void DrawCityButtons();

    bool TryGetBackgroundPlanet(Ref<GeneratorPlanety>& planet) const;
    Routine GenerateBackgroundWhenReady();

    Routine SpawnPirateWreck();
    void BuryWreck(DungeonCrator& wreck, GeneratorPlanety& planet) const;
    static float FindSurfaceY(GeneratorPlanety& planet, float targetX);
    int CarveTerrainInsideWreck(GeneratorPlanety& planet, const std::vector<Ref<Room>>& rooms) const;
    static bool IsInsideAnyRoom(Vector3 point, const std::vector<Ref<Room>>& rooms, float insetWorld);
    int ConfigureMineableWreckWalls(DungeonCrator& wreck);
    void OnMineableWreckWallDestroyed(Ref<BoxLife> wall);
    static bool WasDestroyedByPlayerPickaxe(const BoxLife& wall);
    Routine EnsureWreckBombHole(Ref<DungeonCrator> wreck, Vector2 point, float radius, float fuse);

    bool CaptainIsThere();
    void ClearDebugCrew();
    int SpawnSome(const std::vector<Ref<Object>>& templates);

    std::vector<Ref<SO_SetPlanety>> planetPresets;
    std::optional<AreaSetup> areaPreview;
    bool busy = false, foundationReady = false;
    bool isPuttingBack = false;                  // until the next frame the saved progress stands where the lab's was
    std::string failure;                         // of the load that runs; empty so far
    int nextCampaignFinaleLevel = 7, campaignFinaleCursorLevel = 2;
    Log::Kind originalLogFilter = Log::Kind::Message;
    std::string originalFolder;                  // of saved games
    std::optional<Progress> originalProgress;
    bool originalAwayFromMotherShip = false;
    std::vector<Ref<ObslugaZachowania>> debugCrew;
    int debugCrewSequence = 0, debugPickupSequence = 0;
    Rect windowRect{16, 16, 430, 760};
};
