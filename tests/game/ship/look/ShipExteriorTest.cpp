/*
 * Checks the two outside views of a finished ship: the hull that closes over the rooms as the
 * camera moves away, and the fly-by that takes over the screen for a while. Both hide or stop
 * parts of the game, so the tests look above all at whether everything is restored afterwards.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/ShipExteriorView.h"
#include "game/ship/look/ShipIntroPreview.h"
#include "game/ship/look/ShipIntroStage.h"
#include "tests/support/Play.h"

// From afar the hull closes, nearer it opens again, and what was hidden in it is back.
TEST(ShipExteriorView, ClosesWithTheDistance) {
    Play play("ShipOfThirty");
    play.Run(0.2f);
    ShipExteriorView& hull = *play.FindA<ShipExteriorView>();
    MyShip_Spamer& builder = *play.FindA<MyShip_Spamer>();
    // The rig is switched off so that it cannot change the view size the test sets.
    Camera::Main()->object->Get<CameraRig>()->SetEnabled(false);
    // The 0.6 seconds give the hull time to follow the new view size before it is checked.
    auto lookFrom = [&](float halfHeight) {
        Camera::Main()->ShowHalfHeight(halfHeight);
        play.Run(0.6f);
    };
    SpriteRenderer& stove = *play.Find("Pot")->FindChild("Device")->Get<SpriteRenderer>();
    lookFrom(hull.fadeStartSize);
    EXPECT_EQ(hull.ExteriorAlpha(), 0);
    lookFrom((hull.fadeStartSize + hull.fadeEndSize) / 2);
    EXPECT_NEAR(hull.ExteriorAlpha(), 0.5f, 0.05f);
    // Half faded, the inside still shows through, so nothing in it may be switched off yet.
    EXPECT_FALSE(stove.forceOff);
    lookFrom(hull.fadeEndSize + 1);
    EXPECT_EQ(hull.ExteriorAlpha(), 1);
    EXPECT_TRUE(stove.forceOff);
    EXPECT_FALSE(play.Find("Hull outline")->Get<SpriteRenderer>()->forceOff);
    play.Picture("hull-shut");

    // A room less, while it is shut: the others stay hidden, and nothing remains of its cover.
    int covers = hull.CoverCount();
    // The stove is used again after this room is gone, so it must not stand in it.
    Ref<Room> gone = builder.ListaZespRooms.back();
    ASSERT_TRUE(builder.UsunPokoj(gone, false));
    play.Run(0.2f);
    EXPECT_LT(hull.CoverCount(), covers);
    EXPECT_TRUE(stove.forceOff);
    lookFrom(20);
    EXPECT_FALSE(stove.forceOff);
}

TEST(ShipIntroPreview, ShowsTheShipAndBringsEverythingBack) {
    Play play("ShipOfThirty");
    play.Run(0.2f);
    Ref<Camera> before = Camera::Main();
    ShipIntroPreview& preview = *play.FindA<ShipIntroPreview>();
    // A value other than 1 tells a restored time scale from one merely set back to normal.
    Time::SetScale(0.8f);
    preview.ShowPreview(true);
    preview.ShowPreview(true);   // once is enough
    play.Run(1);
    ASSERT_TRUE(preview.IsVisible());
    EXPECT_FALSE(before->Enabled());
    EXPECT_EQ(Time::Scale(), 0);
    float far = preview.Flight()->ViewCamera()->halfHeight;
    play.Picture("ship-intro");
    play.Click({400, 300});
    play.Run(2);
    // The click brings the camera nearer by a fixed ratio, 0.24 / 0.78 or about 0.31: a half
    // height of 39 would become 12. One percent of the first value is allowed as error.
    EXPECT_NEAR(preview.Flight()->ViewCamera()->halfHeight, far * 0.24f / 0.78f, far * 0.01f);
    play.Picture("ship-intro-near");
    play.Press(Key::Escape);
    play.Run(0.2f);
    EXPECT_FALSE(preview.IsVisible());
    EXPECT_TRUE(before->Enabled());
    EXPECT_EQ(Time::Scale(), 0.8f);
}
