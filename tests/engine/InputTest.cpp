/*
 * Feeds in keys, pointer, touches and controllers and checks what the game gets to see of them.
 * Changes reported between frames wait until play.Frame() takes them up, and some are held back
 * for a later frame, so a frame has to run between an input and the question about it. Controllers
 * turns keys and sticks into the named actions of a player, and Gestures turns touches, the mouse
 * and the wheel into events. Listeners are added before the input they are to hear.
 */
#include <gtest/gtest.h>

#include "engine/input/Gestures.h"
#include "engine/input/VirtualMouse.h"
#include "tests/support/Play.h"

TEST(Input, APressShorterThanAFrameIsSeenForOneWholeFrame) {
    Play play;
    // Both changes arrive before a single frame. Taken together they would cancel out and the
    // press would be lost, so the release waits: the first frame shows the key down, the second
    // shows it going up.
    Input::KeyChanged(Key::Q, true);
    Input::KeyChanged(Key::Q, false);
    play.Frame();
    EXPECT_TRUE(Input::WentDown(Key::Q));
    EXPECT_TRUE(Input::Held(Key::Q));
    play.Frame();
    EXPECT_FALSE(Input::WentDown(Key::Q));
    EXPECT_TRUE(Input::WentUp(Key::Q));
    EXPECT_FALSE(Input::Held(Key::Q));
}

// One long frame brings more changes than are shown one after the other.
TEST(Input, AHammeredKeyEndsAsItIsHeld) {
    Play play;
    for (const bool held : {true, false}) {
        // The changes alternate and both begin and end with `held`, since 0 and 10 are even. Half
        // a second is enough to catch up with the last of them.
        for (int change = 0; change < 11; ++change) Input::KeyChanged(Key::Q, (change % 2 == 0) == held);
        play.Run(0.5f);
        EXPECT_EQ(Input::Held(Key::Q), held);
    }
}

TEST(Input, AClickHappensWhereTheButtonWentDown) {
    Play play;
    Input::PointerMovedTo({100, 50});
    Input::MouseChanged(MouseButton::Left, true);
    // The pointer has moved on before the frame runs. The click still reports the place of the
    // press, and the movement shows one frame later.
    Input::PointerMovedTo({300, 50});
    play.Frame();
    EXPECT_TRUE(Input::WentDown(MouseButton::Left));
    EXPECT_EQ(Input::Pointer(), Vector2(100, 50));
    play.Frame();
    EXPECT_EQ(Input::Pointer(), Vector2(300, 50));
}

TEST(Input, TypingFiresNoHotKeys) {
    Play play;
    Input::StartTyping({});
    Input::KeyChanged(Key::I, true);
    Input::TextTyped("i");
    // Escape still counts as a key while text is typed; the letter doesn't.
    Input::KeyChanged(Key::Escape, true);
    play.Frame();
    EXPECT_FALSE(Input::WentDown(Key::I));
    EXPECT_TRUE(Input::WentDown(Key::Escape));
    // Key, text and Escape are kept in the order in which they came, so the text is at 1.
    ASSERT_EQ(Input::KeyStrokes().size(), 3u);
    EXPECT_EQ(Input::KeyStrokes()[1].text, "i");
    Input::StopTyping();
}

TEST(Input, LosingFocusReleasesEverything) {
    Play play;
    bool lifted = false, cancelled = false;
    // A lost touch is told twice: as cancelled, and as ended with the flag `cancelled` set.
    // Whoever listens to the end alone can still clean up.
    Gestures::touchEnded.Add([&](const Gesture& gesture) { lifted = gesture.cancelled; });
    Gestures::touchCancelled.Add([&](const Gesture&) { cancelled = true; });
    Input::LockPointer(true);
    Input::KeyChanged(Key::W, true);
    Input::TouchBegan(5, {10, 10});
    play.Frame();
    Input::LoseFocus();
    play.Frame();
    EXPECT_FALSE(Input::Held(Key::W));
    EXPECT_TRUE(cancelled && lifted);
    EXPECT_FALSE(Input::PointerLocked());
    Input::TouchMoved(5, {20, 10});   // the finger is still there, but nobody knows it any more
    play.Frame();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST(Controllers, KeysAndGamepadsMeanTheSame) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Test pad");
    play.Frame();
    // Nobody gave the pad to this player; it gets the pad by itself once that is connected.
    InputPlayer& player = *Controllers::Player(0);

    Input::KeyChanged(Key::A, true);
    play.Frame();
    EXPECT_EQ(player.Axis("Move Horizontal"), -1);
    // Let go before the stick moves, because both feed the same axis.
    Input::KeyChanged(Key::A, false);

    Controllers::AxisMoved(pad, PadAxis::LeftX, 1);
    // A push of 0.1 is within the dead zone and reads as exactly 0, while a full push still reads
    // as 1.
    Controllers::AxisMoved(pad, PadAxis::LeftY, 0.1f);   // a worn stick
    play.Frame();
    EXPECT_EQ(player.Axis("Move Horizontal"), 1);
    EXPECT_EQ(player.Axis("Move Vertical"), 0);

    // The trigger is an axis but works like a button: it goes down in one frame and is merely held
    // in the next.
    Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
    play.Frame();
    EXPECT_TRUE(player.WentDown("Fire"));
    play.Frame();
    EXPECT_TRUE(player.Held("Fire"));
    EXPECT_FALSE(player.WentDown("Fire"));
    EXPECT_FALSE(player.Held("Cancel"));   // nobody defined it
}

