#include "game/devtools/places/PlaceDebuggerController.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Pool.h"
#include "engine/panels/Panels.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "game/captain/Player_Data.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/StartupFlowManager.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/Generowanie_Miejsca.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"

DESCRIBE_ENUM(PlaceDebuggerController::DebugCategory, Planeta, StatekPiracki, StrefaMapy)
DESCRIBE(PlaceDebuggerController, planetLibrary, customPlanetPreset, category, seed, level, stage)

using Overrides = PlanetGenerationDebugOverrides;
static constexpr const char* Foundation = "GamePlay";

// --- The game starts below the lab

void PlaceDebuggerController::OnCreate() {
    GameMenager::DebugPlaceBootstrapMode = true;
    DataCr::UseIsolatedLocalSaveDirectory(Files::Folder() + "/lab");   // the player's own games stay as they are
    Scenes::Keep(object);
    for (const Ref<SO_SetPlanety>& preset : planetLibrary->ZestawPlanet) planetPresets.push_back(preset);
    if (planetLibrary->SetPlanetyZBosem) planetPresets.push_back(planetLibrary->SetPlanetyZBosem);
}

void PlaceDebuggerController::OnEnable() { Panels::drawing.Add(this, &PlaceDebuggerController::Draw); }
void PlaceDebuggerController::OnDisable() { Panels::drawing.Remove(this, &PlaceDebuggerController::Draw); }

void PlaceDebuggerController::OnDestroy() {
    Overrides::Reset();
    GameMenager::ResetDebugPlaceBootstrapMode();
    DataCr::ResetIsolatedLocalSaveDirectory();
}

Routine PlaceDebuggerController::Boot() {
    busy = true;
    status = "Uruchamianie aktualnej bazy GamePlay...";
    Scenes::Load(Foundation);
    while (!Scenes::IsLoaded(Foundation)) co_await NextFrame();
    ConfigureFoundationScene();
    co_await NextFrame();
    ConfigureFoundationScene();
    busy = false;
    foundationReady = static_cast<bool>(GameMenager::instance);
    status = foundationReady ? "Gotowy. Wybierz miejsce i kliknij Generuj." : "Błąd: scena GamePlay nie utworzyła GameMenager.";
    if (foundationReady) Log::Message("[PlaceDebugger] Laboratorium gotowe.");
}

// No terms, no map, no question about an unfinished run.
void PlaceDebuggerController::ConfigureFoundationScene() {
    if (const Ref<GameMenager>& flow = GameMenager::instance) {
        flow->DebugPlaceMode = true;
        flow->CancelCalls("Wczytaj_UI_Space");
        flow->SetCurrentGameState(GameMenager::GameState::Menu);
        if (flow->UI_Menu) flow->UI_Menu->SetActive(false);
    }
    for (const Ref<StartupFlowManager>& start : FindAll<StartupFlowManager>()) start->SetEnabled(false);
}

// --- A place

bool PlaceDebuggerController::GeneratePlanetForTest(Ref<SO_SetPlanety> preset, int testSeed, int testLevel, SO_SetPlanety::TypPlanety shape, int radius) {
    if (!IsReadyForPlanetTest() || !preset) return false;
    customPlanetPreset = preset;
    category = DebugCategory::Planeta;
    seed = testSeed;
    level = std::max(1, testLevel);
    stage = 0;
    forceShape = forceRadius = true;
    forcedShape = shape;
    forcedRadius = std::max(1, radius);
    visible = false;
    Generate();
    return busy;
}

Ref<SO_SetPlanety> PlaceDebuggerController::GetSelectedPlanetPreset() {
    if (customPlanetPreset) return customPlanetPreset;
    if (planetPresets.empty()) return nullptr;
    presetIndex = std::clamp(presetIndex, 0, static_cast<int>(planetPresets.size()) - 1);
    return planetPresets[static_cast<size_t>(presetIndex)];
}

