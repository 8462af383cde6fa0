#pragma once

#include <map>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/sound/RoomAcousticsProfile.h"

class LowPassFilter;
class ReverbZone;
class Room;
class RoomAcousticsSettings;
class SoundListener;
class SoundSource;

// Makes sound events sound like the room in which the captain stands, and muffles what happens outside the ship. One
// for the whole program.
class RoomAcousticsManager : public Component {
public:
    static inline Ref<RoomAcousticsManager> Instance;

    Ref<RoomAcousticsSettings> settings;   // none: "Audio/RoomAcousticsSettings", or the usual values

    Ref<Room> CurrentRoom() const { return currentRoom; }
    RoomAcousticsProfile CurrentProfile() const { return currentProfile; }
    Ref<RoomAcousticsSettings> Settings() const { return settings; }
    float ExteriorOpening() const { return exteriorOpening; }
    bool IsEnabled() const { return userEnabled; }

    // Just before a sound event plays on the source; its volume then counts as the dry one.
    void PrepareSource(Ref<SoundSource> source, Vector3 worldPosition, RoomAcousticsSoundType soundType);
    // The source plays on at another volume. False when it was never prepared.
    bool SetDryVolume(Ref<SoundSource> source, float volume);

    static void SetUserEnabled(bool value);
    void SetEnabled(bool value);           // the player's switch, not the component's own
    void SetExteriorOpening(float value);  // 0: the hull is closed, 1: wide open
    void ForceRefresh() { RefreshEnvironment(true); }

    static void Bootstrap();               // after the first scene: makes one if there is none

    void OnCreate();
    void Start();
    void Update();

private:
    // What a source was like before, and what it plays now.
    struct SourceState {
        Ref<SoundSource> Source;
        Ref<LowPassFilter> LowPass;
        RoomAcousticsSoundType RequestedType = RoomAcousticsSoundType::Auto;
        Vector3 WorldPosition;
        float DryVolume = 1;
        bool OriginalBypassReverbZones = false;
        float OriginalReverbZoneMix = 1;
        bool HadLowPass = false, OriginalLowPassEnabled = false;
        float OriginalLowPassCutoff = 22000;
    };

    void RefreshEnvironment(bool force);
    Ref<Room> FindRoom() const;
    static Ref<Room> RoomAt(Vector3 point);
    RoomAcousticsProfile ProfileOf(Ref<Room> room) const;
    void ApplyZone();
    void Apply(SourceState& state);
    void Muffle(SourceState& state);
    static void ReleaseFilter(SourceState& state);
    void ApplyAll();

    float exteriorOpening = 0;
    std::map<int, SourceState> sources;    // by the source's id
    Ref<ReverbZone> reverbZone;
    Ref<SoundListener> listener;
    Ref<Room> currentRoom;
    RoomAcousticsProfile currentProfile = RoomAcousticsProfile::Dry;
    double nextEnvironmentCheck = 0;       // real time
    bool userEnabled = false;
};
