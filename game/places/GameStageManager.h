#pragma once

#include <vector>

#include "engine/object/Asset.h"

enum class RodzajPrzejscia : int { None = 0, Statek = 1, Teleport = 2 };   // how a stage is entered and left

enum class GameStageType : int {
    PirackiStatek_Detonacja = 0, PirackiStatek_Labirynt = 1, PirackiStatek_Areny = 2, PlanetaKopalnia = 3, UcieczkaWKosmosie = 4,
    PirackiStatek_BossFight = 5, KosmicznySklep = 6, MojaBaza = 7
};

struct SetupStage {
    RodzajPrzejscia Enter = RodzajPrzejscia::None;
    GameStageType StageType = GameStageType::PirackiStatek_Detonacja;
    RodzajPrzejscia Exit = RodzajPrzejscia::None;
};

// The stages of a level, rolled from its number.
class GameStageManager : public Asset {
public:
    std::vector<SetupStage> GameSetupStageList;
    const std::vector<SetupStage>& GetGameStageList(int level);
    void LosujGameStageLevelu(int level);
};
