#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/ship/plants/PlantGrowthState.h"
#include "game/ship/plants/RoomPlantGrowthSettings.h"

class ConnectionPoint;
class ObiektZapisywalny;
class Owoc;
class PlantGrowthPrefabSettings;
class PlantGrowthView;
class PlantRoomInteractable;
class PlantWaterIndicator;
class PlantWaterInteractable;
class Pulki;
class ShipPlantGrowthScheduler;
class SpriteRenderer;

// The plant of a room of the ship. It grows cell by cell, as a tree, on the grid of RoomPlantGrowthSettings, and through
// openings into the next rooms. Water comes from the seed of a room with a tank, along all branches; what it doesn't reach
// withers. The ship's builder calls Initialize once.
//   RoomPlantGrowth.cpp        setting up, time, the branches
//   RoomPlantGrowthSteps.cpp   growing and spreading
//   RoomPlantGrowthReach.cpp   which cells water reaches
//   RoomPlantGrowthCutting.cpp cutting and fire
//   RoomPlantGrowthWater.cpp   the tank, drought, withering
//   RoomPlantGrowthFruit.cpp   fruit
//   RoomPlantGrowthSave.cpp    the saved game
class RoomPlantGrowth : public Component, public IUsun {
public:
    static constexpr float Unlimited = 3.4028235e38f;   // a distance

    void Initialize(const Ref<Room>& room, const Ref<ObiektZapisywalny>& persistentObject, const Ref<ShipPlantGrowthScheduler>& scheduler, const Ref<Grid>& shipGrid, bool isNewlyBuilt);
    void SetPlacementPreviewPaused(bool paused);        // the player moves the room
    bool IsBeingMoved() const { return paused; }
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    const PlantGrowthState& State() const { return state; }
    const RoomPlantGridLayout& Layout() const { return layout; }
    bool HasPlant() const { return !state.OccupiedCells.empty(); }
    bool IsInteriorFull() const { return state.Phase == PlantGrowthPhase::InteriorFull; }
    bool IsWaterRoot() const { return initialized && settings->StartsWithSeed; }
    bool HasRootSeed() const;
    bool ParticipatesInConnectivity() const { return initialized && !paused && ActiveAndEnabled(); }
    int GetSeedCellIndex() const;
    Vector3 GetCellCenter(int cell) const;              // in the room
    Vector3 GetNodePosition(int cell) const;            // in the world

    // --- Cutting; each says how many cells went. A permanent seed stays.
    int RemoveSingleCell(int cell, bool burned);
    int CutBranchFromCell(int cell);                    // with all that grew from it
    int CutAtWorldPosition(Vector3 point, float worldRadius);   // the branch nearest to it; radius 0: as near as a cell is wide
    bool TryGetNearestCuttableNode(Vector3 point, float maxDistance, int& cell, Vector3& cellWorldPosition) const;

    // --- Fire
    void SetFireScorch(int cell, float progress);       // 0 to 1; seen after RefreshFireScorchVisuals
    void RefreshFireScorchVisuals();
    void ClearFireScorch(int cell);
    int BurnSingleCell(int cell);

    // --- Water
    float WaterNormalized() const;                      // 0 to 1
    bool NeedsWater() const;
    bool CanWaterFromShip() const;
    bool TryWaterFromShip(const Ref<Object>& player);   // pours one unit of the ship's water
    float AutoWaterDistance() const;
    float AutoWaterInterval() const;
    float GetWaterGrowthMultiplier() const;             // 0 to 1
    bool IsDroughtActive() const { return waterSource && waterSource->state.DroughtActive; }    // where its water comes from
    bool IsDroughtRecoveryActive() const { return waterSource && waterSource->Recovers(); }
    float GetWitherProgress(int cell) const;            // 0 to 1
    Color GetWitherTargetColor(int cell) const;

    // --- Fruit
    bool TryCollectNearbyFruitToRoomStorageOrBin(Vector3 playerPosition, float maxDistance);
    void HandleFruitCollected(Ref<Owoc> fruit);

    // --- For ShipPlantGrowthScheduler
    bool SchedulerTick(float deltaTime);                // false: it rests
    int ConnectivityCellCount() const { return layout.CellCount(); }
    void PrepareHydrationPass();
    void SeedHydrationFromRoot();
    bool PropagateHydrationWithinRoom();
    bool PropagateHydrationAcrossConnections();
    bool MarkHydratedFromSource(int cell, const Ref<RoomPlantGrowth>& source, int distance);
    void CompleteHydrationPass();
    bool TryGetFarthestHydratedCell(const Ref<RoomPlantGrowth>& source, int& cell, int& distance) const;

    void OnEnable();
    void OnDisable();

private:
    static constexpr int Unreached = 2147483647, NotGrown = -2;
    struct CellInfo {
        bool grown = false, hydrated = false, excluded = false;
        int distance = Unreached;    // links to the seed that waters it
        int parent = NotGrown;
        int candidateParent = NotGrown;
    };

