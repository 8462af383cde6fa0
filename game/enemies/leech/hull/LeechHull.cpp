/*
 * Finds the wall block that a leech docks on, the point on it and the direction off the ship.
 * ChooseWall drives it: GatherWalls collects usable blocks, room rectangles and the box around
 * them, then Surface tests each block for a free outer side. Surface refuses everything until
 * hullReady is set, so gathering has to come first. With test walls there are no room rectangles,
 * and that empty list is what switches Surface, DockingHeadDistance and the route planning to
 * their simpler ways.
 */
#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "game/common/fights/Contracts.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

// What the leech knows of the ship: its rooms as rectangles, and the blocks of wall that it may dock on.

using namespace PirateLeechExteriorPath2D;

bool PirateLeechBoss2D::WallValid(const Ref<Collider>& target) const {
    if (!target || !target->ActiveAndEnabled() || target->Trigger() || !hullMask.Has(target->object->layer)) return false;
    const Ref<ITakeDamage> block = target->object->GetAbove<ITakeDamage>();
    return block && block->HitPoints() > 0;
}

// Panels behind others are switched off and break all the same.
bool PirateLeechBoss2D::BreachWallValid(const Ref<Collider>& target) const {
    if (WallValid(target)) return true;
    // An enabled collider that gets here has already failed WallValid, so just switched-off ones
    // go on to the check of the block's own life.
    if (!target || target->Enabled() || !target->object->Active() || target->Trigger() || !hullMask.Has(target->object->layer)) return false;
    const Ref<BoxLife> block = target->object->GetAbove<BoxLife>();
    return block && !block->IsDestroyed() && block->LifeT > 0 && dynamic_cast<BoxCollider*>(target.get());
}

void PirateLeechBoss2D::AddFootprint(const Bounds& room) {
    constexpr float Least = 0.1f;
    // Extents are half sizes: a room 0.2 wide or less is left out.
    if (room.extents.x <= Least || room.extents.y <= Least) return;
    roomFootprints.push_back(RoomFootprint::Of(room));
}

void PirateLeechBoss2D::GatherRoom(const Ref<RoomInfo>& room, bool includeCoveredPanels) {
    for (const Ref<BoxLife>& block : room->Sciany) {
        if (!block) continue;
        const Ref<Collider> solid = block->Col ? block->Col : block->object->Get<Collider>();
        if (includeCoveredPanels ? BreachWallValid(solid) : WallValid(solid)) candidates.push_back(solid);
    }
}

void PirateLeechBoss2D::GatherWalls(bool includeCoveredPanels) {
    candidates.clear();
    roomFootprints.clear();
    if (!testWalls.empty()) {
        for (const Ref<Collider>& one : testWalls) {
            if (includeCoveredPanels ? BreachWallValid(one) : WallValid(one)) candidates.push_back(one);
        }
        return CacheHullBounds(testWalls);
    }
    if (!shipRooms && MyShip_Manager::instance) shipRooms = MyShip_Manager::instance->SO_ShipRooms;
    if (shipRooms) {
        // Has to be widened before GatherRoom runs, since the validity checks refuse colliders on
        // layers outside this mask.
        hullMask.bits |= Layers::Mask({"19_WallPlatform", "23-KolStatku"}).bits;
        for (const Ref<Room>& room : shipRooms->AllRoomsStatku) {
            if (!room || !room->object->Active()) continue;
            AddFootprint(room->GetBounds());
            if (const Ref<RoomInfo> info = room->object->GetBelow<RoomInfo>()) GatherRoom(info, includeCoveredPanels);
        }
    }
    if (candidates.empty()) {
        // The rooms of the ship gave no usable block, so their rectangles go too; the search below
        // adds its own and would otherwise list some twice.
        roomFootprints.clear();
        for (const Ref<RoomInfo>& info : FindAll<RoomInfo>()) {
            if (info->RoomSkr && info->RoomSkr->object->Active()) AddFootprint(info->RoomSkr->GetBounds());
            GatherRoom(info, includeCoveredPanels);
        }
    }
    if (roomFootprints.empty()) hullReady = false;
    else CacheHullBounds({});
}

void PirateLeechBoss2D::CacheHullBounds(const std::vector<Ref<Collider>>& walls) {
    hullReady = false;
    auto include = [this](const Bounds& box) {
        // The first box replaces the bounds of the last run and later ones widen them: rooms from
        // 0 to 4 and from 6 to 10 give 0 to 10.
        if (hullReady) hullBounds.Include(box);
        else hullBounds = box;
        hullReady = true;
    };
    for (const RoomFootprint& room : roomFootprints) include(Bounds::FromCorners(room.Min, room.Max));
    if (hullReady) return;
    for (const Ref<Collider>& one : walls) {
        if (one && one->Enabled() && hullMask.Has(one->object->layer)) include(one->GetBounds());
    }
}

