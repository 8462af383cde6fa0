/*
 * Keeps a plant's state in the place's dictionaries and reads it back. Key names, their positions
 * in the three tables and the order of the values in SaveIfDirty belong together, and LoadState
 * picks values by the same positions. The saved version decides which fields are read, and the
 * rest keep their defaults. Deleting goes through the whole tables, so keys that are no longer
 * written disappear too.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Object.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/plants/RoomPlantGrowth.h"

// Each value has a key of its own: the room's saved name and one of these.
static constexpr int SaveVersion = 8, WithWithering = 6, WithRecovery = 8;   // since when
static constexpr const char* Version = "__PlantGrowthVersion";
// Positions count here: saving writes the first five in this order, and loading asks for them by
// number. A new key put in the middle would shift the others onto wrong values.
static constexpr const char *Ints[] = {Version, "__PlantGrowthPhase", "__PlantGrowthRandom", "__PlantGrowthBurstSteps", "__PlantGrowthDroughtActive",
                                       "__PlantGrowthDroughtStartedAt", "__PlantGrowthDroughtNextCutAt"};   // the last two are of older games
static constexpr const char *Floats[] = {"__PlantGrowthTime", "__PlantGrowthSpreadCooldown", "__PlantGrowthWater", "__PlantGrowthDroughtElapsed", "__PlantGrowthDroughtCutCountdown",
                                         "__PlantGrowthDroughtRecoveryRemaining", "__PlantGrowthDroughtRecoveryStartProgress"};
static constexpr const char *Lists[] = {"__PlantGrowthCells", "__PlantGrowthParents", "__PlantGrowthFruitCells", "__PlantGrowthFruitReadyAt", "__PlantGrowthWitheringCells",
                                        "__PlantGrowthWitherElapsedTenths", "__PlantGrowthWitherStartedAt", "__PlantGrowthWitherReadyAt"};   // these two as well

// Rooms with the same name would share one saved plant, and a room whose name changes no longer
// finds its own.
std::string RoomPlantGrowth::Key(const char* suffix) const { return (persistentObject ? persistentObject->Nazwa : object->name) + suffix; }

bool RoomPlantGrowth::LoadState() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    // The version key stands for the whole save: without it nothing is read and the present state
    // stays as it is.
    if (!place || !place->dane_miejsca || !place->dane_miejsca->DictInt || !place->dane_miejsca->DictInt->Contains(Key(Version))) return false;
    auto list = [&](int which) {
        const List<int> saved = place->LoadListInt(Key(Lists[which]));
        return saved ? *saved : std::vector<int>();
    };
    auto number = [&](int which) { return place->LoadFloat(Key(Floats[which])); };
    loadedVersion = place->LoadInt(Key(Version));
    state = {};
    state.OccupiedCells = list(0);
    state.ParentCells = list(1);
    state.FruitCells = list(2);
    state.FruitReadyAtUnix = list(3);
    state.WitheringCells = list(4);
    // The cast undoes the one in SaveIfDirty, so a random state above the range of int comes back
    // unchanged.
    state.RandomState = static_cast<uint32_t>(place->LoadInt(Key(Ints[2])));
    state.StepsRemainingInBurst = place->LoadInt(Key(Ints[3]));
    state.TimeUntilNextStep = number(0);
    state.SpreadCooldownRemaining = number(1);
    state.WaterAmount = number(2);
    // A save of version 7 brings its withering times and drought but no recovery. Below 6 the
    // withering cells come without times, a gap that NormalizeWitheringState fills with zeros.
    if (loadedVersion >= WithWithering) {
        for (int tenths : list(5)) state.WitherElapsedSeconds.push_back(static_cast<float>(std::max(tenths, 0)) * 0.1f);
        state.DroughtActive = place->LoadInt(Key(Ints[4])) != 0;
        state.DroughtElapsedSeconds = number(3);
        state.DroughtCutCountdown = number(4);
    }
    if (loadedVersion >= WithRecovery) {
        state.DroughtRecoveryRemainingSeconds = number(5);
        state.DroughtRecoveryStartProgress = number(6);
    }
    return true;
}

void RoomPlantGrowth::SaveIfDirty() {
    if (!initialized) return;
    // Time gathered since the last tick is counted first, as it may itself set dirty. The exchange
    // empties both counters, so the next tick doesn't count it again.
    ConsumeWaterForElapsedTime(std::exchange(thirstTime, 0.0f), false);
    AddActiveDecayTime(std::exchange(decayTime, 0.0f));
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    // Leaving here keeps dirty set, so a later call can still save the changes.
    if (!dirty || !persistentObject || !place || !place->dane_miejsca) return;
    std::vector<int> tenths;
    // Seconds go into an integer list as tenths: 12.34 becomes 123 and loads as 12.3. The upper
    // limit keeps the cast within the range of int.
    for (float seconds : state.WitherElapsedSeconds) tenths.push_back(static_cast<int>(std::min(std::nearbyint(std::max(seconds, 0.0f) * 10.0), 2147483647.0)));
    const int ints[] = {SaveVersion, static_cast<int>(state.Phase), static_cast<int>(state.RandomState), state.StepsRemainingInBurst, state.DroughtActive ? 1 : 0};
    const float floats[] = {state.TimeUntilNextStep, state.SpreadCooldownRemaining, state.WaterAmount, state.DroughtElapsedSeconds, state.DroughtCutCountdown,
                            state.DroughtRecoveryRemainingSeconds, state.DroughtRecoveryStartProgress};
    const std::vector<int>* lists[] = {&state.OccupiedCells, &state.ParentCells, &state.FruitCells, &state.FruitReadyAtUnix, &state.WitheringCells, &tenths};
    for (size_t i = 0; i < std::size(ints); ++i) place->SaveInt(Key(Ints[i]), ints[i]);
    for (size_t i = 0; i < std::size(floats); ++i) place->SaveFloat(Key(Floats[i]), floats[i]);
    for (size_t i = 0; i < std::size(lists); ++i) place->SaveListInt(Key(Lists[i]), List<int>::New(*lists[i]));
    dirty = false;
}

// With initialized off before the keys go, a later SaveIfDirty returns at once and can't write
// them back.
void RoomPlantGrowth::UsunZmienneTegoObiektu() {
    DespawnAllFruitInstances();
    initialized = false;   // it keeps nothing from now on
    DeleteSavedState();
}

void RoomPlantGrowth::DeleteSavedState() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    if (!place || !place->dane_miejsca) return;
    for (const char* suffix : Ints) place->DeleteInt(Key(suffix));
    for (const char* suffix : Floats) place->UsunDaneZFloat(Key(suffix));
    for (const char* suffix : Lists) place->DeleteListInt(Key(suffix));
}
