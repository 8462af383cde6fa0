/*
 * Runs the real game below a test window and loads one place at a time into it: a planet, a pirate
 * ship or a place of an area. Boot brings up the GamePlay scene, and Generate turns the typed
 * values into a SetMiejsca for LoadAreaPlace, which clears the old place, sets the session and
 * waits for the new one. While busy is set, new requests are refused, and failure carries what
 * went wrong to the end of the load. The game's own progress is kept at the first load, stands in
 * for the lab's during saves and returns when the lab goes.
 */
#include "game/devtools/places/PlaceDebuggerController.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/panels/Panels.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "game/captain/Player_Data.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/devtools/LabFolder.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/Generowanie_Miejsca.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/save/DataCr.h"

DESCRIBE_ENUM(PlaceDebuggerController::DebugCategory, Planeta, StatekPiracki, StrefaMapy)
DESCRIBE(PlaceDebuggerController, planetLibrary, customPlanetPreset, category, seed, level, stage, backgroundBuildings, backgroundShader,
         wreckDungeonPrefab, wreckRoomSet, wreckScale, wreckBurial, wreckCarveInset, wreckWallLife, wreckBreachRadius, wreckBreachTime, flyingWeapons,
         flyingPowerUps)

using Overrides = PlanetGenerationDebugOverrides;
static constexpr const char* Foundation = "GamePlay";

// --- The game starts below the lab

void PlaceDebuggerController::OnCreate() {
    // Both values have to be read before anything below changes them, as OnDestroy puts them back.
    originalLogFilter = Log::lowest;
    originalFolder = Files::Folder();
    // When GamePlay isn't there yet, the mode and the folder must be set here, before Boot loads
    // the scene and its objects can ask for them.
    if (!Scenes::IsLoaded(Foundation)) {
        GameMenager::DebugPlaceBootstrapMode = true;
        UseLabFolder("lab");
    }
    Scenes::Keep(object);
    if (!planetLibrary) return;
    // presetIndex counts through this list. With five presets in ZestawPlanet,
    // SetPierwszegoObszaru gets index 5 and SetPlanetyZBosem, if there is one, index 6.
    planetPresets = planetLibrary->ZestawPlanet;
    planetPresets.push_back(planetLibrary->SetPierwszegoObszaru);
    if (planetLibrary->SetPlanetyZBosem) planetPresets.push_back(planetLibrary->SetPlanetyZBosem);
}

void PlaceDebuggerController::OnEnable() {
    Panels::drawing.Add(this, &PlaceDebuggerController::Draw);
    Scenes::loaded.Add(this, &PlaceDebuggerController::OnFoundationSceneLoaded);
    Actions::BeforeSaveZmienne.Add(this, &PlaceDebuggerController::BeforeSave);
}
void PlaceDebuggerController::OnDisable() {
    Panels::drawing.Remove(this, &PlaceDebuggerController::Draw);
    Scenes::loaded.Remove(this, &PlaceDebuggerController::OnFoundationSceneLoaded);
    Actions::BeforeSaveZmienne.Remove(this, &PlaceDebuggerController::BeforeSave);
}

void PlaceDebuggerController::OnDestroy() {
    Log::lowest = originalLogFilter;
    Files::SetFolder(originalFolder);
    ClearDebugCrew();
    Overrides::Reset();
    GameMenager::ResetDebugPlaceBootstrapMode();
    if (const Ref<GameMenager>& flow = GameMenager::instance) {
        flow->DebugPlaceMode = false;
        // originalProgress is empty until a place has been loaded. In that case the lab has
        // changed neither the progress nor this flag, and both are left alone.
        if (originalProgress) flow->JestemNaInnejPlnecie = originalAwayFromMotherShip;
    }
    if (originalProgress && DataCr::instance) SetProgress(*originalProgress);
}

