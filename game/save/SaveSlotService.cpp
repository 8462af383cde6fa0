/*
 * Turns slot numbers into paths, preference keys and cloud names, and reads, replaces, deletes or
 * archives the files behind them. Slot 0 keeps the names from before there were several, while the
 * others count from one, so index 1 is "slot2". Reading tries the main file and then its backup;
 * new content goes through SafeJsonFile, and work on the files first waits for queued writes. The
 * chosen slot, the display names and the cloud flags lie in Preferences and not in the files, so
 * deleting a slot has to remove its name there too.
 */
#include "game/save/SaveSlotService.h"

#include <algorithm>
#include <map>

#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "engine/object/Record.h"
#include "game/save/records/PlayerData.h"
#include "game/save/SafeJsonFile.h"

namespace {

const std::string ActiveSlotKey = "SaveSlots.ActiveSlot.v1";
const std::string InvalidSlot = "Invalid save slot index.";
const std::string NoPlayerData = "Cloud save contains no player data.";

std::string PendingKey(int slotIndex) { return "SaveSlots.PendingCloudDelete.v1." + std::to_string(slotIndex); }

bool Fail(Text& error, std::string why) {
    error = std::move(why);
    return false;
}

}

bool SaveSlotInfo::IsActive() const { return SlotIndex == SaveSlotService::ActiveSlotIndex(); }

// --- Slots, paths and names

int SaveSlotService::ActiveSlotIndex() { return std::clamp(Preferences::GetInt(ActiveSlotKey), 0, SlotCount - 1); }

bool SaveSlotService::TrySelectSlot(int slotIndex) {
    if (!IsValidSlot(slotIndex)) return false;
    Preferences::SetInt(ActiveSlotKey, slotIndex);
    Preferences::Flush();
    return true;
}

std::string SaveSlotService::GetSavePath(int slotIndex, const std::string& persistentDataPath, const std::string& legacyRelativePath) {
    // The relative path brings its own leading slash, so none is put between. Indexes below 0 end
    // up here too.
    if (slotIndex < 1) return persistentDataPath + legacyRelativePath;
    std::string stem = Files::NameOf(legacyRelativePath);
    stem = stem.substr(0, stem.rfind('.'));
    if (IsBlank(stem)) stem = "Data_Brindlecast";
    // Index 1 with the usual legacy path gives "Data_Brindlecast.slot2.json" in the data folder.
    // An index past the end is taken as the last slot, so 9 names the file of index 2; callers
    // that must refuse it check IsValidSlot first.
    return persistentDataPath + "/" + stem + ".slot" + std::to_string(std::min(slotIndex, SlotCount - 1) + 1) + ".json";
}

std::string SaveSlotService::GetSavePath(int slotIndex) { return GetSavePath(slotIndex, Files::Folder(), LegacyRelativePath); }

std::string SaveSlotService::GetActiveSavePath(const std::string& persistentDataPath, const std::string& legacyRelativePath) {
    return GetSavePath(ActiveSlotIndex(), persistentDataPath, legacyRelativePath);
}

std::string SaveSlotService::GetGooglePlaySnapshotName(int slotIndex) {
    if (slotIndex < 1) return "duduzi2";
    // Index 1 gives "duduzi2_slot2_v1". The cloud copy is found by this name, so changing the
    // pattern would lose sight of copies already stored.
    return "duduzi2_slot" + std::to_string(std::min(slotIndex, SlotCount - 1) + 1) + "_v1";
}

std::string SaveSlotService::GetSlotNameKey(int slotIndex) { return "SaveSlots.Name.v1." + std::to_string(slotIndex); }

std::string SaveSlotService::GetSlotDisplayName(int slotIndex, const Text& fallbackName) {
    std::string name = Preferences::GetString(GetSlotNameKey(slotIndex));
    if (!IsBlank(name)) return name;
    // Players count from one: index 0 reads "Save Slot 1". A fallback that is given but empty is
    // still used as it is.
    return fallbackName ? *fallbackName : "Save Slot " + std::to_string(slotIndex + 1);
}

bool SaveSlotService::TryRenameSlot(int slotIndex, const Text& value) {
    std::string name = NormalizeSlotName(value);
    if (!IsValidSlot(slotIndex) || name.empty()) return false;
    Preferences::SetString(GetSlotNameKey(slotIndex), name);
    Preferences::Flush();
    return true;
}

