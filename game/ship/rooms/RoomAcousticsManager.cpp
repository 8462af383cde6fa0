/*
 * Works out which room the captain is in, picks a reverb profile for it and adjusts each known
 * sound source to match. Sources come in through PrepareSource, which stores their original
 * settings in a map by id; Apply then recalculates a source from that stored state and never from
 * its current values. Update polls for a change of room, while the player's switch and the hull
 * opening reapply everything at once. PrepareSource must come before SetDryVolume, which does
 * nothing for an unknown source.
 */
#include "game/ship/rooms/RoomAcousticsManager.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/audio/LowPassFilter.h"
#include "engine/audio/ReverbZone.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/Room.h"
#include "game/save/GameSettingsService.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sound/AudioManager.h"
#include "game/sound/RoomAcousticsSettings.h"

DESCRIBE(RoomAcousticsManager, settings, ForceRefresh)

namespace {

// These constants matter for their initialisers: each one hooks a function up to an event without
// anybody calling this code. The sound hooks ask for Instance first, since a sound may start
// before the manager exists.
const EngineHook bootstrap(Engine::Moment::AfterFirstScene, &RoomAcousticsManager::Bootstrap);

const auto followSetting = GameSettingsService::RoomAcousticsChanged.Add(&RoomAcousticsManager::SetUserEnabled);

const auto prepares = AudioManager::Starts.Add([](const Ref<SoundSource>& source, Vector3 place, RoomAcousticsSoundType type) {
    if (RoomAcousticsManager::Instance) RoomAcousticsManager::Instance->PrepareSource(source, place, type);
});

// Behind a wall it stays muffled and quiet: only its dry volume is new.
const auto follows = AudioManager::GetsVolume.Add([](const Ref<SoundSource>& source, float volume) {
    if (RoomAcousticsManager::Instance) RoomAcousticsManager::Instance->SetDryVolume(source, volume);
});

// Searches the object and then its children to any depth, so a hangar nested deep inside a room
// still counts.
bool HasHangar(const Object& object) {
    if (object.Get("Hangar")) return true;
    return std::any_of(object.Children().begin(), object.Children().end(), [](const Object* child) { return HasHangar(*child); });
}

}

void RoomAcousticsManager::Bootstrap() {
    if (!FindAny<RoomAcousticsManager>()) Object::Create("RoomAcousticsManager")->Add<RoomAcousticsManager>();
}

void RoomAcousticsManager::OnCreate() {
    // A second manager removes its whole object and leaves before it touches the shared Instance
    // or the settings.
    if (Instance) return Destroy(object);
    Instance = this;
    Scenes::Keep(object);
    if (!settings) settings = Assets::Find<RoomAcousticsSettings>("Audio/RoomAcousticsSettings");
    if (!settings) settings = new RoomAcousticsSettings;
    reverbZone = object->GetOrAdd<ReverbZone>();
    // Update moves this object to the listener, so he stays well within the inner radius and
    // distance does not weaken the reverb. The zone stays off until ApplyZone finds a profile that
    // is enabled.
    reverbZone->minDistance = 1000;
    reverbZone->maxDistance = 1001;
    reverbZone->SetEnabled(false);
}

void RoomAcousticsManager::Start() {
    GameSettingsService::MigrateLegacyIfNeeded();
    userEnabled = GameSettingsService::RoomAcousticsEnabled();
    // Forced, because userEnabled may have changed while room and profile still have their
    // starting values, and then a plain refresh would return early.
    RefreshEnvironment(true);
}

void RoomAcousticsManager::Update() {
    if (!listener || !listener->ActiveAndEnabled()) listener = SoundListener::Current();
    // The position follows in each frame; only the search through the rooms below waits for its
    // interval.
    if (listener) object->SetPosition(listener->object->Position());
    if (Time::RealNow() < nextEnvironmentCheck) return;
    nextEnvironmentCheck = Time::RealNow() + settings->EnvironmentPollInterval;
    RefreshEnvironment(false);
}

void RoomAcousticsManager::SetUserEnabled(bool value) {
    if (Instance) Instance->SetEnabled(value);
}

