// Where a mech can be put down: its body is free, every leg finds ground, and the ground goes on to both sides.
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/common/OnLayer.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/devtools/mechs/CreatureGunnerPlanetTest.h"
#include "game/devtools/mechs/CreaturePlanetTestScene.h"
#include "game/planet/visit/Place_Manager.h"

namespace {

const ContactFilter Ground(LayerMask::Of({OnLayer::Platforms, OnLayer::Earth}), false), Solid(OnLayer::Walls.With(OnLayer::EnemyBarrier), false);
// 0.75 allows slopes up to about 41 degrees.
constexpr float Level = 0.75f;   // least height of a ground's normal

// To both sides of the captain, ever farther.
float NearColumn(int k) {
    // k from 0 to 4 gives 3, 2, -3, 4 and -5.
    if (k == 0) return 3;
    return static_cast<float>(k % 2 == 1 ? k + 1 : -(k + 1));
}

}

bool CreatureGunnerPlanetTest::SpawnSurface(const RayHit& hit, const Scene* scene, float minNormal) {
    // Besides being on a flat enough, solid collider of this scene, the hit must lie beyond the
    // ray's start, as a ray that begins inside a collider shows no surface, and it must not be a
    // piece of a creature.
    return hit && !hit.collider->Trigger() && hit.fraction > 0.00001f && hit.collider->object->GetScene() == scene && hit.normal.y >= minNormal &&
           !(hit.body && CreatureChunk2D::IsOn(hit.body));
}

bool CreatureGunnerPlanetTest::TrySpawnSurface(Vector2 origin, float distance, const ContactFilter& filter, const Scene* scene, float minNormal, Vector2& point) {
    point = {};
    const int found = Physics::Ray(origin, {0, -1}, distance, filter, footHits);
    if (found == static_cast<int>(footHits.size())) return false;
    for (int i = 0; i < found; ++i) {
        const RayHit& hit = footHits[static_cast<size_t>(i)];
        if (!SpawnSurface(hit, scene, minNormal)) continue;
        point = hit.point;
        return true;
    }
    return false;
}

bool CreatureGunnerPlanetTest::BodyFree(Vector2 at, float radius) { return Physics::OverlapCircle(at, radius + 0.08f, Solid, overlaps) == 0; }

bool CreatureGunnerPlanetTest::FindSpawn(const Place_Manager& place, const CreatureTuning& tuning, float scale, Vector2& centre) {
    centre = {};
    const Vector2 player = CreaturePlanetTestScene::Player()->Position();
    const Scene* scene = place.object->GetScene();
    // left and right start crossed, so left > right below means that no ground collider was found.
    float left = Infinity, right = -Infinity, top = player.y + 8, bottom = player.y - 160;
    for (const Ref<Collider>& one : place.object->GetAllBelow<Collider>()) {
        if (one->Trigger() || !one->Enabled() || !Ground.layers.Has(one->object->layer)) continue;
        const Bounds area = one->GetBounds();
        left = std::min(left, area.Min().x);
        right = std::max(right, area.Max().x);
        top = std::max(top, area.Max().y + 8);
        bottom = std::min(bottom, area.Min().y - 8);
    }
    if (left > right) return false;

    constexpr int Near = 61, Across = 129;
    for (int sweep = 0; sweep < 4; ++sweep) {   // about the captain, then everywhere; strictly, then not
        const bool all = sweep >= 2, strict = sweep % 2 == 0;
        for (int k = 0; k < (all ? Across : Near); ++k) {
            // From edge to edge: over a width of 256 the 129 columns stand 2 apart, and k = 128 is
            // the right edge.
            const float x = all ? left + (right - left) * static_cast<float>(k) / (Across - 1) : player.x + NearColumn(k);
            const int found = Physics::Ray({x, top}, {0, -1}, top - bottom, Ground, hits);
            if (found == static_cast<int>(hits.size())) continue;
            // A column can cross several layers of ground, and each is tried, so a floor below a
            // roof can serve too.
            for (int i = 0; i < found; ++i) {
                const RayHit column = hits[static_cast<size_t>(i)];
                if (SpawnSurface(column, scene, Level) && TrySpawnAt(column, tuning, scale, scene, strict, centre)) return true;
            }
        }
    }
    // TrySpawnAt leaves its last attempt in centre even when it fails.
    centre = {};
    return false;
}

