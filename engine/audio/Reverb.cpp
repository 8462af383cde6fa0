/*
 * Feeds what voices send to the reverb through an OpenAL loopback device and adds the effect's
 * answer to the mix. The constructor builds the device, the effect, its slot and a source that
 * reaches only that slot. Set writes a room into the effect, and Process queues a block, renders
 * the same number of frames and adds them to the caller's samples. When the device can't be set
 * up, the pointer stays null and each method returns at once, leaving the mix as it was.
 */
#include "engine/audio/Reverb.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/audio/Mixing.h"
#include "engine/data/Log.h"

// OpenAL renders into memory here: one source streams what voices send, its direct sound is shut off, and what comes
// back is the answer of the effect alone.
struct Reverb::Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    ALuint source = 0, effect = 0, slot = 0, silence = 0;
    // Buffers the source has played to the end. They are filled again before a new one is
    // generated, so their number stops growing once the stream runs steadily.
    std::vector<ALuint> free;
    // Interleaved stereo with room for Block frames, which is why Process must not be asked for
    // more.
    std::vector<float> answer;

    void Queue(const float* mono, int frames) {
        // Only processed buffers may be unqueued, so their count is asked first.
        ALint played = 0;
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
        while (played-- > 0) {
            ALuint buffer;
            alSourceUnqueueBuffers(source, 1, &buffer);
            free.push_back(buffer);
        }
        if (free.empty()) {
            free.emplace_back();
            alGenBuffers(1, &free.back());
        }
        alBufferData(free.back(), AL_FORMAT_MONO_FLOAT32, mono, frames * static_cast<int>(sizeof(float)), Mixing::Rate);
        alSourceQueueBuffers(source, 1, &free.back());
        free.pop_back();
    }
};

namespace {

// 2000 millibels are 20 decibels, a factor of ten in amplitude: -2000 gives 0.1, 0 gives 1 and
// -1000 about 0.32.
float GainOf(int millibels) { return std::pow(10.0f, static_cast<float>(millibels) / 2000); }

}

Reverb::Reverb() {
    // The last argument keeps a value that the environment already has.
    setenv("ALSOFT_DRIVERS", "null", 0);   // or the library looks for sound cards that it won't need
    ALCdevice* opened = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!opened) return;
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                             ALC_FREQUENCY, Mixing::Rate, 0};
    ALCcontext* context = alcCreateContext(opened, format);
    if (!context || !alcMakeContextCurrent(context) || !alcIsExtensionPresent(opened, "ALC_EXT_EFX")) {
        Log::Warning("This machine's sound library has no reverb: rooms sound dry");
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        alcCloseDevice(opened);
        return;
    }
    device = new Device{opened, context};
    device->answer.resize(2 * Block);
    alGenEffects(1, &device->effect);
    alEffecti(device->effect, AL_EFFECT_TYPE, AL_EFFECT_EAXREVERB);
    alGenAuxiliaryEffectSlots(1, &device->slot);
    alGenSources(1, &device->source);
    // The low-pass with gain 0 silences the direct path. The source takes over a filter's values
    // when it is attached, so the filter can be deleted straight away.
    ALuint shut;
    alGenFilters(1, &shut);
    alFilteri(shut, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    alFilterf(shut, AL_LOWPASS_GAIN, 0);
    alSourcei(device->source, AL_DIRECT_FILTER, static_cast<ALint>(shut));
    alDeleteFilters(1, &shut);
    alSource3i(device->source, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(device->slot), 0, AL_FILTER_NULL);
    alSourcei(device->source, AL_SOURCE_RELATIVE, AL_TRUE);
    // One block ahead, so that the stream never runs dry.
    const std::vector<float> silence(Block);
    device->Queue(silence.data(), Block);
}

Reverb::~Reverb() {
    if (!device) return;
    // A context must not be current when it is destroyed, and the device can be closed only after
    // its contexts are gone.
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(device->context);
    alcCloseDevice(device->device);
    delete device;
}

void Reverb::Set(const ReverbSettings& s) {
    if (!device) return;
    // OpenAL refuses a value outside a parameter's range and keeps the old one, so each is clamped
    // to its limits first.
    auto set = [this](ALenum what, float value, float least, float most) {
        alEffectf(device->effect, what, std::clamp(value, least, most));
    };
    set(AL_EAXREVERB_GAIN, GainOf(s.room), 0, 1);
    set(AL_EAXREVERB_GAINHF, GainOf(s.roomHF), 0, 1);
    set(AL_EAXREVERB_GAINLF, GainOf(s.roomLF), 0, 1);
    set(AL_EAXREVERB_DECAY_TIME, s.decayTime, 0.1f, 20);
    set(AL_EAXREVERB_DECAY_HFRATIO, s.decayHFRatio, 0.1f, 2);
    set(AL_EAXREVERB_REFLECTIONS_GAIN, GainOf(s.reflections), 0, 3.16f);
    set(AL_EAXREVERB_REFLECTIONS_DELAY, s.reflectionsDelay, 0, 0.3f);
    set(AL_EAXREVERB_LATE_REVERB_GAIN, GainOf(s.reverb), 0, 10);
    set(AL_EAXREVERB_LATE_REVERB_DELAY, s.reverbDelay, 0, 0.1f);
    set(AL_EAXREVERB_HFREFERENCE, s.hfReference, 1000, 20000);
    set(AL_EAXREVERB_LFREFERENCE, s.lfReference, 20, 1000);
    set(AL_EAXREVERB_DIFFUSION, s.diffusion / 100, 0, 1);
    set(AL_EAXREVERB_DENSITY, s.density / 100, 0, 1);
    // The slot holds a copy of the effect, so changed parameters are heard only after it is
    // attached again.
    alAuxiliaryEffectSloti(device->slot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(device->effect));
}

void Reverb::Process(const float* mono, float* stereo, int frames) {
    if (!device) return;
    device->Queue(mono, frames);
    ALint state;
    alGetSourcei(device->source, AL_SOURCE_STATE, &state);
    // The constructor queues a block but doesn't start the source, so the first call does. A
    // source that has used up its queue stops by itself and is started again here as well.
    if (state != AL_PLAYING) alSourcePlay(device->source);
    alcRenderSamplesSOFT(device->device, device->answer.data(), frames);
    for (int i = 0; i < 2 * frames; ++i) stereo[i] += device->answer[static_cast<size_t>(i)];
}
