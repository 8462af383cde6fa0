#pragma once

#include "engine/math/Vector.h"
#include "game/crew/tasks/CarryingCrewAction.h"

class GunnerSeat;

// What he does while the ship is attacked: he runs, and needs his hands.
class DefenceAction : public CarryingCrewAction {
protected:
    Ref<Object> NearestIntruder() const;   // none: nobody has got in
    bool GunWaits() const;                 // somebody comes outside, and nobody is near him in here
    void Run(bool on);
    bool EmptiesHands();              // he is busy with that
    static std::vector<Ref<GunnerSeat>> FreeSeats();

private:
    bool running = false, throwing = false;
};

// Runs to the nearest free gun and mans it. Fails when all are taken, and when he is needed inside.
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

// Goes for whoever has got in, with a pistol. While nobody has, he defends the room that the player selected last, at first
// the cockpit. Ends when a gun waits for him.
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
    void GoFor(Object& intruder);
    float looksUntil = 0;             // game time: then he may change his place
};
