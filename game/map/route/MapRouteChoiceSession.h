#pragma once

#include <string>

#include "engine/data/Set.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "game/map/route/MapRoute.h"

enum class MapRouteUiState : int {
    Normal = 0,
    CompletingNode = 1,   // a place was won, the map is about to show it
    ChoosingRoute = 2,
    PreviewingNode = 3,   // one of the candidates is looked at
    RouteChosen = 4
};

// The choice between the places of a fork, as far as it has come.
class MapRouteChoiceSession {
public:
    // The choices are those of the saved game, shared with it. Throws when it has none.
    MapRouteChoiceSession(const MapRouteGraph& graph, Dictionary<std::string, Text> choices);

    static std::string ChoiceKey(int area, int order) { return MapRouteNames::Choice(area, order); }

    MapRouteUiState State() const { return state; }
    bool IsChoosing() const { return state == MapRouteUiState::ChoosingRoute || state == MapRouteUiState::PreviewingNode; }
    const Set<std::string>& CandidateIds() const { return candidates; }   // the places that may come next
    const std::string& PreviewNodeId() const { return previewNodeId; }    // empty: none

    void Restore(const Set<std::string>& completed);
    void BeginCompletion();
    bool Preview(const std::string& nodeId);
    void ClosePreview();
    bool Confirm();                                  // the one that is looked at

    bool CanSelect(const std::string& nodeId) const;
    bool CanLaunch(const std::string& nodeId) const;
    bool IsRejected(const MapRouteNode* node) const;   // the other place of its stage was chosen

private:
    void Clear(MapRouteUiState next);
    MapRouteGraph graph;
    Dictionary<std::string, Text> choices;
    Set<std::string> candidates;
    MapRouteUiState state = MapRouteUiState::Normal;
    std::string previewNodeId;
};
