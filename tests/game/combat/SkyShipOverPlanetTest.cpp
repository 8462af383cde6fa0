#include <gtest/gtest.h>

#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/hints/Hints.h"
#include "tests/support/Way.h"

// From the fourth place of an area on, a pirate ship hangs in the sky, and his air lasts as long as the battle.
TEST(SkyShipOverPlanet, HangsThereFromTheFourthPlaceOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToAPlanet(play));
    DataCr::instance->InstDataKlas->Stage = 4;
    ASSERT_TRUE(StepOut(play));
    ASSERT_TRUE(play.RunUntil([] { return BitwaKontroler::Instance && BitwaKontroler::Instance->BossBattle; }, 5));
    Ref<Statek2D> ship = play.FindA<Statek2D>();
    ASSERT_TRUE(ship);
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("SkyShip"); }, 3));
    play.Run(1);
    MyFunction::Shared()->Player->SetPosition(ship->object->Position() + Vector3(-16, -8, 0));
    play.Run(2);
    play.Picture("sky-ship-over-planet");
    EXPECT_GT(ship->ZajetePozycje.size(), 20u);
}
