/*
 * Plays with made-up touches, pointer moves and pad presses, and checks what the controls make of
 * them. The joystick tests build a phone with PhoneGame, move a finger and read the movement that
 * reaches the player, so the whole way from touch to mapped action is covered. The menu tests
 * watch which button is selected as pad and pointer take turns, and how objects react when the
 * control type changes.
 */
#include <gtest/gtest.h>

#include "engine/input/Gestures.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/DeviceDependent.h"
#include "game/controls/MenuFocus.h"
#include "game/hud/ImprovedVirtualJoystick.h"
#include "game/interface/InGameUILoader.h"
#include "tests/support/Play.h"

namespace {

// A phone at the size the joystick was drawn for, so that canvas units are pixels.
struct PhoneGame : Play {
    static Engine::Options Phone() {
        Engine::Options options;
        options.phone = true;
        options.width = 1600;
        options.height = 900;
        return options;
    }
    Ref<ControlSystemManager> manager;
    Ref<ImprovedVirtualJoystick> joystick;

    PhoneGame() : Play("", Phone()) {
        Object::Create("Events")->Add<EventSystem>();
        Ref<Object> object = Object::Create("Controls");
        // Stays inactive until the scene name and the loader are set, so that nothing on it starts
        // half wired. The run after that gives the joystick's scene time to load before it is
        // looked up.
        object->SetActive(false);
        Ref<InGameUILoader> loader = object->Add<InGameUILoader>();
        loader->ScenName = "VirtualJoystick";
        manager = object->Add<ControlSystemManager>();
        manager->VirtualJoystickScenLoader = loader;
        object->SetActive(true);
        Run(0.1f);
        joystick = FindA<ImprovedVirtualJoystick>();
    }
    Vector2 Stick() { return ControlSystemManager::GetMovementInput(manager->player); }
    void Move(Vector2 to, int finger = 0) {
        Input::TouchMoved(finger, to);
        Frame();
        Frame();   // the mapped actions follow in the next one
    }
};

}

TEST(ScreenJoystick, AnswersLikeAStickThatFollowsTheThumb) {
    PhoneGame play;
    ASSERT_TRUE(play.joystick);
    float range = play.joystick->EffectiveMaxRange();
    EXPECT_NEAR(range, 96, 0.1f);
    Input::TouchBegan(0, {300, 300});
    play.Frame();
    // 9.6 pixels of 96 lie in the dead zone, so nothing reaches the player.
    play.Move({300 + range * 0.1f, 300});
    EXPECT_EQ(play.Stick(), Vector2());
    play.Move({300 + range * 0.6f, 300});
    // Not 0.6, though the thumb is at 0.6 of the range: the strength is shaped on the way.
    // NormalizedValue gives only the direction, at full length, and Magnitude the strength.
    EXPECT_NEAR(play.Stick().x, 0.49f, 0.02f);
    EXPECT_EQ(play.joystick->NormalizedValue(), Vector2(1, 0));
    EXPECT_NEAR(play.joystick->Magnitude(), play.Stick().x, 0.001f);
    // The thumb is at 588 and the base may trail it by 96 at most, so the base is drawn to 492.
    // That is the middle in the next step, and 396 after it is full left.
    play.Move({300 + range * 3, 300});
    EXPECT_NEAR(play.Stick().x, 1, 0.001f);
    play.Move({300 + range * 2, 300});   // the base came along: back by its range is the middle
    EXPECT_NEAR(play.Stick().x, 0, 0.001f);
    play.Move({300 + range, 300});
    EXPECT_NEAR(play.Stick().x, -1, 0.001f);

    Input::TouchBegan(1, {200, 500});   // another finger changes nothing
    play.Frame();
    Input::TouchEnded(1, {200, 500});
    play.Frame();
    play.Frame();
    EXPECT_NEAR(play.Stick().x, -1, 0.001f);
    EXPECT_NEAR(play.joystick->knob->object->Position().x, 300 + range, 1);   // the thumb covers the knob
    play.Picture("joystick");
    // Lifting the finger has to bring the stick back to zero and the knob back to its resting
    // place, wherever the thumb was.
    Input::TouchEnded(0, {300, 300});
    play.Run(0.1f);
    EXPECT_EQ(play.Stick(), Vector2());
    EXPECT_NEAR(play.joystick->knob->object->Position().x, 150, 1);
}

