#pragma once

#include <string>

#include "engine/object/Event.h"
#include "game/common/ControlType.h"

// The device's settings, the same for all saved games. They load at first use; setters keep a value, Save makes it last.
class GameSettingsService {
public:
    static constexpr int CurrentVersion = 1;
    static constexpr float MinScreenRelativeDragSensitivity = 0.75f, MaxScreenRelativeDragSensitivity = 1.5f;
    static constexpr float DefaultScreenRelativeDragSensitivity = 1.5f;
    static constexpr float MinAirMomentum = 0, MaxAirMomentum = 1;
    static constexpr float DefaultKeyboardPhysicalAirMomentum = 0.5f, DefaultVirtualJoystickAirMomentum = 0.2f;

    // The mixer and the room acoustics follow these.
    static inline Event<> VolumesChanged;
    static inline Event<bool> RoomAcousticsChanged;

    static float MusicVolume();   // 0.001 to 1, like the next
    static float SfxVolume();
    static bool VibrationEnabled();
    static bool VoiceReactionsEnabled();
    static bool CameraShakeEnabled();
    static bool RoomAcousticsEnabled();
    static bool AllowPhysicalJoystickOnMobile();
    static float ScreenRelativeDragSensitivity();
    static std::string LanguageCode();   // empty: never chosen
    static bool HasPreferredControlType();
    static int PreferredControlType();   // 0 when there is none
    static bool ControlTypeChosen();     // by the player himself; until then the device in his hands decides
    static float GetAirMomentum(ControlType controlType);

    static void SetMusicVolume(float value);
    static void SetSfxVolume(float value);
    static void SetVibrationEnabled(bool value);
    static void SetVoiceReactionsEnabled(bool value);
    static void SetCameraShakeEnabled(bool value);
    static void SetRoomAcousticsEnabled(bool value);
    static void SetAllowPhysicalJoystickOnMobile(bool value);
    static void SetScreenRelativeDragSensitivity(float value);
    static void SetLanguageCode(const std::string& value);
    static void SetPreferredControlType(ControlType value);
    static void ChooseControlType(ControlType value);
    static void SetAirMomentum(ControlType controlType, float value);

    static void EnsureLoaded();
    static void Save();
    static void MigrateLegacyIfNeeded();   // once a device: takes over what older saved games hold
    static void ApplyAudioAndHaptics();    // tells the listeners of VolumesChanged
    static void SyncToLegacyData();        // copies the settings into the saved game, for those who read them there
};
