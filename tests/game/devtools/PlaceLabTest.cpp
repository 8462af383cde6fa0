#include <gtest/gtest.h>

#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/save/DataCr.h"
#include "tests/support/Way.h"

// A seed, F5, and the captain stands there; the player's own game never hears of it.
TEST(PlaceLab, OpensAnyPlanetByItsSeed) {
    Play play("TestowanieMiejsc");
    Ref<PlaceDebuggerController> lab = play.FindA<PlaceDebuggerController>();
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    EXPECT_TRUE(DataCr::IsLocalSaveIsolated());
    lab->seed = 4711;
    lab->level = 9;
    lab->forceShape = true;   // a disc: between the rocks of an asteroid the lander can miss all ground
    play.Press(Key::F5);
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest() && Scenes::IsLoaded("Planeta"); }, 10)) << lab->status;
    play.Run(0.3f);
    play.Picture("lab");
    ASSERT_TRUE(StepOut(play));
    EXPECT_EQ(Place_Manager::instance->SeedPlanety, 4711);
    EXPECT_EQ(Place_Manager::instance->SeedWygladuPlanety, 4711);   // the same ground each time
    play.Picture("lab-landed");
    play.Press(Key::PageUp);   // and the next one
    ASSERT_TRUE(play.RunUntil([&] { return Place_Manager::instance && Place_Manager::instance->SeedPlanety == 4712 && lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    ASSERT_TRUE(StepOut(play));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
