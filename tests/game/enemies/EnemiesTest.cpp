/*
 * Puts enemies near the captain and checks over simulated time that their blows are fair and that
 * they still get at him. Many tests start from a Yard, which loads the "Enemies" scene and takes
 * enemies from the pool "P" at an offset from him; others begin on a planet or aboard the ship.
 * The usual course is to wait for a sign, such as a strip, a line, a bright edge or an animation,
 * and to compare his life with the value noted before. Conditions given to RunUntil often act too:
 * they hold him in place or refill his life. Where one returns false throughout, it just runs for
 * the whole time.
 */
#include <deque>
#include <map>
#include <numeric>

#include <gtest/gtest.h>

#include "engine/ai/Paths.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Body.h"
#include "engine/physics/Layers.h"
#include "engine/physics/BuoyancyArea.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/KnockbackFeedback.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/common/OnLayer.h"
#include "game/enemies/steering/Steering.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/items/loot/PickUps.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "tests/support/Way.h"

namespace {

struct Yard {
    Play play;
    Ref<Object> captain;
    Ref<Life> life;
    // The opening is removed so that it doesn't play into the test, and the half second lets the
    // scene settle before the captain is looked up. On a phone his life stays as the scene made
    // it, so phone tests compare with Full() or a noted value.
    explicit Yard(const Engine::Options& options = {}) : play("Enemies", options) {
        Destroy(play.Find("Opening"));
        play.Run(0.5f);
        captain = play.Find("Captain");
        life = captain->Get<Life>();
        if (!options.phone) life->LifeMax = life->LifeT = 30;   // as in the game
    }
    // Two walls beside him, so far off; `up`: their middle.
    std::vector<Ref<Object>> Shaft(float aside, float up, float height) {
        // The left wall comes first and the right one second; callers that open one side rely on
        // this order. The walls are 0.2 thick, so with `aside` 1.6 the free width between them is
        // 3.
        std::vector<Ref<Object>> walls;
        for (float side : {-aside, aside}) {
            walls.push_back(Object::Create("Wall"));
            walls.back()->layer = OnLayer::Earth;
            walls.back()->SetPosition(captain->Position() + Vector3(side, up));
            walls.back()->Add<BoxCollider>()->SetSize({0.2f, height});
        }
        return walls;
    }
    // The offset counts from where he is at this moment, so a test that wants it measured from the
    // ground lets him land first. The pool may return an object that has died before.
    Ref<Object> Meet(const std::string& kind, Vector2 away) { return Pools::Get("P").Take(Templates::Find("Enemies/" + kind), captain->Position() + Vector3(away)); }
};

}

// A low one, too: what it will hit ends where the ground begins.
TEST(Enemies, StormsStrikeNobodyBelowTheGround) {
    Yard yard;
    const Ref<Object> cloud = yard.Meet("StormCloud", {0, 2.5f}), warning = cloud->FindChild("Side/Look/Warning");
    // Without its behaviour the cloud stays where it is and leaves the warning to the test, which
    // switches it on by hand.
    cloud->Get<BehaviourTree>()->SetEnabled(false);
    const float ground = Physics::Ray(cloud->Position().XY(), {0, -1}, 10, ContactFilter(OnLayer::Walls, false)).point.y;
    warning->SetActive(true);
    EXPECT_NEAR(warning->Get<SpriteRenderer>()->WorldBounds().Min().y, ground, 0.1f);
}

// Lightning falls: while he flies up and away from a cloud, it doesn't even warn.
TEST(Enemies, StormsWarnOnlyWhomTheyAreAbove) {
    Yard yard;
    Vector3 sky = yard.captain->Position() + Vector3(0, 4);
    const float highest = sky.y + 10;
    const int full = yard.life->LifeT;
    const Ref<Object> cloud = yard.Meet("Cloudlet", {0, 1}), warning = cloud->FindChild("Side/Look/Warning");
    EXPECT_TRUE(yard.play.RunUntil([&] {
        // He climbs 0.12 each time the condition is asked and stops 10 higher, after some 84
        // steps. From then on the cloud can get above him, and the test ends only when it has hit
        // him.
        sky.y = std::min(sky.y + 0.12f, highest);
        yard.captain->SetPosition(sky);
        // Asked on the way up as well: whenever the strip is seen, the cloud must be more than 1.5
        // above him.
        if (warning->Active()) EXPECT_GT(cloud->Position().y, sky.y + 1.5f);
        return yard.life->LifeT < full;
    }, 8));
}

// Whoever flies back once the strip has gone is dry, though the bolt is still seen.
TEST(Enemies, LightningHitsOnlyWhileItsStripIsSeen) {
    Yard yard;
    const Ref<Object> cloud = yard.Meet("StormCloud", {0, 5}), warning = cloud->FindChild("Side/Look/Warning"), bolt = cloud->FindChild("Side/Look/Bolt");
    ASSERT_TRUE(yard.play.RunUntil([&] { return warning->Active(); }, 10));
    // `below` is the place under the cloud at his own height, and `aside` lies 3 to the right of
    // it, out of the strip.
    const Vector3 below(cloud->Position().x, yard.captain->Position().y), aside = below + Vector3(3, 0);
    const int full = yard.life->LifeT;
    ASSERT_TRUE(yard.play.RunUntil([&] {
        yard.captain->SetPosition(aside);
        return !warning->Active();
    }, 3));
    // The bolt has to be active still, or his return into it would prove nothing.
    EXPECT_TRUE(bolt->Active());
    yard.captain->SetPosition(below);
    yard.play.Run(0.4f);
    EXPECT_EQ(yard.life->LifeT, full);
}

// It hits hard, so there is time to leave its strip, which stays where it was first seen.
TEST(Enemies, AStormsStripWaitsForNobody) {
    Yard yard;
    const Ref<Object> cloud = yard.Meet("StormCloud", {0, 5}), warning = cloud->FindChild("Side/Look/Warning"), bolt = cloud->FindChild("Side/Look/Bolt");
    ASSERT_TRUE(yard.play.RunUntil([&] { return warning->Active(); }, 10));
    const float place = warning->Position().x, since = Time::Now();
    ASSERT_TRUE(yard.play.RunUntil([&] {
        // He is driven to the right all the time. A strip that followed him would leave its place
        // by more than the 0.3 allowed.
        yard.captain->Get<Body>()->SetVelocity({4, 0});
        EXPECT_NEAR(warning->Position().x, place, 0.3f);
        return bolt->Active();
    }, 3));
    EXPECT_GE(Time::Now() - since, 1.5f);
}

// A barrel that burns down beside him and lightning at once would leave him no way out.
TEST(Enemies, HeavyBlowsWaitForABlastBesideHim) {
    Yard yard;
    const Ref<Object> cloud = yard.Meet("StormCloud", {0, 5}), warning = cloud->FindChild("Side/Look/Warning");
    // Eight fresh blast warnings, one second each, keep a blast near him without a gap. The cloud
    // must hold back all that time and warn within six seconds once the last one is gone.
    for (int i = 0; i < 8; ++i) {
        const Ref<Object> blast = Copy(Templates::Find("Effects/BlastWarning"), yard.captain->Position() + Vector3(2, 0));
        EXPECT_FALSE(yard.play.RunUntil([&] { return warning->Active(); }, 1));
        Destroy(blast);
    }
    EXPECT_TRUE(yard.play.RunUntil([&] { return warning->Active(); }, 6));
}

TEST(Enemies, AWaspsLineEndsAtTheGround) {
    Yard yard;
    const Ref<Object> wasp = yard.Meet("Wasp", {1, 4});
    const Ref<LineRenderer> line = wasp->FindChild("Line")->Get<LineRenderer>();
    ASSERT_TRUE(yard.play.RunUntil([&] { return line->Enabled() && line->points.size() == 2; }, 10));
    yard.play.Picture("wasps-line");
    const Vector2 end = line->points[1].XY(), way = (end - line->points[0].XY()).Normalized();
    // Two points on the line's own direction, 0.1 before its end and 0.1 behind it: the first must
    // be free and the second in a wall, so the end lies on the surface.
    EXPECT_FALSE(Physics::OverlapPoint(end - way * 0.1f, ContactFilter(OnLayer::Walls, false)));
    EXPECT_TRUE(Physics::OverlapPoint(end + way * 0.1f, ContactFilter(OnLayer::Walls, false)));
}

// Nobody could step aside there. Outside they find him.
TEST(Enemies, HeavyBlowsFromAboveHitNobodyInANarrowShaft) {
    for (const char* kind : {"StormCloud", "PiratNaDesce"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        yard.play.Run(1);   // he lands
        const std::vector<Ref<Object>> walls = yard.Shaft(1.6f, 0, 3);
        yard.Meet(kind, {2, 6});
        const int full = yard.life->LifeT;
        // For seven seconds the enemy has its chance while the walls stand. When they are gone the
        // same enemy must hit him, which shows that it was the shaft that held it back.
        yard.play.Run(7);
        EXPECT_EQ(yard.life->LifeT, full);
        for (const Ref<Object>& wall : walls) Destroy(wall);
        EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 8));
    }
}

// A jelly that comes down on his head, or lies on another one, must warn again before it bites again.
TEST(Enemies, AJellyBitesOnceForEachLeap) {
    Yard yard;
    yard.play.Run(1);   // he lands
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    // The narrow shaft keeps him and the jelly together, so it lands on him and stays in touch,
    // where a second bite without a warning would be likeliest.
    yard.Shaft(1.2f, 2, 8);
    const Ref<Object> jelly = yard.Meet("Zelek", {0, 2.5f});
    jelly->Get<BehaviourTree>()->SetValue("Hunts", true);
    int bites = 0, sinceWarned = 0, most = 0, frame = 0;
    bool warned = false;
    // `sinceWarned` counts bites since the last wind-up began, and `most` keeps the highest count.
    // Two bites after one wind-up would make it 2.
    yard.captain->Get<DeathEffectManager>()->OnHitWithReference.Add([&](DamageInfo&) { ++bites; most = std::max(most, ++sinceWarned); });
    yard.play.RunUntil([&] {
        yard.life->LifeT = yard.life->Full();
        const bool warns = jelly->GetBelow<Animator>(true)->Current().name == "WindUp";
        // Reset only when the wind-up begins, not during it, or a bite in the middle of one would
        // be forgotten.
        if (warns && !warned) sinceWarned = 0;
        warned = warns;
        if (++frame % 40 == 0) yard.captain->Get<Body>()->SetVelocity({0, 4});   // he hops
        return false;
    }, 15);
    EXPECT_GE(bites, 2);
    EXPECT_EQ(most, 1);
}

