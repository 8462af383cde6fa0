/*
 * Chooses the points that enemies head for when they chase, flee, circle or patrol, and hands them
 * to the PathAgent. Each task works out a raw point, and GoTo pulls it into the free part of a
 * room if the goal or the flier is aboard. In RingTask, Whom finds the other one, Point picks a
 * place and Go sends the agent there, again whenever Due allows. The pack keeps its members and
 * its goal in statics, so each of them steers the rest. PathTask::OnAwake must run before all
 * this, since it fetches the agent.
 */
#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

// --- What they share

static Ref<Room> RoomAt(Vector3 place) { return MyShip_Manager::instance ? MyShip_Manager::instance->SO_ShipRooms->RoomAt(place.XY()) : nullptr; }

// Where a flier touches no wall of the room.
static Rect WithinWalls(const Room& room) {
    const Bounds bounds = room.GetBounds();
    // A room from (0, 0) to (10, 6) leaves x from 1.2 to 8.8 and y from 1.2 to 3.6.
    return Rect::FromCorners(bounds.Min().XY() + Vector2(1.2f, 1.2f), bounds.Max().XY() - Vector2(1.2f, 2.4f));   // hats reach high
}

// In the first of these rooms that is one.
static Vector3 BetweenWalls(Vector3 place, std::initializer_list<Vector3> rooms) {
    Ref<Room> room;
    // The order of the list decides: a later place counts only if no earlier one lies in a room.
    for (const Vector3 one : rooms) {
        if (!room) room = RoomAt(one);
    }
    if (!room) return place;
    const Rect free = WithinWalls(*room);
    return {Clamp(place.x, free.Min().x, free.Max().x), Clamp(place.y, free.Min().y, free.Max().y), place.z};
}

// The goal's own room comes first, so a flier aboard may be sent next door. Only a goal in no room
// is clamped to the room the flier is in.
void PathTask::GoTo(Vector3 place, bool search) {
    agent->destination = BetweenWalls(place, {place, Position()});   // who has got in stays in
    if (search) agent->Search();
}

// The room of `about` wins even if the point lies in another: a place beyond the wall ends on the
// near side of it.
void PathTask::GoTo(Vector3 place, Vector3 about) {
    agent->destination = BetweenWalls(place, {about, place, Position()});
    agent->Search();
}

// A yes starts the next interval at once, so ask only when ready to act. A new start of the task
// doesn't reset the time.
bool PathTask::Due(float every) {
    if (Time::Now() <= last + every) return false;
    last = Time::Now();
    return true;
}

Vector3 PathTask::OnRing(Vector3 middle, float radius) { return Vector3(middle.XY() + Direction(static_cast<float>(Random::Range(0, 360))) * radius); }

// Out there he is seen through the nearest opening; from a deck above or below him he never would be.
static Vector3 OpeningNear(Vector3 prey) {
    // The manager needs no check: Around comes here only after RoomAt has found a room, which
    // takes an instance.
    const auto way = MyShip_Manager::instance->MyShipSpamer->DoorOfTheHull(prey.XY());
    return way ? way->door : prey;
}

