/*
 * Gathers changes of the terrain and passes them to Paths as few boxes. Broken cells wait in
 * pendingCellUpdates until the interval is over, delayed squares wait for their time and frame,
 * and both end up in readyRegions, which holds one growing box per region. LateUpdate sends these
 * boxes and empties the map. The second component reports its own square through the shared
 * instance whenever it is switched on or off.
 */
#include "game/planet/terrain/UpdatePathifindingWhenKomorkiDestroyed.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/Paths.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/planet/grid/GridManager.h"

DESCRIBE(UpdatePathifindingWhenKomorkiDestroyed, checkInterval, updateRadius)
DESCRIBE(OnEnableDisableUpdatePathfinding, Radious, OnEnableUpdate, OnDisableUpdate)

static Rect SquareAbout(Vector3 point, float side) { return {point.x - side / 2, point.y - side / 2, side, side}; }

void UpdatePathifindingWhenKomorkiDestroyed::OnEnable() {
    Actions::CellIsDestroy.Add(this, &UpdatePathifindingWhenKomorkiDestroyed::CellIsDestroy);
    // The first gathering lasts a full interval, too, counted from the moment of enabling.
    nextConversion = Time::Now() + checkInterval;
}
void UpdatePathifindingWhenKomorkiDestroyed::OnDisable() { Actions::CellIsDestroy.Remove(this, &UpdatePathifindingWhenKomorkiDestroyed::CellIsDestroy); }

void UpdatePathifindingWhenKomorkiDestroyed::UpdateGraphArea(Vector3 worldPosition, float radius) { AddBoundsToRegions(SquareAbout(worldPosition, radius)); }

void UpdatePathifindingWhenKomorkiDestroyed::UpdateGraphAreaZOpoznieniem(float delley, Vector3 worldPosition, float radius) {
    // A delay of zero or less still waits for the next frame, as earliestFrame is one ahead. Time
    // alone would let it go out in the present one.
    delayedAreaUpdates.push_back({SquareAbout(worldPosition, radius), Time::Now() + std::max(delley, 0.0f), Time::Frame() + 1});
}

// What fits into a region goes whole to that of its middle, the rest is cut along their borders.
void UpdatePathifindingWhenKomorkiDestroyed::AddBoundsToRegions(const Rect& box) {
    // Rounding down keeps the regions equally wide around zero: -1 lies in region -1, not in
    // region 0.
    auto region = [](float at) { return static_cast<int>(std::floor(at / RegionSize)); };
    // Such a box may reach over the border of its region. One from 13 to 19 has its middle at 16
    // and goes whole to region 1, which starts at 16.
    if (box.width <= RegionSize && box.height <= RegionSize) return MergeRegion({region(box.Center().x), region(box.Center().y)}, box);
    // The strict comparison leaves out a region that is merely touched: a box ending at 32 doesn't
    // enter region 2.
    for (int x = region(box.x); static_cast<float>(x) * RegionSize < box.Max().x; ++x) {
        for (int y = region(box.y); static_cast<float>(y) * RegionSize < box.Max().y; ++y) {
            Vector2 low(static_cast<float>(x) * RegionSize, static_cast<float>(y) * RegionSize);
            MergeRegion({x, y}, Rect::FromCorners({std::max(low.x, box.x), std::max(low.y, box.y)},
                                                  {std::min(low.x + RegionSize, box.Max().x), std::min(low.y + RegionSize, box.Max().y)}));
        }
    }
}

void UpdatePathifindingWhenKomorkiDestroyed::MergeRegion(Cell key, const Rect& part) {
    // The first part of a region is stored as it is. Later ones widen it to the box around both,
    // so 0 to 6 and 10 to 16 become 0 to 16, with the gap refreshed as well.
    auto [known, fresh] = readyRegions.try_emplace(key, part);
    if (fresh) return;
    Rect& all = known->second;
    all = Rect::FromCorners({std::min(all.x, part.x), std::min(all.y, part.y)}, {std::max(all.Max().x, part.Max().x), std::max(all.Max().y, part.Max().y)});
}

void UpdatePathifindingWhenKomorkiDestroyed::QueuePendingCells() {
    if (Time::Now() < nextConversion) return;
    nextConversion = Time::Now() + checkInterval;
    // Without a grid the cells stay pending and are tried again after another interval, because
    // the time was already moved on.
    if (!MyGlobalGrid::Instance) return;
    for (Cell cell : pendingCellUpdates) UpdateGraphArea(MyGlobalGrid::Instance->grid->CellToWorld(cell), updateRadius);
    pendingCellUpdates.Clear();
}

void UpdatePathifindingWhenKomorkiDestroyed::LateUpdate() {
    // Cells and due squares must be added before the sending below, so that they merge and go out
    // in the same frame.
    QueuePendingCells();
    std::erase_if(delayedAreaUpdates, [this](const DelayedAreaUpdate& one) {
        bool due = Time::Now() >= one.dueTime && Time::Frame() >= one.earliestFrame;
        // The condition also does the work: a due square is handed over in the same step that
        // drops it from the list.
        if (due) AddBoundsToRegions(one.bounds);
        return due;
    });
    for (const auto& [region, box] : readyRegions) Paths::Refresh(box);   // they wait there until the place has ways
    readyRegions.clear();
}

// Takes the position now, since the object may have moved or gone when the 0.2 s are over. Without
// an instance nothing is told.
static void TellLater(Object& changed, float side) {
    if (UpdatePathifindingWhenKomorkiDestroyed::instance) UpdatePathifindingWhenKomorkiDestroyed::instance->UpdateGraphAreaZOpoznieniem(0.2f, changed.Position(), side);
}

void OnEnableDisableUpdatePathfinding::OnEnable() {
    if (OnEnableUpdate) TellLater(*object, Radious);
}
void OnEnableDisableUpdatePathfinding::OnDisable() {
    if (OnDisableUpdate) TellLater(*object, Radious);
}
