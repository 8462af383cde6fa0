#pragma once

#include <chrono>
#include <string>
#include <vector>

// A named part of the code whose time is measured. In a development run (velmor --dev) a panel lists them.
//
//     void Radar::Update() {
//         static ProfilerSample sample("Radar");
//         auto running = sample.Begin();   // until the end of this block
class ProfilerSample {
    using Clock = std::chrono::steady_clock;

public:
    class Running {
    public:
        explicit Running(ProfilerSample& sample) : sample(sample), start(Clock::now()) {}
        ~Running() {
            ++sample.now.calls;
            sample.now.milliseconds += std::chrono::duration<float, std::milli>(Clock::now() - start).count();
        }
        Running(const Running&) = delete;

    private:
        ProfilerSample& sample;
        Clock::time_point start;
    };
    struct Totals {
        int calls = 0;
        float milliseconds = 0;
    };

    const std::string name;

    explicit ProfilerSample(std::string name);   // meant to be static: it is listed from now on
    Running Begin() { return Running(*this); }
    const Totals& LastFrame() const { return last; }

    static const std::vector<ProfilerSample*>& All();   // in the order in which they were first used
    static void BeginFrame();   // the engine's side

private:
    Totals now, last;
};