// Upright first, then with its knees bent.
bool CreatureGunnerPlanetTest::TrySpawnAt(const RayHit& column, const CreatureTuning& t, float scale, const Scene* scene, bool strict, Vector2& centre) {
    for (int bend = 0; bend < 3; ++bend) {
        // With legs of 2 and a standing height of 1.6 the attempts are 1.6, 1.4 and 1.2; the
        // result never falls below 0.55 of a leg, here 1.1.
        const float clearance = std::max(0.55f * t.legLength, t.standHeight - 0.1f * static_cast<float>(bend) * t.legLength);
        // The hips lie 0.18 of the radius below the centre, as in HasSpawnFooting, so clearance is
        // their height over the ground, with a gap of 0.009 added.
        centre = column.point + Vector2(0, clearance + 0.18f * t.bodyRadius + 0.009f);
        const Vector2 half(t.bodyLength / 2, 0);
        if (!BodyFree(centre - half, t.bodyRadius) || !BodyFree(centre + half, t.bodyRadius) || !HasSpawnFooting(centre, t, scale, scene, Ground)) continue;
        if (!strict || SidesGoOn(centre, column, t, scale, scene)) return true;
    }
    return false;
}

bool CreatureGunnerPlanetTest::SidesGoOn(Vector2 centre, const RayHit& column, const CreatureTuning& t, float scale, const Scene* scene) {
    for (float side : {-1.0f, 1.0f}) {
        // For a length of 2, a radius of 0.5 and a scale of 1 this is 1 + 0.5 + 0.28 + 1 = 2.78
        // from the centre, beyond the body's end.
        const Vector2 probe = centre + Vector2(side * (t.bodyLength / 2 + t.bodyRadius + 0.28f * scale + 1), 0);
        Vector2 ground;
        if (!TrySpawnSurface(probe, t.legLength + 0.2f, Ground, scene, Level, ground)) return false;
        if (std::abs(ground.y - column.point.y) > t.maxStepUp || !BodyFree(probe, t.bodyRadius)) return false;
    }
    return true;
}

bool CreatureGunnerPlanetTest::HasSpawnFooting(Vector2 centre, const CreatureTuning& t, float scale, const Scene* scene, const ContactFilter& filter) {
    const float reach = 0.965f * t.legLength, high = t.standHeight + 0.009f;
    // By Pythagoras, how far a foot gets sideways at standing height, cut to 85 percent: legs of 2
    // and a height of 1.6 give about 0.91. When the height exceeds the reach the span is 0 and the
    // feet stay right below the hips. A maxSlope of 30 degrees raises the least normal to 0.87.
    const float halfSpan = 0.85f * std::sqrt(std::max(0.0f, reach * reach - high * high)), minNormal = std::max(Level, std::cos(t.maxSlope * DegToRad));
    float leftmost = Infinity, rightmost = -Infinity;
    const int pairs = t.legCount / 2;
    for (int leg = 0; leg < t.legCount; ++leg) {
        const float side = leg % 2 == 0 ? -1.0f : 1.0f;
        // Four legs make two pairs, at 0.1 and 0.9 of the body; a single pair splits to 0.4 and
        // 0.6. Even legs are spread to the left, odd ones to the right.
        const float along = pairs == 1 ? 0.5f + 0.1f * side : Lerp(0.1f, 0.9f, static_cast<float>(leg / 2) / static_cast<float>(std::max(pairs - 1, 1)));
        const Vector2 hip = centre + Vector2((along - 0.5f) * t.bodyLength, -0.18f * t.bodyRadius);
        const float wanted = hip.x + Clamp((along - 0.5f) * 0.3f * scale + side * t.footSpread, -halfSpan, halfSpan);
        float best = Infinity, foot = 0;
        for (float away : {0.0f, 0.5f, -0.5f, 1.0f, -1.0f}) {
            const float x = Clamp(wanted + away * halfSpan, hip.x - halfSpan, hip.x + halfSpan);
            const int found = Physics::Ray({x, hip.y + t.maxStepUp + 0.15f * scale}, {0, -1}, t.legLength + t.maxStepUp + 0.25f * scale, filter, footHits);
            if (found == static_cast<int>(footHits.size())) return false;
            for (int i = 0; i < found; ++i) {
                const RayHit& hit = footHits[static_cast<size_t>(i)];
                if (!SpawnSurface(hit, scene, minNormal) || hit.point.y > hip.y - 0.08f * scale || Distance(hit.point, hip) > reach) continue;
                // The lowest score wins. A foot 0.5 aside at standing height scores 0.5, one at
                // the wanted spot but 1 too low scores 0.18, so the second is taken.
                const float score = std::abs(hit.point.x - wanted) + 0.18f * std::abs(hip.y - hit.point.y - t.standHeight);
                if (score >= best) continue;
                best = score;
                foot = hit.point.x;
            }
        }
        if (best == Infinity) return false;
        leftmost = std::min(leftmost, foot);
        rightmost = std::max(rightmost, foot);
    }
    // The feet must stand on both sides of the centre, or the body would have no support on one of
    // them.
    return leftmost < centre.x - 0.05f * scale && rightmost > centre.x + 0.05f * scale;
}
