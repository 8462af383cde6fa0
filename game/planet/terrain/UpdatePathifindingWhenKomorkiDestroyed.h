#pragma once

#include <unordered_map>
#include <vector>

#include "engine/data/Set.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

// Tells the ways of a place what changed in it. Changes that lie close together go out as one, at the end of the frame.
class UpdatePathifindingWhenKomorkiDestroyed : public Component {
public:
    static constexpr int Order = 9500;
    static constexpr float RegionSize = 16;   // world units
    static inline Ref<UpdatePathifindingWhenKomorkiDestroyed> instance;

    float checkInterval = 2;                  // s for which broken cells are gathered
    float updateRadius = 6;                   // world units, the side of the box about a broken cell

    // A square about the point, `radius` wide: this frame, or after so many seconds.
    void UpdateGraphArea(Vector3 worldPosition, float radius);
    void UpdateGraphAreaZOpoznieniem(float delley, Vector3 worldPosition, float radius);
    void CellIsDestroy(Cell PozCeil) { pendingCellUpdates.Add(PozCeil); }

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    struct DelayedAreaUpdate {
        Rect bounds;
        float dueTime;                        // s of game time
        int earliestFrame;
    };
    void AddBoundsToRegions(const Rect& box);
    void MergeRegion(Cell key, const Rect& part);
    void QueuePendingCells();

    Set<Cell> pendingCellUpdates;
    std::unordered_map<Cell, Rect> readyRegions;
    std::vector<DelayedAreaUpdate> delayedAreaUpdates;
    float nextConversion = 0;
};

// On whatever blocks a way: tells when it comes and goes.
class OnEnableDisableUpdatePathfinding : public Component {
public:
    float Radious = 10;                       // world units, the side of the square about it
    bool OnEnableUpdate = true, OnDisableUpdate = true;
    void OnEnable();
    void OnDisable();
};
