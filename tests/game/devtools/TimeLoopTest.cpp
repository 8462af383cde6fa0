/*
 * Plays the time loop scene by touch: a drag makes the hero jump, a tap sets him walking or stops
 * him. The fixture loads the scene and waits until he stands on the ground, and the tests then
 * read his contacts to learn whether he is on ground, wall or ceiling. A new run brings a new
 * hero, so Find() must be called again after NextRun().
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/render/LineRenderer.h"
#include "game/devtools/timeloop/Player.h"
#include "game/devtools/timeloop/PlayerPhysics.h"
#include "game/devtools/timeloop/Sterowanie.h"
#include "game/devtools/timeloop/TimeLoopManager.h"
#include "game/devtools/timeloop/Trajectory.h"
#include "tests/support/Play.h"

using namespace PlayerSkrypt;

class TimeLoop : public testing::Test {
protected:
    static constexpr Vector2 Thumb{640, 300};
    Play play{"TimeLoop"};
    Ref<Player> hero;
    Ref<PlayerPhysics> contacts;

    void SetUp() override { Find(); }
    void Find() {
        // The hero is assigned inside the condition, so he is looked up again at each check. A
        // failed assertion leaves Find() before `contacts` is set.
        ASSERT_TRUE(play.RunUntil([&] { return (hero = play.Find("Hero")->Get<Player>()) && hero->PlayerPhysicsSkr->mOnGround; }, 3));
        contacts = hero->PlayerPhysicsSkr;
        play.Run(0.3f);
    }
    Vector2 Place() const { return hero->object->Position().XY(); }
};

TEST_F(TimeLoop, HeLandsWhereTheArcEnds) {
    Ref<Trajectory> arc = hero->object->GetBelow<Trajectory>(true);
    play.Drag(Thumb, Thumb + Vector2(70, 110), 0.3f);
    ASSERT_TRUE(play.RunUntil([&] { return !contacts->mOnGround; }, 1));
    // Read after he has left the ground, so it is the arc of this jump; its last point is where he
    // should land.
    const Vector2 end = arc->object->Get<LineRenderer>()->points.back().XY();
    ASSERT_TRUE(play.RunUntil([&] { return contacts->mOnGround; }, 5));
    EXPECT_NEAR(Place().x, end.x, 1);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST_F(TimeLoop, ATapStartsAndStopsHim) {
    const float from = Place().x;
    play.Tap(Thumb);
    play.Run(1);
    EXPECT_GT(Place().x, from + 1);
    play.Tap(Thumb);
    play.Run(0.5f);
    EXPECT_NEAR(hero->Rig->Velocity().x, 0, 0.1f);
    // Taps must leave time running at its normal speed.
    EXPECT_FLOAT_EQ(Time::Scale(), 1);
}

TEST_F(TimeLoop, HeClimbsOverWallsAndHangsFromCeilings) {
    play.Drag(Thumb, Thumb + Vector2(-60, 120), 0.3f);
    ASSERT_TRUE(play.RunUntil([&] { return contacts->mOnWall; }, 3));
    // Up to four short swipes carry him up the wall; the loop ends as soon as he stands.
    for (int swipes = 0; swipes < 4 && !contacts->mOnGround; ++swipes) {
        play.Drag(Thumb, Thumb + Vector2(-8, 30), 0.1f);
        play.Run(0.8f);
    }
    EXPECT_TRUE(contacts->mOnGround);
    EXPECT_GT(Place().y, 9) << "on top of it";
    hero->Rig->SetPosition({6, 5});                  // onto the floor that lets him pass from below
    play.Run(1);
    EXPECT_NEAR(Place().y, 4.4f, 0.2f);
    play.Drag(Thumb, Thumb + Vector2(20, 180), 0.3f);
    EXPECT_TRUE(play.RunUntil([&] { return contacts->NaSuficie; }, 3));
    play.Drag(Thumb, Thumb + Vector2(-80, 10), 0.3f);
    play.Run(0.5f);
    EXPECT_FALSE(contacts->NaSuficie);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST_F(TimeLoop, EarlierRunsPlayBesideTheNewOne) {
    hero->Rig->SetPosition({6, 5});                  // below a ceiling, to which he jumps
    play.Run(1);
    play.Drag(Thumb, Thumb + Vector2(20, 180), 0.3f);
    // The loop's own clock ties the runs together: if he jumped at 2.0, `then` is his place at
    // 3.5, and the clone is compared once the new run reaches 3.5.
    const float jumped = TimeLoopManager::instance->Seconds();
    play.Run(1.5f);
    const Vector2 then = Place();
    TimeLoopManager::instance->NextRun();
    play.Run(0.1f);
    // The hero of the new run; the former one's path is now the clone's.
    Find();
    ASSERT_EQ(TimeLoopManager::instance->ZspamowaneZajace.size(), 1u);
    const Ref<Player> clone = TimeLoopManager::instance->ZspamowaneZajace[0];
    ASSERT_TRUE(play.RunUntil([&] { return TimeLoopManager::instance->Seconds() >= jumped + 1.5f; }, 5));
    EXPECT_LT(Distance(clone->object->Position().XY(), then), 1);
    EXPECT_TRUE(clone->PlayerPhysicsSkr->NaSuficie);
    EXPECT_GT(Distance(clone->object->Position().XY(), Place()), 3) << "nobody moves him";
}
