#include "game/ui/windows/GameOver_UI.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/progress/LeaderboardManager.h"
#include "game/save/DataCr.h"

DESCRIBE(GameOver_UI, MojaScenaLoader, result, newBest, BtnHome)

void GameOver_UI::Start() {
    if (!LeaderboardManager::Instance || !DataCr::instance) return result->object->SetActive(false);
    LeaderboardResult run = LeaderboardManager::Instance->FinishExpedition(DataCr::instance->InstDataKlas->Level);
    result->SetText(Language::Text("Zone") + " " + std::to_string(run.Zone) + "   •   " + Language::Text("Enemies") + " " + std::to_string(run.ExpeditionKills));
    newBest->SetActive(run.BeastwatchNewBest || (run.DeepestJourneyNewBest && run.Zone > 1));   // everybody begins in zone 1
}

void GameOver_UI::BtnHome() {
    GameMenager::instance->BtnKoniecGry();
    MojaScenaLoader->UnloadUI();
}
