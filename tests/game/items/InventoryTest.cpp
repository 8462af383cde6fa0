/*
 * Plays the running game through a Play object and checks the inventory window, the way gathered
 * goods travel home, and how long perks last. A test first brings the game to a known place with
 * BeginAboard or BeginOnAPlanet, and after that changes the shared singletons behind the windows:
 * stock, purse, crew and perks. It then reads the outcome back from the object tree or from those
 * same singletons. Windows take some time to open and redraw, so a Run or RunUntil stands between
 * an input and the check on it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/interface/Rows.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/OknoInventory.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/UI_Inventory.h"
#include "tests/support/Way.h"

TEST(Inventory, ShowsWhatTheShipHoldsWhileTheGameStandsStill) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 14);
    stock.DodajZasobDoSkrzyni(Zasoby::Water, 6);
    stock.DodajZasobDoSkrzyni(Zasoby::Uranium, 120);
    // Taking 4 of the 14 leaves some ore, so the chest still counts three kinds further down: ore,
    // water and uranium.
    stock.PobierzZasoby(Zasoby::Ruda, 4);
    stock.MyResoOnShip->SetItems(Zasoby::Ruda, 5);
    GameMenager::instance->PerkDataSO->DodajPerkiZdobytePozaGra("Perks/Shield");
    GameMenager::instance->PerkDataSO->DodajPerkiZdobytePozaGra("Perks/TripleShot");
    play.Run(0.2f);
    play.Picture("counters");

    play.Press(Key::I);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.3f);
    EXPECT_LT(Time::Scale(), 0.01f);
    UI_Inventory::instance->ClickBtnInventory(Zasoby::Uranium);
    play.Run(0.1f);
    // A row's name is a child as well: three kinds in the chest make four children.
    for (auto [row, things] : {std::pair("Shelves", 1), {"Chest", 3}, {"Crew", 1}}) EXPECT_EQ(play.Find("Stock/Items/Rows/" + std::string(row))->ChildCount(), things + 1) << row << ", with its name";
    play.Picture("inventory");
    stock.DodajZasobDoSkrzyni(Zasoby::Coins, 200);   // he buys some, with this window open
    play.Run(0.1f);
    // Four kinds and the name. The row has to follow the stock by itself, as nothing here asks for
    // a redraw.
    EXPECT_EQ(play.Find("Stock/Items/Rows/Chest")->ChildCount(), 5);

    play.Find("Purse tab")->Get<Toggle>()->Set(true);
    play.Run(0.1f);
    EXPECT_TRUE(play.Find("Purse/Empty")->Active());
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 120);
    // Unlike the chest, the purse page is told to redraw after the change. Its Money row has no
    // name among its children, so coins alone make one.
    play.FindA<OknoInventory>()->SpamujToCoMam();
    play.Run(0.1f);
    EXPECT_EQ(play.Find("Purse/Rows/Money")->ChildCount(), 1);
    EXPECT_FALSE(play.Find("Purse/Rows/Things")->Active());
    play.Picture("inventory-purse");

    play.Find("Perks tab")->Get<Toggle>()->Set(true);
    play.Run(0.3f);
    EXPECT_EQ(UI_Inventory::instance->PerkIkonki.size(), 2u);
    play.Picture("inventory-perks");
    // Raises the button's event directly, without a pointer, so this doesn't prove that the icon
    // can be hit on the screen.
    UI_Inventory::instance->KontenerNaPerki->object->Child(1)->Get<Button>()->clicked.Raise();
    play.Run(0.6f);
    EXPECT_TRUE(play.IsOpen("UI_ShortInfo"));
    play.Picture("inventory-perk");
    play.Find("Crew tab")->Get<Toggle>()->Set(true);
    // The result isn't checked: this just gives the note time to go before the picture is taken.
    play.RunUntil([&] { return !play.IsOpen("UI_ShortInfo"); }, 10);
    EXPECT_EQ(UI_Inventory::instance->KontenerNaCrewKarty->object->ChildCount(), 3);
    play.Picture("inventory-crew");
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.2f);
    EXPECT_EQ(Time::Scale(), 1);
}

// Ten of them don't fit: keys lead along the row, and it follows.
TEST(Inventory, KeysReachTheWholeCrew) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    auto& roster = DataCr::instance->InstDataKlas->DictMyZaloganci;
    // Must come before the window opens. Seven more under keys of their own, beside the three of a
    // new game, make the ten expected in the row.
    for (int i = 0; i < 7; ++i) roster["Another " + std::to_string(i)] = roster.begin()->second;
    play.Press(Key::I);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.3f);
    play.Find("Crew tab")->Get<Toggle>()->Set(true);
    play.Run(0.3f);
    Ref<Object> row = UI_Inventory::instance->KontenerNaCrewKarty->object;
    ASSERT_EQ(row->ChildCount(), 10);
    EventSystem::Current()->Select(row->Child(4));
    for (int i = 0; i < 5; ++i) {
        play.Press(Key::Right);
        play.Run(0.5f);
    }
    EXPECT_EQ(EventSystem::Current()->Selected(), row->Child(9));
    // Selection alone could run on out of view. Measured in the row's parent, the last card must
    // lie within 400 to either side of the origin, so the row has to have moved along.
    EXPECT_LT(std::fabs(row->Parent()->PointToLocal(row->Child(9)->Position()).x), 400) << "the last one is in sight";
    play.Picture("inventory-crew-end");
}

// In a new game, or after all have fallen.
TEST(Inventory, ShowsEachPageWithoutACrew) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->DictMyZaloganci = New;
    play.Press(Key::I);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Inventory"); }, 2));
    play.Run(0.3f);
    // Crew comes twice, so that the empty page is also left and entered again.
    for (const char* page : {"Crew", "Stock", "Crew", "Perks"}) {
        play.Click(play.Find("Tabs/" + std::string(page) + " tab")->Get<RectTransform>()->WorldCenter());
        play.Run(0.2f);
        EXPECT_TRUE(UI_Inventory::instance->object->FindChild("Panel/" + std::string(page))->Active()) << page;
    }
    // The message after << is evaluated on failure alone, so front() isn't called on an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Coins, ore and hearts come to the captain; what he gathers on a trip is in the ship's chest afterwards.
TEST(Collecting, BringsThingsHome) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    Ref<Object> captain = MyFunction::Shared()->Player, chest = DigOut("BuriedChest");
    ASSERT_TRUE(chest);
    play.Run(0.3f);
    captain->SetPosition(chest->Position() + Vector3(1.5f, 1.5f, 0));
    play.Run(0.5f);
    play.Picture("chest");
    play.Run(3);
    play.Picture("loot");
    const auto& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
    // Counted into plain numbers now, because hold is a reference and has to read empty once the
    // goods are aboard.
    int coins = static_cast<int>(std::count(hold.begin(), hold.end(), Zasoby::Coins));
    const auto& towed = captain->Get<ToCoCiagnieNaLinie>()->ListaObiektowKtoreNiose;
    auto ore = std::count_if(towed.begin(), towed.end(), [](const auto& item) { return item.itemType == Zasoby::Ruda; });
    EXPECT_GE(coins, 4);
    EXPECT_GE(ore, 2);
    // Comes before the trip ends: the ore still hangs on his line, and the check aboard expects
    // the full count of it.
    ToCoCiagnieNaLinie::WszyscyOddaja();   // the lander comes for him
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(5);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), coins);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), ore);
    EXPECT_TRUE(hold.empty());
    play.Picture("loot-aboard");
}

// What was gained before a trip holds for that trip, also when the game was closed meanwhile.
TEST(Perks, HoldForOneTrip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PerkData& perks = *GameMenager::instance->PerkDataSO;
    // Four names go in, but three perks come into use below: the one called Gone is dropped. The
    // shield given twice counts twice.
    for (const char* name : {"Perks/Shield", "Perks/Shield", "Perks/FireRate", "Perks/Gone"}) perks.DodajPerkiZdobytePozaGra(name);
    EXPECT_EQ(perks.Tarcza, 0);
    // This call puts the gathered perks in force; until then Tarcza stays 0.
    perks.ResetOnNewGame();
    EXPECT_EQ(perks.Tarcza, 2);
    EXPECT_FLOAT_EQ(perks.FireRateIncrease, 0.05f);
    perks.SavePerkList();
    // Clearing between saving and loading proves that the values come from the save and not from
    // memory.
    perks.KasujeUzbieranePerkiNaMyShip();
    perks.LoadPerki();
    EXPECT_EQ(perks.Tarcza, 2);
    EXPECT_EQ(perks.Used_perks_List.size(), 3u);
    // Nothing was gained since the last call, so the next trip starts without a shield.
    perks.ResetOnNewGame();
    EXPECT_EQ(perks.Tarcza, 0);
}
