/*
 * Paints small scenes and compares the colours that come out, covering draw order, groups,
 * cameras, masks, shader values, atlas pages and fades, and ends with sprite geometry that needs
 * no painting. In the painted tests stage.Show puts up a plain coloured square and stage.At paints
 * and returns the colour at a point, so what covers what can be read from a single colour. The
 * order of the At calls matters where a fade is tested, because the last painted picture is what
 * fades.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/render/AtlasPages.h"
#include "tests/support/Stage.h"

namespace {

constexpr Color32 Red(255, 0, 0), Green(0, 255, 0), Blue(0, 0, 255), Black(0, 0, 0);

}

TEST(Drawing, ShowsSpritesWhereTheyStand) {
    Stage stage;
    stage.Show(Red, {2, 1, 0});
    EXPECT_EQ(stage.At(2.2f, 1.2f), Red);
    // The square reaches less than 0.7 from its middle; the next point, mirrored in x, would catch
    // a flipped picture.
    EXPECT_EQ(stage.At(2.7f, 1.2f), Black);
    EXPECT_EQ(stage.At(-2.2f, 1.2f), Black);
}

TEST(Drawing, OrdersByLayerThenOrderThenDepth) {
    Stage stage;
    Ref<SpriteRenderer> red = stage.Show(Red, {0, 0, 0}), green = stage.Show(Green, {0, 0, 1});
    EXPECT_EQ(stage.At(0, 0), Red);      // the farther one first
    green->order = 1;
    // Order outweighs depth: green is still the farther one.
    EXPECT_EQ(stage.At(0, 0), Green);
    red->sortingLayer = "Postacie";
    // The layer outweighs order in turn, as green still has the higher order.
    EXPECT_EQ(stage.At(0, 0), Red);
}

TEST(Drawing, KeepsAGroupTogetherAndItsOwnOrderInside) {
    Stage stage;
    Ref<SpriteRenderer> back = stage.Show(Red, {0, 0, 0}), front = stage.Show(Green, {0, 0, 0}), between = stage.Show(Blue, {0, 0, 0});
    front->order = 10;
    between->order = 5;
    EXPECT_EQ(stage.At(0, 0), Green);
    Ref<Object> together = Object::Create("Group");
    back->object->SetParent(together);
    front->object->SetParent(together);
    together->Add<SortingGroup>();
    // The group is sorted as one piece by its own place, so the 10 of its front sprite no longer
    // counts against blue's 5. Once blue drops to -1 the whole group covers it, and inside the
    // group green still lies over red.
    EXPECT_EQ(stage.At(0, 0), Blue);
    between->order = -1;
    EXPECT_EQ(stage.At(0, 0), Green);
}

TEST(Drawing, CamerasFollowEachOtherAndShareTheLayers) {
    Stage stage;
    Ref<SpriteRenderer> world = stage.Show(Red, {0, 0, 0}, 2), chosen = stage.Show(Green, {0, 0, 0});
    world->order = 5;
    chosen->object->layer = 4;
    EXPECT_EQ(stage.At(0, 0), Red);
    Ref<Camera> over = Object::Create("Over")->Add<Camera>();   // flat, and right among what it shows
    over->kind = Camera::Kind::Orthographic;
    over->halfHeight = 4.5f;
    over->clear = Camera::Clear::DepthOnly;
    over->layers = LayerMask::Of({4});
    over->depth = 1;
    // The main camera skips layer 4 as long as another camera shows it; with that camera disabled
    // at the end, it draws the layer itself again.
    stage.camera->layersLeftByOthers = LayerMask::Of({4});
    EXPECT_EQ(stage.At(0, 0), Green);
    // Red is 2 wide and reaches this point, green does not. The second camera cleared depth only,
    // so the first one's picture stays around green.
    EXPECT_EQ(stage.At(0.8f, 0), Red);
    over->depth = -1;                                 // the main one clears over it, and leaves the layer to it
    EXPECT_EQ(stage.At(0, 0), Red);
    world->object->SetActive(false);
    // Black shows that the main camera really left green out, rather than hiding it behind red.
    EXPECT_EQ(stage.At(0, 0), Black);
    over->SetEnabled(false);
    EXPECT_EQ(stage.At(0, 0), Green);
}

TEST(Drawing, CutsBySpriteMasks) {
    Stage stage;
    Ref<SpriteRenderer> wide = stage.Show(Red, {0, 0, 0}, 6);
    Ref<Object> object = Object::Create("Mask");
    // The mask is 2 wide, so x = 0 lies inside it and x = 2 outside, while the red sprite reaches
    // both.
    object->Add<SpriteMask>()->sprite = Stage::Plain(Green, 2);
    EXPECT_EQ(stage.At(0, 0), Red);      // ignored
    wide->masking = Masking::ShownInside;
    EXPECT_EQ(stage.At(0, 0), Red);
    EXPECT_EQ(stage.At(2, 0), Black);
    wide->masking = Masking::ShownOutside;
    EXPECT_EQ(stage.At(0, 0), Black);
    EXPECT_EQ(stage.At(2, 0), Red);
}

TEST(Drawing, OwnShaderValuesLieOnTopOfTheMaterial) {
    Stage stage;
    Ref<SpriteRenderer> red = stage.Show(Red, {0, 0, 0}), other = stage.Show(Red, {3, 0, 0});
    // Both sprites share one material, so a value written into it by mistake would also change the
    // second sprite.
    red->material = other->material = Material::Make();
    red->material->values.Set("_Saturation", 1);
    ShaderValues own = red->Values();
    EXPECT_EQ(own.Number("_Saturation"), 0);          // never written here
    own.Set("_OverlayColor", Color(0, 0, 1, 1));
    red->SetValues(own);
    EXPECT_EQ(stage.At(0, 0), Blue);
    EXPECT_EQ(stage.At(3, 0), Red);                   // the material is untouched
    // An empty set takes the sprite's own values off again, and the material alone decides.
    red->SetValues({});
    EXPECT_EQ(stage.At(0, 0), Red);
}

// Pictures live on large pages. Those that nobody has seen yet come part by part, and then look as if sent at once.
TEST(Drawing, PagesComeBeforeSomebodyWantsToSeeThem) {
    Stage stage;
    std::vector<Ref<Object>> shown;
    for (const char* name : {"MainMenuParallax/sky", "MainMenuParallax/glow", "ground/bones", "ground/buried-ribs", "ship/bed", "enemies/balloon/body", "icons/bowl"}) {
        Ref<Object> object = Object::Create(name);
        object->Add<SpriteRenderer>()->sprite = Sprite::Load(name);
        shown.push_back(object);
    }
    auto look = [&] {
        stage.At(0, 0);
        return Painter::Read();
    };
    // The reference picture, taken while the sprites are shown from the very first paint.
    const auto atOnce = look();
    Painter::Stop();
    Painter::Start();   // with an empty card
    // With the sprites hidden, nothing on screen asks for their pages, which leaves the sending to
    // the paints below.
    for (const Ref<Object>& object : shown) object->SetActive(false);
    for (int page = 0; page < AtlasPages::Count(); ++page) AtlasPages::StartReading(page);
    // Reading is started for all pages before waiting for the first, and goes on in the
    // background, hence the polling.
    for (int page = 0; page < AtlasPages::Count(); ++page) {
        while (!AtlasPages::IsRead(page)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    for (int i = 0; i < 200; ++i) Rendering::Paint();
    // Guards the last check: if hidden and shown sprites looked alike, the final comparison would
    // prove nothing.
    EXPECT_FALSE(look() == atOnce);
    for (const Ref<Object>& object : shown) object->SetActive(true);
    EXPECT_TRUE(look() == atOnce);
}

TEST(Drawing, WhatWasSeenLastFadesOverWhatComes) {
    Stage stage;
    Ref<SpriteRenderer> place = stage.Show({255, 0, 0}, {}, 4);
    EXPECT_EQ(stage.At(0, 0), Color32(255, 0, 0));
    Rendering::FadeFromLast(0.2f);
    place->sprite = Stage::Plain({0, 0, 255}, 4);
    Color32 soon = stage.At(0, 0);
    EXPECT_TRUE(soon.r > 200 && soon.b < 60);
    // One frame of a full second is longer than the whole 0.2 s fade, yet the fade must not be
    // over after it, so a long frame may count only in part.
    stage.Frame(1);   // a place that takes long to open
    soon = stage.At(0, 0);
    EXPECT_TRUE(soon.r > 80 && soon.b > 60);
    stage.Run(0.3f);
    EXPECT_EQ(stage.At(0, 0), Color32(0, 0, 255));

    stage.Run(0.1f);   // nobody looked meanwhile: that picture is an old one
    Rendering::FadeFromLast(0.2f);
    place->sprite = Stage::Plain({0, 255, 0}, 4);
    // Green at once, without a fade: frames have passed since the last paint, and a stale picture
    // must not come back.
    EXPECT_EQ(stage.At(0, 0), Color32(0, 255, 0));
}

TEST(Sprites, SlicedBordersKeepTheirSizeAndShrinkTogether) {
    Ref<Sprite> plate = Sprite::Make(Texture::Make(100, 100), {0, 0, 100, 100}, {50, 50}, 100, {20, 0, 40, 0});
    struct Case {
        float width, firstStop, secondStop;
    };
    // At 100 pixels per unit the borders are 0.2 on the left and 0.4 on the right. Width 2 puts
    // the stops at 0.2 and 2 - 0.4 = 1.6; at 0.6 the middle vanishes and they meet; at 0.3 both
    // borders are halved, to 0.1 and 0.2.
    for (Case c : {Case{2, 0.2f, 1.6f}, Case{0.6f, 0.2f, 0.2f}, Case{0.3f, 0.1f, 0.1f}}) {
        std::vector<Vertex> vertices;
        std::vector<uint32_t> triangles;
        SpriteShape::Sliced(*plate, {0, 0, c.width, 1}, vertices, triangles, 0.01f);
        EXPECT_NEAR(vertices[1].position.x, c.firstStop, 1e-5f) << c.width;
        // The test relies on the vertex order: the second vertex ends the left border, and the
        // fourth from the end begins the right one.
        EXPECT_NEAR(vertices[vertices.size() - 4].position.x, c.secondStop, 1e-5f) << c.width;
    }
}

TEST(Sprites, BoundsAreRightAtOnceAndWhileInactive) {
    Play play;
    Ref<Object> parent = Object::Create("Parent"), object = Object::Create("Sprite", parent);
    Ref<SpriteRenderer> shown = object->Add<SpriteRenderer>();
    shown->sprite = Sprite::Make(Texture::Make(200, 100), {0, 0, 200, 100}, {0, 0}, 100);
    object->SetActive(false);
    parent->SetPosition({10, 0, 0});
    parent->SetLocalScale({-1, 1, 1});
    Bounds bounds = shown->WorldBounds();
    // The sprite is 2 by 1 with its pivot in the corner, so the mirrored parent turns it to run
    // from 10 back to 8. Min must still be the smaller end, and no frame has run to update
    // anything.
    EXPECT_EQ(bounds.Min(), Vector3(8, 0, 0));
    EXPECT_EQ(bounds.Max(), Vector3(10, 1, 0));
    EXPECT_TRUE(bounds.Contains({10, 1, 0}));         // edges belong to it
}
