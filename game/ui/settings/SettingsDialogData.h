#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Ref.h"
#include "engine/time/Task.h"
#include "game/common/ControlType.h"

class ControlSystemManager;

// What the settings read and change, seen through two small interfaces: the game behind them can be another one.

class ISettingsControls {
public:
    virtual ~ISettingsControls() = default;
    virtual ControlType ActiveControlType() const = 0;
    virtual bool IsPhysicalJoystickV2Pairing() const = 0;
    virtual std::vector<ControlType> GetAvailableControlTypes() const = 0;
    virtual bool CanActivateControlTypeNow(ControlType type) const = 0;
    virtual void SwitchSterowanie(ControlType type) = 0;
    virtual void RequestPhysicalJoystickV2Selection() = 0;
    virtual void CancelPhysicalJoystickV2Pairing() = 0;
    virtual uint64_t WhenAvailableControlTypesChange(std::function<void()> call) = 0;   // a token to stop it
    virtual void StopListening(uint64_t token) = 0;
};

class ISettingsDialogData {
public:
    virtual ~ISettingsDialogData() = default;
    virtual bool HasGameData() const = 0;    // a game runs
    virtual bool CanResetGame() const = 0;
    virtual Task<bool> SaveGameAsync(std::stop_token cancellation) = 0;   // true: it lies on the disk
    virtual void SendDataToCloud() = 0;
    virtual Task<> ResetGameDataAsync(std::stop_token cancellation) = 0;
    virtual void RestartGame() = 0;          // after a reset
    virtual void ReturnToMainMenu() = 0;
    virtual std::shared_ptr<ISettingsControls> Controls() = 0;   // none before a game has started

    virtual float ScreenRelativeDragSensitivity() const = 0;
    virtual float GetAirMomentum(ControlType type) const = 0;
    virtual void SetScreenRelativeDragSensitivity(float value) = 0;
    virtual void SetAirMomentum(ControlType type, float value) = 0;
    virtual void SetPreferredControlType(ControlType type) = 0;
    virtual float MusicVolume() const = 0;
    virtual float SfxVolume() const = 0;
    virtual bool VibrationEnabled() const = 0;
    virtual bool VoiceReactionsEnabled() const = 0;
    virtual bool CameraShakeEnabled() const = 0;
    virtual bool RoomAcousticsEnabled() const = 0;
    virtual void SetMusicVolume(float value) = 0;
    virtual void SetSfxVolume(float value) = 0;
    virtual void SetVibrationEnabled(bool on) = 0;
    virtual void SetVoiceReactionsEnabled(bool on) = 0;
    virtual void SetCameraShakeEnabled(bool on) = 0;
    virtual void SetRoomAcousticsEnabled(bool on) = 0;
    virtual void SetLanguageCode(const std::string& code) = 0;
    virtual void MigrateLegacyIfNeeded() = 0;
    virtual void Save() = 0;                 // the device's settings
};

class SettingsDialogData {
public:
    static ISettingsDialogData* Current;     // the real game, unless somebody puts another in
    static std::shared_ptr<ISettingsControls> WrapControls(Ref<ControlSystemManager> manager);   // none without one

private:
    class Production;
    class ProductionControls;
    static Production production;
};
