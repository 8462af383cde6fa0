#include "game/crew/tasks/CrewTasks.h"

#include <algorithm>

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/interiors/Room.h"
#include "game/save/MyFunction.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/WorkSpot.h"

DESCRIBE_FROM(GoToWork, FireAwareCrewAction)
DESCRIBE_FROM(Speed_Base_Morale, TreeTask)
DESCRIBE_FROM(IdzZaPlayerem, TreeTask, Radius, CoIleGenerujPOozycje)

// --- Work

void GoToWork::OnCrewStart() {
    Ref<Room> room = ZalogaManager::instance->WorkplaceOf(*host->ZalogantDataLoaded);
    std::vector<Ref<WorkSpot>> spots = room->object->GetAllBelow<WorkSpot>();
    std::erase_if(spots, [&](const Ref<WorkSpot>& one) { return one->worker || Crowded({one->object->Position().x, room->GetBounds().Min().y}); });
    if (!spots.empty()) {
        spot = Random::Of(spots);
        spot->worker = object;
        return WalkTo(spot->object);
    }
    constexpr float AwayFromTheDoors = 2.2f;
    GoSomewhereIn(*room, AwayFromTheDoors);
}

void GoToWork::Begins() {
    working = true;
    until = Time::Now() + Random::Range(5.0f, 12.0f);
    nextYawn = Time::Now() + Random::Range(1.0f, 4.0f);
    nextChat = Time::Now() + Random::Range(1.0f, 6.0f);
    ShowWork();
}

void GoToWork::ShowWork() {
    if (!spot) return;
    if (!spot->hands.empty()) ShowHands(spot->hands.c_str());
    if (!spot->tool.empty()) ShowTool(spot->tool.c_str());
}

TaskStatus GoToWork::OnCrewUpdate() {
    constexpr float GetsTired = 35, Yawns = 2.2f;   // energy, s
    if (!Arrived()) return TaskStatus::Running;
    const float now = Time::Now();
    if (!working) Begins();
    if (spot && figure->Kierunek() != spot->facing) figure->SetKierunek(spot->facing);   // also when he came from there
    if (spot && !spot->hands.empty() && HandsRest()) ShowWork();   // he yawned, or waved
    if (now >= nextYawn && host->ZalogantDataLoaded->Energia < GetsTired) {
        EndPose();
        ShowHands("Ziewa");
        nextYawn = now + Random::Range(7.0f, 12.0f);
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
    if (spot && spot->worker == object) spot->worker = nullptr;
    spot = nullptr;
}

TaskStatus Speed_Base_Morale::OnUpdate() {
    constexpr float UpdateCoSekunde = 5.2f;
    if (Time::Now() <= CzasOstatniegoUpdate + UpdateCoSekunde) return TaskStatus::Success;
    CzasOstatniegoUpdate = Time::Now();
    Ref<ObslugaZachowania> host = Get<ObslugaZachowania>();
    const ZalogantData& data = *host->ZalogantDataLoaded;
    constexpr float Least = 3;   // even the saddest one gets somewhere
    const float most = std::max(static_cast<float>(data.MaxSpeed), Least);
    Get<PathAgent>()->maxSpeed = Clamp(data.Morale / 100 * most, Least, most);
    host->SetOdpowiedniaMina();
    return TaskStatus::Success;
}

// --- Beside the captain

constexpr float Apart = 2.6f;   // of middles: a body's width between them

void IdzZaPlayerem::OnStart() {
    agent = Get<PathAgent>();
    if (MyFunction::Shared()->Player) GoNear();
}

TaskStatus IdzZaPlayerem::OnUpdate() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain) return TaskStatus::Running;
    constexpr float Hurries = 8, Most = 2;   // the farther behind, the faster
    const Vector2 there = captain->Position().XY();
    agent->pace = Clamp(Distance(Position().XY(), there) / Hurries, 1, Most);
    bool leftBehind = Distance(agent->destination.XY(), there) > 2 * Radius;
    const float waited = Time::Now() - CzasOstatniegoGenerowania;
    if (waited > (leftBehind ? 0.3f : CoIleGenerujPOozycje)) GoNear();
    else if (waited > 0.5f && RoomAt(agent->destination.XY()) < 0) StepAside();
    agent->push = AlongWalls(AwayFromOthers());
    return TaskStatus::Running;
}

void IdzZaPlayerem::OnEnd() {
    if (!agent) return;
    agent->pace = 1;   // whatever he does next, he walks
    agent->push = {};
}

