/*
 * Follows the captain to places where somebody or something should be waiting: Mimics on a planet
 * once he has come far enough, and a well that takes coins. The first test goes out, ends the
 * visit and looks at his own planet too, where no Mimic may be. The second walks him up to a well,
 * pays for wishes until the coins run short, then sets the same kind of well up again from the
 * pool.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/common/MyFunction.h"
#include "game/items/store/MyResources.h"
#include "game/planet/visit/WishingWell.h"
#include "tests/support/Way.h"

static int About(const std::string& kind) {
    // Entries may be empty and are passed over. The start of the name decides, so anything added
    // after the kind does no harm.
    return static_cast<int>(std::ranges::count_if(MyFunction::Shared()->EnemyList, [&](const Ref<Object>& one) { return one && one->name.starts_with(kind); }));
}

// Whoever reaches the zone from which on they live anywhere meets them there, and some way off.
TEST(Residents, AreThereWhenTheCaptainComes) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    constexpr int ZoneOfMimics = 13;
    // Has to come before the journey, so that the planet is filled for the zone he has reached.
    ReachZone(ZoneOfMimics);
    ASSERT_TRUE(GoToAPlanet(play));
    ASSERT_TRUE(StepOut(play));
    EXPECT_GT(About("Mimic"), 0);
    for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
        if (one && one->name.starts_with("Mimic")) EXPECT_GT(Distance(one->Position(), Captain()->Position()), 10);
    }
    GameMenager::instance->BtnKoniecGry();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    EXPECT_EQ(About("Mimic"), 0);
}

// It stands on the ground, and gives something for each wish until it has none left.
TEST(Residents, AWellGrantsWishesForCoins) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Put up four above him and given 0.3 s, by which time it must have come down below his
    // height.
    const Ref<Object> well = Pools::Get("P").Take(Templates::Find("Planets/WishingWell"), Captain()->Position() + Vector3(4.5f, 4));
    play.Run(0.3f);
    EXPECT_LT(well->Position().y, Captain()->Position().y);
    MyResources& purse = *MojeZasoby::instance->myResources;
    purse.SetItems(Zasoby::Coins, 70);
    play.Hold(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x > well->Position().x - 1.5f; }, 4));
    play.Release(Key::D);
    play.Run(0.8f);
    play.Picture("wishing-well");
    play.Press(Key::E);
    play.Run(0.1f);
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), 50);
    const Ref<WishingWell> wishes = well->Get<WishingWell>();
    // The wish by key took 20 of 70. Two of these three go through, 50 to 30 to 10, and the third
    // changes nothing.
    for (int i = 0; i < 3; ++i) wishes->Wish();
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), 10) << "the last one was too dear";
    play.Run(0.9f);
    play.Picture("wishing-well-gives");
    const Vector3 ground = well->Position();
    // Used again from the pool, four above the old spot, it must come down once more and stand
    // within 0.1 of where it stood.
    GiveBackOrDestroy(well);
    const Ref<Object> onTheNextPlanet = Pools::Get("P").Take(Templates::Find("Planets/WishingWell"), ground + Vector3(0, 4));
    play.Run(0.3f);
    EXPECT_LT(Distance(onTheNextPlanet->Position(), ground), 0.1f);
}
