/*
 * Checks the walking machines in three ways: scenes that judge themselves and write a report, a
 * yard where the test drives by key, and walkers built in code with faulty legs. In the yard the
 * walkers' own counters tell how they got along: climbs, lost supports, recoveries and ignored
 * collision pairs. A recovery is complete when nothing is active or ignored any more, so those
 * counters are read after the foot has had time to get free.
 */
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"
#include "game/devtools/walkers/WalkerRuntimeCheck.h"
#include "tests/support/Play.h"

// Each test scene drives its walker by itself and leaves a report.
TEST(Walkers, PassTheirScenarios) {
    struct Case {
        const char* scene;
        // How many results the report must list, so a scenario that leaves out a check is noticed
        // even if it passes.
        size_t checks;
    };
    for (const Case& one : {Case{"SupportTilt", 7}, Case{"MechFlip", 8}, Case{"Outside360", 7}, Case{"Inside360", 7}}) {
        SCOPED_TRACE(one.scene);
        Play play(one.scene);
        const Ref<WalkerRuntimeCheck> check = play.FindA<WalkerRuntimeCheck>();
        // Waits for either verdict, so a failure ends the wait at once instead of after 60
        // seconds.
        EXPECT_TRUE(play.RunUntil([&] { return check->Status == "PASS" || check->Status == "FAIL"; }, 60));
        EXPECT_EQ(check->Status, "PASS");
        EXPECT_EQ(play.log, std::vector<std::string>());
        const std::string file = "WalkerLab_" + std::string(one.scene) + ".json";
        const JsonText report = JsonText::Parse(Files::Read(file), file, JsonText::Dialect::Strict);
        EXPECT_EQ(report.Top()["scenario"].AsString(), one.scene);
        EXPECT_TRUE(report.Top()["passed"].AsBool());
        EXPECT_EQ(report.Top()["results"].Size(), one.checks);
    }
}

namespace {

// The test yard with one of its walkers in hand, 0 to 2.
struct Yard : Play {
    // Tab hands the keys to the next walker: no press leaves the crab, one gives the mech, two the
    // crawler.
    explicit Yard(int number) : Play("Walkers") {
        for (int i = 0; i < number; ++i) Press(Key::Tab);
        Run(0.5f);
    }
    Ref<GroundWalker2D> crab = Find("Crab/Body")->Get<GroundWalker2D>(), mech = Find("Mech/Body")->Get<GroundWalker2D>();
    Ref<SurfaceWalker3602D> crawler = FindA<SurfaceWalker3602D>();
};

}

// Steps as high as their legs allow, loose stones, a lift and a tunnel; behind it the crawler goes on up the wall.
TEST(Walkers, CrossTheWholeCourse) {
    for (int number : {0, 1, 2}) {
        SCOPED_TRACE(number);
        Yard yard(number);
        const Ref<Body> body = number == 2 ? yard.crawler->Body() : (number == 0 ? yard.crab : yard.mech)->Body();
        yard.Hold(Key::D);
        EXPECT_TRUE(yard.RunUntil([&] { return body->Position().x > 23; }, 30));
        // Read at x 23, before the rest of the course; the larger error of the two walkers counts,
        // driven or not.
        EXPECT_LT(std::max(yard.crab->MaximumPinError(), yard.mech->MaximumPinError()), 0.05f);   // on firm ground planted feet stand still
        EXPECT_TRUE(yard.RunUntil([&] { return body->Position().x > 56.5f; }, 60)) << "it stands at " << body->Position().x;
        if (number == 2) {
            // The crawler's up direction points almost fully left, so it clings to a wall on its
            // right, more than 5 units up.
            EXPECT_TRUE(yard.RunUntil([&] { return yard.crawler->SurfaceUp().x < -0.9f && body->Position().y > 5; }, 5));
            continue;
        }
        const GroundWalker2D& walker = number == 0 ? *yard.crab : *yard.mech;
        EXPECT_GT(walker.ClimbStepCount(), 4);
        EXPECT_LT(walker.SupportLossCount(), 40);   // none drags its legs
        // Counts can't be negative, so a sum of 0 means that no recovery is running and no
        // collision is still switched off.
        EXPECT_EQ(walker.ActiveRecoveryCount() + walker.IgnoredPairCount(), 0);
        EXPECT_NEAR(body->Angle(), 0, 5);
        EXPECT_EQ(yard.log, std::vector<std::string>());
    }
}

