/*
 * Opens holes through floors that two rooms share: where a floor block is destroyed, the standing
 * blocks in the same place have their colliders cut. CollectSegments takes down the blocks as
 * world rectangles, RebuildSegment puts fragments in place of a cut collider, and
 * UpdateFloorVisual then shows the masks of holes that nobody fits through. What was changed stays
 * in three maps shared by all calls and has to be undone before a block is cut again. Rebuild does
 * this for all given rooms, RefreshAround for the blocks that touch changed ones. CanCloseAt and
 * WayOut deal with whoever stands where a block is to close.
 */
#include "game/ship/layout/SharedFloorCollision.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "engine/ai/Paths.h"
#include "engine/math/Rect.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/OnLayer.h"
#include "game/interiors/Room.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

namespace {

constexpr float MinimumSharedFraction = 0.5f;     // a hole counts where it covers so much of a block, or lies in it so far
constexpr float MinimumFragmentSize = 0.01f;      // smaller rests are dropped
constexpr float WholeWallFraction = 0.85f;        // a wall covered so far goes whole
// In world units and on both axes, so a wall that merely touches the edge of a hole does not block
// it.
constexpr float MeaningfulBlockerOverlap = 0.1f;
constexpr float SameSpot = 0.25f;

// A floor block is cut by holes of other rooms, a front wall by holes on its own spot, whatever
// their room.
enum class SegmentKind { Floor, FrontWall };

// A block as it was when collected. Collider is never null in a collected segment, as only blocks
// with a usable rectangle are taken in.
struct Segment {
    Ref<Room> Room;
    Ref<BoxLife> Life;
    Ref<BoxCollider> Collider;
    Rect WorldRect;
    SegmentKind Kind = SegmentKind::Floor;
};

// What was changed, to be undone. A block that went whole has no fragments, but an entry.
std::unordered_map<Ref<BoxLife>, std::vector<Ref<BoxCollider>>> Fragments;   // in place of its own collider
std::unordered_map<Ref<BoxLife>, bool> WallMaskStates;                       // was its look shown, before it was hidden
std::unordered_map<Ref<BoxLife>, bool> SealedFloorMaskStates;                // and before it was shown

// The remainder is taken to the nearest full turn, so 359.995 becomes -0.005 and passes, while 180
// does not.
bool SameSide(float angle) { return std::fabs(std::remainder(angle, 360.0f)) <= 0.01f; }

// Fails for a missing, turned or empty box, because the cutting works only on upright rectangles.
// The scale is taken without its sign, so a mirrored block keeps a positive size.
bool TryGetWorldRect(const Ref<BoxCollider>& box, Rect& rect) {
    if (!box || !SameSide(box->object->Angle())) return false;
    Vector3 scale = box->object->WorldScale();
    Vector2 size(std::fabs(scale.x) * box->Size().x, std::fabs(scale.y) * box->Size().y);
    if (size.x <= 0 || size.y <= 0) return false;
    Vector2 low = box->object->PointToWorld(Vector3(box->Offset())).XY() - size / 2;
    rect = {low.x, low.y, size.x, size.y};
    return true;
}

bool TouchesAny(const Rect& place, const std::vector<Rect>& others) {
    return std::ranges::any_of(others, [&](const Rect& other) { return other.Overlaps(place); });
}

// Null for a collider of another shape; TryGetWorldRect then refuses it.
Ref<BoxCollider> BoxOf(const BoxLife& life) { return dynamic_cast<BoxCollider*>(life.Col.get()); }

std::vector<Segment> CollectSegments(const std::vector<Ref<Room>>& rooms, const Ref<Room>& extra) {
    std::vector<Segment> segments;
    auto collect = [&](const Ref<Room>& room) {
        Ref<RoomInfo> info = room && room->object->Active() ? room->object->Get<RoomInfo>() : nullptr;
        if (!info) return;
        for (const Ref<BoxLife>& life : info->Sciany) {
            if (!life || !life->object->Active()) continue;
            // A block below both the floor and the front wall counts as floor. One below neither
            // is left out.
            bool floor = room->Podloga && life->object->IsBelow(*room->Podloga->object);
            if (!floor && !(room->ScianyFront && life->object->IsBelow(*room->ScianyFront->object))) continue;
            Segment segment{room, life, BoxOf(*life), {}, floor ? SegmentKind::Floor : SegmentKind::FrontWall};
            if (TryGetWorldRect(segment.Collider, segment.WorldRect)) segments.push_back(segment);
        }
    };
    for (const Ref<Room>& room : rooms) collect(room);
    // An extra room that is also in the list would otherwise bring in its blocks twice.
    if (extra && std::ranges::find(rooms, extra) == rooms.end()) collect(extra);
    return segments;
}

// --- Undoing -----------------------------------------------------------------------------------------------------------------

constexpr float RefreshedSide = 5;
void RefreshPaths(Vector2 at) { Paths::Refresh({at.x - RefreshedSide / 2, at.y - RefreshedSide / 2, RefreshedSide, RefreshedSide}); }

// The block is passed by value, since a reference to a key of the map would dangle after the
// erase. Its own collider stays as it is here; RebuildSegment switches it on again if no hole cuts
// the block.
void ResetSegment(Ref<BoxLife> life) {
    if (auto found = Fragments.find(life); found != Fragments.end()) {
        for (const Ref<BoxCollider>& fragment : found->second) {
            if (!fragment) continue;
            // Switched off first, so it stops blocking now, whenever the removal itself takes
            // place.
            fragment->SetEnabled(false);
            Destroy(Ref<Component>(fragment));
        }
        Fragments.erase(found);
        if (life) RefreshPaths(life->object->Position().XY());
    }
    if (auto found = WallMaskStates.find(life); found != WallMaskStates.end()) {
        // The old look returns only to a block that still stands. For one destroyed since, the
        // entry is dropped and the mask left alone.
        if (life && life->MaskaDoWylaczenia && !life->IsDestroyed()) life->MaskaDoWylaczenia->SetActive(found->second);
        WallMaskStates.erase(found);
    }
}

// The reverse of the wall case: the mask goes back only while the block is still destroyed, so a
// repaired block keeps its present look.
void ResetFloorVisual(Ref<BoxLife> life) {
    auto found = SealedFloorMaskStates.find(life);
    if (found == SealedFloorMaskStates.end()) return;
    if (life && life->MaskaDoWylaczenia && life->IsDestroyed()) life->MaskaDoWylaczenia->SetActive(found->second);
    SealedFloorMaskStates.erase(found);
}

// --- Cutting -----------------------------------------------------------------------------------------------------------------

Rect Shared(const Rect& a, const Rect& b) {   // below 0: they lie apart
    Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    return Rect::FromCorners(low, {std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)});
}

