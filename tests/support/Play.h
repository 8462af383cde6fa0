#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Object.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"

// An empty folder that nobody else uses, gone at the end.
class OwnFolder {
public:
    OwnFolder();
    ~OwnFolder();
    OwnFolder(const OwnFolder&) = delete;
    const std::string path;
};

// The phone on which tests play, held upright or flat; and turned while they do.
inline Engine::Options UprightPhone(uint32_t seed = 0) { return {.width = 720, .height = 1560, .phone = true, .seed = seed}; }
inline Engine::Options FlatPhone(uint32_t seed = 0) { return {.width = 1560, .height = 720, .phone = true, .seed = seed}; }
inline void HoldUpright() { Screen::SetSize(UprightPhone().width, UprightPhone().height); }
inline void HoldFlat() { Screen::SetSize(FlatPhone().width, FlatPhone().height); }

// Plays a scene the way a person does, in a second instead of a minute: the clock, the seed, the data folder and the
// input are the test's. Frames last 1/60 s, physics steps follow as in the game.
class Play {
public:
    explicit Play(std::string_view scene = "", Engine::Options options = {});   // without a name: an empty one
    ~Play();

    void Frame(float seconds = 1 / 60.0f);
    void Run(float seconds);                     // real seconds
    bool RunUntil(const std::function<bool()>& condition, float mostSeconds = 10);

    // Hands on the device. Each of these lasts until the game has seen it.
    void Press(Key key);
    void Hold(Key key);                          // until Release
    void Release(Key key);
    void Press(Controller& joystick, PadButton button);
    void Click(Vector2 at, MouseButton button = MouseButton::Left);   // pixels, origin lower left, here and below
    void Tap(Vector2 at, int finger = 0);
    void Drag(Vector2 from, Vector2 to, float seconds = 0.2f, int finger = 0);   // a finger on the screen
    void Type(std::string_view text);

    Ref<Object> Find(std::string_view nameOrPath) const { return FindObject(nameOrPath); }
    template <class T>
    Ref<T> FindA() const {
        return FindAny<T>(true);
    }
    bool IsOpen(std::string_view scene) const { return Scenes::IsLoaded(scene); }

    // The last frame as PNG in build/pictures/, to be looked at.
    bool Picture(const std::string& name);

    // Every warning, error and exception since the start; tests of errors take them out.
    std::vector<std::string> log;
    std::deque<std::string> lastLines;   // of the whole log, which is shown when the test fails
    bool LogHas(std::string_view part) const;

private:
    std::optional<OwnFolder> folder;   // unless the options name one
    uint64_t logToken = 0;
};
