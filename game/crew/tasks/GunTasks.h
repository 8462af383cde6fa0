#pragma once

#include "engine/math/Vector.h"
#include "game/crew/tasks/CarryingCrewAction.h"

class GunnerSeat;

// What he does while the ship is attacked: he runs, and needs his hands.
class DefenceAction : public CarryingCrewAction {
protected:
    void Run(bool on);
    bool EmptiesHands();              // he is busy with that
    static std::vector<Ref<GunnerSeat>> FreeSeats();

private:
    bool running = false, throwing = false;
};

// Runs to the nearest free gun and mans it until the tree ends that. Fails when all are taken.
class BiegiemDoDzialek : public DefenceAction {
public:
    enum class WJakimStanieJestem { None, IdeDoWolnegoDzialka /* on the way */, Strzelam /* at the gun */ };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;
    Ref<GunnerSeat> WybranyGunnerSeat;

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    bool HoldsSeat() const;
};

// Defends the room that the player selected last, at first the cockpit, with a pistol, and follows when he selects another
// one. Ends when a gun becomes free.
class FromacjaObronna : public DefenceAction {
public:
    enum class WJakimStanieJestem { None, IdeDoNowegoMiejsca /* on the way */, Bronie /* there */ };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;
    Vector3 PozycjaDoKtorejPodazam;   // of that room

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    void DrawWeapon(bool on);
};
