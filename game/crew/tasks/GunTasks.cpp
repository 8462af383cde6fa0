#include "game/crew/tasks/GunTasks.h"

#include <utility>
#include <vector>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_FROM(BiegiemDoDzialek, FireAwareCrewAction)

static constexpr float Runs = 2;   // times as fast as he walks

bool BiegiemDoDzialek::HoldsSeat() const { return WybranyGunnerSeat && WybranyGunnerSeat->Pomocnik == object; }

Ref<GunnerSeat> BiegiemDoDzialek::FindSafeGunnerSeat() const {
    std::vector<Ref<GunnerSeat>> free = ZalogaManager::instance->SO_ShipRooms->ListaGunnerSeats;
    std::erase_if(free, [](const Ref<GunnerSeat>& seat) { return !seat || seat->CzyJestPomocnik(); });
    return Nearest(free, [](const Ref<GunnerSeat>& seat) { return seat->object; });
}

void BiegiemDoDzialek::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    if (!std::exchange(running, true)) agent->pace *= Runs;
}

TaskStatus BiegiemDoDzialek::OnCrewUpdate() {
    using enum WJakimStanieJestem;
    if (MyState != None && !HoldsSeat()) {   // somebody else sat down there
        EndPose();
        MyState = None;
    }
    if (MyState == None) {
        WybranyGunnerSeat = FindSafeGunnerSeat();
        if (!WybranyGunnerSeat) return TaskStatus::Failure;
        WybranyGunnerSeat->RezerwujPomocnika(object);
        GoTo(WybranyGunnerSeat->object->Position().XY());
        MyState = IdeDoWolnegoDzialka;
    }
    if (MyState == IdeDoWolnegoDzialka && Arrived()) {
        MyState = Strzelam;
        ShowPose("Siedzi");
        WybranyGunnerSeat->DotarlNaMiejsce();
    }
    return TaskStatus::Running;
}

void BiegiemDoDzialek::OnCrewEnd() {
    if (std::exchange(running, false)) agent->pace /= Runs;
    EndPose();
    if (HoldsSeat()) WybranyGunnerSeat->ZwolnijPomocnika();
    WybranyGunnerSeat = nullptr;
    MyState = WJakimStanieJestem::None;
}
