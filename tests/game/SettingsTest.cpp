/*
 * Drives the settings dialog with keys and clicks and checks that it holds the game while open and
 * gives time and input back when it goes. A Play with the dialog already open serves the first
 * tests; later ones use a plain Play and go through the ship or the title themselves. The last
 * test checks the time holds on their own, without a dialog.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/flow/GameMenager.h"
#include "game/flow/TimeHolds.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/SettingsDialogController.h"
#include "tests/support/Play.h"

namespace {

// A Play that is already aboard with the dialog open. The constructor uses EXPECT because a fatal
// ASSERT returns from its function in a way that C++ doesn't allow in constructors.
struct Settings : Play {
    Settings() {
        GameLaunchFlow::StartSelectedSlot("GamePlay");
        EXPECT_TRUE(RunUntil([&] { return IsOpen("MyShip"); }, 5));
        Run(0.5f);
        SettingsDialogController::Show();
        Run(0.8f);
    }
    // Clicks the middle of the button and gives the dialog 0.8 s to react. True means the button
    // was found, not that the click did something.
    bool Push(const std::string& button) {
        Ref<Object> found = Find("Button_" + button);
        if (!found) return false;
        Click(RectTransform::Of(*found)->WorldCenter().XY());
        Run(0.8f);
        return true;
    }
};

}

TEST(SettingsDialog, StopsTheGameAndGivesItBack) {
    Settings play;
    EXPECT_LT(Time::Scale(), 0.01f);
    EXPECT_TRUE(GameMenager::instance->IsPlayerInputStopped());
    play.Picture("settings");
    // A second dialog on top would need more Escapes than the two below.
    SettingsDialogController::Show();   // once is enough
    ASSERT_TRUE(play.Push("sound"));
    play.Picture("settings-sound");
    play.Press(Key::Escape);            // back
    play.Run(0.8f);
    EXPECT_TRUE(SettingsDialogController::IsOpen);
    play.Press(Key::Escape);            // and out
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(GameMenager::instance->IsPlayerInputStopped());
    EXPECT_TRUE(play.log.empty());
}

TEST(SettingsDialog, SpeaksTheNewLanguageAtOnceAndNextTime) {
    Settings play;
    ASSERT_TRUE(play.Push("language"));
    std::string before = play.Find("Button_back")->GetBelow<Label>()->Text();
    play.Press(Key::Up);   // from the way back to the selector
    play.Press(Key::Enter);
    play.Run(0.5f);
    EXPECT_EQ(Language::Current().code, "pl");
    EXPECT_EQ(GameSettingsService::LanguageCode(), "pl");
    EXPECT_NE(play.Find("Button_back")->GetBelow<Label>()->Text(), before);
    SettingsDialogController::Close();
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
}

TEST(SettingsDialog, LeadsBackToTheTitle) {
    Settings play;
    ASSERT_TRUE(play.Push("main_menu"));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 3));
    play.Run(0.5f);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(play.log.empty());
}

TEST(SettingsDialog, OpensAndClosesAboardWithEscape) {
    Play play;
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(2);
    // Twice, since a hold left over from the first round would show in the second.
    for (int times = 0; times < 2; ++times) {
        play.Press(Key::Escape);
        play.Run(0.5f);
        EXPECT_TRUE(SettingsDialogController::IsOpen);
        EXPECT_LT(Time::Scale(), 0.01f);
        if (times == 0) play.Picture("settings-aboard");
        play.Press(Key::Escape);
        play.Run(1);
        EXPECT_FALSE(SettingsDialogController::IsOpen);
        EXPECT_EQ(Time::Scale(), 1);
    }
}

TEST(SettingsDialog, TheGameGoesOnAfterAVisitToTheTitle) {
    Play play;
    for (int visit = 0; visit < 3; ++visit) {
        GameLaunchFlow::StartSelectedSlot("GamePlay");
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(3);
        Scenes::Load(GameLaunchFlow::MainMenuSceneName);
        play.Run(2);
    }
    // Read after the third visit, so a complaint from any round fails the test.
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

TEST(TimeHoldsTest, EndInAnyOrder) {
    Play play;
    // Their addresses alone matter, as the owners of the holds, so they need no values.
    int a, b;
    Time::SetScale(0.8f);
    TimeHolds::Begin(&a, 0.1f);
    TimeHolds::Begin(&b, 0);
    // The first to begin ends first, and b still holds 0. With b gone the 0.8 from before returns,
    // and ending b again changes nothing.
    TimeHolds::End(&a);
    EXPECT_EQ(Time::Scale(), 0);
    TimeHolds::End(&b);
    TimeHolds::End(&b);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.8f);
}
