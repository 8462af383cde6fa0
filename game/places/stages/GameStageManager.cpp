/*
 * Draws the list of stages for a level, shuffles it and links each stage to the next by the way he
 * travels. The level seeds everything, so asking again for the same level rebuilds the same list.
 */
#include "game/places/stages/GameStageManager.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(GameStageManager)

const std::vector<SetupStage>& GameStageManager::GetGameStageList(int level) {
    LosujGameStageLevelu(level);
    return GameSetupStageList;
}

void GameStageManager::LosujGameStageLevelu(int level) {
    constexpr size_t LongList = 5;   // a longer one has a shop in its middle
    using enum GameStageType;
    // Reset for each list, or the exits would depend on how many were drawn before.
    KtoryRazLosuje = 0;
    SeededRandom random(level);
    std::vector<std::pair<float, GameStageType>> drawn;   // by the key that shuffles them
    const int explosive = random.Range(0, 5), labyrinths = random.Range(0, 3), arenas = random.Range(0, 5);
    drawn.insert(drawn.end(), static_cast<size_t>(explosive), {0.0f, PirackiStatek_Detonacja});
    drawn.insert(drawn.end(), static_cast<size_t>(labyrinths), {0.0f, PirackiStatek_Labirynt});
    drawn.insert(drawn.end(), static_cast<size_t>(arenas), {0.0f, PirackiStatek_Areny});
    // The sort by random keys is the shuffle; the shop goes in afterwards, so its key has no
    // effect. Of 7 stages it becomes the fourth of 8.
    for (auto& [key, type] : drawn) key = random.Range(0.0f, 1.0f);
    std::ranges::stable_sort(drawn, {}, [](const auto& one) { return one.first; });
    if (drawn.size() > LongList) drawn.insert(drawn.begin() + static_cast<std::ptrdiff_t>(drawn.size() / 2), {0.0f, KosmicznySklep});

    GameSetupStageList.clear();
    for (size_t i = 0; i < drawn.size(); ++i) {
        const bool last = i > 0 && i + 1 == drawn.size();
        // Entering repeats the exit before it, so neighbours match. A lone stage doesn't count as
        // last, and its exit is drawn.
        const RodzajPrzejscia enter = i == 0 ? RodzajPrzejscia::Statek : GameSetupStageList.back().Exit;
        const GameStageType type = drawn[i].second;
        GameSetupStageList.push_back({enter, type, last ? RodzajPrzejscia::Statek : LosujPrzejsciePoMiedzyTeleportemAStatkiemExit(type, level)});
    }
}

RodzajPrzejscia GameStageManager::LosujPrzejsciePoMiedzyTeleportemAStatkiemExit(GameStageType JakiStage, int level) {
    SeededRandom random(++KtoryRazLosuje + level);
    if (JakiStage == GameStageType::PirackiStatek_Areny) return RodzajPrzejscia::Teleport;
    // Compares by position in the enum, so reordering GameStageType changes the exits.
    if (JakiStage < GameStageType::PirackiStatek_Areny) return RodzajPrzejscia::Statek;
    return random.Range(0, 2) == 0 ? RodzajPrzejscia::Statek : RodzajPrzejscia::Teleport;
}
