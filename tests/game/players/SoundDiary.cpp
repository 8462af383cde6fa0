/*
 * Records what the game plays and turns it into a sound file, an event list and a report. The
 * constructor opens the files and points Sound::recording at the buffer heard. Watch names the
 * current place, compares the sources with their state one frame earlier, then measures and writes
 * the samples gathered in heard and empties it. The destructor fills in the WAV header and makes
 * the report from the tables built on the way: places, kinds and starts.
 */
#include "tests/game/players/SoundDiary.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/audio/Mixing.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Object.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/sound/AudioManager.h"

// In frames, a left and a right sample each. The report counts on ten blocks a second: 4 of them
// make a 0.4 s window, 30 make 3 s.
static constexpr int Block = Mixing::Rate / 10;

// "walk/soil-2" is one of several clips of "walk/soil".
static std::string SoundOf(const std::string& clip) { return clip.substr(0, clip.find_last_not_of("-0123456789") + 1); }

// Takes a power, so callers with an amplitude double the result: 0.5 gives -3 dB as a power, -6 dB
// as an amplitude. The tiny addend keeps the logarithm finite, and silence comes out as -100.
static double Decibels(double power) { return 10 * std::log10(power + 1e-10); }

double SoundDiary::Filter::Next(double in) {
    const double out = b0 * in + s1;
    // s2 must still be the old one when s1 is renewed, so the order of these lines matters.
    s1 = b1 * in - a1 * out + s2;
    s2 = b2 * in - a2 * out;
    return out;
}

SoundDiary::SoundDiary(std::string place) : folder(std::move(place)), start(Time::RealNow()) {
    // The two filters by which broadcasters measure loudness, for this rate of samples.
    const double shelf = std::tan(std::numbers::pi * 1681.97445 / Mixing::Rate), high = std::pow(10, 3.99984385 / 20), middle = std::pow(high, 0.49966677), q = 0.70717524;
    const double a0 = 1 + shelf / q + shelf * shelf;
    const double low = std::tan(std::numbers::pi * 38.13547088 / Mixing::Rate), lowQ = 0.50032704, c0 = 1 + low / lowQ + low * low;
    ears[0] = {Filter{(high + middle * shelf / q + shelf * shelf) / a0, 2 * (shelf * shelf - high) / a0, (high - middle * shelf / q + shelf * shelf) / a0,
                      2 * (shelf * shelf - 1) / a0, (1 - shelf / q + shelf * shelf) / a0},
               Filter{1, -2, 1, 2 * (low * low - 1) / c0, (1 - low / lowQ + low * low) / c0}};
    // A copy made before a sample has passed: the same coefficients, but a memory of its own for
    // the right ear.
    ears[1] = ears[0];
    wave = std::fopen((folder + "/heard.wav").c_str(), "wb");
    events = std::fopen((folder + "/heard.tsv").c_str(), "w");
    // Room for the header, whose sizes are known only at the end; the destructor goes back and
    // overwrites these 44 bytes.
    const std::array<char, 44> header{};
    std::fwrite(header.data(), 1, header.size(), wave);
    Sound::recording = &heard;
}

SoundDiary::~SoundDiary() {
    // Comes first, as heard goes away with this object and must not be filled any more.
    Sound::recording = nullptr;
    // The header counts in bytes: 1000 samples, both ears together, are 2000 bytes of data, and
    // 2036 after the first 8 of the file. format holds the length of its chunk, 16, then PCM (1)
    // and two channels in one little-endian word.
    const uint32_t bytes = samples * 2, all = bytes + 36, rate = Mixing::Rate, each = rate * 4, format[] = {16, 0x00020001};
    std::rewind(wave);
    std::fwrite("RIFF", 1, 4, wave);
    std::fwrite(&all, 4, 1, wave);
    std::fwrite("WAVEfmt ", 1, 8, wave);
    std::fwrite(format, 4, 2, wave);
    std::fwrite(&rate, 4, 1, wave);
    std::fwrite(&each, 4, 1, wave);
    const uint32_t sizes = 0x00100004;   // 4 bytes a frame, 16 bits a sample
    std::fwrite(&sizes, 4, 1, wave);
    std::fwrite("data", 1, 4, wave);
    std::fwrite(&bytes, 4, 1, wave);
    std::fclose(wave);
    std::fclose(events);
    WriteReport();
}

