/*
 * Puts a tired crew member to sleep and gets him up again, one tick at a time through MyState.
 * ChoosesPlace picks a bed or a floor, FallsAsleep lays him down, and WakesUp leads to a short
 * pause before StanPracuje. A bed is occupied as soon as it is chosen, and KtoTutajSpi tells
 * whether it is still his. NieJestemWLozku gives it back, both on waking and at the end of the
 * task; it reads MyState, so it has to run before that changes.
 */
#include "game/crew/tasks/IdzSpac.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Sypialnia.h"

DESCRIBE_FROM(IdzSpac, CarryingCrewAction)

using Stan = IdzSpac::WJakimStanieJestem;

TaskStatus IdzSpac::OnCrewUpdate() {
    if (!TimeToTick()) return TaskStatus::Running;
    constexpr float OnTheFloor = 0.7f, Enough = 60, Sulks = 3, Wakes = 2;   // energy each tick, energy, s, world units
    switch (MyState) {
        case Stan::None:
        // Both states try ThrowsAway again on each tick, and a place is chosen only once it has
        // nothing left to do.
        case Stan::IdeDoKosza:
            if (ThrowsAway()) MyState = Stan::IdeDoKosza;
            else ChoosesPlace();
            break;
        case Stan::IdeDoWybranegoMiejsca:
            // The bed may be gone or somebody else's by now; then he chooses again from the start.
            if (!WybranaSypialnia || WybranaSypialnia->KtoTutajSpi != object) MyState = Stan::None;
            else if (Arrived()) FallsAsleep(true);
            break;
        // A burning bed doesn't call him back from his way. With no energy left he drops before he
        // arrives, but only on the ground and where nobody crowds him.
        case Stan::IdeDoMiejscaGdzieBedeSpalNaPodlodze:
            if (const Ref<Sypialnia> bed = WolnaSypialnia(); bed && !RoomHazards::IsTargetOnFire(bed->object)) ChoosesPlace();   // somebody got up meanwhile
            else if (Arrived() || (host->ZalogantDataLoaded->Energia <= 0 && figure->IsCurrentlyGrounded() && !Crowded(Feet()))) FallsAsleep(false);
            break;
        // Unlike on the floor, where he gets up at an energy of 60, no amount of rest ends this
        // state here. If the bed is taken down under him he goes back to None and looks for
        // another place.
        case Stan::IdeSpac:
            if (!WybranaSypialnia) return MyState = Stan::None, TaskStatus::Running;
            host->AddOdpoczynek(static_cast<float>(WybranaSypialnia->SpeedWypoczynku));
            if (CaptainWithin(Wakes)) WakesUp(true);
            break;
        case Stan::SpieGdzieKolwiek:
            host->AddOdpoczynek(OnTheFloor);
            if (CaptainWithin(Wakes)) WakesUp(true);
            else if (host->ZalogantDataLoaded->Energia >= Enough) WakesUp(false);
            break;
        case Stan::ObudziliMnie:
            if (Time::Now() - wokenAt >= Sulks) host->UstawStan<StanPracuje>();
            break;
    }
    return TaskStatus::Running;
}

// --- To bed

Ref<Sypialnia> IdzSpac::WolnaSypialnia() const {
    std::vector<Ref<Sypialnia>> beds = ZalogaManager::instance->SO_ShipRooms->ListaSypialni;
    std::erase_if(beds, [](const Ref<Sypialnia>& one) { return !one || one->CzyKtosTuSpi(); });
    return beds.empty() ? nullptr : PreferSafe(beds).front();
}

void IdzSpac::ChoosesPlace() {
    // Tells a ship without beds from one whose beds are all taken. In the first case he lies down
    // where he stands; in the second, or while he is off the ground, he goes on to look for a
    // floor.
    const bool noBeds = ZalogaManager::instance->SO_ShipRooms->ListaSypialni.empty();
    if (noBeds && figure->IsCurrentlyGrounded()) return FallsAsleep(false);   // where he is
    WybranaSypialnia = WolnaSypialnia();
    if (!WybranaSypialnia) return FindsFloor();
    WybranaSypialnia->OkupujLozko(object);   // nobody else walks there
    WalkTo(WybranaSypialnia->PozycjaLozka);
    MyState = Stan::IdeDoWybranegoMiejsca;
}

