#include <gtest/gtest.h>

#include "tests/support/Way.h"

static int About(const std::string& kind) {
    return static_cast<int>(std::ranges::count_if(MyFunction::Shared()->EnemyList, [&](const Ref<Object>& one) { return one && one->name.starts_with(kind); }));
}

// Whoever reaches the zone from which on they live anywhere meets them there, and some way off.
TEST(Residents, AreThereWhenTheCaptainComes) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    constexpr int ZoneOfMimics = 13;
    DataCr& store = *DataCr::instance;
    store.InstDataKlas->Level = store.InstDataKlas->OdblokowanyLevel = ZoneOfMimics;
    store.SaveInt(SavedKeys::LastZone, ZoneOfMimics);
    ASSERT_TRUE(GoToAPlanet(play));
    ASSERT_TRUE(StepOut(play));
    EXPECT_GT(About("Mimic"), 0);
    for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
        if (one && one->name.starts_with("Mimic")) EXPECT_GT(Distance(one->Position(), Captain()->Position()), 10);
    }
    GameMenager::instance->BtnKoniecGry();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    EXPECT_EQ(About("Mimic"), 0);
}
