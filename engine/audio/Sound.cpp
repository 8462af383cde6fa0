#include "engine/audio/Sound.h"

#include <SDL.h>

#include <algorithm>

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

const EngineHook clear(Engine::Moment::ClearState, [] {
    Mixing::StopAll();
    MixerSnapshot::Reset();
    Sound::volume = 1;
    Sound::paused = false;
    framesDue = 0;
});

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
    Mixing::StopAll();
}

void Sound::Frame(float realSeconds) {
    SoundClip::TakeLoaded();
    MixerSnapshot::Advance(realSeconds);

    Ref<SoundListener> listener = SoundListener::Current();
    Ref<LowPassFilter> filter = listener ? listener->object->Get<LowPassFilter>() : nullptr;
    Mixing::SetAll(std::clamp(volume, 0.0f, 1.0f), filter && filter->ActiveAndEnabled() ? filter->cutoff : 22000);
    SoundSource::UpdateAll();

    if (card) return;
    framesDue += static_cast<double>(realSeconds) * Mixing::Rate;
    int frames = static_cast<int>(framesDue);
    framesDue -= frames;
    if (!recording) {
        Mixing::Skip(frames);
        return;
    }
    size_t start = recording->size();
    recording->resize(start + static_cast<size_t>(2 * frames));
    Mixing::Mix(recording->data() + start, frames);
}
