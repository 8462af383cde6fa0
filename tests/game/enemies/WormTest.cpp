/*
 * Takes a worm out of a pool and checks how blows pass from its links to its head, how tearing
 * cuts it into living pieces, and how it bites, dies and comes back whole. The family lists the
 * living pieces, each piece lists its parts, and Hit strikes one part or head through ITakeDamage.
 * The expected numbers hold for a fresh worm with ten links and a head of 40.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "tests/support/Play.h"

// Prey that counts its bites and loses nothing: HitPoints stays at 10, so it can't die while the
// bites are counted.
class Bitten : public Component, public ITakeDamage {
public:
    int times = 0;
    int ID() const override { return 2; }
    int HitPoints() const override { return 10; }
    void TakeDamage(DamageInfo&) override { ++times; }
};
DESCRIBE(Bitten)

class Worm : public testing::Test {
protected:
    // Members are initialised in the order of their declaration, so the game is up before the
    // particles and the worm are made.
    Play play;
    Ref<Object> particles = Copy(Templates::Find("Services/Particles"));
    Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Worm/Medium"), Vector3());
    Ref<SegmentedWormFamily2D> family = enemy->Get<SegmentedWormFamily2D>();

    Ref<SegmentedWorm2D> First() const { return family->Living().at(0); }
    static void Hit(const Ref<ITakeDamage>& what, int damage, DamageType type) {
        DamageInfo blow(nullptr, damage, 1, {0, 1}, 2, type);
        what->TakeDamage(blow);
    }
    static void HitLink(const Ref<SegmentedWorm2D>& worm, size_t link, int damage, DamageType type) {
        const Ref<SegmentedWormPart2D> part = worm->Parts().at(link);
        Hit(part, damage, type);
    }
};

TEST_F(Worm, IsWornDownByBlowsAndCutByWhatTears) {
    const Ref<SegmentedWorm2D> worm = First();
    HitLink(worm, 4, 2, DamageType::Pocisk);         // 4 has a link
    EXPECT_EQ(worm->Parts()[4]->Health, 2);
    EXPECT_EQ(worm->HeadHealth, 40);
    // The link has 2 and keeps 1, so it absorbs 1 of the 17; a quarter of the other 16 is 4, and
    // 40 - 4 = 36.
    HitLink(worm, 4, 17, DamageType::Pocisk);        // a quarter of the rest goes on to the head
    EXPECT_EQ(worm->Parts()[4]->Health, 1);
    EXPECT_EQ(worm->HeadHealth, 36);
    EXPECT_EQ(worm->LinkCount(), 10);
    // This takes the link's last point. Link 4 itself is lost: links 0 to 3 stay with the old
    // head, and the five behind it get a new one.
    HitLink(worm, 4, 1, DamageType::Rozerwanie);
    play.Run(1);
    ASSERT_EQ(family->LivingCount(), 2);
    EXPECT_EQ(worm->LinkCount(), 4);
    EXPECT_EQ(family->Living()[1]->LinkCount(), 5);
    EXPECT_EQ(family->Living()[1]->HeadHealth, 26);
    play.Run(0.1f);
    EXPECT_EQ(enemy->Get<Life>()->LifeT, 36 + 26) << "what all its heads have left";
    HitLink(worm, 2, 12, DamageType::Rozerwanie);
    HitLink(worm, 1, 12, DamageType::Rozerwanie);    // no more than three at once: this rear is lost
    EXPECT_EQ(family->LivingCount(), 3);
    EXPECT_EQ(worm->LinkCount(), 1);
}

// It hunts him down, and each of its pieces bites as soon as it may.
TEST_F(Worm, EachPieceBitesWhomItReaches) {
    HitLink(First(), 4, 12, DamageType::Rozerwanie);
    ASSERT_EQ(family->LivingCount(), 2);
    const Ref<Object> prey = Object::Create("Prey");
    prey->layer = OnLayer::Hero;
    const Ref<Bitten> bitten = prey->Add<Bitten>();
    prey->SetPosition(First()->object->Position() + Vector3(12, 0));
    for (const Ref<SegmentedWorm2D>& piece : family->Living()) piece->SetTarget(prey);
    // Two pieces, so two bites by now.
    ASSERT_TRUE(play.RunUntil([&] { return bitten->times == 2; }, 6));
    // Four cooldowns for two pieces add 8 bites to the first 2; one more or less is a matter of
    // timing.
    play.Run(4 * First()->biteCooldown);
    EXPECT_NEAR(bitten->times, 10, 1);
}

// As a fountain's boss it comes out of a pool, again and again.
TEST_F(Worm, ComesWholeEachTime) {
    int killed = 0;
    // Refers to the variable and not to one worm, so in the second round it counts whichever worm
    // the pool gave then.
    const auto listener = Actions::WrogZabity.Add([&](Ref<Object> one) { killed += one == enemy; });
    for (int round = 1; round <= 2; ++round) {
        ASSERT_EQ(family->LivingCount(), 1) << round;
        EXPECT_EQ(First()->LinkCount(), 10);
        std::vector<Ref<Object>> targets;
        EnemyAimPoints::AppendTargets(enemy, targets);
        EXPECT_EQ(targets.size(), 11u);
        const Vector2 before = First()->object->Position().XY();
        play.Run(1);
        EXPECT_GT(Distance(First()->object->Position().XY(), before), 2) << "it swims";
        HitLink(First(), 5, 12, DamageType::Rozerwanie);
        while (family->LivingCount() > 0) Hit(First(), 40, DamageType::Pocisk);
        play.Run(0.6f);
        EXPECT_TRUE(FindAll<SegmentedWormPart2D>().empty()) << "no remains lie over the fight";
        play.Run(4.4f);
        EXPECT_EQ(killed, round);
        EXPECT_FALSE(enemy->Active());
        enemy = Pools::Get("P").Take(Templates::Find("Worm/Medium"), Vector3());
        // Fetched again with the enemy, because the pool need not return the same object.
        family = enemy->Get<SegmentedWormFamily2D>();
    }
    Actions::WrogZabity.Remove(listener);
}
