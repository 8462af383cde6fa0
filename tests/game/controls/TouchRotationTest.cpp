/*
 * Checks turning by swipe and key, taps on objects of the world and the camera's pinch. Swipes are
 * raised directly on the gesture event, so the arms get exact directions without simulated
 * fingers, while the pinch goes in as touches. What a swipe or key does to the second arm depends
 * on the manager's active control type.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/input/Gestures.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/TouchRotation.h"
#include "tests/support/Play.h"

namespace {

void Swipe(Vector2 way) {
    Gesture gesture;
    gesture.swipe = way;
    gesture.direction = SwipeDirection::Other;
    Gestures::swiped.Raise(gesture);
}

template <class T>
Ref<T> AddRotation() {
    Ref<Object> object = Object::Create("Arm");
    object->SetActive(false);
    Ref<T> rotation = object->Add<T>();
    rotation->TargetToRot = object;
    rotation->MyFunctionSkr = MyFunction::Shared();
    object->SetActive(true);
    return rotation;
}

}

TEST(TouchRotation, TurnsTheShortWay) {
    Play play;
    Ref<RotZBaseSwipe> arm = AddRotation<RotZBaseSwipe>();
    arm->AngleSmoth = 170;
    for (int i = 0; i < 60; ++i) {
        play.Frame();
        // -170 is the same direction as 190: 20 degrees up from 170, or 340 down. Falling below
        // 170 would mean the long way round.
        Swipe(Direction(-170) * 30);
        EXPECT_GE(arm->AngleSmoth, 170);
    }
    EXPECT_NEAR(arm->AngleSmoth, 190, 0.1f);
    // With this set, a swipe to the right leaves the arm at 190.
    arm->iSterowanie(true);
    Swipe({30, 0});
    EXPECT_NEAR(arm->object->Angle(), 190, 0.1f);
}

TEST(TouchRotation, SnapsToEighthsByWhatSteers) {
    Play play;
    Ref<ControlSystemManager> manager = Object::Create("Controls")->Add<ControlSystemManager>();
    Ref<RotZBaseSwipe2> arm = AddRotation<RotZBaseSwipe2>();
    play.Frame();
    manager->ActiveControlType = ControlType::ScreenRelativeDrag;
    // The arm snaps to the nearest multiple of 45: (-40, -35) points to about 221 and gives 225,
    // and 66 is nearer to 45 than to 90. A swipe of length 4 is too short to count, so 90 stays.
    struct {
        Vector2 way;
        float angle;
    } const swipes[] = {{{0, 40}, 90}, {{0, -4}, 90}, {{-40, -35}, 225}, {Direction(66) * 40, 45}};
    for (const auto& swipe : swipes) {
        Swipe(swipe.way);
        EXPECT_NEAR(arm->object->Angle(), swipe.angle, 0.01f) << swipe.way.x << " " << swipe.way.y;
    }
    manager->ActiveControlType = ControlType::KeyboardMouse;
    // Swipes do not count under the keyboard type, so 45 stays from the last one.
    Swipe({40, 0});
    EXPECT_NEAR(arm->object->Angle(), 45, 0.01f);
    Input::KeyChanged(Key::A, true);
    play.Frame();
    // A key turns the arm gradually: one frame moves it off 45 but not near 180, which it reaches
    // within the two seconds.
    EXPECT_GT(arm->object->Angle(), 45.5f);
    EXPECT_LT(arm->object->Angle(), 120);
    play.Run(2);
    EXPECT_NEAR(arm->object->Angle(), 180, 0.5f);
}

TEST(TouchRotation, AnObjectOfTheWorldIsAButton) {
    Play play;
    Ref<Object> camera = Object::Create("Camera");
    camera->tag = "MainCamera";
    camera->SetPosition({0, 0, -20});
    camera->Add<Camera>();
    Ref<Object> lever = Object::Create("Lever");
    lever->Add<CircleCollider>();
    Ref<OnSimpleTapBtn> button = lever->Add<OnSimpleTapBtn>();
    int taps = 0;
    button->OnSimpleTap.Add([&] { ++taps; });
    play.Frame();
    // The first tap lands on the lever in the middle of the view, the second beside it.
    play.Tap({640, 360});
    play.Tap({100, 100});
    EXPECT_EQ(taps, 1);
}

TEST(TouchRotation, ThumbsThatSteerAndShootDontBringTheCameraCloser) {
    Play play;
    Ref<Object> camera = Object::Create("Camera");
    camera->tag = "MainCamera";
    camera->SetPosition({0, 0, -20});
    camera->Add<Camera>();
    Ref<CameraRig> rig = camera->Add<CameraRig>();
    Object::Create("Pinch")->Add<PitchSterowanieKamera>()->myFunction = MyFunction::Shared();
    // Static, so that the lambda below can use it without a capture.
    static Ref<Object> gun;
    gun = Object::Create("Gun");
    Gestures::interfaceAt = [](Vector2 at) -> Ref<Object> { return at.x > 1000 ? gun : nullptr; };
    // Returns how much the view's half height shrank, so above 0 is closer. The first finger moves
    // from 300 to 200 and the second rests, which widens the gap by 100: from 800 to 900 with the
    // second at 1100, from 300 to 400 with it at 600.
    const auto spread = [&](float from) {
        const float before = rig->HalfHeight();
        Input::TouchBegan(1, {300, 100});
        Input::TouchBegan(2, {from, 100});
        play.Frame();
        Input::TouchMoved(1, {200, 100});
        play.Frame();
        Input::TouchEnded(1, {200, 100});
        Input::TouchEnded(2, {from, 100});
        play.Frame();
        return before - rig->HalfHeight();
    };
    // At 1100 the second finger rests on the gun, so the same spread must not zoom.
    EXPECT_EQ(spread(1100), 0);
    EXPECT_GT(spread(600), 0);
    Gestures::interfaceAt = nullptr;
}
