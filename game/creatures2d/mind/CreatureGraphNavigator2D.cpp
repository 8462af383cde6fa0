/*
 * Leads a creature over a graph of waypoints, on foot and through the air. GetSteering replans
 * when NeedsPlan says so: Plan picks the nodes nearest to creature and destination, and the
 * search, an A* over fixed arrays, writes the route into the path. The cursor then moves along
 * that path from call to call, and past its last node the steering goes straight for the
 * destination. RequestReplan throws the route away and bars the edge under way for a while.
 */
#include "game/creatures2d/mind/CreatureGraphNavigator2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

using Mode = CreatureTravelMode2D;
using Status = CreatureNavStatus2D;

DESCRIBE(CreatureWaypointNode2D, label, anchor, position, air, requireAnchor)
DESCRIBE(CreatureWaypointLink2D, from, to, bidirectional, mode, costMultiplier, maximumBodyDiameter)
DESCRIBE(CreatureWaypointGraph2D, nodes, links, MarkDirty)
DESCRIBE_FROM(CreatureGraphNavigator2D, CreatureNavigationProvider2D, graph, replanInterval, destinationTolerance, waypointRadius)

// --- The graph --------------------------------------------------------------------------------------------------------

Vector2 CreatureWaypointNode2D::WorldPoint() const { return anchor ? anchor->PointToWorld(position).XY() : position; }
// A node tied to an anchor is usable while that anchor is active. Without one, requireAnchor
// decides.
bool CreatureWaypointNode2D::Available() const { return anchor ? anchor->Active() : !requireAnchor; }
Vector2 CreatureWaypointNode2D::BodyPoint(float standHeight) const { return WorldPoint() + Vector2(0, air ? 0 : standHeight); }

int CreatureWaypointGraph2D::Nearest(Vector2 point, float standHeight, bool allowAir) const {
    int nearest = -1;
    float best = Infinity;
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (!nodes[i].Available() || (nodes[i].air && !allowAir)) continue;
        const Vector2 way = nodes[i].BodyPoint(standHeight) - point;
        // A node 3 to the side scores 9, one 2.5 overhead 12.5, so the one to the side wins though
        // it is farther away. Equal scores keep the earlier node.
        const float score = way.x * way.x + 2 * way.y * way.y;   // heights count double
        if (score >= best) continue;
        best = score;
        nearest = static_cast<int>(i);
    }
    return nearest;
}

bool CreatureWaypointGraph2D::TryLink(int a, int b, CreatureWaypointLink2D& link) const {
    for (const CreatureWaypointLink2D& one : links) {
        // A link fits in its own direction, or backwards if it is bidirectional. Among several
        // between the same nodes the first in the list answers.
        if ((one.from != a || one.to != b) && (!one.bidirectional || one.from != b || one.to != a)) continue;
        link = one;
        return true;
    }
    link = {};
    return false;
}

// --- The search -------------------------------------------------------------------------------------------------------

float CreatureGraphSearch2D::Heuristic(const CreatureWaypointGraph2D& graph, int a, int b, float height) {
    // The straight line never exceeds the true cost, because Expand lets no multiplier fall below
    // 1. That is what makes the first route found the cheapest and lets closed nodes stay closed;
    // a multiplier under 1 would break both.
    return Distance(graph.nodes[static_cast<size_t>(a)].BodyPoint(height), graph.nodes[static_cast<size_t>(b)].BodyPoint(height));
}

bool CreatureGraphSearch2D::Find(const CreatureWaypointGraph2D* graph, const Query& query, std::span<int> route, int& count) {
    count = Expanded = 0;
    const int nodes = graph ? static_cast<int>(graph->nodes.size()) : 0;
    auto usable = [&](int node) { return node >= 0 && node < nodes && graph->nodes[static_cast<size_t>(node)].Available(); };
    // The arrays hold Capacity nodes, so a larger graph is turned down before any indexing. The -1
    // that Nearest gives when it finds nothing fails here as well.
    if (route.empty() || nodes > Capacity || !usable(query.start) || !usable(query.goal)) return false;
    cost.fill(Infinity);
    estimate.fill(Infinity);
    parent.fill(-1);
    state.fill(State::Unseen);
    const size_t start = static_cast<size_t>(query.start);
    cost[start] = 0;
    estimate[start] = Heuristic(*graph, query.start, query.goal, query.height);
    state[start] = State::Open;
    while (true) {
        const int node = BestOpen(nodes);
        if (node < 0) return false;
        ++Expanded;
        // The goal counts when it is taken as the best open node, not when first seen, since a
        // cheaper way to it may turn up in between.
        if (node == query.goal) return WriteRoute(query.start, query.goal, route, count);
        Expand(*graph, query, node);
    }
}

