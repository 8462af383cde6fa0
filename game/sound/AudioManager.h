#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/sound/RoomAcousticsProfile.h"

class Camera;
class MixerGroup;
class MixerSnapshot;
class SimpleAudioEvent;
class SoundClip;
class SoundListener;
class SoundSource;

// The sound of the game: music that moves from calm to fight and back, jingles, the hum of a place, and four pools of
// five sources each for everything short. Sound events (SimpleAudioEvent) play on the pools by rules of their own: not
// too far away, not too often, not too many at once, and the important before the unimportant.
class AudioManager : public Component {
public:
    static constexpr int Order = 5000;   // late among the late: what moved has moved

    enum class JakiSnapShoot { Music, MusicAction, MusicOff, Jingle };
    enum class PlaybackRejection { None, InvalidRequest, Distance, Cooldown, CooldownCapacity, Concurrency, PoolFull, InvalidClip };

    static inline Ref<AudioManager> instance;

    // For whoever makes sounds fit their place.
    static inline Event<Ref<SoundSource>, Vector3, RoomAcousticsSoundType> Starts;   // a sound event, at this point; nobody hears it yet
    static inline Event<Ref<SoundSource>, float> GetsVolume;                         // a loop that is heard already

    // --- The mixer
    Ref<Camera> Kam;   // its z is the depth of all positional sounds
    Ref<MixerSnapshot> SnapShotPausa, SnapNomral, SnapJingle, SnapMusicOn, SnapMusicActionOn;
    Ref<MixerGroup> FxGroup, MusicGroup, MusicActionGroup, JingleGroup;
    Ref<MixerGroup> InterfaceGroup;  // what windows play, heard while the game stands still
    JakiSnapShoot JakiSnap = JakiSnapShoot::Music;   // the music that plays now

    // --- Sources
    Ref<SoundSource> MusicSource, MusicActionSource, JingleSource, AmbientSounds;
    std::array<Ref<SoundSource>, 5> Audio1, Audio2, Audio3, Audio4;   // the pools
    int a1 = 0, a2 = 0, a3 = 0, a4 = 0;                               // the source each pool used last
    std::vector<Ref<SoundSource>> AudioSourcesGroup1;                 // the pools 1 to 3, taken in turns

    // --- Music; paths as in "Muzyka/statek"
    void LoadMusic(const std::string& Sciezka, float przejscie);      // fades in within `przejscie` seconds
    void LoadMusicAction(const std::string& Sciezka);
    void WylaczMuzeZa(float Za);                                      // fades out and pauses
    void StopMusic();                                                 // fades out within a second and stops
    void LoadAsset_MusicAndPlay(const std::string& reference, bool loop);
    void TestMusix() { LoadAsset_MusicAndPlay(MMm, false); }
    void PauzeTheMusic();
    void PlayTheMusic();
    void WlaczZaPauzowanaMuze();
    void WylaczPlyynieMuze() {}
    void WlaczMuzykeDoSklepu();                                       // the shop's tune, and back to the one before
    void WlaczMuzykePoSklepie();
    std::string MMm;                                                  // test track

    void PlayJingleSound(const std::string& Sciezka, float multiplier);   // waits for that part of its length
    void PlayJingleNaKoniecWalki();                                   // a fight is won
    void PlayJingleNaKoniecWalki30();

    // --- The hum of a place
    void WlaczAmientSound(Ref<SoundClip> clip, float volume);         // the present one fades out first
    void PlayNewAmbientSound(Ref<SoundClip> clip, float volume);
    void WylaczAmbiensSound();

    // --- The pools by hand
    Ref<SoundSource> Audio1Source() { return Next(Audio1, a1); }
    Ref<SoundSource> Audio2Source() { return Next(Audio2, a2); }
    Ref<SoundSource> Audio3Source() { return Next(Audio3, a3); }
    Ref<SoundSource> Audio4Source();
    void Audio1S(Ref<SoundClip> clip, float pitch, float volume) { PlayOn(Next(Audio1, a1), clip, pitch, volume); }
    void Audio2S(Ref<SoundClip> clip, float pitch, float volume) { PlayOn(Next(Audio2, a2), clip, pitch, volume); }
    void Audio3S(Ref<SoundClip> clip, float pitch, float volume) { PlayOn(Next(Audio3, a3), clip, pitch, volume); }
    void Audio4S(Ref<SoundClip> clip, float pitch, float volume) { PlayOn(Next(Audio4, a4), clip, pitch, volume); }
    void Audio4S_3D(Ref<SoundClip> clip, float pitch, float x, float y, float z);
    void Audio1FromString(const std::string& Sciezka, float pitch, float volume);
    void Audio2FromString(const std::string& Sciezka, float pitch, float volume);
    void Audio3FromString(const std::string& Sciezka, float pitch, float volume);
    void Audio4FromString(const std::string& Sciezka, float pitch, float volume);   // always at pitch 1
    void Audio2StringArrayRand(const std::vector<std::string>& Sciezki, float pitch, float volume);
    void AudioRandom(Ref<SoundClip> clip1, Ref<SoundClip> clip2, Ref<SoundClip> clip3, int pool, float volume);
    Ref<SoundSource> AudioSourceF();
    void UsunObiekty();                                               // removes the pools

