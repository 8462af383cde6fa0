/*
 * Feeds SDL events to the engine and checks what the game then sees. Some tests hand events
 * straight to SdlInput, others push them into SDL's queue and let the window or the whole engine
 * fetch them; either way a frame has to pass before the input shows. Virtual gamepads take the
 * place of real ones. Covered are signals, keys, pointer and fingers, focus and pausing, gamepads,
 * rumble and the saving of frames when idle.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <csignal>

#include "engine/input/Controllers.h"
#include "engine/input/Haptics.h"
#include "engine/input/SdlInput.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"
#include "tests/support/Play.h"

// What the system reports, as the window hands it over.

namespace {

// Empties SDL's queue by hand for the gamepad tests, which open no window of their own to do it.
void TakeAll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) SdlInput::Take(event);
}

}

TEST(SystemInput, AClosedTerminalClosesTheGameWell) {
    Play play;
    ASSERT_TRUE(Window::Open());
    // Either signal would by default end the process, so getting past this line is part of the
    // test. It comes first because the quit event of the other one stays in the queue.
    std::raise(SIGPIPE);   // who read its messages is gone
    SDL_PumpEvents();
    EXPECT_FALSE(SDL_HasEvent(SDL_QUIT));
    std::raise(SIGHUP);
    SDL_PumpEvents();
    EXPECT_TRUE(SDL_HasEvent(SDL_QUIT));
}

TEST(SystemInput, KeysMouseAndFingersReachTheGame) {
    Play play;
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.scancode = SDL_SCANCODE_W;
    SdlInput::Take(event);
    event.key.keysym.scancode = SDL_SCANCODE_AC_BACK;   // a phone's back key
    SdlInput::Take(event);

    event = {};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 100;
    event.motion.y = 19;
    event.motion.xrel = 5;
    event.motion.yrel = 3;
    SdlInput::Take(event);
    event.motion.which = SDL_TOUCH_MOUSEID;   // a finger that the system also reports as a mouse
    // The event still carries the movement of 5 and 3, so taking it would double PointerMoved as
    // well as shift the pointer.
    event.motion.x = 700;
    SdlInput::Take(event);

    event = {};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_RIGHT;
    SdlInput::Take(event);
    play.Frame();
    EXPECT_TRUE(Input::Held(Key::W));
    EXPECT_TRUE(Input::WentDown(Key::Escape));
    // SDL counts rows from the top, the game from the bottom: row 19 of a screen of 720 becomes
    // 720 - 1 - 19 = 700. Movement upwards changes its sign likewise.
    EXPECT_EQ(Input::Pointer(), Vector2(100, static_cast<float>(Screen::height) - 20));
    EXPECT_EQ(Input::PointerMoved(), Vector2(5, -3));
    EXPECT_TRUE(Input::WentDown(MouseButton::Right));

    event = {};
    event.type = SDL_FINGERDOWN;
    event.tfinger.fingerId = 77;
    event.tfinger.x = 0.25f;
    event.tfinger.y = 0.75f;
    SdlInput::Take(event);
    play.Frame();
    ASSERT_EQ(Input::Touches().size(), 1u);
    // Fingers come as fractions of the window, again from the top: 0.25 of 1280 is 320, and 1 -
    // 0.75 of 720 is 180.
    EXPECT_EQ(Input::Touches()[0].position, Vector2(320, 180));

    event = {};
    event.type = SDL_WINDOWEVENT;
    // Keys let go while another window has the focus are not reported here, so everything held has
    // to be released now.
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SdlInput::Take(event);
    play.Frame();
    EXPECT_FALSE(Input::Held(Key::W) || Input::Held(MouseButton::Right));
}

TEST(GameWindow, IsHeard) {
    ASSERT_STREQ(getenv("SDL_VIDEODRIVER"), "offscreen") << "no window may pop up in a test";
    OwnFolder folder;
    Engine::Start({.dataFolder = folder.path, .silent = true});
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.scancode = SDL_SCANCODE_W;
    // Through SDL's queue this time, so that the engine's own frame has to fetch it.
    SDL_PushEvent(&event);
    Engine::Frame(0.016f);
    EXPECT_TRUE(Input::Held(Key::W));

    // Alt and Enter switch the full screen on and off again; the game itself must not see the
    // Enter.
    event.key.keysym = {SDL_SCANCODE_RETURN, SDLK_RETURN, KMOD_LALT, 0};
    for (bool full : {true, false}) {
        SDL_PushEvent(&event);
        Engine::Frame(0.016f);
        EXPECT_EQ(Window::FullScreen(), full);
        EXPECT_FALSE(Input::Held(Key::Enter));
    }
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 900, 500);   // in play, without an event
    Engine::Frame(0.016f);
    EXPECT_EQ(Screen::width, 900);
    EXPECT_EQ(Screen::safeArea.height, 500);
    Engine::Stop();
}

TEST(GameWindow, StandsStillInTheBackground) {
    OwnFolder folder;
    Engine::Start({.dataFolder = folder.path, .silent = true});
    std::vector<bool> pauses;
    // The listener holds a reference to the local list, so it is removed before the test ends.
    const auto listener = Engine::paused.Add([&pauses](bool paused) { pauses.push_back(paused); });
    auto happens = [](uint32_t type, uint8_t what = 0) {
        SDL_Event event{};
        event.type = type;
        // The members of an SDL event share their memory, so just the one that fits the type may
        // be filled.
        if (type == SDL_WINDOWEVENT) event.window.event = what;
        else event.button.button = SDL_BUTTON_LEFT;
        SDL_PushEvent(&event);
    };
    // Tells how many of the engine's frames really moved the game on; a paused one leaves the
    // frame number as it was.
    auto plays = [](int looks = 1) {
        const int before = Time::Frame();
        for (int i = 0; i < looks; ++i) Engine::Frame(0.016f);
        return Time::Frame() - before;
    };
    happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(plays(5), 5) << "it never had the focus";
    happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
    EXPECT_EQ(plays(), 1);
    happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    // Of five looks the first still plays, so that the game sees its keys released; the other four
    // stand still.
    EXPECT_EQ(plays(5), 1) << "whatever was held is let go";
    EXPECT_EQ(pauses, std::vector{true});
    happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_EXPOSED);
    plays();
    EXPECT_FALSE(Window::Uncovered()) << "its picture is drawn anew";
    happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
    // The look that notices the focus does not play yet, nor does the one that takes the click, so
    // the click cannot press anything in the game.
    EXPECT_EQ(plays(), 0);
    happens(SDL_MOUSEBUTTONDOWN);   // this click brought it back
    EXPECT_EQ(plays(), 0);
    EXPECT_EQ(plays(), 1);
    EXPECT_FALSE(Input::Held(MouseButton::Left));
    EXPECT_EQ(pauses, (std::vector{true, false}));
    Engine::paused.Remove(listener);
    Engine::Stop();
}

TEST(SystemInput, AGamepadCanBePulledOutAndPutBack) {
    Play play;
    // SDL drops gamepad input while the program's window is in the background, unless told
    // otherwise.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");   // the window of an earlier test has no focus
    SdlInput::Start();
    int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(device, 0) << SDL_GetError();
    TakeAll();
    play.Frame();
    ASSERT_EQ(Controllers::Joysticks().size(), 1u);
    Controller* pad = Controllers::Joysticks()[0];

    SDL_Joystick* stick = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_LEFTY, -32768);   // pushed away from the player
    SDL_JoystickSetVirtualButton(stick, SDL_CONTROLLER_BUTTON_A, 1);
    // Virtual values turn into events in this call; without it there would be nothing to take.
    SDL_JoystickUpdate();
    TakeAll();
    play.Frame();
    // SDL's axis points down, so fully up is -32768, which has to arrive as exactly 1.
    EXPECT_EQ(Controllers::Player(0)->Axis("Move Vertical"), 1);
    EXPECT_TRUE(Controllers::Player(0)->WentDown("UISubmit"));

    SDL_JoystickDetachVirtual(device);
    TakeAll();
    play.Frame();
    EXPECT_TRUE(Controllers::Joysticks().empty());
    // Pulled out while pushed, the stick must not stay pushed.
    EXPECT_EQ(Controllers::Player(0)->Axis("Move Vertical"), 0);
    device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    TakeAll();
    play.Frame();
    ASSERT_EQ(Controllers::Joysticks().size(), 1u);
    // The same object comes back, so a pointer kept from before still means this gamepad.
    EXPECT_EQ(Controllers::Joysticks()[0], pad);
    SDL_JoystickDetachVirtual(device);
}

TEST(SystemInput, PulsesReachTheGamepadInUseUnlessThePlayerDoesNotWantThem) {
    Play play;
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    SdlInput::Start();
    // SDL takes a plain function for the rumble, and a lambda with captures is none, so the value
    // has to be static and reset by hand.
    static int strongest;
    strongest = 0;
    SDL_VirtualJoystickDesc kind{};
    kind.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    kind.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    kind.naxes = SDL_CONTROLLER_AXIS_MAX;
    kind.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    // Keeps the strongest low motor value seen and returns 0, which tells SDL it worked.
    kind.Rumble = [](void*, Uint16 low, Uint16) { return strongest = std::max(strongest, static_cast<int>(low)), 0; };
    int device = SDL_JoystickAttachVirtualEx(&kind);
    ASSERT_GE(device, 0) << SDL_GetError();
    TakeAll();
    play.Frame();
    Haptics::Pulse(1, 0.1f);   // it lies on the table
    EXPECT_EQ(strongest, 0);
    // A press makes this the gamepad in use; until then pulses pass it by.
    play.Press(*Controllers::Joysticks().at(0), PadButton::A);
    Haptics::enabled = false;
    Haptics::Pulse(1, 0.1f);
    EXPECT_EQ(strongest, 0);
    Haptics::enabled = true;
    Haptics::Pulse(0.5f, 0.1f);
    // Half of the 16-bit range, 65535 / 2 = 32767.5, rounded either way.
    EXPECT_NEAR(strongest, 32768, 1);
    SDL_JoystickDetachVirtual(device);
}

// A phone that lies on the table stays cool, and its screen may go dark.
TEST(SystemInput, FramesComeMoreRarelyOnceNobodyTouchesAnything) {
    Play play;
    ASSERT_TRUE(Window::Open());
    auto happens = [&](uint32_t type) {
        SDL_Event event{};
        event.type = type;
        SDL_PushEvent(&event);
        play.Frame();
    };
    happens(SDL_MOUSEBUTTONDOWN);
    EXPECT_LT(Window::LeastFrame(), 1 / 59.0f);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    play.Run(61);
    // Sensors report without anybody's touch, so after a minute of quiet this must not wake the
    // game.
    happens(SDL_SENSORUPDATE);
    EXPECT_GT(Window::LeastFrame(), 1 / 40.0f);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    happens(SDL_FINGERDOWN);
    EXPECT_LT(Window::LeastFrame(), 1 / 59.0f);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}