// Rates places by their distance from him and from the goals of the other active attackers, then
// keeps the best among the old goal and twelve random ones.
Vector3 PathTask::Around(Vector3 prey, float radius, bool nextDoor) const {
    const Ref<Room> room = RoomAt(prey);
    if (!room) return RoomAt(Position()) ? OpeningNear(prey) : OnRing(prey, radius);
    constexpr float Worth = 1;   // world units: for less it stays where it is
    const float steps = nextDoor ? 4 : 0;   // away from him
    std::vector<Vector2> taken{prey.XY()};
    for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
        const Ref<PathAgent> other = one && one->Active() ? one->Get<PathAgent>() : nullptr;
        // Where another is going counts before where it is, so two don't pick one spot while still
        // under way.
        if (other && other != agent) taken.push_back(other->HasDestination() ? other->destination.XY() : other->Position());
    }
    const auto space = [&](Vector2 place) {
        float least = Infinity;
        for (const Vector2 one : taken) least = std::min(least, Distance(one, place));
        return least;
    };
    const Rect his = WithinWalls(*room);
    const auto seesHim = [&](Vector2 place) {
        if (his.Contains(place)) return true;
        const Ref<Room> other = nextDoor ? RoomAt(Vector3(place)) : nullptr;
        return other && WithinWalls(*other).Contains(place) && !Physics::Line(place, prey.XY(), LayerMask::Of({OnLayer::ShipWalls, OnLayer::ShipDoors}));
    };
    // At 3 units from him and 2.5 from the next attacker, a place is worth 2.5 - 2 * (4 - 3) = 0.5
    // with nextDoor, and 2.5 without.
    const auto worth = [&](Vector2 place) { return space(place) - 2 * std::max(0.0f, steps - Distance(place, prey.XY())); };
    Vector2 best = agent->destination.XY();
    // The bonus keeps it from moving for small gains. An old goal that doesn't see him, or lies
    // too far off, loses to the first valid place.
    float most = seesHim(best) && Distance(best, prey.XY()) < radius ? worth(best) + Worth : -Infinity;
    const float low = nextDoor ? prey.x - radius : std::max(his.Min().x, prey.x - radius), high = nextDoor ? prey.x + radius : std::min(his.Max().x, prey.x + radius);
    for (int i = 0; i < 12; ++i) {
        // The radius bounds x alone; y comes from the free height of his room, even for places
        // next door.
        const Vector2 place(Random::Range(low, high), Random::Range(his.Min().y, his.Max().y));
        // Worth is asked first, so a line is cast only for places that would win. If none
        // qualifies, the old goal stays.
        if (worth(place) > most && seesHim(place)) most = worth(best = place);
    }
    return Vector3(best);
}

// Measured from here, not from the threat: distance 3 leads 3 units on, however far away the
// threat already is.
Vector3 PathTask::AwayFrom(Vector3 threat, Vector3 here, float distance, float aside) {
    Vector2 away = Minds::Towards(threat, here).XY();
    return here + Vector3(Rotate(away, Random::Range(-aside, aside)) * distance);
}

// A square, not a circle: with range 5 a corner is about 7.1 away.
Vector3 PathTask::Near(Vector3 place, float range) { return place + Vector3(Random::Range(-range, range), Random::Range(-range, range)); }

// --- After somebody, or away from him: a new point round him every few seconds

class RingTask : public PathTask {
public:
    float CoIleGenerujPOozycje = 3, RadoiusOkregu = 3;   // s, units

    // With nobody there it does nothing, and the first update then fails.
    void OnStart() override {
        Vector3 place;
        if (Whom(place)) Go(Point(place));
    }
    TaskStatus OnUpdate() override {
        Vector3 place;
        if (!Whom(place)) return TaskStatus::Failure;
        if (Due(CoIleGenerujPOozycje)) Go(Point(place));
        return TaskStatus::Running;
    }

protected:
    virtual void Go(Vector3 place) { GoTo(place); }
    // Must fill place whenever it says true; on false the callers don't read it.
    virtual bool Whom(Vector3& place) const = 0;         // false: nobody
    virtual Vector3 Point(Vector3 place) const { return Around(place, RadoiusOkregu); }
};

class Scigaj_PlayerPoz : public RingTask {
public:
    Shared_Vector3Var PlayerPoz;

protected:
    bool Whom(Vector3& place) const override {
        if (PlayerPoz.Get()) place = PlayerPoz->position;
        return PlayerPoz.Get().Alive();
    }
};

class ScigamTarget : public RingTask {
public:
    Shared_Object Target;
    TreeValue<bool> nextDoor = false;                    // aboard it also stays there, as long as it sees him

protected:
    bool Whom(Vector3& place) const override {
        if (Target.Get()) place = Target->Position();
        return Target.Get().Alive();
    }
    Vector3 Point(Vector3 place) const override { return Around(place, RadoiusOkregu, nextDoor); }
};

// The chase turned round: RadoiusOkregu is now the length of one step away. It flees as long as
// PlayerPoz exists, however far off he is.
class UciekajOdPlayerPoz : public Scigaj_PlayerPoz {
public:
    float KatOdchylenia = 25;                            // degrees

protected:
    Vector3 Point(Vector3 place) const override { return AwayFrom(place, Position(), RadoiusOkregu, KatOdchylenia); }
    void Go(Vector3 place) override { GoTo(place, Position()); }   // aboard it keeps to its room
};