std::string SaveSlotService::NormalizeSlotName(const Text& value) {
    std::string name = WithoutControls(Trim(value.value_or("")));
    std::erase_if(name, [](char c) { return c == '<' || c == '>'; });
    // Trimmed a second time because the brackets may have hidden spaces: "< Kestrel >" is "
    // Kestrel " once they are gone. What has only brackets ends up empty, and TryRenameSlot
    // refuses it. The length is cut last, so removed characters don't count towards it.
    return std::string(FirstCharacters(Trim(name), MaxSlotNameLength));
}

static void Mark(int slotIndex, const std::string& key, bool on) {
    if (!SaveSlotService::IsValidSlot(slotIndex)) return;
    if (on) Preferences::SetInt(key, 1);
    else Preferences::Remove(key);
    Preferences::Flush();
}

bool SaveSlotService::IsCloudDeletionPending(int slotIndex) {
    return IsValidSlot(slotIndex) && Preferences::GetInt(PendingKey(slotIndex)) == 1;
}
void SaveSlotService::MarkCloudDeletionPending(int slotIndex) { Mark(slotIndex, PendingKey(slotIndex), true); }
void SaveSlotService::ClearCloudDeletionPending(int slotIndex) { Mark(slotIndex, PendingKey(slotIndex), false); }

static std::string UnseenKey(int slotIndex) { return "SaveSlots.CloudUnseen.v1." + std::to_string(slotIndex); }
bool SaveSlotService::IsCloudUnseen(int slotIndex) { return IsValidSlot(slotIndex) && Preferences::GetInt(UnseenKey(slotIndex)) == 1; }
void SaveSlotService::MarkCloudUnseen(int slotIndex) { Mark(slotIndex, UnseenKey(slotIndex), true); }
void SaveSlotService::ClearCloudUnseen(int slotIndex) { Mark(slotIndex, UnseenKey(slotIndex), false); }

// --- Looking into a slot. Nothing is written, repaired or kept aside here.

// Changes whenever the file does.
static std::string Stamp(const std::string& path) {
    try {
        return Files::Exists(path) ? std::to_string(Files::Size(path)) + "@" + std::to_string(Files::LastWriteTimeUtc(path).Ticks()) : "none";
    } catch (const FileError&) {
        return Guid::New();   // being written: look again the next time
    }
}

static SaveSlotInfo Inspect(int slotIndex, const std::string& path) {
    SaveSlotInfo info;
    info.SlotIndex = slotIndex;
    info.Path = path;
    info.Exists = Files::Exists(info.Path) || Files::Exists(info.Path + ".backup");
    Shared<PlayerData> data;
    // On failure Exists stays true and IsValid false, which tells a slot with unreadable files
    // from an empty one. For an empty slot nothing is read and Error stays empty.
    if (!info.Exists || !SaveSlotService::TryReadPlayerData(info.Path, data, info.LoadedFromBackup, info.Error)) return info;

    info.IsValid = true;
    // The file's numbers are shown no lower than a game can begin with: a level of -3 appears as
    // 1, a negative stage as 0.
    info.Level = std::max(data->Level, 1);
    info.Stage = std::max(data->Stage, 0);
    info.CrewCount = static_cast<int>(data->DictMyZaloganci.size());
    info.ProgressRevision = std::max(data->Kroki, 0);
    try {
        // The time belongs to the file that was really read, which may be the backup.
        info.LastWriteTimeUtc = Files::LastWriteTimeUtc(info.LoadedFromBackup ? info.Path + ".backup" : info.Path);
    } catch (const FileError&) {
        // Shown without a time.
    }
    return info;
}

// Reading a long game halts the title, which asks again and again: what was seen counts until the files change.
SaveSlotInfo SaveSlotService::InspectSlot(int slotIndex) {
    SaveSlotInfo info;
    info.SlotIndex = slotIndex;
    if (!IsValidSlot(slotIndex)) {
        info.Error = InvalidSlot;
        return info;
    }
    // Before the stamps are taken, or they could describe files that a queued write is just
    // replacing.
    SafeJsonFile::WaitForWrites();
    static std::map<std::string, std::pair<std::string, SaveSlotInfo>> seen;   // by path
    std::string path = GetSavePath(slotIndex), stamp = Stamp(path) + " " + Stamp(path + ".backup");
    // A path not seen before gets an empty stamp here. A real one has at least the space between
    // its two halves, so the first call always inspects. The map has no lock; calls must not
    // overlap.
    auto& [seenStamp, known] = seen[path];
    if (seenStamp != stamp) {
        known = Inspect(slotIndex, path);
        // Set after Inspect has returned, so if that throws, the next call looks again.
        seenStamp = stamp;
    }
    return known;
}

