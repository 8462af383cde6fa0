/*
 * Drives the hazards of all registered rooms from one clock. Rooms enter through Register(), and
 * the first one that finds settings and the ship's record also restores the cable timer from it.
 * Update() gathers frame time into steps, ticks the rooms, counts the timer down and writes it
 * back to the record. Save requests take their own path: they wait in a flag until
 * FlushSaveRequest() may pass them on.
 */
#include "game/ship/hazards/ShipHazardScheduler.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/MyFunction.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"

DESCRIBE(ShipHazardScheduler, Settings)

static Ref<Dane_Miejsca_Manager> ShipRecord() {
    // Null while another place is loaded, so the timer is neither read from nor written to a
    // foreign record.
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    return place && place->NameMiejsca == "MyShip" ? place : nullptr;
}

void ShipHazardScheduler::OnEnable() {
    // A change while it was disabled wouldn't have been heard, so it starts as not paused.
    paused = false;
    Engine::paused.Add(this, &ShipHazardScheduler::OnPaused);
}

void ShipHazardScheduler::OnDisable() { Engine::paused.Remove(this, &ShipHazardScheduler::OnPaused); }

bool ShipHazardScheduler::IsSimulating() const {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    return Settings && !paused && Time::Scale() > 0 && ship && ship->ObecnyStanInterfacu() != MyShip_Manager::StanInterfacu::WtrakcieBudowania && ShipRecord();
}

void ShipHazardScheduler::Register(Ref<RoomHazards> room) {
    if (std::find(rooms.begin(), rooms.end(), room) == rooms.end()) rooms.push_back(room);
    if (timerKnown || !Settings || !ShipRecord()) return;
    timerKnown = true;
    const float saved = ShipRecord()->LoadFloat(TimerKey), longest = std::max(Settings->DamageInterval.x, Settings->DamageInterval.y);
    // With an interval of 90 to 180, a saved 40 goes on from 40, while 0 or 500 leads to a new
    // roll.
    const bool known = saved != 0 && saved <= longest;   // else it is new, or damaged
    nextDamage = known ? std::max(saved, 0.1f) : ShipHazardSettings::Roll(Settings->DamageInterval);
}

void ShipHazardScheduler::Unregister(Ref<RoomHazards> room) { std::erase(rooms, room); }

Ref<ShipHazardView> ShipHazardScheduler::FindNearestFire(Vector3 playerPosition) const {
    Ref<ShipHazardView> nearest;
    float best = Infinity;
    for (const Ref<RoomHazards>& room : rooms) {
        Ref<ShipHazardView> fire = room && room->ActiveAndEnabled() ? room->FindNearestFire(playerPosition) : nullptr;
        float distance = fire ? (fire->object->Position() - playerPosition).Length() : Infinity;
        // Strictly less, so of two equally near fires the room registered first wins; without any
        // fire the result is null.
        if (distance < best) best = distance, nearest = fire;
    }
    return nearest;
}

void ShipHazardScheduler::Update() {
    constexpr float LongestFrame = 0.25f, Step = 0.1f;
    if (!IsSimulating()) return;
    FlushSaveRequest();
    // A frame of 2 s counts as 0.25 s, so a hitch can't let fires leap ahead.
    tick += std::min(Time::Delta(), LongestFrame);
    if (tick < Step) return;
    float delta = std::exchange(tick, 0.0f);
    // Goes over a copy, so a room that registers or leaves during a Tick() doesn't disturb the
    // loop.
    for (const Ref<RoomHazards>& room : std::vector(rooms)) {
        if (room && room->ActiveAndEnabled()) room->Tick(delta);
    }
    // Up to here fires burn on at any level; only the cable timer stands still on the first.
    if (!DataCr::instance || DataCr::instance->InstDataKlas->Level <= 1) return;
    nextDamage -= delta;
    if (nextDamage <= 0) {
        TearACable();
        // Rolled anew even if TearACable() found no room for one.
        nextDamage = ShipHazardSettings::Roll(Settings->DamageInterval);
    }
    ShipRecord()->SaveFloat(TimerKey, nextDamage);
}

void ShipHazardScheduler::TearACable() {
    std::vector<Ref<RoomHazards>> candidates;
    size_t torn = 0;
    for (const Ref<RoomHazards>& room : rooms) {
        if (!room || !room->ActiveAndEnabled()) continue;
        torn += room->State.Cables.size();
        if (!room->FindCableSites().empty()) candidates.push_back(room);
    }
    // The limit counts the cables of all active rooms together, not of each room.
    if (torn >= static_cast<size_t>(Settings->MaxCableDamage) || candidates.empty()) return;
    Random::Of(candidates)->SpawnRandomCable();
}

void ShipHazardScheduler::RequestSave() {
    saveRequested = true;
    FlushSaveRequest();
}

void ShipHazardScheduler::FlushSaveRequest() {
    constexpr double Pause = 10;
    // A request that comes too early stays set. After a save at 100 s, requests at 103 and 107
    // become one, passed on by the first simulated frame from 110 on.
    if (!saveRequested || !DataCr::instance || Time::RealNow() < nextSaveRequest) return;
    DataCr::instance->SaveZmienneWithDelley(true);
    saveRequested = false;
    nextSaveRequest = Time::RealNow() + Pause;
}
