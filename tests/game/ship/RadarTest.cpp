#include <gtest/gtest.h>

#include "engine/animation/Feedback.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/ProgressBar.h"
#include "game/flow/values/Values.h"
#include "game/save/Actions.h"
#include "game/ship/rooms/Radar.h"
#include "tests/support/Way.h"

TEST(Radar, ShowsTheTimeLeftAndCallsToTheDefenceOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    int& left = Assets::Find<Int_Var>("Values/AttackCountdown")->Value;
    left = 60;   // of 240
    const Ref<Radar> radar = Copy(Templates::Find("Ship/Radar")->FindChild("Radar"))->Get<Radar>();
    EXPECT_NEAR(radar->progressBar->Shown(), 0.75f, 0.01f);
    int calls = 0;
    const auto listener = Actions::AlarmBroncieStatku.Add([&calls] { ++calls; });
    left = 5;
    play.Run(3.5f);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(radar->FeedbackGdyJestJuzBlisko->IsPlaying());
    EXPECT_GT(radar->progressBar->Shown(), 0.95f);
    left = 200;
    play.Run(1.1f);
    EXPECT_FALSE(radar->FeedbackGdyJestJuzBlisko->IsPlaying());
    Actions::AlarmBroncieStatku.Remove(listener);
}