// The place and the tune that is played there.
static std::string PlaceNow() {
    std::string place = "elsewhere";
    // There is no break, so a later match overrules an earlier one: with Planeta and Pause both
    // loaded the place is "pause".
    for (const auto& [scene, name] : std::initializer_list<std::pair<const char*, const char*>>{{"MainMenu_Parallax", "title"}, {"Opening", "film"}, {"MyShip", "aboard"}, {"Planeta", "planet"}, {"Kosmos_ObcyStatek", "pirate ship"}, {"Arena_Na_Planecie", "arena"}, {"UI_Space", "map"}, {"Pause", "pause"}, {"GameOver", "end card"}}) {
        if (Scenes::IsLoaded(scene)) place = name;
    }
    const Ref<AudioManager>& sound = AudioManager::instance;
    if (!sound) return place;
    for (const Ref<SoundSource>& tune : {sound->MusicSource, sound->MusicActionSource}) {
        if (tune && tune->Playing() && tune->clip) return place + ", " + tune->clip->name.substr(tune->clip->name.find('/') + 1);
    }
    return place;
}

void SoundDiary::Watch() {
    const std::string place = PlaceNow();
    WatchSources(place);
    Measure(place);
}

void SoundDiary::WatchSources(const std::string& place) {
    const Ref<SoundListener> listener = SoundListener::Current();
    for (const Ref<SoundSource>& source : FindAll<SoundSource>()) {
        Last& last = sources[source];
        const bool plays = source->Playing() && source->clip;
        const Last now{plays ? source->clip->name : "", source->Time(), last.length, source->loop};
        // The same clip has started anew when its time runs backwards, from 1.8 s to 0.1 s for
        // instance. In a loop that is just the wrap.
        const bool begun = plays && (now.clip != last.clip || (now.time < last.time && !source->loop));
        // Judged by the state of the frame before, hence ahead of last = now. The time last seen
        // lags a little behind the end, so a clip of 2 s counts as cut if it was last seen before
        // 1.85 s.
        if (!last.clip.empty() && !last.loop && (begun || !plays) && last.time < last.length - 0.15f) {
            ++kinds[last.clip].cut;
            std::fprintf(events, "%.2f\t%s\tcut\t%s\t%.2f of %.2f s\n", Time::RealNow() - start, place.c_str(), last.clip.c_str(), last.time, last.length);
        }
        last = now;
        if (!begun) continue;
        last.length = source->clip->Length();
        float gain = source->volume * (source->group ? source->group->Gain() : 1), distance = 0;
        if (source->positional > 0 && listener) {
            distance = (source->object->Position() - listener->object->Position()).XY().Length();
            // With a minDistance of 5, 20 away gives a quarter, about -12 dB; past maxDistance it
            // gets no quieter. The inner max keeps the bounds of clamp in order if maxDistance is
            // the smaller.
            gain *= source->minDistance / std::clamp(distance, source->minDistance, std::max(source->maxDistance, source->minDistance));
        }
        Kind& kind = kinds[now.clip];
        ++kind.count;
        const auto loud = static_cast<float>(2 * Decibels(gain));
        kind.loudest = std::max(kind.loudest, loud);
        constexpr float Unheard = -30;   // dB
        if (!source->loop && loud > Unheard) starts[SoundOf(now.clip)].push_back(Time::RealNow() - start);
        std::fprintf(events, "%.2f\t%s\t%s\t%s\t%.1f dB\t%.0f away\t%.2f\t%s\n", Time::RealNow() - start, place.c_str(), source->loop ? "loop" : "once", now.clip.c_str(), loud, distance, source->pitch, source->object->name.c_str());
    }
}