class UciekajOdTargetu : public ScigamTarget {
public:
    float KatOdchylenia = 25;

protected:
    Vector3 Point(Vector3 place) const override { return AwayFrom(place, Position(), RadoiusOkregu, KatOdchylenia); }
    void Go(Vector3 place) override { GoTo(place, Position()); }   // aboard it keeps to its room
};

// --- A pack: all head for one point near him, which whoever is nearest to him moves

class Scigaj_PlayerPoz_WGrupie : public PathTask {
public:
    Shared_Vector3Var PlayerPoz;
    float CoIleGenerujPozycje = 3, RadiusOkregu = 3;

    void OnStart() override {
        // The dead must go before the count, or a pack that has died out would keep the newcomer
        // from setting a fresh point.
        Clean();
        if (std::ranges::find(MojaGrupa, Ref<Object>(object)) == MojaGrupa.end()) MojaGrupa.emplace_back(object);
        if (MojaGrupa.size() == 1) WspolnaPozycja = OnRing(PlayerPoz->position, RadiusOkregu);   // of this place, not of the last
        GoTo(WspolnaPozycja);
    }
    void OnEnd() override { std::erase(MojaGrupa, Ref<Object>(object)); }
    TaskStatus OnUpdate() override {
        // Has to come before Leads, which reads each member's position without a check.
        Clean();
        if (!Due(CoIleGenerujPozycje)) return TaskStatus::Running;
        if (Leads()) WspolnaPozycja = OnRing(PlayerPoz->position, RadiusOkregu);
        // The others take up a new point only when their own interval is over.
        GoTo(WspolnaPozycja);
        return TaskStatus::Running;
    }

private:
    static void Clean() {
        std::erase_if(MojaGrupa, [](const Ref<Object>& one) { return !one || !one->Active(); });
    }
    // Only a strictly nearer member takes the lead away; at equal distance both lead, and the
    // later point stands.
    bool Leads() const {
        float mine = Distance(Position(), PlayerPoz->position);
        return std::ranges::none_of(MojaGrupa, [&](const Ref<Object>& one) { return Distance(one->Position(), PlayerPoz->position) < mine; });
    }
    // One list and one goal for all tasks of this class, whichever tree they belong to.
    static inline std::vector<Ref<Object>> MojaGrupa;
    static inline Vector3 WspolnaPozycja;
};

// --- Circles, patrols, flight

class OkrazamPlayeraPath : public PathTask {
public:
    Ref<Vector3Var> PlayerPoz;
    TreeValue<float> speed = 2.0f, radius = 5.0f;        // radians/s, units
    void OnStart() override {
        RadiusToSet = radius + static_cast<float>(Random::Range(-1, 1));   // not all on one circle
        SpeedToSet = speed + static_cast<float>(Random::Range(-1, 1));
    }
    TaskStatus OnUpdate() override {
        // The angle outlives a restart, so it goes on where it was. At 2 radians a second a round
        // takes about 3.1 s.
        angle += SpeedToSet * Time::Delta();
        GoTo(PlayerPoz->position + Vector3(std::cos(angle), std::sin(angle)) * RadiusToSet, false);
        return TaskStatus::Running;
    }

private:
    float angle = 0, RadiusToSet = 5, SpeedToSet = 2;
};

class Patroluje_Path : public PathTask {
public:
    float DystNexPoint = 5, MacDystOdStartPoz = 30;
    void OnAwake() override {
        PathTask::OnAwake();
        // Home is where it woke, and restarts don't change it; Patrol takes a new home at each
        // start.
        StartPoz = Position();
    }
    void OnStart() override { Next(); }
    TaskStatus OnUpdate() override {
        constexpr float Longest = 15;   // s on one way
        WalkTime += Time::Delta();
        // The time limit frees it from goals it can't reach.
        if (agent->ReachedEndOfPath() || WalkTime > Longest) Next();
        return TaskStatus::Running;
    }

private:
    void Next() {
        WalkTime = 0;
        // It wanders on from where it is. Only beyond MacDystOdStartPoz does the next goal lie
        // near home, so it can stray somewhat farther than that.
        GoTo(Near(Distance(Position(), StartPoz) > MacDystOdStartPoz ? StartPoz : Position(), DystNexPoint), false);
    }
    Vector3 StartPoz;
    float WalkTime = 0;
};

