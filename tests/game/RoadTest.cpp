/*
 * Plays one round trip in a single Play: ship, training place, pause, gate, ship again. Each leg
 * builds on the state the last one left, so the steps can't be reordered, and the asserts stop the
 * run where the next lines would have no player or scene to work with.
 */
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/combat/Life.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/MyFunction.h"
#include "tests/support/Way.h"

// From a chosen slot aboard, out through the hatch, and home again.
TEST(Road, LeadsFromTheShipToTheTrainingPlaceAndBack) {
    Play play;
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    // Kept through the scene changes, while its Player is read and checked anew after each.
    MyFunction& board = *MyFunction::Shared();
    ASSERT_TRUE(board.Player);
    play.Picture("aboard");

    EXPECT_TRUE(WalkToTheTrainingPlace(play));
    EXPECT_FALSE(Scenes::IsLoaded("MyShip"));
    play.Run(2.5f);
    ASSERT_TRUE(board.Player);
    EXPECT_TRUE(board.Player->Active());
    EXPECT_EQ(board.Player->Get<Life>()->LifeT, board.Player->Get<Life>()->Full());
    play.Picture("training");
    EXPECT_EQ(GameMenager::instance->CurrentGameState(), GameMenager::GameState::GamePlay);

    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_TRUE(play.IsOpen("Pause"));
    // Paused time creeps at 0.005 instead of standing at 0.
    EXPECT_NEAR(Time::Scale(), 0.005f, 0.0001f);
    play.Picture("pause");
    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_FALSE(play.IsOpen("Pause"));
    EXPECT_EQ(Time::Scale(), 1);

    // Over the gap, shooting, and to the gate home.
    board.Player->SetPosition({4, 2, 0});
    play.Run(1.2f);
    play.Picture("shooting");
    board.Player->SetPosition({34.5f, 2, 0});
    play.Run(0.7f);
    play.Picture("gate-home");
    play.Hold(Key::D);
    // Player can be gone once the way home begins, so that is tested first; otherwise Position
    // would be asked of nothing.
    EXPECT_TRUE(play.RunUntil([&] { return !board.Player || board.Player->Position().x > 40.6f; }, 6));
    play.Release(Key::D);
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(0.5f);
    EXPECT_FALSE(Scenes::IsLoaded("Planeta"));
    ASSERT_TRUE(board.Player);
    EXPECT_EQ(GameMenager::instance->CurrentGameState(), GameMenager::GameState::ShowOnlyKasa);
    play.Picture("home-again");
}
