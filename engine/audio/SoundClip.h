#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

// What is played: the samples of a short sound, or the compressed file of a long one, read piece by piece. It lives as
// long as somebody plays it.
struct SoundData {
    int channels = 1, rate = 44100;
    int64_t frames = 0;
    std::vector<int16_t> samples;   // interleaved; empty for a long sound
    std::string file;

    float Length() const { return static_cast<float>(static_cast<double>(frames) / rate); }   // seconds
};

// A sound or a tune, by its name below content/sounds: "ship/door-open", "Muzyka/statek".
class SoundClip : public Asset {
public:
    enum class State { Loading, Ready, Failed, Freed };

    // Reads it in the background. None when there is no such sound; that is no error.
    static Ref<SoundClip> Load(const std::string& name);
    static Ref<SoundClip> LoadNow(const std::string& name);
    // Made at run time. Free it with Discard.
    static Ref<SoundClip> Make(std::vector<int16_t> samples, int channels = 1, int rate = 44100);

    State GetState() const { return state; }
    float Length();                                  // seconds; finishes its loading first
    std::shared_ptr<const SoundData> Data() const { return data; }   // none while it loads

    // Whoever wants to be sure that it stays in memory keeps it, and releases it later. A freed one that is played again
    // loads again.
    void Keep() { ++keepers; }
    void Release();
    static void FreeUnused();                        // all that nobody keeps or plays

    // The engine's side.
    void Request();                                  // has it loaded again when it was freed
    static void TakeLoaded();                        // once a frame
    static inline bool inBackground = false;         // off: loads are finished by the next TakeLoaded

private:
    void Finish();
    void Accept(std::shared_ptr<const SoundData> loaded);
    std::shared_ptr<const SoundData> data;
    State state = State::Freed;
    int keepers = 0;
};
