/*
 * Poses a two-bone leg from the hip to wherever the foot object stands. DrawLeg first settles the
 * ankle to show, then moves the foot's sprites there, solves the knee and stretches both segments
 * between the joints. The foot object itself is only read; its sprite children are moved instead,
 * so footGraphics and graphicOffsets must stay in step, index by index.
 */
#include "game/devtools/walkers/LegVisual2D.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/devtools/walkers/FacingFlip2D.h"

DESCRIBE(LegVisual2D, rigGeometryScale, bodyRoot, foot, upper, lower, knee, hipLocal, upperLength, lowerLength, thickness, kneeBend, facing,
         clampVisualReach, resetVisualCatchupSpeed)

void LegVisual2D::OnEnable() {
    // With ankleReady cleared, the first draw takes the foot's place at once instead of gliding
    // from an old lastAnkle.
    ankleReady = smoothingReset = false;
    CacheFootGraphics();
}

void LegVisual2D::OnDisable() {
    // Drawing sets these children in world space. Without putting them back, the next OnEnable
    // would cache the displaced places as their rest offsets.
    for (size_t i = 0; i < footGraphics.size(); ++i) {
        if (footGraphics[i]) footGraphics[i]->SetLocalPosition(graphicOffsets[i]);
    }
    footGraphics.clear();
}

void LegVisual2D::CacheFootGraphics() {
    footGraphics.clear();
    graphicOffsets.clear();
    if (!foot) return;
    for (Object* child : foot->Children()) {
        if (!child->Get<SpriteRenderer>()) continue;
        footGraphics.emplace_back(child);
        graphicOffsets.push_back(child->LocalPosition());
    }
}

void LegVisual2D::DrawLeg() {
    if (!bodyRoot || !foot || !upper || !lower) return;
    const Vector2 hip = bodyRoot->PointToWorld(hipLocal), ankle = DrawnAnkle(hip);
    renderedReach = Distance(hip, ankle);
    PlaceFootGraphics(ankle);
    if (renderedReach < 0.0001f) return;
    const Vector2 joint = KneeBetween(hip, ankle);
    SetSegment(upper, hip, joint);
    SetSegment(lower, joint, ankle);
    if (knee) knee->SetPosition(Vector3(joint, knee->Position().z));
}

Vector2 LegVisual2D::DrawnAnkle(Vector2 hip) {
    Vector2 ankle = foot->Position();
    if (ankleReady) {
        // The flag latches, so a glide goes on after the gap falls below 0.55. At scale 1, a jump
        // of 1 unit at 18 units/s and 60 frames/s leaves 0.7, 0.4, 0.1 and then nothing.
        smoothingReset |= Distance(ankle, lastAnkle) > U(0.55f);
        if (smoothingReset) {
            const Vector2 there = ankle;
            ankle = MoveTowards(lastAnkle, there, resetVisualCatchupSpeed * Time::Delta());
            smoothingReset = Distance(ankle, there) > U(0.025f);
        }
    }
    if (clampVisualReach) ankle = hip + ClampLength(ankle - hip, upperLength + lowerLength - U(0.004f));
    lastAnkle = ankle;
    ankleReady = true;
    return ankle;
}

void LegVisual2D::PlaceFootGraphics(Vector2 ankle) {
    const Vector3 at(ankle, foot->Position().z);
    for (size_t i = 0; i < footGraphics.size(); ++i) {
        if (footGraphics[i]) footGraphics[i]->SetPosition(at + foot->Rotation() * (foot->WorldScale() * graphicOffsets[i]));
    }
}

Vector2 LegVisual2D::KneeBetween(Vector2 hip, Vector2 ankle) const {
    const float a = upperLength, b = lowerLength;
    // Keeps a real triangle and a divisor above zero. When the ankle lies farther off than the
    // bones reach, SetSegment stretches the lower one to meet it.
    const float reach = Clamp(renderedReach, std::fabs(a - b) + U(0.001f), a + b - U(0.001f));
    // Law of cosines: with both bones 1.03 and a reach of 1.6, the knee lies 0.8 along the line
    // and about 0.65 beside it.
    const float along = (reach * reach + a * a - b * b) / (2 * reach);
    const float aside = std::sqrt(std::max(0.0f, a * a - along * along));
    const float side = Sign(kneeBend) * (facing ? static_cast<float>(facing->Facing()) : 1.0f);
    const Vector2 direction = (ankle - hip) / renderedReach;
    return hip + direction * along + direction.Perpendicular() * (side * aside);
}

void LegVisual2D::SetSegment(const Ref<Object>& segment, Vector2 a, Vector2 b) const {
    segment->SetPosition(Vector3((a + b) * 0.5f, segment->Position().z));
    segment->SetAngle(AngleOf(b - a));
    segment->SetLocalScale({Distance(a, b), thickness, 1});
}
