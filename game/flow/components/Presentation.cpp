/*
 * Independent components that show something happening: post-processing fades, a progress bar, a
 * launch shake, sounds and interface movements. Those that take time run a tween, a routine or a
 * delayed call. They keep its handle or starting values where a new request or a switch-off has to
 * replace it or restore the target.
 */
#include "game/flow/components/Presentation.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostVolume.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/WorldText.h"
#include "game/flow/GameMenager.h"
#include "game/flow/interface/UITweener.h"
#include "game/presentation/AudioEvent_.h"
#include "game/presentation/EfektRozw.h"
#include "game/save/Actions.h"

DESCRIBE(PostProcesingVolumeOnOff, PostProcessVolume, DuratoionOn, DuratoionOff, On, Off)
DESCRIBE(KameraPostProcessingDisable, Kam)
DESCRIBE(PreloaderFromSpriteRender, spriteRenderer, changeDuration, originalWidth, Text, CurrentWidth, Set)
DESCRIBE(HakowanieEfekt, EventHakowanie, EventNaKoniec, WlaczHakoanieEfekt)
DESCRIBE(Launching_Efekt, initialIntensity, intensityIncrease, target, ShakeDuration, ObjektDoWlaczenia, EfektNaWlaczenie, AnimToScale)
DESCRIBE(PlayBackwordTweenAnimation, AnimationsT, OdpaAkcje)
DESCRIBE(PlaySoundOnParticleEmit, particleSystem, AudioTOPlay, SourceID, Vel)
DESCRIBE(OnDisableTurnOnFFPlayer, player)
DESCRIBE(OnEnableWylaczSpriteRend, spriteRenderer)

// --- Post-processing

static void SwitchPostCamera(bool on) {
    if (GameMenager::instance && GameMenager::instance->CameraPosrPoc_Disable) GameMenager::instance->CameraPosrPoc_Disable->SetActive(on);
}

void PostProcesingVolumeOnOff::On() {
    // Finishing the old tween first lets a pending fade-out do its switching off now, and not
    // after the volume has been switched on again.
    _tween.Complete();
    Log::Message("Off On " + object->name, this);
    SwitchPostCamera(true);
    PostProcessVolume->weight = 0;
    PostProcessVolume->object->SetActive(true);
    _tween = Tweens::To(PostProcessVolume, PostProcessVolume->weight, 1, DuratoionOn);
}

void PostProcesingVolumeOnOff::Off() {
    Log::Message("Off " + object->name, this);
    SwitchPostCamera(false);
    // Outside play, or without a volume, the tween is dropped where it stands and the object keeps
    // its state.
    if (!Engine::Playing() || !PostProcessVolume) return _tween.Kill();
    // Completes a running fade-in, so the fade-out starts from full weight rather than from
    // somewhere between.
    _tween.Complete();
    _tween = Tweens::To(PostProcessVolume, PostProcessVolume->weight, 0, DuratoionOff).OnComplete([volume = PostProcessVolume] {
        if (volume) volume->object->SetActive(false);
    });
}

void KameraPostProcessingDisable::KameraPostProcessing(bool wlacz) { Kam->SetActive(wlacz); }
void KameraPostProcessingDisable::OnEnable() { Actions::KameraPostProcessing.Add(this, &KameraPostProcessingDisable::KameraPostProcessing); }
void KameraPostProcessingDisable::OnDisable() { Actions::KameraPostProcessing.Remove(this, &KameraPostProcessingDisable::KameraPostProcessing); }

// --- Progress

void PreloaderFromSpriteRender::Set(float pct) {
    // The width reached so far stays in CurrentWidth, and the next change goes on from there. On
    // an inactive object the request is dropped.
    running.Stop();
    if (object->Active()) running = StartRoutine(Change(pct));
}

Routine PreloaderFromSpriteRender::Change(float pct) {
    float wanted = originalWidth * pct;
    for (float elapsed = 0; elapsed < changeDuration; elapsed += Time::Delta()) {
        // Each frame closes a growing share of the gap that is left: nothing at the start, half of
        // the remainder at 0.05 s of 0.1.
        CurrentWidth += Clamp01(elapsed / changeDuration) * (wanted - CurrentWidth);
        spriteRenderer->size.x = CurrentWidth;
        co_await NextFrame();
    }
    // The text changes only when the bar arrives, so a change that is interrupted does not show
    // its number. 0.42 gives "42%".
    if (Text) Text->SetText(std::to_string(RoundToInt(pct * 100)) + "%");
    // Lands exactly on the wanted width, which the loop only approaches. With a duration of zero
    // the loop is skipped and the bar jumps here.
    CurrentWidth = spriteRenderer->size.x = wanted;
}