bool SaveSlotService::TryReadSlotPlayerData(int slotIndex, Shared<PlayerData>& data, bool& loadedFromBackup, Text& error) {
    // Cleared before the index is checked, so a refused call doesn't leave the caller with the
    // data of an earlier one.
    data = nullptr;
    loadedFromBackup = false;
    if (!IsValidSlot(slotIndex)) return Fail(error, InvalidSlot);
    return TryReadPlayerData(GetSavePath(slotIndex), data, loadedFromBackup, error);
}

bool SaveSlotService::TryGetSlotBool(int slotIndex, const std::string& key, bool& value) {
    value = false;
    Shared<PlayerData> data;
    bool loadedFromBackup;
    Text error;
    if (key.empty() || !TryReadSlotPlayerData(slotIndex, data, loadedFromBackup, error)) return false;
    const bool* stored = data->BoolDict->Find(key);
    if (stored) value = *stored;
    // Tells whether the key is stored, not what it holds: a stored false returns true with value
    // false. When the slot can't be read, the answer is the same as for an unknown key.
    return stored != nullptr;
}

bool SaveSlotService::TryReadPlayerData(const std::string& path, Shared<PlayerData>& data, bool& loadedFromBackup, Text& error) {
    loadedFromBackup = false;
    if (TryReadPlayerDataFile(path, data, error)) return true;
    Text primaryError = error;
    if (TryReadPlayerDataFile(path + ".backup", data, error)) {
        loadedFromBackup = true;
        return true;
    }
    // Unlike SafeJsonFile::TryReadPrimaryOrBackup this gives a reason even when neither file
    // exists: "Primary: missing; backup: missing".
    return Fail(error, "Primary: " + primaryError.value_or("missing") + "; backup: " + error.value_or("missing"));
}

bool SaveSlotService::TryReadPlayerDataFile(const std::string& path, Shared<PlayerData>& data, Text& error) {
    data = nullptr;
    error = std::nullopt;
    SafeJsonFile::WaitForWrites();
    // A missing file is no error here: false with error empty, from which TryReadPlayerData makes
    // the word "missing".
    if (!Files::Exists(path)) return false;
    try {
        std::string text = Files::Read(path);
        if (text.starts_with("\xef\xbb\xbf")) text.erase(0, 3);   // some editors mark their files
        data = FromJson<PlayerData>(text, path);
        return data ? true : Fail(error, "JSON contains no player data.");
    } catch (const std::exception& problem) {
        return Fail(error, problem.what());
    }
}

// Also serves as the validator for TryWrite, which asks it about the new text and, if its quality
// isn't known, about the current file before that becomes the backup.
bool SaveSlotService::IsValidPlayerDataJson(const std::string& json) { return PlayerData::Read(json, "SaveSlotService") != nullptr; }

// --- Changing a slot's files

bool SaveSlotService::TryDeleteLocalSlot(int slotIndex, Text& error) {
    error = std::nullopt;
    if (!IsValidSlot(slotIndex)) return Fail(error, InvalidSlot);
    try {
        SafeJsonFile::WaitForWrites();
        std::string path = GetSavePath(slotIndex), folder = Files::FolderOf(path);
        // The backup has to go as well, or TryReadPlayerData would bring the deleted game back
        // from it. Archives of this slot are found by their prefix below.
        std::vector<std::string> files = {path, path + ".backup", path + ".tmp"};
        for (const std::string& name : Files::List(folder)) {
            if (name.starts_with(Files::NameOf(path) + ".archived-")) files.push_back(folder + "/" + name);
        }
        for (const std::string& file : files) Files::Delete(file);
        // Reached only when no deletion has thrown, so a slot that failed halfway keeps its name.
        Preferences::Remove(GetSlotNameKey(slotIndex));
        Preferences::Flush();
        return true;
    } catch (const std::exception& problem) {
        return Fail(error, problem.what());
    }
}

bool SaveSlotService::TryCreateLocalSlotFromCloud(int slotIndex, const Shared<PlayerData>& cloudData, Text& error) {
    if (!IsValidSlot(slotIndex)) return Fail(error, InvalidSlot);
    if (!cloudData) return Fail(error, NoPlayerData);
    SafeJsonFile::WaitForWrites();
    std::string path = GetSavePath(slotIndex);
    // A lone backup or temporary file counts as well, since the game may still be recovered from
    // it. The wait above matters here: a queued save could otherwise create the file after the
    // check.
    for (const char* ending : {"", ".backup", ".tmp"}) {
        if (Files::Exists(path + ending)) return Fail(error, "A local save or recovery file already exists. It was not overwritten.");
    }
    return TryReplaceLocalSlotFromCloudAtPath(path, cloudData, error);
}

