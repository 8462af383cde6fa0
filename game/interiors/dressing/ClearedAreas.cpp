/*
 * Clears up overlaps once a dungeon has been created, listening to the same event for as long as
 * each component is enabled. One component gives way itself when its collider meets another; the
 * other switches off whatever it finds in its area, whole objects and not just their colliders.
 */
#include "game/interiors/dressing/ClearedAreas.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/interiors/chain/DungeonCrator.h"

DESCRIBE(CheckCollisionAndDisable, MyKollider, MaskaDoSprawdzenia, offset, CheckCollision)
DESCRIBE(WylaczKolderyNaTymObszarze, KolideObszar, SizeOffset, MaskaDoSprawdzenia)

void CheckCollisionAndDisable::OnEnable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Add(this, &CheckCollisionAndDisable::CheckCollision); }
void CheckCollisionAndDisable::OnDisable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Remove(this, &CheckCollisionAndDisable::CheckCollision); }

void CheckCollisionAndDisable::CheckCollision() {
    const Bounds area = MyKollider->GetBounds();
    std::array<Ref<Collider>, 8> found;
    // The offset is taken off the whole side, half at each end: 4 by 2 with 0.1 becomes 3.9 by
    // 1.9. SizeOffset further down is a factor instead.
    const int count = Physics::OverlapBox(area.center.XY(), area.Size().XY() - Vector2(offset, offset), 0, MaskaDoSprawdzenia, found);
    for (int i = 0; i < count; ++i) {
        // The box finds its own collider, too, which must not count.
        if (found[static_cast<size_t>(i)] != Ref<Collider>(MyKollider)) return object->SetActive(false);
    }
}

void WylaczKolderyNaTymObszarze::OnEnable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Add(this, &WylaczKolderyNaTymObszarze::OnBuilt); }
void WylaczKolderyNaTymObszarze::OnDisable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Remove(this, &WylaczKolderyNaTymObszarze::OnBuilt); }

Routine WylaczKolderyNaTymObszarze::Clear() {
    co_await NextFrame();
    co_await NextFrame();
    const Bounds area = KolideObszar->WorldBounds();
    // The loop below goes through the whole array and not up to a count, so hits of an earlier run
    // must be gone.
    KolidujaceObiekty = {};
    Physics::OverlapBox(area.center.XY(), area.Size().XY() * SizeOffset, 0, MaskaDoSprawdzenia, KolidujaceObiekty);
    for (const Ref<Collider>& one : KolidujaceObiekty) {
        if (one && one->object != object) one->object->SetActive(false);
    }
}
