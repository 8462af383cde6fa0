#pragma once

#include "game/crew/tasks/FireAwareCrewAction.h"

class GunnerSeat;

// Runs to the nearest free gun and mans it until the tree ends that. Fails when all are taken.
class BiegiemDoDzialek : public FireAwareCrewAction {
public:
    enum class WJakimStanieJestem { None, IdeDoWolnegoDzialka /* on the way */, Strzelam /* at the gun */ };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;
    Ref<GunnerSeat> WybranyGunnerSeat;

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    Ref<GunnerSeat> FindSafeGunnerSeat() const;
    bool HoldsSeat() const;
    bool running = false;
};