// His helmet hides no jelly that is about to come down on it.
TEST(Enemies, AJellyIsSeenBeforeHimUntilItHasBitten) {
    Yard yard;
    yard.play.Run(1);   // he lands
    const Ref<Object> jelly = yard.Meet("Zelek2", {2, 0});
    const Ref<Renderer> edge = jelly->FindChild("Side/Look/Edge")->Get<Renderer>();
    // Draws the edge into a list of its own and tells whether anything came out. Each item must
    // also lie on a layer above "Postacie", which is what keeps it in front of him.
    const auto shines = [&] {
        DrawList list;
        edge->Draw(list);
        for (const DrawItem& item : list.items) EXPECT_GT(item.layer, SortingLayer("Postacie").number);
        return !list.items.empty();
    };
    const int full = yard.life->LifeT;
    bool shone = false;
    ASSERT_TRUE(yard.play.RunUntil([&] {
        // Leaves before `shone` is set again, so it keeps the answer from just before the bite and
        // not from the moment of it.
        if (yard.life->LifeT < full) return true;
        shone = shines();
        return false;
    }, 20));
    EXPECT_TRUE(shone);
    yard.play.Run(0.1f);
    EXPECT_FALSE(shines());
}

// One that comes from above or from the side of a narrow screen warns where he sees it.
TEST(Enemies, AJellyFromBeyondThePictureWarnsWithinIt) {
    for (const Vector2 away : {Vector2(0, 11), Vector2(8, 0)}) {
        SCOPED_TRACE(away.x);
        Yard yard(UprightPhone());
        yard.play.Run(1);   // he lands
        yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
        const Ref<Object> jelly = yard.Meet("Zelek", away);
        jelly->Get<BehaviourTree>()->SetValue("Hunts", true);
        const int full = yard.life->LifeT;
        float seen = 0;
        ASSERT_TRUE(yard.play.RunUntil([&] {
            const bool warns = jelly->GetBelow<Animator>(true)->Current().name == "WindUp";
            // Adds up the time in which it winds up and is in the picture at once. A wind-up
            // beyond the edge counts for nothing.
            if (warns && MyFunction::Shared()->CzyWKamerze(jelly->Position())) seen += Time::Delta();
            return yard.life->LifeT < full;
        }, 30));
        EXPECT_GE(seen, 0.4f);
    }
}

TEST(Enemies, JelliesInAShaftAndPacksBiteOneAfterTheOther) {
    for (const char* kind : {"Zelek2", "Lowca"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        yard.play.Run(1);   // he lands
        yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
        // The fish hunt in the open; the shaft is for the jellies. The kind is compared as a
        // string, since two `const char*` would compare addresses.
        if (kind == std::string("Zelek2")) yard.Shaft(1.6f, 3, 10);
        // Three of them start above each other, 1.5 apart, so that they come down on him together.
        for (const float up : {2.5f, 4.0f, 5.5f}) yard.Meet(kind, {0, up})->Get<BehaviourTree>()->SetValue("Hunts", true);
        std::vector<float> bites;
        yard.captain->Get<DeathEffectManager>()->OnHitWithReference.Add([&](DamageInfo&) { bites.push_back(Time::Now()); });
        EXPECT_TRUE(yard.play.RunUntil([&] {
            yard.life->LifeT = yard.life->Full();
            return bites.size() >= 12;
        }, 90));
        // Each bite is compared with the one before, whoever did it: twelve bites give eleven gaps
        // of at least a second.
        for (size_t i = 1; i < bites.size(); ++i) EXPECT_GE(bites[i] - bites[i - 1], 1) << "at " << bites[i];
    }
}

// Whoever stands still is hurt, but not at once; the dead leave coins.
TEST(Enemies, WarnAndStrike) {
    struct Case {
        const char* kind;
        Vector2 away;
    };
    for (const Case& one : std::initializer_list<Case>{
             {"Latwy", {3, 0}}, {"Zelek", {8, 0}}, {"Zelek2", {9, 0}}, {"Zelek3", {7, 0}}, {"Kaktus_Enemy", {6, 0.2f}}, {"Kaktus_EnemyDlugi", {8, 0.2f}}, {"Kaktus_Wysoki", {4, 0}},
             {"Kaktus_Wysoki_Madry", {6, 0.2f}}, {"Kaktus_Pink", {10.5f, 0}}, {"Drzewo_Kaktusowate", {-6, 0.5f}}, {"Wasp", {6, 3}}, {"Robal", {-4, 0}}, {"RobalPlujacy", {-6, 0}}, {"Osmiornica", {5, 4}}, {"Lowca", {6, 2}}, {"Dron", {5, 3}}, {"PiratNaDesce", {6, 3}}, {"Roztocz", {5, 3}}, {"Tropiciel", {8, 3}}, {"Ladownik", {7, 8}}, {"Balon", {8, 4}},
             {"Mimic", {3, 0}}, {"Hive", {7, 0.5f}}, {"Roller", {-6, 0}}, {"StormCloud", {4, 6}}, {"Doorman", {6, 0.2f}}, {"Ghost", {6, 2}}, {"GeodeCrawler", {-4, 0}}, {"Puffer", {7, 2}}, {"Kraken", {5, 4}}, {"Snail", {6, 0}}, {"Snowman", {5, 0.6f}}, {"Hat", {5, 0.4f}}, {"Jack", {2.5f, 0}}, {"Drill", {8, 3}}}) {
        SCOPED_TRACE(one.kind);
        Yard yard;
        // Each kind gets a yard of its own, so nothing left by the one before, neither coins nor
        // shots, can count for it.
        Ref<Object> enemy = yard.Meet(one.kind, one.away);
        int full = yard.life->LifeT;
        // Nothing may hurt him in the first 0.45 seconds; after that the blow has to come within
        // 20.
        yard.play.Run(0.45f);
        EXPECT_EQ(yard.life->LifeT, full);
        EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 20));
        enemy->Get<DeathEffectManager>()->TestDeath();
        yard.play.Run(0.1f);
        EXPECT_FALSE(enemy->Active());
        EXPECT_TRUE(yard.play.FindA<CoinLoot>());
        // The whole life of the enemy, from the pool to its death, must leave no line in the log.
        EXPECT_EQ(yard.play.log, std::vector<std::string>());
    }
}

// One sees at once who is next: until he strikes, and nobody else.
TEST(Enemies, WhoIsAboutToStrikeHasABrightEdge) {
    for (const char* kind : {"Balon", "PiratNaDesce", "Latwy"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        const Ref<Renderer> edge = yard.Meet(kind, {4, 0.3f})->FindChild("Side/Look/Edge")->Get<Renderer>();
        const auto shines = [&] {
            DrawList list;
            edge->Draw(list);
            return !list.items.empty();
        };
        // Asked before any time has passed: an enemy fresh from the pool must not shine yet.
        EXPECT_FALSE(shines());
        const int full = yard.life->LifeT;
        EXPECT_TRUE(yard.play.RunUntil(shines, 20));
        EXPECT_EQ(yard.life->LifeT, full);
        // The edge has to go out again within three seconds, or it would no longer tell who is
        // next.
        EXPECT_TRUE(yard.play.RunUntil([&] { return !shines(); }, 3));
    }
}

// Among many he finds the blow that matters.
TEST(Enemies, AHeavyBlowHasABroaderEdgeThanALightOne) {
    const auto breadth = [](const char* kind) {
        Yard yard;
        const Ref<Object> look = yard.Meet(kind, {4, 0.3f})->FindChild("Side/Look");
        const Ref<Renderer> edge = look->FindChild("Edge")->Get<Renderer>();
        // The breadth is how far the drawn copies of the figure lie from its own place. It is
        // taken in the first moment in which anything is drawn, since the condition ends as soon
        // as it is above zero.
        float widest = 0;
        EXPECT_TRUE(yard.play.RunUntil([&] {
            DrawList list;
            edge->Draw(list);
            for (const DrawItem& item : list.items) widest = std::max(widest, Distance(item.matrix->origin, look->Position()));
            return widest > 0;
        }, 20));
        return widest;
    };
    const float light = breadth("Balon");
    EXPECT_GT(light, 0);
    // The light one is measured under the same conditions and from the same offset, so the two
    // numbers can be compared directly.
    EXPECT_GT(breadth("PiratNaDesce"), 2 * light);
}

// In a crowd he sees at once who matters: the nearest one, unless another is about to strike. What passes for a chest isn't given away.
TEST(Enemies, TheNearestStandsOutWhileNobodyStrikes) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto meet = [](const char* kind, Vector2 away) {
        const Ref<Object> one = Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), Captain()->Position() + Vector3(away));
        // With the behaviour off they keep their places and wind up only when the test tells them
        // to.
        one->Get<BehaviourTree>()->SetEnabled(false);
        return one;
    };
    const Ref<Object> far = meet("Lowca", {6, 5}), near = meet("Lowca", {-3, 5});
    // At (1, 4) the mimic is about 4.1 away, nearer than the fish at 5.8 and 7.8. The edge must
    // still go to the fish, as a chest isn't given away.
    meet("Mimic", {1, 4});
    const Ref<Renderer> edge = Captain()->FindChild("Nearest enemy's edge")->Get<Renderer>();
    const auto items = [&] {
        DrawList list;
        edge->Draw(list);
        return list.items.size();
    };
    play.Run(0.3f);
    EXPECT_GT(items(), 0u);
    EXPECT_TRUE(edge->WorldBounds().Contains(near->Position()));
    // The wind-up is played by hand on the farther one. The edge around the nearest has to vanish,
    // although nothing about the nearest has changed.
    far->GetBelow<Animator>()->Play("WindUp");
    play.Run(0.2f);
    EXPECT_EQ(items(), 0u);
    // The frost breaks off the threat but not the enemy: it stays alive, and the nearest one gets
    // its edge back.
    DamageInfo frost(nullptr, 1, 1, {}, 0, DamageType::Frozen);
    far->Get<DeathEffectManager>()->Niesmiertelny = true;   // his crew shoots
    far->Get<ITakeDamage>()->TakeDamage(frost);
    play.Run(0.2f);
    EXPECT_GT(items(), 0u) << "who is frozen strikes nobody";
}

