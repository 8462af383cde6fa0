/*
 * Follows goods into the ship's chest and the inventory window. One test fills the stock directly,
 * opens the window with a key and watches time nearly stop and come back. The other lets the
 * captain gather loot, ends the trip and compares the ship's stock with what he had gathered. Both
 * begin through shared helpers and wait for scenes or windows with a limit.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ui/RectTransform.h"
#include "game/captain/MagazynStatku.h"
#include "game/flow/GameMenager.h"
#include "game/places/PlaceGate.h"
#include "game/save/MyFunction.h"
#include "game/ship/ZasobyNaStatku.h"
#include "game/ui/UI_Inventory.h"
#include "tests/support/Way.h"

TEST(Inventory, ShowsWhatTheShipHoldsWhileTheGameStandsStill) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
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
    EXPECT_EQ(UI_Inventory::instance->KontenerNaZasoby->object->ChildCount(), 4);
    play.Picture("inventory");
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.2f);
    EXPECT_EQ(Time::Scale(), 1);
}

// Coins, ore and hearts come to the captain; what he gathers on a trip is in the ship's chest afterwards.
TEST(Collecting, BringsThingsHome) {
    Play play;
    ASSERT_TRUE(BeginInTheTrainingPlace(play));
    Ref<Object> captain = MyFunction::Shared()->Player, chest = play.Find("Chest");
    captain->SetPosition(chest->Position() + Vector3(-1, 1.3f, 0));
    play.Run(0.5f);
    play.Picture("chest");
    play.Run(3);
    play.Picture("loot");
    // A reference to the live list, still used after the scene has changed, so its owner must
    // outlast the trip. The counts are copied out first, because the list is empty once he is
    // home.
    const auto& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
    int coins = static_cast<int>(std::count(hold.begin(), hold.end(), Zasoby::Coins));
    int ore = static_cast<int>(std::count(hold.begin(), hold.end(), Zasoby::Ruda));
    EXPECT_GE(coins, 4);
    EXPECT_GE(ore, 2);
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    // Equal, not at least: the ship must have had none of either before.
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), coins);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), ore);
    EXPECT_TRUE(hold.empty());
    play.Picture("loot-aboard");
}
