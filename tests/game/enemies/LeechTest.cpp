/*
 * Checks the leech boss from its route planning up to the whole fight. The planner is tried on
 * bare footprints, with no scene. The other tests share a fixture that starts the scene, finds the
 * leech and waits for its states: one follows a worm through breach and attachment to its next
 * wall, the other cuts worms at different segments and counts the links that live on.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/devtools/bosses/PirateLeechTestControls2D.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechDetached2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "tests/support/Play.h"

using namespace PirateLeechExteriorPath2D;

TEST(LeechWays, LeadRoundTheShip) {
    auto room = [](float x, float y, float width, float height) { return RoomFootprint({x, y}, {1, 0}, {0, 1}, {width / 2, height / 2}); };
    // The hull fills y -3 to 3 and the bay lies between x -9 and 9, so a straight line from (0,
    // -8) to (0, 6) cuts the hull and the route has to bend round an end.
    const Footprints ship{room(0, 0, 30, 6), room(-12, 6, 6, 6), room(12, 6, 6, 6)};   // a bay between two towers
    std::vector<Vector2> route;
    Vector2 from(0, -8);
    ASSERT_TRUE(TryPlan(ship, from, {0, 6}, 1.6f, route, 1));
    EXPECT_EQ(route.back(), Vector2(0, 6));
    EXPECT_GT(route.size(), 2u);
    for (Vector2 to : route) {
        // The plan asked for 1.6 of clearance and each leg is tested with 1.5, which leaves 0.1
        // for rounding.
        EXPECT_TRUE(LineClear(ship, from, to, 1.5f, 0.1f));
        from = to;
    }
    EXPECT_FALSE(TryPlan(ship, {0, -8}, {0, 0}, 1.6f, route, 1)) << "into a room";
    // The yard inside is 12 by 8, so its centre has room for a radius of 1; the plan fails because
    // no gap leads in.
    const Footprints ring{room(0, 5, 16, 2), room(0, -5, 16, 2), room(-7, 0, 2, 10), room(7, 0, 2, 10)};
    EXPECT_FALSE(TryPlan(ring, {0, -12}, {0, 0}, 1, route, 1)) << "into a closed yard";
    Vector2 out, way;
    // (0, 2) is inside the hull, 1 below its top and 5 above its bottom, so the shortest way out
    // is up.
    ASSERT_TRUE(TryProjectOutside(ship, {0, 2}, 1, out, way));
    EXPECT_FALSE(IsBlocked(ship, out, 1));
    EXPECT_GT(way.y, 0.9f);
}

class Leech : public testing::Test {
protected:
    using State = PirateLeechBoss2D::BossState;
    Play play{"Leech"};
    // Has to be declared after play, which it searches while the fixture is built.
    Ref<PirateLeechBoss2D> leech = play.FindA<PirateLeechBoss2D>();

    bool Reaches(State state, float seconds) {
        return play.RunUntil([&] { return leech && leech->State == state; }, seconds);
    }
};

TEST_F(Leech, DrillsItselfInLetsItsBroodOutAndGoesOnToAnotherWall) {
    leech->BeginApproach();
    ASSERT_TRUE(Reaches(State::Breach, 40));
    const Ref<Collider> wall = leech->TargetWall();
    EXPECT_LT(Distance(leech->object->Position().XY(), leech->DockPoint()), 2);
    leech->object->SetActive(false);                 // the map opens while it drills
    play.Run(1);
    leech->object->SetActive(true);
    EXPECT_TRUE(wall->object->Active());
    ASSERT_TRUE(Reaches(State::Attached, 3));
    EXPECT_FALSE(wall->object->Active());
    EXPECT_EQ(leech->LastBreachPanelCount, 3);
    EXPECT_TRUE(leech->SwarmHookActive());
    EXPECT_TRUE(play.RunUntil([&] { return leech->SpawnedSwarmCount == leech->swarmCount; }, 6));
    ASSERT_TRUE(Reaches(State::Approach, 20));
    EXPECT_NE(leech->TargetWall(), wall);
    EXPECT_FALSE(leech->SwarmHookActive());
    // gtest evaluates the streamed part only on failure, so log[0] is not touched while the log is
    // empty.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Shot through somewhere, both ends live if they are long enough.
TEST_F(Leech, LivesOnInBothHalves) {
    // The numbers fit eight segments with the head at 0: a shot at 5 leaves 1 to 4 behind the old
    // head, while 6 becomes a new head with 7 as its one link.
    struct { int shot; size_t front, rear; } cases[] = {{7, 6, 0}, {6, 5, 0}, {5, 4, 1}, {3, 2, 3}, {0, 0, 6}};   // links behind each head
    for (auto& [shot, front, rear] : cases) {
        play.FindA<PirateLeechTestControls2D>()->ResetScene();
        play.Run(0.5f);
        leech = PirateLeechBoss2D::ActiveWorms.back();
        Ref<PirateLeechBoss2D> grown;
        leech->FragmentCreated.Add([&](Ref<PirateLeechBoss2D> one) { grown = one; });
        // The first link's hit points size the blow for every case, so the head must not take more
        // than a link does.
        leech->DamageSegment(shot, leech->Chain().front()->HitPoints() - 1);
        EXPECT_FALSE(grown) << "one blow too few";
        leech->DamageSegment(shot, 1);
        play.Run(1);
        if (shot > 0) EXPECT_EQ(leech->Chain().size(), front) << shot;
        else EXPECT_FALSE(leech) << "without its head";
        EXPECT_EQ(grown ? grown->Chain().size() : 0, rear) << shot;
        if (grown) EXPECT_GT(grown->speed, 5.5f);
        play.Run(3);                                 // wrecks burst
        for (const Ref<PirateLeechDetached2D>& rest : FindAll<PirateLeechDetached2D>()) EXPECT_TRUE(rest->LivingBoss());
    }
    leech = PirateLeechBoss2D::ActiveWorms.back();
    // The last worm is fetched anew each time, since a killed one leaves the list; the loop ends
    // only when none is left.
    while (!PirateLeechBoss2D::ActiveWorms.empty()) {
        PirateLeechBoss2D::ActiveWorms.back()->KillBoss();
        play.Run(3);
    }
    EXPECT_TRUE(FindAll<PirateLeechPart2D>().empty()) << "nothing is left over";
}