// It shows where, long enough to step aside, and hits nowhere else.
TEST(Enemies, AHeavyBlowIsAnnouncedWhereItLands) {
    for (const char* kind : {"Kaktus_Wysoki", "Lowca"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        const Ref<Object> enemy = yard.Meet(kind, {4, 0.3f});
        const Ref<Object> warning = enemy->FindChild("Side/Look/Warning"), bite = enemy->FindChild("Side/Look/Bite");
        ASSERT_TRUE(warning);
        // Set by hand so that the test needn't wait until the enemy has noticed him.
        enemy->Get<BehaviourTree>()->SetValue("Hunts", true);
        const int full = yard.life->LifeT;
        ASSERT_TRUE(yard.play.RunUntil([&] { return warning->Active(); }, 10));
        yard.play.Run(0.55f);
        EXPECT_TRUE(warning->Active());
        EXPECT_EQ(yard.life->LifeT, full);
        // Taken before the bite starts, so what is compared is what he could see in time and not
        // where the strip may be later.
        const Bounds shown = warning->Get<SpriteRenderer>()->WorldBounds();
        ASSERT_TRUE(yard.play.RunUntil([&] { return bite->Active(); }, 1));
        const Bounds hit = bite->Get<Collider>()->GetBounds();
        // Middles and half widths may differ by less than 0.25, so the strip shows both the place
        // of the blow and its breadth.
        EXPECT_LT(Distance(shown.center, hit.center), 0.25f);
        EXPECT_NEAR(shown.extents.x, hit.extents.x, 0.25f);
    }
}

// Over his helmet nobody would see it.
TEST(Enemies, AFishFromAboveBitesFromHisSide) {
    Yard yard;
    const Ref<Object> fish = yard.Meet("Lowca", {0.2f, 6});
    const int full = yard.life->LifeT;
    ASSERT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 10));
    // Measured at the moment of the hit: more than 1.2 to one side and less than 1.2 above or
    // below him.
    const Vector3 by = fish->Position() - yard.captain->Position();
    EXPECT_GT(std::fabs(by.x), 1.2f);
    EXPECT_LT(std::fabs(by.y), 1.2f);
}

TEST(Enemies, ABalloonForgetsWhoHasFallen) {
    Yard yard;
    const Ref<Object> balloon = yard.Meet("Balon", {7, 4}), companion = Object::Create("Companion");
    // The list of targets now holds an object that is destroyed on the next line. The balloon must
    // get past the dead entry and still find the captain.
    balloon->Get<AIData>()->targets = {companion};
    Destroy(companion);
    const int full = yard.life->LifeT;
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 20));
}

TEST(Enemies, FliersGoForHimPastHisCompanions) {
    for (const char* kind : {"Balon", "WaspHunter"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        const Ref<Object> companion = Object::Create("Companion");
        companion->layer = OnLayer::Hero;
        // The companion is 2 from where the flier starts and the captain about 11. Whoever simply
        // took the nearest would choose the companion.
        companion->SetPosition(yard.captain->Position() + Vector3(8, 5));
        companion->Add<CircleCollider>();
        const Ref<AIData> flier = yard.Meet(kind, {10, 5})->Get<AIData>();
        ASSERT_TRUE(yard.play.RunUntil([&] { return flier->currentTarget.Alive(); }, 10));
        EXPECT_EQ(flier->currentTarget, yard.captain);
    }
}

// His companions hit it all the time.
// The line stays until the last shot: whom the first one hits sees where the others will fly, and has the time to get out of it.
TEST(Enemies, ABurstHitsHimOnceIfHeLeavesItsLine) {
    Yard yard;
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    const Ref<Object> gunner = yard.Meet("Kaktus_Enemy", {7, 0.2f});
    gunner->Get<BehaviourTree>()->SetValue("Hunts", true);
    const Ref<LineRenderer> line = gunner->FindChild("Side/Arm/Muzzle/Line")->Get<LineRenderer>();
    const int full = yard.life->LifeT;
    ASSERT_TRUE(yard.play.RunUntil([&] { return line->Enabled(); }, 20));
    yard.play.Run(0.45f);
    EXPECT_EQ(yard.life->LifeT, full);
    ASSERT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 3));
    // His life after the first shot. It must still be the same while he stays for 0.45 seconds
    // more and also after he has left the line.
    const int once = yard.life->LifeT;
    yard.play.Run(0.45f);
    EXPECT_EQ(yard.life->LifeT, once);
    ASSERT_TRUE(line->Enabled());
    const Vector3 above = yard.captain->Position() + Vector3(0, 3);
    EXPECT_TRUE(yard.play.RunUntil([&] {
        // He is held 3 higher until the line goes out, so the remaining shots pass below him.
        yard.captain->SetPosition(above);
        return !line->Enabled();
    }, 3));
    EXPECT_EQ(yard.life->LifeT, once);
}

TEST(Enemies, APirateOnABoardShootsUnderFire) {
    Yard yard;
    const Ref<Object> pirate = yard.Meet("PiratNaDesce", {6, 3});
    const int full = yard.life->LifeT;
    // Up to 40 hits, one every 0.75 seconds, make half a minute under fire. The loop ends as soon
    // as the pirate has hit him.
    for (int hits = 0; hits < 40 && yard.life->LifeT == full; ++hits) {
        DamageInfo hit(yard.captain, 1, 0, {1, 0}, 0, DamageType::Pocisk);
        pirate->Get<ITakeDamage>()->TakeDamage(hit);
        // His life is filled up after each hit, so that he isn't shot down before he gets to
        // shoot.
        pirate->Get<Life>()->LifeT = pirate->Get<Life>()->LifeMax;
        yard.play.Run(0.75f);
    }
    EXPECT_LT(yard.life->LifeT, full);
}

// He steps aside after the first shot: the second line leads through him again. Neither shot leaves its line, whoever hits the pirate meanwhile.
TEST(Enemies, APirateOnABoardShowsWhereEachShotWillFly) {
    Yard yard;
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    const Ref<Object> pirate = yard.Meet("PiratNaDesce", {6, 3}), muzzle = pirate->FindChild("Side/Arm/Muzzle");
    const Ref<LineRenderer> line = muzzle->FindChild("Line")->Get<LineRenderer>();
    for (int shot = 0; shot < 2; ++shot) {
        SCOPED_TRACE(shot);
        // The first line may take up to 20 seconds, since he has to come near first. The second
        // belongs to the same attack and must follow within 2.
        ASSERT_TRUE(yard.play.RunUntil([&] { return line->Enabled() && line->points.size() == 2; }, shot ? 2 : 20));
        yard.play.Frame();
        const Vector2 from = line->points[0].XY(), way = (line->points[1].XY() - from).Normalized();
        // `way` has length one, so the cross product is the distance of a place from the line.
        const auto off = [&](Vector3 place) { return std::fabs(Cross(way, place.XY() - from)); };
        EXPECT_LT(off(yard.captain->Position()), 0.7f);
        DamageInfo hit(yard.captain, 1, 0, {1, 0.5f}, 0, DamageType::Pocisk);
        // The hit comes after the line was noted. If the push moved his aim, the shot would leave
        // the noted line.
        pirate->Get<ITakeDamage>()->TakeDamage(hit);
        yard.play.Run(0.5f);
        EXPECT_TRUE(line->Enabled());
        yard.captain->SetPosition(yard.captain->Position() + Vector3(-3, 0));
        Ref<TrigerPocisk> flying;
        ASSERT_TRUE(yard.play.RunUntil([&] {
            for (const Ref<TrigerPocisk>& one : FindAll<TrigerPocisk>()) {
                // A shot is known by its shooter, here the pirate's muzzle, so other shots in the
                // air don't count.
                if (one->Shooter == muzzle) flying = one;
            }
            return flying.Alive();
        }, 1));
        yard.play.Run(0.15f);
        // The flying shot may be 0.15 off the line that was noted before the hit.
        EXPECT_LT(off(flying->object->Position()), 0.15f);
        EXPECT_FALSE(line->Enabled());
        // Forgets the shooter, so that the next round doesn't take this shot for the second one.
        flying->Shooter = nullptr;
    }
}

// With his back to a rock he sees a good part of the line all the same. Beside who keeps up with it the pirate never aims.
TEST(Enemies, APirateOnABoardAimsOnlyFromSomeWayOff) {
    Yard yard;
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    yard.play.Run(1);   // he lands
    const std::vector<Ref<Object>> walls = yard.Shaft(1, 0, 3);
    // Leaves only the wall on his right; the pirate comes from the open side.
    Destroy(walls[0]);
    const Ref<Object> pirate = yard.Meet("PiratNaDesce", {-2, 1});
    const Ref<LineRenderer> line = pirate->FindChild("Side/Arm/Muzzle/Line")->Get<LineRenderer>();
    const auto aims = [&] { return line->Enabled() && line->points.size() == 2; };
    for (int shot = 0; shot < 4; ++shot) {
        ASSERT_TRUE(yard.play.RunUntil(aims, 20));
        yard.play.Frame();
        EXPECT_GE(Distance(pirate->Position().XY(), yard.captain->Position().XY()), 4);
        // However close the rock behind him is, at least 3 of the line must be in the open to be
        // seen.
        EXPECT_GE(Distance(line->points[0], line->points[1]), 3);
        ASSERT_TRUE(yard.play.RunUntil([&] { return !line->Enabled(); }, 2));
    }
    EXPECT_FALSE(yard.play.RunUntil([&] {
        // He keeps 3 to the left of the pirate wherever it goes. That is less than the 4 asked for
        // above, so no line may appear in ten seconds.
        yard.captain->SetPosition(pirate->Position() + Vector3(-3, 0));
        return line->Enabled();
    }, 10));
}

TEST(Enemies, PiratesOnBoardsDontStandInAHeap) {
    Yard yard;
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    yard.play.Run(1);
    std::vector<Ref<Object>> all;
    // They start in a row, 1 apart and 3 above him.
    for (int i = 0; i < 4; ++i) all.push_back(yard.Meet("PiratNaDesce", {static_cast<float>(i) + 4, 3}));
    int heaps = 0, upon = 0, looks = 0;
    yard.play.Run(2);
    for (; looks < 200; ++looks) {
        yard.play.Run(0.1f);
        yard.life->LifeT = yard.life->Full();
        for (size_t i = 0; i < all.size(); ++i) {
            // Each comparison adds 0 or 1. With 200 looks and 4 pirates, `upon` must stay below 66
            // out of 800.
            upon += Distance(all[i]->Position().XY(), yard.captain->Position().XY()) < 1.5f;
            // Each pair is counted once, so six pairs in each look make 1200 comparisons, of which
            // fewer than 5 may show two closer than 1.
            for (size_t j = 0; j < i; ++j) heaps += Distance(all[i]->Position().XY(), all[j]->Position().XY()) < 1;
        }
    }
    EXPECT_LT(heaps, 5);
    EXPECT_LT(upon, looks / 3);
}