void HakowanieEfekt::WlaczHakoanieEfekt(bool isHakowanie) {
    EventHakowanie.Raise(isHakowanie);
    Log::Message(std::string("WlaczHakoanieEfekt ") + (isHakowanie ? "True" : "False"), this);
    // The end raises both events, the one with the flag first.
    if (!isHakowanie) EventNaKoniec.Raise();
}

// --- Launch

void Launching_Efekt::OnCreate() { OryginalScale = target->LocalScale(); }

void Launching_Efekt::StartLauching() {
    // The position is taken at each start, while the scale is taken once in OnCreate, so a start
    // in mid-squeeze does not make the squeezed scale the normal one.
    originalPosition = target->LocalPosition();
    StartRoutine(Shake());
}

Routine Launching_Efekt::Shake() {
    currentIntensity = initialIntensity;
    // Only x is squeezed, and to AnimToScale itself, not to a fraction of the original width.
    tween = Tweens::Scale(target, Vector3(AnimToScale, OryginalScale.y, OryginalScale.z), ShakeDuration).SetEase(Ease::InOutSine);
    for (float elapsed = 0; elapsed < ShakeDuration;) {
        elapsed += Time::Delta();
        // With the default values it grows from 1 to about 1.5 over the one second.
        currentIntensity += intensityIncrease * Time::Delta();
        // Each offset is taken from the original position, not from the last one, so the target
        // shakes in place and doesn't drift.
        target->SetLocalPosition(originalPosition + Random::InUnitSphere() * currentIntensity);
        co_await NextFrame();
    }
    target->SetLocalPosition(originalPosition);
    EndShake();
}

void Launching_Efekt::EndShake() {
    if (ObjektDoWlaczenia) ObjektDoWlaczenia->SetActive(true);
    if (EfektNaWlaczenie) EfektNaWlaczenie->RozwalTo(EfektNaWlaczenie->object->Position());
    target->SetLocalPosition(originalPosition);
    // Drops the squeeze so that it can't work against the elastic return to the original scale.
    tween.Kill();
    tween = Tweens::Scale(target, OryginalScale, 1.1f).SetEase(Ease::OutElastic);
}

void Launching_Efekt::OnDisable() {
    // Completing a squeeze leaves x at AnimToScale, so the original scale has to be set after it.
    tween.Complete();
    target->SetLocalScale(OryginalScale);
}

// --- Small ones

void PlaySoundOnParticleEmit::OnCreate() {
    if (!particleSystem) particleSystem = object->Get<ParticleSystem>();
}

void PlaySoundOnParticleEmit::Update() {
    int count = particleSystem->Count();
    // Compares live particles with the last frame: a rise from 3 to 5 plays one sound, not two. A
    // falling count is only remembered.
    if (count > lastParticleCount) AudioTOPlay->Play(SourceID, Vel);
    lastParticleCount = count;
}

void OnDisableTurnOnFFPlayer::OnDisable() { player->Stop(); }
void OnEnableWylaczSpriteRend::OnEnable() { spriteRenderer->SetEnabled(false); }

void PlayBackwordTweenAnimation::PlayBackWordAnimations(std::function<void()> NaKoniec) {
    float longest = 0;
    for (const Ref<UITweener>& one : AnimationsT) {
        // All play at once, so the wait is the longest duration and not the sum: 0.2 and 0.5 give
        // 0.5 s.
        longest = std::max(longest, one->BackWordDuration);
        one->Disable({});
    }
    if (!NaKoniec) return;
    NaKoniecT = std::move(NaKoniec);
    // Called by name, so OdpaAkcje has to keep the name given in DESCRIBE.
    CallLater("OdpaAkcje", longest);
}

void PlayBackwordTweenAnimation::OdpaAkcje() {
    if (NaKoniecT) NaKoniecT();
}
