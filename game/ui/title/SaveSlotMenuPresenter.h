#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "game/save/SaveSlotService.h"

struct PlayerData;

// What the card of a save slot says.
struct SaveSlotPresentation {
    std::string Title, Subtitle;
    bool Interactable = true;
};

class SaveSlotMenuPresenter {
public:
    // cloudValuePresent: the cloud holds something for the slot, also when it couldn't be read.
    static SaveSlotPresentation Create(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData, bool cloudValuePresent, bool checkingCloud);

private:
    static std::string OccupiedState(const SaveSlotInfo& localSlot, bool hasCloudSave);
    static std::string CreateProgressSubtitle(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData);
};
