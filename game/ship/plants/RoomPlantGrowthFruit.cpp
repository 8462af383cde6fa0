/*
 * Plans, hangs and hands over the plant's fruit. ScheduleFruitForCell gives a cell a ripening time
 * by the clock, UpdateFruitMaturation hangs a fruit once that time has come and water reaches the
 * cell, and HandleFruitCollected cuts the cell or plans the next fruit. The plan lies in the state
 * as two parallel lists, FruitCells and FruitReadyAtUnix, while the map fruits holds only the
 * objects that hang now. An entry stays in the plan while its fruit hangs, so the two must be
 * cleared separately.
 */
#include <algorithm>
#include <cmath>

#include "engine/object/Pool.h"
#include "game/common/TimeManager.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/garden/Owoc.h"
#include "game/scenery/hanging/SecondOrderDynamics.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/PlantGrowthView.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Kosz.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"

static constexpr const char* FruitPoolName = "P";

// Uses the game's own time when TimeFromSerwer exists, otherwise the device's UTC clock. Clamped,
// so that the cast to int can't overflow.
static int GetCurrentUnixTime() {
    const DateTime now = TimeFromSerwer::instance ? TimeManager::GetAktualnyCzas() : DateTime::UtcNow();
    return static_cast<int>(std::clamp((now - DateTime::FromUnix(0)).TotalSeconds(), 0.0, 2147483647.0));
}

// --- When

void RoomPlantGrowth::ScheduleFruitForCell(int cell) {
    if (!profile || !profile->FruitPrefab || cell < 0) return;
    // Whole seconds, rounded up and at least 1: a roll of 90.2 means ready in 91 seconds. The sum
    // is a double, so it can be capped at the largest int before the cast.
    const double delay = std::ceil(RollRange(profile->MinFruitDelaySeconds, profile->MaxFruitDelaySeconds));
    const int now = GetCurrentUnixTime(), ready = static_cast<int>(std::min(now + std::max(delay, 1.0), 2147483647.0));
    const auto known = std::ranges::find(state.FruitCells, cell);
    // A cell that is already planned gets a new time instead of a second entry, which keeps one
    // entry per cell.
    if (known != state.FruitCells.end()) {
        state.FruitReadyAtUnix[static_cast<size_t>(known - state.FruitCells.begin())] = ready;
    } else {
        state.FruitCells.push_back(cell);
        state.FruitReadyAtUnix.push_back(ready);
    }
    dirty = pendingFruit = true;
}

void RoomPlantGrowth::UpdateFruitMaturation() {
    if (paused || !profile || !profile->FruitPrefab) return;
    const int now = GetCurrentUnixTime();
    // Limits how many fruits one check hangs, with at least one allowed. Only a successful spawn
    // uses up the allowance; what is left over waits for a later check.
    int left = std::max(profile->MaxFruitSpawnsPerCheck, 1);
    for (size_t i = 0; i < state.FruitCells.size() && left > 0; ++i) {
        const int cell = state.FruitCells[i];
        if (state.FruitReadyAtUnix[i] <= now && Hydrated(cell) && !HasLiveFruit(cell) && SpawnFruit(cell)) --left;
    }
    RefreshFruitPendingFlag();
}

// True while some watered cell has no fruit, ripe or not, so it also covers fruit that is still
// waiting for its time. Dry cells don't count.
void RoomPlantGrowth::RefreshFruitPendingFlag() {
    pendingFruit = profile && profile->FruitPrefab && std::ranges::any_of(state.FruitCells, [this](int cell) { return Hydrated(cell) && !HasLiveFruit(cell); });
}