void IdzSpac::FindsFloor() {
    std::vector<Ref<Room>> rooms = RoomsToStayIn();
    if (rooms.empty()) return FallsAsleep(false);
    rooms = PreferSafe(rooms);
    std::vector<Ref<Room>> quiet = rooms;
    // Drops the rooms where somebody else is; the point tested lies 1 above the feet, clear of the
    // floor's edge. With three rooms and people in two, the third is left; with people in all
    // three, he takes any of them.
    std::erase_if(quiet, [others = Others()](const Ref<Room>& room) {
        return std::ranges::any_of(others, [&](Vector2 feet) { return room->Contains(feet + Vector2(0, 1)); });
    });
    if (!quiet.empty()) rooms = quiet;
    constexpr float AwayFromTheWalls = 2;
    GoSomewhereIn(*Random::Of(rooms), AwayFromTheWalls);
    host->Say(host->SoundZly);
    MyState = Stan::IdeDoMiejscaGdzieBedeSpalNaPodlodze;
}

// --- Asleep

void IdzSpac::FallsAsleep(bool inBed) {
    MyState = inBed ? Stan::IdeSpac : Stan::SpieGdzieKolwiek;
    host->WlaczKomunikat(host->KomunikatSpanie);
    ShowPose(inBed ? "SpiWLozku" : "Spi");
    if (inBed) return JestemWlozku();
    // Left of the room's middle he is turned to -1, else to 1: at x 8 in a room centred on 10 it
    // is -1. Outside any room he keeps his direction.
    StayAt(Position().XY());
    // He falls on his back, and his head shall not lie in a wall.
    if (Ref<Room> room = ZalogaManager::instance->SO_ShipRooms->RoomAt(Position().XY())) figure->SetKierunek(Position().x < room->GetBounds().center.x ? -1 : 1);
}

void IdzSpac::JestemWlozku() {
    constexpr int UnderTheBlanket = 7;
    StayAt(WybranaSypialnia->PozycjaLozka->Position().XY());
    figure->SetKierunek(1);   // towards his blanket
    DrawAmongFurniture(UnderTheBlanket);
    WybranaSypialnia->Przykryj();
}

void IdzSpac::WakesUp(bool angry) {
    // Has to come before MyState changes, or he wouldn't be moved out of the bed. EndPose likewise
    // comes before the angry pose, which is to stay.
    NieJestemWLozku();
    EndPose();
    MyState = Stan::ObudziliMnie;
    wokenAt = Time::Now();
    if (!angry) return host->WlaczKomunikat(host->KomunikatPoduszka);
    host->WylaczAllKomunikaty();
    host->Say(host->SoundSorrow);
    ShowHands("IdleAngry");
}

void IdzSpac::NieJestemWLozku() {
    if (!WybranaSypialnia) return;
    // Somebody else's claim to the bed is left alone.
    if (WybranaSypialnia->KtoTutajSpi == object) WybranaSypialnia->ZwolnijLozko();
    if (MyState == Stan::IdeSpac) {
        // Only who lay in it is moved: to the bed's x, with his feet at the height of the
        // Sypialnia object. Who was still walking there stays where he is.
        Vector2 bed = WybranaSypialnia->PozycjaLozka->Position().XY();
        StayAt({bed.x, WybranaSypialnia->object->Position().y + CharacterAnimationController::FeetBelow});
    }
    WybranaSypialnia = nullptr;
}

void IdzSpac::OnCrewEnd() {
    host->KomunikatSpanie->Stop();
    // Morale is settled before NieJestemWLozku, which clears the bed that this line reads. A bed
    // that has been taken down still counts 2. After WakesUp the state is ObudziliMnie, so a
    // sleeper who was woken gets no bonus for his bed.
    if (MyState == Stan::IdeSpac) host->AddMorale(WybranaSypialnia ? static_cast<float>(WybranaSypialnia->AddMorale) : 2);
    else if (MyState == Stan::SpieGdzieKolwiek) host->AddMorale(-2);
    else if (MyState == Stan::ObudziliMnie) host->AddMorale(-10);
    NieJestemWLozku();
    EndPose();
    MyState = Stan::None;
}
