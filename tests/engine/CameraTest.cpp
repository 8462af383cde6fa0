/*
 * Lets a camera rig chase its targets through simulated frames and measures where the camera ends
 * up and how much it shows. Fitting, limits and shaking are further components on the camera's own
 * object, all acting on the same position. The rig nears its goal gradually, so the tests run for
 * some seconds and compare with a tolerance. Sizes are mostly written as multiples of the starting
 * half height, which keeps them independent of the lens.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/render/PostVolume.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

namespace {

class Cameras : public testing::Test {
protected:
    void SetUp() override {
        // Comes before the camera and the rig exist, because the visible width and height depend
        // on the screen's shape. The frame at the end lets both settle before a test measures
        // them.
        Screen::SetSize(1600, 900);
        object->tag = "MainCamera";
        object->SetPosition({0, 0, -30});
        camera = object->Add<Camera>();
        rig = object->Add<CameraRig>();
        play.Frame();
    }
    Play play;
    Ref<Object> object = Object::Create("Camera"), hero = Object::Create("Hero");
    Ref<Camera> camera;
    Ref<CameraRig> rig;
};

TEST_F(Cameras, ConvertThereAndBack) {
    for (Camera::Kind kind : {Camera::Kind::Perspective, Camera::Kind::Orthographic}) {
        camera->kind = kind;
        object->SetPose({3, 4, -20}, Quaternion::AroundZ(20));
        Vector3 point(5, 2, 7), screen = camera->WorldToScreen(point);
        EXPECT_NEAR(Distance(camera->ScreenToWorld(screen), point), 0, 0.001f);
        EXPECT_NEAR(camera->ScreenToPlane(screen, 7).x, 5, 0.001f);
        // A point with the camera's own x and y lies on its line of sight, and turning around z
        // doesn't change that, so it appears in the middle.
        EXPECT_EQ(camera->WorldToViewport({3, 4, 0}).XY(), Vector2(0.5f, 0.5f));
        // At z -25 the point is behind the camera at -20, which shows as a negative depth.
        EXPECT_LT(camera->WorldToViewport({3, 4, -25}).z, 0);
    }
    EXPECT_EQ(Camera::Main(), camera);
}

TEST_F(Cameras, FollowTheWeightedMiddleAndOutliveTheirTargets) {
    Ref<Object> other = Object::Create("Other");
    hero->SetPosition({10, 0});
    other->SetPosition({20, 8});
    rig->AddTarget(hero, 1, 1);
    // The weights apply to each axis apart: x is the middle of 10 and 20, while y ignores the 8 of
    // this target and stays with the hero at 0.
    auto entry = rig->AddTarget(other, 1, 0);
    play.Run(2);
    EXPECT_NEAR(object->Position().x, 15, 0.05f);
    EXPECT_NEAR(object->Position().y, 0, 0.05f);
    DestroyNow(other);
    play.Run(2);
    EXPECT_NEAR(object->Position().x, 10, 0.05f);
    // The destroyed target no longer pulls, but its entry stays in the list until somebody removes
    // it.
    EXPECT_EQ(rig->targets.size(), 2u);
    std::erase(rig->targets, entry);
    rig->RemoveAllTargets(0.5f);
    play.Run(1);
    EXPECT_TRUE(rig->targets.empty());
}

TEST_F(Cameras, ZoomInHalfHeightsByMovingAlongZ) {
    float start = rig->HalfHeight();
    EXPECT_NEAR(rig->ScreenSize().y, start * 2, 0.001f);
    rig->Zoom(3, 0.5f);
    play.Run(0.7f);
    // Zoom counts in half heights, so 3 more makes the whole view 6 higher.
    EXPECT_NEAR(rig->ScreenSize().y, (start + 3) * 2, 0.001f);
    EXPECT_LT(object->Position().z, -30);
    // The view is 6 higher than at the start; times -0.5 that is -3, which undoes the first zoom.
    rig->Zoom((rig->ScreenSize().y - rig->StartScreenSize().y) * -0.5f, 0.1f);
    play.Run(0.3f);
    EXPECT_NEAR(rig->HalfHeight(), start, 0.001f);
}

TEST_F(Cameras, WidenForTheirTargetsAndZoomBackFromThere) {
    float start = rig->HalfHeight();
    Ref<Object> other = Object::Create("Other");
    other->SetPosition({0, start * 3});
    rig->AddTarget(hero);
    rig->AddTarget(other);
    Ref<CameraZoomToFit> fit = object->Add<CameraZoomToFit>();
    play.Run(4);
    float wide = rig->ScreenSize().y / 2;
    // Hero and other are 3 * start apart, so half the view has to cover 1.5 * start plus the
    // border.
    EXPECT_NEAR(wide, start * 1.5f + fit->border, 0.05f);
    rig->ZoomTo(start + 1, 1);
    fit->SetEnabled(false);
    play.Frame();
    // The zoom begins at the width that fitting had reached, so switching it off causes no jump.
    EXPECT_NEAR(rig->ScreenSize().y / 2, wide, 0.1f);
    play.Run(1.1f);
    EXPECT_NEAR(rig->ScreenSize().y / 2, start + 1, 0.001f);
    fit->SetEnabled(true);
    play.Run(4);
    EXPECT_NEAR(rig->ScreenSize().y / 2, wide, 0.05f);
    // Somebody else had the camera for a while.
    rig->SetEnabled(false);
    camera->ShowHalfHeight(wide + 5);
    rig->SetEnabled(true);
    play.Frame();
    // The rig takes over the size it finds and only then eases back to what its targets need.
    EXPECT_NEAR(rig->ScreenSize().y / 2, wide + 5, 0.2f);
    play.Run(4);
    EXPECT_NEAR(rig->ScreenSize().y / 2, wide, 0.05f);
}

// What flits in and out of sight doesn't swing the view, and who is followed stays off its lower edge.
TEST_F(Cameras, RestWhileOthersComeAndGo) {
    float start = rig->HalfHeight();
    Ref<Object> other = Object::Create("Other");
    rig->AddTarget(hero);
    rig->AddTarget(other, 0.2f, 0.2f);
    object->Add<CameraZoomToFit>()->patience = 1;
    // The other target changes places every 0.5 s, less than the patience of 1 s, so the view
    // never widens for it.
    for (int i = 0; i < 6; ++i) {
        other->SetPosition({0, i % 2 ? start * 3 : 0});
        play.Run(0.5f);
    }
    EXPECT_NEAR(rig->ScreenSize().y / 2, start, 0.05f);
    other->SetPosition({0, start * 3});
    play.Run(4);
    EXPECT_GT(rig->ScreenSize().y / 2, start * 1.3f);
    // Without weight it no longer pulls the view, and the view widens for it only up to glimpse:
    // 1.2 times the start, although it is much farther off.
    rig->targets.back()->weightX = rig->targets.back()->weightY = 0;
    object->Get<CameraZoomToFit>()->glimpse = 1.2f;
    play.Run(6);
    EXPECT_NEAR(rig->ScreenSize().y / 2, start * 1.2f, 0.05f);

    rig->lowest = 0.12f;
    rig->smoothnessY = 100;
    float lowest = 1;
    for (float fallen = 0; fallen < 60; fallen += 0.25f) {
        hero->SetPosition({0, -fallen});
        play.Frame();
        // The hero's height within the view: 0 is the lower edge, 0.5 the middle. The smallest
        // value of the whole fall is kept, so one bad frame is enough to fail.
        lowest = std::min(lowest, (hero->Position().y - object->Position().y) / rig->ScreenSize().y + 0.5f);
    }
    EXPECT_GE(lowest, 0.09f);
    hero->SetPosition({0, -100});   // a leap isn't followed with a jerk
    const float before = object->Position().y;
    play.Frame();
    EXPECT_GT(object->Position().y, before - 1);
}

// Whatever else pulls or lifts the view.
TEST_F(Cameras, HoldWhoIsFollowedNearTheMiddle) {
    const Ref<Object> other = Object::Create("Other");
    other->SetPosition({0, rig->HalfHeight() * 6});
    rig->AddTarget(hero);
    rig->AddTarget(other, 0.5f, 0.5f);
    rig->inner = 0.5f;
    rig->offsetY = rig->HalfHeight() / 3;
    play.Run(3);
    // The weighted middle lies 6 * 0.5 / 1.5 = 2 half heights above the hero, a whole screen, and
    // the offset adds more. inner holds the hero within half of the half height, which is 0.25 of
    // the screen.
    EXPECT_NEAR((object->Position().y - hero->Position().y) / rig->ScreenSize().y, 0.25f, 0.01f);
}

TEST_F(Cameras, StopAtTheirLimitsAndShakeWithoutDrifting) {
    Ref<CameraBoundaries> limits = object->Add<CameraBoundaries>();
    limits->useRight = true;
    limits->right = 30;
    hero->SetPosition({100, 0});
    rig->AddTarget(hero);
    play.Run(2);
    // The limit applies to the edge of the view, so the centre stops half a width before 30, even
    // though the hero at 100 pulls on.
    float edge = 30 - rig->ScreenSize().x / 2;
    EXPECT_NEAR(object->Position().x, edge, 0.01f);
    Ref<CameraShake> shake = object->Add<CameraShake>();
    shake->Shake({.duration = 0.3f});
    play.Run(0.1f);
    EXPECT_GT(Distance(object->Position().XY(), Vector2(edge, 0)), 0.01f);
    play.Run(0.5f);
    // The shake of 0.3 s is over by now, and none of its movement has stayed in the position.
    EXPECT_NEAR(object->Position().x, edge, 0.01f);
}

TEST_F(Cameras, ComeUpFromBlackAlsoWhileTheGameStandsStill) {
    Time::SetScale(0);
    rig->FadeFromBlack(1);
    EXPECT_EQ(PostVolume::Together().blackness, 1);
    // Game time is stopped, so the fade has to run on real time: half of its 1 s leaves half the
    // blackness.
    play.Run(0.5f);
    EXPECT_NEAR(PostVolume::Together().blackness, 0.5f, 0.05f);
    play.Run(0.6f);
    EXPECT_FALSE(PostVolume::Together().Changes());
}

}