// Makes the lists fit the plant: equal length, grown cells only, no duplicates, and an entry for
// each occupied cell as far as the profile has fruit.
void RoomPlantGrowth::NormalizeFruitState() {
    std::vector<int>&fruitCells = state.FruitCells, &ready = state.FruitReadyAtUnix;
    const size_t count = std::min(fruitCells.size(), ready.size());
    fruitCells.resize(count);
    ready.resize(count);
    for (size_t i = count; i-- > 0;) {
        const auto later = fruitCells.begin() + static_cast<ptrdiff_t>(i) + 1;
        // Of duplicates the last one stays: for cells 4, 7, 4 the first 4 goes. Going backwards
        // keeps the indexes still to come valid.
        if (Grown(fruitCells[i]) && std::find(later, fruitCells.end(), fruitCells[i]) == fruitCells.end()) continue;
        fruitCells.erase(later - 1);
        ready.erase(ready.begin() + static_cast<ptrdiff_t>(i));
        dirty = true;
    }
    if (profile) {   // the clock may have been ahead when they were planned
        const double latest = GetCurrentUnixTime() + std::ceil(static_cast<double>(std::max({profile->MinFruitDelaySeconds, profile->MaxFruitDelaySeconds, 1.0f})));
        for (int& time : ready) time = static_cast<int>(std::min<double>(time, latest));
    }
    for (int cell : state.OccupiedCells) {
        if (std::ranges::find(fruitCells, cell) == fruitCells.end()) ScheduleFruitForCell(cell);
    }
}

// --- What hangs there

// Always the same place for a cell.
Vector3 RoomPlantGrowth::FruitPosition(int cell) const {
    // The low 16 bits give the angle, the high 16 the distance. Cell 0 with VisualSeed 0 hashes to
    // 2654435761, that is 31153 and 40503: about 171 degrees, at 0.62 of the jitter. Unsigned, so
    // the product may wrap.
    const uint32_t hash = (static_cast<uint32_t>(cell + 1) * 2654435761u) ^ static_cast<uint32_t>(profile->VisualSeed);
    const float angle = static_cast<float>(hash & 65535) / 65535 * 2 * Pi, radius = std::max(profile->FruitPositionJitter, 0.0f) * static_cast<float>(hash >> 16) / 65535;
    const Vector2 offset = profile->FruitLocalOffset + Vector2(std::cos(angle), std::sin(angle)) * radius;
    return GetNodePosition(cell) + room->object->DirectionToWorld({offset.x, offset.y, 0});
}

bool RoomPlantGrowth::SpawnFruit(int cell) {
    const Vector3 rest = FruitPosition(cell);
    const uint32_t turn = (static_cast<uint32_t>(cell * 51831 + 17203) & 65535) ^ (static_cast<uint32_t>(profile->VisualSeed) & 65535);
    Pool& pool = Pools::Get(FruitPoolName);
    Ref<Object> made = pool.Take(profile->FruitPrefab, rest, Quaternion::AroundZ(static_cast<float>(turn) / 65535 * 360));
    if (!made) return false;
    Ref<Owoc> fruit = made->Get<Owoc>();
    if (!fruit) {
        Log::Warning("Prefab owocu rosliny nie ma komponentu Owoc.", profile->FruitPrefab.get());
        pool.GiveBack(made);
        return false;
    }
    made->SetLocalScale(std::max(profile->FruitScale, 0.1f));
    if (Ref<RepelPoint> shy = made->Get<RepelPoint>()) shy->SetRuntimePin(view ? view->GetNodeAnchorTransform(cell) : Ref<Object>(room->object), rest);
    // Set at each spawn, since a fruit from the pool may carry values from its last use.
    fruit->CoDajeT = Zasoby::SpaceOwoc2;
    fruit->Roslina = nullptr;
    fruit->IleDaje = std::max(profile->FruitAmount, 1);
    fruit->SetRuntimeManualCollectForPlayer(true);
    // Removed before it is added, so a pooled fruit that still had the handler doesn't report
    // twice.
    fruit->CollectedRuntime.Remove(this, &RoomPlantGrowth::HandleFruitCollected);
    fruit->CollectedRuntime.Add(this, &RoomPlantGrowth::HandleFruitCollected);
    fruits[cell] = fruit;
    return true;
}

// An entry in the map isn't enough: its fruit may be gone or switched off, and then the cell may
// get a new one.
bool RoomPlantGrowth::HasLiveFruit(int cell) const {
    const auto found = fruits.find(cell);
    return found != fruits.end() && found->second && found->second->object->Active();
}

// Takes away only the object; the plan stays, so a watered cell can hang it again. The handler
// goes before the fruit is given back, or its next user could still report to this plant.
void RoomPlantGrowth::DespawnFruitInstance(int cell) {
    const auto found = fruits.find(cell);
    if (found == fruits.end()) return;
    const Ref<Owoc> fruit = found->second;
    fruits.erase(found);
    if (!fruit) return;
    fruit->CollectedRuntime.Remove(this, &RoomPlantGrowth::HandleFruitCollected);
    GiveBackOrDestroy(fruit->object);
}

