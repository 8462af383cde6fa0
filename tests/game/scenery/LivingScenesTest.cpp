/*
 * Checks three pieces of scenery that change while the game runs: a rope that sags between two
 * points, lamps laid over a sprite, and the fade of a post-processing volume. Each test wires the
 * components by hand, lets some frames pass and reads the result from the objects they drive.
 */
#include <gtest/gtest.h>

#include "engine/render/LineRenderer.h"
#include "engine/render/PostVolume.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/scenery/Lamps.h"
#include "game/scenery/hanging/Ropes.h"
#include "tests/support/Play.h"

TEST(Ropes, HangLowerTheMoreThereIsToSpare) {
    Play play;
    Ref<Object> rope = Object::Create("Rope"), start = Object::Create("Start"), end = Object::Create("End"), holder = Object::Create("Holder");
    // Switched on once everything is wired, so that its components wake with their references in
    // place.
    rope->SetActive(false);
    rope->Add<SplineContainer>();
    Ref<LinaSkrypt> line = rope->Add<LinaSkrypt>();
    line->PunktPoczatkowy = start;
    line->PunktKoncowy = end;
    line->SrodekObj = Object::Create("Middle");
    Ref<LineRef> hook = rope->Add<LineRef>();
    hook->LinaSkryptSkr = line;
    Ref<SplineToLineRenderer> drawn = rope->Add<SplineToLineRenderer>();
    drawn->splineContainer = rope->Get<SplineContainer>();
    drawn->lineRenderer = rope->Add<LineRenderer>();
    rope->SetActive(true);
    holder->SetPosition({10, 0, 0});
    hook->ZaczepDo(holder);
    struct Case {
        float x, lowest;
    };
    // Hooked on at a distance of 10, the rope sinks by half of what is to spare: 4 units at x = 6
    // give -2, 10 units at x = 0 give -5. At 14 it is simply straight.
    for (Case c : {Case{10, 0}, Case{14, 0}, Case{6, -2}, Case{0, -5}}) {
        holder->SetPosition({c.x, 0, 0});
        play.Frame();
        EXPECT_NEAR(line->SrodekObj->Position().y, c.lowest, 1e-4f) << c.x;
    }
    ASSERT_EQ(drawn->lineRenderer->points.size(), 100u);
    EXPECT_EQ(drawn->lineRenderer->points[99], holder->Position());
    // A holder that goes inactive takes the rope with it; the reference turns false once the
    // object is destroyed.
    holder->SetActive(false);
    play.Run(0.6f);
    EXPECT_FALSE(rope);
}

TEST(Lamps, LieOnTheirPixelsHoweverTheSpriteIsDrawn) {
    struct Case {
        float value, target, expected;   // native width 4, borders 1 and 1
    };
    // The borders keep their size and the middle stretches: 2 lands at 1 + (2 - 1) * 6 / 2 = 4,
    // while 3.5 stays half a unit from the right edge. A target of 1 can't hold both borders, so
    // they shrink by half and 0.5 becomes 0.25.
    for (Case c : {Case{0.5f, 8, 0.5f}, Case{3.5f, 8, 7.5f}, Case{2, 8, 4}, Case{0.5f, 1, 0.25f}, Case{4, 1, 1}}) {
        EXPECT_FLOAT_EQ(SpriteEmissionController2D::Map(c.value, 4, c.target, 1, 1), c.expected) << c.value << " of " << c.target;
    }
    Play play;
    Ref<SpriteRenderer> source = Object::Create("Wall")->Add<SpriteRenderer>();
    source->sprite = Sprite::Make(Texture::Make(64, 32), {0, 0, 64, 32}, {32, 16}, 32);
    Ref<SpriteRenderer> glow = Object::Create("Glow", source->object)->Add<SpriteRenderer>();
    glow->sprite = Sprite::Make(Texture::Make(8, 8), {0, 0, 8, 8}, {4, 4}, 32);
    Ref<SpriteEmissionController2D> lamps = Object::Create("Lamps")->Add<SpriteEmissionController2D>();
    lamps->source = source;
    lamps->lamps = {{.overlay = glow, .pixelRect = {16, 8, 8, 8}, .weaponWarning = true}};
    play.Run(0.2f);
    EXPECT_FALSE(glow->Enabled());
    // The middle of the rectangle is pixel (20, 12) and the pivot is (32, 16): -12 / 32 = -0.375
    // and -4 / 32 = -0.125. Flipped, x changes its sign.
    EXPECT_EQ(glow->object->LocalPosition(), Vector3(-0.375f, -0.125f, 0));
    EXPECT_EQ(glow->object->LocalScale(), Vector3(1, 1, 1));
    source->flipX = true;
    lamps->SetWeaponWarning(1, true);
    lamps->SetWeaponWarning(0, true);
    play.Run(0.2f);
    EXPECT_TRUE(glow->Enabled());
    EXPECT_EQ(glow->object->LocalPosition().x, 0.375f);
    // The warning for 1 is still set, yet this lamp goes dark, without a frame in between.
    lamps->SetWeaponWarning(0, false);
    EXPECT_FALSE(glow->Enabled());
}

TEST(PostProcessing, AFadeTheOtherWayStartsFromTheEndOfTheFirst) {
    Play play;
    Ref<PostVolume> volume = Object::Create("Volume")->Add<PostVolume>();
    Ref<PostProcesingVolumeOnOff> fade = Object::Create("Switch")->Add<PostProcesingVolumeOnOff>();
    fade->PostProcessVolume = volume;
    fade->On();
    play.Run(0.1f);
    EXPECT_LT(volume->weight, 1);
    // The first fade is still under way here. The way back has to begin near 1 and not at the
    // weight reached so far.
    fade->Off();
    play.Frame();
    EXPECT_GT(volume->weight, 0.8f);
    play.Run(0.6f);
    EXPECT_FALSE(volume->object->Active());
    fade->On();
    EXPECT_EQ(volume->weight, 0);
    EXPECT_TRUE(volume->object->Active());
}