// Straight down it would hang over the roof for ever.
TEST(Enemies, AHunterLooksForAWayUntilItHasFoundHim) {
    Yard yard;
    yard.play.Run(1);   // he lands
    const Ref<Object> roof = Object::Create("Roof");
    roof->layer = OnLayer::Earth;
    roof->SetPosition(yard.captain->Position() + Vector3(0, 3.5f));
    roof->Add<BoxCollider>()->SetSize({16, 2});
    // The paths are scanned after the roof has its collider; otherwise the hunter would plan its
    // way straight through it.
    Paths::Active()->ScanNow();
    const Ref<Object> hunter = yard.Meet("WaspHunter", {0, 7});
    // Slowed down, it needs more than five seconds for the 8 from the middle of the roof to its
    // edge. It has to keep to its way all that time though it gets no nearer to him at first.
    hunter->Get<PathAgent>()->maxSpeed = 1.5f;
    const int full = yard.life->LifeT;
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 30));
}

// It would hold back those who come next. Shut in, it waits behind the edge, and comes as soon as there is a way.
TEST(Enemies, AWaspThatCannotGetAtHimLeavesThePicture) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MiniStatek_Obsluga::instance->Reset();   // his crew would hold it off
    Captain()->Get<PlayerWeapon>()->SetEnabled(false);
    const Vector3 above = Captain()->Position() + Vector3(0, 6);
    const auto wall = [&](Vector3 from, Vector2 size) {
        const Ref<Object> one = Object::Create("Wall");
        one->layer = OnLayer::Earth;
        one->SetPosition(above + from);
        one->Add<BoxCollider>()->SetSize(size);
        return one;
    };
    // Floor, ceiling and two side walls shut the wasp into a room 62 wide and 6 high above him.
    // The floor is the one that is kept, as it is removed later.
    const Ref<Object> floor = wall({0, -2.5f}, {64, 1});
    wall({0, 4.5f}, {64, 1}), wall({-31.5f, 1}, {1, 8}), wall({31.5f, 1}, {1, 8});
    Paths::Active()->ScanNow();
    const Ref<Object> wasp = Pools::Get("P").Take(Templates::Find("Enemies/Wasp"), above);
    const auto seen = [&] { return MyFunction::Shared()->CzyWKamerze(wasp->Position()); };
    ASSERT_TRUE(seen());
    EXPECT_TRUE(play.RunUntil([&] { return !seen(); }, 12));
    // Having left the picture isn't enough: eight seconds later it must still be out of it.
    play.Run(8);
    EXPECT_FALSE(seen());
    const int full = Captain()->Get<Life>()->LifeT;
    Destroy(floor);
    // Lets the destroyed floor go before the paths are scanned, so the new way through it is
    // found.
    play.Run(0.1f);
    Paths::Active()->ScanNow();
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<Life>()->LifeT < full; }, 40));
}

// Who waits for the captain beside his lander would lie in a heap there when he comes out, and all would fall upon him at once.
TEST(Enemies, OnlyThreeComeCloseAndTheOthersWaitWhereHeSeesThem) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<PlayerWeapon>()->SetEnabled(false);
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    lander.WsiadlDoStatku(true);
    std::vector<Ref<Object>> enemies;
    for (int i = 0; i < 12; ++i) {
        // Four kinds take turns, so there are three of each. They start in a row from 5.5 to the
        // left of the lander to 5.5 to the right, 9 above it.
        const char* kind = std::array{"WaspHunter", "Tropiciel", "Balon", "PiratNaDesce"}[static_cast<size_t>(i) % 4];
        enemies.push_back(Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), lander.object->Position() + Vector3(static_cast<float>(i) - 5.5f, 9)));
    }
    const auto within = [&](float far, const Ref<Object>& him) {
        return static_cast<int>(std::ranges::count_if(enemies, [&](const Ref<Object>& one) { return Distance(one->Position().XY(), him->Position().XY()) < far; }));
    };
    play.Run(6);
    play.Picture("besieged-lander");
    int near = 0, heaps = 0, unseen = 0, looks = 0;
    for (; looks < 20; ++looks) {
        play.Run(0.25f);
        // Adds how many are within 4 of the lander at each look. Below 20 after 20 looks means
        // fewer than one on average.
        near += within(4, lander.object);
        for (size_t i = 0; i < enemies.size(); ++i) {
            unseen += !MyFunction::Shared()->CzyWKamerze(enemies[i]->Position());
            for (size_t j = 0; j < i; ++j) heaps += Distance(enemies[i]->Position().XY(), enemies[j]->Position().XY()) < 2;
        }
    }
    EXPECT_LT(near, looks);
    EXPECT_LT(heaps, looks / 2);
    // On average fewer than three of the twelve may be outside the picture.
    EXPECT_LT(unseen, 3 * looks);
    lander.OnOnExitClicked();
    ASSERT_TRUE(play.RunUntil([&] { return Captain()->Active(); }, 2));
    int close = 0, about = 0;
    for (looks = 0; looks < 80; ++looks) {
        Captain()->Get<Life>()->LifeT = 1000;
        // Nobody may fall during the 20 seconds, or the crowd around him would thin out by itself.
        for (const Ref<Object>& one : enemies) one->Get<Life>()->LifeT = 1000;   // his companions shoot
        play.Run(0.25f);
        close += within(4, Captain()), about += within(8, Captain());
    }
    // The two limits work against each other: somebody must come within 4 of him, more than 10
    // times in 80 looks, but on average fewer than five may be within 8.
    EXPECT_GT(close, looks / 8);
    EXPECT_LT(about, 5 * looks);
}

// Into a narrow shaft they don't shoot: they hang about above it, nearer to him than who could come in.
TEST(Enemies, PiratesOverHisShaftDontKeepOthersFromHim) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<PlayerWeapon>()->SetEnabled(false);
    const Vector3 top = Captain()->Position();
    constexpr float Cell = 3;
    // Opens the ground at 3 and at 6 below him, and he drops into it. The check further down makes
    // sure that he really fell by more than one cell.
    for (int deep = 1; deep <= 2; ++deep) Hollow::OpenAround(top - Vector3(0, Cell * static_cast<float>(deep)), 0.1f);
    play.Run(2);
    ASSERT_LT(Captain()->Position().y, top.y - Cell) << "he isn't in his shaft";
    const auto meet = [&](const char* kind, Vector2 away) {
        const Ref<Object> one = Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), top + Vector3(away));
        one->Get<Life>()->LifeT = 100000;   // his companions shoot
        return one;
    };
    // Seven pirates from -6 to 6, 2 apart, cover the mouth of the shaft before the other one
    // arrives.
    for (int i = 0; i < 7; ++i) meet("PiratNaDesce", {static_cast<float>(i) * 2 - 6, 3});
    play.Run(5);
    const Ref<Object> mite = meet("Tropiciel", {-8, 10});
    // The comma first refills his life and then gives the distance as the answer, so he outlives
    // the 60 seconds.
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<Life>()->LifeT = 1000, Distance(mite->Position(), Captain()->Position()) < 3; }, 60));
}

// After a heavy blow of another one he has a second to get away.
TEST(Enemies, SmallOnesBreakOffTheirBitesWhileHeReels) {
    for (const char* kind : {"Wasp", "Tropiciel", "Roztocz"}) {
        for (const int damage : {1, 8}) {
            SCOPED_TRACE(std::string(kind) + " " + std::to_string(damage));
            Yard yard;
            yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
            const Ref<Object> enemy = yard.Meet(kind, {3, 1});
            const Ref<Animator> figure = enemy->FindChild("Side/Look")->Get<Animator>();
            ASSERT_TRUE(yard.play.RunUntil([&] { return figure->Current().name == "WindUp"; }, 12));
            // The blow falls while the small one winds up, the last moment at which it can still
            // hold back its bite.
            DamageInfo hit(yard.captain, damage, 0, {1, 0}, 0, DamageType::Pocisk);
            yard.captain->Get<ITakeDamage>()->TakeDamage(hit);
            const auto strikes = [&] { return figure->Current().name == "Strike" || figure->Current().name == "Dash"; };
            // After 1 damage the strike must follow within the second, after 8 it must not. The
            // light case shows that any hit at all doesn't stop it.
            EXPECT_EQ(yard.play.RunUntil(strikes, 1), damage < 6);
        }
    }
}

// An upright phone's picture is narrower than its gun reaches.
TEST(Enemies, ABalloonComesIntoThePictureBeforeItShoots) {
    Yard yard(UprightPhone());
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);   // it would push it back out
    const Ref<Object> balloon = yard.Meet("Balon", {13, 1});
    int shots = 0, unseen = 0;
    // Counts at the moment of each attack whether the balloon was in the picture, since it may
    // drift in or out between two shots.
    balloon->Get<EnemyAI>()->OnAttackPressed.Add([&] {
        ++shots;
        unseen += !MyFunction::Shared()->CzyWKamerze(balloon->Position());
    });
    EXPECT_TRUE(yard.play.RunUntil([&] { return shots == 2; }, 20));
    EXPECT_EQ(unseen, 0);
}

// Whoever was sent for him knows where he is, and would hit him from where he sees nobody.
// From whichever side it comes: its gun looks to the right until then.
TEST(Enemies, ABalloonsFirstShotFliesToHim) {
    for (const Vector2 away : {Vector2(4, 1), Vector2(-4, 1), Vector2(0, 4)}) {
        Yard yard;
        yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
        // On the ground he no longer falls, so the aim is tested against somebody who keeps still.
        yard.play.Run(1.5f);   // he has landed
        const Ref<Object> muzzle = yard.Meet("Balon", away)->FindChild("Gun/Muzzle");
        Ref<Object> shot;
        ASSERT_TRUE(yard.play.RunUntil([&] {
            for (const Ref<TrigerPocisk>& one : FindAll<TrigerPocisk>()) {
                if (one->Shooter == muzzle) shot = one->object;
            }
            return shot.Alive();
        }, 10));
        const Vector2 from = shot->Position().XY(), toHim = yard.captain->Position().XY() - from;
        yard.play.Run(0.1f);
        const Vector2 way = (shot->Position().XY() - from).Normalized();
        // The cross product tells how far from him the shot's line passes, and the dot product
        // below rules out a shot on that line that flies the other way.
        EXPECT_LT(std::fabs(Cross(way, toHim)), 0.8f) << away.x;
        EXPECT_GT(Dot(way, toHim), 0) << away.x;
    }
}

