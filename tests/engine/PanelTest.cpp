/*
 * Drives a panel with a button and a number field by mouse, finger and keyboard. The panel is
 * described anew in every pass, and its button answers true in the pass that notices the click.
 * Counters show whether a press reached the panel or the game.
 */
#include <gtest/gtest.h>

#include "engine/input/Gestures.h"
#include "engine/panels/Panels.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

TEST(Panels, ClicksActInThePassThatReportsThemAndStayAwayFromTheGame) {
    Play play;
    int presses = 0, seed = 100;
    Panels::drawing.Add([&] {
        Panel::Area({0, 0, 300, 200}, [&] {
            if (Panel::Button("Push", 280, 60)) ++presses;
            Panel::Field("Seed", seed, 1);
        });
    });
    play.Run(0.1f);
    // Panel positions count down from the top and pointer positions up from the bottom.
    float top = static_cast<float>(Screen::height);
    int game = 0;
    Vector2 button(150, top - 40), field(200, top - 84);
    auto click = [&](Vector2 at) {
        Input::PointerMovedTo(at);
        play.Frame();
        Input::MouseChanged(MouseButton::Left, true);
        play.Frame();
        // Has to be read before the release, in the frame that saw the press.
        game += Input::WentDown(MouseButton::Left);
        Input::MouseChanged(MouseButton::Left, false);
        play.Run(0.1f);
    };
    click(button);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(game, 0);
    click({600, 100});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(game, 1);

    Gestures::touchStarted.Add([&](const Gesture&) { ++game; });
    Input::PointerMovedTo(button);
    play.Tap(button);
    EXPECT_EQ(presses, 2);
    EXPECT_EQ(game, 1);   // fingers belong to the panel as well
    play.Tap({600, 100});
    EXPECT_EQ(game, 2);

    click(field);
    EXPECT_TRUE(Input::Typing());
    // Moves the cursor behind "100", so that the 7 makes 1007.
    Input::KeyChanged(Key::End, true);
    play.Type("7");
    EXPECT_EQ(seed, 1007);
    play.Type("x");
    EXPECT_EQ(seed, 1007);
    click({600, 100});
    EXPECT_FALSE(Input::Typing());
}
