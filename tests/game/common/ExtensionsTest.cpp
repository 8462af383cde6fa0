/*
 * Checks the angle and child-tree helpers on a small tree, then random draws and shuffles. The
 * draws use weights and odds that leave one possible result, so repeating them cannot fail by
 * luck.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/common/ExtensionMethods.h"
#include "game/common/ExtRandom.h"
#include "tests/support/Play.h"

TEST(ExtensionMethods, AnglesAndChildren) {
    Play play;
    // Angles run from 0 upwards, so straight down is 270 and not -90.
    EXPECT_EQ(ExtensionMethods::AngleTo({0, 0}, {0, -1}), 270);
    EXPECT_EQ(ExtensionMethods::AngleTo({0, 0}, {1, 0}), 0);
    Ref<Object> parent = Object::Create("P"), a = Object::Create("A", parent), inner = Object::Create("A1", a), b = Object::Create("B", parent);
    std::vector<Ref<Object>> all;
    ExtensionMethods::GetAllChildren(*parent, all);
    // Depth first and without the parent itself: inner comes before b.
    EXPECT_EQ(all, (std::vector{a, inner, b}));
    ExtensionMethods::SetAktywnyRecursively(*parent, false);
    EXPECT_TRUE(parent->ActiveSelf() && !a->ActiveSelf() && !inner->ActiveSelf());
    a->SetLocalEulerAngles({10, 20, 30});
    ExtensionMethods::locRotEulZ(*a, 90);
    EXPECT_NEAR(a->LocalEulerAngles().y, 20, 0.01f);
    ExtensionMethods::ObliczKatZ(*b, {1, 0}, {1, 1});   // from (1, 0) to its way (0, -1): 90, on the other side
    EXPECT_NEAR(b->LocalEulerAngles().z, 270, 0.01f);
}

TEST(ExtRandom, ChoosesByWeightAndLosesNothing) {
    Play play;
    using Draw = ExtRandom<int>;
    for (int i = 0; i < 50; ++i) {
        // A weight of 0 must not be drawn, and with nothing but zeros the first item is the
        // answer.
        EXPECT_EQ(Draw::WeightedChoice({1, 2, 3}, {0, 0, 5}), 3);
        EXPECT_EQ(Draw::WeightedChoice({1, 2, 3}, {0, 0, 0}), 1);
        EXPECT_FALSE(Draw::Chance(0, 4));
        EXPECT_TRUE(Draw::Chance(4, 4));
    }
    std::vector<int> cards = {1, 2, 3, 4, 5};
    std::set<std::vector<int>> orders;
    for (int i = 0; i < 50; ++i) orders.insert(Draw::Shuffle(cards));
    // Five cards have 120 orders, so 50 shuffles give about 41 different ones and 20 leaves ample
    // room.
    EXPECT_GT(orders.size(), 20u);
    EXPECT_EQ(cards.size(), 5u);
    std::vector<int> shuffled = Draw::Shuffle(std::move(cards));
    EXPECT_TRUE(cards.empty());   // NOLINT: that is the point
    EXPECT_EQ(std::set(shuffled.begin(), shuffled.end()).size(), 5u);
}
