/*
 * Tries the mech lab by its keys: F10 brings the next mech, L walks it, F7 kills it and F5 changes
 * the planet. The planet must be ready before the first mech can be waited for. Each swap leaves
 * the lab without a unit or with another one, so the unit is fetched anew after it.
 */
#include <gtest/gtest.h>

#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/devtools/mechs/CreatureGunnerMovementTest.h"
#include "game/devtools/mechs/CreatureGunnerPlanetTest.h"
#include "game/devtools/mechs/CreaturePlanetTestScene.h"
#include "tests/support/Play.h"

// A mech stands beside the captain; keys walk it, kill it, bring the next one.
TEST(MechLab, TriesEachMech) {
    Play play("Mechs");
    Ref<CreaturePlanetTestScene> planet = play.FindA<CreaturePlanetTestScene>();
    Ref<CreatureGunnerPlanetTest> lab = play.FindA<CreatureGunnerPlanetTest>();
    ASSERT_TRUE(play.RunUntil([&] { return planet->Ready; }, 40)) << planet->Status;
    for (int i = 0; i < lab->VariantCount(); ++i) {
        SCOPED_TRACE(i);
        ASSERT_TRUE(play.RunUntil([&] { return lab->Unit() && lab->SelectedVariant() == i; }, 5)) << lab->Status;
        play.Run(1.5f);
        const ProceduralCreature2D& mech = *lab->Unit()->Creature();
        EXPECT_GE(mech.SupportCount, 1);
        EXPECT_LT(Distance(mech.Position(), CreaturePlanetTestScene::Player()->Position().XY()), 14);
        play.Picture("mech-lab-" + std::to_string(i));
        play.Press(Key::F10);
    }
    // One F10 per variant has gone full circle: the press after the last one selects number 0
    // again.
    ASSERT_TRUE(play.RunUntil([&] { return lab->Unit() && lab->SelectedVariant() == 0; }, 5));
    const ProceduralCreature2D& mech = *lab->Unit()->Creature();
    const float before = mech.Position().x;
    play.Hold(Key::L);
    play.Run(2);
    play.Release(Key::L);
    // Taking the keys ends the mech's own steering.
    EXPECT_FALSE(lab->Unit()->Autonomous());
    EXPECT_GT(mech.Position().x, before + 1);
    play.Press(Key::F7);
    play.Run(0.1f);
    EXPECT_FALSE(lab->Unit()->Life()->Alive);

    play.Press(Key::F5);   // another planet: the mech goes with its ground, and a new one comes
    // The old mech must be gone first; `mech` refers to its creature and isn't used from here on.
    ASSERT_TRUE(play.RunUntil([&] { return !lab->Unit(); }, 20));
    EXPECT_FALSE(planet->Ready);
    ASSERT_TRUE(play.RunUntil([&] { return lab->Unit() && lab->Unit()->Life()->Alive; }, 40)) << lab->Status;
    EXPECT_EQ(play.log, std::vector<std::string>());
}
