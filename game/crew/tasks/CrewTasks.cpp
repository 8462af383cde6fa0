/*
 * Tasks for the crew's behaviour tree: working at a spot, making room while waiting, and setting
 * the walking speed by morale. GoToWork claims a spot in OnCrewStart, walks there, works for a
 * random time from Begins on, and gives the spot back in OnCrewEnd. MakesRoom never finishes by
 * itself, while Speed_Base_Morale always succeeds at once.
 */
#include "game/crew/tasks/CrewTasks.h"

#include <algorithm>

#include "engine/ai/PathAgent.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/WorkSpot.h"

DESCRIBE_FROM(GoToWork, FireAwareCrewAction)
DESCRIBE_FROM(MakesRoom, FireAwareCrewAction)
DESCRIBE_FROM(Speed_Base_Morale, TreeTask)

// --- Work

void GoToWork::OnCrewStart() {
    Ref<Room> room = ZalogaManager::instance->WorkplaceOf(*host->ZalogantDataLoaded);
    std::vector<Ref<WorkSpot>> spots = room->object->GetAllBelow<WorkSpot>();
    // Spots that are taken or crowded are dropped, the crowd being looked for at floor level. If
    // none is left, he goes somewhere in the room without a spot.
    std::erase_if(spots, [&](const Ref<WorkSpot>& one) { return one->worker || Crowded({one->object->Position().x, room->GetBounds().Min().y}); });
    if (!spots.empty()) {
        spot = Random::Of(spots);
        // Claimed before he walks, so that nobody else picks it meanwhile.
        spot->worker = object;
        return WalkTo(spot->object);
    }
    constexpr float AwayFromTheDoors = 2.2f;
    GoSomewhereNear(*room, AwayFromTheDoors);
}

void GoToWork::Begins() {
    working = true;
    if (spot && spot->seat) StayAt(spot->object->Position().XY());
    aloneAt = Time::Now();
    until = Time::Now() + Random::Range(5.0f, 12.0f);
    nextYawn = Time::Now() + Random::Range(1.0f, 4.0f);
    nextChat = Time::Now() + Random::Range(1.0f, 6.0f);
    ShowWork();
}

void GoToWork::ShowWork() {
    if (!spot) return;
    if (spot->seat) ShowPose("Siedzi");
    if (!spot->hands.empty()) ShowHands(spot->hands.c_str());
    if (!spot->tool.empty()) ShowTool(spot->tool.c_str());
}

TaskStatus GoToWork::OnCrewUpdate() {
    constexpr float GetsTired = 35, Yawns = 2.2f, SeatWanted = 1.8f, Body = 1.5f, ComesBy = 0.7f;   // energy, s, world units, the same, s
    if (!working && !Arrived()) return TaskStatus::Running;
    const float now = Time::Now();
    if (working && spot && spot->seat && CaptainWithin(SeatWanted)) return TaskStatus::Success;
    // `aloneAt` is the last moment without the captain close by. If he comes at 10.0 and stays,
    // the work ends just after 10.7; if he only passes, it goes on.
    if (!CaptainWithin(Body)) aloneAt = now;
    if (working && now - aloneAt > ComesBy) return TaskStatus::Success;   // the captain works there himself
    if (!working) Begins();
    if (spot && figure->Kierunek() != spot->facing) figure->SetKierunek(spot->facing);   // also when he came from there
    if (spot && !spot->hands.empty() && HandsRest()) ShowWork();   // he yawned, or waved
    if (now >= nextYawn && host->ZalogantDataLoaded->Energia < GetsTired) {
        if (!spot || !spot->seat) EndPose();
        ShowHands("Ziewa");
        nextYawn = now + Random::Range(7.0f, 12.0f);
        // The work lasts at least until the yawn is over: due to end at 20, with a yawn at 19, it
        // ends at 21.2.
        until = std::max(until, now + Yawns);
    }
    if (now >= nextChat) {
        nextChat = now + Random::Range(6.0f, 14.0f);
        if (HasCompany()) host->Gadaj();
    }
    return now < until ? TaskStatus::Running : TaskStatus::Success;
}

bool GoToWork::HasCompany() const {
    const ZalogaManager& crew = *ZalogaManager::instance;
    const Ref<Room> room = crew.SO_ShipRooms->RoomAt(Position().XY());
    return room && std::ranges::any_of(crew.Zespamowani, [&](const Ref<ObslugaZachowania>& one) {
        return one && one != host && crew.SO_ShipRooms->RoomAt(one->object->Position().XY()) == room;
    });
}

void GoToWork::OnCrewEnd() {
    EndPose();
    working = false;
    // Only his own claim is cleared, never somebody else's.
    if (spot && spot->worker == object) spot->worker = nullptr;
    spot = nullptr;
}

// --- Waiting

void MakesRoom::OnCrewStart() {
    // The agent's destination is for the middle of the body, GoTo wants the feet, hence the
    // subtraction.
    GoTo(agent->HasDestination() ? agent->destination.XY() - Vector2(0, CharacterAnimationController::FeetBelow) : Feet());   // he may still be on his way
}

TaskStatus MakesRoom::OnCrewUpdate() {
    constexpr float Touches = 1.3f, AwayFromTheWalls = 1.2f;   // world units
    if (!TimeToTick() || !Arrived() || !Crowded(Feet(), Touches)) return TaskStatus::Running;
    if (const Ref<Room> room = ZalogaManager::instance->SO_ShipRooms->RoomAt(Position().XY())) GoSomewhereNear(*room, AwayFromTheWalls);
    return TaskStatus::Running;
}

TaskStatus Speed_Base_Morale::OnUpdate() {
    constexpr float UpdateCoSekunde = 5.2f;
    // The speed is worked out again only after 5.2 s; in between, the task succeeds without doing
    // anything.
    if (Time::Now() <= CzasOstatniegoUpdate + UpdateCoSekunde) return TaskStatus::Success;
    CzasOstatniegoUpdate = Time::Now();
    Ref<ObslugaZachowania> host = Get<ObslugaZachowania>();
    const ZalogantData& data = *host->ZalogantDataLoaded;
    constexpr float Least = 3;   // even the saddest one gets somewhere
    const float most = std::max(static_cast<float>(data.MaxSpeed), Least);
    // With a MaxSpeed of 8, morale 100 gives 8 and morale 20 gives the least, 3. A MaxSpeed below
    // 3 is raised first, so the limits can't cross.
    Get<PathAgent>()->maxSpeed = Clamp(data.Morale / 100 * most, Least, most);
    host->SetOdpowiedniaMina();
    return TaskStatus::Success;
}
