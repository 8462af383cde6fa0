/*
 * Stages a minute of mishaps around the captain and lets a panel set off each one again. Start
 * moves to a save folder of its own, launches a game, and waits frame by frame until CaptainsRoom
 * finds him in a room. It then runs cable, fire and wall at fixed intervals. Every mishap looks
 * the room up afresh, because he may have walked on in the meantime, and does nothing when he is
 * in none.
 */
#include "game/devtools/DangerShow.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/scene/Scene.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/devtools/LaterGame.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(DangerShow)

void DangerShow::OnCreate() { Scenes::Keep(object); }
void DangerShow::OnEnable() { Panels::drawing.Add(this, &DangerShow::Draw); }
void DangerShow::OnDisable() { Panels::drawing.Remove(this, &DangerShow::Draw); }

Ref<Room> DangerShow::CaptainsRoom() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return MyShip_Manager::instance && captain && captain->Active() ? MyShip_Manager::instance->SO_ShipRooms->RoomAt(captain->Position().XY()) : nullptr;
}

// Counted from the moment the attack timer is set to 40, the cable tears after 3 s, the fire
// starts after 8 s and the wall breaks after 25 s, which leaves about 15 s before the attack.
Routine DangerShow::Start() {
    constexpr int UntilTheAttack = 40;   // s
    // Has to come before the launch, which starts whatever slot the current save folder holds.
    UseOwnSavedGames("danger-show");
    StartLaterGame();
    while (!CaptainsRoom()) co_await NextFrame();
    DataCr::instance->InstDataKlas->Level = 2;   // without its new rooms, which would be shown first
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    for (bool on : {false, true}) attacks.object->SetActive(on);   // it sees the new area
    attacks.CzasDoAtakuNaStatek->Value = UntilTheAttack;
    co_await Seconds(3);
    TearCable();
    co_await Seconds(5);
    SetFire();
    co_await Seconds(17);
    BreakWall();
}

void DangerShow::TearCable() {
    if (const Ref<Room> room = CaptainsRoom()) room->object->Get<RoomHazards>()->SpawnRandomCableFromContextMenu();
}

void DangerShow::SetFire() {
    const Ref<Room> room = CaptainsRoom();
    const std::vector<HazardWay> ways = room ? room->object->Get<RoomHazards>()->Ways() : std::vector<HazardWay>();
    if (ways.empty()) return;
    // Only the first way out counts. The fire is lit in the hazards beyond it, not in the
    // captain's own room.
    RoomHazards& burns = *ways.front().beyond;
    // Lights the lower-numbered half of the columns, rounded down: 7 columns burn in cells 0 to 2,
    // and a single column not at all.
    for (int cell = 0; cell < burns.Columns() / 2; ++cell) burns.Ignite(cell);
}

void DangerShow::BreakWall() {
    const Ref<Room> room = CaptainsRoom();
    if (!room) return;
    // This is a copy, so the filtering below leaves the room's own list as it is.
    std::vector<Ref<BoxLife>> walls = room->object->Get<RoomInfo>()->Sciany;
    std::erase_if(walls, [](const Ref<BoxLife>& wall) { return !wall || !wall->object->Active() || wall->IsDestroyed(); });
    // The search for a maximum below needs at least one wall.
    if (walls.empty()) return;
    const Vector3 middle = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0).center;
    // The wall farthest from the middle of the whole ship, not of the room, is the one most likely
    // to face outwards.
    const Ref<BoxLife> outermost = std::ranges::max(walls, {}, [&](const Ref<BoxLife>& wall) { return Distance(wall->Middle(), middle); });
    DamageInfo blow(outermost->object, outermost->LifeT, 0, DamageType::Pocisk);
    outermost->TakeDamage(blow);
}

// Not part of the timed sequence; it happens only at the press of its button.
void DangerShow::BlowUpFuel() {
    constexpr float Radius = 6;
    if (const Ref<Room> room = CaptainsRoom()) room->object->Get<RoomHazards>()->StartFuelExplosion(room->GetBounds().center, Radius);
}

void DangerShow::Draw() {
    // The diagnose button uses the room without a check of its own, so the panel is drawn only
    // while there is one.
    if (!CaptainsRoom()) return;
    Panel::Window("Danger", window, [&] {
        if (Panel::Button("A cable tears")) TearCable();
        if (Panel::Button("Where may one tear?")) CaptainsRoom()->object->Get<RoomHazards>()->DiagnoseCableSites();
        if (Panel::Button("The next room burns")) SetFire();
        if (Panel::Button("A wall breaks")) BreakWall();
        if (Panel::Button("Fuel blows up")) BlowUpFuel();
        WaveSpamerWokolStatku& attackers = *WaveSpamerWokolStatku::instance;
        if (Panel::Button("Attackers")) attackers.TestRocketAttackNow();
        if (Panel::Button("A leech")) attackers.TestPirateLeechAttackNow();
        if (Panel::Button("Two leeches")) attackers.TestTwoPirateLeechesAttackNow();
    });
}
