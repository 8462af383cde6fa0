/*
 * Works out what can be found on a visited planet, and on a mining planet keeps track of the
 * mineable cells until none is left. StartMining fills a set from the record's cells and listens
 * for destroyed ones; CellIsDestroy shrinks the set and raises a flag, which LateUpdate turns into
 * a warning and a save. Without miningReady, which StartMining sets and StopMining clears, none of
 * this runs.
 */
#include <algorithm>

#include "engine/data/Log.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetCell.h"

// --- What a visit offers

// In areas 3 to 5 the crew lives on what is found: each planet has meat.
List<IleResourcow> Place_Manager::PrepareSurfaceResources(const List<IleResourcow>& source, int area, bool campaignPlanet) {
    constexpr int LeastMeat = 6;
    List<IleResourcow> finds = New;
    // The entries are copied, so the caller's list stays as it was; a source of none gives an
    // empty list.
    if (source) *finds = *source;
    if (!campaignPlanet || area < 3 || area > 5) return finds;
    int meat = 0;
    for (const IleResourcow& one : finds) meat += one.Typ == Zasoby::Mieso ? one.Ilosc : 0;
    if (meat >= LeastMeat) return finds;
    auto entry = std::ranges::find(*finds, Zasoby::Mieso, &IleResourcow::Typ);
    // Only the shortfall is added, to the first meat entry: with entries of 1 and 3 the sum is 4,
    // so the first becomes 3 and the total 6.
    if (entry != finds->end()) entry->Ilosc += LeastMeat - meat;
    else finds->push_back({Zasoby::Mieso, LeastMeat - meat});
    return finds;
}

bool Place_Manager::TryAddRareLifeShot(const List<IleResourcow>& resources, const Shared<PlayerData>& data, int area, int stage, int stageCount,
                                       int shipStock, bool campaignPlanet) {
    if (!data || shipStock > 2 || stageCount <= 0 || area <= 1 || !campaignPlanet || !resources) return false;
    // Areas 2 and 3 are pair 0, 4 and 5 pair 1, and so on. The roll depends on the pair and the
    // world's seed alone, so each call for a pair agrees on one area and one stage. It is unsigned
    // because the products are meant to wrap.
    const int pair = (area - 2) / 2;
    uint32_t roll = (static_cast<uint32_t>(pair) + 1) * 2654435761u;
    roll = (roll ^ static_cast<uint32_t>(data->SeedSwiata)) * 16777619u;
    roll ^= roll >> 16;
    // The lowest bit picks the area and the bits above it the stage, counted from 0. For pair 1 an
    // odd roll means area 5, an even one area 4.
    if (area != 2 + 2 * pair + static_cast<int>(roll & 1)) return false;
    if (stage != static_cast<int>((roll >> 1) % static_cast<uint32_t>(stageCount))) return false;
    if (!data->BoolDict) data->BoolDict = New;
    bool& given = data->BoolDict["PlanetLifeShotPair_" + std::to_string(pair)];
    // The mark is set when the list gets the shot, not when somebody picks it up, so a second call
    // for this pair returns false.
    if (std::exchange(given, true)) return false;
    bool lies = std::ranges::any_of(*resources, [](const IleResourcow& one) { return one.Typ == Zasoby::LifeShot && one.Ilosc > 0; });
    if (!lies) resources->push_back({Zasoby::LifeShot, 1});
    return true;
}

void Place_Manager::WszystkieMisjeWykonane() {
    if (MiningPlanet::IsActive()) return;
    DataCr::instance->InstDataKlas->MiejsceZdobyte[PlanetaNanme];   // known, and not yet conquered, unless it was
    Log::Message(" WszystkieMisjeWykonane Zapisuje ze zdobyta");
}

// --- How much of a mining planet is left

static constexpr double SaveEvery = 30;   // s of real time

void Place_Manager::StartMining() {
    mineableCells.clear();
    for (const GridPlacement& placement : gridData) {
        if (MiningPlanet::CanMine(placement.Data.ObiektKomorki.get())) mineableCells.insert(placement.Position());
    }
    LoadedPlanetData->RemainingMineableCells = static_cast<int>(mineableCells.size());
    // A planet with nothing to mine at the start never gets a CellIsDestroy that counts, so the
    // flag is raised here for the next LateUpdate.
    depletionPending = mineableCells.empty();
    nextMiningSave = Time::RealNow() + SaveEvery;
    miningReady = true;
    Actions::CellIsDestroy.Add(this, &Place_Manager::CellIsDestroy);
}

void Place_Manager::StopMining() {
    miningReady = depletionPending = false;
    mineableCells.clear();
    Actions::CellIsDestroy.Remove(this, &Place_Manager::CellIsDestroy);
}

void Place_Manager::CellIsDestroy(Cell cell) {
    // Erasing gives 0 for a cell that was not mineable or has been counted already, so only the
    // loss of the last one gets past this line.
    if (!miningReady || mineableCells.erase(cell) == 0 || !mineableCells.empty()) return;
    LoadedPlanetData->Destroyed = depletionPending = true;
}

void Place_Manager::LateUpdate() {
    if (!miningReady) return;
    // Clearing the flag while reading it gives one warning and one save.
    if (std::exchange(depletionPending, false)) {
        LoadedPlanetData->Destroyed = true;
        if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Warn(MiningPlanet::DestroyedMessage(), 8);
        SaveAll();
    }
    if (Time::RealNow() >= nextMiningSave) SaveAll();
}

void Place_Manager::SaveAll() {
    // Any save made through here puts the timed one off by another 30 s, so LateUpdate does not
    // save twice in a frame after depletion.
    nextMiningSave = Time::RealNow() + SaveEvery;
    DataCr::instance->SaveZmienne(true);
}

void Place_Manager::SaveAndReleaseMiningPlanet() {
    if (!miningReady) return;
    // The order matters: the save needs the cells, and SaveDane must be unsubscribed before the
    // lists are emptied, or a later save would run it on bare ground.
    SaveAll();
    StopMining();
    Actions::BeforeSaveZmienne.Remove(this, &Place_Manager::SaveDane);
    gridData = LoadedPlanetData->gridData = New;   // the packed text keeps the ground
}

bool Place_Manager::HasFewMiningResources(int threshold) const {
    if (!miningReady || !generatorPlanety) return false;
    int64_t left = 0;
    // This counts the generator's live cells, not the record's, and stops as soon as the threshold
    // is passed. With a threshold of 10, amounts of 4 and 6 still give true; one more gives false.
    for (const auto& [position, cell] : generatorPlanety->GridCellsDictionary) {
        if (!cell->Resource || cell->Resource->Typ == Zasoby::Empty || cell->Resource->Typ == Zasoby::None || !MiningPlanet::CanMine(cell.get())) continue;
        left += std::max(cell->Resource->Ilosc, 0);
        if (left > threshold) return false;
    }
    return true;
}
