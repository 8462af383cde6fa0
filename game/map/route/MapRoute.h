#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Random.h"

// An area's way: its places one after the other, with one fork at most.

enum class MapRouteNodeType : int { Unknown = 0, Planet = 1, Asteroid = 2, PirateShip = 3, Challenge = 4, Bonus = 5 };
enum class MapRouteConnectionType : int { MainRoute = 0, ChoiceRoute = 1, AlternativeRoute = ChoiceRoute };

struct MapRouteNodeDefinition {
    std::string Id;
    int Order = 0;   // stage, from 0
    MapRouteNodeType Type = MapRouteNodeType::Unknown;
};

struct MapRouteConnection {
    std::string TargetNodeId;
    MapRouteConnectionType Type = MapRouteConnectionType::MainRoute;
};

class MapRouteNode {
public:
    MapRouteNode(std::string id, int order, MapRouteNodeType type);   // throws for a blank id

    std::string Id;
    int Order;
    MapRouteNodeType Type;
    const std::vector<MapRouteConnection>& Connections() const { return connections; }
    bool AddConnection(const std::string& targetNodeId, MapRouteConnectionType type);   // false: blank, itself, or there already

private:
    std::vector<MapRouteConnection> connections;
};

class MapRouteGraph {
public:
    explicit MapRouteGraph(int seed = 0) : Seed(seed) {}

    int Seed;   // the area's number
    const std::vector<MapRouteNode>& Nodes() const { return nodes; }   // the side place comes last
    bool AddNode(const MapRouteNode& node);   // false: there is one with this id
    bool Connect(const std::string& sourceNodeId, const std::string& targetNodeId, MapRouteConnectionType type);
    const MapRouteNode* FindNode(const std::string& nodeId) const;

private:
    std::vector<MapRouteNode> nodes;
};

// Beside which stage an area's side place stands, and that place's seed.
struct MapRouteBranchPlan {
    int Order = 0;
    int PlaceSeed = 0;
};

// Draws an area's way from its number: the same one in every game.
class MapRouteGenerator {
public:
    explicit MapRouteGenerator(int seed) : seed(seed), random(seed) {}

    // The same plan whether chance or `force` brings it about. None with fewer than three stages.
    std::optional<MapRouteBranchPlan> GenerateBranch(int stageCount, float chance, bool force) const;
    // Definitions in the order of their stages. An alternative beside the first or last stage is left out.
    MapRouteGraph GenerateRoute(const std::vector<MapRouteNodeDefinition>& definitions, const std::optional<MapRouteNodeDefinition>& alternative);
    MapRouteGraph GenerateLinearRoute(const std::vector<MapRouteNodeDefinition>& definitions) { return GenerateRoute(definitions, {}); }
    int NextDeterministicChoice(int minimumInclusive, int maximumExclusive) { return random.Range(minimumInclusive, maximumExclusive); }

private:
    int seed;
    SeededRandom random;
};

// How places and choices are called in saved games.
namespace MapRouteNames {
std::string AreaPrefix(int area);                  // of all choices made in an area
std::string Choice(int area, int stage);           // the key of the choice made at a stage
std::string Place(int area, int stage, bool side);
}
