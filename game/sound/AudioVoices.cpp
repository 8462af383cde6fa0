// How sound events share the audio service's pools.

#include <algorithm>
#include <cmath>

#include "engine/audio/Sound.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/sound/AudioManager.h"
#include "game/sound/SimpleAudioEvent.h"

namespace {

constexpr double LoopLease = 0.25;          // s that a loop goes on after its last request
constexpr int MostImportantFlat = 64;       // flat sounds compete at least with this priority

// In the plane, squared.
float DistanceXY(Vector3 a, Vector3 b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

// What a play is compared with: voices that sound, plays that were a moment ago.
struct Play {
    Vector3 position;
    bool positional;
    Ref<Entity> emitter;
};

// Flat and positional plays are never counted together. Nearby compares squares, so a radius of 5
// admits squared distances up to 25; flat plays have no place and all count as near each other.
bool MatchesScope(AudioEvent_::LimitScope scope, float radius, const Play& play, const Play& other) {
    if (play.positional != other.positional) return false;
    switch (scope) {
        case AudioEvent_::LimitScope::Global: return true;
        case AudioEvent_::LimitScope::Emitter: return play.emitter == other.emitter;
        case AudioEvent_::LimitScope::Nearby:
            return !play.positional || DistanceXY(play.position, other.position) <= radius * radius;
    }
    return false;
}

bool IsFlat(const SoundSource& source) { return source.positional <= 0.01f; }

// How hard a voice holds on to its source: the less important one gives way, then the farther, then the quieter.
struct Claim {
    int priority;
    float distance, volume;   // squared

    // A larger priority number is less important: 128 gives way to 64 at any distance. Full
    // equality gives way to nobody, so a newcomer cannot push out its equal.
    bool GivesWayTo(const Claim& other) const {
        if (priority != other.priority) return priority > other.priority;
        if (distance != other.distance) return distance > other.distance;
        return volume < other.volume;
    }
};

// A pitch that is infinite or not a number leaves the source as it was.
void ApplyPitch(SoundSource& source, float pitch) {
    if (std::isfinite(pitch)) source.pitch = std::clamp(pitch, 0.1f, 3.0f);
}

void EndLoop(SoundSource& source) {
    source.Stop();
    source.loop = false;
}

}

// The pools are also used by hand through PlayOn, which sets another clip without telling the
// voice. Comparing the clips shows whether the source still carries what the event started.
bool AudioManager::EventVoice::HasItsClip() const { return Source && Clip && Source->clip == Clip; }

bool AudioManager::EventVoice::Sounds() const {
    if (!HasItsClip()) return false;
    return Source->Playing() || StartedFrame == Time::Frame() || Clip->GetState() == SoundClip::State::Loading;
}

// Needs filled pools. Pool 1 takes the voices 0 to 4, pool 2 those from 5 to 9, and so on up to
// 19. TryPlayEvent and MaintainEventLoop refuse until voicesBuilt is set at the end.
void AudioManager::InitializeEventVoices() {
    size_t index = 0;
    AddEventPool(Audio1, 1, index);
    AddEventPool(Audio2, 2, index);
    AddEventPool(Audio3, 3, index);
    AddEventPool(Audio4, 4, index);
    eventCooldowns.fill({});
    LastPlaybackRejection = PlaybackRejection::None;
    LastRejectedEvent = nullptr;
    DistanceRejections = PoolRejections = 0;
    SearchAgain();
    voicesBuilt = true;
}

void AudioManager::AddEventPool(const std::array<Ref<SoundSource>, 5>& pool, int poolNumber, size_t& index) {
    for (const Ref<SoundSource>& source : pool) {
        EventVoice voice;
        voice.Source = source;
        voice.Pool = poolNumber;
        eventVoices[index++] = voice;
    }
}

// Returns false whatever the reason, so that a caller can note the refusal and leave in one
// statement.
bool AudioManager::RejectPlayback(Ref<SimpleAudioEvent> audioEvent, PlaybackRejection reason) {
    LastRejectedEvent = audioEvent;
    LastPlaybackRejection = reason;
    DistanceRejections += reason == PlaybackRejection::Distance;
    PoolRejections += reason == PlaybackRejection::PoolFull;
    return false;
}

bool AudioManager::TryPlayEvent(Ref<SimpleAudioEvent> audioEvent, int pool, Vector3 position, bool positional, float volume,
                                Ref<Entity> emitter) {
    // The tests run from request to distance, cooldown, limits and source. Voices and cooldowns
    // are written after the last of them, so a refused play stops no other sound.
    if (!audioEvent || audioEvent->clips.empty() || pool < 1 || pool > 4 || !voicesBuilt || Sound::paused ||
        !std::isfinite(volume) || volume <= 0) {
        return RejectPlayback(audioEvent, PlaybackRejection::InvalidRequest);
    }
    const SimpleAudioEvent& event = *audioEvent;
    const Play play{position, positional, emitter};
    double now = Time::RealNow();
    Vector3 ears;
    bool heard = TryGetListenerPosition(now, ears);
    // Without a listener the distance counts as 0, and the culling below is skipped.
    float distance = heard && positional ? DistanceXY(ears, position) : 0;

    // Distance 0 means the default: 200 is compared as 40000. A negative one switches culling off.
    // Being on the screen helps just those events that use the default; a distance of their own is
    // final.
    float cull = event.CullDistance == 0 ? DefaultCullDistance : event.CullDistance;
    if (positional && heard && cull > 0 && distance > cull * cull) {
        bool stays = event.CullDistance == 0 && PreserveVisibleSounds && IsVisibleForAudio(position, now);
        if (!stays) return RejectPlayback(audioEvent, PlaybackRejection::Distance);
    }

    AudioEvent_::LimitScope scope = event.PlaybackLimitScope;
    // Without this, two plays that both lack an emitter would compare equal and limit each other
    // across the whole world.
    if (scope == AudioEvent_::LimitScope::Emitter && !emitter) {
        scope = positional ? AudioEvent_::LimitScope::Nearby : AudioEvent_::LimitScope::Global;
    }
    EventCooldown* cooldown = nullptr;
    if (event.MinInterval > 0) {
        // The search goes on after a free slot is found, because a cooldown that still blocks this
        // play may stand further back. If all 128 slots are taken, the play is refused, since its
        // interval could not be remembered.
        for (EventCooldown& slot : eventCooldowns) {
            if (slot.Until <= now || !slot.Event) {
                if (!cooldown) cooldown = &slot;
            } else if (slot.Event == audioEvent &&
                       MatchesScope(scope, event.LimitRadius, play, {slot.Position, slot.Positional, slot.Emitter})) {
                return RejectPlayback(audioEvent, PlaybackRejection::Cooldown);
            }
        }
        if (!cooldown) return RejectPlayback(audioEvent, PlaybackRejection::CooldownCapacity);
    }

    int priority = std::clamp(event.Priority, 0, 256);
    // Flat sounds have no distance to lose by, so their number is brought down to 64 at most: 128
    // becomes 64, 10 stays 10.
    if (!positional) priority = std::min(priority, MostImportantFlat);
    const Claim claim{priority, distance, Clamp01(volume)};

    EventVoice *free = nullptr, *victim = nullptr;
    Claim weakest{};
    int count = 0;
    // One pass does two jobs: it counts the plays of this event in all pools, and within the
    // wanted pool it finds a free source or else the weakest holder. The count therefore comes
    // before the pool test.
    for (EventVoice& voice : eventVoices) {
        if (!voice.Source || !voice.Source->ActiveAndEnabled()) continue;
        bool live = voice.Event && voice.Sounds();
        if (live && event.MaxSimultaneous > 0 && voice.Event == audioEvent &&
            MatchesScope(scope, event.LimitRadius, play, {voice.Position, voice.Positional, voice.Emitter})) {
            ++count;
        }
        if (voice.Pool != pool) continue;
        // A source that plays something started by hand has no live event but is not free either.
        // It competes like the others, which is why its claim is read from the source and not from
        // the voice.
        if (!live && !voice.Source->Playing()) {
            if (!free) free = &voice;
            continue;
        }
        const SoundSource& source = *voice.Source;
        bool flat = IsFlat(source);
        Claim held{flat ? std::min(source.priority, MostImportantFlat) : source.priority,
                   flat || !heard ? 0 : DistanceXY(ears, source.object->Position()), source.volume};
        if (!victim || held.GivesWayTo(weakest)) {
            victim = &voice;
            weakest = held;
        }
    }
    if (event.MaxSimultaneous >= 1 && count >= event.MaxSimultaneous) return RejectPlayback(audioEvent, PlaybackRejection::Concurrency);

    EventVoice* chosen = free ? free : victim;
    // With no free source, the weakest holder must give way to the newcomer. If it has priority 64
    // and the newcomer 128, the play is refused as PoolFull.
    if (!chosen || (!free && !weakest.GivesWayTo(claim))) return RejectPlayback(audioEvent, PlaybackRejection::PoolFull);

    Ref<SoundClip> clip = Random::Of(event.clips);
    if (!clip || clip->GetState() == SoundClip::State::Failed) return RejectPlayback(audioEvent, PlaybackRejection::InvalidClip);

    // Later plays read this number from the source when they weigh their claims against it.
    chosen->Source->priority = priority;
    float depth = Kam ? Kam->object->Position().z : heard ? ears.z : position.z;
    audioEvent->PlayAccepted(*chosen->Source, clip, position, positional, claim.volume, depth);
    *chosen = {chosen->Source, chosen->Pool, audioEvent, clip, emitter, position, positional, Time::Frame(), 0};
    // Written after the play was accepted, so a refused request does not start an interval.
    if (cooldown) *cooldown = {audioEvent, emitter, position, positional, now + event.MinInterval};
    return true;
}

bool AudioManager::MaintainEventLoop(Ref<SimpleAudioEvent> sound, int pool, Vector3 position, float volume, Ref<Entity> emitter,
                                     float pitch) {
    // Written as a negation so that a volume that is not a number is refused as well.
    if (!sound || !emitter || !voicesBuilt || !(volume > 0) || Sound::paused) return false;
    auto keep = [&](EventVoice& voice) {
        ApplyPitch(*voice.Source, pitch);
        voice.LoopLeaseUntil = Time::RealNow() + LoopLease;
        hasManagedLoops = true;
        return true;
    };
    // A loop that already sounds is moved and adjusted without passing the limits again. The depth
    // of the source is kept, since it was set when the sound began.
    for (EventVoice& voice : eventVoices) {
        if (voice.Event != sound || voice.Emitter != emitter || !voice.Sounds() || !voice.Source->loop) continue;
        voice.Position = position;
        voice.Source->object->SetPosition({position.x, position.y, voice.Source->object->Position().z});
        voice.Source->volume = Clamp01(volume);
        GetsVolume.Raise(voice.Source, Clamp01(volume));
        return keep(voice);
    }
    // A new loop starts under the same rules as any event and may be refused; the next frame's
    // call simply tries again. Once accepted, its voice is looked up to switch looping on and
    // grant the lease.
    if (!TryPlayEvent(sound, pool, position, true, volume, emitter)) return false;
    for (EventVoice& voice : eventVoices) {
        if (voice.Event != sound || voice.Emitter != emitter || !voice.HasItsClip()) continue;
        voice.Source->loop = true;
        return keep(voice);
    }
    return false;
}

// The flag saves the walk over the voices while no loop is kept, and is set again if one survives.
// A loop last requested at 10.00 s ends in the first LateUpdate after 10.25 s, or at once when its
// emitter is gone.
void AudioManager::MaintainLoops() {
    if (!hasManagedLoops) return;
    hasManagedLoops = false;
    for (EventVoice& voice : eventVoices) {
        if (voice.LoopLeaseUntil <= 0) continue;
        if (!voice.HasItsClip() || !voice.Source->loop) {   // somebody else uses the source
            voice.LoopLeaseUntil = 0;
        } else if (!voice.Emitter || Time::RealNow() > voice.LoopLeaseUntil) {
            EndLoop(*voice.Source);
            voice.LoopLeaseUntil = 0;
        } else {
            hasManagedLoops = true;
        }
    }
}

void AudioManager::StopEventsFromEmitter(Ref<Entity> emitter) {
    if (!emitter) return;
    for (EventVoice& voice : eventVoices) {
        if (voice.Emitter != emitter) continue;
        // Stops the source only while it still carries the event's clip, so a sound that took it
        // over plays on. The voice is emptied either way but keeps its source and pool, which do
        // not change.
        if (voice.Event && voice.HasItsClip()) EndLoop(*voice.Source);
        EventVoice fresh;
        fresh.Source = voice.Source;
        fresh.Pool = voice.Pool;
        voice = fresh;
    }
}

bool AudioManager::TryGetListenerPosition(double now, Vector3& position) {
    auto usable = [this] { return PlaybackListener && PlaybackListener->ActiveAndEnabled(); };
    // While no listener is usable, the search runs at most once a second, and SearchAgain lifts
    // that wait when a scene has loaded. The listener on the camera is preferred to the current
    // one.
    if (!usable() && now >= nextListenerSearch) {
        nextListenerSearch = now + 1;
        if (!Kam) Kam = Camera::Main();
        PlaybackListener = Kam ? Kam->object->Get<SoundListener>() : nullptr;
        if (!usable()) PlaybackListener = SoundListener::Current();
    }
    // Without a listener the position is the origin, so callers have to look at the returned value
    // first.
    position = usable() ? PlaybackListener->object->Position() : Vector3();
    return usable();
}

bool AudioManager::IsVisibleForAudio(Vector3 position, double now) {
    auto usable = [this] { return Kam && Kam->ActiveAndEnabled(); };
    if (!usable() && now >= nextCameraSearch) {
        nextCameraSearch = now + 1;
        Kam = Camera::Main();
    }
    if (!usable()) return false;
    Vector3 seen = Kam->WorldToViewport(position);
    // The screen spans 0 to 1, and a tenth is added on each side: x = -0.05 still counts as seen,
    // -0.2 does not. Points behind the camera or beyond its far distance do not count.
    return seen.z > 0 && seen.z <= Kam->farDistance && seen.x >= -0.1f && seen.x <= 1.1f && seen.y >= -0.1f && seen.y <= 1.1f;
}