    // Setting up
    bool Valid(int cell) const { return cell >= 0 && cell < static_cast<int>(cells.size()); }
    bool Grown(int cell) const { return Valid(cell) && cells[static_cast<size_t>(cell)].grown; }
    bool Hydrated(int cell) const { return Grown(cell) && cells[static_cast<size_t>(cell)].hydrated; }
    bool IsPermanentSeed(int cell) const { return settings->SeedIsPermanent && cell == GetSeedCellIndex(); }
    void Plant(int cell);
    void RebuildOccupancyCache();
    int FindEarlierNeighbour(size_t entry) const;
    void NormalizeLoadedState();
    void Show(int newlyGrownCell = -1);
    bool ShouldSchedulerRun() const;
    void RefreshSchedulerRegistration();
    void RefreshInteractionProxy();
    void RequestReach();

    // Random numbers, the same ones for the same name
    uint32_t CreateInitialRandomState() const;
    uint32_t NextRandom();
    float NextRandom01() { return static_cast<float>(NextRandom() & 0xFFFFFF) / 16777215.0f; }
    float RollRange(float first, float second);

    // Steps
    bool TryGrowOneStep();
    void BuildCandidateList();
    void AddCandidate(int cell, int from);
    int ChooseGrowthCandidate();
    float CurrentInterval() const;
    float InitialDelay() const;
    int RollBurstStepCount();
    float GetDelayAfterSuccessfulStep();
    int GetSpreadThresholdCellCount() const;
    bool HasReachedSpreadThreshold() const { return HasPlant() && static_cast<int>(state.OccupiedCells.size()) >= GetSpreadThresholdCellCount(); }
    bool TrySpreadIfReady();
    bool TrySeedCell(int cell);
    int GetEntryCellIndex(const Ref<ConnectionPoint>& point) const;
    static Ref<RoomPlantGrowth> Beyond(const Ref<ConnectionPoint>& point, Ref<ConnectionPoint>& entry);

    // Cutting
    void FinalizeCut();
    void ScorchPermanentSeed(int cell);

    // Water
    float MaxWater() const;
    float GetRoomPlantWitherProgress() const;                             // of the plant that drinks here, 0 to 1
    float BlackSeconds() const;
    float RecoverySeconds() const;
    bool Recovers() const { return state.DroughtRecoveryRemainingSeconds > 0.001f; }
    void ConsumeWaterForElapsedTime(float elapsed, bool refresh);
    void UpdateDroughtState();
    void StartWithering(int cell);
    void CancelWithering(int cell);
    bool RemoveWitheringForCell(int cell);
    void TickWithering(float deltaTime);
    void AddActiveDecayTime(float elapsed);
    int FarthestReadyDetachedCell() const;
    void ProcessDroughtRemoval(float elapsed);
    void NormalizeWitheringState();
    void RefreshWaterObjects();
    void RefreshRoomPlantVisual();

    // Fruit
    void ScheduleFruitForCell(int cell);
    void UpdateFruitMaturation();
    bool SpawnFruit(int cell);
    void RemoveFruitForCell(int cell);
    void DespawnFruitInstance(int cell);
    void DespawnAllFruitInstances();
    bool HasLiveFruit(int cell) const;
    void RefreshFruitPendingFlag();
    void NormalizeFruitState();
    Ref<Owoc> TryGetNearestFruit(Vector3 point, float maxDistance) const;
    Vector3 FruitPosition(int cell) const;

    // The saved game
    std::string Key(const char* suffix) const;
    bool LoadState();
    void SaveIfDirty();
    void DeleteSavedState();

    PlantGrowthState state;
    RoomPlantGridLayout layout;
    const RoomPlantGrowthSettings* settings = nullptr;  // the room's own
    Ref<Room> room;
    Ref<ObiektZapisywalny> persistentObject;
    Ref<PlantGrowthPrefabSettings> profile;             // may be none
    Ref<ShipPlantGrowthScheduler> scheduler;
    Ref<PlantGrowthView> view;
    Ref<PlantRoomInteractable> handle;
    Ref<PlantWaterIndicator> gauge;
    Ref<PlantWaterInteractable> waterTrigger;
    std::vector<Ref<Pulki>> shelves;
    Ref<Object> lushPlant, witheredPlant;               // in a pot: shows from afar whether the vine is dry; may be none
    std::vector<std::pair<Ref<SpriteRenderer>, Color>> pottedColors;
    Ref<RoomPlantGrowth> waterSource;                   // the room whose water reaches this one
    std::vector<CellInfo> cells;
    std::vector<int> candidates;
    std::unordered_map<int, Ref<Owoc>> fruits;          // that hang, by cell
    std::unordered_map<int, float> scorch;              // by cell, 0 to 1
    int growable = 0, loadedVersion = 0;
    float fruitCheckCountdown = 0, witherCountdown = 0, decayTime = 0, thirstTime = 0;
    bool initialized = false, dirty = false, paused = false, pendingFruit = false, reachChanged = false;
};
