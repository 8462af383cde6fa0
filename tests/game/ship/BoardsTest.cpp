#include <gtest/gtest.h>

#include "tests/support/Way.h"

// Whoever stays in front of a board has opened what it is for, once: after that he has to step aside first.
TEST(Boards, OpenWhatTheyAreFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    for (const auto& [board, window] : {std::pair("Kokpit/Crew board", "Team_UI"), std::pair("Hangar/Build board", "Budowanie_UI_")}) {
        SCOPED_TRACE(board);
        Ref<Object> wall = play.Find(board);
        ASSERT_TRUE(wall);
        for (int i = 0; i < 120 && !play.IsOpen(window); ++i) {
            captain->SetPosition(wall->Position() + Vector3(0.3f, -0.3f));
            play.Run(0.02f);
            if (i == 25) play.Picture(std::string("board-") + window);
        }
        ASSERT_TRUE(play.IsOpen(window));
        play.Run(1);
        play.Press(Key::Escape);
        EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen(window); }, 3));
        play.Run(2);
        EXPECT_FALSE(play.IsOpen(window));
        EXPECT_TRUE(ship.ScenKontener->Active());
        EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    }
    Ref<Object> wall = play.Find("Hangar/Ship board");
    for (int i = 0; i < 120 && ship.ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem; ++i) {
        captain->SetPosition(wall->Position());
        play.Run(0.02f);
    }
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujStatkiem);
}
