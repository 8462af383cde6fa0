#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class ShipRooms;

// The seat at a gun. One of the crew or the captain holds it; what it switches on runs once he sits there.
class GunnerSeat : public Component, public IUsun {
public:
    Ref<ShipRooms> ShipRoomsSO;
    Ref<Object> Pomocnik;                          // who holds it, also while he is still on his way
    bool Gotowy = false;                           // he is there
    std::vector<Ref<Object>> ObjToTurnOnTurnOff;   // each carries an I_TurnOn_TurnOff

    bool RezerwujPomocnika(Ref<Object> pomocnik);  // false: another one has it
    void DotarlNaMiejsce();                        // he has arrived
    void ZwolnijPomocnika();                       // it is free again
    bool CzyJestPomocnik() const { return Pomocnik.Alive(); }

    void UsunTenObiektGdyWPrieview() override { SetEnabled(false); }
    void UsunZmienneTegoObiektu() override {}
    void OnEnable();
    void OnDisable();

private:
    void Switch(bool on);
};
