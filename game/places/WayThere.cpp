/*
 * Tells where the captain must head first to reach a thing: straight to it when both are aboard or
 * both outside the ship, else to the door of the hull between them.
 */
#include "game/hints/WayThere.h"

#include "game/common/MyFunction.h"
#include "game/interiors/fights/Arena.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

std::optional<WayThere> WayThere::To(Vector3 thing) {
    if (ArenaManager::ShutsOut(thing.XY())) return std::nullopt;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const auto hull = ship && captain && captain->Active() ? ship->MyShipSpamer->DoorOfTheHull(captain->Position().XY()) : std::nullopt;
    if (!hull || hull->aboard == ship->SO_ShipRooms->RoomAt(thing.XY()).Alive()) return WayThere{thing};
    if (hull->aboard) return WayThere{hull->door, hull->out.XY(), true};
    constexpr float AtTheDoor = 3, Inside = 2.8f;   // world units: who is there already has to get in
    const bool near = Distance(hull->door.XY(), captain->Position().XY()) < AtTheDoor;
    // Within 3 units the goal lies 2.8 units inward of the door, so he walks in instead of
    // stopping before it.
    return WayThere{near ? hull->door - hull->out * Inside : hull->door, hull->out.XY() * -1};
}
