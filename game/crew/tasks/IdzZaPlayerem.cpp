#include "game/crew/tasks/IdzZaPlayerem.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/ai/PathAgent.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/fights/LaserWykrywacz.h"

DESCRIBE_FROM(IdzZaPlayerem, TreeTask, Radius, CoIleGenerujPOozycje)

constexpr float Apart = 2.6f;       // of middles: a body's width between them
constexpr float ElbowRoom = 0.9f;   // more than that for the captain, who digs and shoots: he is found at once among them

// Figures are taller than wide: who floats over another one keeps farther off.
static float Gap(Vector2 a, Vector2 b) { return Vector2(a.x - b.x, 0.75f * (a.y - b.y)).Length() - Apart; }

void IdzZaPlayerem::OnStart() {
    agent = Get<PathAgent>();
    if (MyFunction::Shared()->Player) GoNear();
}

TaskStatus IdzZaPlayerem::OnUpdate() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain) return TaskStatus::Running;
    constexpr float Hurries = 8, Strolls = 4, Least = 0.6f, Most = 2;   // the farther behind, the faster
    const float behind = Distance(Position().XY(), captain->Position().XY()) / Hurries, way = agent->RemainingDistance() / Strolls;
    agent->pace = Clamp(std::max(behind, std::min(way, 1.4f)), Least, Most);
    if (Time::Now() - CzasOstatniegoGenerowania > CoIleGenerujPOozycje) GoNear();
    agent->push = AlongWalls(AwayFromOthers());
    return TaskStatus::Running;
}

void IdzZaPlayerem::OnEnd() {
    if (!agent) return;
    agent->pace = 1;   // whatever he does next, he walks
    agent->push = {};
}

static void Send(PathAgent& agent, Vector2 place) {
    if (Vector3(place) == agent.destination) return;
    agent.destination = Vector3(place);
    agent.Search();
}

void IdzZaPlayerem::GoNear() {
    CzasOstatniegoGenerowania = Time::Now();
    Vector2 place = FindPlace();
    if (MiniStatek_Obsluga::instance) {
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {   // whose ways cross change places
            const Ref<PathAgent> other = one && one.get() != object ? one->Get<PathAgent>() : nullptr;
            if (!other || !other->HasDestination()) continue;
            constexpr float WorthIt = 1;
            const Vector2 here = Position().XY(), there = other->Position(), his = other->destination.XY();
            if (Distance(here, his) + Distance(there, place) + WorthIt > Distance(here, place) + Distance(there, his)) continue;
            Send(*other, place);
            place = his;
        }
    }
    Send(*agent, place);
}

// --- Where

// Whom the captain shoots at, else who is about to bite him; may be none.
static Ref<Object> Threat(Vector2 captain) {
    constexpr float Close = 5;
    const Ref<CzyWidzeWroga_Ufo> sight = MyFunction::Shared()->Player->Get<CzyWidzeWroga_Ufo>();
    if (sight && sight->WybranyWrogTenDoKtoregoCeluje) return sight->WybranyWrogTenDoKtoregoCeluje;
    Ref<Object> nearest;
    float best = Close;
    for (const Ref<Object>& enemy : MyFunction::Shared()->EnemyList) {
        const float distance = enemy && enemy->Active() ? Distance(enemy->Position().XY(), captain) : best;
        if (distance < best) best = distance, nearest = enemy;
    }
    return nearest;
}

// A bad place to shoot from: the enemy is out of range, something hides it, or the captain is in the line of fire.
static bool IsHelpless(Vector2 place, Vector2 captain, Vector2 threat, float reach, LayerMask obstacles) {
    constexpr float Body = 1.2f, Beside = 3;   // who fights beside it is helped
    const Vector2 way = threat - place, ahead = way.Normalized(), him = captain - place;
    if (way.Length() > reach) return true;
    const float before = Dot(him, ahead);
    if (before > 0 && before < way.Length() - Beside && std::fabs(Dot(him, ahead.Perpendicular())) < Body) return true;
    return static_cast<bool>(Physics::Ray(place, ahead, way.Length() - 0.5f, ContactFilter(obstacles, false)));
}

static constexpr float Wide = 2.5f;   // units to each side: of a shaft of the captain's own width

