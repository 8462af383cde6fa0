/*
 * Reads the cloud copies of the saved games slot by slot and keeps the results for the slot
 * screen. RefreshAll is spread over many frames: it asks the service for one slot, waits for
 * bytes, an error or the deadline, has Deserialize turn bytes into player data, and reports before
 * going on. A run remembers the number it drew from _readGeneration, so a newer run or
 * CancelPendingReads makes it end without writing its late answer. Slots that are forgotten or
 * wait for deletion answer as if the cloud held nothing.
 */
#include "game/ui/title/GooglePlaySaveSlotReader.h"

#include "engine/data/Log.h"
#include "engine/object/Record.h"
#include "engine/time/Time.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/records/PlayerData.h"

void GooglePlaySaveSlotReader::SetAuthentication(bool authenticated) {
    // The first answer passes even if it is false, like the starting value; otherwise the slots of
    // a player who isn't signed in would stay uncompleted.
    if (std::exchange(_authenticationKnown, true) && authenticated == IsAuthenticated) return;
    IsAuthenticated = authenticated;
    slots = {};
    if (authenticated) return;
    CancelPendingReads();
    _suppressedDeletedSlots.clear();
    for (Slot& slot : slots) slot.completed = true;   // there is nothing to wait for
}

bool GooglePlaySaveSlotReader::Hidden(int slotIndex) const {
    return !IsValidIndex(slotIndex) || SaveSlotService::IsCloudDeletionPending(slotIndex) || _suppressedDeletedSlots.contains(slotIndex);
}

Shared<PlayerData> GooglePlaySaveSlotReader::GetCloudData(int slotIndex) const {
    return Hidden(slotIndex) ? nullptr : slots[Index(slotIndex)].data;
}
bool GooglePlaySaveSlotReader::HasCloudValue(int slotIndex) const { return !Hidden(slotIndex) && slots[Index(slotIndex)].present; }
std::string GooglePlaySaveSlotReader::GetReadError(int slotIndex) const { return Hidden(slotIndex) ? "" : slots[Index(slotIndex)].error; }

void GooglePlaySaveSlotReader::ForgetSlot(int slotIndex) {
    if (!IsValidIndex(slotIndex)) return;
    // Counts as read and empty. The index in the set also keeps a later RefreshAll from bringing
    // the copy back, until a sign-out clears the set.
    slots[Index(slotIndex)] = {.completed = true};
    _suppressedDeletedSlots.insert(slotIndex);
}

Routine GooglePlaySaveSlotReader::RefreshAll(std::function<void()> onSlotStateChanged) {
    int generation = ++_readGeneration;
    auto changed = [&] {
        if (onSlotStateChanged) onSlotStateChanged();
    };
    slots = {};
    changed();
    struct Answer {
        bool finished = false;
        std::string bytes, error;
    };
    for (int slot = 0; slot < SaveSlotService::SlotCount; ++slot) {
        if (generation != _readGeneration) co_return;
        if (Hidden(slot)) {
            slots[Index(slot)] = {.completed = true};
            changed();
            continue;
        }
        auto answer = std::make_shared<Answer>();   // one that comes too late finds nobody
        if (MyGooglePlayServices::instance) {
            MyGooglePlayServices::instance->LoadSnapshotBytes(
                SaveSlotService::GetGooglePlaySnapshotName(slot),
                [answer](const std::string& bytes) {
                    *answer = {true, bytes, ""};
                },
                [answer](const std::string& error) {
                    *answer = {true, "", IsBlank(error) ? "The read failed." : error};
                });
        } else {
            *answer = {true, "", "Google Play services are unavailable."};
        }
        // Counted anew for each slot: at 12 seconds, three silent slots hold the run for about 36.
        double deadline = Time::RealNow() + ReadTimeoutSeconds;
        while (!answer->finished && generation == _readGeneration && Time::RealNow() < deadline) co_await NextFrame();
        if (generation != _readGeneration) co_return;
        std::string error = answer->finished ? answer->error : "Google Play cloud read timed out.";
        // Without bytes the error of the read passes through unchanged. Bytes that can't be parsed
        // give a slot that is present, has no data and tells why.
        Shared<PlayerData> data = Deserialize(answer->bytes, error);
        if (!error.empty()) Log::Warning("Google Play slot " + std::to_string(slot + 1) + ": " + error);
        slots[Index(slot)] = {true, !answer->bytes.empty(), data, error};
        changed();
    }
}

Shared<PlayerData> GooglePlaySaveSlotReader::Deserialize(const std::string& snapshotBytes, std::string& error) {
    if (snapshotBytes.empty()) return nullptr;
    try {
        if (auto data = FromJson<PlayerData>(snapshotBytes, "cloud save")) {
            data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
            return data;
        }
        error = "Cloud snapshot contains no player data.";
    } catch (const std::exception& problem) {
        error = std::string("Cloud snapshot JSON is invalid: ") + problem.what();
    }
    return nullptr;
}
