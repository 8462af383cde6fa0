#pragma once

#include <functional>
#include <string>

#include "engine/data/Shared.h"
#include "engine/time/Task.h"
#include "game/dialogs/data/DialogRequest.h"
#include "game/save/SaveSlotService.h"

struct PlayerData;

// What happens when the player takes or deletes a save slot. No saved game is ever overwritten: whatever can't be read
// stays, and a message says so.
class SaveSlotMenuController {
public:
    // What it knows of the cloud comes from the caller. Any of these may be missing: then nobody is signed in, and there
    // are no copies.
    SaveSlotMenuController(std::string gameplayBootstrapScene, std::function<Shared<PlayerData>(int)> getCloudData,
                           std::function<bool(int)> hasCloudValue, std::function<std::string(int)> getCloudReadError,
                           std::function<bool(int)> isCloudReadCompleted, std::function<bool()> isGoogleAuthenticated,
                           std::function<void()> requestGoogleAuthentication, std::function<void(int)> forgetCloudData,
                           std::function<void()> refreshView);

    Task<> SelectSlotAsync(int slotIndex);      // continues the game in it, or starts one
    Task<> DeleteSlotAsync(int slotIndex);      // asks first
    Task<> RetryPendingCloudDeletionsAsync();   // after signing in

    // The slot of the time when there was only one: where players have a games service, its copy must be seen first.
    static bool CanTryCloudOnlySlot(int slotIndex) { return slotIndex == SaveSlotService::LegacySlotIndex; }

private:
    Task<> ContinueAsync(SaveSlotInfo local, Shared<PlayerData> copy, bool cloudValuePresent);
    Task<> ContinueCloudOnlySaveAsync(SaveSlotInfo local, Shared<PlayerData> copy);
    Task<> StartNewGameAsync(SaveSlotInfo local, bool cloudValuePresent);
    void StartGame(int slotIndex);
    Task<bool> TryDeleteCloudSnapshotAsync(int slotIndex);
    void FinishCloudDeletion(int slotIndex);
    bool MayHaveCopy(int slotIndex) const;
    Shared<DialogRequest> BuildDeleteDialog(int slotIndex) const;
    static Shared<DialogRequest> BuildLegacyDeleteDialog(int slotIndex);   // where the presentation has no page for it

    Shared<PlayerData> GetCloudData(int slotIndex) const { return _getCloudData ? _getCloudData(slotIndex) : nullptr; }
    bool HasCloudValue(int slotIndex, const Shared<PlayerData>& copy) const {
        return copy || (_hasCloudValue && _hasCloudValue(slotIndex));
    }
    std::string CloudReadError(int slotIndex) const { return _getCloudReadError ? _getCloudReadError(slotIndex) : ""; }
    bool IsCloudReadCompleted(int slotIndex) const { return !_isCloudReadCompleted || _isCloudReadCompleted(slotIndex); }
    bool IsGoogleAuthenticated() const { return _isGoogleAuthenticated && _isGoogleAuthenticated(); }
    void RequestGoogleAuthentication() const;
    void RefreshView() const;

    std::string _gameplayBootstrapScene;
    std::function<Shared<PlayerData>(int)> _getCloudData;
    std::function<bool(int)> _hasCloudValue;
    std::function<std::string(int)> _getCloudReadError;
    std::function<bool(int)> _isCloudReadCompleted;
    std::function<bool()> _isGoogleAuthenticated;
    std::function<void()> _requestGoogleAuthentication;
    std::function<void(int)> _forgetCloudData;
    std::function<void()> _refreshView;
    bool _selectionInProgress = false;
};