void RoomAcousticsManager::SetEnabled(bool value) {
    if (value == userEnabled) return;
    userEnabled = value;
    // Forced for the same reason as in Start: outside any room the profile is Dry with the switch
    // on or off, yet the sources must be set anew.
    RefreshEnvironment(true);
}

void RoomAcousticsManager::SetExteriorOpening(float value) {
    value = Clamp01(value);
    // The opening affects only muffled sources, so room and zone are left as they are. The early
    // return spares a pass over all sources when a caller repeats the same value.
    if (Approximately(value, exteriorOpening)) return;
    exteriorOpening = value;
    ApplyAll();
}

// --- Where the captain stands

void RoomAcousticsManager::RefreshEnvironment(bool force) {
    Ref<Room> room = FindRoom();
    RoomAcousticsProfile profile = ProfileOf(room);
    if (!force && room == currentRoom && profile == currentProfile) return;
    // Both must be stored before the two calls below, which read them.
    currentRoom = room;
    currentProfile = profile;
    ApplyZone();
    ApplyAll();
}

Ref<Room> RoomAcousticsManager::FindRoom() const {
    Ref<MyFunction> blackboard = GameMenager::instance ? GameMenager::instance->MyFunctionSkr : nullptr;
    // The captain decides, even if the listener is elsewhere. Only without a captain does the
    // listener's place count.
    if (blackboard && blackboard->Player) return RoomAt(blackboard->Player->Position());
    return listener ? RoomAt(listener->object->Position()) : nullptr;
}

Ref<Room> RoomAcousticsManager::RoomAt(Vector3 point) {
    Ref<ShipRooms> ship = MyShip_Manager::instance ? MyShip_Manager::instance->SO_ShipRooms : nullptr;
    if (!ship) return nullptr;
    for (const Ref<Room>& room : ship->AllRoomsStatku) {
        if (!room || !room->RoomBoundry) continue;
        Bounds bounds = room->RoomBoundry->WorldBounds();
        // The point takes the depth of the bounds, so only x and y decide. Where rooms overlap,
        // the first in the list wins.
        if (bounds.Contains({point.x, point.y, bounds.center.z})) return room;
    }
    return nullptr;
}

RoomAcousticsProfile RoomAcousticsManager::ProfileOf(Ref<Room> room) const {
    // The order matters: the switch beats everything, then a profile set by hand on the room, then
    // a hangar, and only then the size.
    if (!userEnabled || !room) return RoomAcousticsProfile::Dry;
    if (room->AcousticsProfile != RoomAcousticsProfile::Automatic) return room->AcousticsProfile;
    if (HasHangar(*room->object)) return RoomAcousticsProfile::Hangar;
    auto width = static_cast<float>(std::abs(room->Width)), height = static_cast<float>(std::abs(room->Height));
    float area = width * height;
    // Either limit is enough. With limits of, say, 100 for the area and 15 for a side, a corridor
    // of 20 by 3 is large by its length, though its area is only 60.
    if (area >= settings->LargeRoomMinArea || std::max(width, height) >= settings->LargeRoomMinDimension) {
        return RoomAcousticsProfile::LargeRoom;
    }
    return area >= settings->SmallRoomMinArea ? RoomAcousticsProfile::SmallRoom : RoomAcousticsProfile::Dry;
}

void RoomAcousticsManager::ApplyZone() {
    const RoomReverbProfile* reverb = settings->GetProfile(currentProfile);
    // A missing or disabled profile switches the zone off, and its values are then not copied.
    bool answers = userEnabled && currentRoom && reverb && reverb->Enabled;
    if (answers) reverb->ApplyTo(*reverbZone);
    reverbZone->SetEnabled(answers);
}

// --- Sources

