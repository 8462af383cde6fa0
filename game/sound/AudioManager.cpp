/*
 * Plays the game's music, jingles, ambience and short effects through sound sources that OnCreate
 * makes once. LoadMusic and LoadMusicAction start routines that load a clip, wait for it, start a
 * source and move the mixer to the matching snapshot. JakiSnap holds the kind of music asked for
 * last, and the routines look at it again after their waits so that a later request is not undone.
 * Calm music has two sources that change places for a crossfade, while short sounds take turns on
 * four pools, which sound events share.
 */
#include "game/sound/AudioManager.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/common/Moment.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE(AudioManager, Kam, SnapShotPausa, SnapNomral, SnapJingle, SnapMusicOn, SnapMusicActionOn, FxGroup, MusicGroup,
         MusicActionGroup, JingleGroup, InterfaceGroup, MMm, DefaultCullDistance, PreserveVisibleSounds, LoadMusic, LoadMusicAction, WylaczMuzeZa,
         StopMusic, TestMusix, PauzeTheMusic, PlayTheMusic, WlaczZaPauzowanaMuze, WylaczPlyynieMuze, WlaczMuzykeDoSklepu,
         WlaczMuzykePoSklepie, PlayJingleSound, PlayJingleNaKoniecWalki, PlayJingleNaKoniecWalki30, WylaczAmbiensSound)

namespace {

Ref<SoundSource> MakeSource(const std::string& name, Ref<Object> parent, Ref<MixerGroup> group) {
    Ref<SoundSource> source = Object::Create(name, parent)->Add<SoundSource>();
    source->group = group;
    return source;
}

// Long-running ones: music and the hum of a place.
Ref<SoundSource> MakeTrack(const std::string& name, Ref<MixerGroup> group, float volume, bool loop) {
    Ref<SoundSource> source = MakeSource(name, nullptr, group);
    source->volume = volume;
    source->loop = loop;
    source->priority = 0;
    return source;
}

// Waits while the clip is loading. The wait also ends for a null clip and for one that failed, so
// its end does not promise something to play.
RoutineWait Loaded(Ref<SoundClip> clip) {
    return Until([clip] { return !clip || clip->GetState() != SoundClip::State::Loading; });
}

void Transition(Ref<MixerSnapshot> snapshot, float seconds) {
    if (snapshot) snapshot->TransitionTo(seconds);
}

}

void AudioManager::OnCreate() {
    if (!instance) instance = this;
    Transition(SnapNomral, 0);   // the game before may have been left while it paused
    MusicSource = MakeTrack("_MusicSource", MusicGroup, 1, true);
    leavingTune = MakeTrack("_MusicLeaving", MusicGroup, 1, true);
    MusicActionSource = MakeTrack("_AudioAction", MusicActionGroup, 0.5f, true);
    MusicSource->playOnEnable = leavingTune->playOnEnable = MusicActionSource->playOnEnable = false;
    JingleSource = MakeTrack("_AudioJingle", JingleGroup, 1, false);
    AmbientSounds = MakeTrack("_AmibientSource", FxGroup, 0.5f, true);
    for (const Ref<SoundSource>& track : {MusicSource, leavingTune, MusicActionSource, JingleSource, AmbientSounds}) track->bypassReverb = true;

    // AudioSourcesGroup1 is filled across the pools: Audio1_0, Audio2_0, Audio3_0, Audio1_1 and so
    // on, 15 in all. AudioSourceF therefore moves to another pool with each call. Pool 4 stays out
    // of it.
    for (size_t i = 0; i < Audio1.size(); ++i) {
        int pool = 0;
        for (auto* sources : {&Audio1, &Audio2, &Audio3, &Audio4}) {
            (*sources)[i] = MakeSource("Audio" + std::to_string(++pool) + "_" + std::to_string(i), object, FxGroup);
            if (pool < 4) AudioSourcesGroup1.push_back((*sources)[i]);
        }
    }
    // Takes its sources from the four pools, so it has to come after the loop that fills them.
    InitializeEventVoices();
    Kam = Camera::Main();
}

void AudioManager::OnEnable() { Scenes::loaded.Add(this, &AudioManager::SearchAgain); }
void AudioManager::OnDisable() { Scenes::loaded.Remove(this, &AudioManager::SearchAgain); }

void AudioManager::LateUpdate() {
    StopPlaceDebuggerMusic();
    MaintainLoops();
}

