/*
 * Builds the stage lists of 300 levels twice and checks that they repeat, that stages join up, and
 * where the shop stands.
 */
#include <gtest/gtest.h>

#include "game/places/stages/GameStageManager.h"
#include "tests/support/Play.h"

TEST(StageList, IsTheSameForALevelAndGoesOnWhereTheLastOneEnded) {
    Play play;
    GameStageManager& stages = *Assets::Find<GameStageManager>("Places/Stages");
    size_t empty = 0, withShop = 0;
    for (int level = 0; level < 300; ++level) {
        const std::vector<SetupStage> list = stages.GetGameStageList(level), again = stages.GetGameStageList(level);
        ASSERT_EQ(list.size(), again.size());
        size_t shops = 0;
        for (size_t i = 0; i < list.size(); ++i) {
            EXPECT_TRUE(list[i].StageType == again[i].StageType && list[i].Exit == again[i].Exit) << level;
            // A stage is entered the way the one before it was left; the first is entered by ship.
            EXPECT_EQ(list[i].Enter, i == 0 ? RodzajPrzejscia::Statek : list[i - 1].Exit) << level;
            if (list[i].StageType == GameStageType::KosmicznySklep) {
                ++shops;
                // The middle, rounded down: with 7 or 8 stages the shop is at index 3.
                EXPECT_EQ(i, (list.size() - 1) / 2) << level;
            }
        }
        // A list of one stage is exempt from this rule.
        if (list.size() > 1) EXPECT_EQ(list.back().Exit, RodzajPrzejscia::Statek) << level;
        EXPECT_EQ(shops, list.size() > 6 ? 1u : 0u) << level;
        empty += list.empty();
        withShop += shops;
    }
    EXPECT_GT(withShop, 30u);
    EXPECT_LT(empty, 20u);
}
