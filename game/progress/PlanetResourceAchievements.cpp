/*
 * Links deposits in a planet's grid with the achievement tracker. Register lists the cells to be
 * dug, MarkMinedLoot writes the cell onto the loot, and the two capture methods return functions
 * that report what arrives later. Those functions hold a raw tracker pointer and use it only while
 * it is still the current one.
 */
#include "game/progress/PlanetResourceAchievements.h"

#include <memory>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/AchievementManager.h"
#include "game/progress/AchievementTracker.h"
#include "game/save/records/GridPlacement.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(MinedResourceReceipt)

static AchievementTracker* Tracker() { return AchievementManager::Instance ? AchievementManager::Instance->Tracker.get() : nullptr; }

// Cell (3, 0, -2) gives "3:0:-2". Registering and collecting must use the same text for a deposit
// to be recognised.
static std::string CellKey(Cell cell) { return std::to_string(cell.x) + ":" + std::to_string(cell.y) + ":" + std::to_string(cell.z); }

bool PlanetResourceAchievements::IsMineable(Zasoby::ItemType type) {
    return type == Zasoby::Ruda || type == Zasoby::Gems || type == Zasoby::Water || type == Zasoby::NasionaRosliny1 || type == Zasoby::Uranium;
}

void PlanetResourceAchievements::Register(const Place_Manager& planet) {
    if (!Tracker() || !planet.gridData) return;
    std::vector<std::string> required;
    for (const GridPlacement& placement : planet.gridData) {
        const Shared<PlanetCell>& cell = placement.Data.ObiektKomorki;
        // Only cells that still have layers and hold a mineable resource are required.
        if (cell && cell->warstwy && !cell->warstwy->empty() && cell->Resource && IsMineable(cell->Resource->Typ)) required.push_back(CellKey(cell->PozycjaNaGridzie()));
    }
    if (!required.empty()) Tracker()->RegisterPlanetResources(planet.PlanetaNanme, required);
}

void PlanetResourceAchievements::MarkMinedLoot(Object& loot, ::Cell cell) {
    if (!Place_Manager::instance) return;
    // Loot that is used again may already carry the component, so it is reused and overwritten.
    Ref<MinedResourceReceipt> receipt = loot.GetOrAdd<MinedResourceReceipt>();
    receipt->Planet = Place_Manager::instance->PlanetaNanme;
    receipt->Cell = CellKey(cell);
}

std::function<void(int)> PlanetResourceAchievements::CaptureCollection(const Object& loot, Zasoby::ItemType type, const std::string& receipt) {
    AchievementTracker* tracker = Tracker();
    if (!tracker || tracker->State->PlanetId.value_or("").empty()) return [](int) {};
    const Ref<MinedResourceReceipt> mined = loot.Get<MinedResourceReceipt>();
    // Planet and cell are copied now, because the loot may be back in the pool, and its receipt
    // cleared, before the delivery ends. Loot that wasn't mined passes empty texts.
    return [=, visit = tracker->State->VisitId.value_or(""), planet = mined ? mined->Planet : "", cell = mined ? mined->Cell : "", delivered = false](int amount) mutable {
        // An arrival of nothing doesn't use up the single delivery.
        if (amount < 1 || delivered || tracker != Tracker()) return;
        delivered = true;
        tracker->Collect(visit, receipt, type == Zasoby::Mieso, type == Zasoby::Ruda, amount);
        tracker->CollectPlanetResource(planet, cell);
    };
}

std::function<void(int)> PlanetResourceAchievements::CaptureWater(::Cell cell, int expected) {
    const std::string planet = Place_Manager::instance ? Place_Manager::instance->PlanetaNanme : "";
    // The remainder is shared between copies of the function, so partial arrivals add up: of 5
    // expected, 2 leaves 3, and 3 more leaves 0 and marks the cell.
    return [planet, key = CellKey(cell), left = std::make_shared<int>(expected), tracker = Tracker()](int arrived) {
        *left -= arrived;
        if (*left <= 0 && tracker && tracker == Tracker()) tracker->CollectPlanetResource(planet, key);
    };
}
