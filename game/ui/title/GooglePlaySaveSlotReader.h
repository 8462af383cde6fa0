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

    // What is known of a slot's copy. Only None may ever be overwritten unseen.
    enum class CloudCopy { Unknown, None, Unreadable, Readable };

    bool IsAuthenticated = false;   // as last told

    void SetAuthentication(bool authenticated);
    Routine RefreshAll(std::function<void()> onSlotStateChanged);   // told after each slot
    void CancelPendingReads() { ++_readGeneration; }
    void ForgetSlot(int slotIndex);              // its copy was deleted

    CloudCopy State(int slotIndex) const;
    Shared<PlayerData> GetCloudData(int slotIndex) const;   // none unless it is readable
    bool IsReadCompleted(int slotIndex) const { return SaveSlotService::IsValidSlot(slotIndex) && slots[Index(slotIndex)].completed; }
    bool IsReadPending(int slotIndex) const { return IsAuthenticated && SaveSlotService::IsValidSlot(slotIndex) && !IsReadCompleted(slotIndex); }

private:
    struct Slot {
        CloudCopy copy = CloudCopy::Unknown;
        Shared<PlayerData> data;
        bool completed = false;
    };
    static size_t Index(int slot) { return static_cast<size_t>(slot); }
    bool Hidden(int slotIndex) const;            // deleted, or about to be
    static Slot Decode(const std::string& bytes, std::string& error);

    std::array<Slot, SaveSlotService::SlotCount> slots;
    std::set<int> _suppressedDeletedSlots;
    int _readGeneration = 0;
    bool _authenticationKnown = false;
};
