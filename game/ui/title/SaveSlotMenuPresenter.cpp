/*
 * Turns what is known of a save slot, on the device and in the cloud, into the words on its card,
 * and compares the two saves. Create picks the state from which saves are present and readable,
 * then leaves the title and the progress line to its helpers. The conflict checks stand apart from
 * the cards: one compares revisions, the other the content without them. Nothing here keeps state
 * or changes a save.
 */
#include "game/ui/title/SaveSlotMenuPresenter.h"

#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/Record.h"
#include "game/save/records/PlayerData.h"
#include "game/save/records/ZalogantData.h"

static constexpr const char* Bullet = "  \xE2\x80\xA2  ";

// "Zoe  •  ACTIVE"
static std::string Titled(int slotIndex, const char* state) {
    std::string name = SaveSlotService::GetSlotDisplayName(slotIndex, Format(Language::Text("Save Slot {0}"), {slotIndex + 1}));
    return name + Bullet + Language::Text(state);
}

SaveSlotPresentation SaveSlotMenuPresenter::Create(int slotIndex, const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData,
                                                   bool cloudValuePresent, bool checkingCloud, bool canTryCloudSave,
                                                   const std::string& emptyTitle, const std::string& emptySubtitle) {
    SaveSlotPresentation card;
    card.Icon = std::to_string(slotIndex + 1);
    // This case has to come before the next one, which also accepts a valid local save and would
    // not tell that the cloud's value can't be read.
    if (!cloudData && localSlot.IsValid && cloudValuePresent) {
        card.Title = Titled(slotIndex, "slot cloud damaged");
        card.Subtitle = CreateProgressSubtitle(localSlot, nullptr) + Bullet + Language::Text("slot cloud preserved");
    } else if (cloudData || localSlot.IsValid) {
        card.Title = CreateOccupiedTitle(slotIndex, localSlot, static_cast<bool>(cloudData));
        card.Subtitle = CreateProgressSubtitle(localSlot, cloudData);
    } else if (localSlot.Exists || cloudValuePresent) {
        card.Title = Titled(slotIndex, localSlot.Exists ? "slot damaged" : "slot cloud copy damaged");
        card.Subtitle = Language::Text("slot preserved");
        // A damaged save on the device can still be tapped; a lone unreadable cloud copy only if
        // canTryCloudSave allows it.
        card.Interactable = localSlot.Exists || canTryCloudSave;
    } else if (checkingCloud) {
        card.Title = Titled(slotIndex, "slot cloud");
        card.Subtitle = Language::Text("CHECKING CLOUD...");
    } else {
        card.Title = SaveSlotService::GetSlotDisplayName(slotIndex, emptyTitle);
        card.Subtitle = emptySubtitle;
    }
    return card;
}

std::string SaveSlotMenuPresenter::CreateOccupiedTitle(int slotIndex, const SaveSlotInfo& localSlot, bool hasCloudSave) {
    // Being active wins over the cloud state, so an active slot that also has a copy says only
    // that it is active.
    if (localSlot.IsActive()) return Titled(slotIndex, "slot active");
    if (hasCloudSave) return Titled(slotIndex, localSlot.IsValid ? "slot synced" : "slot cloud");
    return Titled(slotIndex, "slot local");
}

// The newer copy; of two equal ones that on the device.
std::string SaveSlotMenuPresenter::CreateProgressSubtitle(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData) {
    // Revisions 12 and 12 show the device's save, 12 and 13 the cloud's. An invalid local save
    // gives way to a readable copy whatever its revision.
    bool local = !cloudData || (localSlot.IsValid && localSlot.ProgressRevision >= cloudData->Kroki);
    int zone = local ? localSlot.Level : std::max(cloudData->Level, 1);
    int stage = local ? localSlot.Stage : std::max(cloudData->Stage, 0);
    int crew = local || !cloudData->DictMyZaloganci ? localSlot.CrewCount : static_cast<int>(cloudData->DictMyZaloganci.size());
    std::string text = Format(Language::Text("slot progress"), {zone, stage, crew});
    return local && localSlot.LoadedFromBackup ? text + Bullet + Language::Text("slot backup") : text;
}

// --- Conflicts

bool SaveSlotConflictPolicy::RequiresChoice(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData) {
    // Negative revisions count as 0, so -1 against 0 needs no choice, while 5 against 7 does.
    return cloudData && localSlot.IsValid && std::max(localSlot.ProgressRevision, 0) != std::max(cloudData->Kroki, 0);
}

// Both saves are written out as JSON from copies whose Kroki is set to 0, so the originals keep
// theirs. A missing save or a failed conversion counts as a difference.
bool SaveSlotConflictPolicy::PayloadMatchesIgnoringRevision(const Shared<PlayerData>& localData, const Shared<PlayerData>& cloudData) {
    if (!localData || !cloudData) return false;
    try {
        auto withoutRevision = [](const Shared<PlayerData>& data) {
            PlayerData copy = *data;
            copy.Kroki = 0;
            return ToJson(copy);
        };
        return withoutRevision(localData) == withoutRevision(cloudData);
    } catch (const std::exception& problem) {
        Log::Warning(std::string("Could not compare local and cloud save payloads: ") + problem.what());
        return false;
    }
}
