/*
 * Feeds simulated touches and wheel turns to a camera that can be dragged and zoomed, and compares
 * where it ends up. Each test builds its own view of the ship and runs one frame, after which the
 * follow camera is off and the drag has the camera. Input is queued between frames and shows its
 * effect once frames have run. Depth along z serves as the zoom, with -15 as the nearest and -40
 * as the farthest.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/input/Gestures.h"
#include "engine/render/Camera.h"
#include "game/common/MyFunction.h"
#include "game/ship/hub/CameraDrag.h"
#include "tests/support/Play.h"

namespace {

// A view of the ship at depth -25, free to move between -100 and 100.
struct ShipView {
    Ref<Object> camera = Object::Create("Camera");
    Ref<CameraRig> rig;
    Ref<CameraDrag> drag;

    ShipView() {
        camera->tag = "MainCamera";
        camera->SetPosition({0, 0, -25});
        camera->Add<Camera>();
        rig = camera->Add<CameraRig>();
        Ref<CameraBoundaries> edges = camera->Add<CameraBoundaries>();
        edges->useLeft = edges->useRight = true;
        edges->left = -100;
        edges->right = 100;
        Ref<Object> view = Object::Create("View");
        // The limits are set while the view is inactive, so the drag wakes up with all of them in
        // place.
        view->SetActive(false);
        drag = view->Add<CameraDrag>();
        drag->minFOV = -15;
        drag->maxFOV = -40;
        drag->useBoundaries = true;
        view->SetActive(true);
    }
    Vector3 Place() { return camera->Position(); }
};

}

TEST(CameraDrag, TheWorldStaysUnderTheFingerAndCoastsAfterwards) {
    Play play;
    ShipView view;
    play.Frame();
    EXPECT_FALSE(view.rig->Enabled());
    Vector2 from(800, 300), to(400, 450);
    Vector3 held = view.drag->cam->ScreenToPlane(from);
    Input::TouchBegan(1, from);
    play.Frame();
    // Small steps of about 13 pixels left and 5 up or down per frame; at i = 30 the factor is
    // exactly 1, so the finger ends on the point the next check uses.
    for (int i = 1; i <= 30; ++i) {
        Input::TouchMoved(1, Lerp(from, to, static_cast<float>(i) / 30));
        play.Frame();
    }
    EXPECT_LT(Distance(view.drag->cam->ScreenToPlane(to), held), 0.02f);
    Vector3 let = view.Place();
    Input::TouchEnded(1, to);
    play.Run(0.2f);
    float after = view.Place().x - let.x;
    EXPECT_GT(after, 0.05f);
    play.Run(3);
    EXPECT_FLOAT_EQ(view.drag->dragVelocity.Length(), 0);

    view.drag->object->SetActive(false);
    EXPECT_TRUE(view.rig->Enabled());
    Vector3 left = view.Place();
    play.Run(0.5f);
    EXPECT_EQ(view.Place(), left);   // the follow camera takes over without a jump
}

TEST(CameraDrag, TheWheelAndTwoFingersZoomWithinLimits) {
    Play play;
    ShipView view;
    play.Frame();
    EXPECT_EQ(view.drag->targetZ, -25);
    Input::WheelTurned(1);
    play.Run(1);
    EXPECT_GT(view.Place().z, -24);
    Input::WheelTurned(50);
    play.Run(2);
    EXPECT_FLOAT_EQ(view.Place().z, -15);

    Vector3 before = view.Place();
    Input::TouchBegan(1, {200, 300});
    Input::TouchBegan(2, {1000, 300});
    play.Frame();
    // The fingers close from 800 to 100 pixels apart, enough to run from -15 into the far limit.
    Input::TouchMoved(2, {300, 300});
    play.Run(2);
    EXPECT_FLOAT_EQ(view.Place().z, -40);
    EXPECT_EQ(view.Place().XY(), before.XY());   // two fingers never pan
}

TEST(CameraDrag, GlidesToThePlaceItMayReachUnlessLocked) {
    Play play;
    ShipView view;
    play.Frame();
    int done = 0;
    // A move asked for while locked is dropped, not postponed: its callback never adds to done,
    // which is 1 at the end.
    view.drag->SetInputLocked(true);
    view.drag->MoveCameraToWorldPosition({10, 5, 0}, 0.2f, [&] { ++done; });
    play.Run(0.5f);
    EXPECT_EQ(view.Place().x, 0);
    view.drag->SetInputLocked(false);
    // x = 500 lies beyond the right boundary, so the glide ends at 100; the depth stays -25
    // although the target has z = 0.
    view.drag->MoveCameraToWorldPosition({500, 5, 0}, 0.2f, [&] { ++done; });
    play.Run(0.5f);
    EXPECT_EQ(view.Place(), Vector3(100, 5, -25));
    EXPECT_EQ(done, 1);

    view.drag->RestoreDefaultPlayerZoom();
    EXPECT_TRUE(view.rig->Enabled());
    play.Run(0.5f);
    EXPECT_NEAR(view.rig->ScreenSize().y, view.rig->StartScreenSize().y, 0.01f);
}

TEST(CameraDrag, WindowsDontDragTheShip) {
    Play play;
    ShipView view;
    play.Frame();
    // This hook is shared by all tests, so it must be cleared again after the drag.
    Gestures::interfaceAt = [](Vector2) { return FindObject("View"); };
    play.Drag({800, 300}, {200, 300});
    Gestures::interfaceAt = nullptr;
    EXPECT_EQ(view.Place().x, 0);
}
