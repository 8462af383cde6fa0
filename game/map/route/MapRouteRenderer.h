#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "game/map/route/MapRoute.h"

class LineRenderer;
class MapRouteChoiceSession;
class Material;
class Sprite;
class SpriteRenderer;

// Draws areas' ways on the map: lines between the icons, dashed where there is a choice, and on each place its number.
class MapRouteRenderer : public Component {
public:
    static constexpr int Order = -200;       // after the icons have moved

    float mainRouteLineWidth = 0.12f, alternativeRouteLineWidth = 0.12f;   // world units
    float alternativeRouteDashLength = 0.55f;                              // a dash and its gap
    Color mainRouteLineColor{1, 0.82f, 0.28f, 0.72f}, alternativeRouteLineColor{1, 0.82f, 0.28f, 0.72f};
    int lineOrderOffset = -10;               // against the icons
    Ref<Sprite> markerSprite;                // one world unit wide
    Ref<Sprite> wordsPlate;                  // behind what a sign says
    float markerSize = 1.35f;                // world units
    float uprightMarkerSize = 0.05f;         // of half the view's height: on an upright screen icons grow with the view, too
    Color markerColor{0, 0, 0, 0.62f}, markerTextColor{1, 0.43f, 0.06f, 1};
    int markerOrderOffset = 10;

    using Anchors = std::map<std::string, Ref<Object>>;   // the icons by their nodes' ids
    // Replaces what was drawn by this name. With a session it shows what was chosen. Throws for a blank name.
    void RenderRoute(const std::string& routeId, const MapRouteGraph& graph, const Anchors& nodeAnchors, const MapRouteChoiceSession* session = nullptr);
    // Tells beside a drawn way what a place is that doesn't belong to it.
    void AddSign(const std::string& routeId, const Ref<Object>& icon, const Ref<Sprite>& picture, const std::string& words);
    void ClearRoute(const std::string& routeId);
    void Show(bool shown);                   // the lines; numbers go with their icons
    int ActiveConnectionCount() const;
    int ActiveMarkerCount() const;

    void LateUpdate();
    void OnDestroy();

private:
    struct ConnectionVisual {
        Ref<Object> Start, End;
        Ref<LineRenderer> Line;
        MapRouteConnectionType Type;
    };
    struct RouteVisualGroup {
        Ref<Object> Root;
        std::vector<ConnectionVisual> Connections;
        std::vector<Ref<Object>> Markers;
        std::vector<Ref<SpriteRenderer>> NodeRenderers;
    };
    static Ref<SpriteRenderer> ReferencePicture(const Ref<Object>& icon);
    Ref<SpriteRenderer> AddMarker(RouteVisualGroup& group, const Ref<Object>& anchor, const std::string& name);   // an empty disc
    Ref<Object> Write(const Ref<SpriteRenderer>& disc, const std::string& words, float size, Vector2 box) const;
    void AddLine(RouteVisualGroup& group, const Ref<Object>& start, const Ref<Object>& end, MapRouteConnectionType type, bool rejected);
    void PlaceLines(const RouteVisualGroup& group) const;
    void ShowMarker(const Ref<Object>& marker) const;
    Ref<SpriteRenderer> LowestPicture() const;
    void MakeBands();

    std::map<std::string, RouteVisualGroup> groups;
    Ref<Material> band, dashes;
};