class UciekaniePrzedPlayerem : public PathTask {
public:
    Ref<Vector3Var> PlayerPoz;
    float safeDistance = 10, pointRange = 5, MaxTimeUcieczki = 5, MaxODlegloscODStartPoz = 30;
    void OnAwake() override {
        PathTask::OnAwake();
        StartPoz = Position();
    }
    void OnStart() override { Next(); }
    TaskStatus OnUpdate() override {
        TimeUcieczki -= Time::Delta();
        if (agent->ReachedEndOfPath() || TimeUcieczki <= 0) Next();
        return TaskStatus::Running;
    }

private:
    void Next() {
        TimeUcieczki = MaxTimeUcieczki;
        Vector3 him = PlayerPoz->position;
        bool lost = Distance(Position(), StartPoz) > MaxODlegloscODStartPoz;
        // The goal lies 10 units from him on its own side, give or take 5 on each axis. Too far
        // from home it turns back, even if he is there.
        GoTo(Near(lost ? StartPoz : him + Minds::Towards(him, Position()) * safeDistance, pointRange), false);
    }
    Vector3 StartPoz;
    float TimeUcieczki = 0;
};

// About its home, and it looks where it goes.
class Patrol : public PathTask {
public:
    bool ZmieniajKierunekVel = true;
    TreeValue<int> Kierunek = 1;
    Shared_Object Kontener;
    float ObracanieThrershold = 3, CircleRadius = 5;     // s between two turns, units
    void OnStart() override {
        StartPoz = Position();
        Next();
    }
    TaskStatus OnUpdate() override {
        // Everything below runs about once a second, so JakDlugoIde counts looks, not frames.
        if (!Due(1)) return TaskStatus::Running;
        Vector2 velocity = agent->Velocity();
        // The pause keeps it from flipping to and fro while its velocity wavers round zero.
        if (ZmieniajKierunekVel && Kontener.Get() && Time::Now() > turned + ObracanieThrershold) {
            turned = Time::Now();
            Kierunek = velocity.x > 0 ? 1 : -1;
            Minds::TurnLocal(Kontener, Kierunek);
        }
        constexpr int Longest = 30;   // looks
        // GoTo may pull the goal away from a wall, leaving NewPoz out of reach, so the end of the
        // path counts too.
        bool arrived = Distance(Position(), NewPoz) < 3 || agent->ReachedEndOfPath();
        if (arrived || velocity.Length() <= 0.1f || ++JakDlugoIde > Longest) Next();
        return TaskStatus::Running;
    }

private:
    void Next() {
        JakDlugoIde = 0;
        NewPoz = StartPoz + Vector3(Random::InUnitCircle() * CircleRadius);   // on the plane, or it might never arrive
        GoTo(NewPoz, false);
    }
    Vector3 StartPoz, NewPoz;
    int JakDlugoIde = 0;
    float turned = 0;
};

DESCRIBE_FROM(PathTask, TreeTask)
DESCRIBE_FROM(RingTask, PathTask, CoIleGenerujPOozycje, RadoiusOkregu)
DESCRIBE_FROM(Scigaj_PlayerPoz, RingTask, PlayerPoz)
DESCRIBE_FROM(ScigamTarget, RingTask, Target, nextDoor)
DESCRIBE_FROM(UciekajOdPlayerPoz, Scigaj_PlayerPoz, KatOdchylenia)
DESCRIBE_FROM(UciekajOdTargetu, ScigamTarget, KatOdchylenia)
DESCRIBE_FROM(Scigaj_PlayerPoz_WGrupie, PathTask, PlayerPoz, CoIleGenerujPozycje, RadiusOkregu)
DESCRIBE_FROM(OkrazamPlayeraPath, PathTask, PlayerPoz, speed, radius)
DESCRIBE_FROM(Patroluje_Path, PathTask, DystNexPoint, MacDystOdStartPoz)
DESCRIBE_FROM(UciekaniePrzedPlayerem, PathTask, PlayerPoz, safeDistance, pointRange, MaxTimeUcieczki, MaxODlegloscODStartPoz)
DESCRIBE_FROM(Patrol, PathTask, ZmieniajKierunekVel, Kierunek, Kontener, ObracanieThrershold, CircleRadius)
