/*
 * Carries what the settings dialog asks and changes to the running game or to the device's
 * settings. Game matters go through the singletons DataCr, GameMenager, GameResetManager and
 * ControlSystemManager, the rest through the static GameSettingsService; the singletons are looked
 * up anew at each call, so no game state is held here. Callers reach all this through
 * SettingsDialogData::Current. SendDataToCloud and ResetGameDataAsync use the game's objects
 * without a test, so HasGameData or CanResetGame has to be asked before them.
 */
#include "game/ui/settings/SettingsDialogData.h"

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/GameResetManager.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"

using Service = GameSettingsService;

// Holds on to the one manager it was made with, even if ControlSystemManager::Instance changes
// later. WrapControls makes it for a manager that is there, and apart from StopListening the
// methods use it without a test.
class SettingsDialogData::ProductionControls : public ISettingsControls {
public:
    explicit ProductionControls(Ref<ControlSystemManager> manager) : manager(manager) {}

    ControlType ActiveControlType() const override { return manager->ActiveControlType; }
    bool IsPhysicalJoystickV2Pairing() const override { return manager->IsPhysicalJoystickV2Pairing; }
    std::vector<ControlType> GetAvailableControlTypes() const override { return manager->GetAvailableControlTypes(); }
    bool CanActivateControlTypeNow(ControlType type) const override { return manager->CanActivateControlTypeNow(type); }
    void SwitchSterowanie(ControlType type) override { manager->SwitchSterowanie(type); }
    void RequestPhysicalJoystickV2Selection() override { manager->RequestPhysicalJoystickV2Selection(); }
    void CancelPhysicalJoystickV2Pairing() override { manager->CancelPhysicalJoystickV2Pairing(); }
    // The event hands over the new list, but the listener here takes no argument, so it has to
    // call GetAvailableControlTypes again. The token is the event's own and goes back to
    // StopListening.
    uint64_t WhenAvailableControlTypesChange(std::function<void()> call) override {
        return manager->OnAvailableControlTypesChanged.Add([call](const std::vector<ControlType>&) { call(); });
    }
    void StopListening(uint64_t token) override {
        // An empty manager leaves nothing to unsubscribe from, so the call then does nothing.
        if (manager) manager->OnAvailableControlTypesChanged.Remove(token);
    }

private:
    Ref<ControlSystemManager> manager;
};

class SettingsDialogData::Production : public ISettingsDialogData {
public:
    bool HasGameData() const override { return DataCr::instance.Alive(); }
    bool CanResetGame() const override { return HasGameData() && GameMenager::instance; }
    // With no game running there is nothing to lose, and the answer is true, so leaving isn't
    // blocked. Otherwise the answer is read right after SaveZmienne and so speaks of this save. A
    // stop request counts only before the work begins.
    Task<bool> SaveGameAsync(std::stop_token cancellation) override {
        if (cancellation.stop_requested()) throw OperationCancelled();
        if (!HasGameData()) co_return true;
        DataCr::instance->SaveZmienne(true);
        co_return DataCr::instance->LastLocalSaveSucceeded();
    }
    void SendDataToCloud() override { DataCr::instance->SendDataToCloud(); }
    // The order matters: SaveZmienne follows RestujDane, so what gets written is the state after
    // the reset and not the one before. The stop request is looked at once, before the first step;
    // from then on all four steps run, and no half-done reset is left by a cancellation.
    Task<> ResetGameDataAsync(std::stop_token cancellation) override {
        if (cancellation.stop_requested()) throw OperationCancelled();
        DataCr::instance->RestujDane();
        DataCr::instance->SaveZmienne(false);
        DataCr::instance->SkasujCloudDate();
        GameMenager::instance->ResetujGreWymazWszystkieDane();
        // The one coroutine keyword in this method; without it the body would be a plain function
        // that returns no Task.
        co_return;
    }
    void RestartGame() override {
        if (GameResetManager::Instance()) GameResetManager::Instance()->ResetGame();
    }
    void ReturnToMainMenu() override { Scenes::Load(GameLaunchFlow::MainMenuSceneName); }
    // Makes a new wrapper at each call. Tokens come from the manager's event, so one taken through
    // one wrapper can be given back through another of the same manager.
    std::shared_ptr<ISettingsControls> Controls() override { return WrapControls(ControlSystemManager::Instance); }

    float ScreenRelativeDragSensitivity() const override { return Service::ScreenRelativeDragSensitivity(); }
    float GetAirMomentum(ControlType type) const override { return Service::GetAirMomentum(type); }
    void SetScreenRelativeDragSensitivity(float value) override { Service::SetScreenRelativeDragSensitivity(value); }
    void SetAirMomentum(ControlType type, float value) override { Service::SetAirMomentum(type, value); }
    void SetPreferredControlType(ControlType type) override { Service::ChooseControlType(type); }
    float MusicVolume() const override { return Service::MusicVolume(); }
    float SfxVolume() const override { return Service::SfxVolume(); }
    bool VibrationEnabled() const override { return Service::VibrationEnabled(); }
    bool VoiceReactionsEnabled() const override { return Service::VoiceReactionsEnabled(); }
    bool CameraShakeEnabled() const override { return Service::CameraShakeEnabled(); }
    bool RoomAcousticsEnabled() const override { return Service::RoomAcousticsEnabled(); }
    void SetMusicVolume(float value) override { Service::SetMusicVolume(value); }
    void SetSfxVolume(float value) override { Service::SetSfxVolume(value); }
    void SetVibrationEnabled(bool on) override { Service::SetVibrationEnabled(on); }
    void SetVoiceReactionsEnabled(bool on) override { Service::SetVoiceReactionsEnabled(on); }
    void SetCameraShakeEnabled(bool on) override { Service::SetCameraShakeEnabled(on); }
    void SetRoomAcousticsEnabled(bool on) override { Service::SetRoomAcousticsEnabled(on); }
    void SetLanguageCode(const std::string& code) override { Service::SetLanguageCode(code); }
    void MigrateLegacyIfNeeded() override { Service::MigrateLegacyIfNeeded(); }
    void Save() override { Service::Save(); }
};

// Defined here because Production is complete only in this file; the header merely names it.
SettingsDialogData::Production SettingsDialogData::production;
ISettingsDialogData* SettingsDialogData::Current = &production;

// No manager gives an empty pointer and not a wrapper around nothing, so callers test the result
// once.
std::shared_ptr<ISettingsControls> SettingsDialogData::WrapControls(Ref<ControlSystemManager> manager) {
    return manager ? std::make_shared<ProductionControls>(manager) : nullptr;
}
