/*
 * Hands the numbers of a reverb profile to a reverb zone, and finds the profile for a kind of
 * room.
 */
#include "game/sound/RoomAcousticsSettings.h"

#include "engine/audio/ReverbZone.h"
#include "engine/object/Describe.h"

DESCRIBE(RoomReverbProfile, Enabled, SourceReverbMix, Room, RoomHF, RoomLF, DecayTime, DecayHFRatio, Reflections, ReflectionsDelay,
         Reverb, ReverbDelay, HFReference, LFReference, Diffusion, Density)
DESCRIBE(ExteriorSoundProfile, ClosedCutoffFrequency, OpenCutoffFrequency, ClosedVolumeMultiplier, OpenVolumeMultiplier, RoomReverbMix)
DESCRIBE(RoomAcousticsSettings, EnvironmentPollInterval, SmallRoomMinArea, LargeRoomMinArea, LargeRoomMinDimension, SmallRoom,
         LargeRoom, Hangar, Exterior)

void RoomReverbProfile::ApplyTo(ReverbZone& zone) const {
    // The values go by position, so their order has to stay that of the zone's settings. Enabled
    // and SourceReverbMix aren't passed on here.
    zone.settings = {Room, RoomHF, RoomLF, DecayTime, DecayHFRatio, Reflections, ReflectionsDelay, Reverb, ReverbDelay,
                     HFReference, LFReference, Diffusion, Density};
}

const RoomReverbProfile* RoomAcousticsSettings::GetProfile(RoomAcousticsProfile profile) const {
    switch (profile) {
        case RoomAcousticsProfile::SmallRoom: return &SmallRoom;
        case RoomAcousticsProfile::LargeRoom: return &LargeRoom;
        case RoomAcousticsProfile::Hangar: return &Hangar;
        // Automatic ends here just as Dry does: this method doesn't look at a room's size, and
        // callers must be ready for null.
        default: return nullptr;
    }
}
