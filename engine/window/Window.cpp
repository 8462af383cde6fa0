/*
 * Opens the SDL window and its OpenGL context, passes system events on and judges how much drawing
 * is worthwhile. Open starts Painter once a context exists, and Close stops it before that context
 * goes. TakeEvents drains the queue, notes focus, exposure and the last touch in variables of this
 * file, then measures the screen. Uncovered, InBackground and LeastFrame draw on those notes;
 * exposure stays noted until Present clears it.
 */
#include "engine/window/Window.h"

#include <SDL.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <optional>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/render/PackedPicture.h"
#include "engine/render/Painter.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"

namespace {

constexpr const char* Title = "Velmor";
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;

void Measure() {
    if (Engine::GivenOptions().hidden) return;   // its size is what the options or a test say
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // Only on a real change, since SetSize also resets the safe area to the whole screen. An empty
    // size, with which Aspect could not be computed, is passed over.
    if (width > 0 && height > 0 && (width != Screen::width || height != Screen::height)) Screen::SetSize(width, height);
    // SDL answers a negative index on failure; display 0 is asked then.
    switch (SDL_GetDisplayOrientation(std::max(SDL_GetWindowDisplayIndex(window), 0))) {
        case SDL_ORIENTATION_LANDSCAPE: Screen::orientation = ScreenOrientation::LandscapeLeft; break;
        case SDL_ORIENTATION_LANDSCAPE_FLIPPED: Screen::orientation = ScreenOrientation::LandscapeRight; break;
        case SDL_ORIENTATION_PORTRAIT_FLIPPED: Screen::orientation = ScreenOrientation::PortraitUpsideDown; break;
        default: Screen::orientation = ScreenOrientation::Portrait;
    }
    float dots = 0;
    if (SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(window), 0), &dots, nullptr, nullptr) == 0) Screen::dotsPerInch = dots;
}

constexpr double NobodyPlays = 60;   // s since the last touch
double lastTouch = 0;

int RefreshRate() {
    SDL_DisplayMode mode;
    bool known = SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode) == 0;
    // SDL gives 0 for a rate it doesn't know; 60 is assumed then.
    return known && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

// A phone that draws a hundred and twenty frames a second only gets warm.
int RefreshesAFrame() { return std::max(RefreshRate() / 60, 1); }

std::optional<bool> focused;   // none: it never was
bool uncovered = false;

bool Minimised() { return window && SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; }

bool IsPress(const SDL_Event& event) {
    return event.type == SDL_KEYDOWN || event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN || event.type == SDL_CONTROLLERBUTTONDOWN;
}

// Tilted phones and trembling sticks tell nothing.
bool IsTouch(const SDL_Event& event) {
    // About a quarter of an axis's full travel of 32767.
    constexpr int Trembling = 8000;
    if (IsPress(event)) return true;
    switch (event.type) {
        case SDL_MOUSEMOTION:
        case SDL_MOUSEWHEEL:
        case SDL_FINGERMOTION: return true;
        case SDL_CONTROLLERAXISMOTION: return std::abs(event.caxis.value) > Trembling;
        default: return false;
    }
}

// SDL closes the game when it is told to end. Who closes the terminal means the same; what is written there then is lost, no more.
void OutliveTheTerminal() {
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    std::signal(SIGPIPE, [](int) {});   // "ignored" would also hold for a browser that the game opens
}

}

bool Window::IsOpen() { return window != nullptr; }
bool Window::Hidden() { return Engine::GivenOptions().hidden; }

bool Window::Open() {
    if (window) return true;
    // One failure is final for this run: later calls answer false without trying or logging again.
    static bool failed = false;
    if (failed) return false;
    const Engine::Options& options = Engine::GivenOptions();
    // Must be set before the video subsystem starts, which is when SDL picks its driver. It also
    // makes `asked` true below, so a hidden window is not taken for a missing display.
    if (options.hidden) setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const bool asked = std::getenv("SDL_VIDEODRIVER");
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    const bool ready = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    const bool unseen = ready && !asked && std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0;   // the system's last resort
    if (ready && !unseen) {
        OutliveTheTerminal();
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (options.hidden ? SDL_WINDOW_HIDDEN : 0u);
        window = SDL_CreateWindow(Title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height, flags);
        if (window) context = SDL_GL_CreateContext(window);
        // The major version stays 3, so this asks for OpenGL ES 3.0 on the same window.
        if (window && !context) {   // phones speak the smaller dialect
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
            context = SDL_GL_CreateContext(window);
        }
    }
    if (!context) {
        Log::Error(unseen ? "There is no display here, so nothing is drawn" : std::string("There is no OpenGL 3.3 here, so nothing is drawn: ") + SDL_GetError());
        failed = true;
        // There may be a window without a context; destroying it keeps IsOpen false.
        Close();
        return false;
    }
    // Hidden windows wait for no refresh. A 120 Hz phone waits for two and a 60 Hz one for one, so
    // both draw at most 60 frames a second.
    SDL_GL_SetSwapInterval(options.hidden ? 0 : options.phone ? RefreshesAFrame() : 1);
    Measure();
    Painter::Start();
    return true;
}