TEST(Enemies, AGunnerShootsOnlyOnceHeHasSeenIt) {
    Yard yard(UprightPhone());
    yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
    const Ref<Object> gunner = yard.Meet("Kaktus_Enemy", {9, 0.2f});
    gunner->Get<BehaviourTree>()->SetValue("Hunts", true);
    const Ref<Renderer> edge = gunner->FindChild("Side/Look/Edge")->Get<Renderer>();
    const int full = yard.life->LifeT;
    float seen = 0;
    EXPECT_TRUE(yard.play.RunUntil([&] {
        const Bounds all = gunner->Get<Collider>()->GetBounds();
        // Both corners of its shape must be in the picture. As soon as one leaves it the time
        // starts again at zero, so it measures an unbroken stretch.
        seen = MyFunction::Shared()->CzyWKamerze(all.Min()) && MyFunction::Shared()->CzyWKamerze(all.Max()) ? seen + Time::Delta() : 0;
        DrawList list;
        edge->Draw(list);
        return !list.items.empty();   // it is about to fire
    }, 20));
    // Compared when its edge lights up, so he has seen all of it for half a second before it even
    // starts to fire.
    EXPECT_GT(seen, 0.5f);
    EXPECT_EQ(yard.life->LifeT, full);
}

TEST(Enemies, ABalloonFollowsHimIntoAFloodedTunnel) {
    Yard yard;
    yard.play.Run(1);   // he lands
    const Ref<Object> water = Object::Create("Water"), roof = Object::Create("Roof");
    const auto fill = [&](const Ref<Object>& what, Vector2 middle, Vector2 size) {
        what->SetPosition(yard.captain->Position() + Vector3(middle));
        what->Add<BoxCollider>()->SetSize(size);
    };
    // The water reaches from 6 below him to 6 above. The balloon starts at 8, in the air, and has
    // to dive and get round the roof.
    fill(water, {0, 0}, {60, 12});
    water->Get<BoxCollider>()->SetTrigger(true);
    water->Add<BuoyancyArea>();
    roof->layer = OnLayer::Earth;
    fill(roof, {0, 3.5f}, {16, 2});
    // Scanned once water and roof are in place, so that the way leads round the roof.
    Paths::Active()->ScanNow();
    yard.Meet("Balon", {0, 8});
    const int full = yard.life->LifeT;
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 30));
}

// Of a young one that hears him even while he keeps still.
static Ref<Object> HeadOfAWorm(Yard& yard, const std::string& kind, Vector2 away) {
    const Ref<Object> worm = Pools::Get("P").Take(Templates::Find("Worm/" + kind), yard.captain->Position() + Vector3(away));
    const Ref<Object> head = worm->FindChild(kind + " head(Clone)");
    // The value is a threshold: 0 makes it come for him at once, while a later test sets 20 to
    // keep it from noticing him.
    head->FindChild("Maw")->Get<BehaviourTree>()->SetValue("Listens", 0.0f);
    return head;
}

static void HitHead(const Ref<Object>& head, int damage) {
    // The player is named as the source, and the hit is given straight to the head, so no shot has
    // to find its way there.
    DamageInfo shot(MyFunction::Shared()->Player, damage, 1, {1, 0}, 0, DamageType::Pocisk, head->Position().XY());
    head->Get<SegmentedWorm2D>()->TakeDamage(shot);
}

// It bites whom it reaches: its maw must glow long enough before that, each time, and in between it lets him go.
TEST(Enemies, AYoungWormIsSeenToComeForHimAgainAndAgain) {
    Yard yard;
    const Ref<Object> head = HeadOfAWorm(yard, "Borer", {9, 3}), glow = head->FindChild("Maw/Charge/Glow");
    // The second round starts from the life that the first bite left, so each bite needs a glow of
    // its own that lasts at least 0.45 seconds.
    for (int bite = 0; bite < 2; ++bite) {
        const int before = yard.life->LifeT;
        ASSERT_TRUE(yard.play.RunUntil([&] { return glow->Active(); }, 25));
        yard.play.Run(0.45f);
        EXPECT_EQ(yard.life->LifeT, before);
        ASSERT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < before; }, 5));
        EXPECT_TRUE(yard.play.RunUntil([&] { return Distance(head->Position(), yard.captain->Position()) > 4; }, 2));
    }
}

// In a bundle nobody could tell whose bite comes next: two come near, the third when one of them is dead.
TEST(Enemies, NoMoreThanTwoYoungWormsComeNearAndBiteInTurn) {
    Yard yard;
    std::vector<Ref<Object>> heads;
    // The first starts 55 up and the others at 4, so those two are near him long before the first
    // arrives.
    for (float high : {55.0f, 4.0f, 4.0f}) heads.push_back(HeadOfAWorm(yard, "Borer", {16, high}));
    std::map<Object*, int> bites;
    // Bites are counted by the object named in the hit, which here is the worm's head.
    yard.captain->Get<DeathEffectManager>()->OnHitWithReference.Add([&](DamageInfo& hit) { ++bites[hit.Obiekt.get()]; });
    yard.play.Run(6);   // they arrive
    int frames = 0, bundled = 0, mostGlowing = 0, mostNear = 0;
    yard.play.RunUntil([&] {
        yard.life->LifeT = yard.life->Full();
        int glowing = 0, near = 0;
        float apart = 100;
        for (size_t i = 0; i < heads.size(); ++i) {
            near += Distance(heads[i]->Position(), yard.captain->Position()) < 8.5f;
            glowing += heads[i]->FindChild("Maw/Charge/Glow")->Active();
            // `apart` is the smallest distance between two heads in this frame. The frames in
            // which it is below 3 must stay under a quarter.
            for (size_t k = 0; k < i; ++k) apart = std::min(apart, Distance(heads[i]->Position(), heads[k]->Position()));
        }
        ++frames;
        bundled += apart < 3;
        mostGlowing = std::max(mostGlowing, glowing);
        mostNear = std::max(mostNear, near);
        return false;
    }, 40);
    EXPECT_LT(bundled, frames / 4);
    EXPECT_EQ(mostGlowing, 1);
    EXPECT_EQ(mostNear, 2);
    // Looks for the one that never bit during the 40 seconds. Asking the map adds a zero for a
    // head that isn't in it yet.
    const auto waits = std::ranges::find_if(heads, [&](const Ref<Object>& head) { return bites[head.get()] == 0; });
    ASSERT_NE(waits, heads.end());
    for (const Ref<Object>& head : heads) EXPECT_TRUE(head == *waits || bites[head.get()] >= 2);
    // Hits one of the two that did bite: the second if the first was waiting, otherwise the first.
    // Its place is then free, and the waiting one has to bite.
    HitHead(heads[*waits == heads[0] ? 1 : 0], 10);
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT = yard.life->Full(), bites[waits->get()] > 0; }, 30));
}

// He can't run from it in a hole of his own: his shots at its glowing head must save him.
TEST(Enemies, AYoungWormFlinchesWhenItsGlowingHeadIsShot) {
    for (int damage : {2, 4}) {
        Yard yard;
        const Ref<Object> head = HeadOfAWorm(yard, "Gnawer", {9, 3}), glow = head->FindChild("Maw/Charge/Glow");
        const int full = yard.life->LifeT;
        ASSERT_TRUE(yard.play.RunUntil([&] { return glow->Active(); }, 25));
        // Hits of 1 each, as many as `damage` says. After two it still glows and bites; after four
        // the glow goes out and he stays unhurt for four more seconds.
        for (int i = 0; i < damage; ++i) {
            yard.play.Run(0.15f);
            HitHead(head, 1);
        }
        yard.play.Run(0.2f);
        EXPECT_EQ(glow->Active(), damage < 4);
        yard.play.Run(4);
        EXPECT_EQ(yard.life->LifeT == full, damage == 4) << "it bites who hits it less";
    }
}

// It passes by without a sound of him: with open jaws right beside him, it would seem to play with him.
TEST(Enemies, AYoungWormKeepsAsideWithShutJawsUntilItHearsHim) {
    Yard yard;
    yard.play.Run(1);   // he lands
    const Ref<Object> head = HeadOfAWorm(yard, "Borer", {14, 3});
    head->FindChild("Maw")->Get<BehaviourTree>()->SetValue("Listens", 20.0f);
    const auto shut = [&] { return head->Get<SpriteRenderer>()->sprite->name.ends_with("-shut"); };
    yard.play.Run(6);
    float nearest = 100;
    // The comma notes the nearest distance and then answers whether the jaws have opened, which
    // would end the wait at once.
    yard.play.RunUntil([&] { return nearest = std::min(nearest, Distance(head->Position(), yard.captain->Position())), !shut(); }, 12);
    EXPECT_GT(nearest, 6);
    EXPECT_TRUE(shut());
    // Shifting him by 3 is the movement it hears. From then on it must come, with open jaws.
    yard.captain->SetPosition(yard.captain->Position() + Vector3(3, 0));
    EXPECT_TRUE(yard.play.RunUntil([&] { return head->FindChild("Maw/Charge/Glow")->Active(); }, 8));
    EXPECT_FALSE(shut());
}

// Two signs at once would leave him no way out.
TEST(Enemies, AYoungWormThatGlowsLeavesHimToABlast) {
    Yard yard;
    const Ref<Object> head = HeadOfAWorm(yard, "Gnawer", {9, 3}), glow = head->FindChild("Maw/Charge/Glow");
    const int full = yard.life->LifeT;
    ASSERT_TRUE(yard.play.RunUntil([&] { return glow->Active(); }, 25));
    yard.play.Run(0.5f);
    // The blast is announced half a second after the glow began, so the worm has to give up a bite
    // it has already started.
    Copy(Templates::Find("Effects/BlastWarning"), yard.captain->Position() + Vector3(3, 0));
    yard.play.Run(0.1f);
    EXPECT_FALSE(glow->Active());
    yard.play.Run(1.2f);
    EXPECT_EQ(yard.life->LifeT, full);
    // It only put off its bite: later it must come again.
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 15));
}

// Their bites are heavy. Two at once over him, and he could neither see himself nor get away.
TEST(Enemies, GrownWormsComeAtHimOneAtATime) {
    Yard yard;
    std::vector<Ref<Object>> heads;
    for (int i = 0; i < 3; ++i) heads.push_back(HeadOfAWorm(yard, "Gnawer", {16, 4}));
    std::map<Object*, float> glowsSince;
    Object* biter = nullptr;
    // Far in the past, so the first bite passes the check for 4 seconds between two bites.
    float bitten = -100;
    int bites = 0, frames = 0, crowded = 0;
    yard.captain->Get<DeathEffectManager>()->OnHitWithReference.Add([&](DamageInfo& hit) {
        EXPECT_GE(Time::Now() - bitten, 4);
        EXPECT_GE(Time::Now() - glowsSince[hit.Obiekt.get()], 0.6f);
        biter = hit.Obiekt.get();
        bitten = Time::Now();
        ++bites;
    });
    yard.play.RunUntil([&] {
        yard.life->LifeT = yard.life->Full();
        int near = 0;
        for (const Ref<Object>& head : heads) {
            const float away = Distance(head->Position(), yard.captain->Position());
            // Set anew for as long as its head doesn't glow, so it keeps the last moment without
            // glow. At a bite the difference to now is how long the glow was seen, at least 0.6
            // seconds.
            if (!head->FindChild("Maw/Charge/Glow")->Active()) glowsSince[head.get()] = Time::Now();
            near += away < 4;
            // From 0.8 to 4 seconds after its bite the biter must stay more than 4 away from him,
            // to leave him room.
            if (head.get() == biter && Time::Now() > bitten + 0.8f && Time::Now() < bitten + 4) EXPECT_GT(away, 4);
        }
        ++frames;
        // A frame is crowded when two or more heads are within 4 of him; fewer than one in 50 may
        // be.
        crowded += near > 1;
        return false;
    }, 40);
    EXPECT_GE(bites, 4);
    EXPECT_LT(crowded, frames / 50);
}

