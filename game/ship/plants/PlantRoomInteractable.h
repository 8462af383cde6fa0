#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

class PlayerStateMenager;
class RoomPlantGrowth;

// Where the captain's eye meets a room's plant: it stands on the branch nearest to him and offers to trim it. Ripe fruit
// near him leaps onto its shelf by itself.
class PlantRoomInteractable : public Component, public IInteractable {
public:
    static constexpr float RefreshInterval = 0.2f, InteractionDistance = 3.5f;   // s, world units
    static constexpr int TrimActionPriority = 50, FruitCollectBatchSize = 3;

    void Initialize(const Ref<RoomPlantGrowth>& ofRoom);
    const Ref<RoomPlantGrowth>& Growth() const { return growth; }
    int TargetCell() const { return targetCell; }                // -1: none
    void BeginTrimming();
    int TrimCurrentTarget(Vector3 playerPosition);               // how many cells fell

    // The nearest branch of all rooms.
    static bool TryGetNearestGlobalTarget(Vector3 playerPosition, float maxDistance, Ref<PlantRoomInteractable>& owner, int& cell, Vector3& worldPosition);
    static void ReleaseAllTrimActions();

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }   // its offer is on the bottom button
    bool CanInteract(float Dyst) override;
    void OnClick(int) override { BeginTrimming(); }
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;
    bool GivesWay() const override { return true; }              // it grows over everything

    void OnEnable();
    void Update();
    void OnDisable();

private:
    static inline std::vector<Ref<PlantRoomInteractable>> ActiveInstances;
    Ref<PlayerStateMenager> Captain();
    bool IsPlayerTrimming();
    bool HasTimeForIt();
    bool TryGetTarget(Vector3 playerPosition, float maxDistance, Vector3& worldPosition);
    void RefreshTarget(bool force);
    void RefreshFocusedAction();
    void ReleaseAction();

    Ref<RoomPlantGrowth> growth;
    Ref<PlayerStateMenager> playerState;
    int targetCell = -1;
    bool focused = false, offered = false;
    float nextRefresh = 0, nextCollect = 0, lastStep = 0;        // real time
    Vector3 captainWas;
};
