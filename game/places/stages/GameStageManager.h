#pragma once

#include <vector>

#include "engine/object/Asset.h"

enum class RodzajPrzejscia : int { None = 0, Statek = 1, Teleport = 2 };   // how a stage is entered and left: not at all, by the lander, by teleport

// Pirate ships to blow up, labyrinths and arenas; a mining planet, an escape, a boss, a shop, the captain's base.
enum class GameStageType : int {
    PirackiStatek_Detonacja = 0, PirackiStatek_Labirynt = 1, PirackiStatek_Areny = 2, PlanetaKopalnia = 3, UcieczkaWKosmosie = 4,
    PirackiStatek_BossFight = 5, KosmicznySklep = 6, MojaBaza = 7
};

struct SetupStage {
    RodzajPrzejscia Enter = RodzajPrzejscia::None;
    GameStageType StageType = GameStageType::PirackiStatek_Detonacja;
    RodzajPrzejscia Exit = RodzajPrzejscia::None;
};

// The ships that follow the arena, one after the other: always the same for a level. The map's route is another thing.
class GameStageManager : public Asset {
public:
    std::vector<SetupStage> GameSetupStageList;   // as it was drawn last; may be empty
    const std::vector<SetupStage>& GetGameStageList(int level);
    void LosujGameStageLevelu(int level);
    RodzajPrzejscia LosujPrzejsciePoMiedzyTeleportemAStatkiemExit(GameStageType JakiStage, int level);

private:
    int KtoryRazLosuje = 0;                       // ways out drawn for this list
};
