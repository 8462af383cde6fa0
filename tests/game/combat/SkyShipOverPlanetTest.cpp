#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "game/common/OnLayer.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/CreatorStatkuPir.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/hints/Hints.h"
#include "game/planet/grid/GridManager.h"
#include "tests/support/Way.h"

// Over the fifth place of an area a pirate ship hangs in the sky, and his air lasts as long as the battle.
TEST(SkyShipOverPlanet, HangsOverTheFifthPlace) {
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

// No gun finds what never comes into the picture, and no shot gets through the ground: the battle would last for ever.
TEST(SkyShipOverPlanet, HangsWhereAllOfItCanBeShotAt) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    const float top = GridManager::instance->GetBounds().Max().y;
    for (int i = 0; i < 25; ++i) {
        play.FindA<CreatorStatkuPir>()->StworzStek();
        const Ref<Statek2D> ship = play.FindA<Statek2D>();
        ASSERT_TRUE(ship);
        int hidden = 0;
        for (const Statek2D::Block& block : ship->ZajetePozycje) {
            const Vector2 place = block.object->Position().XY();
            hidden += place.y > top || Physics::OverlapPoint(place, LayerMask::Of({OnLayer::Platforms}));
        }
        EXPECT_EQ(hidden, 0) << "of " << ship->ZajetePozycje.size() << " blocks";
        DestroyNow(ship->object);
    }
}