// Measured on each axis against the smaller of the two: a block 4 wide and a hole 2 wide need to
// share at least 1. Rectangles that lie apart give a negative size and fail.
bool TryGetSharedArea(const Rect& block, const Rect& hole, Rect& area) {
    area = Shared(block, hole);
    return area.width >= MinimumSharedFraction * std::min(block.width, hole.width) && area.height >= MinimumSharedFraction * std::min(block.height, hole.height);
}

void Subtract(std::vector<Rect>& remaining, const Rect& hole) {
    // Runs backwards because it erases and appends. New pieces land behind the index and need no
    // second look, as they no longer meet the hole.
    for (size_t i = remaining.size(); i-- > 0;) {
        Rect whole = remaining[i], cut = Shared(whole, hole);
        if (cut.width <= 0 || cut.height <= 0) continue;
        remaining.erase(remaining.begin() + static_cast<std::ptrdiff_t>(i));
        // Left and right pieces take the full height, those below and above only the width of the
        // cut, so none overlap. A hole from 4 to 6 through the full height of a block from 0 to 10
        // leaves 0 to 4 and 6 to 10; the other two have no height and are dropped.
        for (Rect piece : {Rect(whole.x, whole.y, cut.x - whole.x, whole.height), Rect(cut.Max().x, whole.y, whole.Max().x - cut.Max().x, whole.height),
                           Rect(cut.x, whole.y, cut.width, cut.y - whole.y), Rect(cut.x, cut.Max().y, cut.width, whole.Max().y - cut.Max().y)}) {
            if (piece.width >= MinimumFragmentSize && piece.height >= MinimumFragmentSize) remaining.push_back(piece);
        }
    }
}