Routine PlaceDebuggerController::Boot() {
    busy = true;
    status = "Uruchamianie aktualnej bazy GamePlay...";
    if (!Scenes::IsLoaded(Foundation)) Scenes::Load(Foundation);
    while (!Scenes::IsLoaded(Foundation)) co_await NextFrame();
    co_await NextFrame();
    // The loaded event has done this already for a scene that Boot loads. A GamePlay that was open
    // before the lab raised no event for it, so it is set up here.
    ConfigureFoundationScene();
    busy = false;
    // Set nowhere else, so without a GameMenager at this point IsReadyForPlanetTest stays false
    // and every request for a place is refused.
    foundationReady = static_cast<bool>(GameMenager::instance);
    status = foundationReady ? "Gotowy. Wybierz miejsce i kliknij Generuj." : "Błąd: scena GamePlay nie utworzyła GameMenager.";
    if (!foundationReady) co_return;
    Tell("Laboratorium gotowe.");
    ApplyLogFilter();
}

void PlaceDebuggerController::ApplyLogFilter() const { Log::lowest = suppressRoutineLogs ? Log::Kind::Warning : originalLogFilter; }

void PlaceDebuggerController::Tell(const std::string& news) {
    // Lowers the threshold for this one message and keeps the old one to put back, so the lab's
    // news also shows while ApplyLogFilter holds the log at warnings.
    const Log::Kind filter = std::exchange(Log::lowest, Log::Kind::Message);
    Log::Message("[PlaceDebugger] " + news);
    Log::lowest = filter;
}

void PlaceDebuggerController::Fail(const std::string& why) {
    // Later steps of a load may overwrite status, but LoadAreaPlace reads failure at its end. Tell
    // logs a plain message, so the error handler there doesn't catch it a second time.
    failure = status = why;
    Tell(why);
}

// Before anything in it begins. Another scene in its place ends the lab: somebody left for the title.
void PlaceDebuggerController::OnFoundationSceneLoaded(Scene* scene, LoadMode mode) {
    if (scene->name == Foundation) ConfigureFoundationScene();
    else if (mode == LoadMode::Alone && foundationReady) Destroy(object);
}

// No terms, no adverts, no games service, no map, no question about an unfinished run.
void PlaceDebuggerController::ConfigureFoundationScene() {
    if (const Ref<GameMenager>& flow = GameMenager::instance) {
        flow->DebugPlaceMode = true;
        flow->CancelCalls("Wczytaj_UI_Space");
        flow->SetCurrentGameState(GameMenager::GameState::Menu);
        if (flow->UI_Menu) flow->UI_Menu->SetActive(false);
    }
    for (const char* service : {"StartupFlowManager", "ObslugaReklam", "MyGooglePlayServices"}) {
        for (const Ref<Component>& one : FindAll(service, true)) one->SetEnabled(false);
    }
}

// --- A place

bool PlaceDebuggerController::GeneratePlanetForTest(Ref<SO_SetPlanety> preset, int testSeed, int testLevel, SO_SetPlanety::TypPlanety shape, int radius) {
    if (!IsReadyForPlanetTest() || !preset) return false;
    customPlanetPreset = preset;
    category = DebugCategory::Planeta;
    seed = testSeed;
    // Raised to at least 1, as is the radius below: 0 or -3 becomes 1. The radius gets its upper
    // limit only in BringPlace.
    level = std::max(1, testLevel);
    stage = 0;
    // These are the window's own settings and stay after the load, so a later Generate uses the
    // same shape and radius until something changes them.
    forceShape = forceRadius = true;
    forcedShape = shape;
    forcedRadius = std::max(1, radius);
    visible = false;
    Generate();
    // busy is set by the first line of LoadAreaPlace. This answer therefore relies on StartRoutine
    // running a routine at once up to its first wait.
    return busy;
}

Ref<SO_SetPlanety> PlaceDebuggerController::GetSelectedPlanetPreset() {
    if (customPlanetPreset) return customPlanetPreset;
    if (planetPresets.empty()) return nullptr;
    // The empty list is dealt with first, because clamp needs an upper bound that isn't below the
    // lower one. The result is written back: with three presets, 7 becomes 2 and -1 becomes 0.
    presetIndex = std::clamp(presetIndex, 0, static_cast<int>(planetPresets.size()) - 1);
    return planetPresets[static_cast<size_t>(presetIndex)];
}