// Above 300 the count starts again and unused clips are freed: 300 is still stored, 301 becomes 0.
// PlayLoaded and Audio2StringArrayRand each add one per clip.
void AudioManager::SetLicznik(int value) {
    LicznikT = value > 300 ? 0 : value;
    if (value > 300) SoundClip::FreeUnused();
}

bool AudioManager::IsPlaceDebuggerMusicSuppressed() {
    return Moment::IsLab();
}

// The loading methods check for suppression when they are called, but a routine that already waits
// for its clip can still start a source later. Looking every frame catches that too.
void AudioManager::StopPlaceDebuggerMusic() {
    if (!IsPlaceDebuggerMusicSuppressed()) return;
    for (const Ref<SoundSource>& source : {MusicSource, leavingTune, MusicActionSource, JingleSource}) {
        if (source && source->Playing()) source->Stop();
    }
}

// --- Music

void AudioManager::FadeMusic(float volume, float seconds) {
    // Ends the former fade first, so that two tweens do not pull at the same volume. What waited
    // for its end, such as the stop in StopMusic, happens here, before the new fade begins.
    tewenMusikSourceVolume.Complete();
    if (seconds <= 0) MusicSource->volume = volume;
    else tewenMusikSourceVolume = Tweens::To(MusicSource, MusicSource->volume, volume, seconds).SetRealTime();
}

void AudioManager::LoadMusic(const std::string& Sciezka, float przejscie) {
    if (!IsPlaceDebuggerMusicSuppressed()) StartRoutine(SwitchMusic(Sciezka, przejscie));
}

// Long tunes go on with the eighth after the one in which they were left, so that all of each is heard and none begins
// within a phrase; short ones begin with their call.
static constexpr float LongTune = 90;   // seconds
// Left at 100 s of 240, a tune was in part 3 (100 / 240 * 8 = 3.33) and goes on with part 4, at
// 120 s. Left at 230 s it was in part 7; 8 wraps to 0, so it begins again.
static float NextPart(float left, float length) {
    constexpr float Parts = 8;
    return std::fmod(std::floor(left / length * Parts) + 1, Parts) / Parts * length;
}

// Has to run while MusicSource still holds the old clip, so before LetTuneLeave swaps the sources
// or a new clip is set. A source at time 0 or a clip of 90 seconds or less notes nothing.
void AudioManager::NoteWhereTuneIs() {
    const Ref<SoundClip>& clip = MusicSource->clip;
    if (clip && MusicSource->Time() > 0 && clip->Length() > LongTune) tunesAt[clip->name] = MusicSource->Time();
}

// The tune that plays fades out while the next one begins: their sources change places.
void AudioManager::LetTuneLeave() {
    constexpr float Fade = 0.8f;   // s
    // Read before Complete, which jumps to the end value of the fade: a tune caught at 0.4 on its
    // way to 1 leaves from 0.4, without a leap.
    const float volume = MusicSource->volume;
    tewenMusikSourceVolume.Complete();
    // If StopMusic was still fading, Complete has just stopped the source. Nothing is left to fade
    // out then, and the next tune uses the same source.
    if (!MusicSource->Playing()) return;
    // The source about to take over may still be fading out from the change before. Completing
    // that fade stops it now; left running, it would pull down and stop the new tune.
    leavingFade.Complete();
    std::swap(MusicSource, leavingTune);
    // Looping belongs to the role and not to the source, so the setting moves along with the swap.
    MusicSource->loop = leavingTune->loop;
    leavingTune->volume = volume;
    leavingFade = Tweens::To(leavingTune, leavingTune->volume, 0, Fade).SetRealTime();
    leavingFade.OnComplete([source = leavingTune] { source->Stop(); });
}

Routine AudioManager::SwitchMusic(std::string path, float fadeIn) {
    Ref<SoundClip> clip = SoundClip::Load(path);
    co_await Loaded(clip);
    calmTune = path;
    NoteWhereTuneIs();
    // Compared before LetTuneLeave, since afterwards MusicSource may be the other source with an
    // older clip.
    const bool another = MusicSource->clip != clip;
    LetTuneLeave();
    MusicSource->clip = clip;
    // A path met for the first time is entered with 0 and plays from the start. The same tune goes
    // on exactly where it was, another one at its next eighth. Either takes at least a second to
    // fade in, because it starts in the middle.
    if (float left = tunesAt[path]; left > 0) {
        MusicSource->Stop();
        MusicSource->SetTime(another ? NextPart(left, clip->Length()) : left);
        fadeIn = std::max(fadeIn, 1.0f);
    }
    // FadeMusic starts from the present volume, so silence has to be set first. With a fadeIn of 0
    // it sets full volume at once.
    MusicSource->volume = 0;
    FadeMusic(1, fadeIn);
    MusicSource->Play();
    Transition(SnapMusicOn, 1);
    JakiSnap = JakiSnapShoot::Music;
    co_await RealSeconds(1);
    // The action track plays on beneath the one-second snapshot change and stops after it, unless
    // JakiSnap has moved on to something else meanwhile.
    if (JakiSnap == JakiSnapShoot::Music) MusicActionSource->Stop();
}