void RoomAcousticsManager::PrepareSource(Ref<SoundSource> source, Vector3 worldPosition, RoomAcousticsSoundType soundType) {
    if (!source) return;
    SourceState& state = sources[source.Id()];
    // The originals are taken only at the first meeting. Later the source carries values set by
    // Apply, and storing those would lose what it was like before.
    if (!state.Source) {
        state.Source = source;
        state.LowPass = source->object->Get<LowPassFilter>();
        state.HadLowPass = static_cast<bool>(state.LowPass);
        state.OriginalBypassReverbZones = source->bypassReverb;
        state.OriginalReverbZoneMix = source->reverbMix;
        if (state.LowPass) {
            state.OriginalLowPassEnabled = state.LowPass->Enabled();
            state.OriginalLowPassCutoff = state.LowPass->cutoff;
        }
    }
    state.RequestedType = soundType;
    state.WorldPosition = worldPosition;
    // Read before Apply, which may lower the volume of the source.
    state.DryVolume = source->volume;
    Apply(state);
}

bool RoomAcousticsManager::SetDryVolume(Ref<SoundSource> source, float volume) {
    auto known = sources.find(source.Id());
    if (known == sources.end()) return false;
    known->second.DryVolume = volume;
    Apply(known->second);
    return true;
}

void RoomAcousticsManager::Apply(SourceState& state) {
    SoundSource& source = *state.Source;
    // Starts from the dry volume each time; otherwise a source muffled twice would grow quieter
    // with each pass.
    source.volume = state.DryVolume;
    if (!userEnabled) {
        source.bypassReverb = state.OriginalBypassReverbZones;
        source.reverbMix = state.OriginalReverbZoneMix;
        return ReleaseFilter(state);
    }
    RoomAcousticsSoundType type = state.RequestedType;
    if (type == RoomAcousticsSoundType::Auto) {
        // While the captain is in no room, everything counts as inside and nothing is muffled. A
        // source with almost no positional share is taken for interface sound, wherever it is.
        bool inside = !currentRoom || RoomAt(state.WorldPosition);
        type = source.positional <= 0.01f ? RoomAcousticsSoundType::Interface
               : inside                   ? RoomAcousticsSoundType::Interior
                                          : RoomAcousticsSoundType::Exterior;
    }
    // A sound explicitly marked as exterior is muffled only while the captain is in a room;
    // otherwise it is treated as dry below.
    if (type == RoomAcousticsSoundType::Exterior && currentRoom) return Muffle(state);

    ReleaseFilter(state);
    const RoomReverbProfile* reverb = settings->GetProfile(currentProfile);
    bool answered = type != RoomAcousticsSoundType::Interface && currentRoom && reverb && reverb->Enabled;
    source.bypassReverb = !answered;
    source.reverbMix = answered ? reverb->SourceReverbMix : 0;
}

// From outside, through the hull.
void RoomAcousticsManager::Muffle(SourceState& state) {
    const ExteriorSoundProfile& outside = settings->Exterior;
    if (!state.LowPass) state.LowPass = state.Source->object->Add<LowPassFilter>();
    state.LowPass->SetEnabled(true);
    state.LowPass->cutoff = Lerp(outside.ClosedCutoffFrequency, outside.OpenCutoffFrequency, exteriorOpening);
    // With multipliers of, say, 0.2 closed and 1 open, a half-open hull gives 0.6, so a dry volume
    // of 0.5 becomes 0.3.
    state.Source->volume = state.DryVolume * Lerp(outside.ClosedVolumeMultiplier, outside.OpenVolumeMultiplier, exteriorOpening);
    state.Source->bypassReverb = false;
    state.Source->reverbMix = outside.RoomReverbMix;
}

void RoomAcousticsManager::ReleaseFilter(SourceState& state) {
    if (!state.LowPass) return;
    // A filter the source brought along gets its own cutoff and state back. One added by Muffle is
    // only switched off and stays for the next time.
    if (state.HadLowPass) state.LowPass->cutoff = state.OriginalLowPassCutoff;
    state.LowPass->SetEnabled(state.HadLowPass && state.OriginalLowPassEnabled);
}

void RoomAcousticsManager::ApplyAll() {
    // Sources that are gone must leave first, because Apply dereferences Source without a check.
    std::erase_if(sources, [](const auto& entry) { return !entry.second.Source; });
    for (auto& [id, state] : sources) Apply(state);
}
