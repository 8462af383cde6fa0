/*
 * Blows up fuel that lies in the hangar or is carried near flames, and turns each blast into a
 * wave of cells that catch one after another. The fuel is used up first; then StartFuelExplosion
 * works out once which cells the front reaches and when, and TickFuelExplosions lights them as
 * time passes. A wave stays with the room where the blast began, though its cells may belong to
 * others.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/object/Object.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/effects/EfektRozw.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/StatekPaliwo.h"

// Fuel near a fire blows up: it hurts nobody, but sets fire to all that is near.

static float Away(Vector3 a, Vector3 b) { return (a - b).XY().Length(); }

// --- What lies in the hangar

void RoomHazards::TryExplodeStoredFuel() {
    if (consumingStoredFuel || !IsSimulating() || !HasFire() || !Hangar::instance || !Hangar::instance->object->IsBelow(*object) || IsVentingToSpace()) return;
    consumingStoredFuel = true;   // what takes it away may light the next fire
    float radius = Settings().FuelExplosionRadius;
    for (const Ref<Pulki>& shelf : object->GetAllBelow<Pulki>()) {
        if (shelf->CoPrzyjmujeNaPulke != Zasoby::Fuel || !shelf->CzyMamTowar()) continue;
        Vector3 center = (shelf->StartingPoint ? shelf->StartingPoint : Ref<Object>(shelf->object))->Position();
        // Units are taken one by one. `left` bounds the loop by the stock at the start, and the
        // shelf's own answer can end it sooner. However many there were, the shelf makes one
        // blast.
        for (int left = shelf->IleMamTowaru(); left > 0 && shelf->CzyMamTowar(); --left) shelf->PobieramZasobZPulki(object, 1, true);
        ShipHazardScheduler::instance->RequestSave();
        StartFuelExplosion(center, radius);
    }
    for (const Ref<StatekPaliwo>& tank : object->GetAllBelow<StatekPaliwo>()) {
        if (!tank->TryConsumeFuelForExplosion()) continue;
        ShipHazardScheduler::instance->RequestSave();
        StartFuelExplosion(tank->object->Position(), radius);
    }
    consumingStoredFuel = false;
}

// --- What somebody carries

bool RoomHazards::CanIgniteCarriedFuelHere(const Ref<ToCoNiose>& carried) const {
    return carried && carried->ActiveAndEnabled() && IsSimulating() && HasFire() && ContainsWorldPosition(carried->object->Position()) && !IsVentingToSpace();
}

// The fuel must be consumed before the blast: if that fails, nothing explodes. The position it
// hands back in `held` is not used, as the callers have already chosen `center`.
bool RoomHazards::ExplodeCarriedFuel(const Ref<ToCoNiose>& carried, Vector3 center) {
    Vector3 held;
    if (!carried->TryConsumeFuelForExplosion(held)) return false;
    StartFuelExplosion(center, Settings().FuelExplosionRadius);
    return true;
}

bool RoomHazards::TryExplodeCarriedFuelOnContact(const Ref<ToCoNiose>& carried) {
    Vector3 center;
    // The order matters: `center` is filled before it is passed on, and the fuel is touched only
    // when all else holds.
    return CanIgniteCarriedFuelHere(carried) && carried->TryGetFuelExplosionCenter(center) && ExplodeCarriedFuel(carried, center);
}

bool RoomHazards::TryExplodeCarriedFuelNearFireOnShip(const Ref<ToCoNiose>& carried) {
    Vector3 center;
    if (!carried || !carried->TryGetFuelExplosionCenter(center)) return false;
    // Loops over a copy, so changes to activeRooms meanwhile cannot upset it.
    for (const Ref<RoomHazards>& room : std::vector(activeRooms)) {
        if (!room || !room->CanIgniteCarriedFuelHere(carried)) continue;
        float reach = room->Settings().CarriedFuelIgnitionDistance;
        for (const auto& [cell, fire] : room->fires) {
            // The distance is passed squared: a reach of 3 goes in as 9. The first flame near
            // enough settles the result, and no further room is tried.
            if (fire && carried->TryGetFuelExplosionCenterNear(fire->object->Position(), reach * reach, center)) return room->ExplodeCarriedFuel(carried, center);
        }
    }
    return false;
}

// --- The blast: a front of fire that runs outwards, and through doors once it has reached them

void RoomHazards::StartFuelExplosion(Vector3 center, float radius) {
    // `!(radius > 0)` refuses NaN too, which `radius <= 0` would let through. The radius is a
    // divisor below.
    if (!IsSimulating() || IsVentingToSpace() || !(radius > 0) || !std::isfinite(radius) || !std::isfinite(center.x) || !std::isfinite(center.y)) return;
    Map<Ref<RoomHazards>, float> reached;   // how far the front has run when it comes in
    reached[this] = 0;
    std::vector<Ref<RoomHazards>> queue{this};
    for (size_t i = 0; i < queue.size(); ++i) {
        Ref<RoomHazards> from = queue[i];
        float sofar = reached[from];
        for (const HazardWay& way : from->Ways()) {
            // The front cannot enter before it has reached the room it comes from. If that took 6
            // and the door is only 4 from the centre, it still comes in at 6.
            float distance = std::max(sofar, Away(way.place, center));
            const float* known = reached.Find(way.beyond);
            // A room is queued again when a shorter way in turns up, so that the rooms behind it
            // are reckoned anew. Equal distances are dropped, which keeps rooms that lead back to
            // each other from looping for ever.
            if (distance > radius || (known && *known <= distance) || !way.beyond->IsSimulating() || way.beyond->IsVentingToSpace()) continue;
            reached[way.beyond] = distance;
            queue.push_back(way.beyond);
        }
    }

    float seconds = std::max(0.1f, Settings().FuelExplosionSeconds);
    FuelExplosionWave wave;
    for (const auto& [room, entered] : reached) {
        for (int cell = 0; cell < room->Columns() * room->Rows(); ++cell) {
            float distance = Away(room->CellWorld(cell), center);
            // With radius 10 and 2 s, a cell 4 away in a room entered at 6 catches after 2 * 6 /
            // 10 = 1.2 s, not 0.8.
            if (distance <= radius) wave.cells.push_back({room, cell, seconds * std::max(entered, distance) / radius});
        }
    }
    // TickFuelExplosions stops at the first cell that is not due yet, so it relies on this order.
    std::ranges::stable_sort(wave.cells, {}, &FuelExplosionCell::ignitionAt);
    fuelExplosionWaves.push_back(std::move(wave));

    if (!Settings().FuelExplosionEffect) return;
    constexpr float EffectSeconds = 4;
    Ref<Object> effect = Copy(Settings().FuelExplosionEffect, center);
    effect->Get<EfektRozw>()->RozwalTo(center);
    Destroy(effect, EffectSeconds);
}

void RoomHazards::TickFuelExplosions(float delta) {
    // Waves added during this call wait for the next one, so they don't get this delta.
    size_t count = fuelExplosionWaves.size();   // a cell that catches may start another one
    for (size_t i = 0; i < count; ++i) {
        fuelExplosionWaves[i].elapsed += delta;
        // The wave is looked up by index on every pass, because Ignite may add to the vector and
        // move its contents.
        while (i < fuelExplosionWaves.size() && fuelExplosionWaves[i].next < fuelExplosionWaves[i].cells.size()) {
            FuelExplosionWave& wave = fuelExplosionWaves[i];
            FuelExplosionCell cell = wave.cells[wave.next];
            if (cell.ignitionAt > wave.elapsed) break;
            ++wave.next;
            if (cell.room) cell.room->Ignite(cell.cell);   // from here on `wave` may have moved
        }
    }
    // Finished waves go only now, so that the indices above stay valid.
    std::erase_if(fuelExplosionWaves, [](const FuelExplosionWave& wave) { return wave.next >= wave.cells.size(); });
}