Ref<BoxCollider> MakeFragment(const BoxCollider& source, const Rect& area) {
    Object& object = *source.object;
    Vector3 scale = object.WorldScale();
    // The sizes below are divided by the scale. On null the caller gives up the cut and keeps the
    // whole collider.
    if (std::fabs(scale.x) < 0.0001f || std::fabs(scale.y) < 0.0001f) return nullptr;
    Ref<BoxCollider> fragment = object.Add<BoxCollider>();
    // Kept off until it is fully set up, so it never acts with half its settings.
    fragment->SetEnabled(false);
    fragment->SetTrigger(source.Trigger());
    fragment->SetDensity(source.Density());
    fragment->SetFriction(source.Friction());
    fragment->SetBounce(source.Bounce());
    fragment->SetMeets(source.Meets());
    fragment->SetOffset(object.PointToLocal(Vector3(area.Center())).XY());
    // The collider's size is local: an area 4 wide on an object of scale 2 needs a size of 2.
    Vector2 size(area.width / std::fabs(scale.x), area.height / std::fabs(scale.y));
    fragment->SetSize(size);
    // The edge radius may not exceed half of a narrow fragment.
    fragment->SetEdgeRadius(std::min({source.EdgeRadius(), size.x / 2, size.y / 2}));
    fragment->SetEnabled(true);
    return fragment;
}

bool OnOneSpot(const Segment& a, const Segment& b) {
    Vector3 away = a.Life->object->Position() - b.Life->object->Position();
    return std::fabs(away.x) <= SameSpot && std::fabs(away.y) <= SameSpot;
}

void RebuildSegment(const Segment& segment, const std::vector<Segment>& all) {
    // A destroyed block is itself a hole, so there is nothing to cut.
    if (segment.Life->IsDestroyed()) return;
    std::vector<Rect> remaining{segment.WorldRect};
    bool cut = false, whole = false;
    for (const Segment& hole : all) {
        if (hole.Kind != SegmentKind::Floor || hole.Life == segment.Life || !hole.Life->IsDestroyed()) continue;
        // A floor ignores holes of its own room, where the neighbouring blocks stay whole. A front
        // wall reacts only to a hole on its own spot.
        if (segment.Kind == SegmentKind::Floor ? hole.Room == segment.Room : !OnOneSpot(segment, hole)) continue;
        Rect area;
        if (!TryGetSharedArea(segment.WorldRect, hole.WorldRect, area)) continue;
        cut = true;
        // For a wall 2 wide and 1 high, a shared area of 1.8 by 0.9 covers 0.9 on both axes and
        // takes it whole; 1.6 by 0.9 covers only 0.8 of the width and leaves a fragment.
        whole = segment.Kind == SegmentKind::FrontWall && area.width >= WholeWallFraction * segment.WorldRect.width &&
                area.height >= WholeWallFraction * segment.WorldRect.height;
        if (whole) {
            remaining.clear();
            break;
        }
        // Each hole cuts what the ones before it left over, so several holes add up.
        Subtract(remaining, area);
    }
    std::vector<Ref<BoxCollider>> fragments;
    if (cut) {
        for (const Rect& area : remaining) {
            if (Ref<BoxCollider> fragment = MakeFragment(*segment.Collider, area)) fragments.push_back(fragment);
        }
    }
    // All or nothing: if one fragment could not be made, the others go too and the whole collider
    // is used, rather than leave a gap where the block stands.
    if (!cut || fragments.size() < remaining.size()) {
        for (const Ref<BoxCollider>& fragment : fragments) Destroy(Ref<Component>(fragment));
        segment.Collider->SetEnabled(true);
        return;
    }
    segment.Collider->SetEnabled(false);
    // This overwrites an older entry, so ResetSegment must have run before, or the earlier
    // fragments would stay on the object with nobody to remove them. An empty list is kept too: it
    // tells IsSealed that the wall is out of the way.
    Fragments[segment.Life] = fragments;
    if (const Ref<Object>& mask = segment.Life->MaskaDoWylaczenia; whole && mask) {
        // The look has to be noted before it is hidden, as ResetSegment brings back just this
        // state.
        WallMaskStates[segment.Life] = mask->ActiveSelf();
        mask->SetActive(false);
    }
    RefreshPaths(segment.WorldRect.Center());
}