// Who comes too near is held off and passed on the side.
Vector2 IdzZaPlayerem::AwayFromOthers() const {
    constexpr float Firmness = 10, Sideways = 0.7f, Fastest = 12;   // 1/s, of the speed towards the other, units/s
    const Vector2 here = Position().XY(), way = agent->DesiredVelocity();
    Vector2 push;
    const auto keepFrom = [&](const Ref<Object>& other) {
        if (!other || other.get() == object || !other->Active()) return;
        const Vector2 away = here - other->Position().XY();
        const float distance = away.Length();
        if (distance >= Apart) return;
        const Vector2 out = distance > 0.01f ? away / distance : Direction(static_cast<float>(Id() % 360));
        const float closing = std::max(-Dot(way, out), 0.0f);
        push += out * (Firmness * (Apart - distance) + closing) + out.Perpendicular() * (closing * Sideways);
    };
    keepFrom(MyFunction::Shared()->Player);
    if (MiniStatek_Obsluga::instance) std::ranges::for_each(MiniStatek_Obsluga::instance->PomocnicyZesp, keepFrom);
    return ClampLength(push, Fastest);
}

Vector2 IdzZaPlayerem::AlongWalls(Vector2 push) const {
    constexpr float Body = 1.3f;
    const Ref<Paths> paths = Paths::Active();
    if (!paths || paths->graphs.empty()) return push;
    for (int walls = 0; walls < 2 && push.LengthSquared() > 0.01f; ++walls) {
        const RayHit wall = Physics::Ray(Position().XY(), push.Normalized(), Body, ContactFilter(paths->graphs[0].obstacles, false));
        if (!wall) return push;
        push -= wall.normal * std::min(Dot(push, wall.normal), 0.0f);
    }
    return {};
}

void IdzZaPlayerem::GoNear() { GoTo(ZnajdzPOzycjeNaOkreguPlayera()); }

// The captain or an enemy has come to where he stands. Without more room elsewhere he stays.
void IdzZaPlayerem::StepAside() {
    CzasOstatniegoGenerowania = Time::Now();
    const Vector2 place = ZnajdzPOzycjeNaOkreguPlayera();
    constexpr float WorthTheWay = 0.8f;
    if (RoomAt(place) > RoomAt(agent->destination.XY()) + WorthTheWay) GoTo(place);
}

void IdzZaPlayerem::GoTo(Vector2 place) {
    CzasOstatniegoGenerowania = Time::Now();
    agent->destination = Vector3(place);
    agent->Search();
}

// To whoever of the trip is there or on his way, to enemies, or to the lander, which would hide him; less than 0: they crowd.
float IdzZaPlayerem::RoomAt(Vector2 place) const {
    constexpr float FromTheLander = 3.2f;
    const MyFunction& board = *MyFunction::Shared();
    float room = Distance(place, board.Player->Position().XY()) - Apart;
    if (board.StatekPlayer && board.StatekPlayer->Active()) room = std::min(room, Distance(place, board.StatekPlayer->Position().XY()) - FromTheLander);
    for (const Ref<Object>& enemy : board.EnemyList) {
        if (enemy) room = std::min(room, Distance(place, enemy->Position().XY()) - Apart);
    }
    if (!MiniStatek_Obsluga::instance) return room;
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
        const Ref<PathAgent> other = one && one.get() != object ? one->Get<PathAgent>() : nullptr;
        if (other) room = std::min(room, Distance(place, other->HasDestination() ? other->destination.XY() : one->Position().XY()) - Apart);
    }
    return room;
}

// Each of three has his own side: right, above, left. Below is the ground: who is sent there stands in the captain's way.
Vector2 IdzZaPlayerem::ZnajdzPOzycjeNaOkreguPlayera() const {
    constexpr int Tries = 8;
    const int side = Get<ObslugaZachowania>()->ZalogantDataLoaded->Index % 3;
    Vector2 best = PlaceAt(static_cast<float>(-30 + 80 * side + Random::Range(0, 81)), Radius);
    float most = RoomAt(best);
    for (int i = 1; i < Tries && most < 0; ++i) {   // in a shaft they queue up above him
        const Vector2 place = i <= 2 ? PlaceAt(90, static_cast<float>(i) * 0.8f * Radius) : PlaceAt(static_cast<float>(Random::Range(-30, 211)), Radius);
        const float room = RoomAt(place);
        if (room > most) most = room, best = place;
    }
    return best;
}

Vector2 IdzZaPlayerem::PlaceAt(float angle, float far) const {
    const Vector2 captain = MyFunction::Shared()->Player->Position().XY(), way = Direction(angle);
    Ref<Paths> paths = Paths::Active();
    if (!paths || paths->graphs.empty()) return captain + way * far;
    constexpr float FromTheWall = 1;
    const RayHit wall = Physics::Ray(captain, way, far + FromTheWall, ContactFilter(paths->graphs[0].obstacles, false));
    const Vector2 place = captain + way * (wall ? std::max(wall.distance - FromTheWall, 0.0f) : far);
    PathNode node = paths->Nearest(place, Get<PathSeeker>()->graphMask);
    return node ? node.position : place;   // in its middle his feet are above the ground
}
