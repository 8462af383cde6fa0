/*
 * Tests how the captain sleeps, in a bed and in the cockpit's seat. Tiredness is set by
 * MakeSleepyForTest, after which he must find his rest with nobody steering. Both tests wake him
 * in the two possible ways, by letting him sleep until he is rested and by holding a movement key,
 * and check what each leaves behind.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Kokpit.h"
#include "game/ship/rooms/Sypialnia.h"
#include "tests/support/Way.h"

// Tired and left alone, he goes to the bed that is near and sleeps until he is rested. Who steers him wakes him.
TEST(CaptainSleep, HeLiesDownWhenNobodySteersHim) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    CaptainSleepController& sleep = *captain->Get<CaptainSleepController>();
    Sypialnia& bed = *MyShip_Manager::instance->SO_ShipRooms->ListaSypialni.at(0);
    captain->SetPosition(bed.PozycjaLozka->Position() + Vector3(-1.2f, 0.8f));
    // Two seconds beside the bed while he isn't tired: being near must not be enough to lay him
    // down.
    play.Run(2);
    EXPECT_FALSE(sleep.IsSleeping());
    sleep.MakeSleepyForTest();
    ASSERT_TRUE(play.RunUntil([&] { return sleep.IsSleeping(); }, 6));
    EXPECT_EQ(bed.KtoTutajSpi, captain);
    play.Run(3);
    play.Picture("captain-sleeps");

    play.Hold(Key::A);
    play.Run(0.5f);
    play.Release(Key::A);
    EXPECT_FALSE(sleep.IsSleeping());
    EXPECT_FALSE(bed.CzyKtosTuSpi());
    // The short nap has hardly rested him. That matters for the next step, where he must go back
    // to bed by himself and sleep on until he wakes unaided.
    EXPECT_GT(sleep.Fatigue(), 80);
    ASSERT_TRUE(play.RunUntil([&] { return sleep.IsSleeping(); }, 8));
    ASSERT_TRUE(play.RunUntil([&] { return !sleep.IsSleeping(); }, 12));
    EXPECT_LT(sleep.Fatigue(), 1);
    play.Run(0.5f);
    play.Picture("captain-rested");
    EXPECT_FALSE(captain->GetBelow<Animator>()->Current().Is("Spadanie")) << "he has dropped beside the bed";
    const float x = captain->Position().x;
    play.Hold(Key::A);
    play.Run(0.4f);
    play.Release(Key::A);
    // A captain still tied to the bed would not get this far; more than one unit in 0.4 seconds
    // shows that he obeys again.
    EXPECT_LT(captain->Position().x, x - 1);
}

// In the cockpit he sits down and may doze off there.
TEST(CaptainSleep, TheCockpitHasASeatForHim) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    play.Hold(Key::D);
    play.Run(2);   // up to the wall
    play.Release(Key::D);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Budowanie_UI_"); }, 3)) << "its board hangs there";
    play.Run(1);
    // Closes the board that opened at the wall; he is expected to be in the seat behind it.
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_TRUE(Kokpit::instance->SiedzeWKokpicie);
    play.Picture("captain-sits");
    CaptainSleepController& sleep = *captain->Get<CaptainSleepController>();
    sleep.MakeSleepyForTest();
    EXPECT_TRUE(play.RunUntil([&] { return sleep.IsSleepingInChair(); }, 6));
    play.Run(2);
    play.Picture("captain-dozes");
    ASSERT_TRUE(play.RunUntil([&] { return !sleep.IsSleeping(); }, 12));
    play.Run(1);
    EXPECT_TRUE(captain->GetBelow<Animator>()->Current().Is("Siedzi")) << "rested, he goes on sitting";
    // The first nap ended by itself and left him sitting. This second one is broken off by
    // steering, which has to wake him and get him out of the seat at once.
    sleep.MakeSleepyForTest();
    ASSERT_TRUE(play.RunUntil([&] { return sleep.IsSleepingInChair(); }, 6));
    play.Hold(Key::A);
    play.Run(0.6f);
    play.Release(Key::A);
    EXPECT_FALSE(sleep.IsSleeping());
    EXPECT_FALSE(Kokpit::instance->SiedzeWKokpicie);
    play.Run(1.5f);
    play.Picture("captain-stands");
}
