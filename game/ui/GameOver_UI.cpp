/*
 * Ends the game through the GameMenager on the home button, then unloads this screen.
 */
#include "game/ui/GameOver_UI.h"

#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"
#include "game/flow/interface/InGameUILoader.h"

DESCRIBE(GameOver_UI, MojaScenaLoader, BtnHome)

void GameOver_UI::BtnHome() {
    GameMenager::instance->BtnKoniecGry();
    MojaScenaLoader->UnloadUI();
}
