#include "engine/Engine.h"

#include <chrono>
#include <fstream>
#include <thread>
#include <utility>
#include <vector>

#include "engine/ai/Paths.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Sound.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/object/Asset.h"
#include "engine/object/LifeCycle.h"
#include "engine/object/Pool.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Rendering.h"
#include "engine/scene/Background.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "engine/services/Answers.h"
#include "engine/time/DelayedCalls.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Routine.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"

#ifdef __GLIBC__   // known only after a header of the library
#include <malloc.h>
#endif

namespace {

struct Hook {
    Engine::Moment moment;
    void (*call)();
};
std::vector<Hook>& Hooks() {
    static std::vector<Hook> hooks;
    return hooks;
}

bool resting = false;

// In the background all stands still; what happens there is taken and forgotten. Who clicks at the window to come back
// presses no button with it: the game goes on one look later.
bool Rests() {
    const bool away = Window::InBackground(), rested = std::exchange(resting, away);
    if (away != rested) Engine::paused.RaiseGuarded(away);
    if (!away && !rested) return false;
    Window::TakeEvents(false);
    Input::BeginFrame();
    if (!Window::Uncovered()) return true;
    Canvas::FollowScreens();
    Canvas::UpdateAll();
    Rendering::Frame();
    return true;
}

}

EngineHook::EngineHook(Engine::Moment moment, void (*call)()) { Hooks().push_back({moment, call}); }

void Engine::Reach(Moment moment) {
    for (const Hook& hook : Hooks()) {
        if (hook.moment == moment) hook.call();
    }
}

void Engine::Start(const Options& given) {
#ifdef __GLIBC__
    // Buffers such as a saved game's text stay with the program: fetching them anew takes frames. Pages of pictures go back.
    mallopt(M_MMAP_THRESHOLD, 12 << 20);
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
#endif
    options = given;
    playing = true;
    quitting = resting = false;
    Files::SetFolder(options.dataFolder);
    try {
        Files::CreateFolder(Files::Folder());
    } catch (const FileError& error) {
        Log::Error(error.what());   // the game can be played, but not saved
    }
    Preferences::Forget();
    Screen::SetSize(options.width, options.height);
    Random::Seed(options.seed ? options.seed : static_cast<uint32_t>(Time::UtcMicroseconds()));
    Reach(Moment::ClearState);
    if (!options.hidden) Window::Open();   // off screen: with the first picture somebody asks for
    if (!options.silent) Sound::Open();
    Assets::Restore();   // what an earlier game in this process changed
    Reach(Moment::BeforeFirstScene);
}

void Engine::Frame(float realSeconds) {
    if (Rests()) return;
    TimeScale::Advance(realSeconds);
    Time::BeginFrame(realSeconds);
    ProfilerSample::BeginFrame();

    Answers::Deliver();   // before anything that may ask: no answer comes in the frame of its question
    Window::TakeEvents();
    Input::BeginFrame();
    Panels::BeginFrame();
    Controllers::BeginFrame();
    Gestures::BeginFrame();
    Paths::Work();

    Background::Work();
    Scenes::FinishLoads();
    LifeCycle::RunStarts();

    while (Time::BeginStep()) {
        Physics::BeginStep();
        LifeCycle::Run(LifeCycle::Steps);
        Tweens::Advance(TweenTime::PhysicsStep, Time::Delta());
        Physics::Step();   // the solver, then the contacts
        Routines::Resume(Routines::Moment::PhysicsStep);
    }
    Time::EndSteps();
    Physics::ShowPoses();

    Canvas::FollowScreens();
    EventSystem::Frame();
    Physics::TellPresses();
    LifeCycle::Run(LifeCycle::Updates);
    DelayedCalls::RunDue();
    Routines::Resume(Routines::Moment::Frame);
    Tweens::Advance(TweenTime::Game, Time::Delta());
    Tweens::Advance(TweenTime::Real, Time::RealDelta());
    Animator::AdvanceAll();
    ParticleSystem::AdvanceAll(Time::Delta(), Time::RealDelta());
    LifeCycle::Run(LifeCycle::LateUpdates);
    Panels::Describe();

    Canvas::UpdateAll();
    Sound::Frame(realSeconds);
    Rendering::Frame();
    Routines::Resume(Routines::Moment::EndOfFrame);
    Pools::Tick();
    LifeCycle::DestroyMarked();
}

void Engine::Run() {
    using Clock = std::chrono::steady_clock;
    constexpr float RestingLook = 1 / 20.0f;   // s
    Clock::time_point last = Clock::now();
    Background::mostPerFrame = 3;
    while (!quitting) {
        Clock::time_point now = Clock::now();
        try {
            Frame(std::chrono::duration<float>(now - last).count());
        } catch (const std::exception& error) {   // callbacks are guarded one by one; this is for the engine's own rooms
            Log::Exception(error);
        }
        last = now;
        const float least = resting ? RestingLook : Window::LeastFrame();
        std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(least)));
    }
    Stop();
}

void Engine::Stop() {
    if (!playing) return;
    quits.RaiseGuarded();
    Preferences::Flush();
    playing = false;
    Sound::Close();
    Scenes::Clear();
    Pools::Clear();
    Templates::Restore();
    Routines::ForgetEnded();
    LifeCycle::DestroyMarked();
    Preferences::Flush();   // what was set on the way
}

std::string Engine::SystemText() {
    constexpr std::string_view Key = "PRETTY_NAME=";
    std::ifstream file("/etc/os-release");
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(Key)) continue;
        std::string name = line.substr(Key.size());
        std::erase(name, '"');
        return name;
    }
    return {};
}