TEST(Controllers, OneThatComesBackKeepsItsPlaceAndItsPlayer) {
    Play play;
    std::vector<std::string> gone;
    Controllers::disconnected.Add([&](const Controller& one) { gone.push_back(one.name); });
    Controller& first = Controllers::Connect("a", "First");
    Controller& second = Controllers::Connect("b", "Second");
    play.Frame();
    InputPlayer& player = *Controllers::Player(0);
    // Takes away what the player got by itself, so that it has the first controller and no other.
    player.DropJoysticks();
    player.Take(first);

    Controllers::Disconnect(first);
    play.Frame();
    EXPECT_EQ(gone, std::vector<std::string>{"First"});
    // Its id leads nowhere while it is gone, but the Controller object lives on. Connecting the
    // same key again gives the same object, so the reference `first` stays valid throughout.
    EXPECT_EQ(Controllers::Joystick(first.id), nullptr);
    EXPECT_EQ(&Controllers::Connect("a", "First"), &first);
    play.Frame();
    // It returns to its old place before the second and is not put at the end.
    EXPECT_EQ(Controllers::Joysticks(), (std::vector<Controller*>{&first, &second}));

    Controllers::AxisMoved(second, PadAxis::LeftX, 1);
    play.Frame();
    EXPECT_EQ(player.Axis("Move Horizontal"), 0);   // nobody gave it back to the player
    // The first one works for its player again without another Take.
    Controllers::AxisMoved(first, PadAxis::LeftX, -1);
    play.Frame();
    EXPECT_EQ(player.Axis("Move Horizontal"), -1);
}

TEST(Controllers, TellWhichDeviceIsInUse) {
    Play play;
    std::vector<ControllerKind> used;
    Controllers::Player(0)->lastActiveChanged.Add([&](const Controller& one) { used.push_back(one.kind); });
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Press(Key::W);
    // Using a device counts when its input changes, not while it is held. Otherwise the stick
    // would take over again after the mouse moved.
    Controllers::AxisMoved(pad, PadAxis::LeftX, 0.5f);   // half a push
    play.Frame();
    Input::PointerMovedTo({500, 300});
    play.Run(0.1f);   // the stick is still held: no change back
    using enum ControllerKind;
    EXPECT_EQ(used, (std::vector{Keyboard, Joystick, Mouse}));
}

TEST(Gestures, TellWhatAFingerDoes) {
    Play play;
    std::string told;
    Gesture last;
    auto listen = [&](auto& event, const char* name) {
        // `told` collects the order of events and `last` their latest data. `name` is captured by
        // value, because the parameter is gone by the time an event comes.
        event.Add([&told, &last, name](const Gesture& gesture) {
            told += name;
            last = gesture;
        });
    };
    listen(Gestures::touchStarted, "start ");
    listen(Gestures::swipeStarted, "swipe ");
    listen(Gestures::swipeEnded, "swiped ");
    listen(Gestures::touchEnded, "end ");
    listen(Gestures::simpleTapped, "tap ");
    listen(Gestures::doubleTapped, "double ");

    play.Drag({100, 100}, {200, 190});
    EXPECT_EQ(told, "start swipe swiped end ");
    // 200 - 100 and 190 - 100; two sides this close in length count as a diagonal.
    EXPECT_EQ(last.swipe, Vector2(100, 90));
    EXPECT_EQ(last.direction, SwipeDirection::UpRight);
    EXPECT_EQ(last.touchCount, 1);

    told.clear();
    play.Click({50, 50});   // the mouse is a finger too
    // One unit beside the first click and right after it. A double tap is told in addition to the
    // simple one, so a listener to simple taps hears both clicks.
    play.Click({51, 50});
    EXPECT_EQ(told, "start end tap start end tap double ");

    told.clear();
    // The pause separates the taps, so the next one is single again.
    play.Run(1);
    play.Tap({50, 50});
    EXPECT_EQ(told, "start end tap ");
}

