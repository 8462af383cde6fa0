/*
 * Starts 24 looping voices with reverb on and times how long the mixer takes to fill one buffer of
 * 735 left and right pairs, 1470 floats.
 */
#include <benchmark/benchmark.h>

#include "engine/audio/Mixing.h"
#include "engine/audio/SoundClip.h"

// Samples for one frame of 1/60 s: 20 short sounds with filters, 4 long tunes, a room that answers.
static void MixAFight(benchmark::State& state) {
    std::shared_ptr<const SoundData> sound = SoundClip::LoadNow("ship/engine")->Data(), tune = SoundClip::LoadNow("Muzyka/walka")->Data();
    for (int i = 0; i < 24; ++i) {
        VoiceSettings settings;
        settings.left = settings.right = 0.1f;
        settings.echo = 0.05f;
        // Looping keeps all 24 voices sounding to the last round; one that ran out would make
        // later rounds cheaper.
        settings.loop = true;
        settings.pitch = 0.9f + 0.01f * static_cast<float>(i);
        settings.cutoff = i % 2 ? 22000 : 2000;
        Mixing::Start(i < 4 ? tune : sound, settings);
    }
    const ReverbSettings room;
    Mixing::SetReverb(&room);
    float samples[2 * 735];
    for (auto _ : state) Mixing::Mix(samples, 735);
    Mixing::StopAll();
}
BENCHMARK(MixAFight)->Unit(benchmark::kMicrosecond);
