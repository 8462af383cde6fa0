/*
 * Checks how time drives frames, physics steps, delayed calls and scene loads. A component on one
 * object counts what reaches it, and the fixture gives each test a new pair of them inside a
 * running Play. The tests push time on with Run or Frame and compare counters before and after, so
 * the order of those calls matters. Time scale and the background budget are static settings that
 * a test changes for the whole engine.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "engine/time/NeverBack.h"
#include "tests/support/Play.h"

// Counts what time does to it.
class Clockwork : public Component {
public:
    int frames = 0, steps = 0, calls = 0, changes = 0;
    float stepDelta = 0, stepNow = 0;
    bool ringsFromStep = false;

    void Update() { ++frames; }
    void PhysicsStep() {
        ++steps;
        stepDelta = Time::Delta();
        stepNow = Time::Now();
        if (ringsFromStep) CallLater("Ring", 0.001f);
        // Dropped after one call, so a frame with several steps books just one Ring.
        ringsFromStep = false;
    }
    void Ring() { ++calls; }
    void OnChildrenChanged() { ++changes; }
};
// CallLater is given its target as text, so the name listed here must stay that of the method.
DESCRIBE(Clockwork, Ring)

namespace {

class Clocks : public testing::Test {
protected:
    // Comes first, so it is built before the object and outlives the two references below.
    Play play;
    Ref<Object> object = Object::Create("clock");
    Ref<Clockwork> clock = object->Add<Clockwork>();
};

}

TEST(DeviceClock, NeverGoesBackThoughSomebodySetsItBack) {
    constexpr int64_t Hour = 3600;
    struct Glance {
        int64_t shown, passed;
    };
    NeverBack clock;
    // A clock set back holds the reading still: at 8 h shown it stays at 10 h + 5, and 7 seconds
    // later it gives 10 h + 12. Once the shown time is ahead again, as at 15 h, it is taken as it
    // stands.
    for (auto [shown, passed] : {Glance{10 * Hour, 10 * Hour}, {10 * Hour + 5, 10 * Hour + 5},
                                 {8 * Hour, 10 * Hour + 5}, {8 * Hour + 7, 10 * Hour + 12},   // two hours back, and it goes on
                                 {7 * Hour, 10 * Hour + 12}, {7 * Hour + 1, 10 * Hour + 13},
                                 {15 * Hour, 15 * Hour}, {15 * Hour + 1, 15 * Hour + 1}}) {   // the computer slept
        EXPECT_EQ(clock.Read(shown), passed) << shown;
    }
}

// The game's own slow motion and pause shorten the steps along with the scale.
TEST_F(Clocks, ScaledTimeRunsAtItsScale) {
    for (float scale : {1.0f, 0.5f, 0.01f, 0.001f}) {
        Time::SetScale(scale);
        // At scale 0.5 a step is 0.01 s, and the half second of game time holds 50 of them, as
        // many as at full speed.
        Time::SetFixedStep(Time::BaseFixedStep * scale);
        Time::SetLargestDelta(Time::BaseLargestDelta * scale);
        double before = Time::NowExact();
        int steps = clock->steps;
        play.Run(1);
        EXPECT_NEAR(Time::NowExact() - before, scale, scale * 0.001) << scale;
        EXPECT_NEAR(clock->steps - steps, 50, 1) << scale;
    }
}

TEST_F(Clocks, ALongFrameCountsAsAThirdOfASecondAndAStandstillStillHasFrames) {
    double before = Time::NowExact();
    play.Frame(5);
    EXPECT_NEAR(Time::NowExact() - before, 0.3333333, 1e-6);
    EXPECT_EQ(clock->stepDelta, 0.02f);
    EXPECT_LE(clock->stepNow, Time::Now());
    Time::SetScale(0);
    int frames = clock->frames, steps = clock->steps;
    play.Run(1);
    EXPECT_EQ(clock->frames, frames + 60);
    EXPECT_EQ(clock->steps, steps);
}

TEST_F(Clocks, DelayedCallsSurviveSwitchingOffAndDriftNot) {
    clock->CallLater("Ring", 0.1f, 0.1f);
    clock->CallLater("Ring", 0.1f, 0.1f);   // a second one beside the first
    object->SetActive(false);
    play.Run(0.95f);
    // Each fires at 0.1, 0.2 and so on up to 0.9 s, nine times, and the two make 18. At 1.25 s
    // each has fired 12 times, hence 24 below.
    EXPECT_EQ(clock->calls, 18);
    play.Frame(0.3f);                       // made up in one long frame
    EXPECT_EQ(clock->calls, 24);
    clock->CancelCalls("Ring");
    EXPECT_FALSE(clock->CallPending());
}

TEST_F(Clocks, AShortDelayFromAPhysicsStepWaitsForTheNextFrame) {
    clock->ringsFromStep = true;
    while (clock->ringsFromStep) play.Frame();
    EXPECT_EQ(clock->calls, 0);
    play.Frame();
    EXPECT_EQ(clock->calls, 1);
}

TEST_F(Clocks, ParentsHearOfEveryChangeAmongTheirChildren) {
    Ref<Object> child = Object::Create("child", object);
    EXPECT_EQ(clock->changes, 1);
    Copy(child, object);
    EXPECT_EQ(clock->changes, 2);
    child->SetParent(nullptr);
    EXPECT_EQ(clock->changes, 3);
    DestroyNow(object->Child(0));
    EXPECT_EQ(clock->changes, 4);
}

// A window that is asked for and dropped again leaves the way free for the next.
TEST_F(Clocks, ACancelledLoadBlocksNoLaterOne) {
    Scene* scene = Scenes::Active();
    EXPECT_FALSE(Scenes::Load("there is none"));
    play.log.clear();
    auto held = Scenes::Load("Controls", LoadMode::OnTop);
    ASSERT_TRUE(held);
    held->allowActivation = false;
    play.Run(0.1f);
    EXPECT_EQ(held->Progress(), 0.9f);
    EXPECT_FALSE(Scenes::IsLoaded("Controls"));
    held->Cancel();
    std::string order;
    auto next = Scenes::Load("Scenes/Controls", LoadMode::OnTop);
    // The listener refers to the local order and must be removed before that goes out of scope.
    auto token = Scenes::loaded.Add([&](Scene* loaded, LoadMode) { order += loaded->name; });
    next->completed.Add([&](Scene*) { order += ", caller"; });
    play.Frame();
    Scenes::loaded.Remove(token);
    EXPECT_EQ(order, "Controls, caller");
    EXPECT_EQ(Scenes::Loaded().back()->name, "Controls");
    EXPECT_EQ(Scenes::Active(), scene);
    Scenes::Unload("Controls");
    EXPECT_FALSE(Scenes::IsLoaded("Controls"));
}

// What nobody waits for costs no frame more than its share.
TEST_F(Clocks, ABackgroundLoadShowsHowFarItIs) {
    Background::mostPerFrame = 0;   // one piece a frame
    auto load = Scenes::LoadInBackground("Controls", LoadMode::OnTop);
    load->allowActivation = false;
    Task<Ref<Object>> missing = Background::Template("there is none");
    std::vector<float> progress;
    // Notes the progress at each look and stops at 0.9, where a load without leave to activate
    // waits.
    EXPECT_TRUE(play.RunUntil([&] { return progress.emplace_back(load->Progress()) == 0.9f; }));
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.front(), 0);
    play.Run(0.1f);
    EXPECT_TRUE(missing.Done() && !missing.Result());
    EXPECT_FALSE(Scenes::IsLoaded("Controls"));
    load->allowActivation = true;
    play.Frame();
    EXPECT_TRUE(Scenes::IsLoaded("Controls"));
    // Static, so the limit would otherwise stay for later tests.
    Background::mostPerFrame = Infinity;
}