void PlaceDebuggerController::Generate() {
    if (!IsReadyForPlanetTest()) return;
    Panels::StopEditing();   // the captain takes the keys
    Tell("Generuj: " + NameOf(category) + ", seed " + std::to_string(seed) + ", level " + std::to_string(level) + ", stage " + std::to_string(stage) + ".");
    auto place = Shared<SetMiejsca>::New();
    if (category == DebugCategory::StrefaMapy) {
        if (!planetLibrary) {
            status = "Nie można generować: brak biblioteki stref.";
            return;
        }
        areaPreview = planetLibrary->GetAreaSetup(level);
        // With four places, stage 3 is the last and 4 is refused. The entry is then copied, not
        // shared, because its seed is overwritten below and would otherwise change in areaPreview
        // too.
        if (stage < 0 || stage >= static_cast<int>(areaPreview->SetyMiejsc.size())) {
            status = "Wybierz Stage z listy miejsc strefy (numeracja od 0).";
            return;
        }
        *place = *areaPreview->SetyMiejsc[static_cast<size_t>(stage)];
    } else if (category == DebugCategory::StatekPiracki) {
        // Counts on from StatekPiratowDestroy by the number of pirateType, so both enums must list
        // the ships in the same order. BringPlace turns the kind back into a GameStageType by name
        // and has to agree with this.
        place->rodzajMiejsca = static_cast<RodzajMiejsca::Rodzaj>(static_cast<int>(pirateType) + static_cast<int>(RodzajMiejsca::Rodzaj::StatekPiratowDestroy));
    } else {
        place->WybranySetPlanety = GetSelectedPlanetPreset();
        place->IndexIDWArea = stage;
        if (!place->WybranySetPlanety) {
            status = "Nie można generować: brak presetu planety.";
            return;
        }
    }
    // The typed seed wins for all three categories, also over the one an area gives its place.
    // GenerateNextCampaignFinale goes the other way and takes the place's seed into the field.
    place->SeedMiejsca = seed;
    StartRoutine(LoadAreaPlace(place));
}

// Which of the areas that mechs close comes next: typing another area begins anew there.
void PlaceDebuggerController::SynchronizeCampaignFinaleCursor() {
    // An unchanged level means that the cursor may be ahead of it after the last finale, so it
    // isn't worked out again.
    if (level == campaignFinaleCursorLevel && Bibl_SetPlanet::IsMechFinaleArea(nextCampaignFinaleLevel)) return;
    constexpr int First = 7, Apart = 4;
    const int64_t from = std::max(First, level);
    // Rounds up to the next number in the row 7, 11, 15 and so on. Level 2 is first raised to 7
    // and stays there; level 9 gives 9 + (7 - 1) % 4 = 11. The sum is made in 64 bits so that it
    // can't overflow near the largest int.
    nextCampaignFinaleLevel = static_cast<int>(std::min<int64_t>(from + (First - from % Apart) % Apart, 2147483647));
    campaignFinaleCursorLevel = level;
}

void PlaceDebuggerController::GenerateNextCampaignFinale() {
    if (!IsReadyForPlanetTest()) return;
    SynchronizeCampaignFinaleCursor();
    if (!planetLibrary) {
        status = "Nie można generować finału: brak biblioteki stref.";
        return;
    }
    const int area = nextCampaignFinaleLevel;
    const AreaSetup places = planetLibrary->GetAreaSetup(area);
    if (places.SetyMiejsc.empty()) {
        status = "Brak miejsc w strefie " + std::to_string(area) + ".";
        return;
    }
    const Shared<SetMiejsca>& last = places.SetyMiejsc.back();
    // The typed category, level, stage and seed are changed only after this test, so a refused
    // area leaves them as they were.
    if (!last->IsMechFinale || !last->OstaniWArea || last->rodzajMiejsca != RodzajMiejsca::Rodzaj::Asteroida || !last->WybranySetPlanety) {
        status = "Strefa nie ma gotowej planety finałowej z mechami. Sprawdź preset mechów w bibliotece.";
        return;
    }
    Panels::StopEditing();
    category = DebugCategory::StrefaMapy;
    // Level and cursor level move together, so the next call sees no new level and goes on from
    // nextCampaignFinaleLevel: after 7 comes 11.
    level = campaignFinaleCursorLevel = area;
    // Above 2147483643 adding 4 would overflow, so the row begins again at 7.
    nextCampaignFinaleLevel = area > 2147483647 - 4 ? 7 : area + 4;
    areaPreview = places;
    stage = static_cast<int>(places.SetyMiejsc.size()) - 1;
    seed = last->SeedMiejsca;
    // BringPlace would let these settings override what the area says about its planet.
    forceShape = forceRadius = spawnFountain = spawnPirateWreck = false;
    StartRoutine(LoadAreaPlace(last));
}

