/*
 * Sets each kind of small foe four units from a captain who stands still, and follows it from its
 * approach to its first strike, through a hit that interrupts it, to its death and the coin it
 * leaves.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/items/loot/PickUps.h"
#include "tests/support/Play.h"

// Whoever stands still is hurt; whoever shoots first may be spared; the dead leave coins.
TEST(SmallFoes, ComeNearAndStrike) {
    for (const char* kind : {"Bug", "Wasp", "Gunner", "Brute"}) {
        SCOPED_TRACE(kind);
        // A new game for each kind, so that neither a lost life, a coin nor a log entry is carried
        // over to the next.
        Play play("Captain");
        play.Run(0.3f);
        Ref<Object> captain = play.Find("Captain");
        Ref<Life> life = captain->Get<Life>();
        Ref<Object> foe = Copy(Templates::Find(std::string("Enemies/") + kind), captain->Position() + Vector3(4, 0.5f, 0));
        int full = life->LifeT;
        play.Run(0.5f);
        EXPECT_EQ(life->LifeT, full) << "it has to come near, or to aim";
        EXPECT_TRUE(play.RunUntil([&] { return life->LifeT < full; }, 5));
        foe->Get<DeathEffectManager>()->TestHurt();
        int left = life->LifeT;
        play.Run(0.3f);
        EXPECT_EQ(life->LifeT, left) << "a hit makes it start over";
        foe->Get<DeathEffectManager>()->TestDeath();
        play.Run(0.1f);
        EXPECT_FALSE(foe);
        EXPECT_TRUE(play.FindA<CoinLoot>());
        EXPECT_TRUE(play.log.empty());
    }
}
