/*
 * Checks the launch arc from two sides. Its drawn points are compared with free fall and with a
 * wall in their way, and drags of a finger with the launches that the aiming reports. Frames and
 * drags are run by hand, so the results can be read right after them.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "game/controls/Trajektoria.h"
#include "tests/support/Play.h"

TEST(LaunchArc, FollowsGravityUpToTheFirstHit) {
    Play play;
    Physics::SetGravity({0, -9.81f});
    Ref<Object> launcher = Object::Create("Launcher");
    Ref<LineRenderer> line = launcher->Add<LineRenderer>();
    Ref<Trajektoria> arc = launcher->Add<Trajektoria>();
    arc->velocity = 10;
    arc->MnoznikGrawitacji = 1;
    arc->layersToHit = LayerMask::Of({8});
    play.Frame();
    ASSERT_EQ(line->points.size(), 100u);
    // At speed 10 the point with x = 5 belongs to t = 0.5, and by then it has fallen 9.81 * 0.5 *
    // 0.5 / 2 = 9.81 * 0.125.
    EXPECT_EQ(line->points[50], Vector3(5, -9.81f * 0.125f, 0));
    EXPECT_EQ(arc->LastPoz, line->points.back());

    Ref<Object> wall = Object::Create("Wall");
    wall->layer = 8;
    wall->SetPosition({5, 0, 0});
    wall->Add<BoxCollider>()->SetSize({1, 20});
    play.Frame();
    // The wall's near face lies at 5 - 1 / 2 = 4.5. Points are 0.1 apart in x, so the last one may
    // be off by one such step.
    EXPECT_NEAR(arc->LastPoz.x, 4.5f, 0.11f);
    EXPECT_EQ(line->points.back(), arc->LastPoz);
}

TEST(LaunchArc, AFingerAimsAndLetsGo) {
    Play play;
    Ref<Object> launcher = Object::Create("Launcher");
    Ref<Trajektoria> arc = launcher->Add<Trajektoria>();
    Ref<SterowanieTrajektoria> aim = Object::Create("Aim")->Add<SterowanieTrajektoria>();
    aim->trajektoria = arc;
    launcher->SetActive(false);
    std::vector<LaunchParametr> launches;
    aim->LaunchEvent.Add([&](const LaunchParametr& launch) { launches.push_back(launch); });
    play.Drag({300, 300}, {300, 400});
    play.Drag({300, 300}, {900, 300});
    ASSERT_EQ(launches.size(), 2u);
    EXPECT_NEAR(launches[0].Angle, 90, 0.01f);
    EXPECT_FLOAT_EQ(launches[0].Velocity, 20);
    EXPECT_NEAR(launches[1].Angle, 0, 0.01f);
    EXPECT_FLOAT_EQ(launches[1].Velocity, 40);
    EXPECT_FALSE(launcher->ActiveSelf());
}