// --- Holes that nobody fits through --------------------------------------------------------------------------------------------

// Solid colliders on the captain himself, not on what he carries.
template <class Call>
void EachPlayerCollider(Call&& call) {
    for (const Ref<Object>& player : FindObjectsWithTag("Player")) {
        if (!player->Active()) continue;
        for (const Ref<Collider>& collider : player->GetAll<Collider>()) {
            if (collider->Enabled() && !collider->Trigger()) call(*collider);
        }
    }
}

float GetPlayerWidth() {
    constexpr float Least = 1.35f, Room = 0.05f;
    float width = Least;
    // A collider 1.4 wide gives 1.45, one 1.2 wide leaves the least width of 1.35, which also
    // holds when there is no player.
    EachPlayerCollider([&](const Collider& collider) { width = std::max(width, collider.GetBounds().Size().x + Room); });
    return width;
}

bool Blocked(const Rect& place) {
    // At most 32 colliders are looked at.
    Ref<Collider> found[32];
    int count = Physics::OverlapBox(place.Center(), place.Size(), 0, ContactFilter(LayerMask::Of({OnLayer::ShipWalls}), false), found);
    return std::any_of(found, found + count, [&](const Ref<Collider>& collider) {
        Bounds bounds = collider->GetBounds();
        Rect area = Shared(Rect::FromCorners(bounds.Min().XY(), bounds.Max().XY()), place);
        return area.width > MeaningfulBlockerOverlap && area.height > MeaningfulBlockerOverlap;
    });
}

bool IsSealed(const Segment& hole, const std::vector<Segment>& all, float playerWidth) {
    if (hole.WorldRect.width < playerWidth) return true;
    for (const Segment& wall : all) {
        if (wall.Kind != SegmentKind::FrontWall || wall.Life->IsDestroyed() || !OnOneSpot(wall, hole) || !wall.WorldRect.Overlaps(hole.WorldRect)) continue;
        auto fragments = Fragments.find(wall.Life);
        // Only a front wall that went whole, with its collider off and an empty entry in
        // Fragments, lets somebody through. With fragments left, or no entry at all, it still
        // closes the hole.
        if (wall.Collider->Enabled() || fragments == Fragments.end() || !fragments->second.empty()) return true;
    }
    return Blocked(hole.WorldRect);
}

void UpdateFloorVisual(const Segment& segment, const std::vector<Segment>& all, float playerWidth) {
    const Ref<Object>& mask = segment.Life->MaskaDoWylaczenia;
    // Only a destroyed floor block that is sealed gets its mask shown; an open hole keeps its
    // look.
    if (segment.Kind != SegmentKind::Floor || !segment.Life->IsDestroyed() || !mask || !IsSealed(segment, all, playerWidth)) return;
    SealedFloorMaskStates[segment.Life] = mask->ActiveSelf();
    mask->SetActive(true);
}

// A copy of the keys, because the resets erase from the map and would break a loop running over
// it.
template <class T>
std::vector<Ref<BoxLife>> Keys(const std::unordered_map<Ref<BoxLife>, T>& map) {
    std::vector<Ref<BoxLife>> keys;
    for (const auto& [life, state] : map) keys.push_back(life);
    return keys;
}

}

void SharedFloorCollision::Rebuild(const std::vector<Ref<Room>>& rooms, const Ref<Room>& extra) {
    for (const Ref<BoxLife>& life : Keys(Fragments)) ResetSegment(life);
    for (const Ref<BoxLife>& life : Keys(WallMaskStates)) ResetSegment(life);
    for (const Ref<BoxLife>& life : Keys(SealedFloorMaskStates)) ResetFloorVisual(life);
    std::vector<Segment> segments = CollectSegments(rooms, extra);
    // Every block is cut before any look is decided, since IsSealed reads the colliders and
    // fragments of the walls around a hole.
    for (const Segment& segment : segments) RebuildSegment(segment, segments);
    float playerWidth = GetPlayerWidth();
    for (const Segment& segment : segments) UpdateFloorVisual(segment, segments, playerWidth);
}

