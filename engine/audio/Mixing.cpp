/*
 * Mixes up to 256 voices, a reverb and an overall volume and low-pass into stereo floats. Callers
 * only store what they want of a voice, found by its id; Mix then goes block by block, slides each
 * voice from how it sounds now to what is wanted, adds the room's answer and limits the sum. One
 * lock guards all the state, and the helpers above the public functions count on it being held.
 * Mixing merely marks voices as ended; their slots are emptied by FreeEnded, StopAll or a Start
 * that needs one.
 */
#include "engine/audio/Mixing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>
#include <numbers>
#include <optional>
#include <vector>

#include "engine/audio/Reverb.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/VorbisReader.h"

namespace {

constexpr int Block = Reverb::Block;
constexpr float OpenCutoff = 20000;    // Hz; a low-pass above it is left out
constexpr float ReverbRings = 0.001f;  // below this loudness a room has gone silent

// Two poles: 12 dB an octave above the cutoff.
struct LowPass {
    float b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
    std::array<float, 2> s1{}, s2{};   // one for each channel

    void SetCutoff(float hertz) {
        // Kept at 10 Hz or more: at 0 all the b factors would be 0 and nothing would pass.
        float w = 2 * std::numbers::pi_v<float> * std::clamp(hertz, 10.0f, OpenCutoff) / Mixing::Rate;
        float cosine = std::cos(w), alpha = std::sin(w) * std::numbers::sqrt2_v<float> / 2, a0 = 1 + alpha;
        b1 = (1 - cosine) / a0;
        b0 = b2 = b1 / 2;
        a1 = -2 * cosine / a0;
        a2 = (1 - alpha) / a0;
    }
    float Next(float in, size_t channel) {
        float out = b0 * in + s1[channel];
        // Takes the old s2, so it has to come before the next line.
        s1[channel] = b1 * in - a1 * out + s2[channel];
        s2[channel] = b2 * in - a2 * out;
        return out;
    }
};

// A long sound as it is being decoded: the piece around the place that plays.
struct Stream {
    explicit Stream(const SoundData& data) : reader(data.file), channels(data.channels) {}

    VorbisReader reader;
    int channels;
    std::vector<int16_t> piece;
    // `piece` always holds the frames from `start` up to `next`.
    int64_t start = 0, next = 0;   // frames: where the piece begins, what the reader gives next

    // The samples from this frame on, `count` frames of them; silence behind the end.
    const int16_t* At(int64_t frame, int count) {
        auto width = static_cast<size_t>(channels);
        // Only a jump back or past what has been read needs a seek; going on exactly at `next`
        // doesn't.
        if (frame < start || frame > next) {
            reader.Seek(frame);
            piece.clear();
            start = next = frame;
        }
        // Drops what has been played. With frames 100 to 612 held and 512 wanted from 600, 500 are
        // dropped, 12 kept and 500 read.
        if (frame > start) {
            piece.erase(piece.begin(), piece.begin() + static_cast<ptrdiff_t>(static_cast<size_t>(frame - start) * width));
            start = frame;
        }
        auto have = static_cast<int>(next - start);
        if (have < count) {
            piece.resize(static_cast<size_t>(count) * width);
            int read = reader.Read(piece.data() + static_cast<size_t>(have) * width, count - have);
            std::fill(piece.begin() + static_cast<ptrdiff_t>(static_cast<size_t>(have + read) * width), piece.end(), int16_t{0});
            // Filled-in silence counts as read, so that `next` goes on matching the length of
            // `piece`.
            next += count - have;
        }
        // Good only until the following call, which may move the samples.
        return piece.data();
    }
};

struct Voice {
    Mixing::VoiceId id = 0;   // 0: free
    std::shared_ptr<const SoundData> data;
    std::unique_ptr<Stream> stream;
    // What the caller asked for; MixVoice leads the values below towards it.
    VoiceSettings wanted;
    float left = 0, right = 0, echo = 0, cutoff = 22000;   // as they sound just now
    LowPass filter;
    double at = 0;   // frames of the sound
    bool stopping = false, ended = false;

    // Frames of the sound for one frame of output: at pitch 1, a sound recorded at half the mixing
    // rate steps by 0.5.
    double Step() const { return static_cast<double>(wanted.pitch) * data->rate / Mixing::Rate; }

