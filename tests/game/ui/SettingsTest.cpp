/*
 * Plays through the settings dialog from outside, by mouse, keys and gamepad, and checks what it
 * does to the game around it: time, input, sound, language, saves and the way to steer. Most tests
 * start from Settings, which is a Play already aboard with the dialog open, and go from page to
 * page with Push. After closing they let time run before they look, because time and sound come
 * back gradually. Several end by reading the log, where an unexpected line counts as a failure.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/audio/LowPassFilter.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundListener.h"
#include "engine/data/Files.h"
#include "engine/language/Language.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/progress/AnalyticsManager.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/save/SaveSlotService.h"
#include "game/ship/rooms/RoomAcousticsManager.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Way.h"

namespace {

struct Settings : Play {
    Settings() {
        // EXPECT and not ASSERT, because ASSERT returns from the function and GoogleTest does not
        // allow that in a constructor.
        EXPECT_TRUE(BeginAboard(*this));
        SettingsDialogController::Show();
        Run(0.8f);
    }
    // Clicks at the middle of the button on the screen, so the button must really be within reach
    // of the pointer. False means that the open page has no such button, which lets a test stop
    // there with ASSERT_TRUE.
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
    SettingsDialogController::Show();   // once is enough
    ASSERT_TRUE(play.Push("sound"));
    Rect slider = RectTransform::Of(*play.Find("SliderRow_music")->GetBelow<Slider>()->object)->WorldRect();
    play.Click({slider.x + 0.8f * slider.width, slider.y + 0.5f * slider.height});
    // The click lands at 0.8 of the slider's rectangle, and values from 0.79 to 0.91 pass, so the
    // test does not depend on how far the handle can travel.
    EXPECT_NEAR(GameSettingsService::MusicVolume(), 0.85f, 0.06f);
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
    // Only a change of this text is asked for, so the test need not know the words of either
    // language.
    std::string before = play.Find("Button_back")->GetBelow<Label>()->Text();
    play.Press(Key::Up);   // from the way back to the selector
    play.Press(Key::Enter);
    play.Run(0.5f);
    EXPECT_EQ(Language::Current().code, "pl");
    // The running game and the stored setting are checked apart: the first changes the texts now,
    // the second is for the next start.
    EXPECT_EQ(GameSettingsService::LanguageCode(), "pl");
    EXPECT_NE(play.Find("Button_back")->GetBelow<Label>()->Text(), before);
    SettingsDialogController::Close();
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
}

TEST(SettingsDialog, LeadsBackToTheTitleOnceTheGameIsSaved) {
    Settings play;
    const std::string blocked = SaveSlotService::GetSavePath(0) + ".tmp";
    EXPECT_TRUE(DataCr::instance->LastLocalSaveSucceeded());
    // A directory in the place of the temporary file makes the save fail, as no file can be
    // written under that name.
    std::filesystem::create_directory(blocked);
    ASSERT_TRUE(play.Push("main_menu"));
    EXPECT_FALSE(play.IsOpen("UI_ShortInfo")) << "one window tells it";
    ASSERT_TRUE(play.Push("ok"));   // of the page that tells it
    EXPECT_TRUE(play.Find("Button_main_menu"));
    // After a failed save the player is back on the main page with the game still halted, and
    // nothing has been left behind.
    EXPECT_LT(Time::Scale(), 0.01f);
    std::filesystem::remove(blocked);
    // The failed save may have written to the log. From here on an entry would be a new mistake.
    play.log.clear();
    ASSERT_TRUE(play.Push("main_menu"));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 3));
    play.Run(0.5f);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Sound::volume, 1);
    EXPECT_TRUE(play.log.empty());
}

TEST(SettingsDialog, AResetStartsOverOnTheTitle) {
    Settings play;
    // A level that no new game has: it must outlast the cancelled reset and be gone after the
    // confirmed one.
    DataCr::instance->InstDataKlas->Level = 7;
    for (const char* button : {"help", "data", "reset", "cancel"}) ASSERT_TRUE(play.Push(button)) << button;
    EXPECT_EQ(DataCr::instance->InstDataKlas->Level, 7);
    // Starts at data and not at help, because cancel went back to the help page.
    for (const char* button : {"data", "reset", "confirm"}) ASSERT_TRUE(play.Push(button)) << button;
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 3));
    play.Run(0.5f);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    ASSERT_TRUE(BeginAboard(play));
    EXPECT_EQ(DataCr::instance->InstDataKlas->Level, 1);
    // These must be there again in the game that follows the reset, not only in the first one
    // since the program started.
    EXPECT_TRUE(play.FindA<AnalyticsManager>());
    EXPECT_TRUE(play.FindA<RoomAcousticsManager>()) << "or no room sounds like one until the program starts anew";
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

// Whoever reopens them quickly must not end up in a quieter game.
TEST(SettingsDialog, MuffleTheGameAndGiveItsSoundBack) {
    Settings play;
    Ref<LowPassFilter> filter = SoundListener::Current()->object->Get<LowPassFilter>();
    ASSERT_TRUE(filter);
    EXPECT_NEAR(Sound::volume, 0.4f, 0.001f);
    EXPECT_NEAR(filter->cutoff, 1200, 1);
    for (int times = 0; times < 3; ++times) {
        SettingsDialogController::Close();
        play.RunUntil([] { return !SettingsDialogController::IsOpen; }, 2);
        // Reopens while the sound is still on its way back. If the dialog took the volume of that
        // moment for the normal one, say 0.5, it would later return to 0.5, and each round would
        // make it quieter.
        play.Run(0.1f);
        SettingsDialogController::Show();
        play.Run(0.1f);
    }
    SettingsDialogController::Close();
    play.Run(1);
    EXPECT_NEAR(Sound::volume, 1, 0.001f);
    EXPECT_FALSE(filter->Enabled());
}

TEST(SettingsDialog, AGamepadWorksThem) {
    Play play;
    // Connected before the game begins, so that the gamepad is the way to steer by the time the
    // controls page opens.
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    auto press = [&](std::initializer_list<PadButton> buttons) {
        // The buttons of one call follow each other without a pause; only the last is given time
        // to change the page.
        for (PadButton button : buttons) play.Press(pad, button);
        play.Run(0.7f);
    };
    using enum PadButton;
    press({Start});
    ASSERT_TRUE(SettingsDialogController::IsOpen);
    press({A});                                // sound
    float before = GameSettingsService::MusicVolume();
    press({Up, Up, Up, Up, Right, Right});     // from the way back to the first slider
    EXPECT_GT(GameSettingsService::MusicVolume(), before);
    play.Picture("settings-gamepad");
    press({B});
    // Sound, gameplay, controls: two steps down from the first button.
    press({Down, Down, A});                    // controls
    EXPECT_EQ(ControlSystemManager::Instance->ActiveControlType, ControlType::PhysicJoystickV2) << "it is in use";
    press({Up, Up, Left, A});                  // over the slider to the other card
    play.Run(0.5f);
    EXPECT_EQ(ControlSystemManager::Instance->ActiveControlType, ControlType::KeyboardMouseV2);
    play.Picture("settings-gamepad-controls");
    press({B});
    press({B});
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

// Where only one way to steer is offered, touching it is no choice: a gamepad that comes later steers as ever.
TEST(SettingsDialog, TheOnlyWayToSteerShutsOutNoGamepad) {
    Settings play;
    ASSERT_TRUE(play.Push("controls"));
    play.Click(RectTransform::Of(*play.Find("Mode KeyboardMouseV2"))->WorldCenter().XY());
    play.Run(1);
    SettingsDialogController::Close();
    play.Run(1);
    const float before = Captain()->Position().x;
    // The stick is pushed and never let go, so the captain walks for the whole 0.7 seconds.
    Controllers::AxisMoved(Controllers::Connect("pad", "Pad"), PadAxis::LeftX, 1);
    play.Run(0.7f);
    EXPECT_GT(Captain()->Position().x, before + 1);
}

// The system may end a phone's game that was put away, whatever is open there.
TEST(SettingsDialog, WhatWasSetLastsOnceThePhoneIsPutAway) {
    OwnFolder home, asItLay;
    {
        Play play("MainMenu_Parallax", {.phone = true, .dataFolder = home.path});
        play.Run(1);
        SettingsDialogController::Show();
        play.Run(0.8f);
        GameSettingsService::SetMusicVolume(0.7f);
        Engine::paused.Raise(true);
        // Copied right after the pause and before the first Play ends, so that anything written on
        // an orderly exit cannot help. The copy is what a program ended by the system would leave.
        for (const std::string& name : Files::List(home.path)) Files::Write(asItLay.path + "/" + name, Files::Read(home.path + "/" + name));
    }
    Play play("", {.dataFolder = asItLay.path});
    ASSERT_TRUE(BeginAboard(play));   // his first game
    EXPECT_FLOAT_EQ(GameSettingsService::MusicVolume(), 0.7f);
}

TEST(SettingsDialog, OpensAndClosesAboardWithEscape) {
    Play play;
    StartLaterGame();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(2);
    // The second round shows that closing has left nothing behind that keeps the dialog from
    // opening again.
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
    // Going round three times brings out what only fails once a scene is loaded again. The log is
    // the only judge here.
    for (int visit = 0; visit < 3; ++visit) {
        StartLaterGame();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(3);
        Scenes::Load(GameLaunchFlow::MainMenuSceneName);
        play.Run(2);
    }
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

