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
    lab->seed = 4707;   // an asteroid all of whose ledges lie beside a chasm
    lab->level = 9;
    play.Press(Key::F5);
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest() && Scenes::IsLoaded("Planeta"); }, 10)) << lab->status;
    play.Run(0.3f);
    play.Picture("lab");
    ASSERT_TRUE(StepOut(play));
    EXPECT_EQ(Place_Manager::instance->SeedPlanety, 4707);
    EXPECT_EQ(Place_Manager::instance->SeedWygladuPlanety, 4707);   // the same ground each time
    play.Picture("lab-landed");
    play.Press(Key::PageUp);   // and the next one
    ASSERT_TRUE(play.RunUntil([&] { return Place_Manager::instance && Place_Manager::instance->SeedPlanety == 4708 && lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    ASSERT_TRUE(StepOut(play));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