    // Moves on; false at its end.
    bool Advance(int frames) {
        at += Step() * frames;
        auto length = static_cast<double>(data->frames);
        if (at < length) return true;
        if (!wanted.loop) return false;
        // Keeps the overshoot, so the loop stays in time: 1020 in a sound of 1000 frames becomes
        // 20.
        at = std::fmod(at, length);
        return true;
    }
    // Counts both present and wanted levels, so a voice being turned down to nothing is still
    // mixed while it fades.
    float Loudness() const { return std::max({left, right, wanted.left, wanted.right, wanted.echo}); }
};

std::mutex lock;
std::array<Voice, 256> voices;
uint32_t lastId = 0;
float allVolume = 1, allCutoff = 22000, nowVolume = 1, nowCutoff = 22000, limit = 1;
LowPass allFilter;
std::optional<Reverb> reverb;   // there once a room answered
ReverbSettings room;
// The first means that a room is set, the second that its tail can still be heard. The reverb runs
// while either holds.
bool roomAnswers = false, roomRings = false;
std::array<float, Block> sentToRoom;
std::array<float, Mixing::Remembered> latest;
// Only grows; the place in the ring is its remainder.
size_t latestEnd = 0;

Voice* Find(Mixing::VoiceId id) {
    if (!id) return nullptr;
    // The id names its slot by remainder: 300 lives in slot 44. When 556 takes that slot later,
    // the comparison makes the old id find nothing.
    Voice& voice = voices[id % voices.size()];
    return voice.id == id ? &voice : nullptr;
}

void Free(Voice& voice) {
    voice.id = 0;
    voice.data = nullptr;
    voice.stream = nullptr;
    voice.ended = false;
}

// `count` frames from `frame` on as stereo floats; a looping sound goes on at its start.
void Fetch(Voice& voice, int64_t frame, int count, float* stereo) {
    const SoundData& data = *voice.data;
    // Goes piece by piece up to the sound's end, so a loop shorter than the block is repeated as
    // often as needed.
    while (count > 0) {
        if (frame >= data.frames) {
            if (!voice.wanted.loop) {
                std::fill_n(stereo, 2 * count, 0.0f);
                return;
            }
            frame %= data.frames;
        }
        int piece = static_cast<int>(std::min<int64_t>(count, data.frames - frame));
        const int16_t* from = voice.stream ? voice.stream->At(frame, piece) : data.samples.data() + frame * data.channels;
        constexpr float Scale = 1 / 32768.0f;
        if (data.channels == 1) {
            // A mono sound goes to both sides alike.
            for (int i = 0; i < piece; ++i) stereo[2 * i] = stereo[2 * i + 1] = static_cast<float>(from[i]) * Scale;
        } else {
            for (int i = 0; i < 2 * piece; ++i) stereo[i] = static_cast<float>(from[i]) * Scale;
        }
        stereo += 2 * piece;
        frame += piece;
        count -= piece;
    }
}

// Adds one voice to the block.
void MixVoice(Voice& voice, float* stereo, int frames) {
    // Kept between calls to spare allocations; only one thread can be here, because of the lock.
    static std::vector<float> fetched;
    double step = voice.Step();
    auto first = static_cast<int64_t>(voice.at);
    // One more frame for the neighbour that interpolation reads, one for the cut-off fraction. At
    // 10.5 with step 1.5 and 4 frames that is 8; the last output reads frames 5 and 6 of them.
    int needed = static_cast<int>((voice.at - static_cast<double>(first)) + step * frames) + 2;
    fetched.resize(static_cast<size_t>(2 * needed));
    Fetch(voice, first, needed, fetched.data());

    const VoiceSettings& wanted = voice.wanted;
    // Stopped and held voices fade to zero within this one block, which avoids a click.
    bool fades = voice.stopping || wanted.held;
    float toLeft = fades ? 0 : wanted.left, toRight = fades ? 0 : wanted.right, toEcho = fades ? 0 : wanted.echo;
    // Halfway to the goal each block: from 22000 to 1000 it goes by 11500 and 6250.
    voice.cutoff += (wanted.cutoff - voice.cutoff) * 0.5f;
    bool filters = voice.cutoff < OpenCutoff;
    if (filters) voice.filter.SetCutoff(voice.cutoff);
    auto length = static_cast<float>(frames);
    float left = voice.left, right = voice.right, echo = voice.echo;
    float leftStep = (toLeft - left) / length, rightStep = (toRight - right) / length, echoStep = (toEcho - echo) / length;
    double at = voice.at - static_cast<double>(first);
    for (int i = 0; i < frames; ++i, at += step) {
        auto whole = static_cast<int>(at);
        auto part = static_cast<float>(at - whole);
        const float* from = fetched.data() + 2 * whole;
        // A place between two frames takes a straight line between them.
        float l = from[0] + (from[2] - from[0]) * part, r = from[1] + (from[3] - from[1]) * part;
        if (filters) {
            l = voice.filter.Next(l, 0);
            r = voice.filter.Next(r, 1);
        }
        // Stepped before use, so the last frame of the block has the full new level.
        left += leftStep, right += rightStep, echo += echoStep;
        stereo[2 * i] += l * left;
        stereo[2 * i + 1] += r * right;
        sentToRoom[static_cast<size_t>(i)] += (l + r) * 0.5f * echo;
    }
    // Exactly the goal, without the rounding of the steps; MixBlock compares with 0 to see that a
    // held voice has faded.
    voice.left = toLeft, voice.right = toRight, voice.echo = toEcho;
}

// The most important voices, all of them when they are few enough.
void ChooseAudible(std::vector<Voice*>& playing) {
    if (playing.size() <= Mixing::Audible) return;
    // Only puts the chosen ones in front, in no order among themselves. The lower priority number
    // wins, then the louder voice.
    std::nth_element(playing.begin(), playing.begin() + Mixing::Audible, playing.end(), [](const Voice* a, const Voice* b) {
        if (a->wanted.priority != b->wanted.priority) return a->wanted.priority < b->wanted.priority;
        return a->Loudness() > b->Loudness();
    });
    for (size_t i = Mixing::Audible; i < playing.size(); ++i) {
        Voice& silent = *playing[i];
        // When chosen again, such a voice rises from silence instead of jumping in.
        silent.left = silent.right = silent.echo = 0;
    }
}

void MixBlock(float* stereo, int frames) {
    static std::vector<Voice*> playing;
    std::fill_n(stereo, 2 * frames, 0.0f);
    std::fill_n(sentToRoom.begin(), frames, 0.0f);
    playing.clear();
    for (Voice& voice : voices) {
        // A held voice is left out once it has faded. It isn't advanced then, and so goes on later
        // from the same place.
        bool stands = voice.wanted.held && voice.left == 0 && voice.right == 0;
        if (voice.id && !voice.ended && !stands) playing.push_back(&voice);
    }
    ChooseAudible(playing);
    for (size_t i = 0; i < playing.size(); ++i) {
        Voice& voice = *playing[i];
        if (i < Mixing::Audible && voice.Loudness() > 0) MixVoice(voice, stereo, frames);
        // Voices that aren't heard move on too, so they are at the right place when they come
        // back. A stopping one has had its fading block and ends.
        if (!voice.Advance(frames) || voice.stopping) voice.ended = true;
    }

    if (roomAnswers || roomRings) {
        static std::array<float, 2 * Block> answer;
        std::fill_n(answer.begin(), 2 * frames, 0.0f);
        reverb->Process(sentToRoom.data(), answer.data(), frames);
        float loudest = 0;
        for (int i = 0; i < 2 * frames; ++i) {
            float value = answer[static_cast<size_t>(i)];
            stereo[i] += value;
            loudest = std::max(loudest, std::abs(value));
        }
        // After the room is switched off, its tail is mixed until a block stays below this
        // loudness.
        roomRings = loudest > ReverbRings;
    }

    nowCutoff += (allCutoff - nowCutoff) * 0.5f;
    bool filters = nowCutoff < OpenCutoff;
    if (filters) allFilter.SetCutoff(nowCutoff);
    float volumeStep = (allVolume - nowVolume) / static_cast<float>(frames);
    for (int i = 0; i < frames; ++i) {
        nowVolume += volumeStep;
        float l = stereo[2 * i] * nowVolume, r = stereo[2 * i + 1] * nowVolume;
        if (filters) {
            l = allFilter.Next(l, 0);
            r = allFilter.Next(r, 1);
        }
        // Many loud sounds at once are turned down together for a moment instead of being cut off.
        float peak = std::max(std::abs(l), std::abs(r));
        // Drops at once and recovers slowly: a peak of 1.9 sets 0.5, and the way back to 1 takes
        // 10000 frames. The output thus stays within 0.95.
        limit = std::min(limit + 0.00005f, peak > 0.95f ? 0.95f / peak : 1.0f);
        stereo[2 * i] = l * limit;
        stereo[2 * i + 1] = r * limit;
        latest[latestEnd++ % latest.size()] = (l + r) * limit / 2;
    }
    // Removes the rounding left by the small steps.
    nowVolume = allVolume;
}

}

