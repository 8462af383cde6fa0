/*
 * Checks flat collision geometry against answers found another way. Distances between convex
 * shapes are compared with a brute-force search over their rims, and a travelling shape is put
 * where it is said to touch and then measured again. Contact at the start, lines on one line and a
 * comb cut into pieces have answers worked out by hand.
 */
#include <gtest/gtest.h>

#include "engine/math/Math.h"
#include "engine/physics/Shape.h"

namespace {

// A shape of each kind at the origin, so turned and scaled.
std::vector<Convex> Shapes(float angle, float scale) {
    // The axes carry the scale into boxes, capsule and segment, but a radius handed over as a
    // plain number has to be multiplied here.
    FlatPlace place = FlatPlace::At({0.3f * scale, -0.2f * scale}, angle);
    place.right *= scale;
    place.up *= scale;
    return {
        Convex::Point(place.origin, 0.4f * scale),
        Convex::Segment(place.Point({-0.7f, 0.1f}), place.Point({0.6f, 0.1f})),
        Convex::Capsule(place, {1.4f, 0.5f}),
        Convex::Box(place, {1.2f, 0.6f}),
        Convex::Box(place, {0.8f, 0.5f}, 0.15f * scale),
    };
}

// The answer by brute force: many points on both rims.
float SlowDistance(const Convex& a, const Convex& b) {
    auto rim = [](const Convex& shape) {
        std::vector<Vector2> points;
        for (int i = 0; i < shape.count; ++i) {
            // The corners form a ring, so the last is joined to the first; a segment is walked
            // there and back, and a single point gives 200 equal ones.
            Vector2 from = shape.points[i], to = shape.points[(i + 1) % shape.count];
            for (int k = 0; k < 200; ++k) points.push_back(from + (to - from) * (static_cast<float>(k) / 200));
        }
        return points;
    };
    float least = Infinity;
    for (Vector2 p : rim(a)) {
        for (Vector2 q : rim(b)) least = std::min(least, Distance(p, q));
    }
    // The sampled points lie on the core, so both radii come off. Samples can miss the nearest
    // spot, which makes this slightly too large and needs the wider tolerance below.
    return least - a.radius - b.radius;
}

TEST(Shapes, TellTheirDistance) {
    for (float scale : {0.25f, 3.0f}) {
        for (float angle : {0.0f, 35.0f, 90.0f, 200.0f}) {
            for (const Convex& a : Shapes(0, scale)) {
                for (Convex b : Shapes(angle, scale)) {
                    // Until here both shapes share a centre and reach about 0.71 from it at scale
                    // 1. Moving one by about 2.2 leaves a gap, without which comparing rims would
                    // mean nothing.
                    for (int i = 0; i < b.count; ++i) b.points[i] += Vector2(1.9f, 1.1f) * scale;
                    ShapeGap gap = Between(a, b);
                    EXPECT_NEAR(gap.distance, SlowDistance(a, b), 0.003f * scale);
                    EXPECT_NEAR(Distance(gap.onA, gap.onB), gap.distance, 0.0002f * scale);
                    EXPECT_NEAR(DistanceFrom(a, gap.onA), 0, 0.0002f * scale);
                    EXPECT_NEAR(Dot(gap.normal, (gap.onB - gap.onA).Normalized()), 1, 0.001f);
                }
            }
        }
    }
}

TEST(Shapes, TravelUntilTheyTouch) {
    int hits = 0;
    for (float angle : {0.0f, 45.0f, 90.0f, 130.0f}) {
        for (const Convex& resting : Shapes(angle, 1)) {
            for (Convex moving : Shapes(angle / 2, 0.7f)) {
                for (float way = 0; way < 360; way += 24) {
                    // It starts 7 back and may go 20, enough to pass right through. 4 angles, 5 by
                    // 5 shapes and 15 ways make 1500 journeys.
                    Vector2 direction = Direction(way), start = direction * -7 + Vector2(0.2f, 0.1f);
                    Convex there = moving;
                    for (int i = 0; i < there.count; ++i) there.points[i] += start;
                    TravelEnd touch;
                    if (!Travel(there, direction, 20, resting, touch)) continue;
                    ++hits;
                    for (int i = 0; i < there.count; ++i) there.points[i] += direction * touch.distance;
                    EXPECT_NEAR(Between(there, resting).distance, 0, 0.0005f) << angle << " " << way;
                    EXPECT_NEAR(DistanceFrom(resting, touch.point), 0, 0.0005f);
                    EXPECT_NEAR(DistanceFrom(there, touch.point), 0, 0.0005f);
                    EXPECT_LT(Dot(touch.normal, direction), 0);
                }
            }
        }
    }
    EXPECT_GT(hits, 1400);   // of 1500: only thin ones pass by
}

TEST(Shapes, AlreadyTouchingHaveTravelledNothing) {
    Convex ground = Convex::Box({}, {10, 1});
    TravelEnd touch;
    // The ground is 1 high, so its top is at 0.5, and so is the bottom of the box centred at
    // height 1.
    EXPECT_TRUE(Travel(Convex::Box({{1, 0}, {0, 1}, {0, 1}}, {1, 1}), {1, 0}, 5, ground, touch));   // lies on it
    EXPECT_EQ(touch.distance, 0);
    EXPECT_TRUE(TravelPoint({0, 0}, 0, {0, 1}, 5, ground, touch));
    EXPECT_EQ(touch.distance, 0);
    // Lines on one line, apart and end to end.
    Convex line = Convex::Segment({0, 0}, {1, 0.5f});
    // The nearest ends, (1, 0.5) and (2, 1), differ by 1 and 0.5, hence the root of 1.25.
    EXPECT_NEAR(Between(line, Convex::Segment({2, 1}, {4, 2})).distance, std::sqrt(1.25f), 1e-4f);
    EXPECT_GT(DistanceFrom(line, {-2, -1}), 2);
}

TEST(Shapes, HollowPolygonsAreCutIntoConvexOnes) {
    // A comb: area 9, its gaps must stay open.
    std::vector<Vector2> comb{{0, 0}, {5, 0}, {5, 2}, {4, 2}, {4, 1}, {3, 1}, {3, 2}, {2, 2}, {2, 1}, {1, 1}, {1, 3}, {0, 3}};
    // Reversing the corners turns the winding, which must not matter.
    for (bool turned : {false, true}) {
        if (turned) std::reverse(comb.begin(), comb.end());
        std::vector<Convex> pieces = CutConvex(comb);
        float area = 0, gap = Infinity;
        for (const Convex& piece : pieces) {
            area += piece.Area();
            // This point is in the middle of a gap 1 wide, 0.5 from both teeth and the floor; a
            // piece bridging the gap would come closer.
            gap = std::min(gap, DistanceFrom(piece, {1.5f, 1.5f}));
        }
        EXPECT_FLOAT_EQ(area, 5 + 1 + 1 + 2);
        EXPECT_NEAR(gap, 0.5f, 1e-5f);
        EXPECT_LE(pieces.size(), 5u);
    }
    // Corners on one line enclose no area, so no piece comes out.
    EXPECT_TRUE(CutConvex({{0, 0}, {1, 1}, {2, 2}}).empty());
}

}
