/*
 * Leaves the motion scene to itself for twelve seconds, then expects at least three digs, three
 * landings and seven path agents less than 12 units from the captain.
 */
#include <gtest/gtest.h>

#include "engine/ai/PathAgent.h"
#include "engine/physics/Body.h"
#include "game/devtools/MotionShow.h"
#include "tests/support/Play.h"

TEST(MotionShowTest, TheCaptainFallsAndLandsAndTheSwarmFindsHim) {
    Play play("Motion");
    Ref<MotionShow> show = play.FindA<MotionShow>();
    ASSERT_TRUE(show);
    play.Run(12);
    play.Picture("Motion");
    EXPECT_GE(show->digs, 3);
    EXPECT_GE(show->landings, 3);
    int near = 0;
    for (const Ref<PathAgent>& agent : FindAll<PathAgent>()) near += Distance(agent->Position(), show->captain->Position()) < 12;
    EXPECT_GE(near, 7);
    EXPECT_TRUE(play.log.empty());
}
