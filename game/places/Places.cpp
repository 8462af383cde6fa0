/*
 * Gives places their default start, which spawns the hero, and rolls the stages of a level from
 * its number.
 */
#include "game/places/Places.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"

DESCRIBE_ENUM(RodzajMiejsca::Rodzaj, Asteroida, Planeta, StatekPiratowDestroy, StatekPirackiLabirynt, StatekPirackiAreny)
DESCRIBE(SetMiejsca, rodzajMiejsca, JestKopalnia)
DESCRIBE(Generowanie_Miejsca, Seed, PunktStartu, PunktKamery)
DESCRIBE(GameStageManager)

void Generowanie_Miejsca::StartGenerowanieMiejsca(int, int) { GameMenager::instance->SpamPlayer(GameMenager::RodzajSterowania::LataJakUfo); }

// The reference leads to the one shared list, which the next call clears and fills anew, so copy
// it before asking for another level.
const std::vector<SetupStage>& GameStageManager::GetGameStageList(int level) {
    LosujGameStageLevelu(level);
    return GameSetupStageList;
}

// Three stages in the first level, one more with every second one; the same list for the same number.
void GameStageManager::LosujGameStageLevelu(int level) {
    SeededRandom random(level);
    GameSetupStageList.clear();
    // Level 1 has 3 stages, level 5 has 5.
    for (int i = 0; i < 3 + level / 2; ++i) {
        GameSetupStageList.push_back({RodzajPrzejscia::Statek, static_cast<GameStageType>(random.Range(0, 3)), RodzajPrzejscia::Statek});
    }
}
