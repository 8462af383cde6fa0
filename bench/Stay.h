#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "bench/OwnFrame.h"
#include "game/save/DataCr.h"

// What somebody notices who is in a place: how long it takes to open (s), what its frames cost, the longest of them, a save
// (ms), and the memory (MB). Times are processor time of the game's own thread, without the graphics driver.
class Stay {
public:
    using Moments = std::vector<std::pair<float, std::function<void()>>>;   // at so many s something happens

    // From the press of a button to the first picture.
    void Open(const std::function<void()>& way) {
        const auto start = ProcessorClock::now();
        way();
        opens = ProcessorClock::SecondsSince(start);
        opens += OwnFrame();
    }
    void OpensAnother() { settling = Settling; }

    void Look(float seconds, const Moments& moments = {}) {
        for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame) {
            for (const auto& [when, what] : moments) {
                if (static_cast<int>(when * 60) == frame) what();
            }
            Frame();
        }
    }

    void Frame() {
        const double start = Now(), own = OwnFrame() * 1000;
        if (settling > 0) {
            --settling;
            return;
        }
        if (own > Long) std::fprintf(stderr, "%.2f s: a frame of %.1f ms, perf script --time %.6f,%.6f\n", frames / 60.0, own, start, Now());
        all += own;
        worst = std::max(worst, own);
        ++frames;
    }

    void Tell(benchmark::State& state) const {
        state.counters["opens"] = opens;
        state.counters["frame"] = all / frames;
        state.counters["worst"] = worst;
        if (DataCr::instance) {
            const auto start = ProcessorClock::now();
            DataCr::instance->SaveZmienne(true);
            state.counters["save"] = ProcessorClock::SecondsSince(start) * 1000;
        }
        state.counters["memory"] = Memory();
    }

private:
    static constexpr double Long = 20;   // ms; `perf record -g -k CLOCK_MONOTONIC` tells what such a frame did

    static double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
    static double Memory() {   // MB, without program files: the software driver alone has 60 MB of them
        std::ifstream status("/proc/self/status");
        for (std::string word; status >> word;) {
            if (word != "RssAnon:") continue;
            double kilobytes = 0;
            status >> kilobytes;
            return kilobytes / 1024;
        }
        return 0;
    }

    static constexpr int Settling = 30;   // frames: pictures are read when they are first seen, which still belongs to opening

    double opens = 0, all = 0, worst = 0;
    int frames = 0, settling = Settling;
};
