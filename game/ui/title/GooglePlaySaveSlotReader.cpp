#include "game/ui/title/GooglePlaySaveSlotReader.h"

#include "engine/data/Log.h"
#include "engine/object/Record.h"
#include "engine/time/Time.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/save/PlayerData.h"

void GooglePlaySaveSlotReader::SetAuthentication(bool authenticated) {
    if (std::exchange(_authenticationKnown, true) && authenticated == IsAuthenticated) return;
    IsAuthenticated = authenticated;
    slots = {};
    if (authenticated) return;
    CancelPendingReads();
    _suppressedDeletedSlots.clear();
    for (Slot& slot : slots) slot.completed = true;   // there is nothing to wait for
}

bool GooglePlaySaveSlotReader::Hidden(int slotIndex) const {
    return !SaveSlotService::IsValidSlot(slotIndex) || SaveSlotService::IsCloudDeletionPending(slotIndex) || _suppressedDeletedSlots.contains(slotIndex);
}

GooglePlaySaveSlotReader::CloudCopy GooglePlaySaveSlotReader::State(int slotIndex) const {
    return Hidden(slotIndex) ? CloudCopy::None : slots[Index(slotIndex)].copy;
}

Shared<PlayerData> GooglePlaySaveSlotReader::GetCloudData(int slotIndex) const {
    return Hidden(slotIndex) ? nullptr : slots[Index(slotIndex)].data;
}

void GooglePlaySaveSlotReader::ForgetSlot(int slotIndex) {
    if (!SaveSlotService::IsValidSlot(slotIndex)) return;
    slots[Index(slotIndex)] = {CloudCopy::None, nullptr, true};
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
            slots[Index(slot)] = {CloudCopy::None, nullptr, true};
            changed();
            continue;
        }
        auto answer = std::make_shared<Answer>();   // one that comes too late finds nobody
        if (MyGooglePlayServices::instance) {
            MyGooglePlayServices::instance->LoadSnapshotBytes(
                SaveSlotService::GetGooglePlaySnapshotName(slot),
                [answer](const std::string& bytes) { *answer = {true, bytes, ""}; },
                [answer](const std::string& error) { *answer = {true, "", error.empty() ? "The read failed." : error}; });
        } else {
            *answer = {true, "", "Google Play services are unavailable."};
        }
        double deadline = Time::RealNow() + ReadTimeoutSeconds;
        while (!answer->finished && generation == _readGeneration && Time::RealNow() < deadline) co_await NextFrame();
        if (generation != _readGeneration) co_return;
        std::string error = answer->finished ? answer->error : "Google Play cloud read timed out.";
        slots[Index(slot)] = error.empty() ? Decode(answer->bytes, error) : Slot{CloudCopy::Unknown, nullptr, true};
        if (!error.empty()) Log::Warning("Google Play slot " + std::to_string(slot + 1) + ": " + error);
        changed();
    }
}

GooglePlaySaveSlotReader::Slot GooglePlaySaveSlotReader::Decode(const std::string& bytes, std::string& error) {
    if (bytes.empty()) return {CloudCopy::None, nullptr, true};
    try {
        if (auto data = FromJson<PlayerData>(bytes, "cloud save")) {
            data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
            return {CloudCopy::Readable, data, true};
        }
        error = "Cloud snapshot contains no player data.";
    } catch (const std::exception& problem) {
        error = std::string("Cloud snapshot JSON is invalid: ") + problem.what();
    }
    return {CloudCopy::Unreadable, nullptr, true};
}