Mixing::VoiceId Mixing::Start(std::shared_ptr<const SoundData> data, const VoiceSettings& settings, double fromSeconds) {
    std::unique_ptr<Stream> stream;
    if (data->samples.empty()) stream = std::make_unique<Stream>(*data);   // opened outside the lock
    std::lock_guard guard(lock);
    // Tries the slots in turn, beginning after the last id given out; if all are busy, the result
    // is 0.
    for (size_t tries = 0; tries < voices.size(); ++tries) {
        // Skips 0 when the counter wraps, as 0 marks a free slot.
        if (++lastId == 0) ++lastId;
        Voice& voice = voices[lastId % voices.size()];
        if (voice.id && !voice.ended) continue;
        Free(voice);
        voice.id = lastId;
        voice.stream = std::move(stream);
        voice.wanted = settings;
        voice.left = settings.held ? 0 : settings.left;   // its first moment is heard as it is
        voice.right = settings.held ? 0 : settings.right;
        voice.echo = settings.held ? 0 : settings.echo;
        voice.cutoff = settings.cutoff;
        voice.filter = {};
        voice.at = std::clamp(fromSeconds * data->rate, 0.0, static_cast<double>(data->frames));
        voice.stopping = voice.ended = false;
        // Moved last, as the start position above still needs it.
        voice.data = std::move(data);
        return lastId;
    }
    return 0;
}

