#include <gtest/gtest.h>

#include <map>

#include "engine/render/SpriteRenderer.h"
#include "game/ship/look/ShipIntroModel.h"
#include "tests/support/Play.h"

using Outline = std::vector<ShipIntroModel::OutlinePart>;

// How many parts of each name, and where the first one lies.
struct Parts {
    std::map<std::string, int> count;
    std::map<std::string, Vector3> place;

    explicit Parts(const Ref<Object>& model) {
        for (Object* part : model->Children()) {
            if (count[part->name]++ == 0) place[part->name] = part->LocalPosition();
        }
    }
};

static Parts Model(const std::vector<Rect>& rooms, const Outline* outline = nullptr) {
    return Parts(ShipIntroModel::Create(rooms, Assets::Find<ShipExteriorLibrary>("ShipIntro/Kit"), nullptr, outline));
}

TEST(ShipIntroModel, DrawsOneRoomWithBowSternAndDish) {
    Play play;
    Parts parts = Model({{100, 50, 8, 8}});
    EXPECT_EQ(parts.count["Hull module 0"], 1);
    EXPECT_NEAR(parts.place["Cockpit nose"].x, 4 + 3.8f, 0.05f);
    EXPECT_NEAR(parts.place["Engine + static exhaust"].x, -4 - 5.1f, 0.05f);
    EXPECT_NEAR(parts.place["Radar"].y, 4 + 2.3f, 0.05f);
    EXPECT_EQ(parts.count.size(), 4u);
}

TEST(ShipIntroModel, RoundsEdgesAndSpreadsEngines) {
    Play play;
    // Four decks, one above the other: engines at the lowest, a middle and the topmost one, round only where the hull ends.
    Parts tall = Model({{0, 0, 8, 8}, {0, 8, 8, 8}, {0, 16, 8, 8}, {0, 24, 8, 8}, {0, 8, 8, 8}});
    EXPECT_EQ(tall.count["Engine + static exhaust"], 3);
    EXPECT_EQ(tall.count["Rounded edge module"], 1);   // the lowest one carries the bow
    // What its decorations tell replaces both.
    Outline outline = {{"Engines", {-6, 9, 4, 6}, ShipExteriorLibrary::IntroDecorationKind::Engine}, {"Edge", {0, 32, 12, 1}}};
    Parts dressed = Model({{0, 0, 8, 8}, {0, 8, 8, 8}, {0, 16, 8, 8}, {0, 24, 8, 8}}, &outline);
    EXPECT_EQ(dressed.count["Outline engine: Engines"], 1);
    EXPECT_EQ(dressed.count["Outline strip: Edge"], 2);
    EXPECT_EQ(dressed.count["Rounded edge module"] + dressed.count["Engine + static exhaust"], 0);
    EXPECT_FALSE(ShipIntroModel::Create({}, Assets::Find<ShipExteriorLibrary>("ShipIntro/Kit"), nullptr, nullptr));
}
