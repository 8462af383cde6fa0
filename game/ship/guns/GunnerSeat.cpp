/*
 * Keeps a seat listed in ShipRooms while it is enabled, and gives it to one holder at a time:
 * reserve, arrive, release, with its devices switched on at arrival and off at release.
 */
#include "game/ship/guns/GunnerSeat.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/fights/Contracts.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(GunnerSeat, ShipRoomsSO, ObjToTurnOnTurnOff)

void GunnerSeat::OnEnable() { ShipRoomsSO->ListaGunnerSeats.push_back(this); }
void GunnerSeat::OnDisable() { std::erase(ShipRoomsSO->ListaGunnerSeats, Ref<GunnerSeat>(this)); }

bool GunnerSeat::RezerwujPomocnika(Ref<Object> pomocnik) {
    // Refuses even the present holder until the seat is released; one who is no longer Alive
    // doesn't block it.
    if (CzyJestPomocnik()) return false;
    Pomocnik = pomocnik;
    return true;
}

void GunnerSeat::DotarlNaMiejsce() {
    Gotowy = true;
    Switch(true);
}

void GunnerSeat::ZwolnijPomocnika() {
    Pomocnik = nullptr;
    Gotowy = false;
    Switch(false);
}

void GunnerSeat::Switch(bool on) {
    for (const Ref<Object>& device : ObjToTurnOnTurnOff) {
        Ref<I_TurnOn_TurnOff> one = device ? device->Get<I_TurnOn_TurnOff>() : nullptr;
        if (!one) continue;
        if (on) one->TurnOn();
        else one->TurnOff();
    }
}