// In its hole he would be safe from a worm that nothing lets through, and one that gnaws all its way eats the planet.
TEST(Enemies, AWormFromAfarFindsHimInHisHoleAndBreaksGroundOnlyNearHim) {
    for (uint32_t seed = 1; seed <= 10; ++seed) {   // now and then it comes upon an edge, and must get round it
        Engine::Options options;
        options.seed = seed;
        Play play("", options);
        ASSERT_TRUE(HideInARock(play));
        Captain()->Get<PlayerWeapon>()->SetEnabled(false);
        const GeneratorPlanety& planet = *GeneratorPlanety::instance;
        const Vector2 him = Captain()->Position().XY();
        // Counts the cells of earth and stone farther than 11 from where he hid. The number must
        // be the same after the worm has found him.
        const auto whole = [&] {
            size_t cells = 0;
            for (const Ref<TilemapControl>& ground : {planet.TmapContrZiemia, planet.TmapContrKamien}) {
                for (const auto& [at, cell] : ground->GridCellsDict) cells += Distance(ground->tilemap->CellCenter(at).XY(), him) > 11;
            }
            return cells;
        };
        const size_t before = whole();
        for (const Ref<Object>& companion : MiniStatek_Obsluga::instance->PomocnicyZesp) companion->SetActive(false);   // they would shoot it
        Pools::Get("P").Take(Templates::Find("Worm/Gnawer"), Captain()->Position() + Vector3(18, 24));
        const int full = Captain()->Get<Life>()->LifeT;
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<Life>()->LifeT < full; }, 40));
        EXPECT_EQ(whole(), before);
    }
}

TEST(Enemies, AWormShootsPastWhoStepsAsideAtTheLastMoment) {
    Yard yard;
    yard.play.Run(1);   // he lands
    const Ref<Object> head = HeadOfAWorm(yard, "Gnawer", {16, 4});
    const Vector3 place = yard.captain->Position();
    const auto way = [&] { return yard.captain->Position().XY() - head->Position().XY(); };
    const int full = yard.life->LifeT;
    // Holds him in place until the head is closer than 3.4. The comma makes the distance the
    // answer.
    ASSERT_TRUE(yard.play.RunUntil([&] { return yard.captain->SetPosition(place), way().Length() < 3.4f; }, 20));
    // At right angles to the worm's way. The sign turns it upwards whichever side the worm comes
    // from, and 0.1 is his step in one frame.
    const Vector2 aside = way().Normalized().Perpendicular() * Sign(way().x) * 0.1f;   // upwards, as fast as he flies
    for (int frame = 1; frame <= 60; ++frame) {
        // He moves for 25 frames, 2.5 in all, and then hangs there until a second has passed.
        yard.captain->SetPosition(place + Vector3(aside * static_cast<float>(std::min(frame, 25))));
        yard.play.Frame();
    }
    EXPECT_EQ(yard.life->LifeT, full);
}

TEST(Enemies, AYoungWormWaitsBelowWhoeverFliesHigh) {
    Yard yard;
    const Ref<Object> head = HeadOfAWorm(yard, "Borer", {9, 0});
    const Vector3 ground = yard.captain->Position(), sky = ground + Vector3(0, 16);
    const int full = yard.life->LifeT;
    // 480 frames in which he is set back to 16 above the ground before each one, so he doesn't
    // sink towards the worm.
    for (int frame = 0; frame < 8 * 60; ++frame) {
        yard.captain->SetPosition(sky);
        yard.play.Frame();
    }
    EXPECT_EQ(yard.life->LifeT, full);
    // It may not climb after him: its head stays less than 2 above the height where he stood.
    EXPECT_LT(head->Position().y, ground.y + 2);
    yard.captain->SetPosition(ground);
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 10));
}

TEST(Enemies, AHitBreaksOffTheStrike) {
    Yard yard;
    Ref<Object> enemy = yard.Meet("Latwy", {1.5f, -0.5f});
    yard.play.Run(0.25f);   // it winds up
    int full = yard.life->LifeT;
    for (int i = 0; i < 6; ++i) {
        // Its life is set to 4 each time, so six hits over 2.4 seconds hurt it but don't kill it.
        // It never gets to finish its strike.
        enemy->Get<Life>()->LifeT = 4;
        enemy->Get<DeathEffectManager>()->TestHurt();
        yard.play.Run(0.4f);
    }
    EXPECT_EQ(yard.life->LifeT, full);
}

// Up to the third area a moment's carelessness doesn't kill.
TEST(Enemies, AtFirstOneAloneTakesNoMoreThanAThirdWithinASecond) {
    // The kinds can be listed only once a yard has loaded them, so the loop has no end of its own
    // and leaves when `number` reaches their count. Each kind is tried alone in a new yard.
    for (size_t number = 0;; ++number) {
        Yard yard({.phone = true});   // there he has the fewest hearts
        // Keyed by name, so a template that stands in several lists is tried once and the order is
        // the same each time. The pirate on his board is added by hand.
        std::map<std::string, Ref<Object>> kinds = {{"PiratNaDesce", Templates::Find("Enemies/PiratNaDesce")}};
        const Ref<Bibl_Wrogow> all = Assets::Find<Bibl_Wrogow>("Enemies/All");
        for (const auto* list : {&all->WrogowieChodzacyNaStatku, &all->ListaNaPlaneecieLatajace, &all->ListaNaPlanecieChodzaca, &all->LScigajacychNaPlanecie}) {
            for (const CompWroga& one : *list) {
                if (one.FromLevel <= 3) kinds[one.Szablon->name] = one.Szablon;
            }
        }
        if (number == kinds.size()) break;
        const auto& [name, enemy] = *std::next(kinds.begin(), static_cast<std::ptrdiff_t>(number));
        Pools::Get("P").Take(enemy, yard.captain->Position() + Vector3(-5, 0.4f));
        std::deque<int> lost(60);   // in each frame of the last second
        int most = 0;
        yard.play.RunUntil([&] {
            lost.pop_front();
            // Takes what he lost in this frame and refills him at once, so the sum over the deque
            // is the loss within the last 60 frames.
            lost.push_back(yard.life->Full() - yard.life->LifeT);
            yard.life->LifeT = yard.life->Full();
            most = std::max(most, std::accumulate(lost.begin(), lost.end(), 0));
            return false;
        }, 15);
        EXPECT_LE(most, 3) << name;
    }
}

// Else a wave, or a fountain's fight, could never end.
TEST(Enemies, WhoStepsOffAnIslandIsSoonGone) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (const char* kind : {"Zelek", "Scout"}) {
        const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), Vector3(8, 60));
        // Gone means destroyed or given back to the pool; either will do.
        EXPECT_TRUE(play.RunUntil([&] { return !enemy || !enemy->Active(); }, 30)) << kind << " is at " << enemy->Position().y;
    }
}

