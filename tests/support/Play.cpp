/*
 * Runs the real engine without window or sound and turns calls such as Press or Drag into input
 * events with frames between them. Down and up fall into different frames, because the game looks
 * at its input once a frame. The constructor sets folder, log and clock before it starts the
 * engine, and the destructor undoes this in reverse.
 */
#include "tests/support/Play.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "engine/data/Log.h"
#include "engine/render/Rendering.h"

static std::string NewFolder() {
    // mkdtemp writes the folder's name over the six X and creates it, so it needs text that can be
    // changed.
    std::string pattern = (std::filesystem::temp_directory_path() / "velmor-test-XXXXXX").string();
    return mkdtemp(pattern.data());
}

OwnFolder::OwnFolder() : path(NewFolder()) {}
OwnFolder::~OwnFolder() { std::filesystem::remove_all(path); }

Play::Play(std::string_view scene, Engine::Options options) {
    options.hidden = options.silent = true;
    // Seed 0 counts as none given; all such tests then share seed 1.
    if (options.seed == 0) options.seed = 1;
    // As a member, the folder is deleted after the destructor's body, so the engine has stopped
    // before its data goes.
    if (options.dataFolder.empty()) options.dataFolder = folder.emplace().path;
    // Added before the start, so that warnings from the start itself are caught too. It holds
    // `this`, which is why the destructor has to remove it.
    logToken = Log::AddHandler([this](Log::Kind kind, const std::string& text) {
        if (kind != Log::Kind::Message) log.push_back(text);
        lastLines.push_back(text);
        if (lastLines.size() > 30) lastLines.pop_front();
    });
    Log::shown = Log::Kind::Warning;
    // A static is set once per process, so a later Play in the same run goes on from the time
    // reached and doesn't turn the clock back.
    [[maybe_unused]] static const bool set = (Time::SetUtcMicroseconds(1'800'000'000'000'000), true);   // the calendar goes with the frames, from one day on
    Engine::Start(options);
    if (scene.empty()) return;
    Scenes::Load(scene);
    Frame();
}

Play::~Play() {
    // Also while an exception unwinds the test, when no failure may have been noted yet.
    if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) {
        std::fprintf(stderr, "The log's last lines:\n");
        for (const std::string& line : lastLines) std::fprintf(stderr, "  %s\n", line.c_str());
    }
    Engine::Stop();
    Log::RemoveHandler(logToken);
}

void Play::Frame(float seconds) { Engine::Frame(seconds); }

void Play::Run(float seconds) {
    // Rounded to whole frames: 0.1 s are 6, and less than half a frame is none.
    for (int left = RoundToInt(seconds * 60); left > 0; --left) Frame();
}

bool Play::RunUntil(const std::function<bool()>& condition, float mostSeconds) {
    // The condition is asked before each frame and once more after the last: 10 s are up to 600
    // frames and 601 questions. So it may also do something in every frame.
    for (int left = RoundToInt(mostSeconds * 60); left > 0; --left) {
        if (condition()) return true;
        Frame();
    }
    return condition();
}

void Play::Hold(Key key) { Input::KeyChanged(key, true); }
void Play::Release(Key key) { Input::KeyChanged(key, false); }

void Play::Press(Key key) {
    Input::KeyChanged(key, true);
    Frame();
    Input::KeyChanged(key, false);
    Frame();
}

void Play::Press(Controller& joystick, PadButton button) {
    Controllers::ButtonChanged(joystick, button, true);
    Frame();
    Controllers::ButtonChanged(joystick, button, false);
    Frame();
}

void Play::Click(Vector2 at, MouseButton button) {
    // The pointer gets a frame of its own, so that the game knows what lies under it before the
    // button goes down.
    Input::PointerMovedTo(at);
    Frame();
    Input::MouseChanged(button, true);
    Frame();
    Input::MouseChanged(button, false);
    Frame();
}

void Play::Tap(Vector2 at, int finger) {
    Input::TouchBegan(finger, at);
    Frame();
    Input::TouchEnded(finger, at);
    Frame();
}

void Play::Drag(Vector2 from, Vector2 to, float seconds, int finger) {
    Input::TouchBegan(finger, from);
    Frame();
    // At least one move, however short the time. For 0.2 s there are 12, and the last one, 12/12,
    // lies exactly on `to`.
    int frames = std::max(RoundToInt(seconds * 60), 1);
    for (int i = 1; i <= frames; ++i) {
        Input::TouchMoved(finger, Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
        Frame();
    }
    Input::TouchEnded(finger, to);
    Frame();
}

void Play::Type(std::string_view text) {
    Input::TextTyped(text);
    Frame();
}

bool Play::Picture(const std::string& name) {
    std::filesystem::path folder = "build/pictures";
    std::filesystem::create_directories(folder);
    return Rendering::SavePicture((folder / (name + ".png")).string());
}

bool Play::LogHas(std::string_view part) const {
    for (const std::string& line : log) {
        if (line.find(part) != std::string::npos) return true;
    }
    return false;
}
