/*
 * Walks through windows with a gamepad's arrows and checks that the selection gets where it should
 * and comes back after a message. One test gathers the buttons in sight and goes to each of them,
 * choosing every step with Hands::Towards from the place reached so far. Both read the selection
 * from the current EventSystem, so the windows and the presses need time to take effect before it
 * is looked at.
 */
#include <gtest/gtest.h>

#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "tests/game/players/Gear.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

static Ref<Object> Selected() { return EventSystem::Current()->Selected(); }

// The middle of the control must be on the screen and, if it is in a list, also inside the list's
// viewport, or inside the list itself where it has no viewport.
static bool InSight(const Control& control) {
    const Vector2 place = Device::PlaceOf(*control.object);
    const Ref<ScrollView> list = control.object->GetAbove<ScrollView>();
    const Ref<RectTransform> view = list ? list->viewport ? list->viewport : list->object->Get<RectTransform>() : nullptr;
    return Rect(0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)).Contains(place) && (!view || view->WorldRect().Contains(place));
}

// With nine crew or more, many perks and many goods, windows are as full as they get.
TEST(Directions, LeadToEveryButton) {
    Play play;
    ASSERT_TRUE(TakeLaterGame(22));
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    const auto press = [&](MoveDirection way) {
        // The direction's number is the index here, so the order of the keys must match that of
        // MoveDirection.
        static constexpr Key Keys[] = {Key::None, Key::Left, Key::Up, Key::Right, Key::Down};
        device.Strike(Keys[static_cast<int>(way)]);
        play.Run(0.5f);
    };
    for (const char* window : {"Pause", "UI_Inventory", "Budowanie_UI_"}) {
        const Ref<InGameUILoader> loader = Object::Create("Loader")->Add<InGameUILoader>();
        loader->ScenName = window;
        loader->LoadUI();
        play.Run(1.5f);
        press(MoveDirection::Down);
        play.Picture(std::string("directions-") + window);
        std::vector<Ref<Control>> seen;
        for (Control* control : Control::All()) {
            // Gathered before the walk begins: what a list shows only after scrolling is not among
            // the goals.
            if (control->takesKeys && EventSystem::Reachable(*control) && InSight(*control)) seen.emplace_back(control);
        }
        EXPECT_GT(seen.size(), 2u) << window;
        for (const Ref<Control>& wanted : seen) {
            // Arrows can lead round in a circle, so 25 steps are the limit. The next goal is
            // sought from wherever this walk ended.
            for (int steps = 0; steps < 25 && Selected() != wanted->object; ++steps) {
                ASSERT_TRUE(Selected());
                press(Hands::Towards(*Selected()->Get<Control>(), *wanted));
            }
            EXPECT_EQ(Selected(), wanted->object) << window << ": no way to " << wanted->object->name;
            // Being selected is not enough: the walk may have scrolled the list, and he must still
            // see where he is.
            EXPECT_TRUE(InSight(*wanted)) << window << ": " << wanted->object->name;
        }
        loader->UnloadUI();
        play.Run(0.5f);
    }
}

TEST(Directions, GoOnBehindAMessage) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    SelectRoom(ship.MyShipSpamer->ListaZespRooms.at(0));
    UI_OknoRoom::instance->WlaczOknoTylkoZOpisem(ship.ZaznaczonyRoom);
    play.Run(1);
    device.Strike(Key::Down);
    play.Run(0.5f);
    const Ref<Object> before = Selected();
    ASSERT_TRUE(before);
    ship.BtnMoveCantMove();
    play.Run(1);
    EXPECT_TRUE(Selected() && Selected() != before);
    play.Picture("directions-message");
    // Enter answers the message, and the selection must return to the very button it was taken
    // from.
    device.Strike(Key::Enter);
    play.Run(1);
    EXPECT_EQ(Selected(), before);
}
