#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "bench/OwnFrame.h"
#include "engine/render/AtlasPages.h"
#include "game/save/DataCr.h"

// What somebody notices who is in a place: how long it takes to open (s), what its frames cost, the longest of them, a save
// (ms), and the memory (MB). Times are processor time of the game's own thread. What a frame costs leaves out the graphics
// driver; opening and the longest frame count it, since a player waits for it, too.
class Stay {
public:
    using Moments = std::vector<std::pair<float, std::function<void()>>>;   // at so many s something happens

    // From the press of a button to the first picture.
    void Open(const std::function<void()>& way) {
        SeeWhatPlayersHaveSeen();
        const auto start = ProcessorClock::now();
        way();
        OwnFrame();
        opens = ProcessorClock::SecondsSince(start);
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
        const double start = Now();
        const auto begin = ProcessorClock::now();
        const double own = OwnFrame() * 1000, whole = ProcessorClock::SecondsSince(begin) * 1000;
        if (settling > 0) {
            --settling;
            return;
        }
        if (whole > Long) std::fprintf(stderr, "%.2f s: a frame of %.1f ms, perf script --time %.6f,%.6f\n", static_cast<double>(frames.size()) / 60, whole, start, Now());
        frames.emplace_back(own, whole);
    }

    void Tell(benchmark::State& state) const {
        state.counters["opens"] = opens;
        double all = 0, worst = 0;
        for (const auto& [own, whole] : frames) {
            all += own;
            worst = std::max(worst, whole);
        }
        state.counters["frame"] = all / static_cast<double>(frames.size());
        state.counters["worst"] = worst;
        if (const char* file = std::getenv("STAY_FRAMES")) {   // for somebody who compares several rounds frame by frame
            std::ofstream table(file);
            for (const auto& [own, whole] : frames) table << own << ' ' << whole << '\n';
        }
        if (DataCr::instance) {
            const auto start = ProcessorClock::now();
            DataCr::instance->SaveZmienne(true);
            state.counters["save"] = ProcessorClock::SecondsSince(start) * 1000;
        }
        state.counters["memory"] = Memory();
    }

private:
    static constexpr double Long = 20;   // ms; `perf record -g -k CLOCK_MONOTONIC` tells what such a frame did

    // The window is open, and the pages of pictures have come to the graphics card.
    static void SeeWhatPlayersHaveSeen() {
        for (int page = 0; page < AtlasPages::Count(); ++page) AtlasPages::StartReading(page);
        for (int page = 0; page < AtlasPages::Count(); ++page) {
            while (!AtlasPages::IsRead(page)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        for (int i = 0; i < 300; ++i) Rendering::Paint();
    }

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

    double opens = 0;
    int settling = Settling;
    std::vector<std::pair<double, double>> frames;   // ms: the game's own share, and with the driver
};