TEST(ScreenJoystick, RestsClearOfANotchAlsoOnATurnedPhone) {
    PhoneGame play;
    // The resting place on a full screen without a notch. Each turn of the loop expects it moved
    // by just the safe area's margin: 60 up when upright, 100 to the right when lying.
    const Vector3 corner = play.joystick->knob->object->Position();
    // Upright and back again, so that a shift left over from the turn before would show.
    for (bool upright : {false, true, false}) {
        upright ? Screen::SetSize(900, 1600) : Screen::SetSize(1600, 900);
        Screen::safeArea = upright ? Rect(0, 60, 900, 1480) : Rect(100, 0, 1500, 900);
        play.Run(0.1f);
        EXPECT_LT(Distance(play.joystick->knob->object->Position(), corner + (upright ? Vector3(0, 60) : Vector3(100, 0))), 1) << upright;
        Input::TouchBegan(0, {600, 400});   // a right thumb, on an upright phone
        play.Frame();
        play.Move({600, 500});
        EXPECT_GT(play.Stick().y, 0.5f);
        Input::TouchEnded(0, {600, 500});
        play.Run(0.1f);
    }
}

TEST(ScreenJoystick, AWindowTakesItAway) {
    PhoneGame play;
    Input::TouchBegan(0, {300, 300});
    play.Frame();
    play.Move({400, 300});
    int released = 0;
    play.joystick->released.Add([&] { ++released; });
    // The finger is still down here. The stick must fall to zero without a TouchEnded, else he
    // would walk on behind the window.
    play.manager->PushVirtualJoystickBlock();
    play.Run(0.1f);
    EXPECT_EQ(play.Stick(), Vector2());
    EXPECT_LE(released, 1);
    EXPECT_FALSE(Gestures::OverInterface({300, 300}));
    // The joystick itself is gone, not just hidden. PhoneGame looks it up only once, so after the
    // block is lifted the test asks Stick() instead.
    EXPECT_FALSE(play.joystick);
    play.manager->PopVirtualJoystickBlock();
    play.Run(0.1f);
    EXPECT_TRUE(Gestures::OverInterface({300, 300}));
    EXPECT_EQ(play.Stick(), Vector2()) << "his thumb is where it was, and rests";
    // Since the new joystick takes the resting thumb at 400 as its middle, 100 pixels more are a
    // full push.
    play.Move({500, 300});
    EXPECT_GT(play.Stick().x, 0.5f);
}

TEST(MenuFocus, FollowsTheDeviceInUse) {
    Play play;
    Ref<EventSystem> events = Object::Create("Events")->Add<EventSystem>();
    Object::Create("Watcher")->Add<InputDeviceWatcher>();
    Ref<Object> canvas = Object::Create("Menu");
    canvas->Add<Canvas>();
    std::vector<Ref<Button>> buttons;
    for (int i = 0; i < 3; ++i) {
        Ref<RectTransform> place = RectTransform::Create("Button", canvas);
        place->SetAnchoredPosition({0, static_cast<float>(-120 * i)});
        buttons.push_back(place->object->Add<Button>());
        place->object->Add<RememberAsLastSelected>();
    }
    // Must come before the bootstrap is added, which selects a button at once: the first one that
    // can be used.
    buttons[0]->SetInteractable(false);
    canvas->Add<MenuFocusBootstrap>();
    EXPECT_EQ(events->Selected(), buttons[1]->object);
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Frame();
    play.Press(pad, PadButton::Down);
    EXPECT_EQ(events->Selected(), buttons[2]->object);
    // Moving the pointer takes the selection away. The next pad press only brings back the last
    // button, and doesn't move on from it.
    Input::PointerMovedTo({20, 20});
    play.Frame();
    EXPECT_FALSE(events->Selected());
    play.Press(pad, PadButton::RightShoulder);
    EXPECT_EQ(events->Selected(), buttons[2]->object);
    // The remembered button can't be used any more, so the press has to fall back to one that can.
    buttons[2]->SetInteractable(false);
    Input::PointerMovedTo({200, 20});
    play.Frame();
    play.Press(pad, PadButton::RightShoulder);
    EXPECT_EQ(events->Selected(), buttons[1]->object);
}

TEST(MenuFocus, ObjectsAdaptToTheControlType) {
    PhoneGame play;
    Ref<Object> hint = Object::Create("Hint");
    hint->Add<WylaczJesliSterowanieJoystikiem>();
    Ref<Object> list = Object::Create("List");
    Ref<ScrollView> view = list->Add<ScrollView>();
    list->Add<SetScrollNoElastic>();
    play.Run(0.2f);
    EXPECT_TRUE(hint->ActiveSelf());
    EXPECT_EQ(view->movement, ScrollView::Movement::Elastic);
    play.manager->SwitchSterowanieInternal(ControlType::PhysicJoystickV2);
    // The switch works at once, without a frame in between, and going on to the other joystick
    // type doesn't bring the hint back.
    EXPECT_FALSE(hint->ActiveSelf());
    play.manager->SwitchSterowanieInternal(ControlType::VirtualJoystickV2);
    EXPECT_FALSE(hint->ActiveSelf());
}
