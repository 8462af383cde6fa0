/*
 * Plays one of several clips at a varied pitch. Play and PlayInPoz only ask the AudioManager, and
 * without one they stay silent. For a play that is admitted, PlayAccepted sets up the given
 * source, announces the start and lets it sound. PlayTest goes round the manager and drives its
 * source directly.
 */
#include "game/sound/SimpleAudioEvent.h"

#include <algorithm>

#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/sound/AudioManager.h"

DESCRIBE_ENUM(RoomAcousticsSoundType, Auto, Interior, Exterior, Interface)
DESCRIBE(RangedFloat, minValue, maxValue)
DESCRIBE_FROM(SimpleAudioEvent, AudioEvent_, clips, pitch, MinDistance, MaxDistance, AcousticsSoundType, PiczujSchodkowo,
              PiczujOd, IleStopni, OIlePiczuj, PiczIndex)

float RangedFloat::Draw() const { return Random::Range(minValue, maxValue); }

void SimpleAudioEvent::PlayTest(Ref<SoundSource> source, float vel) {
    if (clips.empty()) return;
    source->clip = Random::Of(clips);
    source->volume = vel;
    source->pitch = pitch.Draw();
    source->Play();
}

void SimpleAudioEvent::Play(int pool, float vel, Ref<Entity> emitter) {
    if (AudioManager::instance) AudioManager::instance->TryPlayEvent(this, pool, {}, false, vel, emitter);
}

void SimpleAudioEvent::PlayInPoz(Vector3 position, int pool, float vel, Ref<Entity> emitter) {
    if (AudioManager::instance) AudioManager::instance->TryPlayEvent(this, pool, position, true, vel, emitter);
}

void SimpleAudioEvent::PlayAccepted(SoundSource& source, Ref<SoundClip> clip, Vector3 position, bool positional, float velocity,
                                    float sourceDepth) {
    source.Stop();
    source.loop = false;
    source.clip = clip;
    source.volume = velocity;
    source.positional = positional ? 1 : 0;
    if (positional) {
        // The near distance stays above zero and the far one never falls below it: 20 and 5 become
        // 20 and 20.
        source.minDistance = std::max(MinDistance, 0.01f);
        source.maxDistance = std::max(MaxDistance, source.minDistance);
        // Only the source moves to the depth for distances; the event below still gets the
        // position as it was asked for.
        source.object->SetPosition({position.x, position.y, sourceDepth});
        source.pitch = pitch.Draw();
    } else {
        source.pitch = Next2DPitch();
    }
    // Auto means interface only for a flat play; a positional one passes Auto on to the listeners.
    const bool isInterface = !positional && (AcousticsSoundType == RoomAcousticsSoundType::Auto || AcousticsSoundType == RoomAcousticsSoundType::Interface);
    if (const Ref<AudioManager>& service = AudioManager::instance) source.group = isInterface ? service->InterfaceGroup : service->FxGroup;
    // Raised when the source is set up but before it plays.
    AudioManager::Starts.Raise(&source, positional ? position : source.object->Position(),
                               isInterface ? RoomAcousticsSoundType::Interface : AcousticsSoundType);
    source.Play();
}

float SimpleAudioEvent::Next2DPitch() {
    if (!PiczujSchodkowo) return pitch.Draw();
    // Counts up to IleStopni inclusive, then back to 0. From index 0 the defaults give 0.9, 1.0,
    // 1.1, 1.2, 1.3, then 0.8.
    PiczIndex = PiczIndex < IleStopni ? PiczIndex + 1 : 0;
    return PiczujOd + OIlePiczuj * static_cast<float>(PiczIndex);
}
