/*
 * Opens a list of windows one after another, with a gamepad and with a finger on a flat and on an
 * upright phone, and leaves each by keys that Device turns into presses or taps. Each window gets
 * a loader of its own, so it needs none of the game's usual ways to it. A window must be gone
 * before the next one opens, because all of them share one running game.
 */
#include <gtest/gtest.h>

#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/interface/InGameUILoader.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

namespace {

struct Player {
    const char* name;
    With with;
    Engine::Options screen;
};

// What isn't scrolled lies on the screen, and is large enough for a thumb.
void ExpectRoomForAThumb() {
    for (const Control* control : Control::All()) {
        // Controls that can't be reached just now don't count, nor do those in a scrolled list,
        // which may lie beyond the edge.
        if (!EventSystem::Reachable(*control) || control->object->GetAbove<ScrollView>()) continue;
        const Rect place = RectTransform::Of(*control->object)->WorldRect();
        // One pixel of slack on each side is for rounding.
        EXPECT_TRUE(place.x > -1 && place.y > -1 && place.Max().x < Screen::width + 1 && place.Max().y < Screen::height + 1) << control->object->name;
        // The shorter side decides: 200 by 48 is too small.
        EXPECT_GT(std::min(place.width, place.height), 50) << control->object->name;
    }
}

}

// Whatever opens can be worked and left by who has nothing but a gamepad, or a finger. Pictures: window-*.
TEST(WindowsByHand, AllCanBeLeft) {
    for (const Player& player : {Player{"gamepad", With::Gamepad, {}}, {"flat", With::Finger, FlatPhone()},
                                 {"upright", With::Finger, UprightPhone()}}) {
        Play play("", player.screen);
        StartLaterGame();
        Device device(player.with);
        play.Run(1.5f);
        if (player.screen.phone) device.Strike(Key::Enter);   // the terms
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(1);
        device.Strike(Key::Down);   // so that the gamepad is in use
        play.Run(0.1f);
        for (const char* window : {"Team_UI", "UI_Equipment", "UI_Inventory", "Coins_UI", "NeedMoney_UI", "Pause", "Budowanie_UI_", "Setings_UI", "UI_DanieNagrody", "Perk_UI", "UI_Planety"}) {
            SCOPED_TRACE(std::string(player.name) + " " + window);
            const Ref<InGameUILoader> loader = Object::Create("Loader")->Add<InGameUILoader>();
            loader->ScenName = window;
            loader->LoadUI();
            EXPECT_TRUE(play.RunUntil([&] { return loader->CzyTakaScenaJestJuzWczytana(); }, 2));
            // This window is told what is lacking only once it is there; for the others there is
            // no instance, and nothing happens.
            if (NeedMoney_UI::instance) NeedMoney_UI::instance->WhatNeed(Zasoby::Coins, 20);
            play.Run(1.2f);
            play.Picture("window-" + std::string(player.name) + "-" + window);
            // A gamepad can do nothing without a selected element, and a finger needs no selection
            // but room.
            if (player.with == With::Gamepad) EXPECT_TRUE(EventSystem::Current()->Selected());
            else ExpectRoomForAThumb();
            const bool gives = loader->ScenName == "UI_DanieNagrody" || loader->ScenName == "Perk_UI";   // it is left by taking it
            const bool twice = player.with == With::Gamepad && !gives;   // to the exit, and out
            // On the gamepad Team_UI gets Escape twice, while Perk_UI gets Escape twice and then
            // Enter twice. A finger gets all four for every window.
            for (Key key : twice ? std::vector{Key::Escape, Key::Escape} : std::vector{Key::Escape, Key::Escape, Key::Enter, Key::Enter}) {
                // Stops as soon as the window is gone, so that no further key reaches what lies
                // beneath it.
                if (!loader->CzyTakaScenaJestJuzWczytana()) break;
                device.Strike(key);
                play.Run(0.8f);
            }
            EXPECT_TRUE(play.RunUntil([&] { return !loader->CzyTakaScenaJestJuzWczytana(); }, 3));
            // Also clears away a window that failed to close, so that it can't disturb the next.
            loader->UnloadUI();
            play.Run(0.3f);
        }
        // The first line is read only when the check fails, and then the log isn't empty.
        EXPECT_TRUE(play.log.empty()) << play.log[0];
    }
}
