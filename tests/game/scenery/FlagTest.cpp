/*
 * Checks a carried flag: the mesh it is drawn with, and the motion that turns and bends it as its
 * carrier moves. The fixture puts flag and motion on one object and shifts that object by hand
 * before each frame, so the motion has to work out the speed from the change in position. The mesh
 * test needs no running game and does without the fixture.
 */
#include <gtest/gtest.h>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/scenery/hanging/MobileFlag2D.h"
#include "tests/support/Play.h"

namespace {

struct Carried : Play {
    Ref<Object> carrier = Object::Create("Carrier");
    Ref<MobileFlag2D> flag = carrier->Add<MobileFlag2D>();
    Ref<MobileFlagMotion> motion = carrier->Add<MobileFlagMotion>();
    // Left on, this would put the motion to sleep during the tests, as the last one shows.
    Carried() { motion->sleepOffscreen = false; }
    void Carry(Vector3 speed, float seconds) {
        // 1.5 s make 90 steps; at speed 5 each is 0.083 units long, 7.5 in all.
        for (int i = 0; i < RoundToInt(seconds * 60); ++i) {
            carrier->SetPosition(carrier->Position() + speed / 60);
            Frame();
        }
    }
};

}

TEST(Flags, MeshHoldsClothAndPole) {
    struct Case {
        bool pole;
        size_t corners, triangles;
        float lowest, highest;
    };
    for (Case c : {Case{false, 21, 72, -0.77102804f, 0.77102804f}, Case{true, 25, 78, 0, 1.8224299f}}) {
        Ref<Mesh> mesh = MobileFlagMesh::Create(c.pole);
        EXPECT_EQ(mesh->vertices.size(), c.corners);
        EXPECT_EQ(mesh->triangles.size(), c.triangles);
        // The numbers fit a grid of 7 by 3 corners: corner 3 has 3/6 of 255 in red, 127.5, and
        // corner 8, the second of the second row, has 1/6, 42.5, which becomes 42.
        EXPECT_EQ(mesh->vertices[3].color, Color32(128, 0, 255, 255));   // half way: rounded to even
        EXPECT_EQ(mesh->vertices[8].color, Color32(42, 128, 255, 255));
        float lowest = 9, highest = -9;
        for (const Vertex& vertex : mesh->vertices) {
            lowest = std::min(lowest, vertex.position.y);
            highest = std::max(highest, vertex.position.y);
        }
        EXPECT_FLOAT_EQ(lowest, c.lowest);
        EXPECT_FLOAT_EQ(highest, c.highest);
    }
}

TEST(Flags, ClothStreamsAgainstTheWayItIsCarried) {
    Carried play;
    play.Carry({5, 0, 0}, 1.5f);
    EXPECT_NEAR(play.motion->TailDirection(), -1, 0.05f);
    play.motion->allowDirectionFlip = false;
    play.motion->ResetMotion();
    play.Carry({5, 0, 0}, 1.5f);
    EXPECT_GE(play.motion->TailDirection(), 0.22f);
}

TEST(Flags, AJumpIsNoMovement) {
    Carried play;
    play.Carry({}, 0.5f);
    // Five units within one frame count as a new place, so neither speed nor direction may follow
    // from them.
    play.carrier->SetPosition({5, 0, 0});
    play.Frame();
    EXPECT_EQ(play.motion->MeasuredWorldVelocity(), Vector3());
    EXPECT_FLOAT_EQ(play.motion->TailDirection(), 1);
}

TEST(Flags, ValuesStayInTheirRanges) {
    Carried play;
    play.flag->SetWindStrength(5);
    EXPECT_EQ(play.flag->WindStrength(), 2);
    play.flag->SetMotionResponse(3, 1);
    EXPECT_EQ(play.flag->MotionWind(), 2);
    EXPECT_FLOAT_EQ(play.flag->MotionBend(), 0.18f);
}

TEST(Flags, SleepWhileNobodySeesThem) {
    Carried play;
    play.motion->sleepOffscreen = true;
    play.Carry({}, 0.1f);
    EXPECT_TRUE(play.motion->IsSleeping());
    play.motion->AddImpulse(1);
    EXPECT_FLOAT_EQ(play.motion->TailDirection(), 1);
    play.motion->SetSleepOffscreen(false);
    EXPECT_TRUE(play.motion->Enabled());
}