// Whatever is open goes, also what a pause screen left; only the game's frame stays.
Routine PlaceDebuggerController::UnloadCurrentPlace() {
    ClearDebugCrew();
    backgroundCity = nullptr;
    spawnedDebugWreck = nullptr;
    carvedWreckCells = mineableWreckWalls = 0;
    // The overrides and the time scale belong to the whole game and outlive the scene, so
    // unloading alone wouldn't clear them.
    Overrides::Reset();
    TimeScale::Reset();
    GameMenager& flow = *GameMenager::instance;
    if (Scenes::Loaded().size() > 1) flow.ZamknijGamePlay();
    for (Scene* scene : Scenes::Loaded()) {
        if (scene->name != Foundation && scene->name != "VirtualJoystick") Scenes::Unload(scene->name);
    }
    // Waits at most five seconds of real time for the planet to go, then carries on either way.
    for (double since = Time::RealNow(); Scenes::IsLoaded("Planeta") && Time::RealNow() - since < 5;) co_await NextFrame();
    co_await NextFrame();
    status = "Brak wczytanego miejsca.";
}

// For the window's button.
Routine PlaceDebuggerController::UnloadAlone() {
    busy = true;
    co_await StartRoutine(UnloadCurrentPlace());
    busy = false;
}

PlaceDebuggerController::Progress PlaceDebuggerController::CurrentProgress() {
    const PlayerData& data = *DataCr::instance->InstDataKlas;
    return {data.Level, data.Stage, data.SeedSwiata, DataCr::instance->LoadBool(Tut_NaPlaneciePierwszRaz::Done)};
}

void PlaceDebuggerController::SetProgress(const Progress& progress) {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    data.Level = progress.level;
    data.Stage = progress.stage;
    data.SeedSwiata = progress.world;
    DataCr::instance->SaveBool(Tut_NaPlaneciePierwszRaz::Done, progress.landed);
}

// Whatever saves the game meanwhile, a pause for example, doesn't save where the lab is.
void PlaceDebuggerController::BeforeSave() {
    // The first save sets the flag and goes on. A second one in the same frame must stop here: it
    // would read the progress already put back as the lab's, and PutBack would then restore the
    // wrong one.
    if (!originalProgress || std::exchange(isPuttingBack, true)) return;   // the game may be saved twice within a frame
    // The lab's progress has to be read before the next line overwrites it. PutBack takes it by
    // value, so it lives on until the next frame.
    StartRoutine(PutBack(CurrentProgress()));
    SetProgress(*originalProgress);
}

Routine PlaceDebuggerController::PutBack(Progress progress) {
    co_await NextFrame();
    isPuttingBack = false;
    // DataCr is tested after the wait, because it may have gone during that frame.
    if (DataCr::instance) SetProgress(progress);
}

bool PlaceDebuggerController::ApplyDebugSession() {
    const Ref<GameMenager>& flow = GameMenager::instance;
    if (!flow || !DataCr::instance) {
        Fail("Brak GameMenager lub DataCr w scenie testowej.");
        return false;
    }
    constexpr int HighestLevel = 9999;                // as in a saved game
    // Kept once only. At later loads the fields already hold the lab's values, which mustn't take
    // the place of the real ones.
    if (!originalProgress) {
        originalProgress = CurrentProgress();
        originalAwayFromMotherShip = flow->JestemNaInnejPlnecie;
    }
    flow->PlayerIsDeadB = MyFunction::Shared()->PlayerIsDead = false;
    flow->DebugPlaceMode = flow->JestemNaInnejPlnecie = true;
    flow->Player_DataSO->ResetLife();
    SetProgress({std::clamp(level, 1, HighestLevel), std::max(0, stage), 0, true});   // world 0: a place's own seed alone decides how it looks
    return true;
}

