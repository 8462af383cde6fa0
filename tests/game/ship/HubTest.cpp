#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "tests/support/Way.h"

// Placed at a plus, a new room is paid, stands and can be moved and taken away again.
TEST(Hub, BuildsMovesAndRemovesARoom) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    auto pressAPlus = [&](size_t which) {
        const std::vector<Ref<Object>>& places = ship.MyShipSpamer->Buttons();
        ASSERT_LT(which, places.size());
        play.Click(Camera::Main()->WorldToScreen(places[which]->Position()).XY());
    };
    auto rooms = [&] { return ship.SO_ShipRooms->AllRoomsStatku.size(); };
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    size_t before = rooms();

    play.Press(Key::B);
    play.Run(2);
    play.Picture("build-menu");
    EXPECT_LT(Time::Scale(), 0.01f);
    Ref<Bud_Window> card = BudowanieUI::instance->ZespamowaneRodzaje.At(ShipRooms::RodzajCzesciStatku::KorytarzPionowy);
    int price = card->So_Part->priceData.ItemsList.at(0).ilosc;
    card->buttonBuy->_button->clicked.Raise();
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
    EXPECT_EQ(Time::Scale(), 1);
    play.Picture("places-for-a-room");
    pressAPlus(0);
    play.Run(0.4f);
    play.Picture("room-lands");
    EXPECT_EQ(rooms(), before + 1);
    play.Run(2.5f);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 60 - price);
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);

    Ref<Room> shaft = ship.SO_ShipRooms->AllRoomsStatku.back();
    Vector3 stood = shaft->object->Position();
    ship.ShowRoom(shaft);
    ship.BtnBottomClicked();
    play.Run(0.5f);
    play.Picture("room-card");
    UI_OknoRoom::instance->OknoUpgradeSkr->Move();
    play.Run(1);
    pressAPlus(0);
    play.Run(3);
    EXPECT_NE(shaft->object->Position(), stood);

    ship.ShowRoom(shaft);
    ship.BtnBottomClicked();
    play.Run(0.5f);
    UI_OknoRoom::instance->OknoUpgradeSkr->Remove();
    play.Run(0.5f);
    play.Picture("room-goes");
    play.Click(play.Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());
    play.Run(0.5f);
    EXPECT_EQ(rooms(), before);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 60 - price + 2);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Entering a state again leaves it first: no on-screen joystick stays away for ever.
TEST(Hub, StatesGiveBackWhatTheyTook) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    using enum MyShip_Manager::StanInterfacu;
    for (auto state : {SterujStatkiem, SterujStatkiem, WtrakcieBudowania, WtrakcieBudowania}) {
        ship.SetObecnyStanInterfacu(state);
        EXPECT_TRUE(ControlSystemManager::Instance->IsVirtualJoystickBlocked());
    }
    ship.SetObecnyStanInterfacu(SterujLudkiem);
    EXPECT_FALSE(ControlSystemManager::Instance->IsVirtualJoystickBlocked());
}

// The ship waits below the map and is there again at once, with everybody in it.
TEST(Hub, WaitsBelowTheMap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<Object> captain = MyFunction::Shared()->Player;
    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(captain->Active());
    EXPECT_TRUE(play.IsOpen("MyShip"));
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_TRUE(captain->Active());
    EXPECT_FALSE(play.IsOpen("UI_Space"));
    play.Picture("back-from-the-map");
    play.Hold(Key::A);
    Vector3 stood = captain->Position();
    play.Run(0.5f);
    EXPECT_LT(captain->Position().x, stood.x - 1);
}

// An upright phone shows one room at a time.
TEST(Hub, BuildMenuTurnsWithThePhone) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Screen::SetSize(720, 1280);
    play.Run(0.5f);
    MyShip_Manager::instance->BtnClick_BudujUI();
    play.Run(1.5f);
    play.Picture("build-menu-upright");
    EXPECT_TRUE(play.Find("Carousel"));
    Screen::SetSize(1280, 720);
    play.Run(0.3f);
    EXPECT_FALSE(play.Find("Carousel"));
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
}
