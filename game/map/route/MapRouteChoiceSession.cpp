/*
 * Walks the player through a fork: Restore finds the stage that comes next, Preview and Confirm
 * pick one of its places, and the pick goes into the dictionary shared with the saved game.
 * IsRejected reads that same dictionary, so a confirmed pick shapes the next Restore. While a fork
 * is open, IsChoosing holds CanLaunch back; Confirm releases it for the one place left.
 */
#include "game/map/route/MapRouteChoiceSession.h"

#include <algorithm>
#include <map>
#include <stdexcept>

MapRouteChoiceSession::MapRouteChoiceSession(const MapRouteGraph& graph, Dictionary<std::string, Text> choices) : graph(graph), choices(std::move(choices)) {
    if (!this->choices) throw std::invalid_argument("choices");
}

void MapRouteChoiceSession::Clear(MapRouteUiState next) {
    candidates.Clear();
    previewNodeId.clear();
    state = next;
}

// The first stage of which no place is done comes next.
void MapRouteChoiceSession::Restore(const Set<std::string>& completed) {
    Clear(MapRouteUiState::Normal);
    std::map<int, std::vector<const MapRouteNode*>> stages;
    for (const MapRouteNode& node : graph.Nodes()) {
        std::vector<const MapRouteNode*>& stage = stages[node.Order];
        // With A and B in one stage and A chosen, only A is kept: it is the single candidate, the
        // state stays Normal and CanLaunch("A") holds at once.
        if (!IsRejected(&node)) stage.push_back(&node);
    }
    for (const auto& [order, nodes] : stages) {
        if (std::ranges::any_of(nodes, [&](const MapRouteNode* node) { return completed.Contains(node->Id); })) continue;
        for (const MapRouteNode* node : nodes) candidates.Add(node->Id);
        if (candidates.Size() > 1) state = MapRouteUiState::ChoosingRoute;
        return;
    }
}

void MapRouteChoiceSession::BeginCompletion() { Clear(MapRouteUiState::CompletingNode); }

bool MapRouteChoiceSession::Preview(const std::string& nodeId) {
    if (!IsChoosing() || !CanSelect(nodeId)) return false;
    previewNodeId = nodeId;
    state = MapRouteUiState::PreviewingNode;
    return true;
}

void MapRouteChoiceSession::ClosePreview() {
    if (!IsChoosing()) return;
    previewNodeId.clear();
    state = MapRouteUiState::ChoosingRoute;
}

bool MapRouteChoiceSession::Confirm() {
    const MapRouteNode* node = graph.FindNode(previewNodeId);
    if (state != MapRouteUiState::PreviewingNode || !node || !candidates.Contains(previewNodeId)) return false;
    // One key for each seed and stage, so a later pick overwrites the former one.
    choices[ChoiceKey(graph.Seed, node->Order)] = node->Id;
    candidates = {node->Id};
    state = MapRouteUiState::RouteChosen;
    return true;
}

bool MapRouteChoiceSession::CanSelect(const std::string& nodeId) const { return state != MapRouteUiState::CompletingNode && candidates.Contains(nodeId); }

bool MapRouteChoiceSession::CanLaunch(const std::string& nodeId) const { return !IsChoosing() && CanSelect(nodeId); }

bool MapRouteChoiceSession::IsRejected(const MapRouteNode* node) const {
    const Text* chosen = node ? choices->Find(ChoiceKey(graph.Seed, node->Order)) : nullptr;
    const MapRouteNode* other = chosen && *chosen ? graph.FindNode(**chosen) : nullptr;
    // A chosen id that the graph lacks, or that stands in another stage, rejects nobody.
    return other && other->Order == node->Order && other->Id != node->Id;
}
