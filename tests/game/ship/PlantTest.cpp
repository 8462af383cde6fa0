#include <gtest/gtest.h>

#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/ship/RoomPlantGrowth.h"
#include "game/save/DataCr.h"
#include "game/ship/RoomPlantGrowth.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

// The vine grows as long as it has water, takes more from the captain, and gives him its fruit.
TEST(Vine, GrowsDrinksAndBearsFruit) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    RoomPlantGrowth& vine = *play.FindA<RoomPlantGrowth>();
    play.Run(100);
    size_t grown = vine.OccupiedCells.size();
    EXPECT_GE(grown, 14u);
    while (vine.GrowOneStep()) {}
    EXPECT_EQ(vine.OccupiedCells.size(), 48u);
    play.Run(3.5f);
    EXPECT_EQ(DataCr::instance->LoadListInt(vine.object->Get<ObiektZapisywalny>()->Nazwa + "__PlantGrowthCells").size(), 48u);

    vine.WaterAmount = 0;
    for (int& ripe : vine.FruitReadyAtUnix) ripe = 0;
    play.Run(1);
    play.Picture("vine-dry");
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::SpaceOwoc2), 0);
    MyFunction::Shared()->Player->SetPosition(vine.object->Position() + Vector3(8.5f, 1.2f));
    play.Run(0.7f);
    play.Picture("vine-thirsty");
    stock.DodajZasobDoSkrzyni(Zasoby::Water, 7);
    play.Run(1.5f);
    play.Picture("vine");
    EXPECT_GT(vine.WaterAmount, 8);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Water), 2);
    play.Run(10);
    EXPECT_GE(stock.IleTegoMamWZasobach(Zasoby::SpaceOwoc2), 10);
    EXPECT_TRUE(play.log.empty());
}