// A foot locked into a cage leaves it at once, through its wall, or not at all; the others walk on as far as they can.
TEST(Walkers, FreeACaughtFoot) {
    struct Case {
        bool reset, passThrough, free;
    };
    // The first case allows both ways out and expects the reset alone, so the reset comes before
    // passing through. With neither allowed the foot stays caught.
    for (const Case& one : {Case{true, true, true}, Case{false, true, true}, Case{false, false, false}}) {
        SCOPED_TRACE(testing::Message() << one.reset << one.passThrough);
        Yard yard(0);
        GroundWalker2D& crab = *yard.crab;
        crab.allowSafeFootReset = one.reset;
        crab.allowFootObstacleIgnore = one.passThrough;
        const Vector2 foot = crab.GetFoot(0)->Body()->Position();
        Ref<Object> cage = Object::Create("Cage");
        cage->SetPosition(foot - Vector2(0, 0.12f));
        // An upside-down U, 0.6 wide and 0.4 high with walls 0.1 thick, open below. The foot's
        // middle lies 0.12 above its lower edge, inside the hollow of 0.4 by 0.3.
        cage->Add<PolygonCollider>()->SetPoints({{-0.3f, 0}, {-0.3f, 0.4f}, {0.3f, 0.4f}, {0.3f, 0}, {0.2f, 0}, {0.2f, 0.3f}, {-0.2f, 0.3f}, {-0.2f, 0}});
        yard.Hold(Key::D);
        yard.Run(2.5f);
        yard.Release(Key::D);
        // Without the key the walker comes to rest, so planted feet and finished recoveries can be
        // counted.
        yard.Run(2);
        EXPECT_GT(crab.RecoveryCount(), 0);
        EXPECT_EQ(crab.SafeFootResetCount() > 0, one.reset);
        EXPECT_EQ(crab.GhostRecoveryCount() > 0, !one.reset && one.passThrough);
        // Each passage through the wall must switch its collision on again, or the foot would go
        // on ignoring that obstacle.
        EXPECT_EQ(crab.RestoredPairCount(), crab.GhostRecoveryCount());
        EXPECT_EQ(crab.IgnoredPairCount(), 0);
        EXPECT_EQ(crab.IsFootPlanted(0), one.free);
        // A foot that can't get free keeps its recovery open, while the other three stay planted.
        EXPECT_EQ(crab.ActiveRecoveryCount(), one.free ? 0 : 1);
        EXPECT_GE(crab.PinnedCount(), 3);
    }
}

// A walker with faulty legs switches itself off and logs one complaint, rather than starting to
// walk.
TEST(Walkers, RefuseLegsThatCannotWalk) {
    struct Case {
        std::vector<int> feet, groups;   // a foot's number; -1: none
        const char* complaint;
    };
    // Each case breaks one rule: three feet, an empty second leg, foot 1 used twice, and groups of
    // three and one where two and two are needed.
    for (const Case& one : {Case{{0, 1, 2}, {0, 1, 0}, "Assign exactly 2 (mech) or 4 (crab) distinct feet."},
                            Case{{0, -1}, {0, 1}, "Missing foot reference at index 1"},
                            Case{{0, 1, 2, 1}, {0, 1, 0, 1}, "Duplicate foot reference."},
                            Case{{0, 1, 2, 3}, {0, 0, 0, 1}, "Each gait group must contain half of the assigned legs."}}) {
        Play play;
        const Ref<Object> all = Object::Create("Walker");
        // Kept inactive while the legs are filled in, so that the walker sees the finished list
        // when it wakes.
        all->SetActive(false);
        std::vector<Ref<GroundFoot2D>> feet;
        for (int i = 0; i < 4; ++i) feet.push_back(Object::Create("Foot", all)->Add<GroundFoot2D>());
        const Ref<GroundWalker2D> walker = Object::Create("Body", all)->Add<GroundWalker2D>();
        for (size_t i = 0; i < one.feet.size(); ++i) {
            GroundWalker2D::Leg& leg = walker->legs.emplace_back();
            if (one.feet[i] >= 0) leg.foot = feet[static_cast<size_t>(one.feet[i])];
            leg.gaitGroup = one.groups[i];
        }
        all->SetActive(true);
        play.Run(0.1f);
        EXPECT_FALSE(walker->Enabled() || walker->IsReady());
        ASSERT_EQ(play.log.size(), 1u);
        EXPECT_TRUE(play.LogHas("[Walker Lab] " + std::string(one.complaint))) << play.log[0];
    }
}
