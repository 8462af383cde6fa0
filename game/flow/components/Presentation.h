#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class AudioEvent_;
class EfektRozw;
class FeedbackPlayer;
class ParticleSystem;
class PostVolume;
class SpriteRenderer;
class UITweener;
class WorldText;

// Fades a post-processing volume in and out; its object is off while it is out.
class PostProcesingVolumeOnOff : public Component {
public:
    Ref<PostVolume> PostProcessVolume;
    float DuratoionOn = 0.5f, DuratoionOff = 0.5f;   // s
    void On();
    void Off();

private:
    Tween _tween;
};

// A camera that is on while the game asks for the post-processing camera.
class KameraPostProcessingDisable : public Component {
public:
    Ref<Object> Kam;
    void KameraPostProcessing(bool wlacz);
    void OnEnable();
    void OnDisable();
};

// A bar in the world, with the percentage beside it.
class PreloaderFromSpriteRender : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;   // its drawn width is the bar
    float changeDuration = 0.1f;          // s
    float originalWidth = 1;              // when full
    Ref<WorldText> Text;
    float CurrentWidth = 1;
    void Set(float pct);                  // 0 to 1
    void OnEnable() { CurrentWidth = originalWidth; }

private:
    Routine Change(float pct);
    RoutineHandle running;
};

class HakowanieEfekt : public Component {
public:
    AuthoredEvent<bool> EventHakowanie;   // hacking began or ended
    AuthoredEvent<> EventNaKoniec;        // ended
    void WlaczHakoanieEfekt(bool isHakowanie);
};

// Shakes something harder and harder, squeezes it, then lets it go.
class Launching_Efekt : public Component {
public:
    float initialIntensity = 1, intensityIncrease = 0.5f;   // world units, more each second
    Ref<Object> target;
    float ShakeDuration = 1;              // s
    Ref<Object> ObjektDoWlaczenia;        // switched on at the end
    Ref<EfektRozw> EfektNaWlaczenie;      // fired at the end
    float AnimToScale = 0.7f;             // squeezed to

    void StartLauching();
    void EndShake();
    void OnCreate();
    void OnEnable() { StartLauching(); }
    void OnDisable();

private:
    Routine Shake();
    Vector3 OryginalScale, originalPosition;
    float currentIntensity = 0;
    Tween tween;
};

// A sound for each burst of particles.
class PlaySoundOnParticleEmit : public Component {
public:
    Ref<ParticleSystem> particleSystem;
    Ref<AudioEvent_> AudioTOPlay;
    int SourceID = 1;
    float Vel = 1;
    void OnCreate();
    void Update();

private:
    int lastParticleCount = 0;
};

class OnDisableTurnOnFFPlayer : public Component {
public:
    Ref<FeedbackPlayer> player;           // stopped when this is switched off
    void OnDisable();
};

class OnEnableWylaczSpriteRend : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;   // switched off when this is switched on
    void OnEnable();
};

// Plays several interface movements back at once.
class PlayBackwordTweenAnimation : public Component {
public:
    std::vector<Ref<UITweener>> AnimationsT;
    void PlayBackWordAnimations(std::function<void()> NaKoniec);   // called when the longest is over
    void OdpaAkcje();

private:
    std::function<void()> NaKoniecT;
};