// Where on the block it docks, and which way leads off the ship there. False for one that lies inside.
bool PirateLeechBoss2D::Surface(const Ref<Collider>& target, Vector2& point, Vector2& normal) const {
    constexpr float Near = 1.6f;
    if (!WallValid(target) || !hullReady) return false;
    if (roomFootprints.empty()) return SurfaceOfTestWall(target, point, normal);

    const Ref<RoomInfo> info = target->object->GetAbove<RoomInfo>();
    const Vector2 middle = target->GetBounds().center.XY();
    const float radius = GetHeadRadius();
    for (const RoomFootprint& room : roomFootprints) {
        // A block that knows its room is tested against that room's rectangle alone, recognised by
        // its centre.
        if (info && info->RoomSkr && Distance(info->RoomSkr->GetBounds().center.XY(), room.Center) > 0.1f) continue;
        for (int number = 0; number < 4; ++number) {
            const Side side = SideOf(room, number);
            // Puts the block's middle onto this side, then takes the block's outermost point
            // there. In a room reaching 5 right and 3 up from (0, 0), a block 0.4 square at (4.8,
            // 1) gives (5, 1) for both on the right. At the top they are (4.8, 3) and (4.8, 1.2),
            // which are 1.8 apart and too far.
            const float at = Clamp(Dot(middle - room.Center, side.along), -side.halfLength, side.halfLength);
            const Vector2 edge = room.Center + side.normal * side.out + side.along * at;
            const Vector2 outer = target->ClosestPoint(edge + side.normal * 5);
            if (std::fabs(Dot(side.normal, edge - outer)) > Near || std::fabs(Dot(side.along, outer - edge)) > Near) continue;
            // A neighbouring room right behind the edge means that this is an inner wall.
            if (IsBlocked(roomFootprints, edge + side.normal * (radius + 0.25f), 0)) continue;
            if (IsBlocked(roomFootprints, outer + side.normal * standOff, radius + 0.08f)) continue;
            // The leech also needs space farther out, about where PlanRoomExteriorRoute ends its
            // route.
            if (IsBlocked(roomFootprints, outer + side.normal * (standOff + exteriorRouteClearance + radius + 0.2f), radius + 0.2f)) continue;
            point = outer;
            normal = side.normal;
            return true;
        }
    }
    return false;
}

// Without rooms: the side of the box around all walls that it lies at.
bool PirateLeechBoss2D::SurfaceOfTestWall(const Ref<Collider>& target, Vector2& point, Vector2& normal) const {
    const Bounds box = target->GetBounds();
    // Left, right, bottom, top: Normals must keep this order, as the index of the smallest
    // distance picks from it.
    const float away[] = {std::fabs(box.Min().x - hullBounds.Min().x), std::fabs(box.Max().x - hullBounds.Max().x),
                          std::fabs(box.Min().y - hullBounds.Min().y), std::fabs(box.Max().y - hullBounds.Max().y)};
    constexpr Vector2 Normals[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    const auto nearest = std::ranges::min_element(away);
    // The limit grows with the thinner side of the block: 1 by 4 may lie 0.65 from the edge, while
    // one 0.2 thin still gets 0.35.
    if (*nearest > std::max(0.35f, 0.65f * 2 * std::min(box.extents.x, box.extents.y))) return false;
    normal = Normals[nearest - std::begin(away)];
    // The extra length starts the search well outside the block, so the closest point lies on its
    // outer face.
    point = target->ClosestPoint(box.center.XY() + normal * (box.extents.Length() + 5));
    return true;
}

bool PirateLeechBoss2D::ChooseWall() {
    GatherWalls(false);
    wall = nullptr;
    wallPoint = wallNormal = {};
    int found = 0;
    for (const Ref<Collider>& candidate : candidates) {
        Vector2 point, normal;
        if (candidate == previousDockWall || !Surface(candidate, point, normal)) continue;
        const bool taken = std::ranges::any_of(ActiveWorms, [&](const PirateLeechBoss2D* other) {
            return other != this && other->wall && other->State >= BossState::Approach && other->State <= BossState::Attached &&
                   Distance(other->wallPoint, point) < wormAvoidanceDistance;
        });
        // The n-th usable wall replaces the choice with chance 1/n. Of three, the first stays with
        // 1 * 1/2 * 2/3 = 1/3, like the others. Walls that are taken skip the draw and so don't
        // raise the count.
        if (taken || Random::Range(0, ++found) != 0) continue;   // each of them with the same chance
        wall = candidate;
        wallPoint = point;
        wallNormal = normal;
    }
    return wall.Alive();
}

float PirateLeechBoss2D::DockingHeadDistance() const {
    constexpr float Least = 1.25f, Step = 0.1f;
    if (roomFootprints.empty()) return Least;
    // Looks for the closest place where the head fits. If none is found it stays at standOff,
    // where Surface tested the same radius.
    for (float away = Least; away <= standOff; away += Step) {
        if (!IsBlocked(roomFootprints, wallPoint + wallNormal * away, GetHeadRadius() + 0.08f)) return away;
    }
    return standOff;
}
