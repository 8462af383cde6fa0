/*
 * Follows the drilling machine through its attack: it hears him move, shows its way, strikes and
 * lies stuck. The tests read its state from the animation's name and from the line renderer of its
 * "Way" child, and they make it attack by shifting him with GoesOn. What is checked is who gets
 * hit, how long the warning lasts by direction, and that nothing of a broken-off attack survives
 * the pool. The last test lifts him out of its reach.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/TriggerDamage.h"
#include "game/common/OnLayer.h"
#include "tests/support/Way.h"

// A pirate in a drilling machine.

static Ref<Object> Call(Vector2 away) { return Pools::Get("P").Take(Templates::Find("Enemies/Drill"), Captain()->Position() + Vector3(away)); }
static std::string_view Does(const Ref<Object>& drill) { return drill->GetBelow<Animator>(true)->Current().name; }
static bool ShowsItsWay(const Ref<Object>& drill) { return drill->FindChild("Way")->Get<LineRenderer>()->Enabled(); }

// It hears him go on.
static void GoesOn(Play& play, float by) {
    // The short wait lets it take in his old place first, so the jump afterwards is a movement.
    play.Run(0.2f);
    Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(by, 0));
}

// Through the rock: who stays is hit, once; who steps along his tunnel while it warns isn't. Then it lies where he can shoot it.
TEST(Drills, HitWhoStaysWhereTheirWayWasShown) {
    for (bool stays : {true, false}) {
        SCOPED_TRACE(stays);
        Play play;
        ASSERT_TRUE(HideInARock(play));
        const Ref<Life> life = Captain()->Get<Life>();
        const Vector2 tunnel = Captain()->Position().XY();
        const Ref<Object> drill = Call({14, -10});
        play.Run(4);
        EXPECT_FALSE(ShowsItsWay(drill));
        GoesOn(play, 2.5f);
        ASSERT_TRUE(play.RunUntil([&] { return ShowsItsWay(drill); }, 8));
        play.Picture(stays ? "drill-warns" : "drill-misses");
        // While it warns it must still be inside the rock.
        EXPECT_TRUE(Physics::OverlapPoint(drill->Position().XY(), ContactFilter(OnLayer::Walls, false)));
        // He steps away from the side it comes from: if the drill is to his right, 3 to the left.
        const float aside = drill->Position().x > tunnel.x ? -3.0f : 3.0f;
        play.Run(0.9f);
        EXPECT_EQ(life->LifeT, 30);
        if (!stays) Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(aside, 0));
        ASSERT_TRUE(play.RunUntil([&] { return Does(drill) == "Stuck"; }, 2));
        EXPECT_EQ(life->LifeT, stays ? 30 - drill->FindChild("Side/Look/Bite")->Get<OnTriggerDamage>()->Damage : 30);
        play.Run(1);
        play.Picture(stays ? "drill-stuck" : "drill-missed");
        // The line meets walls as well as enemies, so the drill has to be the first thing on it:
        // no rock between them.
        const RayHit seen = Physics::LineAs(OnLayer::Shots, Captain()->Position().XY(), drill->Position().XY(), LayerMask(OnLayer::Walls.bits | 1u << OnLayer::Enemies));
        EXPECT_TRUE(seen && seen.collider->object == drill.get());
    }
}

// Across his tunnel one step is enough; along it he must run, so it warns longer.
TEST(Drills, WarnLongerWhereHeMustRun) {
    for (const bool along : {false, true}) {
        SCOPED_TRACE(along);
        Play play;
        ASSERT_TRUE(HideInARock(play));
        const Ref<Object> drill = Call({5, -5});
        play.Run(4);
        GoesOn(play, 2.5f);
        ASSERT_TRUE(play.RunUntil([&] {
            // It is held 5.5 from him until it warns, at one of two angles. After that it is left
            // alone, so the time to "Strike" is its own.
            drill->Get<Body>()->SetPosition(Captain()->Position().XY() + Direction(along ? -50.0f : -80.0f) * 5.5f);
            return ShowsItsWay(drill);
        }, 15));
        const float since = Time::Now();
        play.Run(0.5f);
        play.Picture(along ? "drill-along" : "drill-across");
        ASSERT_TRUE(play.RunUntil([&] { return Does(drill) == "Strike"; }, 3));
        EXPECT_NEAR(Time::Now() - since, along ? 1.5f : 1.0f, 0.1f);
    }
}

// It comes out of its pool as if nobody had ever met it, whatever it did when it died.
TEST(Drills, ComeAnew) {
    Play play;
    ASSERT_TRUE(HideInARock(play));
    Ref<Object> drill = Call({14, -10});
    // Noted while it is new, since an attack may change what it collides with.
    const LayerMask meets = drill->Get<Collider>()->Meets();
    float on = 3;
    for (const char* when : {"WindUp", "Strike", "Stuck"}) {
        SCOPED_TRACE(when);
        // The sign flips each round, so he moves by -3, 3 and -3 and stays in his tunnel.
        GoesOn(play, on = -on);
        ASSERT_TRUE(play.RunUntil([&] { return Does(drill) == when; }, 12));
        Captain()->Get<Life>()->LifeT = 30;
        // It is killed in the middle of the state just reached, so each round leaves something
        // else to be cleaned up.
        drill->Get<DeathEffectManager>()->TestDeath();
        play.Run(0.2f);
        ASSERT_FALSE(drill->Active());
        const Ref<Object> next = Call({14, -10});
        ASSERT_EQ(next, drill);
        play.Run(0.1f);
        EXPECT_FALSE(ShowsItsWay(drill));
        EXPECT_FALSE(drill->FindChild("Side/Look/Bite")->Active());
        EXPECT_EQ(drill->Get<Collider>()->Meets().bits, meets.bits);
        EXPECT_EQ(drill->Get<Body>()->gravityScale, 0);
        EXPECT_FALSE(drill->Get<Body>()->freezeX);
    }
}

// High above the ground he is safe from it, and it doesn't hang about in the picture.
TEST(Drills, LeaveWhoFliesHigh) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 sky = Captain()->Position() + Vector3(0, 14);
    const auto hovers = [&] { Captain()->Get<Body>()->SetPosition(sky.XY()); };
    hovers();
    const Ref<Object> drill = Call({6, -6});
    ASSERT_TRUE(play.RunUntil([&] {
        // He is lifted again each time the condition is asked, or he would sink towards the drill.
        hovers();
        EXPECT_FALSE(ShowsItsWay(drill));
        return !MyFunction::Shared()->CzyWKamerze(drill->Position());
    }, 8));
}
