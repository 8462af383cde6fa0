/*
 * Puts ground enemies where rock keeps them from the captain and checks that they vanish into the
 * ground, announce themselves with a sign and come up near him. Being in the ground is read from
 * the body: it isn't simulated then. The helpers take enemies from the pool "P", so the last test
 * can give one back halfway and see whether the same object returns whole. The other tests cover
 * when burrowing must not happen: during a fight, in plain sight or while he flies high.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/SkeletonRenderer.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/OnLayer.h"
#include "tests/support/Way.h"

// Crawlers and jellies go into the ground and come up where he is.

static constexpr const char* Kinds[] = {"Enemies/Robal", "Enemies/RobalPlujacy", "Enemies/Zelek", "Enemies/Zelek3"};

static Ref<Object> Call(const char* kind, Vector2 away) { return Pools::Get("P").Take(Templates::Find(kind), Captain()->Position() + Vector3(away)); }
static bool IsInTheGround(const Ref<Object>& one) { return !one->Get<Body>()->Simulated(); }
// Hollows out a place for the enemy and returns its offset. As an argument of Call it runs first,
// so the room is open before the enemy is put there.
static Vector2 BehindRock() {
    constexpr Vector2 Below{-6, -6};
    Hollow::OpenAround(Captain()->Position() + Vector3(Below), 0.1f);
    return Below;
}
static int Signs() {
    int count = 0;
    for (const char* sign : {"Particles/GroundCracks", "Particles/Ooze"}) count += Pools::Get("Part").Count(Templates::Find(sign));
    return count;
}

TEST(Burrowing, BringsThemToWhoIsBehindRock) {
    for (const char* kind : Kinds) {
        SCOPED_TRACE(kind);
        // "Enemies/" has eight characters, so "Enemies/Robal" gives "Robal" for the names of the
        // pictures.
        const std::string name = std::string(kind).substr(8);
        Play play;
        ASSERT_TRUE(HideInARock(play));
        const Ref<Life> life = Captain()->Get<Life>();
        const Ref<Object> enemy = Call(kind, BehindRock());
        play.Run(4);
        EXPECT_FALSE(IsInTheGround(enemy));
        ASSERT_TRUE(play.RunUntil([&] { return IsInTheGround(enemy); }, 5));
        EXPECT_FALSE(enemy->FindChild("Side/Look")->Get<SkeletonRenderer>()->Enabled());
        ASSERT_TRUE(play.RunUntil([] { return Signs() > 0; }, 3));
        play.Run(0.9f);
        play.Picture("burrows-" + name + "-sign");
        ASSERT_TRUE(IsInTheGround(enemy));
        ASSERT_TRUE(play.RunUntil([&] { return !IsInTheGround(enemy); }, 1));
        play.Run(0.2f);
        play.Picture("burrows-" + name + "-out");
        play.Run(0.2f);
        const Vector2 him = Captain()->Position().XY(), here = enemy->Position().XY();
        EXPECT_LT(Distance(him, here), 6.5f);
        EXPECT_GT(Distance(him, here), 2);
        // A ray from him to the enemy must meet no wall, or it would have come up behind rock
        // again.
        EXPECT_FALSE(Physics::Ray(him, here - him, Distance(him, here), ContactFilter(OnLayer::Walls, false)));
        EXPECT_EQ(life->LifeT, 30);
        EXPECT_TRUE(enemy->FindChild("Side/Look")->Get<SkeletonRenderer>()->Enabled());
        EXPECT_TRUE(play.RunUntil([&] { return enemy->Get<Life>()->LifeT < enemy->Get<Life>()->Full(); }, 3));   // he shoots at it
    }
}

// In the middle of a fight nobody comes on top of it.
TEST(Burrowing, WaitsUntilItIsQuietAroundHim) {
    Play play;
    ASSERT_TRUE(HideInARock(play));
    std::vector<Ref<Object>> others;
    for (float aside : {-4.0f, 3.0f, 5.0f}) others.push_back(Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(aside, 0)));
    // With this much life they outlast the shots at them, so the fight goes on until they are
    // destroyed below.
    for (const Ref<Object>& one : others) one->Get<Life>()->LifeMax = one->Get<Life>()->LifeT = 100000;
    const Ref<Object> enemy = Call("Enemies/Robal", BehindRock());
    EXPECT_FALSE(play.RunUntil([&] { return IsInTheGround(enemy); }, 9));
    for (const Ref<Object>& one : others) Destroy(one);
    EXPECT_TRUE(play.RunUntil([&] { return IsInTheGround(enemy); }, 3));
}

// Who can see him has no reason to; neither has anybody while he flies high.
TEST(Burrowing, IsForThoseWhoFindNoWay) {
    for (bool flies : {false, true}) {
        SCOPED_TRACE(flies);
        Play play;
        ASSERT_TRUE(flies ? BeginOnACalmPlanet(play) : HideInARock(play));
        Captain()->Get<Life>()->LifeMax = Captain()->Get<Life>()->LifeT = 1000;
        const Vector3 stays = Captain()->Position() + Vector3(0, flies ? 9 : 0);
        const Ref<Object> enemy = Call("Enemies/Zelek", flies ? Vector2(1, 0) : Vector2(4, 0));
        // The condition also puts him back to his place whenever it is asked, so neither falling
        // nor a push changes the distance during the nine seconds.
        EXPECT_FALSE(play.RunUntil([&] {
            Captain()->Get<Body>()->SetPosition(stays.XY());
            return IsInTheGround(enemy);
        }, 9));
    }
}

// The planet is left while it is in the ground, at one moment or another.
TEST(Burrowing, LeavesNobodyInTheGround) {
    float later = 0;
    for (const char* kind : Kinds) {
        SCOPED_TRACE(kind);
        Play play;
        ASSERT_TRUE(HideInARock(play));
        const Ref<Object> enemy = Call(kind, BehindRock());
        const Ref<Object> look = enemy->FindChild("Side/Look");
        const Vector3 size = look->LocalScale();
        ASSERT_TRUE(play.RunUntil([&] { return IsInTheGround(enemy); }, 9));
        // `later` grows over the kinds, so they are interrupted 0.6, 1.2, 1.8 and 2.4 seconds
        // after they went down.
        play.Run(later += 0.6f);
        ASSERT_TRUE(IsInTheGround(enemy));
        ASSERT_TRUE(Pools::Get("P").GiveBack(enemy));
        play.Run(0.2f);
        // The pool must hand out the very same object, or the checks below would look at one that
        // never burrowed.
        ASSERT_EQ(Call(kind, {4, 0}), enemy);
        play.Run(0.1f);
        EXPECT_FALSE(IsInTheGround(enemy));
        EXPECT_TRUE(look->Get<SkeletonRenderer>()->Enabled());
        EXPECT_EQ(look->LocalScale(), size);
    }
}
