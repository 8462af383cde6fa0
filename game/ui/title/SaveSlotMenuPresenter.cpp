#include "game/ui/title/SaveSlotMenuPresenter.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "game/crew/ZalogantData.h"
#include "game/save/PlayerData.h"

static constexpr const char* Bullet = "  \xE2\x80\xA2  ";

SaveSlotPresentation SaveSlotMenuPresenter::Create(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData, bool cloudValuePresent,
                                                   bool checkingCloud) {
    std::string name = SaveSlotService::GetSlotDisplayName(localSlot.SlotIndex, Format(Language::Text("Save Slot {0}"), {localSlot.SlotIndex + 1}));
    auto titled = [&](const char* state) { return name + Bullet + Language::Text(state); };
    bool cloudDamaged = cloudValuePresent && !cloudData;
    if (localSlot.IsValid && cloudDamaged) {
        return {titled("slot cloud damaged"), CreateProgressSubtitle(localSlot, nullptr) + Bullet + Language::Text("slot cloud preserved")};
    }
    if (cloudData || localSlot.IsValid) {
        std::string state = OccupiedState(localSlot, static_cast<bool>(cloudData));
        return {state.empty() ? name : name + Bullet + state, CreateProgressSubtitle(localSlot, cloudData)};
    }
    if (localSlot.Exists) return {titled("slot damaged"), Language::Text("slot preserved")};
    // Only the first slot can do something about a damaged copy in the cloud.
    if (cloudDamaged) return {titled("slot cloud damaged"), Language::Text("slot preserved"), localSlot.IsLegacyCloudSlot()};
    if (checkingCloud) return {titled("slot cloud"), Language::Text("CHECKING CLOUD...")};
    return {SaveSlotService::GetSlotDisplayName(localSlot.SlotIndex, Language::Text("NEW GAME")), Language::Text("TAP TO START A NEW ADVENTURE")};
}

std::string SaveSlotMenuPresenter::OccupiedState(const SaveSlotInfo& localSlot, bool hasCloudSave) {
    if (localSlot.IsActive()) return Language::Text("slot active");
    if (hasCloudSave) return Language::Text(localSlot.IsValid ? "slot synced" : "slot cloud");
    return "";   // on this device alone, as one expects
}

// The newer copy; of two equal ones that on the device.
std::string SaveSlotMenuPresenter::CreateProgressSubtitle(const SaveSlotInfo& localSlot, const Shared<PlayerData>& cloudData) {
    bool local = !cloudData || (localSlot.IsValid && localSlot.ProgressRevision >= cloudData->Kroki);
    int zone = local ? localSlot.Level : std::max(cloudData->Level, 1);
    int stage = local ? localSlot.Stage : std::max(cloudData->Stage, 0);
    int crew = local ? localSlot.CrewCount : cloudData->DictMyZaloganci ? static_cast<int>(cloudData->DictMyZaloganci.size()) : 0;
    std::string text = Format(Language::Text("slot progress"), {zone, stage, crew});
    return local && localSlot.LoadedFromBackup ? text + Bullet + Language::Text("slot backup") : text;
}
