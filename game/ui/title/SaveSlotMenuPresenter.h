#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "game/save/SaveSlotService.h"

struct PlayerData;

// What the card of a save slot says.
struct SaveSlotPresentation {
    std::string Title, Subtitle;
    std::string Icon;   // the slot's number
    bool Interactable = true;
};

class SaveSlotMenuPresenter {
public:
    // cloudValuePresent: the cloud holds something for the slot, also when it can't be read. canTryCloudSave: a card with
    // nothing but an unreadable copy can be tapped.
    static SaveSlotPresentation Create(int slotIndex, const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData,
                                       bool cloudValuePresent, bool checkingCloud, bool canTryCloudSave, const std::string& emptyTitle,
                                       const std::string& emptySubtitle);
    static std::string CreateOccupiedTitle(int slotIndex, const SaveSlotInfo& localSlot, bool hasCloudSave);
    static std::string CreateProgressSubtitle(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData);
};

// How a saved game and its copy in the cloud differ.
class SaveSlotConflictPolicy {
public:
    static bool RequiresChoice(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData);   // one is newer
    static bool PayloadMatchesIgnoringRevision(const Shared<PlayerData>& localData, const Shared<PlayerData>& cloudData);
};
