/*
 * Lets feedback sequences, animations and the craft's movement make sounds. The first two pass
 * their calls on to audio events, flat or at a position. SoundPitch drives a looping chain of its
 * own: the physics step measures the speed, Update eases the pitch towards it, and CzyWlaczyc
 * fades the source in or out.
 */
#include "game/sound/SoundComponents.h"

#include "engine/audio/SoundSource.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/save/GameSettingsService.h"
#include "game/sound/AudioManager.h"

DESCRIBE_FROM(AudioEventFeedback, FeedbackStep, Sound, Source, Volume, Positional, Voice)
DESCRIBE(PlaySoundFromAnim, AudioSound1, AudioSound2, Source, Volume, Sound2d, PlaySound1, PlaySound2)
DESCRIBE(SoundPitch, minPitch, maxPitch, minSpeedForPitchChange, maxSpeedForMaxPitch, pitchSmoothness, Volume, Stop, CzyWlaczyc)

void AudioEventFeedback::Play(Vector3 position, float intensity) {
    if (!active || !Sound || (Voice && !GameSettingsService::VoiceReactionsEnabled())) return;
    // The object goes along as the emitter, and by it Stop finds the sounds again.
    if (Positional) Sound->PlayInPoz(position, Source, Volume * intensity, object);
    else Sound->Play(Source, Volume * intensity, object);
}

void AudioEventFeedback::Stop() {
    if (AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(object);
}

void PlaySoundFromAnim::Start() {
    // Looked up once: a sound that is assigned after Start stays unheard.
    JestAudioSound1 = static_cast<bool>(AudioSound1);
    JestAudioSound2 = static_cast<bool>(AudioSound2);
}

void PlaySoundFromAnim::Play(bool there, const Ref<AudioEvent_>& sound) {
    if (!there) return;
    if (Sound2d) sound->Play(Source, Volume);
    else sound->PlayInPoz(object->Position(), Source, Volume);
}

void SoundPitch::Start() {
    if (!ufoRigidbody) ufoRigidbody = object->Get<Body>();
    AssignToSfxMixer();
    lastPosition = ufoRigidbody->object->Position().XY();
}

// Update calls this again until it succeeds, since the manager or its group may not be there at
// Start.
void SoundPitch::AssignToSfxMixer() {
    if (!audioSource) audioSource = object->Get<SoundSource>();
    Ref<AudioManager> service = AudioManager::instance;
    if (!audioSource || !service || !service->FxGroup) return;
    audioSource->group = service->FxGroup;
    sfxMixerAssigned = true;
}

void SoundPitch::PhysicsStep() {
    if (Stop) return;
    Vector2 position = ufoRigidbody->object->Position().XY();
    // Measured from the way covered in the plane, so depth doesn't count: 0.06 units in 0.02 s are
    // 3 units/s.
    currentSpeed = (position - lastPosition).Length() / Time::Delta();
    lastPosition = position;
}

void SoundPitch::Update() {
    if (!sfxMixerAssigned) AssignToSfxMixer();
    if (Stop || !audioSource) return;
    float part = InverseLerp(minSpeedForPitchChange, maxSpeedForMaxPitch, currentSpeed);
    // By the defaults, 3 units/s lie halfway between 1 and 5, so the pitch heads for 1.15. A frame
    // of 0.02 s closes 4% of the gap.
    audioSource->pitch = Lerp(audioSource->pitch, Lerp(minPitch, maxPitch, part), pitchSmoothness * Time::Delta());
}

void SoundPitch::CzyWlaczyc(bool on) {
    Stop = !on;
    if (!audioSource) audioSource = object->Get<SoundSource>();   // it may be called before its first frame
    if (!audioSource) return;
    // A fade out that is still running would otherwise stop the source at its end, even if it has
    // been switched on again.
    TweenVolume.Kill();
    if (on) audioSource->Play();
    // Starts from the present volume, so turning back in mid-fade makes no jump.
    TweenVolume = Tweens::To(audioSource, audioSource->volume, on ? Volume : 0, 0.5f);
    if (!on) TweenVolume.OnComplete([source = audioSource] { source->Stop(); });
}
