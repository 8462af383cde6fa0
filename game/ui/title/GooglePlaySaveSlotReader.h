#pragma once

#include <array>
#include <functional>
#include <set>
#include <string>

#include "engine/data/Shared.h"
#include "engine/time/Routine.h"
#include "game/save/SaveSlotService.h"

struct PlayerData;

// Fetches the cloud copies of the saved games for the slot screen, one after the other.
class GooglePlaySaveSlotReader {
public:
    static constexpr float ReadTimeoutSeconds = 12;   // real time, for each slot

    bool IsAuthenticated = false;   // as last told

    void SetAuthentication(bool authenticated);
    Routine RefreshAll(std::function<void()> onSlotStateChanged);   // told after each slot
    void CancelPendingReads() { ++_readGeneration; }
    void ForgetSlot(int slotIndex);   // its copy was deleted

    Shared<PlayerData> GetCloudData(int slotIndex) const;   // none unless it could be read
    bool HasCloudValue(int slotIndex) const;                // there is a copy, readable or not
    std::string GetReadError(int slotIndex) const;          // why it isn't known, or can't be read; empty otherwise
    bool IsReadCompleted(int slotIndex) const { return IsValidIndex(slotIndex) && slots[Index(slotIndex)].completed; }
    bool IsReadPending(int slotIndex) const { return IsAuthenticated && IsValidIndex(slotIndex) && !IsReadCompleted(slotIndex); }
    static bool IsValidIndex(int slotIndex) { return SaveSlotService::IsValidSlot(slotIndex); }

    // None without bytes, and then `error` stays as it is.
    static Shared<PlayerData> Deserialize(const std::string& snapshotBytes, std::string& error);

private:
    struct Slot {
        bool completed = false;
        bool present = false;      // there are bytes
        Shared<PlayerData> data;   // what they hold, when they can be read
        std::string error;
    };
    static size_t Index(int slot) { return static_cast<size_t>(slot); }
    bool Hidden(int slotIndex) const;   // deleted, or about to be

    std::array<Slot, SaveSlotService::SlotCount> slots;
    std::set<int> _suppressedDeletedSlots;
    int _readGeneration = 0;
    bool _authenticationKnown = false;
};
