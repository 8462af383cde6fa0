/*
 * Pins the engine's random numbers and maths to known results. The random test compares exact
 * draws from given seeds, while the others check rounding, angles, damping, rotations, matrices
 * and easing, with small tolerances where floats drift. Each test builds its own values, so they
 * can run in any order.
 */
#include <gtest/gtest.h>

#include "engine/math/Curve.h"
#include "engine/math/Matrix.h"
#include "engine/math/Random.h"

namespace {

// Generated planets depend on these: they must never change.
TEST(Chance, FollowsTheSeed) {
    for (auto [seed, first] : {std::pair(0, 1559595546), std::pair(1, 534011718), std::pair(42, 1434747710)}) {
        EXPECT_EQ(SeededRandom(seed).Next(), first) << seed;
    }
    // Even an empty range uses up one draw: after Range(5, 5) the next number equals the second
    // one of a fresh generator.
    SeededRandom spent(7), fresh(7);
    EXPECT_EQ(spent.Range(5, 5), 5);
    fresh.Next();
    EXPECT_EQ(spent.Next(), fresh.Next());
}

TEST(Maths, RoundsTurnsAndDamps) {
    // Halves go to the even neighbour.
    EXPECT_EQ(RoundToInt(0.5f), 0);
    EXPECT_EQ(RoundToInt(1.5f), 2);
    EXPECT_EQ(RoundToInt(-2.5f), -2);
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(DeltaAngle(10, 190), 180);
    EXPECT_EQ(Vector2(0.000005f, 0).Normalized().Length(), 0);
    float velocity = 0, value = 0, highest = 0;
    // 200 steps of 0.02 make 4 seconds; highest would catch an overshoot that the final value
    // hides.
    for (int i = 0; i < 200; ++i) highest = std::max(highest, value = SmoothDamp(value, 1, velocity, 0.1f, 0.02f));
    EXPECT_NEAR(value, 1, 0.001f);
    EXPECT_LE(highest, 1);
}

TEST(Maths, KeepsRotationsAndPlaces) {
    // Compares rotations, not angles, since different angles can give the same rotation.
    for (Vector3 angles : {Vector3(0, 0, 30), Vector3(0, 180, 0), Vector3(20, 40, 300), Vector3(0, 180, 45)}) {
        Quaternion q = Quaternion::Euler(angles), again = Quaternion::Euler(q.ToEuler());
        EXPECT_EQ(q, again) << angles.x << " " << angles.y << " " << angles.z;
        Matrix m = Matrix::FromPose({1, 2, 3}, q, {2, -1, 0.5f});
        Vector3 p = m.Inverse().Point(m.Point({4, 5, 6}));
        EXPECT_NEAR(Distance(p, Vector3(4, 5, 6)), 0, 0.0001f);
    }
    EXPECT_EQ(Quaternion::AroundZ(90) * Vector3(1, 0, 0), Vector3(0, 1, 0));
}

TEST(Maths, EasesBeginAtZeroAndEndAtOne) {
    for (int ease = 0; ease <= static_cast<int>(Ease::InOutBounce); ++ease) {
        EXPECT_NEAR(Eased(static_cast<Ease>(ease), 0), 0, 0.002f) << ease;
        EXPECT_NEAR(Eased(static_cast<Ease>(ease), 1), 1, 0.002f) << ease;
    }
    EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1);
    EXPECT_FLOAT_EQ(Curve::Line(0, 1, 2, 3).At(1), 2);
}

}
