/*
 * Builds an area's route as a graph of named nodes and draws from the area's number whether and
 * where it forks. GenerateBranch plans the side place; GenerateRoute links the main places in a
 * row and hangs the side place between the neighbours of the stage it stands beside. Both depend
 * on the seed and their arguments alone, so the same input gives the same route. The names made
 * here are keys in saved games and must keep their form.
 */
#include "game/map/route/MapRoute.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Text.h"

// The text after the number keeps areas apart when keys are searched by prefix: "area-1-stage-"
// does not match "area-10-stage-2".
std::string MapRouteNames::AreaPrefix(int area) { return "area-" + std::to_string(area) + "-stage-"; }
std::string MapRouteNames::Choice(int area, int stage) { return AreaPrefix(area) + std::to_string(stage); }
std::string MapRouteNames::Place(int area, int stage, bool side) { return Choice(area, stage) + (side ? "-choice" : "-main"); }

MapRouteNode::MapRouteNode(std::string id, int order, MapRouteNodeType type) : Id(std::move(id)), Order(order), Type(type) {
    // Tests the member, because the parameter has been moved from.
    if (IsBlank(Id)) throw std::invalid_argument("A map route node requires a non-empty id. (id)");
}

bool MapRouteNode::AddConnection(const std::string& targetNodeId, MapRouteConnectionType type) {
    // Compares the target alone, so a second connection to it is refused even with another type,
    // and the first type stays.
    bool known = std::ranges::any_of(connections, [&](const MapRouteConnection& one) { return one.TargetNodeId == targetNodeId; });
    if (IsBlank(targetNodeId) || targetNodeId == Id || known) return false;
    connections.push_back({targetNodeId, type});
    return true;
}

// The pointer leads into the vector and may become invalid when AddNode adds a node.
const MapRouteNode* MapRouteGraph::FindNode(const std::string& nodeId) const {
    auto found = std::ranges::find(nodes, nodeId, &MapRouteNode::Id);
    return found == nodes.end() ? nullptr : &*found;
}

bool MapRouteGraph::AddNode(const MapRouteNode& node) {
    if (FindNode(node.Id)) return false;
    nodes.push_back(node);
    return true;
}

bool MapRouteGraph::Connect(const std::string& sourceNodeId, const std::string& targetNodeId, MapRouteConnectionType type) {
    auto* source = const_cast<MapRouteNode*>(FindNode(sourceNodeId));
    return source && FindNode(targetNodeId) && source->AddConnection(targetNodeId, type);
}

std::optional<MapRouteBranchPlan> MapRouteGenerator::GenerateBranch(int stageCount, float chance, bool force) const {
    // A generator of its own leaves the member's sequence untouched. The product is formed
    // unsigned, where overflow wraps around instead of being undefined.
    SeededRandom draw(static_cast<int32_t>(static_cast<uint32_t>(seed) * 486187739u + 2909u));
    double luck = draw.Sample();
    if (stageCount <= 2) return {};
    // Drawn before the decision, so that a place comes back as it was.
    MapRouteBranchPlan plan;
    // The upper bound is exclusive: with 5 stages the order is 1, 2 or 3, so the first and last
    // stage get no side place.
    plan.Order = draw.Range(1, stageCount - 1);
    plan.PlaceSeed = draw.Range(1000000000, 2147483647);
    if (luck < static_cast<double>(chance) || force) return plan;
    return {};
}

MapRouteGraph MapRouteGenerator::GenerateRoute(const std::vector<MapRouteNodeDefinition>& definitions,
                                               const std::optional<MapRouteNodeDefinition>& alternative) {
    using enum MapRouteConnectionType;
    // Starts the sequence anew, so that draws after this call do not depend on draws before it.
    random = SeededRandom(seed);
    MapRouteGraph graph(seed);
    for (const MapRouteNodeDefinition& one : definitions) graph.AddNode({one.Id, one.Order, one.Type});
    // Counted before the side place is added, so the indices below cover the main row alone.
    const int count = static_cast<int>(graph.Nodes().size());
    const bool forks = alternative && alternative->Order > 0 && alternative->Order < count - 1;
    if (forks) graph.AddNode({alternative->Id, alternative->Order, alternative->Type});
    auto id = [&](int place) { return graph.Nodes()[static_cast<size_t>(place)].Id; };
    // With 4 places and a fork at 2, the links are 0 to 1, then 1 to 2 and 1 to the side place as
    // choices, then the side place to 3 and 2 to 3. The forks test guarantees that the place after
    // the fork exists.
    for (int i = 1; i < count; ++i) {
        const bool fork = forks && i == alternative->Order;
        graph.Connect(id(i - 1), id(i), fork ? ChoiceRoute : MainRoute);
        if (!fork) continue;
        graph.Connect(id(i - 1), alternative->Id, ChoiceRoute);
        graph.Connect(alternative->Id, id(i + 1), MainRoute);
    }
    return graph;
}
