/*
 * Checks the numbers a creature is built from: the presets, the bounds that Sanitize enforces, the
 * change of size and the two-bone leg solver. These are plain calculations on values, so no scene
 * or engine is started.
 */
#include <gtest/gtest.h>

#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/CreatureTuning.h"

namespace {

TEST(CreatureTuning, PresetsAreSoundAndUnknownOnesAreTheMossRunner) {
    for (int species = 0; species < 8; ++species) {
        const CreatureTuning preset = CreatureTuning::Preset(static_cast<CreatureSpecies>(species));
        CreatureTuning cleaned = preset;
        cleaned.Sanitize();
        EXPECT_EQ(preset.IsMech(), species > 3);
        EXPECT_EQ(preset.canFly, species == 3);
        // Pointers to members let one loop compare several fields. A preset has to lie within the
        // bounds already, so cleaning must leave these five exactly as they were.
        for (float CreatureTuning::* field : {&CreatureTuning::mass, &CreatureTuning::bodyRadius, &CreatureTuning::standHeight,
                                              &CreatureTuning::stepDistance, &CreatureTuning::headLookLimit}) {
            EXPECT_EQ(preset.*field, cleaned.*field) << species;
        }
    }
    const CreatureTuning unknown = CreatureTuning::Preset(static_cast<CreatureSpecies>(9));
    // An unknown species keeps its number, 9, although its leg length is the default one.
    EXPECT_EQ(static_cast<int>(unknown.species), 9);
    EXPECT_EQ(unknown.legLength, CreatureTuning().legLength);
}

TEST(CreatureTuning, IsBroughtIntoBounds) {
    // Legs come in pairs: an odd count goes up to the next even one, and anything above 8 becomes
    // 8.
    for (auto [given, kept] : {std::pair(1, 2), {3, 4}, {5, 6}, {7, 8}, {11, 8}}) {
        CreatureTuning t;
        t.legCount = given;
        t.Sanitize();
        EXPECT_EQ(t.legCount, kept);
    }
    CreatureTuning t;
    t.geometryScale = 2;
    t.bodyLength = 99;
    t.mass = 999;
    t.speed = 500;
    t.stepDuration = 0;
    t.Sanitize();
    EXPECT_FLOAT_EQ(t.bodyLength, 5);
    EXPECT_FLOAT_EQ(t.mass, 160);
    // The shortest step grows with the square root of the scale: 0.08 * 1.414 is about 0.113 at
    // scale 2. Speed has no such bound here and keeps its 500.
    EXPECT_FLOAT_EQ(t.stepDuration, 0.08f * std::sqrt(2.0f));
    EXPECT_FLOAT_EQ(t.speed, 500);
}

TEST(CreatureTuning, ScalesThereAndBack) {
    using enum CreatureMassScaleMode2D;
    const CreatureTuning one, two = CreatureScaleUtility2D::Rescale(one, 2, Area);
    EXPECT_FLOAT_EQ(two.legLength, 2.3f);
    EXPECT_FLOAT_EQ(two.speed, 3.5f * std::sqrt(2.0f));
    EXPECT_FLOAT_EQ(two.suspensionSpring, 42.5f);
    EXPECT_FLOAT_EQ(two.maxSupportAcceleration, 48);
    // At twice the size a mass of 3 becomes 3 * 4 by area, 3 * 8 by volume, or stays 3.
    // Normalizing has to undo each of the modes.
    for (auto [mode, mass] : {std::pair(Area, 12.0f), {Volume, 24.0f}, {KeepMass, 3.0f}}) {
        const CreatureTuning sized = CreatureScaleUtility2D::Rescale(one, 2, mode);
        EXPECT_FLOAT_EQ(sized.mass, mass);
        EXPECT_NEAR(CreatureScaleUtility2D::Normalized(sized).mass, 3, 0.0001f);
        EXPECT_NEAR(CreatureScaleUtility2D::Normalized(sized).legLength, one.legLength, 0.0001f);
    }
    EXPECT_EQ(CreatureScaleUtility2D::ValidScale(0), 0.25f);
    EXPECT_EQ(CreatureScaleUtility2D::ValidScale(40), 10);
    // NaN compares false with everything, so bounds alone need not catch it; it has to become 1.
    EXPECT_EQ(CreatureScaleUtility2D::ValidScale(NAN), 1);
}

TEST(CreatureMath, LegsBendWithoutStretching) {
    const Vector2 hip(1, 2);
    // With bones of 0.6 and 0.5 the reach is 1.1. The targets are about 0.85, 8, 0 and 1.3 away
    // from the hip, so only the first can be touched; the third gives no direction at all. The
    // bones must keep their lengths in every case.
    for (Vector2 target : {Vector2(1.3f, 1.2f), Vector2(9, 2), Vector2(1, 2), Vector2(-0.2f, 2.5f)}) {
        for (float bend : {-1.0f, 1.0f}) {
            Vector2 knee, end;
            CreatureMath2D::SolveTwoBone(hip, target, 0.6f, 0.5f, bend, knee, end);
            EXPECT_NEAR(Distance(hip, knee), 0.6f, 0.001f);
            EXPECT_NEAR(Distance(knee, end), 0.5f, 0.001f);
            if (Distance(hip, target) < 1.1f && target != hip) EXPECT_NEAR(Distance(end, target), 0, 0.001f);
        }
    }
}

}