static bool IsInAShaft(Vector2 captain, LayerMask obstacles) {
    return std::ranges::all_of(std::array{Vector2(1, 0), Vector2(-1, 0)}, [&](Vector2 side) { return static_cast<bool>(Physics::Ray(captain, side, Wide, ContactFilter(obstacles, false))); });
}

// Nothing that is locked lies between him and the captain.
static bool IsOpen(const GridGraph& graph, int node) {
    const Vector2 place = graph.PositionOf(node);
    return graph.Walkable(node) && !ArenaManager::ShutsOut(place) && !Doors::Bars(place);
}

Vector2 IdzZaPlayerem::ZnajdzPOzycjeNaOkreguPlayera() const {
    return MyFunction::Shared()->Player->Position().XY() + Direction(static_cast<float>(Random::Range(0, 360))) * Radius;
}

// Looks along all ways that lead from the captain for the place nearest to a new point on the circle about him.
Vector2 IdzZaPlayerem::FindPlace() const {
    constexpr int Farthest = 20;   // nodes
    constexpr float Far = 8;       // units: who is farther away isn't with him
    constexpr float Crowded = 60, Roomy = 1.5f, Blind = 15;   // in units farther away
    const Vector2 captain = MyFunction::Shared()->Player->Position().XY(), wish = ZnajdzPOzycjeNaOkreguPlayera();
    const Ref<Paths> paths = Paths::Active();
    const PathNode start = paths ? paths->Nearest(captain, Get<PathSeeker>()->graphMask) : PathNode();
    if (!start) return wish;
    const GridGraph& graph = paths->graphs[static_cast<size_t>(start.graph)];

    const Ref<Object> threat = Threat(captain);
    const float reach = Get<PlayerWeapon>()->WybranaBrom->RangeAtackT - 0.5f;

    // Over him in a shaft of his own width they would hide him, and his way back: they wait out of sight.
    constexpr float OutOfSight = 15;
    const bool inAShaft = !threat && IsInAShaft(captain, graph.obstacles);
    const float far = inAShaft ? 2 * OutOfSight : Far;

    // Whoever goes ahead through a hatch lets in who waits behind it: they stay on his side.
    const LayerMask openings = Layers::Mask({"Openings"});
    const auto opening = [&](int node) { return static_cast<bool>(Physics::OverlapPoint(graph.PositionOf(node), openings)); };
    const auto intoAHatch = [&](int from, int to) { return std::abs(to - from) == graph.width && opening(to) && !opening(from); };
    std::vector<std::pair<int, int>> ways{{start.node, 0}};   // node, steps from him
    std::unordered_set<int> known{start.node};
    Vector2 best = start.position;
    float least = Infinity;
    for (size_t i = 0; i < ways.size(); ++i) {
        const auto [node, steps] = ways[i];
        const Vector2 place = PlaceAt(graph, node);
        const float away = Vector2(place.x - captain.x, 1.4f * (place.y - captain.y)).Length();   // the view is wider than high
        float cost = Distance(place, wish) + 3 * std::max(away - far, 0.0f);
        if (inAShaft && away < OutOfSight && std::fabs(place.x - captain.x) < Wide) cost += 2 * Crowded;
        if (cost - Roomy < least) {
            constexpr float InAHatch = 40, InAFire = 100;
            if (graph.Tag(node) == GridGraph::Shut || LaserWykrywacz::Watches(place)) cost += InAFire;
            if (Physics::OverlapBox(place, {1, 2.2f}, 0, openings)) cost += InAHatch;
            const float room = RoomAt(place);
            const float crowd = room < 0 ? Crowded - room : -std::min(room, Roomy);
            const bool blind = threat && IsHelpless(place, captain, threat->Position().XY(), reach, graph.obstacles);
            cost += crowd + (blind ? Blind : 0);
            if (cost < least) least = cost, best = place;
        }
        if (steps == Farthest) continue;
        const int column = node % graph.width;
        for (int next : {column > 0 ? node - 1 : -1, column + 1 < graph.width ? node + 1 : -1, node - graph.width, node + graph.width}) {
            if (next >= 0 && next < graph.Count() && IsOpen(graph, next) && known.insert(next).second && !intoAHatch(node, next)) ways.push_back({next, steps + 1});
        }
    }
    return best;
}

