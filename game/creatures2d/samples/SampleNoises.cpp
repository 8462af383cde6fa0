/*
 * Turns creature signals and jet thrust into sound. At the start it subscribes to the feedback
 * bridges and gives each jetpack a looping source of its own; what joins the scene later is not
 * heard. Each signal then picks a clip, with loudness and pitch drawn from the creature's mass,
 * and plays it on the next of a fixed ring of voices. The jet loops are steered every frame
 * instead, after the thrust of their packs.
 */
#include "game/creatures2d/samples/SampleNoises.h"

#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

DESCRIBE(SampleNoises, group, volume)

Ref<SoundSource> SampleNoises::MakeSource() const {
    Ref<SoundSource> source = Object::Create("Noise", object)->Add<SoundSource>();
    source->group = group;
    source->positional = 1;
    source->minDistance = 16;      // about as far as the camera is away
    source->maxDistance = 60;
    // There is no clip yet; it comes later, from Start() or Play().
    source->playOnEnable = false;
    return source;
}

void SampleNoises::Start() {
    for (Ref<SoundSource>& voice : voices) voice = MakeSource();
    for (const Ref<CreatureFeedbackBridge2D>& bridge : FindAll<CreatureFeedbackBridge2D>()) {
        bridge->FeedbackDispatched.Add(this, &SampleNoises::Hear);
    }
    for (const Ref<CreatureJetpack2D>& pack : FindAll<CreatureJetpack2D>()) {
        Ref<SoundSource> roar = MakeSource();
        roar->clip = SoundClip::Load("walk/jetpack");
        roar->loop = true;
        roar->volume = 0;
        jets.push_back({pack, roar});
    }
}

void SampleNoises::LateUpdate() {
    for (const Jet& jet : jets) {
        const float thrust = jet.pack && jet.pack->EngineRunning ? jet.pack->Thrust : 0;
        // The loudness moves by at most 3 per second, so a jet at 0.5 takes about 0.17 s to fall
        // silent rather than breaking off.
        jet.roar->volume = MoveTowards(jet.roar->volume, thrust * volume * 0.5f, 3 * Time::Delta());
        // A pack that is gone has no place to follow, so its loop stops at once, without the fade.
        if (!jet.pack || jet.roar->volume <= 0) {
            jet.roar->Stop();
            continue;
        }
        jet.roar->object->SetPosition(jet.pack->object->Get<ProceduralCreature2D>()->VisualPosition());
        jet.roar->pitch = 0.8f + 0.4f * thrust;
        if (!jet.roar->Playing()) jet.roar->Play();
    }
}

void SampleNoises::Hear(const CreatureSignal2D& signal) {
    const CreatureTuning& tuning = *signal.creature->tuning;
    const bool mech = tuning.IsMech();
    // Mass 5 gives 1, mass 10 about 0.78. The random factor comes after the limits, so the result
    // may lie a little outside them.
    const float pitch = Clamp(std::pow(5 / tuning.mass, 0.35f), 0.7f, 1.5f) * Random::Range(0.92f, 1.08f);
    // Full from mass 8 up, a quarter from mass 2 down.
    const float weight = Clamp(tuning.mass / 8, 0.25f, 1);
    switch (signal.kind) {
        case CreatureSignalKind2D::FootPlanted:
            Play((mech ? "walk/metal-" : "walk/soil-") + std::to_string(Random::Range(1, 4)), signal.position, 0.5f * weight, pitch);
            break;
        case CreatureSignalKind2D::Landed:
            // An intensity of 0.3 gives 0.6, which a creature of mass 4 halves to 0.3.
            Play("walk/land-1", signal.position, weight * Clamp(2 * signal.intensity, 0.4f, 1), pitch);
            break;
        case CreatureSignalKind2D::WeaponFired: Play("fight/shot-1", signal.position, 0.9f, pitch); break;
        case CreatureSignalKind2D::Impact: Play(mech ? "fight/hit-metal-1" : "fight/hit-1", signal.position, 1, pitch); break;
    }
}

void SampleNoises::Play(const std::string& clip, Vector2 at, float loudness, float pitch) {
    // The thirteenth noise takes the first voice again, even if that is still sounding.
    Ref<SoundSource> voice = voices[next++ % voices.size()];
    voice->Stop();
    voice->clip = SoundClip::Load(clip);
    voice->object->SetPosition(at);
    voice->volume = loudness * volume;
    voice->pitch = pitch;
    voice->Play();
}