// Starts from begin each time, because each despawn erases from the map.
void RoomPlantGrowth::DespawnAllFruitInstances() {
    while (!fruits.empty()) DespawnFruitInstance(fruits.begin()->first);
    RefreshFruitPendingFlag();
}

void RoomPlantGrowth::RemoveFruitForCell(int cell) {
    DespawnFruitInstance(cell);
    const auto found = std::ranges::find(state.FruitCells, cell);
    if (found == state.FruitCells.end()) return;
    // The times go first: erasing from FruitCells makes found invalid, and the index is worked out
    // from it.
    state.FruitReadyAtUnix.erase(state.FruitReadyAtUnix.begin() + (found - state.FruitCells.begin()));
    state.FruitCells.erase(found);
    dirty = true;
    RefreshFruitPendingFlag();
}

// --- Picking it

void RoomPlantGrowth::HandleFruitCollected(Ref<Owoc> fruit) {
    const auto found = std::ranges::find_if(fruits, [&](const auto& one) { return one.second == fruit; });
    if (!fruit || found == fruits.end()) return;
    // Copied, because the despawn erases the entry that found points to.
    const int cell = found->first;
    DespawnFruitInstance(cell);
    // A permanent seed can't be removed, so it counts as not gone and gets its next fruit planned
    // if it is watered.
    const bool gone = profile->CutNodeAfterFruitCollected && RemoveSingleCell(cell, false) > 0;
    if (!gone && Hydrated(cell)) ScheduleFruitForCell(cell);
    RefreshSchedulerRegistration();
}

Ref<Owoc> RoomPlantGrowth::TryGetNearestFruit(Vector3 point, float maxDistance) const {
    Ref<Owoc> nearest;
    float limit = maxDistance * maxDistance;
    for (const auto& [cell, fruit] : fruits) {
        if (!HasLiveFruit(cell)) continue;
        const float distance = (fruit->object->Position() - point).LengthSquared();
        // The limit shrinks with each closer fruit; one exactly at maxDistance still counts.
        if (distance > limit) continue;
        limit = distance;
        nearest = fruit;
    }
    return nearest;
}

bool RoomPlantGrowth::TryCollectNearbyFruitToRoomStorageOrBin(Vector3 playerPosition, float maxDistance) {
    if (!initialized || paused || !ZasobyEmiter::instance) return false;
    const Ref<Owoc> fruit = TryGetNearestFruit(playerPosition, maxDistance);
    if (!fruit || fruit->IleDaje <= 0) return false;
    const Zasoby::ItemType type = fruit->CoDajeT;
    for (const Ref<Pulki>& shelf : shelves) {
        if (!shelf || !shelf->object->Active() || !shelf->MagazynNaStatku || !shelf->CzyMogePrzyjacZasob(type)) continue;
        // Items on their way already take up room. With space for 20, 15 there and 3 coming, 2 are
        // free, so a fruit of 3 goes on to the next shelf. It is never split.
        if (shelf->MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - shelf->obecnaLiczbaPrzedmiotow - shelf->PrzedmiotyKtoreDoMnieLeca < fruit->IleDaje) continue;
        for (int i = 0; i < fruit->IleDaje; ++i) shelf->WyslamPrzedmiotDoCiebie();
        fruit->Collect(shelf->object, [type](int count) {
            if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajeZasobyDoMagazynow(type, count);
        });
        return true;
    }
    // Only when no shelf can take the whole fruit does the nearest bin get it.
    const Ref<AsortymentStatkuSO> assortment = Assets::Find<AsortymentStatkuSO>("Ship/Assortment");
    const Ref<Object> place = assortment ? assortment->GetNajblizszyKosz(playerPosition) : nullptr;
    const Ref<Kosz> bin = place && place->Active() ? place->Get<Kosz>() : nullptr;
    if (!bin) return false;
    fruit->Collect(bin->object, [bin, type](int count) {
        // The bin is checked on each pass, since it may be gone by the time the callback runs.
        for (int i = 0; bin && i < count; ++i) bin->Przyjmij(type);
    });
    return true;
}
