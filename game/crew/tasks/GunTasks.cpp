#include "game/crew/tasks/GunTasks.h"

#include "engine/object/Describe.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/CrewWalk.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_FROM(BiegiemDoDzialek, FireAwareCrewAction)

static constexpr float Runs = 2;   // times as fast as he walks

bool BiegiemDoDzialek::HoldsSeat() const { return WybranyGunnerSeat && WybranyGunnerSeat->Pomocnik == object; }

Ref<GunnerSeat> BiegiemDoDzialek::FindSafeGunnerSeat() const {
    std::vector<Ref<GunnerSeat>> free;
    for (const Ref<GunnerSeat>& seat : ZalogaManager::instance->SO_ShipRooms->ListaGunnerSeats) {
        if (seat && !seat->CzyJestPomocnik()) free.push_back(seat);
    }
    Ref<GunnerSeat> best;
    float least = Infinity;
    for (const Ref<GunnerSeat>& seat : PreferSafe(free)) {
        float away = Distance(seat->object->Position(), Position());
        if (away >= least) continue;
        least = away;
        best = seat;
    }
    return best;
}

void BiegiemDoDzialek::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    walk->speed *= Runs;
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
    if (MyState == IdeDoWolnegoDzialka && walk->Arrived()) {
        MyState = Strzelam;
        ShowPose("Siedzi");
        WybranyGunnerSeat->DotarlNaMiejsce();
    }
    return TaskStatus::Running;
}

void BiegiemDoDzialek::OnCrewEnd() {
    if (walk) walk->speed /= Runs;   // at the very end he may have none
    EndPose();
    if (HoldsSeat()) WybranyGunnerSeat->ZwolnijPomocnika();
    WybranyGunnerSeat = nullptr;
    MyState = WJakimStanieJestem::None;
}
