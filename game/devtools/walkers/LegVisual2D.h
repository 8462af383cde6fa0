#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class FacingFlip2D;

// Draws a leg of two bones from the hip to the foot. The drawn foot glides after one that was put elsewhere, and never
// leaves the leg.
class LegVisual2D : public Component {
public:
    float rigGeometryScale = 1;
    Ref<Object> bodyRoot, foot;
    Ref<Object> upper, lower;             // one unit long and thick; stretched to the bones
    Ref<Object> knee;                     // may be none
    Vector2 hipLocal{-0.64f, -0.06f};     // in the body's space
    float upperLength = 1.03f, lowerLength = 1.03f;
    float thickness = 0.105f;
    float kneeBend = -1;                  // its sign says to which side
    Ref<FacingFlip2D> facing;             // mirrors that side; may be none
    bool clampVisualReach = true;
    float resetVisualCatchupSpeed = 18;   // units/s

    float RenderedReach() const { return renderedReach; }
    void CacheFootGraphics();
    void DrawLeg();
    void SetSegment(const Ref<Object>& segment, Vector2 a, Vector2 b) const;

    void OnEnable();
    void OnDisable();
    void LateUpdate() { DrawLeg(); }

private:
    float U(float value) const { return rigGeometryScale * value; }
    Vector2 DrawnAnkle(Vector2 hip);
    void PlaceFootGraphics(Vector2 ankle);
    Vector2 KneeBetween(Vector2 hip, Vector2 ankle) const;

    std::vector<Ref<Object>> footGraphics;
    std::vector<Vector3> graphicOffsets;
    Vector2 lastAnkle;
    bool ankleReady = false, smoothingReset = false;
    float renderedReach = 0;
};
