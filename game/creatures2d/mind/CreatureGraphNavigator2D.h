/*
 * Holds waypoints and links as a graph, searches it for a route and steers a creature along the
 * result. A link names its ends by index into the graph's nodes, and a route is a run of such
 * indices. The navigator owns the search, the array for its route and a cursor for the place
 * reached. Editing nodes or links leaves Revision as it was, so MarkDirty must follow an edit.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"

struct CreatureWaypointNode2D {
    std::string label;
    Ref<Object> anchor;                  // carries the point, when given
    Vector2 position;
    bool air = false;                    // hangs in the air; others lie on the ground
    bool requireAnchor = false;

    Vector2 WorldPoint() const;
    bool Available() const;
    Vector2 BodyPoint(float standHeight) const;
};

struct CreatureWaypointLink2D {
    int from = 0, to = 0;
    bool bidirectional = false;
    CreatureTravelMode2D mode = CreatureTravelMode2D::Walk;
    float costMultiplier = 1;
    float maximumBodyDiameter = 0;       // 0: no limit
};

// Authored ways for creatures.
class CreatureWaypointGraph2D : public Component {
public:
    std::vector<CreatureWaypointNode2D> nodes;
    std::vector<CreatureWaypointLink2D> links;
    int Revision = 0;

    void MarkDirty() { ++Revision; }     // after a change: plans are made anew
    int Nearest(Vector2 point, float standHeight, bool allowAir) const;   // -1: none
    bool TryLink(int a, int b, CreatureWaypointLink2D& link) const;
};

// The cheapest way through such a graph.
class CreatureGraphSearch2D {
public:
    // The per-node arrays below and the navigator's path share this size, so node indices 0 to 127
    // are the ones that fit.
    static constexpr int Capacity = 128;
    struct Query {
        int start = 0, goal = 0;
        bool canFly = false;
        float diameter = 0, height = 0;  // of the body; its standing height
        // Names a link by its two nodes. No node has index -1, so the default pair names none.
        int avoidFrom = -1, avoidTo = -1;
        float flightCostMultiplier = 1, takeoffCost = 0;
    };
    int Expanded = 0;

    bool Find(const CreatureWaypointGraph2D* graph, const Query& query, std::span<int> route, int& count);
    static float Heuristic(const CreatureWaypointGraph2D& graph, int a, int b, float height);

private:
    enum class State : uint8_t { Unseen, Open, Closed };
    // These arrays are indexed by node number and have no initial values, so a search has to set
    // an entry before it reads it.
    std::array<float, Capacity> cost, estimate;
    std::array<int, Capacity> parent;
    std::array<State, Capacity> state;

    int BestOpen(int nodes) const;
    void Expand(const CreatureWaypointGraph2D& graph, const Query& query, int node);
    bool WriteRoute(int start, int goal, std::span<int> route, int& count) const;
};

// Leads a creature along an authored graph.
class CreatureGraphNavigator2D : public CreatureNavigationProvider2D {
public:
    Ref<CreatureWaypointGraph2D> graph;  // none: straight to the goal
    float replanInterval = 0.55f;        // s
    float destinationTolerance = 0.8f;
    float waypointRadius = 0.45f;        // at size 1
    int SearchCount = 0;

    // With a length of 3, cursor 2 still gives the last node and cursor 3 gives -1, as does an
    // empty route.
    int CurrentWaypoint() const { return cursor < length ? path[static_cast<size_t>(cursor)] : -1; }

    CreatureSteering2D GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) override;
    void ResetNavigation() override;
    void RequestReplan(Vector2 blockedAt, Vector2 destination) override;

private:
    CreatureGraphSearch2D search;
    std::array<int, CreatureGraphSearch2D::Capacity> path{};
    int length = 0, cursor = 0;
    // A graph counts from 0, so -1 differs even from one that was never marked dirty.
    int revision = -1;                   // of the graph; -1: no plan
    bool valid = false;
    CreatureNavigationRequest2D planned;
    float replanTime = 0, avoidUntil = 0;
    int avoidFrom = -1, avoidTo = -1;

    bool NeedsPlan(const CreatureNavigationRequest2D& request) const;
    void Plan(const CreatureNavigationRequest2D& request);
    bool TowardNode(CreatureSteering2D& steering) const;
    bool ArrivedByAir(Vector2 target, CreatureSteering2D& steering) const;
};
