/*
 * Runs the audio output and the work that sound needs in each frame. With a card, SDL's callback
 * pulls samples from Mixing on its own thread; without one, Frame moves the mixer on by the time
 * that has passed. Frame first takes finished loads and advances the snapshot fade, then sets the
 * overall volume and cutoff and updates the sources. Spectrum measures the samples mixed last.
 */
#include "engine/audio/Sound.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/Engine.h"
#include "engine/audio/LowPassFilter.h"
#include "engine/audio/Mixing.h"
#include "engine/audio/ReverbZone.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(LowPassFilter, cutoff)

namespace {

SDL_AudioDeviceID card = 0;
double framesDue = 0;   // samples that the time without a card still owes
bool watched = false;   // somebody looks at the spectrum

const EngineHook clear(Engine::Moment::ClearState, [] {
    Mixing::StopAll();
    MixerSnapshot::Reset();
    Sound::volume = 1;
    Sound::paused = false;
    framesDue = 0;
    watched = false;
});

// Stops the callback while the engine is paused, so no samples are pulled and the voices stand
// still.
const uint64_t inBackground = Engine::paused.Add([](bool paused) {
    if (card) SDL_PauseAudioDevice(card, paused);
});

}

void Sound::Open() {
    if (card) return;
    SDL_AudioSpec wanted{};
    wanted.freq = Mixing::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.callback = [](void*, Uint8* stream, int bytes) {
        // A frame is two floats, 8 bytes, so 4096 bytes ask for 512 frames.
        Mixing::Mix(reinterpret_cast<float*>(stream), bytes / static_cast<int>(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) card = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!card) {
        Log::Warning(std::string("No sound: ") + SDL_GetError());
        return;
    }
    SoundClip::inBackground = true;
    SDL_PauseAudioDevice(card, 0);
}

void Sound::Close() {
    if (card) SDL_CloseAudioDevice(card);
    card = 0;
    SoundClip::inBackground = false;
    Mixing::StopAll();
}

void Sound::Frame(float realSeconds) {
    SoundClip::TakeLoaded();
    MixerSnapshot::Advance(realSeconds);

    Ref<SoundListener> listener = SoundListener::Current();
    Ref<LowPassFilter> filter = listener ? listener->object->Get<LowPassFilter>() : nullptr;
    Mixing::SetAll(std::clamp(volume, 0.0f, 1.0f), filter && filter->ActiveAndEnabled() ? filter->cutoff : 22000);
    SoundSource::UpdateAll();

    // With a card open, the callback does the mixing, and mixing here too would make time run
    // twice as fast.
    if (card) return;
    framesDue += static_cast<double>(realSeconds) * Mixing::Rate;
    int frames = static_cast<int>(framesDue);
    // The fraction is carried over: at 144 frames a second each owes 306.25 samples, so three get
    // 306 and the fourth 307.
    framesDue -= frames;
    if (!recording && !watched) {
        Mixing::Skip(frames);
        return;
    }
    std::vector<float> unheard;
    std::vector<float>& samples = recording ? *recording : unheard;
    size_t start = samples.size();
    samples.resize(start + static_cast<size_t>(2 * frames));
    Mixing::Mix(samples.data() + start, frames);
}

// How strong one frequency is in the samples, squared; their ends are faded out.
static double PowerAt(std::span<const float> faded, double hertz) {
    // The Goertzel recurrence: a resonator tuned to one frequency needs a single pass and two
    // remembered values, without a full transform.
    double factor = 2 * std::cos(2 * std::numbers::pi * hertz / Mixing::Rate), one = 0, two = 0;
    for (float sample : faded) {
        double next = sample + factor * one - two;
        two = one;
        one = next;
    }
    return one * one + two * two - factor * one * two;
}

void Sound::Spectrum(std::span<float> bands) {
    constexpr int Length = 1024;
    // Step is the spacing that 1024 samples can tell apart, about 43 Hz.
    constexpr double Lowest = 60, Highest = 8000, Step = double(Mixing::Rate) / Length;   // Hz
    constexpr float Floor = -60;                                                          // decibels that show as nothing
    // Without a card, Frame skips the mixing until this is set, so the first call may find nothing
    // new. It stays set until the state is cleared.
    watched = true;
    std::array<float, Length> samples;
    Mixing::Latest(samples.data(), Length);
    for (size_t i = 0; i < Length; ++i) {
        // A Hann window, which keeps the cut ends from smearing into other bands. Its mean is 1
        // here, so dividing by Length leaves a sine of amplitude 1 with a power of 1/4; the factor
        // 4 below brings that back to 0 decibels.
        samples[i] *= static_cast<float>(1 - std::cos(2 * std::numbers::pi * static_cast<double>(i) / Length)) / Length;
    }
    // Bands are equally wide in pitch, not in Hz: with 8 of them each reaches about 1.84 times
    // higher than the last, the first from 60 to 111 Hz.
    double width = std::pow(Highest / Lowest, 1.0 / static_cast<double>(bands.size())), from = Lowest;
    for (float& band : bands) {
        double strongest = 0;
        // The lower edge is probed in any case, so a band narrower than Step still gets a value.
        for (double hertz = from; hertz < from * width; hertz += Step) strongest = std::max(strongest, PowerAt(samples, hertz));
        // The small addend keeps the logarithm finite in silence: -120 decibels, which the clamp
        // turns into 0. Halfway, -30 decibels show as 0.5.
        auto decibels = static_cast<float>(10 * std::log10(4 * strongest + 1e-12));
        band = std::clamp(1 - decibels / Floor, 0.0f, 1.0f);
        from *= width;
    }
}
