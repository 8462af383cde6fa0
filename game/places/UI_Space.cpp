/*
 * Runs the space map: its methods choose where to go, leave the map, unload the ship below it and
 * then start the place through `GameMenager`. These steps are chained by callbacks, since the next
 * has to wait for the one before. Planets, the mining planet and the pirates go through `Launch`;
 * the own planet and the arena start in their own ways. The saved level decides which area and how
 * many stages there are.
 */
#include "game/places/UI_Space.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE_FROM(UI_Space, Generowanie_Miejsca, progress, planets, miningPlanet, GoToPlanet, GoToMiningPlanet, GoToOwnPlanet, GoToPirates, GoToArena, BackToShip)

static int Stages() {
    return static_cast<int>(GameMenager::instance->GameStageManager->GetGameStageList(DataCr::instance->InstDataKlas->Level).size());
}

static int StageReached() { return GameMenager::instance->GetStartingStageForArea(DataCr::instance->InstDataKlas->Level, Stages()); }

// The ship waits below the map. It has to be gone before a place begins, where everybody would still believe to be aboard.
static void LeaveShip(std::function<void()> then) { GameMenager::instance->MyShipScenLoader->UnloadUI(std::move(then)); }

// Expects the map to be left already. It notes the stage and the chosen place, then loads the
// place once the ship is gone; the callback keeps its own handle to the place, as it may run after
// this returns.
void UI_Space::Launch(Shared<Dane_O_Miejscu> place) {
    GameMenager& flow = *GameMenager::instance;
    PlayerData& data = *DataCr::instance->InstDataKlas;
    data.Stage = StageReached();
    // One more than the rolled stages, the same total that `Start` shows.
    data.IleStageow = Stages() + 1;
    flow.TrackExpeditionPlaces(data.Level, {place});
    flow.WybraneMiejsceNaMapie = place;
    flow.NowaGra();
    LeaveShip([place] { GameMenager::instance->LoadPlaneta(place); });
}

void UI_Space::Start() {
    if (!GameMenager::instance) return;   // the map on its own, to be looked at
    miningPlanet->SetActive(DataCr::instance->InstDataKlas->Level > 1);
    int reached = StageReached();
    // The progress is hidden until the first stage is done.
    progress->object->Parent()->SetActive(reached > 0);
    // In level 1, with 3 rolled stages and stage 1 reached, this reads 2 / 4.
    progress->SetText(Language::Text("Sector") + " " + std::to_string(reached + 1) + " / " + std::to_string(Stages() + 1));
}

static void Leave(std::function<void()> then) { GameMenager::instance->WyjscieZUI_Space(std::move(then)); }

// Goes through the area in route order and stops at the first asteroid that isn't taken. When all
// are taken, `next` holds the last one, which is then visited again. It isn't empty, because an
// area has at least one asteroid.
void UI_Space::LandOnNextPlanet() {
    const PlayerData& data = *DataCr::instance->InstDataKlas;
    const AreaSetup area = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(data.Level);
    Shared<Dane_O_Miejscu> next;
    for (const Shared<SetMiejsca>& setup : area.SetyMiejsc) {
        // Pirate ships of the area are passed over.
        if (setup->rodzajMiejsca != RodzajMiejsca::Rodzaj::Asteroida) continue;
        auto place = Shared<Dane_O_Miejscu>::New();
        // This name is the key into `MiejsceZdobyte`, so a different format would make taken
        // places count as open.
        place->NamePlanety = "Asteroida" + std::to_string(setup->SeedMiejsca);
        place->Seed = setup->SeedMiejsca;
        place->setMiejsca = setup;
        next = place;
        if (!data.MiejsceZdobyte->Get(place->NamePlanety)) break;
    }
    Launch(next);
}

void UI_Space::GoToPlanet() { Leave(LandOnNextPlanet); }

void UI_Space::GoToMiningPlanet() {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    Shared<Dane_O_Miejscu> place = MiningPlanet::CreatePlace(*planets, data.Level, data);
    if (!place) return;
    // Checked before leaving, so that the message appears while the map is still open.
    if (MiningPlanet::IsDestroyed(place->NamePlanety)) {
        GameMenager::instance->OpenShowInfoOpisTop(MiningPlanet::DestroyedMessage(), false);
        return;
    }
    Leave([place] { Launch(place); });
}

void UI_Space::GoToOwnPlanet() {
    Leave([] {
        LeaveShip([] {
            GameMenager& flow = *GameMenager::instance;
            // The own planet isn't a place of the map, so no earlier choice may remain.
            flow.WybraneMiejsceNaMapie = nullptr;
            flow.SetCurrentGameState(GameMenager::GameState::GamePlay);
            flow.StartMojHub();
        });
    });
}

// The name and the seed are fixed, so this place doesn't depend on the level.
void UI_Space::GoToPirates() {
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Pirates";
    place->Seed = 1;
    place->setMiejsca = New;
    place->setMiejsca->rodzajMiejsca = RodzajMiejsca::Rodzaj::StatekPirackiLabirynt;
    Leave([place] { Launch(place); });
}

void UI_Space::GoToArena() {
    Leave([] {
        // The arena bypasses `Launch`, so the stage has to be noted here.
        DataCr::instance->InstDataKlas->Stage = StageReached();
        LeaveShip([] { GameMenager::instance->StartGryLataJakUfo(); });
    });
}

void UI_Space::BackToShip() {
    Leave([] {
        GameMenager& flow = *GameMenager::instance;
        // If the ship is there, closing its map is enough. Otherwise the way back depends on where
        // the player was before: the ship is loaded again, or the own planet.
        if (MyShip_Manager::instance) MyShip_Manager::instance->WylaczMape();
        else if (flow.GdzieWczesniejBylem == GameMenager::Podstrona::HubStatek) flow.LoadMyShip();
        else flow.GoToMyPlanet();
    });
}

void UI_Space::Update() {
    if (DialogNavigationUtility::IsCancelPressedThisFrame()) BackToShip();
}
