#include "game/crew/tasks/GunTasks.h"

#include <utility>
#include <vector>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_FROM(DefenceAction, CarryingCrewAction)
DESCRIBE_FROM(BiegiemDoDzialek, DefenceAction)
DESCRIBE_FROM(FromacjaObronna, DefenceAction)

static const ShipRooms& Ship() { return *ZalogaManager::instance->SO_ShipRooms; }

void DefenceAction::Run(bool on) {
    constexpr float Runs = 2;   // times as fast as he walks
    if (std::exchange(running, on) != on) agent->pace *= on ? Runs : 1 / Runs;
}

bool DefenceAction::EmptiesHands() {
    if (TimeToTick()) throwing = ThrowsAway();
    return throwing;
}

std::vector<Ref<GunnerSeat>> DefenceAction::FreeSeats() {
    std::vector<Ref<GunnerSeat>> free = Ship().ListaGunnerSeats;
    std::erase_if(free, [](const Ref<GunnerSeat>& seat) { return !seat || seat->CzyJestPomocnik(); });
    return free;
}

// --- At the guns

bool BiegiemDoDzialek::HoldsSeat() const { return WybranyGunnerSeat && WybranyGunnerSeat->Pomocnik == object; }

void BiegiemDoDzialek::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    Run(true);
}

TaskStatus BiegiemDoDzialek::OnCrewUpdate() {
    using enum WJakimStanieJestem;
    if (MyState != None && !HoldsSeat()) {   // somebody else sat down there
        EndPose();
        MyState = None;
    }
    if (MyState == None && EmptiesHands()) return TaskStatus::Running;
    if (MyState == None) {
        WybranyGunnerSeat = Nearest(FreeSeats(), [](const Ref<GunnerSeat>& seat) { return seat->object; });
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
    Run(false);
    EndPose();
    if (HoldsSeat()) WybranyGunnerSeat->ZwolnijPomocnika();
    WybranyGunnerSeat = nullptr;
    MyState = WJakimStanieJestem::None;
}

// --- On guard

void FromacjaObronna::DrawWeapon(bool on) {
    const Ref<PlayerWeapon> weapon = Get<PlayerWeapon>();
    const Ref<CzyWidzeWroga_Ufo> sight = Get<CzyWidzeWroga_Ufo>();
    if (!weapon || !sight) return;   // he is dying
    weapon->Strzelec = host->ZalogantDataLoaded;
    if (weapon->HideGunB == on) on ? weapon->HideGunOff() : weapon->HideGun();
    sight->SetEnabled(on);
}

void FromacjaObronna::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    Run(true);
    DrawWeapon(true);
}

TaskStatus FromacjaObronna::OnCrewUpdate() {
    using enum WJakimStanieJestem;
    constexpr float FromTheWalls = 1.8f;
    if (!FreeSeats().empty()) return TaskStatus::Success;
    if (EmptiesHands()) return TaskStatus::Running;
    const Vector3 selected = Ship().PozKliknitegoPokoju;
    if (MyState == None || PozycjaDoKtorejPodazam != selected) {
        PozycjaDoKtorejPodazam = selected;
        Ref<Room> room = Ship().RoomAt(selected.XY());
        if (!room) room = Ship().Kokpit;   // it was removed
        if (room && (!Arrived() || !room->Contains(Position().XY()))) GoSomewhereIn(*room, FromTheWalls);   // he may be on his way out
        MyState = IdeDoNowegoMiejsca;
    }
    if (MyState == IdeDoNowegoMiejsca && Arrived()) MyState = Bronie;
    return TaskStatus::Running;
}

void FromacjaObronna::OnCrewEnd() {
    Run(false);
    DrawWeapon(false);
}
