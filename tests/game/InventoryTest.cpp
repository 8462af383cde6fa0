#include <gtest/gtest.h>

#include "engine/ui/RectTransform.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/ship/ZasobyNaStatku.h"
#include "game/ui/UI_Inventory.h"
#include "tests/support/Play.h"

TEST(Inventory, ShowsWhatTheShipHoldsWhileTheGameStandsStill) {
    Play play;
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(play.RunUntil([] { return ZasobyNaStatku::instance && Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 14);
    stock.DodajZasobDoSkrzyni(Zasoby::Water, 6);
    stock.DodajZasobDoSkrzyni(Zasoby::Uranium, 120);
    stock.PobierzZasoby(Zasoby::Ruda, 4);
    play.Run(0.2f);
    play.Picture("counters");

    play.Press(Key::I);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.3f);
    EXPECT_LT(Time::Scale(), 0.01f);
    UI_Inventory::instance->ClickBtnInventory(Zasoby::Uranium);
    play.Run(0.1f);
    EXPECT_EQ(UI_Inventory::instance->KontenerNaZasoby->object->ChildCount(), 3);
    play.Picture("inventory");
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.2f);
    EXPECT_EQ(Time::Scale(), 1);
}
