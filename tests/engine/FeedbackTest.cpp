/*
 * Plays effects, bends time and swings springs, and looks at the state after a given stretch of
 * frames. A FeedbackPlayer runs the feedbacks that sit on its own object, so the tests add those
 * to the shared object first and the player last. The time scale is global: tests that change it
 * set it back or let their TimeHolds end with their scope.
 */
#include <gtest/gtest.h>

#include "engine/animation/Feedback.h"
#include "engine/animation/Spring.h"
#include "engine/time/TimeScale.h"
#include "tests/support/Play.h"

namespace {

class Feedbacks : public testing::Test {
protected:
    Play play;
    // Members are built in this order and destroyed in reverse, so the object is created after
    // play and let go before it.
    Ref<Object> object = Object::Create("effect");
};

TEST_F(Feedbacks, PlayToTheirEndWhileTheGameStandsStillAndBringBackWhatWas) {
    object->Add<SetActiveFeedback>();   // nothing to switch
    Ref<Object> lamp = Object::Create("lamp");
    Ref<SetActiveFeedback> off = object->Add<SetActiveFeedback>();
    off->target = lamp;
    off->on = false;
    off->delay = 0.2f;
    Ref<PoseFeedback> grow = object->Add<PoseFeedback>();
    grow->kind = PoseFeedback::Kind::ScaleTo;
    grow->amount = {3, 3, 1};
    grow->duration = 0.5f;
    grow->realTime = true;
    Ref<FeedbackPlayer> player = object->Add<FeedbackPlayer>();
    player->realTime = true;
    int ends = 0;
    player->finished.Add([&] { ++ends; });
    // Feedbacks run side by side: the longest counts, 0.5, and not the sum with the delay of 0.2.
    EXPECT_FLOAT_EQ(player->Duration(), 0.5f);

    // Game time stands still from here, so the delay and the growth have to pass in real time.
    // After 0.1 s the lamp still waits for its 0.2 s; after 0.6 s both are through.
    TimeScale::SetNow(0);
    player->Play();
    play.Run(0.1f);
    EXPECT_TRUE(lamp->Active());
    EXPECT_TRUE(player->IsPlaying());
    play.Run(0.5f);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(lamp->Active());
    EXPECT_FLOAT_EQ(object->LocalScale().x, 3);
    player->Restore();
    EXPECT_TRUE(lamp->Active());
    EXPECT_FLOAT_EQ(object->LocalScale().x, 1);
    // The feedback without a target leaves a note here and doesn't keep the others from playing.
    EXPECT_FALSE(play.log.empty());
    TimeScale::SetNow(1);
}

// An enemy's muzzle glows before each of its shots, and a new enemy made of an old one doesn't begin with a glow.
TEST_F(Feedbacks, WhatIsSwitchedOnForAWhileGoesOff) {
    Ref<Object> glow = Object::Create("glow", object);
    glow->SetActive(false);
    Ref<SetActiveFeedback> on = object->Add<SetActiveFeedback>();
    on->target = glow;
    on->duration = 0.3f;
    Ref<FeedbackPlayer> player = object->Add<FeedbackPlayer>();
    // Played twice, since the second shot lights up only if the first one put the glow out. The
    // 0.3 s end within the run of 0.4 s.
    for (int shot = 0; shot < 2; ++shot) {
        player->Play();
        EXPECT_TRUE(glow->Active());
        play.Run(0.4f);
        EXPECT_FALSE(glow->Active());
    }
    player->Play();
    // Switched off in the middle of the glow, which must not be left on when the object returns.
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_FALSE(glow->Active());
}

TEST_F(Feedbacks, TheTimeScaleArrivesExactlyAlsoFromAStandstill) {
    // From 0 to 0.3 the move starts at a standstill, so it can't be paced by scaled time. The
    // comparison is exact: coming close to the goal is not enough.
    for (float goal : {0.001f, 0.0f, 0.3f, 1.0f}) {
        TimeScale::MoveTo(goal);
        play.Run(0.06f);
        EXPECT_EQ(Time::Scale(), goal);
        EXPECT_FALSE(TimeScale::Moving());
    }
    // A window that sets the scale itself stays undisturbed.
    Time::SetScale(0.005f);
    play.Run(0.1f);
    EXPECT_EQ(Time::Scale(), 0.005f);
    TimeScale::Reset();
    play.Run(0.1f);
    EXPECT_EQ(Time::Scale(), 1);
}

// Windows open and close in any order, whatever slow motion does behind them.
TEST_F(Feedbacks, TheSlowestHoldCountsAndThenTheGamesOwnPace) {
    TimeScale::SetNow(0.8f);
    TimeHold settings;
    {
        TimeHold pause;
        // Never ended by hand: this hold goes with its scope, and the one of 0 remains.
        pause.Begin(0.1f);
        settings.Begin(0);
    }
    EXPECT_EQ(Time::Scale(), 0);
    // The move goes on behind the hold and shows once that is gone.
    TimeScale::MoveTo(0.3f);
    play.Run(0.1f);
    EXPECT_EQ(Time::Scale(), 0);
    settings.End();
    // A second End changes nothing.
    settings.End();
    EXPECT_FLOAT_EQ(Time::Scale(), 0.3f);
    TimeScale::SetNow(1);
}

TEST_F(Feedbacks, BehindWindowsThatStayOpenTheGameSoonStandsStill) {
    TimeHold next;
    {
        TimeHold window;
        window.Begin(0.005f);
        // The slow hold lasts at least 4 s, and by 6 s it has become a standstill. A hold that
        // begins before the last one ends inherits that; one that begins after a gap starts afresh
        // at its own 0.01.
        play.Run(4);
        EXPECT_FLOAT_EQ(Time::Scale(), 0.005f);
        play.Run(2);
        EXPECT_EQ(Time::Scale(), 0);
        next.Begin(0.01f);
    }
    EXPECT_EQ(Time::Scale(), 0);
    next.End();
    EXPECT_EQ(Time::Scale(), 1);
    next.Begin(0.01f);
    play.Run(1);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.01f);
}

TEST_F(Feedbacks, SpringsFollowTheShorterWayRoundAndComeToRest) {
    Ref<Object> leader = Object::Create("leader");
    leader->SetAngle(170);
    object->SetAngle(170);
    Ref<SpringPose> spring = object->Add<SpringPose>();
    spring->part = SpringPose::Part::Rotation;
    spring->target = leader;
    spring->OnEnable();
    leader->SetAngle(-170);
    // From 170 to -170 it is 20 degrees across 180, but 340 the other way. Both ends lie 10 from
    // 180, so the limit of 25 leaves room to overshoot and rules out the long way.
    for (int i = 0; i < 120; ++i) {
        play.Frame();
        EXPECT_LT(std::fabs(DeltaAngle(180, object->Angle())), 25);
    }
    EXPECT_NEAR(DeltaAngle(object->Angle(), -170), 0, 0.5f);
    spring->Bump({0, 0, 400});
    play.Run(0.05f);
    EXPECT_GT(std::fabs(DeltaAngle(object->Angle(), -170)), 3);
    play.Run(3);
    EXPECT_NEAR(DeltaAngle(object->Angle(), -170), 0, 0.5f);
}

}
