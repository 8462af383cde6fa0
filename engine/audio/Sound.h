#pragma once

#include <span>
#include <vector>

// Everything that is heard.
class Sound {
public:
    static inline float volume = 1;      // of all; 0 to 1
    static inline bool paused = false;   // sources that ignore it play on

    static void Open();                  // the sound card; without one the game plays on in silence
    static void Close();
    static void Frame(float realSeconds);

    // Without a card the time passes all the same; then what would be heard can be written down: stereo, 44100 Hz.
    static inline std::vector<float>* recording = nullptr;

    // How strong each band of pitches is heard just now, 0 to 1, from low to high. For meters.
    static void Spectrum(std::span<float> bands);
};