void AudioManager::LoadMusicAction(const std::string& Sciezka) {
    if (!IsPlaceDebuggerMusicSuppressed()) StartRoutine(SwitchMusicAction(Sciezka));
}

// The calm tune keeps playing while the mixer changes over and stops a second later, its place
// noted for the next LoadMusic. If JakiSnap is no longer MusicAction by then, it is left alone.
Routine AudioManager::SwitchMusicAction(std::string path) {
    Ref<SoundClip> clip = SoundClip::Load(path);
    co_await Loaded(clip);
    MusicActionSource->clip = clip;
    MusicActionSource->Play();
    Transition(SnapMusicActionOn, 1);
    JakiSnap = JakiSnapShoot::MusicAction;
    co_await RealSeconds(1);
    if (JakiSnap != JakiSnapShoot::MusicAction) co_return;
    NoteWhereTuneIs();
    MusicSource->Stop();
}

void AudioManager::WylaczMuzeZa(float Za) {
    // Set before the wait, so that PauseAfter can tell music that began meanwhile from music that
    // was to end.
    JakiSnap = JakiSnapShoot::MusicOff;
    FadeMusic(0, Za);
    StartRoutine(PauseAfter(Za));
}

Routine AudioManager::PauseAfter(float seconds) {
    co_await RealSeconds(seconds);
    // Music that began meanwhile plays on.
    if (JakiSnap != JakiSnapShoot::Music) MusicSource->Pause();
    if (JakiSnap != JakiSnapShoot::MusicAction) MusicActionSource->Pause();
}

void AudioManager::StopMusic() {
    FadeMusic(0, 1);
    // Runs at the end of the fade, or earlier when another fade completes this one.
    // MusicByReference releases the former handle itself, so the callback releases it only while
    // musicHandle is still the one seen at the call.
    tewenMusikSourceVolume.OnComplete([self = Ref<AudioManager>(this), last = musicHandle] {
        self->NoteWhereTuneIs();
        self->MusicSource->Stop();
        if (!last || self->musicHandle != last) return;   // another one was loaded meanwhile
        last->Release();
        self->musicHandle = nullptr;
    });
}

void AudioManager::LoadAsset_MusicAndPlay(const std::string& reference, bool loop) {
    if (!IsPlaceDebuggerMusicSuppressed()) StartRoutine(MusicByReference(reference, loop));
}

Routine AudioManager::MusicByReference(std::string reference, bool loop) {
    // One clip at a time is kept through musicHandle: the former is released, the new one kept
    // before the wait. The handle also tells the routine after its wait whether it is still the
    // latest request.
    if (musicHandle) musicHandle->Release();
    Ref<SoundClip> clip = musicHandle = SoundClip::Load(reference);
    if (clip) clip->Keep();
    co_await Loaded(clip);
    if (musicHandle != clip) co_return;   // another one was asked for meanwhile
    MusicSource->clip = clip;
    FadeMusic(0.6f, 1);
    MusicSource->loop = loop;
    MusicSource->Play();
}

// Acts on the track that JakiSnap names, as WlaczZaPauzowanaMuze does to resume it. After MusicOff
// or Jingle neither of them touches a source.
void AudioManager::PauzeTheMusic() {
    if (JakiSnap == JakiSnapShoot::Music) MusicSource->Pause();
    if (JakiSnap == JakiSnapShoot::MusicAction) MusicActionSource->Pause();
}

void AudioManager::PlayTheMusic() { WlaczZaPauzowanaMuze(); }

void AudioManager::WlaczZaPauzowanaMuze() {
    if (IsPlaceDebuggerMusicSuppressed()) return;
    if (JakiSnap == JakiSnapShoot::Music) MusicSource->Play();
    if (JakiSnap == JakiSnapShoot::MusicAction) MusicActionSource->Play();
}