void Window::Close() {
    Painter::Stop();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
}

void Window::Tell(const std::string& text) {
    std::signal(SIGINT, SIG_DFL);   // SDL would make events of them, which nobody takes until the box is closed
    std::signal(SIGTERM, SIG_DFL);
    pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });   // the box is a process of its own: it ends with this one
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, Title, text.c_str(), window);
}

void Window::TakeEvents(bool pressesToo) {
    if (!window) return;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT: Engine::Quit(); break;
            case SDL_APP_WILLENTERBACKGROUND: Engine::paused.RaiseGuarded(true); break;
            case SDL_APP_DIDENTERFOREGROUND: Engine::paused.RaiseGuarded(false); break;
            case SDL_APP_LOWMEMORY: Engine::lowMemory.RaiseGuarded(); break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        focused = true;
                        Engine::focusChanged.RaiseGuarded(true);
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        // A loss without an earlier gain leaves this empty, so a window that never
                        // had the focus does not count as having lost it.
                        if (focused) focused = false;
                        Engine::focusChanged.RaiseGuarded(false);
                        break;
                    case SDL_WINDOWEVENT_EXPOSED:
                    case SDL_WINDOWEVENT_SIZE_CHANGED: uncovered = true; break;
                }
                break;
            case SDL_KEYDOWN:
                if (event.key.keysym.sym == SDLK_RETURN && event.key.keysym.mod & KMOD_ALT && !event.key.repeat) {
                    SetFullScreen(!FullScreen());
                    // Goes on with the polling loop, so onEvent doesn't get this Enter and it does
                    // not count as a touch.
                    continue;
                }
                break;
        }
        // Noted even for presses that are withheld below, so the player still counts as present.
        if (IsTouch(event)) lastTouch = Time::RealNow();
        if (onEvent && (pressesToo || !IsPress(event))) onEvent(event);
    }
    // Whoever plays with a gamepad touches nothing that keeps the screen on.
    if (!InBackground() && Time::RealNow() - lastTouch < NobodyPlays) SDL_DisableScreenSaver();
    else SDL_EnableScreenSaver();
    // After the events, so that a resize among them already holds for this frame.
    Measure();
}

bool Window::Seen() { return !Hidden() && !Minimised(); }
bool Window::Uncovered() { return uncovered && Seen(); }
// An empty optional does not equal false: only a focus that was lost counts.
bool Window::InBackground() { return !Hidden() && (focused == false || Minimised()); }

float Window::LeastFrame() {
    constexpr float Alone = 1 / 30.0f;
    constexpr float Early = 0.9f;   // the screen itself sets the pace, if it sets one
    const float frame = 1 / static_cast<float>(RefreshRate());
    // At 60 Hz this is 15 ms while someone plays and 30 ms after a minute without a touch. The
    // tenth taken off leaves room to be ready before the screen's next refresh.
    return Early * (Time::RealNow() - lastTouch < NobodyPlays ? frame : std::max(frame, Alone));
}

void Window::Present() {
    if (window) SDL_GL_SwapWindow(window);
    uncovered = false;
}

void Window::SetIcon(const PackedPicture& picture) {
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!icon) return;
    for (int y = 0; y < picture.height; ++y) {
        // The picture's rows run from the bottom up, SDL's from the top down, so they are copied
        // in reverse: of 32 rows, y = 0 takes row 31. The target row is found by the pitch, which
        // is in bytes, as SDL may pad its rows.
        std::copy_n(&picture.pixels[static_cast<size_t>((picture.height - 1 - y) * picture.width)], picture.width,
                    reinterpret_cast<Color32*>(static_cast<uint8_t*>(icon->pixels) + y * icon->pitch));
    }
    SDL_SetWindowIcon(window, icon);
    // SDL keeps its own copy of the icon.
    SDL_FreeSurface(icon);
}

bool Window::FullScreen() { return window && SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }

void Window::SetFullScreen(bool on) {
    // The desktop kind keeps the display's resolution and stretches the window over it.
    if (window) SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}
