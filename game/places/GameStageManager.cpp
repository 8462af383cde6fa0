#include "game/places/GameStageManager.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(GameStageManager)

const std::vector<SetupStage>& GameStageManager::GetGameStageList(int level) {
    LosujGameStageLevelu(level);
    return GameSetupStageList;
}

// Three stages in the first level, one more with every second one; the same list for the same number.
void GameStageManager::LosujGameStageLevelu(int level) {
    SeededRandom random(level);
    GameSetupStageList.clear();
    for (int i = 0; i < 3 + level / 2; ++i) {
        GameSetupStageList.push_back({RodzajPrzejscia::Statek, static_cast<GameStageType>(random.Range(0, 3)), RodzajPrzejscia::Statek});
    }
}
