/*
 * Clears a save slot in its own folder first, then launches the game from it.
 */
#include "game/devtools/OpeningShow.h"

#include "engine/object/Describe.h"
#include "game/devtools/LaterGame.h"
#include "game/flow/startup/GameLaunchFlow.h"

DESCRIBE(OpeningShow)

void OpeningShow::Start() {
    UseOwnSavedGames("opening-show");
    GameLaunchFlow::StartSelectedSlot("GamePlay");
}