// He has more hearts on a computer than on a phone.
TEST(Enemies, ABiteIsFeltOnEveryDevice) {
    for (bool phone : {true, false}) {
        Play play("", {.phone = phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Ref<Life> life = Captain()->Get<Life>();
        const Ref<Object> bug = Pools::Get("P").Take(Templates::Find("Enemies/Latwy"), Captain()->Position()), bite = bug->FindChild("Side/Look/Bite");
        bug->Get<BehaviourTree>()->SetEnabled(false);   // or it may turn away first
        bite->SetActive(true);
        // Moves the whole bug by the distance from the middle of its bite to him, so that the bite
        // lies exactly on him.
        bug->SetPosition(bug->Position() + Captain()->Position() - bite->Get<Collider>()->GetBounds().center);
        ASSERT_TRUE(play.RunUntil([&] { return life->LifeT < life->Full(); }, 1));
        const float share = 1 - static_cast<float>(life->LifeT) / static_cast<float>(life->Full());
        // The loss must be between 7 and 34 in a hundred. Of 30 hearts a bite of 3 is a tenth and
        // passes, one of 2 would be too little to feel.
        EXPECT_TRUE(share > 0.07f && share < 0.34f) << share << (phone ? " on a phone" : " on a computer");
    }
}

// Right beside them is no safe place.
TEST(Enemies, AreDangerousUpClose) {
    for (const char* kind : {"Zelek", "Kaktus_EnemyDlugi"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        yard.Meet(kind, {1.1f, -0.6f});
        int full = yard.life->LifeT;
        EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 12));
    }
}

// The doorman can be hit from behind, or while he shoots.
TEST(Enemies, AHatchStopsShotsFromAhead) {
    Yard yard;
    const Ref<Object> doorman = yard.Meet("Doorman", {7, 0.2f});
    yard.play.Run(0.3f);
    auto shoot = [&](bool atTheHatch) {
        const int before = doorman->Get<Life>()->LifeT;
        // The side on which the shield hangs tells where he looks.
        const bool looksLeft = doorman->FindChild("Side/Look/Shield")->Position().x < doorman->Position().x;
        // If he looks left, a shot at the hatch comes from the left (-1) and one at his back from
        // the right (1); if he looks right it is the other way round. The shot is put 2 away on
        // that side and turned to fly at him.
        const float side = looksLeft == atTheHatch ? -1 : 1;
        const Ref<Object> shot = Pools::Get("P").Take(Templates::Find("Shots/Bullet"), doorman->Position() + Vector3(2 * side, 0), Quaternion::AroundZ(side > 0 ? 180 : 0));
        shot->Get<ISpeed>()->SetupSpeed(24);
        yard.play.Run(0.2f);
        return before - doorman->Get<Life>()->LifeT;
    };
    EXPECT_EQ(shoot(true), 0);
    EXPECT_GT(shoot(false), 0);
}

TEST(Enemies, TheNurseMakesOthersWell) {
    Yard yard;
    const Ref<Life> brute = yard.Meet("Kaktus_Wysoki", {9, 0.5f})->Get<Life>();
    yard.Meet("Nurse", {8, 3});
    yard.play.Run(0.3f);
    // With a life of 1 anything above it can only have been given to him, and that is the nurse's
    // work.
    brute->SetLife_(1);
    EXPECT_TRUE(yard.play.RunUntil([&] { return brute->LifeT > 1; }, 12));
}

TEST(Enemies, SpidersFallFromTheCeiling) {
    Yard yard;
    yard.captain->Get<Body>()->SetPosition({24, -4.8f});
    yard.play.Run(0.3f);
    Ref<Object> spider = yard.Meet("Pajak", {6, 7});
    yard.play.Run(1);
    // For the first second it has to hang up there; falling at once would give him no time to see
    // it.
    EXPECT_GT(spider->Position().y, 2);
    EXPECT_TRUE(yard.play.RunUntil([&] { return spider->Position().y < -3; }, 15));
    EXPECT_LT(std::fabs(spider->Position().x - yard.captain->Position().x), 2.5f);
    EXPECT_TRUE(yard.play.log.empty());
}

// All around the yard, as fast on a slow machine as on a quick one.
TEST(Enemies, CrawlersNeverLoseTheGround) {
    Vector3 reached[2];
    for (int i = 0; i < 2; ++i) {
        Yard yard;
        yard.captain->Get<Body>()->SetPosition({-14, 3});
        Ref<Object> thief = yard.Meet("Zlodziej", {10, -8});
        // The same twelve seconds are played once in 360 long frames and once in 1728 short ones.
        float frame = i == 0 ? 1 / 30.0f : 1 / 144.0f;
        bool lost = false;
        for (float time = 0; time < 12; time += frame) {
            yard.play.Frame(frame);
            // After the first second there must be wall within 1.5 of it in each frame, so that
            // even a short slip is noticed.
            if (time > 1) lost = lost || !Physics::OverlapCircle(thief->Position().XY(), 1.5f, ContactFilter(Layers::Mask({"19_WallPlatform"}), false));
        }
        EXPECT_FALSE(lost);
        reached[i] = thief->Position();
    }
    // Both runs may end up to 4 apart: the step length may change its way a little but not its
    // speed.
    EXPECT_LT(Distance(reached[0], reached[1]), 4) << reached[0].x << "," << reached[0].y << " and " << reached[1].x << "," << reached[1].y;
}

TEST(Enemies, TheThiefIsCaughtByTouchingIt) {
    Yard yard;
    Ref<Object> thief = yard.Meet("Zlodziej", {0.9f, -0.4f});
    EXPECT_TRUE(yard.play.RunUntil([&] { return !thief->Active(); }, 1));
    EXPECT_TRUE(yard.play.FindA<CoinLoot>());
}

TEST(Enemies, SwarmsAreNoClumps) {
    Yard yard;
    std::vector<Ref<Object>> wasps;
    for (int i = 0; i < 6; ++i) wasps.push_back(yard.Meet("Wasp", {5 + 0.4f * static_cast<float>(i), 5}));
    float sum = 0;
    int count = 0;
    for (int look = 0; look < 40; ++look) {
        yard.life->LifeT = yard.life->LifeMax;
        yard.play.Run(0.2f);
        // The first ten looks, two seconds, are left out, as they start only 0.4 apart and need
        // time to spread.
        if (look < 10) continue;
        for (const Ref<Object>& one : wasps) {
            float nearest = 100;
            for (const Ref<Object>& other : wasps) {
                if (other != one) nearest = std::min(nearest, Distance(one->Position(), other->Position()));
            }
            // Adds the distance to the nearest neighbour for each wasp. Over 30 looks and 6 wasps
            // the average of 180 values must be above 1.8.
            sum += nearest;
            ++count;
        }
    }
    EXPECT_GT(sum / static_cast<float>(count), 1.8f);
    EXPECT_TRUE(yard.play.log.empty());
}

// Whoever comes to the same spot, on foot or in the air, soon stands beside the others, and beside him.
TEST(Enemies, NeverStayInFrontOfEachOther) {
    constexpr float Covered = 1;   // from middle to middle
    for (const std::vector<const char*>& group : std::initializer_list<std::vector<const char*>>{
             {"Robal", "Robal", "Robal", "Robal"}, {"Latwy", "Zelek", "Robal", "Kaktus_Enemy"}, {"Roztocz", "Osmiornica", "Balon", "Wasp"}, {"Kaktus_Enemy", "Kaktus_Enemy", "Kaktus_Wysoki"},
             {"Tropiciel", "Tropiciel", "Tropiciel"}, {"StormCloud", "Cloudlet", "Cloudlet"}}) {
        Yard yard;
        std::vector<Ref<Object>> figures;
        for (const char* kind : group) figures.push_back(yard.Meet(kind, {4, kind == std::string("Robal") ? -0.4f : 0.4f}));
        // He counts as a figure too, so nobody may settle in front of him either.
        figures.push_back(yard.captain);
        int covered = 0, looks = 0;
        for (float time = 0; time < 12; time += 0.1f) {
            yard.life->LifeT = yard.life->LifeMax;
            yard.play.Run(0.1f);
            if (time < 1.5f) continue;
            for (size_t i = 0; i < figures.size(); ++i) {
                // `looks` counts pairs and not moments: four enemies and he make ten pairs each
                // time. Fewer than one in twenty may be closer than 1.
                for (size_t j = 0; j < i; ++j, ++looks) covered += Distance(figures[i]->Position().XY(), figures[j]->Position().XY()) < Covered;
            }
        }
        EXPECT_LT(static_cast<float>(covered) / static_cast<float>(looks), 0.05f) << group[0] << ", " << group[1];
    }
}

TEST(Enemies, ManyPelletsPushNoFartherThanOne) {
    Yard yard;
    Ref<Object> enemy = yard.Meet("Latwy", {6, 0});
    yard.play.Run(0.3f);
    DamageInfo hit(yard.captain, 1, 0, {1, 0}, 10, DamageType::Pocisk);
    Ref<KnockbackFeedback> push = enemy->Get<KnockbackFeedback>();
    // Eight pushes in one moment, as from a shotgun. The speed must stay near 12 and not grow with
    // the number of pellets.
    for (int i = 0; i < 8; ++i) push->PlayFeedback(hit);
    EXPECT_NEAR(enemy->Get<Body>()->Velocity().x, 12, 2.5f);
}

// Who follows a path lets go of it for a moment, also after he was beaten in the middle of that and comes out of the pool.
TEST(Enemies, OnTheirWayAreThrownBackAndGoOn) {
    for (const char* kind : {"Lowca", "Dron", "PiratNaDesce"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        // In the first life it is killed right after the push, while its path still has to wait.
        // The second life must start free of that.
        for (int life = 0; life < 2; ++life) {
            Ref<Object> enemy = yard.Meet(kind, {11, 2});
            yard.play.Run(0.8f);
            const Vector3 before = enemy->Position();
            DamageInfo hit(yard.captain, 1, 0, {1, 0}, 4, DamageType::Pocisk);
            enemy->Get<ITakeDamage>()->TakeDamage(hit);
            yard.play.Run(0.1f);
            EXPECT_GT(enemy->Position().x, before.x + 0.1f);
            EXPECT_FALSE(enemy->Get<PathAgent>()->canMove);
            // Asked in the second life: it must go on within 0.2 seconds, which fails if the end
            // of the pause was lost with the first death.
            if (life == 1) EXPECT_TRUE(yard.play.RunUntil([&] { return enemy->Get<PathAgent>()->canMove; }, 0.2f));
            enemy->Get<DeathEffectManager>()->TestDeath();
            yard.play.Run(0.5f);
        }
    }
}

// Templates share a tree and differ in its values.
TEST(Enemies, AnswerToTheirOwnValues) {
    Yard yard;
    // Reads the value from the tree of an enemy fresh from the pool, so the numbers are those of
    // its own template.
    auto jump = [&](const char* kind) { return yard.Meet(kind, {9, 0})->Get<BehaviourTree>()->Value<Vector2>("Jump"); };
    EXPECT_EQ(jump("Zelek"), Vector2(7, 12));
    EXPECT_EQ(jump("Zelek2"), Vector2(11, 10));
}

// They fly by a driver of their own, which frost must stop, too.
TEST(Enemies, FrostHoldsThoseWhoSteer) {
    for (const char* kind : {"Wasp", "Balon"}) {
        SCOPED_TRACE(kind);
        Yard yard;
        Ref<Object> enemy = yard.Meet(kind, {12, 4});
        yard.play.Run(1);
        DamageInfo frost(yard.captain, 0, 0, DamageType::Frozen);
        enemy->Get<DeathEffectManager>()->TakeDamage(frost);
        yard.play.Run(0.5f);
        Vector3 stands = enemy->Position();
        int full = yard.life->LifeT;
        // It must stand still and hurt nobody for six seconds.
        yard.play.Run(6);
        EXPECT_LT(Distance(enemy->Position(), stands), 0.3f);
        EXPECT_EQ(yard.life->LifeT, full);
        yard.play.Run(8);
        // Frost has to end as well: eight seconds later it must have moved on.
        EXPECT_GT(Distance(enemy->Position(), stands), 0.3f);
        EXPECT_TRUE(yard.play.log.empty());
    }
}

// What sticks out of a carrier can be hit; it bursts for a while before it falls, and the next one out of the pool flies again.
TEST(Enemies, CarriersFallPieceByPiece) {
    Yard yard;
    Ref<Object> carrier = yard.Meet("Transportowiec", {6, 7});
    yard.play.Run(0.1f);
    Ref<Life> life = carrier->Get<Life>();
    // The bullet starts 3 to the left and 0.95 above its middle, so it flies at a part that sticks
    // out.
    Ref<Object> shot = Pools::Get("P").Take(Templates::Find("Shots/Bullet"), carrier->Position() + Vector3(-3, 0.95f));
    shot->Get<TrigerPocisk>()->SetupDamage(2);
    shot->Get<ISpeed>()->SetupSpeed(24);
    yard.play.Run(0.3f);
    EXPECT_EQ(life->LifeT, 22) << "its fin was hit";
    carrier->Get<DeathEffectManager>()->TestDeath();
    yard.play.Run(0.5f);
    // Half a second after its death it is still there, bursting; within two more seconds it must
    // be gone.
    EXPECT_TRUE(carrier->Active());
    EXPECT_TRUE(yard.play.RunUntil([&] { return !carrier->Active(); }, 2));
    EXPECT_EQ(yard.Meet("Transportowiec", {6, 7}), carrier);
    // What its death switched off must work again when the same object comes back.
    EXPECT_TRUE(carrier->Get<BehaviourTree>()->Enabled());
    EXPECT_TRUE(yard.play.log.empty());
}

// A snowman gets up twice, each time with a ball less. Fire is thrice as much for it.
TEST(Enemies, SnowmenLoseOneBallAtATime) {
    Yard yard;
    auto strike = [](Object& who, int damage, DamageType kind) {
        DamageInfo hit(&who, damage, 0, kind);
        who.Get<ITakeDamage>()->TakeDamage(hit);
    };
    Ref<Object> snowman = yard.Meet("Snowman", {6, 2});
    yard.play.Run(0.1f);
    strike(*snowman, 2, DamageType::Przypieczka);
    // The 2 count as 6 because they are fire, which leaves 10.
    EXPECT_EQ(snowman->Get<Life>()->LifeT, 10);
    for (const char* left : {"SnowmanTwo", "SnowmanOne"}) {
        strike(*snowman, 100, DamageType::Pocisk);
        yard.play.Run(0.2f);
        // What gets up is a new object with a name of its own, so the next blow has to go to that
        // one.
        snowman = yard.play.Find(std::string(left) + "(Clone)");
        ASSERT_TRUE(snowman && snowman->Active()) << left;
    }
    strike(*snowman, 100, DamageType::Pocisk);
    yard.play.Run(0.2f);
    // After the last ball nothing may be left on the list of enemies, neither the first figure nor
    // one of its followers.
    EXPECT_TRUE(MyFunction::Shared()->EnemyList.empty());
    EXPECT_TRUE(yard.play.log.empty());
}

// The hat is where he was, and he is where it was.
TEST(Enemies, AConjurerChangesPlacesWithHim) {
    Yard yard;
    yard.play.Run(1);
    Ref<Object> hat = yard.Meet("Hat", {7, -0.3f});
    // Both places are noted before the trick, since afterwards each is compared with the other's.
    const float his = yard.captain->Position().x, its = hat->Position().x;
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.captain->Position().x > its - 1; }, 6));
    EXPECT_NEAR(hat->Position().x, his, 1);
}

