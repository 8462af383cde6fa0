#pragma once

#include <array>
#include <cstdio>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/object/Ref.h"

class SoundSource;

// What a game sounds like. Writes heard.wav, and at the end heard.md: how loud each place and tune is, which sounds come how
// often, in the busiest second too, how loud they are played, and how many end early. heard.tsv has every single sound.
class SoundDiary {
public:
    explicit SoundDiary(std::string folder);
    ~SoundDiary();
    SoundDiary(const SoundDiary&) = delete;

    void Watch();                             // once a frame

private:
    // One of two biquad filters that hear as people do: less low sound, a little more above 2 kHz.
    struct Filter {
        double b0, b1, b2, a1, a2, s1 = 0, s2 = 0;
        double Next(double in);
    };
    struct Place {
        std::vector<float> blocks;            // mean power of each tenth of a second, weighted
        float peak = 0;
        int full = 0;                         // blocks that reach the limit
    };
    struct Kind {
        int count = 0;
        float loudest = -99;                  // dB, as its source is set
        int cut = 0;                          // ended early
    };
    // What a source played in the last frame.
    struct Last {
        std::string clip;
        float time = 0, length = 0;
        bool loop = false;
    };

    void WatchSources(const std::string& place);
    void Measure(const std::string& place);
    void WriteReport() const;

    const std::string folder;
    std::vector<float> heard;
    std::array<std::array<Filter, 2>, 2> ears;   // left and right
    double power = 0;
    float loudest = 0;
    int counted = 0;
    std::map<std::string, Place> places;
    std::map<std::string, Kind> kinds;
    std::map<std::string, std::vector<double>> starts;   // when, for all clips of one sound: those that can be heard
    std::unordered_map<Ref<SoundSource>, Last> sources;
    std::FILE* wave;
    std::FILE* events;
    double start;
    uint32_t samples = 0;
};