void SharedFloorCollision::RefreshAround(const std::vector<Ref<Room>>& rooms, const Ref<Room>& extra, const std::vector<Ref<BoxLife>>& changed) {
    std::vector<Rect> places;
    for (const Ref<BoxLife>& life : changed) {
        Rect place;
        // Without a rectangle for a changed block its surroundings are unknown, so everything is
        // rebuilt.
        if (!life || !TryGetWorldRect(BoxOf(*life), place)) return Rebuild(rooms, extra);
        places.push_back(place);
    }
    // Rooms far away have no part in it.
    std::vector<Ref<Room>> near;
    for (const Ref<Room>& room : rooms) {
        if (!room) continue;
        Bounds bounds = room->GetBounds();
        constexpr float Walls = 2;
        Rect around(bounds.Min().x - Walls, bounds.Min().y - Walls, bounds.Size().x + 2 * Walls, bounds.Size().y + 2 * Walls);
        // A room counts as near up to 2 units beyond its bounds: one from x = 0 to 10 is tested
        // from -2 to 12.
        if (TouchesAny(around, places)) near.push_back(room);
    }
    // The holes are looked for among all blocks of the near rooms, but only blocks touching a
    // changed place are reset and cut again.
    std::vector<Segment> segments = CollectSegments(near, extra), touched;
    std::ranges::copy_if(segments, std::back_inserter(touched), [&](const Segment& segment) { return TouchesAny(segment.WorldRect, places); });
    for (const Segment& segment : touched) {
        ResetFloorVisual(segment.Life);
        ResetSegment(segment.Life);
        RebuildSegment(segment, segments);
    }
    float playerWidth = GetPlayerWidth();
    for (const Segment& segment : touched) UpdateFloorVisual(segment, segments, playerWidth);
}

// What has to be free before a block can close: its own place and a little around it.
static bool TryGetFreePlace(const Ref<BoxLife>& block, Rect& around) {
    constexpr float Room = 0.1f;
    Rect place;
    if (!block || !TryGetWorldRect(BoxOf(*block), place)) return false;
    around = Rect(place.x - Room, place.y - Room, place.width + 2 * Room, place.height + 2 * Room);
    return true;
}

bool SharedFloorCollision::CanCloseAt(const Ref<BoxLife>& block) {
    Rect around;
    // A block without a usable rectangle has no place to keep free, so it may close.
    if (!TryGetFreePlace(block, around)) return true;
    bool free = true;
    EachPlayerCollider([&](const Collider& collider) {
        Bounds bounds = collider.GetBounds();
        // One player collider that reaches into the place, or within 0.1 of it, is enough to
        // refuse.
        free &= !around.Overlaps(Rect::FromCorners(bounds.Min().XY(), bounds.Max().XY()));
    });
    return free;
}

Vector2 SharedFloorCollision::WayOut(const Ref<BoxLife>& block, const Collider& whose, const std::vector<Ref<Room>>& rooms) {
    constexpr float Beyond = 0.01f;
    Rect around;
    if (!TryGetFreePlace(block, around)) return {};
    const Bounds bounds = whose.GetBounds();
    // The shifts that bring the collider just past each side. With a place from x = 0 to 2 and a
    // collider from 1.5 to 2.5, they are -2.51 to the left and 0.51 to the right.
    const Vector2 low = around.Min() - bounds.Max().XY() - Vector2(Beyond, Beyond), high = around.Max() - bounds.Min().XY() + Vector2(Beyond, Beyond);
    Vector2 ways[] = {{low.x, 0}, {high.x, 0}, {0, low.y}, {0, high.y}};
    const auto outside = [&](Vector2 way) { return std::ranges::none_of(rooms, [&](const Ref<Room>& room) { return room && room->Contains(bounds.center.XY() + way); }); };
    // False sorts before true, so ways that end inside a room come first, and among those the
    // shortest. A longer way into a room beats a short one out of the ship.
    std::ranges::sort(ways, {}, [&](Vector2 way) { return std::pair(outside(way), way.Length()); });
    // Only the place where the collider ends up is tested against the ship's walls, not the
    // stretch between. If all four are blocked, the result is no shift at all.
    const auto free = std::ranges::find_if(ways, [&](Vector2 way) { return !Blocked(Rect::FromCorners(bounds.Min().XY() + way, bounds.Max().XY() + way)); });
    return free == std::end(ways) ? Vector2() : *free;
}