// Whatever goes wrong on the way, the lab is free again afterwards and says what it was.
Routine PlaceDebuggerController::LoadAreaPlace(Shared<SetMiejsca> place) {
    busy = true;
    failure.clear();
    struct Listener {
        uint64_t token;
        // Takes the handler out however the routine's frame ends, also when it ends early. A
        // handler left behind would go on writing to this object.
        ~Listener() { Log::RemoveHandler(token); }
    } listener{Log::AddHandler([this](Log::Kind kind, const std::string& text) {
        // Only the first logged error is kept. Fail, however, replaces it with its own words.
        if (kind >= Log::Kind::Error && failure.empty()) failure = "Błąd: " + text;
    })};
    // Read before the wait, since category is a field and may be another by the time the place is
    // there.
    const bool ship = category == DebugCategory::StatekPiracki;
    co_await StartRoutine(BringPlace(place));
    busy = false;
    const std::string what = ship ? "Statek gotowy: " + NameOf(pirateType) : "Miejsce gotowe: " + NameOf(place->rodzajMiejsca);
    status = failure.empty() ? what + ", seed " + std::to_string(place->SeedMiejsca) + "." : failure;
    Tell(status);
}

Routine PlaceDebuggerController::BringPlace(Shared<SetMiejsca> place) {
    status = "Czyszczenie poprzedniego miejsca...";
    co_await StartRoutine(UnloadCurrentPlace());
    if (!ApplyDebugSession()) co_return;
    GameMenager& flow = *GameMenager::instance;
    if (place->rodzajMiejsca != RodzajMiejsca::Rodzaj::Asteroida) {
        // Whatever isn't an Asteroida is treated as a pirate ship, and any kind but the two named
        // here becomes PirackiStatek_Areny. The field is set as well, so it also follows a ship
        // that came from an area.
        pirateType = place->rodzajMiejsca == RodzajMiejsca::Rodzaj::StatekPiratowDestroy     ? GameStageType::PirackiStatek_Detonacja
                     : place->rodzajMiejsca == RodzajMiejsca::Rodzaj::StatekPirackiLabirynt ? GameStageType::PirackiStatek_Labirynt
                                                                                             : GameStageType::PirackiStatek_Areny;
        flow.WybraneMiejsceNaMapie = nullptr;
        flow.SetCurrentGameState(GameMenager::GameState::GamePlay);
        flow.LoadGameStateType({enter, pirateType, exit}, place->SeedMiejsca, nullptr);
        co_await StartRoutine(WaitForScene("Kosmos_ObcyStatek"));
        co_return;
    }
    // The overrides must stand before LoadPlaneta starts the making of the planet. A wreck wins
    // over the chosen shape and forces LandscapeGory; a radius of 5000 is cut to 1000.
    Overrides::ForceShape = forceShape || spawnPirateWreck;
    Overrides::ForcedShape = spawnPirateWreck ? SO_SetPlanety::TypPlanety::LandscapeGory : forcedShape;
    Overrides::ForceRadius = forceRadius;
    Overrides::ForcedRadius = std::clamp(forcedRadius, 1, 1000);
    Overrides::ForceFountain = spawnFountain;
    auto data = Shared<Dane_O_Miejscu>::New();
    data->NamePlanety = "__DEBUG_PLANETA_" + std::to_string(place->SeedMiejsca);
    data->Seed = place->SeedMiejsca;
    data->setMiejsca = place;
    flow.LoadPlaneta(data);
    co_await StartRoutine(WaitForScene("Planeta"));
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    // WaitForScene also returns when its time is up, so there may be no Place_Manager here. The
    // city is made if either the lab's settings or the planet's preset ask for it.
    if (backgroundSettings.Enabled || (visit && visit->WybrSetPlanety && visit->WybrSetPlanety->GenerujMiastoWTle)) co_await StartRoutine(GenerateBackgroundWhenReady());
    if (spawnPirateWreck) co_await StartRoutine(SpawnPirateWreck());
}

Routine PlaceDebuggerController::WaitForScene(std::string scene) {
    constexpr double Longest = 20;   // s of real time
    status = "Ładowanie sceny " + scene + "...";
    for (const double since = Time::RealNow(); !Scenes::IsLoaded(scene) && Time::RealNow() - since < Longest;) co_await NextFrame();
    // The scene is asked for again, so one that arrives at the last moment counts. A failure
    // doesn't stop the caller; it only goes into failure, which LoadAreaPlace shows at the end.
    if (!Scenes::IsLoaded(scene)) Fail("Błąd: przekroczono czas ładowania sceny " + scene + ".");
}