int CreatureGraphSearch2D::BestOpen(int nodes) const {
    int best = -1;
    for (int i = 0; i < nodes; ++i) {
        const size_t node = static_cast<size_t>(i);
        if (state[node] == State::Open && (best < 0 || estimate[node] < estimate[static_cast<size_t>(best)])) best = i;
    }
    return best;
}

void CreatureGraphSearch2D::Expand(const CreatureWaypointGraph2D& graph, const Query& query, int node) {
    const size_t at = static_cast<size_t>(node);
    state[at] = State::Closed;
    for (const CreatureWaypointLink2D& link : graph.links) {
        const bool forward = link.from == node;
        if (!forward && !(link.bidirectional && link.to == node)) continue;
        const int next = forward ? link.to : link.from;
        if (next < 0 || next >= static_cast<int>(graph.nodes.size())) continue;
        const size_t to = static_cast<size_t>(next);
        const CreatureWaypointNode2D &here = graph.nodes[at], &there = graph.nodes[to];
        // The barred edge is closed both ways. With nothing barred both ends are -1, which matches
        // no node.
        const bool avoided = (node == query.avoidFrom && next == query.avoidTo) || (node == query.avoidTo && next == query.avoidFrom);
        const bool flight = link.mode != Mode::Walk || here.air || there.air;
        if (state[to] == State::Closed || avoided || !there.Available()) continue;
        // A creature that can't fly may still leave an air node over a walking link to the ground.
        if (!query.canFly && (link.mode != Mode::Walk || there.air)) continue;
        // A limit of 0 or less lets every size through.
        if (link.maximumBodyDiameter > 0 && link.maximumBodyDiameter < query.diameter) continue;

        // The floor of 0.001 keeps a step between coinciding nodes from being free.
        float step = std::max(link.costMultiplier, 1.0f) * std::max(Heuristic(graph, node, next, query.height), 0.001f);
        // Takeoff is paid only when leaving the ground: with a multiplier of 3 and a takeoff cost
        // of 4, a flight over 5 units costs 19 from a ground node and 15 from an air node.
        if (flight) step = step * std::max(query.flightCostMultiplier, 1.0f) + (here.air ? 0 : std::max(query.takeoffCost, 0.0f));
        // An open node that is reached more cheaply gets its cost and parent replaced in place.
        if (cost[at] + step >= cost[to]) continue;
        cost[to] = cost[at] + step;
        estimate[to] = cost[to] + Heuristic(graph, next, query.goal, query.height);
        parent[to] = node;
        state[to] = State::Open;
    }
}

bool CreatureGraphSearch2D::WriteRoute(int start, int goal, std::span<int> route, int& count) const {
    int nodes = 1;
    for (int at = goal; at != start; at = parent[static_cast<size_t>(at)]) ++nodes;
    // A route longer than the span fails as a whole, with the count still 0, rather than being cut
    // short.
    if (nodes > static_cast<int>(route.size())) return false;
    count = nodes;
    // Parents lead from goal to start, so the span is filled from its end: for 4, 7, 2 the goal 2
    // lands in slot 2, then 7, then 4. The count ends the loop before the start's parent, -1,
    // serves as an index.
    for (int at = goal; nodes > 0; at = parent[static_cast<size_t>(at)]) route[static_cast<size_t>(--nodes)] = at;
    return true;
}

// --- Leading along it -------------------------------------------------------------------------------------------------

void CreatureGraphNavigator2D::ResetNavigation() {
    length = cursor = SearchCount = 0;
    revision = avoidFrom = avoidTo = -1;
    valid = false;
    replanTime = avoidUntil = 0;
}

void CreatureGraphNavigator2D::RequestReplan(Vector2, Vector2) {
    // At cursor 0 the creature is still on its way to the first node and past the end it has left
    // the graph, so neither has an edge to bar.
    if (cursor > 0 && cursor < length) {   // not over the same edge again
        avoidFrom = path[static_cast<size_t>(cursor - 1)];
        avoidTo = path[static_cast<size_t>(cursor)];
        avoidUntil = Time::Now() + 2;
    }
    valid = false;
    revision = -1;
    replanTime = 0;
}

bool CreatureGraphNavigator2D::NeedsPlan(const CreatureNavigationRequest2D& request) const {
    if (graph->Revision != revision || request.allowFlight != planned.allowFlight || request.preferGround != planned.preferGround) return true;
    if (!Approximately(request.flightCostMultiplier, planned.flightCostMultiplier) || !Approximately(request.takeoffCost, planned.takeoffCost)) {
        return true;
    }
    // A failed plan or a moved destination waits for the interval, so an unreachable goal isn't
    // searched again every frame. The changes above replan at once.
    return replanTime <= 0 && (!valid || Distance(request.destination, planned.destination) > destinationTolerance);
}

