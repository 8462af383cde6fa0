#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/places/stages/GameStageManager.h"
#include "game/places/SetMiejsca.h"
#include "game/planet/SO_SetPlanety.h"

class Bibl_SetPlanet;

// The place lab: type a seed, press F5, and the captain stands there. `./play TestowanieMiejsc` opens it; F1 shows and hides
// its window. It plays in the real game with a saved game of its own, which is forgotten afterwards.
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
    bool visible = true;                         // the window
    std::string status = "Gotowy. Wybierz miejsce i kliknij Generuj.";

    bool IsReadyForPlanetTest() const { return foundationReady && !busy; }
    bool IsPanelVisible() const { return visible; }
    // True: the planet is on its way.
    bool GeneratePlanetForTest(Ref<SO_SetPlanety> preset, int testSeed, int testLevel, SO_SetPlanety::TypPlanety shape, int radius);
    void Generate();
    void GenerateNextCampaignFinale();

    void OnCreate();
    void Start() { StartRoutine(Boot()); }
    void OnEnable();
    void OnDisable();
    void Update();
    void OnDestroy();

private:
    Routine Boot();
    void ConfigureFoundationScene();
    Routine LoadAreaPlace(Shared<SetMiejsca> place);
    Routine UnloadCurrentPlace();
    bool ApplyDebugSession();
    Ref<SO_SetPlanety> GetSelectedPlanetPreset();
    void Draw();

    std::vector<Ref<SO_SetPlanety>> planetPresets;
    bool busy = false, foundationReady = false;
    int nextCampaignFinaleLevel = 7, campaignFinaleCursorLevel = 2;
    Rect window{20, 20, 380, 430};
};
