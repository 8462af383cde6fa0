/*
 * Measures the ship by its standing walls and finds places outside it. TryGetHull joins the
 * colliders of those walls into one box and collects their layers; OutsideHull takes such a box,
 * which is only meaningful after TryGetHull returned true.
 */
#include "game/ship/attacks/OctoBossShipAttackSpawner.h"

#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

bool OctoBossShipAttackSpawner::TryGetHull(const Ref<ShipRooms>& registry, LayerMask& mask, Bounds& bounds) {
    // Both results are cleared first, so a false return leaves no old values in them.
    mask = LayerMask(0);
    bounds = {};
    if (!registry) return false;
    bool found = false;
    for (const Ref<Room>& room : registry->AllRoomsStatku) {
        const Ref<RoomInfo> info = room && room->object->Active() ? room->object->GetBelow<RoomInfo>() : nullptr;
        if (!info) continue;
        for (const Ref<BoxLife>& wall : info->Sciany) {
            if (!wall || wall->LifeT <= 0) continue;
            const Ref<Collider> solid = wall->Col ? wall->Col : wall->object->Get<Collider>();
            if (!solid || !solid->ActiveAndEnabled() || solid->Trigger()) continue;
            mask = mask.With(solid->object->layer);
            // The first box replaces the empty default, which would otherwise remain part of the
            // result.
            if (found) bounds.Include(solid->GetBounds());
            else bounds = solid->GetBounds();
            found = true;
        }
    }
    return found;
}

Vector3 OctoBossShipAttackSpawner::OutsideHull(Vector3 proposed, const Bounds& hull, float size) {
    constexpr float InTheMiddle = 0.1f, Room = 4;
    Vector2 away = proposed.XY() - hull.center.XY();
    // A point almost at the middle gives no usable direction, so it goes to the right.
    if (away.Length() < InTheMiddle) away = {1, 0};
    // The extents' length is half the box's diagonal, so the circle clears the corners too. With
    // extents 3, 4, 0 and size 1 the least distance is 9; a point already 20 away stays there.
    const float distance = std::max(away.Length(), Room * size + hull.extents.Length());
    return {hull.center.XY() + away.Normalized() * distance, hull.center.z};
}