void Mixing::Set(VoiceId id, const VoiceSettings& settings) {
    std::lock_guard guard(lock);
    // Takes effect in the next block, which slides there; an id no longer in use is ignored.
    if (Voice* voice = Find(id)) voice->wanted = settings;
}

void Mixing::Stop(VoiceId id) {
    std::lock_guard guard(lock);
    Voice* voice = Find(id);
    if (!voice) return;
    voice->stopping = true;
    // A held voice that has faded is no longer visited by MixBlock and would never end there.
    if (voice->wanted.held) voice->ended = true;
}

void Mixing::FreeEnded() {
    std::lock_guard guard(lock);
    for (Voice& voice : voices) {
        if (voice.ended) Free(voice);
    }
}

void Mixing::StopAll() {
    std::lock_guard guard(lock);
    for (Voice& voice : voices) Free(voice);
    roomAnswers = roomRings = false;
    allVolume = nowVolume = limit = 1;
    allCutoff = nowCutoff = 22000;
    allFilter = {};
}

bool Mixing::Playing(VoiceId id) {
    std::lock_guard guard(lock);
    Voice* voice = Find(id);
    // False from the moment of Stop, though the fading block may still be to come.
    return voice && !voice->ended && !voice->stopping;
}

double Mixing::Time(VoiceId id) {
    std::lock_guard guard(lock);
    Voice* voice = Find(id);
    // An ended voice can stand behind its last frame, hence the limit.
    return voice ? std::min(voice->at, static_cast<double>(voice->data->frames)) / voice->data->rate : 0;
}

void Mixing::SetTime(VoiceId id, double seconds) {
    std::lock_guard guard(lock);
    if (Voice* voice = Find(id)) voice->at = std::clamp(seconds * voice->data->rate, 0.0, static_cast<double>(voice->data->frames));
}

void Mixing::SetAll(float volume, float cutoff) {
    std::lock_guard guard(lock);
    allVolume = volume;
    allCutoff = cutoff;
}

void Mixing::SetReverb(const ReverbSettings* settings) {
    std::lock_guard guard(lock);
    // A room that answered until now may still ring; MixBlock finds out how long.
    roomRings = roomRings || roomAnswers;
    roomAnswers = settings;
    // Unchanged settings leave the running reverb untouched.
    if (!settings || (*settings == room && reverb)) return;
    room = *settings;
    if (!reverb) reverb.emplace();
    reverb->Set(room);
}

void Mixing::Mix(float* stereo, int frames) {
    std::lock_guard guard(lock);
    // The buffers for the room hold one block, so longer requests are cut up and the last part may
    // be shorter.
    for (int done = 0; done < frames; done += Block) MixBlock(stereo + 2 * done, std::min(Block, frames - done));
}

void Mixing::Latest(float* mono, int frames) {
    std::lock_guard guard(lock);
    // Oldest first, ending with the newest sample. `frames` must not exceed the size of the ring;
    // adding that size keeps the difference from going below zero.
    for (int i = 0; i < frames; ++i) mono[i] = latest[(latestEnd + latest.size() - static_cast<size_t>(frames - i)) % latest.size()];
}

void Mixing::Skip(int frames) {
    std::lock_guard guard(lock);
    for (Voice& voice : voices) {
        // Lets time pass without sound, as MixBlock would: held voices keep their place, and
        // stopped ones end.
        if (!voice.id || voice.ended || (voice.wanted.held && !voice.stopping)) continue;
        if (!voice.Advance(frames) || voice.stopping) voice.ended = true;
        // Levels jump to what is wanted, as there is nothing to hear that could click.
        voice.left = voice.wanted.left, voice.right = voice.wanted.right, voice.echo = voice.wanted.echo;
    }
}
