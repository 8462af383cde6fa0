#pragma once

#include "engine/object/Asset.h"
#include "game/sound/RoomAcousticsProfile.h"

class ReverbZone;

// How a kind of room answers. Levels in millibels, times in seconds, shares in percent.
struct RoomReverbProfile {
    bool Enabled = true;
    float SourceReverbMix = 0.5f;   // how much of a sound the room hears
    int Room = -800, RoomHF = -900, RoomLF = -100;
    float DecayTime = 1, DecayHFRatio = 0.6f;
    int Reflections = -700;
    float ReflectionsDelay = 0.015f;
    int Reverb = -500;
    float ReverbDelay = 0.02f;
    float HFReference = 5000, LFReference = 250;   // Hz
    float Diffusion = 80, Density = 80;

    void ApplyTo(ReverbZone& zone) const;
};

// Sounds from outside the ship, heard inside it; "open" is the ship with a hole in its hull.
struct ExteriorSoundProfile {
    float ClosedCutoffFrequency = 1100, OpenCutoffFrequency = 9000;   // Hz
    float ClosedVolumeMultiplier = 0.38f, OpenVolumeMultiplier = 0.82f;
    float RoomReverbMix = 0.28f;
};

class RoomAcousticsSettings : public Asset {
public:
    float EnvironmentPollInterval = 0.25f;   // s between two looks at where the captain stands
    float SmallRoomMinArea = 68, LargeRoomMinArea = 110, LargeRoomMinDimension = 16;   // cells; smaller rooms are dry
    RoomReverbProfile SmallRoom{true, 0.22f, -1100, -700, -100, 0.55f, 0.55f, -1000, 0.008f, -850, 0.012f, 5000, 250, 75, 70};
    RoomReverbProfile LargeRoom{true, 0.52f, -750, -1000, -100, 1.15f, 0.58f, -600, 0.016f, -400, 0.025f, 5000, 250, 82, 85};
    RoomReverbProfile Hangar{true, 0.72f, -550, -1250, 0, 1.8f, 0.52f, -350, 0.022f, -180, 0.035f, 5000, 250, 88, 92};
    ExteriorSoundProfile Exterior;

    const RoomReverbProfile* GetProfile(RoomAcousticsProfile profile) const;   // none for dry rooms
};
