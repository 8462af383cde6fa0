/*
 * Plays the game through its own controls, once for each of five devices, and looks into the save
 * slot where the screen alone can't prove it. Walk adds two things to Hands: typing on the
 * keyboard on the screen with a pad, and numbered pictures. The test is a single script that
 * branches just where the devices differ. Its steps build on each other: the slot must hold a game
 * before it is armed and named, and the name is checked before the slot is deleted.
 */
#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "engine/ui/ScreenKeyboard.h"
#include "engine/window/Screen.h"
#include "game/flow/GameMenager.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Hands.h"

namespace {

struct Walk : Hands {
    Walk(const std::string& name, With with, const Engine::Options& options) : Hands(with, options), name(name) {}

    // With nothing but the gamepad, on the keyboard that is on the screen.
    void PressLetter(const std::string& sign) {
        Ref<ScreenKeyboard> keyboard = FindA<ScreenKeyboard>();
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(keyboard) << name;
        Ref<Object> key;
        for (const Ref<Label>& face : keyboard->object->GetAllBelow<Label>()) {
            if (face->Text() == sign) key = face->object->Parent();
        }
        ASSERT_TRUE(key) << name << sign;
        // The way is measured anew after every step, so a marker that jumped aside is still led to
        // the key. The limit of 20 keeps a key that can't be reached from holding up the test
        // forever.
        for (int steps = 0; steps < 20 && keyboard->marker->object->Parent() != key; ++steps) {
            Vector2 way = RectTransform::Of(*key)->WorldCenter() - keyboard->marker->WorldCenter();
            // The row comes first, then the place in the row. A way of (120, -60) gives Down, and
            // once the height is within 10, Right.
            if (std::fabs(way.y) > 10) Arrow(way.y > 0 ? MoveDirection::Up : MoveDirection::Down);
            else Arrow(way.x > 0 ? MoveDirection::Right : MoveDirection::Left);
        }
        Press(*pad, PadButton::A);
        Run(0.1f);
    }

    // The step counts pictures, not calls, so the numbers have no gaps: the mouse begins with
    // walk-mouse-1-title and walk-mouse-2-slots, while the gamepad has only walk-gamepad-1-name.
    void Look(const std::string& what) {
        if (with == With::Mouse || with == With::Finger || what == "name")
            Picture("walk-" + name + "-" + std::to_string(++step) + "-" + what);
    }

    std::string name;
    int step = 0;
};

}

// The first minutes of a player on every device: a slot gets a name and a game, the game leads back, the slot is emptied.
TEST(TitleWalk, ASlotFromItsNameToItsEnd) {
    struct Device {
        const char* name;
        With with;
        int width, height;
        bool phone;
    };
    for (const Device& device : {Device{"mouse", With::Mouse, 1600, 900, false}, Device{"keys", With::Keys, 1600, 900, false},
                                 Device{"gamepad", With::Gamepad, 1600, 900, false}, Device{"upright", With::Finger, 720, 1560, true},
                                 Device{"sideways", With::Finger, 1560, 720, true}}) {
        SCOPED_TRACE(device.name);
        Engine::Options options;
        options.width = device.width;
        options.height = device.height;
        options.phone = device.phone;
        // Made inside the loop, so that each device begins with a step of 0 and the Walk before it
        // is already gone. A failed ASSERT below ends the whole test, and the devices after it
        // aren't played.
        Walk play(device.name, device.with, options);
        play.Look("title");
        play.Use("Button_NEW_GAME");
        play.Look("slots");
        play.Use("Slot_01");
        if (device.phone) {
            play.Run(2);
            play.Look("terms");
            play.Use("WindowTwoBtn_UI/Panel/Buttons/Right");
        }
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 8));
        play.Run(1);
        ASSERT_TRUE(play.RunUntil([&] { return GameMenager::instance->Canvas_OnlyKasa->Active(); }, 25));   // the captain is awake
        play.Run(1);
        play.Look("game");

        if (play.with == With::Keys) play.Press(Key::Escape);
        else if (play.with == With::Gamepad) play.Press(*play.pad, PadButton::Start);
        else play.Use("Canvas_OnlyKasa/Safe/Settings");
        play.Run(1);
        ASSERT_TRUE(SettingsDialogController::IsOpen);
        play.Look("settings");
        play.Use("Button_main_menu");
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 5));
        play.Run(1);

        play.Use("Button_NEW_GAME");
        // The same frame is used twice: the first use arms the slot, and only after the second can
        // a name be entered.
        play.Use("Slot_01/IconFrame");
        play.Look("armed");
        play.Use("Slot_01/IconFrame");
        // The pad has to pick each sign and confirm with the key that shows the check mark; the
        // others type and use the save button.
        if (play.with == With::Gamepad) {
            for (const char* sign : {"z", "o", "e"}) play.PressLetter(sign);
            play.Look("name");
            play.PressLetter("✓");
            play.Run(1.2f);
        } else {
            play.Type("zoe");
            play.Run(0.2f);
            play.Look("name");
            play.Use("Button_save");
        }
        play.Look("named");
        // Slot_01 on the screen is slot 0 for the service.
        EXPECT_EQ(SaveSlotService::GetSlotDisplayName(0), "zoe");
        play.Use("Slot_01/IconFrame");
        play.Use("Slot_01/DeleteButton");
        play.Look("delete");
        play.Use("Button_delete");
        play.Look("empty");
        EXPECT_FALSE(SaveSlotService::InspectSlot(0).Exists);
        for (const std::string& line : play.log) ADD_FAILURE() << line;
    }
}
