/*
 * Runs tweens for a set time and checks the value they leave, alone and in sequences. A helper
 * starts linear tweens on one float of the fixture, so the value expected at a moment follows from
 * simple proportion. Tolerances cover the grain of the frames, while ends are compared exactly.
 */
#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "tests/support/Play.h"

namespace {

class Tweening : public testing::Test {
protected:
    Play play;
    Ref<Object> object = Object::Create("o");
    float value = 0;
    Tween To(float goal, float duration) { return Tweens::To(nullptr, value, goal, duration).SetEase(Ease::Linear); }
};

TEST_F(Tweening, ReadsItsStartAfterTheDelayAndEndsExactly) {
    int completed = 0;
    To(10, 0.5f).SetDelay(0.5f).OnComplete([&] { ++completed; });
    value = 4;
    play.Run(0.75f);
    // Halfway from 4 to 10 is 7; had the start been read at once, as 0, it would be 5.
    EXPECT_NEAR(value, 7, 0.25f);
    play.Run(0.5f);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(completed, 1);
}

TEST_F(Tweening, KilledOnesStandStillAndCompletedOnesJump) {
    int completed = 0;
    Tween a = To(10, 1).OnComplete([&] { ++completed; });
    play.Run(0.5f);
    a.Kill();
    float there = value;
    play.Run(0.2f);
    EXPECT_EQ(value, there);
    EXPECT_EQ(completed, 0);
    // Complete jumps to 20, and its callback starts the way back to 0, so a tween may be begun
    // from inside a callback.
    To(20, 1).OnComplete([&] { To(0, 0.1f); }).Complete();
    EXPECT_EQ(value, 20);
    play.Run(0.2f);
    EXPECT_EQ(value, 0);
}

TEST_F(Tweening, GoThereAndBackOnRealTimeWhileTheGameStands) {
    Time::SetScale(0);
    Tween endless = Tweens::MoveX(object, 2, 0.5f).SetEase(Ease::Linear).SetLoops(-1, LoopKind::ThereAndBack).SetRealTime();
    play.Run(0.75f);
    // One way of 0.5 s to 2, then half the way back, gives 1.
    EXPECT_NEAR(object->Position().x, 1, 0.1f);
    EXPECT_TRUE(endless.Active());
    DestroyNow(object);
    EXPECT_FALSE(endless.Active());
    play.Run(0.1f);
    EXPECT_TRUE(play.log.empty());
    Time::SetScale(1);
}

TEST_F(Tweening, PunchesLeaveNoTrace) {
    Tween punch = Tweens::PunchScale(object, {0.5f, 0.5f}, 0.6f);
    play.Run(0.1f);
    EXPECT_FALSE(object->LocalScale() == Vector3(1, 1, 1));
    punch.Kill();
    EXPECT_EQ(object->LocalScale(), Vector3(1, 1, 1));
    Tweens::ShakePosition(object, {1, 1}, 0.2f);
    play.Run(0.3f);
    EXPECT_EQ(object->Position(), Vector3());
}

TEST_F(Tweening, SequencesKeepTheirOrder) {
    std::vector<float> seen;
    TweenSequence sequence;
    sequence.Append(To(1, 0.2f)).AppendCall([&] { seen.push_back(value); }).AppendPause(0.2f).Append(To(5, 0.2f));
    sequence.OnComplete([&] { seen.push_back(value); });
    play.Run(0.35f);
    // The pause lasts from 0.2 to 0.4 s, so the value still rests at 1.
    EXPECT_EQ(value, 1);
    play.Run(0.35f);
    EXPECT_EQ(seen, (std::vector<float>{1, 5}));
}

TEST_F(Tweening, SequencesGoBackThroughTheirMembersAndLoseNoCall) {
    int calls = 0;
    TweenSequence sequence;
    sequence.Append(To(1, 0.2f)).AppendCall([&] { ++calls; }).Append(To(5, 0.2f));
    sequence.SetLoops(2, LoopKind::ThereAndBack);
    // One way takes 0.4 s: at 0.3 s the value is halfway from 1 to 5, at 0.6 s it is back at 1 and
    // has met the call again.
    play.Run(0.3f);
    EXPECT_NEAR(value, 3, 0.5f);
    play.Run(0.3f);
    EXPECT_NEAR(value, 1, 0.5f);
    EXPECT_EQ(calls, 2);
    play.Run(0.1f);
    EXPECT_NEAR(value, 0.5f, 0.2f);
    play.Run(0.2f);
    EXPECT_EQ(value, 0);

    // A frame over several rounds.
    calls = 0;
    TweenSequence endless;
    endless.Append(To(4, 0.1f)).AppendCall([&] { ++calls; });
    endless.SetLoops(-1);
    // Three rounds of 0.1 s and 0.02 s of the fourth: three calls, and a value near 0.8.
    play.Frame(0.32f);
    EXPECT_EQ(calls, 3);
    EXPECT_LT(value, 2);
}

}
