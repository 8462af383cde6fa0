#pragma once

#include <cstdint>
#include <memory>

struct SoundData;

// How one voice sounds. Changes are smoothed, so that none of them clicks.
struct VoiceSettings {
    float left = 1, right = 1;   // gains
    float echo = 0;              // gain of what goes into the room's reverb
    float cutoff = 22000;        // Hz of its low-pass; 22000 is open
    float pitch = 1;
    int priority = 128;          // 0 is the most important
    bool loop = false;
    bool held = false;           // stands still
};

// The reverb of a room, in the units that sound designers use.
struct ReverbSettings {
    int room = -1000, roomHF = -100, roomLF = 0;        // millibels
    float decayTime = 1.49f, decayHFRatio = 0.83f;      // seconds, ratio
    int reflections = -2602;                            // millibels
    float reflectionsDelay = 0.007f;                    // seconds
    int reverb = 200;                                   // millibels
    float reverbDelay = 0.011f;                         // seconds
    float hfReference = 5000, lfReference = 250;        // Hz
    float diffusion = 100, density = 100;               // percent

    bool operator==(const ReverbSettings&) const = default;
};

// Adds all voices up. Callable from any thread: the sound card asks for samples on one of its own.
namespace Mixing {

constexpr int Rate = 44100;
constexpr int Audible = 48;   // voices at once; beyond, the least important fall silent but keep their time

using VoiceId = uint32_t;   // 0: none

VoiceId Start(std::shared_ptr<const SoundData> data, const VoiceSettings& settings, double fromSeconds = 0);
void Set(VoiceId voice, const VoiceSettings& settings);
void Stop(VoiceId voice);   // fades out within a few milliseconds
void StopAll();
void FreeEnded();         // lets go of sounds that are over
bool Playing(VoiceId voice);
double Time(VoiceId voice);   // seconds into its sound
void SetTime(VoiceId voice, double seconds);

void SetAll(float volume, float cutoff);            // of everything heard; Hz
void SetReverb(const ReverbSettings* settings);     // none: what still rings fades away

void Mix(float* stereo, int frames);                // interleaved
void Skip(int frames);                              // the time passes, nothing is computed
void Latest(float* mono, int frames);               // what was mixed last; at most `Remembered`

constexpr int Remembered = 4096;

}
