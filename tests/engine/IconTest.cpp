/*
 * Checks by pixels how sprites and pictures come out on canvases. A test builds its scene, runs a
 * frame, draws it with play.Picture and then reads single pixels through At. The screen is 400 by
 * 200, so an element in the middle of its canvas lies around (200, 100). The sprites are one unit
 * large and the canvases unscaled, so a local scale is a size in pixels.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "tests/support/Play.h"

namespace {

class WorldObjectsOnCanvases : public testing::Test {
protected:
    Play play{"", {.width = 400, .height = 200}};

    // Rows of 400 follow one another, so (200, 100) is at 100 * 400 + 200 = 40200. The 400 must
    // match the width given to play.
    static Color At(int x, int y) { return Painter::Read()[static_cast<size_t>(y * 400 + x)]; }
};

// Adds GetParam to the fixture, so that one test body runs for each kind of canvas listed at its
// INSTANTIATE line.
class WorldObjectsOnEveryCanvas : public WorldObjectsOnCanvases, public testing::WithParamInterface<Canvas::Kind> {};

}

// A live object below an element is drawn in its place, cut by the masks above it, and sorted only among its own parts.
TEST_P(WorldObjectsOnEveryCanvas, AreIcons) {
    Ref<Camera> camera = Object::Create("Main Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    // Away from the origin, so a canvas that belongs to the camera has to take the parts along to
    // where it looks.
    camera->object->SetPosition({5, 3, -20});
    camera->background = Color::Black;
    Ref<Object> root = Object::Create("Canvas");
    Ref<Canvas> canvas = root->Add<Canvas>();
    play.Frame();
    canvas->kind = GetParam();   // also while it is on
    canvas->planeDistance = 10;

    Ref<RectTransform> window = RectTransform::Create("Window", root);
    window->SetSizeDelta({200, 100});
    window->object->Add<RectMask>();
    Ref<Sprite> white = Sprite::Make(Texture::White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
    // Places count from the middle of the window, which covers x 100 to 300 and y 50 to 150 on the
    // screen.
    auto add = [&](Color color, float size, int order, Vector2 place) {
        Ref<Object> part = Object::Create("Part", window->object);
        part->SetLocalPosition({place, 0});
        part->SetLocalScale(size);
        Ref<SpriteRenderer> renderer = part->Add<SpriteRenderer>();
        renderer->sprite = white;
        renderer->color = color;
        renderer->order = order;
    };
    // Blue comes first but has the higher order. Drawn just in the order of creation, red would
    // cover it.
    add(Color::Blue, 30, 5, {0, 0});
    // On the screen it spans x 180 to 340 and y 20 to 180, so the mask has something to cut on
    // three sides.
    add(Color::Red, 160, 0, {60, 0});   // reaches beyond the window
    // Created after the parts, and therefore drawn over them, even over blue's order 5 if they
    // met: a part's order doesn't reach beyond its own group.
    Ref<RectTransform> cover = RectTransform::Create("Cover", window->object);
    cover->SetSizeDelta({20, 20});
    cover->SetAnchoredPosition({70, 0});
    cover->object->Add<Picture>()->SetColor(Color::Green);
    play.Frame();
    ASSERT_TRUE(play.Picture("icons"));
    play.Frame();

    EXPECT_EQ(At(200, 100), Color::Blue);   // its own order holds
    EXPECT_EQ(At(240, 100), Color::Red);
    EXPECT_EQ(At(270, 100), Color::Green);   // a later element lies over it
    // The window ends at y 150 and x 300. These points lie just inside and just outside, and red
    // would reach all of them without the mask.
    EXPECT_EQ(At(240, 145), Color::Red);
    EXPECT_EQ(At(240, 155), Color::Black);   // cut away
    EXPECT_EQ(At(305, 100), Color::Black);
    Discard(white);
}

INSTANTIATE_TEST_SUITE_P(Kinds, WorldObjectsOnEveryCanvas, testing::Values(Canvas::Kind::Overlay, Canvas::Kind::Camera));

// Switched off, a canvas takes the live objects below it along. They must not turn up in the world, at places that are
// pixels.
TEST_F(WorldObjectsOnCanvases, HideWithTheirCanvas) {
    Ref<Camera> camera = Object::Create("Main Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->object->SetPosition({200, 100, -20});
    // Half the height is 100 units on a screen 200 high, so a unit is a pixel, and the camera
    // stands over (200, 100). An icon wrongly drawn in the world would therefore land exactly on
    // the pixel that is read.
    camera->ShowHalfHeight(100);
    camera->background = Color::Black;
    Ref<Canvas> canvas = Object::Create("Canvas")->Add<Canvas>();
    Ref<RectTransform> card = RectTransform::Create("Card", canvas->object);
    // A canvas below a canvas: switching off either of them has to hide the icon.
    Ref<Canvas> nested = card->object->Add<Canvas>();
    Ref<Object> icon = Object::Create("Icon", card->object);
    icon->SetLocalScale(50);
    icon->Add<SpriteRenderer>()->sprite = Sprite::Make(Texture::White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
    // White is the icon, and black the background when it is hidden.
    auto seen = [&] {
        play.Frame();
        return play.Picture("icons") && At(200, 100) == Color::White;
    };
    EXPECT_TRUE(seen());
    for (const Ref<Canvas>& each : {canvas, nested}) {
        each->SetEnabled(false);
        EXPECT_FALSE(seen());
        each->SetEnabled(true);
        EXPECT_TRUE(seen());
    }
    canvas->SetEnabled(false);
    // It keeps its place when it leaves the card, so it shows at the same pixel although the
    // canvas is off. Back below the card it vanishes again.
    icon->SetParent(nullptr);   // back in the world
    EXPECT_TRUE(seen());
    icon->SetParent(card->object);
    EXPECT_FALSE(seen());
}

// Controls light up by tints beyond 1.
TEST_F(WorldObjectsOnCanvases, TintsMayBrighten) {
    Ref<Object> canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    Ref<Picture> picture = RectTransform::Create("Picture", canvas)->object->Add<Picture>();
    Ref<Texture> grey = Texture::Make(1, 1);
    grey->SetPixel(0, 0, {100, 100, 100});
    picture->SetSprite(Sprite::Make(grey, {0, 0, 1, 1}, {0.5f, 0.5f}, 1));
    // 100 * 1.5 = 150, 100 * 1.2 = 120 and 100 * 0.5 = 50. A tint cut off at 1 would leave red and
    // green at 100.
    picture->SetTint({1.5f, 1.2f, 0.5f});
    play.Frame();
    ASSERT_TRUE(play.Picture("icons"));
    Color32 shown = At(200, 100);
    EXPECT_NEAR(shown.r, 150, 1);
    EXPECT_NEAR(shown.g, 120, 1);
    EXPECT_NEAR(shown.b, 50, 1);
}

TEST_F(WorldObjectsOnCanvases, KeepTheirOwnMasks) {
    Ref<Object> canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    Ref<Object> icon = RectTransform::Create("Icon", canvas)->object;
    Ref<Sprite> white = Sprite::Make(Texture::White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
    auto add = [&](float size) {
        Ref<Object> part = Object::Create("Part", icon);
        part->SetLocalScale(size);
        return part;
    };
    Ref<SpriteRenderer> pilot = add(100)->Add<SpriteRenderer>();
    pilot->sprite = white;
    pilot->color = Color::Red;
    // Red is shown only where the mask lies. It spans x 150 to 250 and the mask 180 to 220, so 200
    // is red, and 230 is not although red reaches there.
    pilot->masking = Masking::ShownInside;
    // Added after the renderer it masks; the order of the two doesn't matter.
    add(40)->Add<SpriteMask>()->sprite = white;
    play.Frame();
    ASSERT_TRUE(play.Picture("icons"));
    EXPECT_EQ(At(200, 100), Color::Red);
    EXPECT_NE(At(230, 100), Color::Red);
}
