#pragma once

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "game/common/AudioEvent_.h"

class Body;
class SoundSource;

// A sound as a step of a feedback sequence.
class AudioEventFeedback : public FeedbackStep {
public:
    Ref<AudioEvent_> Sound;
    int Source = 1;              // pool
    float Volume = 1;
    bool Positional = true;
    bool Voice = false;          // of the crew, which the player may switch off

    void Play(Vector3 position, float intensity) override;
    void Stop() override;        // all sounds of this object
};

// Steps, creaks and blows: an animation calls PlaySound1 and PlaySound2.
class PlaySoundFromAnim : public Component {
public:
    Ref<AudioEvent_> AudioSound1, AudioSound2;
    int Source = 1;              // pool
    float Volume = 1;
    bool Sound2d = false;

    void Start();
    void PlaySound1() { Play(JestAudioSound1, AudioSound1); }
    void PlaySound2() { Play(JestAudioSound2, AudioSound2); }

private:
    void Play(bool there, const Ref<AudioEvent_>& sound);
    bool JestAudioSound1 = false, JestAudioSound2 = false;
};

// The engine of the player's craft: its pitch follows the speed.
class SoundPitch : public Component {
public:
    float minPitch = 0.8f, maxPitch = 1.5f;
    float minSpeedForPitchChange = 1, maxSpeedForMaxPitch = 5;   // world units/s
    float pitchSmoothness = 2;   // 1/s
    float Volume = 0.3f;         // when switched on
    bool Stop = false;           // switched off

    void CzyWlaczyc(bool on);
    void AssignToSfxMixer();

    void Start();
    void PhysicsStep();
    void Update();

private:
    Ref<Body> ufoRigidbody;
    Ref<SoundSource> audioSource;
    Vector2 lastPosition;
    float currentSpeed = 0;
    Tween TweenVolume;
    bool sfxMixerAssigned = false;
};