void SoundDiary::Measure(const std::string& place) {
    Place& here = places[place];
    std::vector<int16_t> written(heard.size());
    for (size_t i = 0; i < heard.size(); ++i) {
        written[i] = static_cast<int16_t>(std::lround(std::clamp(heard[i], -1.0f, 1.0f) * 32767));
        here.peak = std::max(here.peak, std::abs(heard[i]));
        loudest = std::max(loudest, std::abs(heard[i]));
        double ear = heard[i];
        for (Filter& filter : ears[i % 2]) ear = filter.Next(ear);
        power += ear * ear;
        // Left samples are the even ones, so counted grows with the right ones and a block ends on
        // a full pair. A block may span several frames, which is why its sums are members; it goes
        // to the place where it is completed.
        if (i % 2 == 0 || ++counted < Block) continue;
        here.blocks.push_back(static_cast<float>(power / Block));
        here.full += loudest > 0.949f;   // the mixer turns louder moments down
        power = counted = 0;
        loudest = 0;
    }
    std::fwrite(written.data(), 2, written.size(), wave);
    samples += static_cast<uint32_t>(heard.size());
    heard.clear();
}

// In LUFS, as broadcasters do it: silence and what is 10 LU quieter than the rest don't count.
static double Loudness(const std::vector<float>& blocks) {
    // Windows of 0.4 s, a tenth apart. The first pass drops silence, the second what lies 10 below
    // the first result: equal parts of -20 and -40 average to -23, the gate rises to -33, and -20
    // remains.
    double gate = -70, loudness = -70;
    for (int pass = 0; pass < 2; ++pass) {
        double sum = 0;
        int count = 0;
        for (size_t i = 3; i < blocks.size(); ++i) {
            const double power = (blocks[i] + blocks[i - 1] + blocks[i - 2] + blocks[i - 3]) / 4.0;
            if (Decibels(power) - 0.691 < gate) continue;
            sum += power;
            ++count;
        }
        if (!count) return -70;
        loudness = Decibels(sum / count) - 0.691;
        gate = loudness - 10;
    }
    return loudness;
}

static size_t MostInASecond(const std::vector<double>& times) {
    size_t most = 0;
    // times must ascend, as WatchSources leaves them. first moves up to the earliest start less
    // than a second before i: 0, 0.4, 0.9, 1.2 give 3.
    for (size_t first = 0, i = 0; i < times.size(); ++i) {
        while (times[i] - times[first] >= 1) ++first;
        most = std::max(most, i - first + 1);
    }
    return most;
}

void SoundDiary::WriteReport() const {
    std::FILE* page = std::fopen((folder + "/heard.md").c_str(), "w");
    std::fprintf(page, "| place, tune | s | LUFS | quietest 3 s | loudest 3 s | peak, dB | s at the limit |\n|---|---|---|---|---|---|---|\n");
    for (const auto& [name, place] : places) {
        if (place.blocks.size() < 30) continue;
        double least = 0, most = -99;
        for (size_t i = 30; i <= place.blocks.size(); ++i) {
            double sum = 0;
            for (size_t j = i - 30; j < i; ++j) sum += place.blocks[j];
            least = std::min(least, Decibels(sum / 30) - 0.691);
            most = std::max(most, Decibels(sum / 30) - 0.691);
        }
        std::fprintf(page, "| %s | %zu | %.1f | %.1f | %.1f | %.1f | %.1f |\n", name.c_str(), place.blocks.size() / 10, Loudness(place.blocks), least, most, 2 * Decibels(place.peak), place.full / 10.0);
    }
    const double minutes = (Time::RealNow() - start) / 60;
    std::vector<std::pair<std::string, Kind>> sorted(kinds.begin(), kinds.end());
    std::ranges::sort(sorted, [](const auto& one, const auto& other) { return one.second.count > other.second.count; });
    std::fprintf(page, "\n| sound | a minute | loudest, dB | ended early |\n|---|---|---|---|\n");
    for (const auto& [name, kind] : sorted) std::fprintf(page, "| %s | %.1f | %.1f | %d of %d |\n", name.c_str(), kind.count / minutes, kind.loudest, kind.cut, kind.count);
    std::fprintf(page, "\n| sound, all its clips | most in a second |\n|---|---|\n");
    std::vector<std::pair<size_t, std::string>> busiest;
    for (const auto& [name, times] : starts) busiest.emplace_back(MostInASecond(times), name);
    std::ranges::sort(busiest, std::greater());
    for (const auto& [most, name] : busiest) std::fprintf(page, "| %s | %zu |\n", name.c_str(), most);
    std::fclose(page);
}
