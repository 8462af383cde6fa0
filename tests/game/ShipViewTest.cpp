/*
 * Goes once into the ship view and back. A click on the garden wall selects its room, the bottom
 * button opens the room's card, and Escape then undoes this in steps. Each step needs the pause
 * before it and builds on the state the last one left in MyShip_Manager.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/interiors/Room.h"
#include "game/ship/MyShip_Manager.h"
#include "tests/support/Way.h"

// The captain steps back: the whole ship is seen, a tap selects a room, the bar tells about it.
TEST(ShipView, SelectsRooms) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(2.5f);
    play.Picture("first-words");
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.Click_Btn_SterujStatkiem();
    play.Run(1.5f);
    play.Picture("ship-view");

    // Projected only after the camera has had time to step back; an earlier screen position would
    // miss the wall.
    Vector3 garden = play.Find("Garden/Wall")->Position();
    play.Click(Camera::Main()->WorldToScreen(garden).XY());
    play.Run(0.5f);
    ASSERT_TRUE(ship.ZaznaczonyRoom);
    EXPECT_EQ(ship.ZaznaczonyRoom->object->name, "Garden");
    play.Picture("room-selected");
    ship.BtnBottomClicked();
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("WindowTwoBtn_UI"));
    play.Picture("room-card");
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("WindowTwoBtn_UI"));
    // The first Escape closes only the card; this second one drops the selection and hands control
    // back to the captain.
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(ship.ZaznaczonyRoom);
    EXPECT_EQ(ship.ObecnyStanInterfacuT, MyShip_Manager::StanInterfacu::SterujLudkiem);
    play.Picture("captain-again");
}
