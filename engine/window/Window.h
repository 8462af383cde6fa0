#pragma once

#include <functional>
#include <string>

struct PackedPicture;
union SDL_Event;

// The game's window and its graphics context.
class Window {
public:
    static bool Open();            // as the engine's options say; off screen when hidden. False: there is no graphics here
    static void Close();
    static bool IsOpen();
    static bool Hidden();          // off screen
    // In a small window of the system's own, until it is closed; needs nothing else. For a game that can't go on: Ctrl+C then ends it at once.
    static void Tell(const std::string& text);
    static void TakeEvents(bool pressesToo = true);   // once a frame, before all else; without them nobody hears of new presses
    static void Present();         // shows what was drawn
    static bool Seen();            // false off screen and while it is minimised: nobody would see a picture
    static bool Uncovered();       // it was, or resized, since the last picture
    static bool InBackground();    // it had the focus and lost it, or is minimised
    static float LeastFrame();     // s that a frame should last at least, so that nothing gets warm for no one
    static void SetIcon(const PackedPicture& picture);
    static bool FullScreen();
    static void SetFullScreen(bool on);   // also by Alt+Enter

    // Input reads the system's events from here.
    static inline std::function<void(const SDL_Event&)> onEvent;
};
