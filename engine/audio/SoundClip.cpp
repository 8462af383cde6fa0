/*
 * Loads sounds by name, shares one clip per name and frees the samples that are no longer needed.
 * Request puts a freed clip's name in the Loader's queue, the worker or TakeDone decodes it, and
 * TakeLoaded hands the result to the clip. Clips and their states are changed outside the worker,
 * which touches only the queue, the results and the files. A clip goes from Freed to Loading, then
 * to Ready or Failed, and from Ready back to Freed.
 */
#include "engine/audio/SoundClip.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

#include "engine/audio/VorbisReader.h"
#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(SoundClip)

namespace {

constexpr float LongestInMemory = 15;   // seconds; longer sounds stay compressed

// Holds a clip even after its samples are freed, so that the same object can load again.
std::map<std::string, Ref<SoundClip>> known;

std::string FileOf(const std::string& name) { return "sounds/" + name + ".ogg"; }

std::shared_ptr<const SoundData> Decode(const std::string& name) {
    auto data = std::make_shared<SoundData>();
    if (!Content::Read(FileOf(name), data->file)) return nullptr;
    VorbisReader reader(data->file);
    if (!reader.Valid()) return nullptr;
    data->channels = reader.Channels();
    data->rate = reader.Rate();
    data->frames = reader.Frames();
    if (data->channels > 2 || data->frames <= 0) return nullptr;
    if (data->Length() <= LongestInMemory) {
        data->samples.resize(static_cast<size_t>(data->frames * data->channels));
        // The count that was really read replaces the announced one, so the length fits the
        // samples.
        data->frames = reader.Read(data->samples.data(), static_cast<int>(data->frames));
    }
    return data;
}

// Decodes one sound after the other on a thread of its own.
class Loader {
public:
    struct Result {
        std::string name;
        std::shared_ptr<const SoundData> data;
    };

    static Loader& One() {
        static Loader loader;
        return loader;
    }

    void Add(const std::string& name) {
        std::lock_guard guard(lock);
        waiting.push_back(name);
        // The thread starts with the first sound added while background loading is on. A name
        // added before that waits in the queue for it or for TakeDone.
        if (SoundClip::inBackground && !worker.joinable()) worker = std::jthread([this](std::stop_token stop) { Work(stop); });
        wakeUp.notify_one();
    }

    std::vector<Result> TakeDone() {
        std::vector<Result> taken;
        std::unique_lock guard(lock);
        // Without background loading the queue is decoded here, on the caller's thread.
        if (!SoundClip::inBackground) {
            while (!waiting.empty()) {
                std::string name = std::move(waiting.front());
                waiting.pop_front();
                // Finish may have loaded the clip since it was queued; then it isn't decoded
                // again.
                if (known[name] && known[name]->GetState() == SoundClip::State::Loading) done.push_back({name, Decode(name)});
            }
        }
        taken.swap(done);
        return taken;
    }

private:
    void Work(const std::stop_token& stop) {
        std::unique_lock guard(lock);
        // After a stop request the wait still returns true while names are left, so the queue is
        // emptied before the thread ends.
        while (wakeUp.wait(guard, stop, [this] { return !waiting.empty(); })) {
            std::string name = std::move(waiting.front());
            waiting.pop_front();
            // Decoding runs without the lock, so that Add and TakeDone don't have to wait for a
            // whole file.
            guard.unlock();
            std::shared_ptr<const SoundData> data = Decode(name);
            guard.lock();
            done.push_back({name, data});
        }
    }

    std::mutex lock;
    std::condition_variable_any wakeUp;
    std::deque<std::string> waiting;
    std::vector<Result> done;
    std::jthread worker;   // last: it ends before what it uses
};

}

Ref<SoundClip> SoundClip::Load(const std::string& name) {
    Ref<SoundClip>& clip = known[name];
    if (!clip) {
        // A missing file leaves an empty entry in the map, so the next Load of that name looks for
        // the file again.
        if (!Content::Exists(FileOf(name))) return nullptr;
        clip = new SoundClip;
        clip->name = name;
    }
    clip->Request();
    return clip;
}

Ref<SoundClip> SoundClip::LoadNow(const std::string& name) {
    Ref<SoundClip> clip = Load(name);
    if (clip) clip->Finish();
    return clip;
}

Ref<SoundClip> SoundClip::Make(std::vector<int16_t> samples, int channels, int rate) {
    auto data = std::make_shared<SoundData>();
    data->channels = channels;
    data->rate = rate;
    data->frames = static_cast<int64_t>(samples.size()) / channels;
    data->samples = std::move(samples);
    auto* clip = new SoundClip;
    clip->Accept(data);
    // These samples have no file to come back from, so the clip starts with one keeper. It isn't
    // in the map either, so FreeUnused doesn't reach it.
    clip->Keep();
    return clip;
}

float SoundClip::Length() {
    Request();
    Finish();
    return data ? data->Length() : 0;
}

void SoundClip::Request() {
    // Only a freed clip is queued. One that failed is not tried again.
    if (state != State::Freed) return;
    state = State::Loading;
    Loader::One().Add(name);
}

void SoundClip::Finish() {
    // Decodes on the caller's thread instead of waiting for the worker. If the worker delivers the
    // same sound later, TakeLoaded drops it because the clip is no longer loading.
    if (state == State::Loading) Accept(Decode(name));
}

void SoundClip::Accept(std::shared_ptr<const SoundData> loaded) {
    data = std::move(loaded);
    state = data ? State::Ready : State::Failed;
    if (!data) Log::Error(FileOf(name) + ": expected an Ogg Vorbis sound with one or two channels");
}

void SoundClip::Release() {
    // Surplus calls do nothing. When the last keeper goes, the clip gives up its share, but the
    // samples live on for others who hold the pointer.
    if (keepers > 0 && --keepers == 0 && state == State::Ready) {
        data = nullptr;
        state = State::Freed;
    }
}

void SoundClip::FreeUnused() {
    for (auto& [name, clip] : known) {
        // A use count above 1 means that somebody besides the clip holds the samples, such as a
        // voice that plays them.
        if (!clip || clip->keepers || clip->state != State::Ready || clip->data.use_count() > 1) continue;
        clip->data = nullptr;
        clip->state = State::Freed;
    }
}

void SoundClip::TakeLoaded() {
    for (Loader::Result& result : Loader::One().TakeDone()) {
        Ref<SoundClip> clip = known[result.name];
        if (clip && clip->state == State::Loading) clip->Accept(result.data);
    }
}
