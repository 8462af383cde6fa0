#pragma once

#include <functional>
#include <string>

#include "engine/data/Shared.h"
#include "engine/time/Task.h"
#include "game/save/SaveSlotService.h"

class GooglePlaySaveSlotReader;
struct PlayerData;

// What happens when the player takes or deletes a save slot. No saved game is ever overwritten: whatever can't be read
// stays, and a message says so.
class SaveSlotMenuController {
public:
    SaveSlotMenuController(std::string gameplayBootstrapScene, GooglePlaySaveSlotReader& cloud, std::function<void()> refreshView)
        : _gameplayBootstrapScene(std::move(gameplayBootstrapScene)), cloud(cloud), _refreshView(std::move(refreshView)) {}

    Task<> SelectSlotAsync(int slotIndex);            // continues the game in it, or starts one
    Task<> DeleteSlotAsync(int slotIndex);            // asks first
    Task<> RetryPendingCloudDeletionsAsync();         // after signing in

private:
    Task<> ContinueAsync(SaveSlotInfo local);
    Task<> ContinueCloudOnlySaveAsync(SaveSlotInfo local, Shared<PlayerData> copy);
    Task<> StartNewGameAsync(SaveSlotInfo local);
    Task<> StartGame(int slotIndex);
    Task<bool> TryDeleteCloudSnapshotAsync(int slotIndex);
    Task<bool> Say(std::string title, std::string message, int slotIndex = 0);
    bool HasCloudValue(int slotIndex) const;

    std::string _gameplayBootstrapScene;
    GooglePlaySaveSlotReader& cloud;
    std::function<void()> _refreshView;
    bool _selectionInProgress = false;
};