Vector2 IdzZaPlayerem::PlaceAt(const GridGraph& graph, int node) const {
    constexpr float Feet = CharacterAnimationController::FeetBelow + 0.03f;
    const Vector2 middle = graph.PositionOf(node);
    const RayHit ground = graph.InAir(node) ? RayHit() : Physics::Ray(middle, {0, -1}, 2 * graph.nodeSize, ContactFilter(graph.obstacles, false));
    return ground ? ground.point + Vector2(0, Feet) : middle;
}

// To whoever of the trip is there or on his way, to enemies, or to the lander, which would hide him; less than 0: they crowd.
float IdzZaPlayerem::RoomAt(Vector2 place) const {
    constexpr float FromTheLander = 3.4f, Close = 0.8f;   // to enemies, who come to everybody
    const MyFunction& board = *MyFunction::Shared();
    float room = Gap(place, board.Player->Position().XY()) - ElbowRoom;
    if (board.StatekPlayer && board.StatekPlayer->Active()) room = std::min(room, Distance(place, board.StatekPlayer->Position().XY()) - FromTheLander);
    for (const Ref<Object>& enemy : board.EnemyList) {
        if (enemy) room = std::min(room, Gap(place, enemy->Position().XY()) + Close);
    }
    if (!MiniStatek_Obsluga::instance) return room;
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
        const Ref<PathAgent> other = one && one.get() != object ? one->Get<PathAgent>() : nullptr;
        if (other) room = std::min(room, Gap(place, other->HasDestination() ? other->destination.XY() : one->Position().XY()));
    }
    return room;
}

// --- Out of each other's way

// Who comes too near is held off and passed: over the head of whoever stands there, who takes no notice.
Vector2 IdzZaPlayerem::AwayFromOthers() const {
    constexpr float Firmness = 10, Sideways = 1, Fastest = 12;   // 1/s, of the speed towards the other, units/s
    const Vector2 here = Position().XY(), way = agent->DesiredVelocity();
    Vector2 push;
    const auto keepFrom = [&](const Ref<Object>& other) {
        if (!other || other.get() == object || !other->Active()) return;
        const Vector2 away = here - other->Position().XY();
        const float distance = away.Length(), apart = other == MyFunction::Shared()->Player ? Apart + ElbowRoom : Apart;
        if (distance >= apart) return;
        const Vector2 out = distance > 0.01f ? away / distance : Direction(static_cast<float>(Id() % 360));
        const float closing = std::max(-Dot(way, out), 0.0f);
        const Ref<PathAgent> companion = other == MyFunction::Shared()->Player ? nullptr : other->Get<PathAgent>();
        if (companion && agent->ReachedEndOfPath()) return;
        const bool over = !companion || companion->ReachedEndOfPath() || object->Id() < other->Id();   // one of two who meet on the ground
        const Vector2 wished = way + Vector2(0, over ? way.Length() : -way.Length()), left = out.Perpendicular();
        const Vector2 aside = Dot(left, wished) > 0 ? left : -left;
        push += out * (Firmness * (apart - distance) + closing) + aside * (closing * Sideways);
    };
    keepFrom(MyFunction::Shared()->Player);
    if (MiniStatek_Obsluga::instance) std::ranges::for_each(MiniStatek_Obsluga::instance->PomocnicyZesp, keepFrom);
    return ClampLength(push, Fastest);
}

Vector2 IdzZaPlayerem::AlongWalls(Vector2 push) const {
    constexpr float Body = 2, Least = 3.5f;   // units before a wall, more the faster he is
    const float stops = std::max(Least, Body + agent->Velocity().LengthSquared() / (2 * agent->acceleration));
    const Ref<Paths> paths = Paths::Active();
    if (!paths || paths->graphs.empty()) return push;
    for (int walls = 0; walls < 2 && push.LengthSquared() > 0.01f; ++walls) {
        const RayHit wall = Physics::Ray(Position().XY(), push.Normalized(), stops, ContactFilter(paths->graphs[0].obstacles, false));
        if (!wall) return push;
        push -= wall.normal * std::min(Dot(push, wall.normal), 0.0f);
    }
    return {};
}
