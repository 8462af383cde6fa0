#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/data/Shared.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/map/route/MapRouteOffsets.h"

class Camera;
class Iko_NaMapie;
class Parallaxa;
class SpriteRenderer;
struct Dane_O_Miejscu;

// Keeps the icons of one area in their places: as large as there is room, in view while the camera leans to a side, clear
// of the screen's head, and the two places of a fork well apart.
class MapRouteBranchLayout : public Component {
public:
    static constexpr int Order = -400;   // after the layers of the backdrop, before the icons themselves

    struct Settings {
        MapRouteOffsets box;
        Vector2 travel{4, 2};            // how far the camera goes from the area's middle
        Rect miningHeaderExclusion{0.32f, 0.76f, 0.36f, 0.24f};   // of the view, 0 to 1: the mining planet leaves it free
        float miningHeaderPadding = 0.03f, miningHeaderTweenDuration = 0.35f;
    };
    enum class HeaderExitDirection { None = 0, Left = 1, Below = 2 };

    // `places` with the layers they hang on; `stages` and the fork's stage (-1: none) of the area.
    void Initialize(Vector3 center, const std::vector<Shared<Dane_O_Miejscu>>& places, const std::vector<Ref<Parallaxa>>& plans, int stages,
                    int branchOrder, int areaSeed, const Settings& settings);
    void SetChoiceTargets(const std::vector<Ref<Object>>& targets);   // the icons of a fork; none: there is no choice

    // The largest factor, 1 at most, with which icons keep clear of each other however their layers shift.
    static float CalculateUniformScale(const std::vector<float>& radii, const std::vector<Vector2>& offsets, const std::vector<Ref<Parallaxa>>& plans,
                                       Vector2 travel, float columnStep, float lane);
    static float LimitPlanetDisplayRadius(float radius) { return std::min(radius, Clamp(0.7f * radius, 1, 2.5f)); }
    static Rect NormalizeViewportRect(Rect rect);
    // Where the middle of an icon goes that must leave the zone; None: it can't.
    static HeaderExitDirection TryGetHeaderExit(Rect icon, Rect zone, HeaderExitDirection preferred, Vector2& target);

    void LateUpdate();

private:
    struct HeaderClearanceState {
        float Weight = 0;                // 0: in its place, 1: all the way out
        bool IsAvoiding = false;
        HeaderExitDirection Direction = HeaderExitDirection::None;
        ::Tween Tween;
    };
    struct Icon {
        Ref<Object> object;
        Ref<Iko_NaMapie> component;
        Ref<SpriteRenderer> sprite;
        Ref<Parallaxa> plan;
        Vector2 offset;                  // from the area's middle
        Vector3 scale;
        Vector2 parallax;                // it shifts by so much when the camera is at its farthest
        bool miningPlanet = false;
        HeaderClearanceState header;
    };

    void Size(const std::vector<Shared<Dane_O_Miejscu>>& places, int areaSeed);
    void Place();
    void UpdateMiningPlanetHeaderClearance(Icon& icon, const Camera& camera);
    void TweenHeaderClearance(size_t index, float weight);
    void SeparateChoices(const Camera& camera);
    static void ShrinkBetweenTheBars(const Icon& icon, Vector3 scale, const Camera& camera);
    static void ClearTheBars(const Icon& icon, const Camera& camera);
    float TooHigh(const Camera& camera) const;   // world units
    float BelowTheWindow(const Camera& camera) const;   // so too far to the right
    static Rect GetViewportBounds(const Icon& icon, const Camera& camera);
    Ref<Camera> MapCamera() const;

    std::vector<Icon> icons;
    std::vector<size_t> choiceIndices;   // the lower one first
    Settings settings;
    Vector3 center;
    float columnStep = 1, lane = 1;      // between stages; half of the box's half height
    float lowered = 0, aside = 0;        // world units that all icons stand below their places, and to the left
    bool isInitializingLayout = false;
};
