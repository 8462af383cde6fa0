/*
 * Checks the pieces a picture is built from, first as plain values (gradients, splines, sorting
 * layers, outlines cut into triangles) and then as components painted on a stage. The painted
 * tests share one path: a Stage comes first, objects are created on it, and stage.At(x, y) gives
 * the colour seen at that point of the world. A change to a component shows in the next At with no
 * update call between them.
 */
#include <gtest/gtest.h>

#include "engine/math/Spline.h"
#include "engine/render/Gradient.h"
#include "engine/render/Lighting.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SortingLayer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/render/TilemapRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "tests/support/Stage.h"

TEST(Gradients, BlendOrStepBetweenKeys) {
    Gradient gradient;
    gradient.colors = {{Color::Red, 0}, {Color::Blue, 0.5f}};
    gradient.alphas = {{0, 0.2f}, {1, 0.4f}};
    // Colours and alphas have separate keys: 0.25 is halfway from red to blue, but only a quarter
    // of the way from alpha 0 at 0.2 to 1 at 0.4.
    Color between = gradient.At(0.25f);
    EXPECT_EQ(between.WithAlpha(1), Color(0.5f, 0, 0.5f, 1));
    EXPECT_FLOAT_EQ(between.a, 0.25f);
    // Past the last key its value holds, and before the first key the first one does.
    EXPECT_EQ(gradient.At(1), Color(0, 0, 1, 1));
    EXPECT_EQ(gradient.At(0).a, 0);
    gradient.stepped = true;
    // Stepped takes the key ahead, not the one behind: at 0.25 that is blue from 0.5 and alpha 1
    // from 0.4.
    EXPECT_EQ(gradient.At(0.25f), Color(0, 0, 1, 1));
}

TEST(Splines, PassTheirKnotsSmoothly) {
    Spline rope({{0, 0, 0}, {5, -2, 0}, {10, 0, 0}});
    EXPECT_EQ(rope.At(0), Vector3(0, 0, 0));
    EXPECT_EQ(rope.At(0.5f), Vector3(5, -2, 0));
    EXPECT_EQ(rope.At(1), Vector3(10, 0, 0));
    EXPECT_NEAR(rope.Direction(0.5f).y, 0, 1e-4f);
    EXPECT_LT(rope.At(0.25f).y, -1);                     // it hangs, it has no corner
    EXPECT_EQ(Spline().At(0.5f), Vector3());
}

TEST(SortingLayers, CompareByTheirPlace) {
    EXPECT_LT(SortingLayer("Tlo"), SortingLayer("Default"));
    EXPECT_LT(SortingLayer("Postacie"), SortingLayer("UI_Top"));
    EXPECT_EQ(SortingLayer("Default").number, 0);
    EXPECT_TRUE(SortingLayer(1).Exists());
    EXPECT_FALSE(SortingLayer(99).Exists());
    EXPECT_EQ(SortingLayer(SortingLayer("Plan5").number).Name(), "Plan5");
}

TEST(Outlines, AreCutIntoTrianglesOfTheSameArea) {
    // An L, both ways round.
    std::vector<Vector3> corners{{0, 0, 0}, {4, 0, 0}, {4, 1, 0}, {1, 1, 0}, {1, 3, 0}, {0, 3, 0}};
    for (int round = 0; round < 2; ++round) {
        std::vector<uint32_t> triangles;
        Triangulate(corners, triangles);
        float area = 0;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            Vector2 a = corners[triangles[i]], b = corners[triangles[i + 1]], c = corners[triangles[i + 2]];
            // The area is signed, so a triangle wound the wrong way would be subtracted. The L
            // measures 4 * 1 + 1 * 2 = 6, and must stay positive when the corners run clockwise in
            // the second round.
            area += Cross(b - a, c - a) / 2;
        }
        EXPECT_FLOAT_EQ(area, 6);
        std::reverse(corners.begin(), corners.end());
    }
}

