#include <gtest/gtest.h>

#include "engine/ai/Paths.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Kokpit.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// In the view of the ship a button sends him to his seat: from the hangar up through the hatch, along the floors, and
// nowhere through space.
TEST(Cockpit, TheCaptainWalksThereByHimself) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 10));
    Captain()->Get<Body>()->SetPosition({-7, -4.8f});   // in the hangar, away from the lander
    play.Run(1);
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    play.Run(1);
    HudButtons::instance->Cockpit();
    ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    int outside = 0, high = 0;
    bool seated = play.RunUntil([&] {
        Vector2 at = Captain()->Position().XY();
        outside += !rooms.RoomAt(at);
        high += at.y > 2;
        return Kokpit::instance->SiedzeWKokpicie;
    }, 25);
    EXPECT_TRUE(seated) << Captain()->Position().x << " " << Captain()->Position().y;
    EXPECT_EQ(outside, 0);
    EXPECT_LT(high, 45) << "he floats over the floor";
    int up = 0;
    for (int frame = 0; frame < 240; ++frame) {
        play.Frame();
        up += !Kokpit::instance->SiedzeWKokpicie;
    }
    play.Picture("cockpit-seat");
    EXPECT_EQ(up, 0) << "he stays there";
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujStatkiem) << "the player goes on looking at his ship";
    MyShip_Manager::instance->Click_Btn_SterujLudkiem();
    play.Hold(Key::A);
    play.Run(1);
    play.Release(Key::A);
    EXPECT_FALSE(Kokpit::instance->SiedzeWKokpicie);
    EXPECT_TRUE(play.log.empty());
}

// When the area is won the seat lights up green, and whoever sits down there leaps with the whole ship.
TEST(Cockpit, LeapsWhenTheAreaIsWon) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Kokpit& seat = *Kokpit::instance;
    EXPECT_FALSE(seat.GotowyDoSkuku);
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    seat.object->SetActive(false);
    seat.object->SetActive(true);
    ASSERT_TRUE(seat.GotowyDoSkuku);
    play.Run(1);
    play.Picture("cockpit-ready");
    play.Hold(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return !seat.GotowyDoSkuku; }, 5));
    play.Release(Key::D);
    play.Run(2.5f);
    play.Picture("cockpit-leap");
    EXPECT_EQ(MyShip_Manager::instance->StanStatkuT(), MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki);
    EXPECT_TRUE(play.RunUntil([] { return DataCr::instance->InstDataKlas->Level == 2; }, 12)) << "the map opens the next area";
    EXPECT_TRUE(play.log.empty());
}

// A phone held upright is narrow; nose and engines are in view all the same.
TEST(Cockpit, ALeapShowsTheWholeShip) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyShipPage::instance->EfektPrzejsciaDoNowejGalaktyki(2);
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki; }, 12));
    play.Run(2);
    const Bounds ship = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0);
    EXPECT_GT(Camera::Main()->WorldToViewport(ship.Min()).x, 0);
    EXPECT_LT(Camera::Main()->WorldToViewport(ship.Max()).x, 1);
}

// Nobody steers in it. Who leaves for the title meanwhile has his stick on the screen again when he goes on.
TEST(Cockpit, ALeapThatHeLeavesGivesBackTheStick) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyShipPage::instance->EfektPrzejsciaDoNowejGalaktyki(2);
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki; }, 5));
    play.Press(Key::Escape);
    play.Run(1);
    ASSERT_TRUE(play.Find("Button_main_menu"));
    play.Tap(Device::PlaceOf(*play.Find("Button_main_menu")));
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 5));
    play.Run(1);
    ASSERT_TRUE(BeginAboard(play));
    EXPECT_TRUE(play.RunUntil([] { return !ControlSystemManager::Instance->IsVirtualJoystickBlocked(); }, 5));
}