void PlaceDebuggerController::Generate() {
    if (!IsReadyForPlanetTest()) return;
    Log::Message("[PlaceDebugger] Generuj: " + NameOf(category) + ", seed " + std::to_string(seed) + ", level " + std::to_string(level) + ", stage " + std::to_string(stage) + ".");
    auto place = Shared<SetMiejsca>::New();
    if (category == DebugCategory::StrefaMapy) {
        const AreaSetup area = planetLibrary->GetAreaSetup(level);
        if (stage < 0 || stage >= static_cast<int>(area.SetyMiejsc.size())) {
            status = "Wybierz Stage z listy miejsc strefy (numeracja od 0).";
            return;
        }
        *place = *area.SetyMiejsc[static_cast<size_t>(stage)];
    } else if (category == DebugCategory::StatekPiracki) {
        place->rodzajMiejsca = static_cast<RodzajMiejsca::Rodzaj>(static_cast<int>(pirateType) + static_cast<int>(RodzajMiejsca::Rodzaj::StatekPiratowDestroy));
    } else {
        place->WybranySetPlanety = GetSelectedPlanetPreset();
        place->IndexIDWArea = stage;
        if (!place->WybranySetPlanety) {
            status = "Nie można generować: brak presetu planety.";
            return;
        }
    }
    place->SeedMiejsca = seed;
    StartRoutine(LoadAreaPlace(place));
}

// The next area that mechs close; again and again it walks through all of them.
void PlaceDebuggerController::GenerateNextCampaignFinale() {
    if (!IsReadyForPlanetTest()) return;
    if (level != campaignFinaleCursorLevel || !Bibl_SetPlanet::IsMechFinaleArea(nextCampaignFinaleLevel)) {
        nextCampaignFinaleLevel = std::max(7, level);
        while (!Bibl_SetPlanet::IsMechFinaleArea(nextCampaignFinaleLevel)) ++nextCampaignFinaleLevel;
    }
    const AreaSetup area = planetLibrary->GetAreaSetup(nextCampaignFinaleLevel);
    if (area.SetyMiejsc.empty() || !area.SetyMiejsc.back()->IsMechFinale) {
        status = "Strefa nie ma gotowej planety finałowej z mechami. Sprawdź preset mechów w bibliotece.";
        return;
    }
    category = DebugCategory::StrefaMapy;
    level = campaignFinaleCursorLevel = nextCampaignFinaleLevel;
    nextCampaignFinaleLevel += 4;
    stage = static_cast<int>(area.SetyMiejsc.size()) - 1;
    seed = area.SetyMiejsc.back()->SeedMiejsca;
    forceShape = forceRadius = spawnFountain = false;
    StartRoutine(LoadAreaPlace(area.SetyMiejsc.back()));
}

// Whatever is open goes, also what a pause screen left; only the game's frame stays.
Routine PlaceDebuggerController::UnloadCurrentPlace() {
    Overrides::Reset();
    TimeScale::Reset();
    GameMenager& flow = *GameMenager::instance;
    if (Scenes::Loaded().size() > 1) flow.ZamknijGamePlay();
    for (Scene* scene : Scenes::Loaded()) {
        if (scene->name != Foundation && scene->name != "VirtualJoystick") Scenes::Unload(scene->name);
    }
    for (double since = Time::RealNow(); Scenes::IsLoaded("Planeta") && Time::RealNow() - since < 5;) co_await NextFrame();
    co_await NextFrame();
}

bool PlaceDebuggerController::ApplyDebugSession() {
    const Ref<GameMenager>& flow = GameMenager::instance;
    if (!flow || !DataCr::instance) {
        status = "Brak GameMenager lub DataCr w scenie testowej.";
        return false;
    }
    flow->PlayerIsDeadB = MyFunction::Shared()->PlayerIsDead = false;
    flow->DebugPlaceMode = flow->JestemNaInnejPlnecie = true;
    flow->Player_DataSO->ResetLife();
    DataCr::instance->InstDataKlas->Level = std::max(1, level);
    DataCr::instance->InstDataKlas->Stage = std::max(0, stage);
    DataCr::instance->InstDataKlas->SeedSwiata = 0;   // a place's own seed alone decides how it looks
    return true;
}

