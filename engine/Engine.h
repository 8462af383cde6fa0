#pragma once

#include <cstdint>
#include <string>

#include "engine/object/Event.h"

struct EngineOptions {
    std::string dataFolder;      // where saved games and settings lie; empty: the user's own
    int width = 1280, height = 720;
    bool hidden = false;         // draws off screen
    bool silent = false;
    bool phone = false;          // behaves as on a phone
    bool development = false;    // shows developers what players don't see
    uint32_t seed = 0;           // of the global random numbers; 0: another one every time
};

// The program around the game: what it is started with, one frame after the other, and its end.
class Engine {
public:
    using Options = EngineOptions;

    static constexpr const char* Name = "Velmor";
    static constexpr const char* Version = "0.1";
    static constexpr const char* Id = "org.velmor.game";   // as app stores know it

    static void Start(const Options& options);
    static void Frame(float realSeconds);   // the one place where the order of everything is written down
    static void Run();                      // frames in real time until the game quits
    static void Quit() { quitting = true; }
    static void Stop();

    static bool Playing() { return playing; }   // false once the quitting notice is out
    static bool IsPhone() { return options.phone; }
    static const Options& GivenOptions() { return options; }
    static std::string SystemText();   // "Debian GNU/Linux 12 (bookworm)"; empty when not known

    // Notices of the program as a whole.
    static inline Event<bool> paused;       // true: the program goes to the background
    static inline Event<bool> focusChanged;
    static inline Event<> lowMemory;
    static inline Event<> quits;            // the last chance to save

    // Hooks without an object, in this order: clear class-level state (also between tests), before the first scene,
    // after the first scene. Registered once, by a static `EngineHook`.
    enum class Moment { ClearState, BeforeFirstScene, AfterFirstScene };
    static void Reach(Moment moment);

private:
    static inline Options options;
    static inline bool playing = false, quitting = false;
};

// `const EngineHook clear(Engine::Moment::ClearState, [] { counter = 0; });`
class EngineHook {
public:
    EngineHook(Engine::Moment moment, void (*call)());
};
