#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"

struct PlayerData;

// What the save-slot screen shows of a slot.
struct SaveSlotInfo {
    int SlotIndex = 0;
    bool Exists = false;             // its file or the backup is there
    bool IsValid = false;            // one of them could be read
    bool LoadedFromBackup = false;
    int Level = 0, Stage = 0, CrewCount = 0;
    int ProgressRevision = 0;
    std::optional<DateTime> LastWriteTimeUtc;
    std::string Path;
    Text Error;

    bool IsLegacyCloudSlot() const { return SlotIndex == 0; }
    bool IsActive() const;
};

// The three saved games: where they lie, which one is played, what they are called. Looks at slots and changes their
// files without loading them into the game. What fails says why in `error`.
class SaveSlotService {
public:
    static constexpr int SlotCount = 3;
    static constexpr int LegacySlotIndex = 0;   // holds the game of the time when there was only one
    static constexpr int MaxSlotNameLength = 24;
    static constexpr const char* LegacyRelativePath = "/Data_Brindlecast.XML";   // JSON all the same

    static bool IsValidSlot(int slotIndex) { return slotIndex >= 0 && slotIndex < SlotCount; }
    static int ActiveSlotIndex();
    static bool IsLegacySlotActive() { return ActiveSlotIndex() == LegacySlotIndex; }
    static bool TrySelectSlot(int slotIndex);

    static std::string GetSavePath(int slotIndex, const std::string& persistentDataPath, const std::string& legacyRelativePath);
    static std::string GetSavePath(int slotIndex);
    static std::string GetActiveSavePath(const std::string& persistentDataPath, const std::string& legacyRelativePath);
    static std::string GetGooglePlaySnapshotName(int slotIndex);   // of its copy in the cloud

    static std::string GetSlotNameKey(int slotIndex);
    static std::string GetSlotDisplayName(int slotIndex, const Text& fallbackName = {});
    static bool TryRenameSlot(int slotIndex, const Text& value);
    static std::string NormalizeSlotName(const Text& value);

    // Slots whose copy in the cloud is still to be deleted.
    static bool IsCloudDeletionPending(int slotIndex);
    static void MarkCloudDeletionPending(int slotIndex);
    static void ClearCloudDeletionPending(int slotIndex);

    // Slots whose game was begun while nobody could say what the cloud holds for them. Nothing goes up until that is known.
    static bool IsCloudUnseen(int slotIndex);
    static void MarkCloudUnseen(int slotIndex);
    static void ClearCloudUnseen(int slotIndex);

    static SaveSlotInfo InspectSlot(int slotIndex);
    static bool TryReadSlotPlayerData(int slotIndex, Shared<PlayerData>& data, bool& loadedFromBackup, Text& error);
    static bool TryGetSlotBool(int slotIndex, const std::string& key, bool& value);
    static bool TryReadPlayerData(const std::string& path, Shared<PlayerData>& data, bool& loadedFromBackup, Text& error);
    static bool TryReadPlayerDataFile(const std::string& path, Shared<PlayerData>& data, Text& error);
    static bool IsValidPlayerDataJson(const std::string& json);

    static bool TryDeleteLocalSlot(int slotIndex, Text& error);
    static bool TryCreateLocalSlotFromCloud(int slotIndex, const Shared<PlayerData>& cloudData, Text& error);   // only into an empty slot
    static bool TryReplaceLocalSlotFromCloud(int slotIndex, const Shared<PlayerData>& cloudData, Text& error);
    static bool TryReplaceLocalSlotFromCloudAtPath(const std::string& path, const Shared<PlayerData>& cloudData, Text& error);

    // Puts a slot's files aside under other names.
    struct ArchiveMove {
        std::string Source, Destination;
    };
    static bool TryArchiveLocalSlot(int slotIndex, Text& archivePath, Text& error);
    static std::string GetAvailableArchivePath(const std::string& desiredPath);
    static void AddArchiveMoveIfPresent(std::vector<ArchiveMove>& moves, const std::string& source, const std::string& destination);
};