// On a planet they land, let them out and fly off, also where ground reaches the planet's edge or there is no place to land.
TEST(Enemies, CarriersLeaveThePlanetAgain) {
    for (int zone : {3, 4}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        ReachZone(zone);
        ASSERT_TRUE(GoToAPlanet(play));
        play.Find("Planet enemies")->SetActive(false);
        ASSERT_TRUE(StepOut(play));
        constexpr float Carrier = 0.6f;   // half as high
        // The place is drawn anew each time, so forty draws are tried: none may overlap anything
        // within 0.6, or a carrier would start inside the ground.
        for (int i = 0; i < 40; ++i) EXPECT_FALSE(Physics::OverlapCircle(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight().XY(), Carrier, ContactFilter({}, false)));
        std::vector<Ref<Object>> carriers;
        for (int i = 0; i < 6; ++i) carriers.push_back(Pools::Get("P").Take(Templates::Find("Enemies/Transportowiec"), Random::Of(*SpamPozNaPlanecie::instance->PozycjaPozaMApaKtoraNieKolidujeZZiemia())));
        // They must leave by themselves, and with this much life nobody shoots them down first.
        for (const Ref<Object>& one : carriers) one->Get<Life>()->LifeT = 10000;
        EXPECT_TRUE(play.RunUntil([&] {
            Captain()->Get<Life>()->LifeT = 10000;
            return std::ranges::none_of(carriers, [](const Ref<Object>& one) { return one && one->Active(); });
        }, 240)) << "zone " << zone;
    }
}

// No pit holds the lancer: it leaps up and over.
TEST(Enemies, TheLancerGetsOutOfAPit) {
    Yard yard;
    yard.play.Run(1);
    Ref<Object> lancer = yard.Meet("Kaktus_Pink", {0, 3});
    // Put into the pit only after it has come out of the pool; the check half a second later makes
    // sure that it is really down there.
    lancer->Get<Body>()->SetPosition({-6, -13});
    yard.play.Run(0.5f);
    ASSERT_LT(lancer->Position().y, -10);
    EXPECT_TRUE(yard.play.RunUntil([&] { return lancer->Position().y > -6; }, 12));
}

// Round the ship first, then in, to whom they find.
TEST(Enemies, BoardersGetIntoTheShip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<Object> captain = MyFunction::Shared()->Player, boarder = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), captain->Position() + Vector3(16, 14));
    EXPECT_TRUE(play.RunUntil([&] { return boarder->Get<BehaviourTree>()->Value<Ref<Object>>("Target").Alive(); }, 40)) << "it has found somebody of the crew";

    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    ASSERT_TRUE(play.RunUntil([&] { return rooms.RoomAt(boarder->Position().XY()).Alive(); }, 10));
    int left = 0;
    for (int i = 0; i < 1200; ++i) {
        play.Frame();
        const Vector2 feet = boarder->Position().XY() + Vector2(0, 1);
        // Looks 1 above and 1 below its middle, and counts a frame only if neither point is in a
        // room. Fewer than 90 of the 1200 frames may be like that.
        left += !rooms.RoomAt(feet) && !rooms.RoomAt(feet - Vector2(0, 2));   // between two decks is still aboard
    }
    EXPECT_LT(left, 90) << "it stays aboard";
    EXPECT_TRUE(play.log.empty());
}

// Whoever stays loses a good part of his life, whoever goes three steps aside none.
// Past whoever came along.
TEST(Enemies, BalloonsReachHimInHisShaft) {
    for (const char* kind : {"Balon", "Bomber"}) {
        Yard yard;
        yard.play.Run(1);   // he lands
        yard.captain->Get<PlayerWeapon>()->SetEnabled(false);
        const Vector3 bottom = yard.captain->Position();
        const auto put = [&](int layer, Vector3 away, Vector2 size) {
            const Ref<Object> one = Object::Create("Thing");
            one->layer = layer;
            one->SetPosition(bottom + away);
            const Ref<BoxCollider> shape = one->Add<BoxCollider>();
            shape->SetSize(size);
            // It meets nothing, so it can't bar the way with its shape. What is tested is whether
            // they stop for it as a target.
            if (layer == OnLayer::Hero) shape->SetMeets({});   // enemies fly past him
        };
        // Each block is 10 wide with its middle 6.5 aside, so the shaft between them is 3 wide and
        // its walls reach 9 above him.
        for (const float side : {-1.0f, 1.0f}) put(OnLayer::Earth, {side * 6.5f, 4}, {10, 10});
        put(OnLayer::Hero, {0, 6}, {2, 1});   // a companion
        Paths::Active()->ScanNow();
        yard.Meet(kind, {4, 11});
        const int full = yard.life->LifeT;
        EXPECT_TRUE(yard.play.RunUntil([&] { return yard.life->LifeT < full; }, 25)) << kind;
    }
}

TEST(Enemies, AThrownBombBurnsDownBeforeItHits) {
    for (const bool goes : {true, false}) {
        Yard yard;
        yard.play.Run(1);   // he lands
        yard.Meet("Bomber", {4, 4});
        ASSERT_TRUE(yard.play.RunUntil([&] { return yard.play.Find("Lying bomb(Clone)").Alive(); }));
        // Either 3 beside the bomb, out of its reach, or half a step from it.
        yard.captain->SetPosition(yard.play.Find("Lying bomb(Clone)")->Position() + Vector3(goes ? 3.0f : 0.5f, 0.5f));
        const int before = yard.life->LifeT;
        yard.play.Run(1);
        // One second after the bomb was found he is unhurt even right beside it. Half a second
        // later it has gone off.
        EXPECT_EQ(yard.life->LifeT, before);
        yard.play.Run(0.5f);
        EXPECT_EQ(yard.life->LifeT < before - 3, !goes);
    }
}

TEST(Enemies, BombsHurtNobodyBelowTheFloor) {
    Play play;
    const Vector3 bomb(100, 0, 0);
    const Ref<Object> floor = Object::Create("Floor");
    floor->layer = OnLayer::Platforms;
    // The floor lies between 0.5 and 0.9 below the bomb, so it separates the bomb from the victim
    // underneath.
    floor->SetPosition(bomb - Vector3(0, 0.7f));
    floor->Add<BoxCollider>()->SetSize({20, 0.4f});
    for (const char* name : {"Shots/LyingBomb", "Enemies/PowderSpiderCorpse"}) {
        for (const bool below : {true, false}) {
            SCOPED_TRACE(name + std::string(below ? " below" : " beside"));
            // Below, the victim is 1.6 away, and beside 1.4. The second case shows that the bomb
            // does hurt at about this distance when no floor is between.
            const Ref<Object> victim = Copy(Templates::Find("Enemies/Target"), bomb + (below ? Vector3(0, -1.6f) : Vector3(1.4f, 0)));
            victim->layer = OnLayer::Hero;
            Life& life = *victim->Get<Life>();
            life.LifeMax = life.LifeT = 100;
            Copy(Templates::Find(name), bomb);
            const Vector3 stands = victim->Position();
            // The comma sets the victim back and then answers false, so it neither falls nor is
            // thrown out of its place during the two seconds.
            play.RunUntil([&] { return victim->SetPosition(stands), false; }, 2);
            EXPECT_EQ(life.LifeT < 100, !below);
            Destroy(victim);
        }
    }
}

// At the end of a low tunnel, where two bar his way out, his keys would do nothing.
TEST(Enemies, CloudsHoldNobodyInACorner) {
    Yard yard;
    yard.play.Run(1);   // he lands
    yard.captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    // Only the wall on his left stays, so the way out is to the right.
    Destroy(yard.Shaft(0.8f, 0, 5)[1]);
    const Ref<Object> ceiling = Object::Create("Ceiling");
    ceiling->layer = OnLayer::Earth;
    // The underside of the ceiling is 1.6 above his middle, so he can't simply fly over the
    // clouds.
    ceiling->SetPosition(yard.captain->Position() + Vector3(4, 1.8f));
    ceiling->Add<BoxCollider>()->SetSize({10, 0.4f});
    for (const float away : {1.6f, 3.2f}) yard.Meet("StormCloud", {away, 0.2f});
    const float from = yard.captain->Position().x;
    yard.play.Hold(Key::D);
    // In a second and a half he has to get more than 5 to the right, past both clouds, which start
    // at 1.6 and 3.2.
    EXPECT_TRUE(yard.play.RunUntil([&] { return yard.captain->Position().x > from + 5; }, 1.5f)) << yard.captain->Position().x - from;
    yard.play.Release(Key::D);
}