TEST(Gestures, AThumbThatRollsALittleRests) {
    Play play;
    std::vector<Vector2> places;
    for (auto* event : {&Gestures::touchHeld, &Gestures::touchEnded, &Gestures::swipeStarted}) {
        event->Add([&](const Gesture& gesture) { places.push_back(gesture.position); });
    }
    // Moved by (4, 3), that is 5 units, the finger still rests: its place stays where it began and
    // no swipe starts. A move of 40 is followed.
    play.Drag({100, 100}, {104, 103});
    ASSERT_FALSE(places.empty());
    for (Vector2 place : places) EXPECT_EQ(place, Vector2(100, 100));
    play.Drag({100, 100}, {140, 100});
    EXPECT_EQ(places.back(), Vector2(140, 100));
}

TEST(Gestures, TwoFingersAndTheWheelPinch) {
    Play play;
    std::vector<float> pinches;
    int taps = 0;
    Gestures::pinched.Add([&](const Gesture& gesture) { pinches.push_back(gesture.pinch); });
    Gestures::simpleTapped.Add([&](const Gesture&) { ++taps; });
    Input::TouchBegan(1, {100, 100});
    Input::TouchBegan(2, {200, 100});
    play.Frame();
    // The distance shrinks from 100 to 80, which gives a pinch of -20. Neither finger counts as a
    // tap when it is lifted.
    Input::TouchMoved(2, {180, 100});
    play.Frame();
    Input::TouchEnded(1, {100, 100});
    Input::TouchEnded(2, {180, 100});
    play.Frame();
    Input::WheelTurned(1);
    play.Frame();
    ASSERT_EQ(pinches.size(), 2u);
    EXPECT_FLOAT_EQ(pinches[0], -20);
    EXPECT_GT(pinches[1], 0);
    EXPECT_EQ(taps, 0);
}

TEST(Gestures, AFingerStaysWhereItBegan) {
    Play play;
    // Static, because the function below captures nothing and could not use an ordinary local.
    static Ref<Object> button;
    button = Object::Create("Button");
    Gestures::interfaceAt = [](Vector2 at) -> Ref<Object> { return at.x < 100 ? button : nullptr; };
    bool over = false;
    int drags = 0;
    Gestures::swiped.Add([&](const Gesture& gesture) { over = gesture.overInterface; });
    Gestures::dragStarted.Add([&](const Gesture& gesture) { drags += gesture.picked == button; });
    // The place of the first touch decides: begun on the button, the swipe stays with the
    // interface although it ends at 300. The way back begins outside and stays outside.
    play.Drag({50, 50}, {300, 50});
    EXPECT_TRUE(over);
    EXPECT_EQ(drags, 1);
    play.Drag({300, 50}, {50, 50});
    EXPECT_FALSE(over);
    // Without detection a drag from the same place finds neither interface nor button, so `drags`
    // stays at 1.
    Gestures::detectInterface = false;
    play.Drag({50, 50}, {300, 50});
    EXPECT_FALSE(over);
    EXPECT_EQ(drags, 1);
    Gestures::interfaceAt = nullptr;
}

// A window can be hidden before it loses the focus. Nobody sees then who lets go, and beside a finger that never ends no tap counts.
TEST(Gestures, AFingerThatWasLiftedUnseenIsGone) {
    Play play;
    int taps = 0;
    Gestures::simpleTapped.Add([&](const Gesture&) { ++taps; });
    Input::MouseChanged(MouseButton::Left, true);
    play.Frame();
    Input::LoseFocus();
    Input::BeginFrame();   // the game rests
    // The taps count only if the lost mouse button no longer stands as a second finger.
    for (int i = 0; i < 2; ++i) play.Click({50, 50});
    EXPECT_EQ(Gestures::TouchCount(), 0);
    EXPECT_EQ(taps, 2);
    for (int finger : {0, 1}) Input::TouchBegan(finger, {50, 50});
    play.Frame();
    Input::LoseFocus();
    // Two fingers were lost at once, so two frames begin, and both have to be gone after them.
    for (int i = 0; i < 2; ++i) Input::BeginFrame();
    play.Tap({50, 50});
    EXPECT_EQ(Gestures::TouchCount(), 0) << "nor does the second one stay";
    EXPECT_EQ(taps, 3);
}

TEST(VirtualMouse, StandsWhereThePointerStandsAndGoesOnAloneWhileThatIsLocked) {
    Play play;
    VirtualMouse mouse;
    mouse.position = {640, 360};
    play.Frame();
    mouse.Follow();
    EXPECT_EQ(mouse.position, Vector2(640, 360));
    Input::PointerMovedTo({10, 20});
    play.Frame();
    mouse.Follow();
    EXPECT_EQ(mouse.position, Vector2(10, 20));
    Input::LockPointer(true);
    // While the pointer is locked its place stays the same, and the step is added instead: (10,
    // 20) + (30, 0) = (40, 20).
    Input::PointerMovedTo({10, 20}, {30, 0});
    play.Frame();
    mouse.Follow();
    EXPECT_EQ(mouse.position, Vector2(40, 20));
}