void CreatureGraphNavigator2D::Plan(const CreatureNavigationRequest2D& request) {
    planned = request;
    revision = graph->Revision;
    replanTime = replanInterval;
    ++SearchCount;
    const CreatureTuning& t = *creature->tuning;
    const bool avoids = Time::Now() < avoidUntil;
    // Only a flying creature may start from an air node, and the goal is a ground node even when
    // flight is allowed.
    valid = search.Find(graph.get(),
                        {graph->Nearest(creature->Position(), t.standHeight, creature->Flying),
                         graph->Nearest(request.destination, t.standHeight, false), request.allowFlight, 2 * t.bodyRadius, t.standHeight,
                         avoids ? avoidFrom : -1, avoids ? avoidTo : -1, request.flightCostMultiplier, request.takeoffCost},
                        path, length);
    cursor = 0;
    if (length < 2) return;
    const Vector2 first = graph->nodes[static_cast<size_t>(path[0])].BodyPoint(t.standHeight);
    // A first node this close is skipped, so that a replan doesn't send the creature back to it.
    // At size 2 that means within 5 units.
    if (Distance(creature->Position(), first) < 2.5f * creature->SizeScale()) cursor = 1;
}

CreatureSteering2D CreatureGraphNavigator2D::GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) {
    if (!creature || !creature->Ready) return CreatureSteering2D::Stop(Status::Pending);
    const CreatureRoutePoint2D end{request.destination, Mode::Walk};
    if (!graph || graph->nodes.empty()) return CreatureSteeringMath2D::Toward(*creature, end, request.arrivalRadius);
    replanTime -= deltaTime;
    if (NeedsPlan(request)) Plan(request);
    if (!valid) return CreatureSteering2D::Stop(Status::Unreachable);

    // Nodes already reached are passed within the same call, so the creature doesn't stop at each
    // of them.
    for (; cursor < length; ++cursor) {
        const size_t node = static_cast<size_t>(path[static_cast<size_t>(cursor)]);
        // This comes before TowardNode, which indexes the node unchecked. A lost node voids the
        // route, and a new search follows once the interval has run out.
        if (node >= graph->nodes.size() || !graph->nodes[node].Available()) {
            valid = false;
            return CreatureSteering2D::Stop(Status::Unreachable);
        }
        CreatureSteering2D steering;
        if (TowardNode(steering)) return steering;
    }
    return CreatureSteeringMath2D::Toward(*creature, end, request.arrivalRadius);
}

// False: it is there.
bool CreatureGraphNavigator2D::TowardNode(CreatureSteering2D& steering) const {
    const int index = path[static_cast<size_t>(cursor)];
    const CreatureWaypointNode2D& node = graph->nodes[static_cast<size_t>(index)];
    const Vector2 target = node.BodyPoint(creature->tuning->standHeight);
    CreatureWaypointLink2D link;
    const bool byAir = cursor > 0 && graph->TryLink(path[static_cast<size_t>(cursor - 1)], index, link) && link.mode == Mode::Fly;
    // Landing is meant for a ground node at the end of a flying link; the first node of a path has
    // no link behind it and is walked to.
    const Mode mode = node.air ? Mode::Fly : byAir ? Mode::Land : Mode::Walk;
    if (mode == Mode::Land) {
        if (ArrivedByAir(target, steering)) return false;
        // Any other status means it is over the point or already coming down, so the landing
        // target below takes over.
        if (steering.status == Status::Moving) return true;
    }
    steering = CreatureSteeringMath2D::Toward(*creature, {target, mode}, waypointRadius * creature->SizeScale());
    return steering.status != Status::Arrived;
}

// Ground that is reached through the air is come upon from above. The steering moves as long as it isn't there.
bool CreatureGraphNavigator2D::ArrivedByAir(Vector2 target, CreatureSteering2D& steering) const {
    const CreatureTuning& t = *creature->tuning;
    const float s = creature->SizeScale();
    const Vector2 way = target - creature->Position();
    const bool standing = !creature->Flying && !creature->LandingTransitionActive && creature->SupportCount > 0;
    constexpr float Near = 2.5f;   // times the radius: it comes down a little past the point, and walks on from there
    if (standing && std::fabs(way.x) <= Near * waypointRadius * s && std::fabs(way.y) <= t.standHeight + waypointRadius * s) return true;
    steering = CreatureSteering2D::Stop(Status::Arrived);
    // Close enough above the point, or with the landing begun, it must not be sent up again.
    if (creature->LandingTransitionActive || std::fabs(way.x) <= 0.45f * s) return false;
    const float height = cursor > 0
                             ? graph->nodes[static_cast<size_t>(path[static_cast<size_t>(cursor - 1)])].BodyPoint(t.standHeight).y
                             : creature->Position().y;
    // It keeps the previous node's height, or a leg's length above the target if that is higher.
    // With the target at 4 and legs of 1, coming from 6 it flies at 6, coming from 3 at 5.
    const Vector2 above(target.x, std::max(height, target.y + t.legLength));
    steering = CreatureSteeringMath2D::Toward(*creature, {above, Mode::Fly}, waypointRadius);
    return false;
}