TEST(Lights, AddToTheDarknessAndStopAtWalls) {
    Stage stage;
    Ref<SpriteRenderer> wall = stage.Show({200, 200, 200}, {0, 0, 0}, 9);
    Ref<LightingManager> manager = Object::Create("Lighting")->Add<LightingManager>();
    LightingProfile profile;
    profile.darkness = {0.25f, 0.25f, 0.25f, 1};
    manager->profile = &profile;
    EXPECT_EQ(stage.At(2, 0), Color32(200, 200, 200));   // no camera slot: no darkness
    manager->cameras = {{stage.camera}};
    for (const char* name : {"MatDefault", "MatSkeletonUnlit", "MAtSF"}) {   // flashes swap these: nothing may jump
        wall->material = Assets::Find<Material>(std::string("Materials/") + name);
        EXPECT_NEAR(stage.At(2, 0).r, 50, 1) << name;
    }

    Ref<LightSprite> light = Object::Create("Light")->Add<LightSprite>();
    light->sprite = Stage::Plain(Color32(), 8);
    light->color = {0.5f, 0.5f, 0.5f, 1};
    // Light is added to the darkness before it multiplies the wall: 200 * (0.25 + 0.5) = 150,
    // where darkness alone gave 200 * 0.25 = 50.
    EXPECT_NEAR(stage.At(2, 0).r, 150, 2);
    wall->lit = false;
    EXPECT_EQ(stage.At(2, 0), Color32(200, 200, 200));
    wall->lit = true;

    Ref<Object> block = Object::Create("Block");
    Ref<Tilemap> map = block->Add<Tilemap>();
    Tile tile;
    // The two tiles fill x from 1 to 2 on both sides of y = 0, between the light at the origin and
    // the point at x = 3.
    map->SetTile({1, 0}, &tile);
    map->SetTile({1, -1}, &tile);
    block->Add<LightBlocker>();
    light->blocked = true;
    light->intoWalls = 0.2f;
    EXPECT_NEAR(stage.At(3, 0).r, 50, 3);                // behind the block
    EXPECT_NEAR(stage.At(-2, 0).r, 150, 3);
}

TEST(Lines, AreAsWideAsTheySay) {
    Stage stage;
    Ref<LineRenderer> line = Object::Create("Line")->Add<LineRenderer>();
    line->points = {{-4, 0, 0}, {4, 0, 0}};
    line->look.startWidth = 2;
    line->look.endWidth = 0.4f;
    line->look.gradient = Gradient(Color(1, 0, 0, 1));
    // The width shrinks evenly along the line. Near the start half of it is about 0.98, so 0.8 is
    // still inside; at x = 3.5 the width is 0.5, and 0.8 lies outside.
    EXPECT_EQ(stage.At(-3.8f, 0.8f), Color32(255, 0, 0));
    EXPECT_EQ(stage.At(3.5f, 0.8f), Color32(0, 0, 0));
    EXPECT_EQ(stage.At(3.5f, 0), Color32(255, 0, 0));
    EXPECT_TRUE(line->WorldBounds().Contains({-4, 1, 0}));
}

TEST(Masks, MayHaveTheShapeOfATilemap) {
    Stage stage;
    Ref<SpriteRenderer> wide = stage.Show(Color32(255, 0, 0), {0, 0, 0}, 9);
    wide->masking = Masking::ShownOutside;
    Ref<Object> hole = Object::Create("Hole");
    Ref<Tilemap> map = hole->Add<Tilemap>();
    Tile tile;
    tile.sprite = Stage::Plain(Color32());
    map->SetTile({1, 1}, &tile);
    // The tilemap is not drawn itself, yet its tiles still give the mask its shape.
    hole->Add<TilemapRenderer>()->forceOff = true;
    hole->Add<SpriteMask>();
    EXPECT_EQ(stage.At(1.5f, 1.5f), Color32(0, 0, 0));
    EXPECT_EQ(stage.At(0.5f, 1.5f), Color32(255, 0, 0));
    // Taking the tile away closes the hole, so the mask has to follow later changes of the map.
    map->SetTile({1, 1}, nullptr);
    EXPECT_EQ(stage.At(1.5f, 1.5f), Color32(255, 0, 0));
}