Routine PlaceDebuggerController::LoadAreaPlace(Shared<SetMiejsca> place) {
    busy = true;
    status = "Czyszczenie poprzedniego miejsca...";
    RoutineHandle cleaning = StartRoutine(UnloadCurrentPlace());
    while (cleaning.Running()) co_await NextFrame();
    if (!ApplyDebugSession()) {
        busy = false;
        co_return;
    }
    Overrides::ForceShape = forceShape;
    Overrides::ForcedShape = forcedShape;
    Overrides::ForceRadius = forceRadius;
    Overrides::ForcedRadius = std::clamp(forcedRadius, 1, 1000);
    Overrides::ForceFountain = spawnFountain;
    auto data = Shared<Dane_O_Miejscu>::New();
    data->NamePlanety = "__DEBUG_PLANETA_" + std::to_string(place->SeedMiejsca);
    data->Seed = place->SeedMiejsca;
    data->setMiejsca = place;
    const std::string scene = place->rodzajMiejsca == RodzajMiejsca::Rodzaj::Asteroida ? "Planeta" : "Kosmos_ObcyStatek";
    status = "Ładowanie sceny " + scene + "...";
    GameMenager::instance->LoadPlaneta(data);
    constexpr double Longest = 20;   // s of real time
    for (double since = Time::RealNow(); !Scenes::IsLoaded(scene) && Time::RealNow() - since < Longest;) co_await NextFrame();
    busy = false;
    status = Scenes::IsLoaded(scene) ? "Miejsce gotowe: " + NameOf(place->rodzajMiejsca) + ", seed " + std::to_string(place->SeedMiejsca) + "."
                                     : "Błąd: przekroczono czas ładowania sceny " + scene + ".";
    Log::Message("[PlaceDebugger] " + status);
}

// --- The window

void PlaceDebuggerController::Update() {
    if (Input::WentDown(Key::F1)) visible = !visible;
    if (Input::WentDown(Key::F5)) Generate();
    const int step = Input::WentDown(Key::PageUp) - Input::WentDown(Key::PageDown);
    if (step == 0 || busy) return;
    seed += step;
    Generate();
}

void PlaceDebuggerController::Draw() {
    if (!visible) return;
    Panel::Window("Miejsca (F1)", window, [this] {
        int chosen = static_cast<int>(category);
        if (Panel::Toolbar(chosen, {"Planeta", "Statek", "Strefa"})) category = static_cast<DebugCategory>(chosen);
        Panel::Field("Seed", seed);
        Panel::Field("Level", level, 1);
        Panel::Field("Stage", stage, 0);
        if (category == DebugCategory::Planeta) {
            Ref<SO_SetPlanety> preset = GetSelectedPlanetPreset();
            const int count = static_cast<int>(planetPresets.size());
            Panel::Row([&] {
                if (Panel::Button("<", 30)) presetIndex = (presetIndex + count - 1) % count;
                if (Panel::Button(">", 30)) presetIndex = (presetIndex + 1) % count;
                Panel::Label(preset ? preset->name : "");
            });
            Panel::Toggle("Kształt", forceShape);
            int shape = static_cast<int>(forcedShape);
            if (forceShape && Panel::Slider(NameOf(forcedShape), shape, 0, 9)) forcedShape = static_cast<SO_SetPlanety::TypPlanety>(shape);
            Panel::Toggle("Promień", forceRadius);
            if (forceRadius) Panel::Slider("Radius", forcedRadius, 1, 90);
            Panel::Toggle("Fontanna", spawnFountain);
        }
        Panel::Enabled(IsReadyForPlanetTest(), [this] {
            if (Panel::Button("Generuj (F5)")) Generate();
            if (Panel::Button("Następny finał")) GenerateNextCampaignFinale();
        });
        Panel::Label(status);
    });
}
