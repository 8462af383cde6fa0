/*
 * Starts, follows and ends the voices of sound sources in the mixer. Play and PlayOnce start a
 * voice at once if the clip's data is there; otherwise they request it, and Follow starts the
 * sound on a later frame. Both enter the source in `sounding`, which UpdateAll walks once a frame
 * after settling `ears`, the listener state that Settings turns into gain, panning and echo.
 */
#include "engine/audio/SoundSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/LowPassFilter.h"
#include "engine/audio/ReverbZone.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"

DESCRIBE(SoundSource, clip, volume, pitch, loop, priority, positional, minDistance, maxDistance, group, reverbMix, bypassReverb,
         playOnEnable, ignoresPause, Play, Pause, Resume, Stop)

namespace {

constexpr float MostPanning = 0.8f;   // a sound far to one side is still heard a little on the other

// Holds a source once at most: `listed` is set where it is added and cleared where a silent one is
// dropped.
std::vector<Ref<SoundSource>> sounding;

// Where everything is heard from; settled once a frame.
struct Ears {
    bool there = false;
    Vector3 position;
    float reverb = 0;
} ears;

}

// Stop leaves `startAt` alone, so a SetTime made while nothing played still counts. Begin uses it
// once and clears it.
void SoundSource::Play() {
    if (paused && voice && playing == clip) return Resume();
    Stop();
    if (!clip || !ActiveAndEnabled()) return;
    if (!Begin()) {
        waits = true;
        clip->Request();
    }
    if (!listed) sounding.emplace_back(this);
    listed = true;
}

bool SoundSource::Begin() {
    std::shared_ptr<const SoundData> data = clip->Data();
    if (!data) return false;
    voice = Mixing::Start(std::move(data), Settings(volume), startAt);
    startAt = 0;
    playing = clip;
    return true;
}

void SoundSource::Pause() {
    paused = true;
    if (voice) Mixing::Set(voice, Settings(volume));
}

void SoundSource::Resume() {
    paused = false;
    if (voice) Mixing::Set(voice, Settings(volume));
}

void SoundSource::Stop() {
    Mixing::Stop(voice);
    voice = 0;
    playing = nullptr;
    waits = paused = false;
}

void SoundSource::PlayOnce(Ref<SoundClip> over, float ownVolume) {
    if (!over || !ActiveAndEnabled()) return;
    if (std::shared_ptr<const SoundData> data = over->Data()) {
        // Settings clamps the product again: volume 0.5 with an own volume of 3 gives 1, not 1.5.
        VoiceSettings settings = Settings(Clamp01(volume) * ownVolume);
        settings.loop = false;
        extras.push_back({Mixing::Start(std::move(data), settings), ownVolume});
    } else {
        over->Request();
        waitingExtras.emplace_back(over, ownVolume);
    }
    if (!listed) sounding.emplace_back(this);
    listed = true;
}

float SoundSource::Time() const { return voice ? static_cast<float>(Mixing::Time(voice)) : static_cast<float>(startAt); }

void SoundSource::SetTime(float seconds) {
    if (voice) Mixing::SetTime(voice, seconds);
    else startAt = seconds;
}

void SoundSource::OnEnable() {
    if (playOnEnable) Play();
}

// Stop ends just the main voice, so the extras are ended here. The source stays listed until the
// next UpdateAll, so enabling it again before then adds no second entry.
void SoundSource::OnDisable() {
    Stop();
    for (const Extra& extra : extras) Mixing::Stop(extra.voice);
    extras.clear();
    waitingExtras.clear();
}

VoiceSettings SoundSource::Settings(float ownVolume) const {
    VoiceSettings settings;
    float gain = Clamp01(ownVolume) * (group ? group->Gain() : 1), side = 0;
    if (positional > 0 && ears.there) {
        Vector2 way = (object->Position() - ears.position).XY();   // the ears sit on a camera that stands back
        float least = std::max(minDistance, 0.01f), distance = way.Length();
        // Distance 4 with minDistance 1 and positional 1 leaves a quarter of the gain. The inner
        // max keeps the bounds in the order std::clamp requires.
        gain *= Lerp(1, least / std::clamp(distance, least, std::max(maxDistance, least)), positional);
        side = MostPanning * Clamp01(positional) * way.x / (distance + least);   // near sounds stay in the middle
    }
    // The squares of both sides add up to 2 * gain², so panning doesn't change the power. With
    // `side` at 0.64 the left gets 0.6 and the right about 1.28 times the gain.
    settings.left = gain * std::sqrt(1 - side);
    settings.right = gain * std::sqrt(1 + side);
    settings.echo = bypassReverb ? 0 : gain * reverbMix * ears.reverb;
    Ref<LowPassFilter> filter = object->Get<LowPassFilter>();
    if (filter && filter->ActiveAndEnabled()) settings.cutoff = filter->cutoff;
    settings.pitch = std::clamp(pitch, 0.01f, 4.0f);
    settings.priority = priority;
    settings.loop = loop;
    settings.held = paused || (Sound::paused && !ignoresPause);
    return settings;
}

void SoundSource::Follow() {
    // A failed load ends the wait too: Begin then finds no data and the source stays silent.
    if (waits && (!clip || clip->GetState() != SoundClip::State::Loading)) {
        waits = false;
        if (clip) Begin();
    }
    if (voice) {
        // Another clip ends what plays; so does the end of the sound.
        if (playing != clip || !Mixing::Playing(voice)) Stop();
        else Mixing::Set(voice, Settings(volume));
    }
    auto ready = std::stable_partition(waitingExtras.begin(), waitingExtras.end(), [](const auto& waiting) {
        return waiting.first && waiting.first->GetState() == SoundClip::State::Loading;
    });
    // Taken out of the list first, because PlayOnce may append to it. Clips that are gone or have
    // no data are dropped.
    std::vector<std::pair<Ref<SoundClip>, float>> loaded(ready, waitingExtras.end());
    waitingExtras.erase(ready, waitingExtras.end());
    for (auto& [over, ownVolume] : loaded) {
        if (over && over->Data()) PlayOnce(over, ownVolume);
    }
    std::erase_if(extras, [](const Extra& extra) { return !Mixing::Playing(extra.voice); });
    for (const Extra& extra : extras) {
        VoiceSettings settings = Settings(Clamp01(volume) * extra.volume);
        settings.loop = false;
        Mixing::Set(extra.voice, settings);
    }
}

void SoundSource::UpdateAll() {
    Ref<SoundListener> listener = SoundListener::Current();
    ears = {};
    const ReverbSettings* room = nullptr;
    if (listener) {
        ears.there = true;
        ears.position = listener->object->Position();
        room = ReverbZone::At(ears.position, ears.reverb);
    }
    Mixing::SetReverb(room);

    for (size_t i = 0; i < sounding.size(); ++i) {
        if (sounding[i]) sounding[i]->Follow();
    }
    // Comes after Follow, which may just have ended the last voice.
    std::erase_if(sounding, [](const Ref<SoundSource>& source) {
        if (!source) return true;
        bool silent = !source->voice && !source->waits && source->extras.empty() && source->waitingExtras.empty();
        if (silent) source->listed = false;
        return silent;
    });
    Mixing::FreeEnded();
}