// Both values are saved before LoadMusic, whose routine overwrites calmTune and JakiSnap once the
// shop's tune has loaded.
void AudioManager::WlaczMuzykeDoSklepu() {
    JakiBylSnapSchotPrzedSklepem = JakiSnap;
    tuneBeforeShop = calmTune;
    LoadMusic("Muzyka/poscig", 0);
}

// Calm music returns by its path, with the shop's tune as fallback if none was loaded before.
// Fight music returns as one fixed track. If the music was off or a jingle had taken over, nothing
// is started.
void AudioManager::WlaczMuzykePoSklepie() {
    if (JakiBylSnapSchotPrzedSklepem == JakiSnapShoot::MusicAction) LoadMusicAction("Muzyka/m1");
    if (JakiBylSnapSchotPrzedSklepem == JakiSnapShoot::Music) LoadMusic(tuneBeforeShop.empty() ? "Muzyka/poscig" : tuneBeforeShop, 0);
}

// --- Jingles

void AudioManager::PlayJingleSound(const std::string& Sciezka, float multiplier) {
    if (!IsPlaceDebuggerMusicSuppressed()) StartRoutine(Jingle(Sciezka, multiplier));
}

// The mixer makes room before the clip is loaded and returns after the given part of its length: a
// clip of 4 s with multiplier 0.5 gives 2 s, while the jingle itself plays to its end. A null clip
// returns the mixer without that wait.
Routine AudioManager::Jingle(std::string path, float multiplier) {
    Ref<SoundClip> clip = SoundClip::Load(path);
    Transition(SnapJingle, 0.5f);
    co_await Loaded(clip);
    JingleSource->clip = clip;
    JingleSource->Play();
    if (clip) co_await Seconds(clip->Length() * multiplier);
    Transition(SnapNomral, 0.5f);
}

void AudioManager::PlayJingleNaKoniecWalki() {
    if (IsPlaceDebuggerMusicSuppressed()) return;
    Transition(SnapJingle, 0.5f);
    StartRoutine(EndOfFightJingle("Muzyka/35", 2));
}

void AudioManager::PlayJingleNaKoniecWalki30() {
    if (IsPlaceDebuggerMusicSuppressed()) return;
    Transition(SnapJingle, 0.1f);
    StartRoutine(EndOfFightJingle("Muzyka/30", 0.1f));
}

Routine AudioManager::EndOfFightJingle(std::string path, float wait) {
    // With this, the checks that SwitchMusic and SwitchMusicAction make after their second fail,
    // so neither stops the other's source any more.
    JakiSnap = JakiSnapShoot::Jingle;
    Ref<SoundClip> clip = SoundClip::Load(path);
    co_await Loaded(clip);
    JingleSource->clip = clip;
    co_await RealSeconds(wait);
    JingleSource->Play();
}

// --- The hum of a place

// What was to follow the fade, an end or another sound, happens now. That may begin a fade of its own.
void AudioManager::EndAmbientFade() {
    // Complete may run a callback that calls PlayNewAmbientSound and so puts a new fade into
    // AmientTween. Kill then ends that one too, leaving the volume to the caller's own fade.
    AmientTween.Complete();
    AmientTween.Kill();
}

void AudioManager::PlayNewAmbientSound(Ref<SoundClip> clip, float volume) {
    EndAmbientFade();
    AmbientSounds->clip = clip;
    AmbientSounds->Play();
    AmientTween = Tweens::To(AmbientSounds, AmbientSounds->volume, volume, 1);
}

// A silent source starts the clip at once, and the clip that already plays is left alone. Anything
// else fades out for a second before PlayNewAmbientSound brings the new clip in.
void AudioManager::WlaczAmientSound(Ref<SoundClip> clip, float volume) {
    if (!AmbientSounds->Playing()) return PlayNewAmbientSound(clip, volume);
    if (AmbientSounds->clip == clip) return;
    EndAmbientFade();
    AmientTween = Tweens::To(AmbientSounds, AmbientSounds->volume, 0, 1);
    AmientTween.OnComplete([self = Ref<AudioManager>(this), clip, volume] { self->PlayNewAmbientSound(clip, volume); });
}

void AudioManager::WylaczAmbiensSound() {
    EndAmbientFade();
    AmientTween = Tweens::To(AmbientSounds, AmbientSounds->volume, 0, 1);
    AmientTween.OnComplete([source = AmbientSounds] { source->Stop(); });
}

