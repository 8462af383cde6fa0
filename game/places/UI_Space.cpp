#include "game/places/UI_Space.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"
#include "game/places/PlaceGate.h"
#include "game/presentation/AudioManager.h"

DESCRIBE_FROM(UI_Space, Generowanie_Miejsca, pirates, GoToPlanet, GoToPirates, GoToArena, BackToShip)

void UI_Space::Open() {
    if (AudioManager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzykaMapa, 0);
    GameMenager::instance->GdzieWczesniejBylem = GameMenager::Podstrona::HubStatek;
    GameMenager::instance->UsunSceneMyShip();
    GameMenager::instance->SetCurrentGameState(GameMenager::GameState::MapaLeveli);
}

static void Leave(std::function<void()> then) { GameMenager::instance->WyjscieZUI_Space(std::move(then)); }

void UI_Space::GoToPlanet() { Leave(PlaceGate::GoToTraining); }

void UI_Space::GoToPirates() {
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Pirates";
    place->Seed = 1;
    place->setMiejsca = pirates;
    Leave([place] { GameMenager::instance->LoadPlaneta(place); });
}

void UI_Space::GoToArena() {
    Leave([] { GameMenager::instance->StartGryLataJakUfo(); });
}

void UI_Space::BackToShip() {
    Leave([] {
        GameMenager& flow = *GameMenager::instance;
        if (flow.GdzieWczesniejBylem == GameMenager::Podstrona::HubStatek) flow.LoadMyShip();
        else flow.GoToMyPlanet();
    });
}

void UI_Space::Update() {
    if (Input::WentDown(Key::Escape)) BackToShip();
}
