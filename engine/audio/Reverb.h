#pragma once

#include <vector>

struct ReverbSettings;

// One room that everything sent to it sounds in.
class Reverb {
public:
    Reverb();
    ~Reverb();
    void Set(const ReverbSettings& settings);
    void Process(const float* mono, float* stereo, int frames);   // adds the room's answer; at most `Block` frames

    static constexpr int Block = 512;

private:
    struct Device;
    Device* device = nullptr;   // none on a machine without the library's effects
};