// --- The pools by hand

Ref<SoundSource> AudioManager::Next(std::array<Ref<SoundSource>, 5>& pool, int& cursor) {
    // Moves on before it picks, so the first source handed out is number 1, and 4 is followed by
    // 0. Whether the source still plays is not asked: the sixth request in a row gets the first
    // one's source again.
    cursor = (cursor + 1) % static_cast<int>(pool.size());
    return pool[static_cast<size_t>(cursor)];
}

Ref<SoundSource> AudioManager::Audio4Source() {
    Ref<SoundSource> source = Next(Audio4, a4);
    source->volume = source->pitch = 1;
    return source;
}

// A sound event may have left the source in the world, among windows, or repeating.
void AudioManager::PlayOn(Ref<SoundSource> source, Ref<SoundClip> clip, float pitch, float volume, float positional) {
    source->group = FxGroup;
    source->positional = positional;
    source->loop = false;
    source->clip = clip;
    source->pitch = pitch;
    source->volume = volume;
    source->Play();
}

void AudioManager::Audio4S_3D(Ref<SoundClip> clip, float pitch, float x, float y, float z) {
    // The volume is not a parameter here: the source keeps the one it had from its last use.
    Ref<SoundSource> source = Next(Audio4, a4);
    source->object->SetPosition({x, y, z});
    PlayOn(source, clip, pitch, source->volume, 1);
}

// The caller picks the source before the load begins, so sounds asked for together get different
// sources, whatever order their clips arrive in.
Routine AudioManager::PlayLoaded(Ref<SoundSource> source, std::string path, float pitch, float volume) {
    Ref<SoundClip> clip = SoundClip::Load(path);
    co_await Loaded(clip);
    PlayOn(source, clip, pitch, volume);
    SetLicznik(Licznik() + 1);
}

void AudioManager::Audio1FromString(const std::string& Sciezka, float pitch, float volume) {
    StartRoutine(PlayLoaded(Next(Audio1, a1), Sciezka, pitch, volume));
}
void AudioManager::Audio2FromString(const std::string& Sciezka, float pitch, float volume) {
    StartRoutine(PlayLoaded(Next(Audio2, a2), Sciezka, pitch, volume));
}
void AudioManager::Audio3FromString(const std::string& Sciezka, float pitch, float volume) {
    StartRoutine(PlayLoaded(Next(Audio3, a3), Sciezka, pitch, volume));
}
void AudioManager::Audio4FromString(const std::string& Sciezka, float, float volume) {
    StartRoutine(PlayLoaded(Next(Audio4, a4), Sciezka, 1, volume));
}

void AudioManager::Audio2StringArrayRand(const std::vector<std::string>& Sciezki, float pitch, float volume) {
    if (Sciezki.empty()) return;
    const std::string& path = Random::Of(Sciezki);
    PlayOn(Next(Audio2, a2), SoundClip::LoadNow(path), pitch, volume);
    SetLicznik(Licznik() + 1);
}

void AudioManager::AudioRandom(Ref<SoundClip> clip1, Ref<SoundClip> clip2, Ref<SoundClip> clip3, int pool, float volume) {
    int drawn = Random::Range(0, 3);
    float pitch = Random::Range(0.832f, 1.111f);
    // Pool 4 has no part in this; a number outside 1 to 3 plays nothing and moves no cursor.
    if (pool < 1 || pool > 3) return;
    int& cursor = pool == 1 ? a1 : pool == 2 ? a2 : a3;
    const auto& sources = pool == 1 ? Audio1 : pool == 2 ? Audio2 : Audio3;
    cursor = cursor < 2 ? cursor + 1 : 0;   // these take turns on three of the five
    PlayOn(sources[static_cast<size_t>(cursor)], drawn == 0 ? clip1 : drawn == 1 ? clip2 : clip3, pitch, volume);
}

Ref<SoundSource> AudioManager::AudioSourceF() {
    // Wraps before the access, since the increment below may leave iddd one past the end.
    if (iddd >= static_cast<int>(AudioSourcesGroup1.size())) iddd = 0;
    return AudioSourcesGroup1[static_cast<size_t>(iddd++)];
}

void AudioManager::UsunObiekty() {
    for (const auto* pool : {&Audio1, &Audio2, &Audio3, &Audio4}) {
        for (const Ref<SoundSource>& source : *pool) {
            if (source) Destroy(source);
        }
    }
}