bool SaveSlotService::TryReplaceLocalSlotFromCloud(int slotIndex, const Shared<PlayerData>& cloudData, Text& error) {
    if (!IsValidSlot(slotIndex)) return Fail(error, InvalidSlot);
    return TryReplaceLocalSlotFromCloudAtPath(GetSavePath(slotIndex), cloudData, error);
}

bool SaveSlotService::TryReplaceLocalSlotFromCloudAtPath(const std::string& path, const Shared<PlayerData>& cloudData, Text& error) {
    if (IsBlank(path)) return Fail(error, "Local save path is empty.");
    if (!cloudData) return Fail(error, NoPlayerData);
    try {
        // Has to come before ToJson, so that whatever it changes is in the text. It works on the
        // caller's own object, not on a copy.
        cloudData->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
        // TryWrite makes a good current file the backup, so after a replacement the former local
        // game is still there as ".backup".
        return SafeJsonFile::TryWrite(path, ToJson(*cloudData), IsValidPlayerDataJson, error);
    } catch (const std::exception& problem) {
        return Fail(error, problem.what());
    }
}

bool SaveSlotService::TryArchiveLocalSlot(int slotIndex, Text& archivePath, Text& error) {
    archivePath = error = std::nullopt;
    if (!IsValidSlot(slotIndex)) return Fail(error, InvalidSlot);
    if (slotIndex == LegacySlotIndex) return Fail(error, "The legacy cloud slot is protected.");
    SafeJsonFile::WaitForWrites();
    const std::string path = GetSavePath(slotIndex);
    // Nothing to put aside counts as success, with archivePath left empty.
    if (!Files::Exists(path) && !Files::Exists(path + ".backup") && !Files::Exists(path + ".tmp")) return true;

    // The base for all three names. When only the backup exists, no file lies at exactly this
    // path, though it is still what the caller gets.
    archivePath = GetAvailableArchivePath(path + ".archived-" + DateTime::UtcNow().Format("yyyyMMdd-HHmmss"));
    std::vector<ArchiveMove> moves;
    for (const char* ending : {"", ".backup", ".tmp"}) AddArchiveMoveIfPresent(moves, path + ending, *archivePath + ending);
    // Declared outside the try, as the rollback needs to know how many moves went through.
    size_t done = 0;
    try {
        for (; done < moves.size(); ++done) Files::Move(moves[done].Source, moves[done].Destination);
        return true;
    } catch (const FileError&) {
        // Undone from the last to the first. If the third of three moves fails, done is 2, and the
        // moves at 1 and 0 are taken back; the failed one is left alone.
        while (done-- > 0) {
            try {
                // Moves back only onto a free name, so a file that has appeared there meanwhile
                // isn't overwritten.
                if (Files::Exists(moves[done].Destination) && !Files::Exists(moves[done].Source)) {
                    Files::Move(moves[done].Destination, moves[done].Source);
                }
            } catch (const FileError& problem) {
                // Logged and not passed on, so one file that won't go back doesn't keep the
                // remaining ones from being tried.
                Log::Error("Save archive rollback failed: " + std::string(problem.what()));
            }
        }
        return Fail(error, "Save archive could not be completed.");
    }
}

std::string SaveSlotService::GetAvailableArchivePath(const std::string& desiredPath) {
    if (!Files::Exists(desiredPath)) return desiredPath;
    // The first free one of "-2" to "-999" is taken; two archives within the same second thus get
    // different names. Past that a new Guid ends the search.
    for (int number = 2; number < 1000; ++number) {
        std::string path = desiredPath + "-" + std::to_string(number);
        if (!Files::Exists(path)) return path;
    }
    return desiredPath + "-" + Guid::New();
}

void SaveSlotService::AddArchiveMoveIfPresent(std::vector<ArchiveMove>& moves, const std::string& source, const std::string& destination) {
    // The free name is looked up now, before a single file has moved. Absent files make no entry,
    // so the rollback deals only with moves that were planned.
    if (Files::Exists(source)) moves.push_back({source, GetAvailableArchivePath(destination)});
}