    int Licznik() const { return LicznikT; }                          // clips loaded since memory was last cleaned up
    void SetLicznik(int value);

    static bool IsPlaceDebuggerMusicSuppressed();                     // developers work on a place
    void StopPlaceDebuggerMusic();

    // --- Sound events (AudioVoices.cpp)
    float DefaultCullDistance = 200;       // for events without a distance of their own
    bool PreserveVisibleSounds = true;     // beyond it, what is on the screen is heard all the same
    Ref<SoundListener> PlaybackListener;
    PlaybackRejection LastPlaybackRejection = PlaybackRejection::None;
    Ref<SimpleAudioEvent> LastRejectedEvent;
    int DistanceRejections = 0, PoolRejections = 0;

    bool TryPlayEvent(Ref<SimpleAudioEvent> audioEvent, int pool, Vector3 position, bool positional, float volume,
                      Ref<Entity> emitter);
    // Keeps a looping sound of the emitter alive for another quarter of a second; call it every frame.
    bool MaintainEventLoop(Ref<SimpleAudioEvent> sound, int pool, Vector3 position, float volume, Ref<Entity> emitter, float pitch);
    void StopEventsFromEmitter(Ref<Entity> emitter);

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    // One pool source and what a sound event last played on it.
    struct EventVoice {
        Ref<SoundSource> Source;
        int Pool = 0;
        Ref<SimpleAudioEvent> Event;   // none: free
        Ref<SoundClip> Clip;
        Ref<Entity> Emitter;
        Vector3 Position;
        bool Positional = false;
        int StartedFrame = -1;
        double LoopLeaseUntil = 0;     // real time until which a loop may go on; 0: not a kept loop

        bool HasItsClip() const;
        bool Sounds() const;           // it plays, has just begun to, or its clip still loads
    };
    // An event that may not play again yet.
    struct EventCooldown {
        Ref<SimpleAudioEvent> Event;
        Ref<Entity> Emitter;
        Vector3 Position;
        bool Positional = false;
        double Until = 0;
    };

    Ref<SoundSource> Next(std::array<Ref<SoundSource>, 5>& pool, int& cursor);
    void PlayOn(Ref<SoundSource> source, Ref<SoundClip> clip, float pitch, float volume, float positional = 0);
    void EndAmbientFade();
    Routine PlayLoaded(Ref<SoundSource> source, std::string path, float pitch, float volume);
    Routine SwitchMusic(std::string path, float fadeIn);
    Routine SwitchMusicAction(std::string path);
    Routine PauseAfter(float seconds);
    Routine Jingle(std::string path, float multiplier);
    Routine EndOfFightJingle(std::string path, float wait);
    Routine MusicByReference(std::string reference, bool loop);
    void FadeMusic(float volume, float seconds);
    void NoteWhereTuneIs();
    void LetTuneLeave();

    void InitializeEventVoices();
    void AddEventPool(const std::array<Ref<SoundSource>, 5>& pool, int poolNumber, size_t& index);
    void MaintainLoops();
    bool RejectPlayback(Ref<SimpleAudioEvent> audioEvent, PlaybackRejection reason);
    bool TryGetListenerPosition(double now, Vector3& position);
    bool IsVisibleForAudio(Vector3 position, double now);
    void SearchAgain() { nextListenerSearch = nextCameraSearch = 0; }

    int LicznikT = 0;
    int iddd = 0;                          // the next one of AudioSourcesGroup1
    Tween AmientTween, tewenMusikSourceVolume, leavingFade;
    Ref<SoundSource> leavingTune;
    JakiSnapShoot JakiBylSnapSchotPrzedSklepem = JakiSnapShoot::Music;
    Ref<SoundClip> musicHandle;            // the tune loaded by reference, kept in memory
    std::string calmTune, tuneBeforeShop;  // paths
    std::map<std::string, float> tunesAt;  // s into the long ones, by path

    std::array<EventVoice, 20> eventVoices;
    std::array<EventCooldown, 128> eventCooldowns;
    double nextListenerSearch = 0, nextCameraSearch = 0;
    bool voicesBuilt = false, hasManagedLoops = false;
};
