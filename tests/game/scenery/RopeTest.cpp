/*
 * Checks a rope made of points that swings in steps of fixed length. The fixture puts a camera in
 * front of the origin, where the rope starts, because a rope out of sight stops simulating. New
 * settings are followed by ResetRope(), which builds the points again; after that the tests read
 * the points themselves.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "game/scenery/hanging/Rope2D.h"
#include "tests/support/Play.h"

namespace {

struct Hall : Play {
    Ref<Object> carrier = Object::Create("Rope");
    Ref<Rope2D> rope;
    Hall() {
        Ref<Object> eye = Object::Create("Main Camera");
        eye->tag = "MainCamera";
        eye->SetPosition({0, 0, -20});
        eye->Add<Camera>();
        rope = carrier->Add<Rope2D>();
    }
    // The length along the points, which differs from the Length setting when the rope is
    // stretched.
    float Drawn() const {
        float length = 0;
        for (size_t i = 1; i < rope->Points().size(); ++i) length += Distance(rope->Points()[i], rope->Points()[i - 1]);
        return length;
    }
};

}

TEST(VerletRopes, AreBuiltAsLongAsTheyAre) {
    struct Case {
        bool pinned;
        float length, distance, drawn, lowest;
    };
    // A rope of 3 over a distance of 2 sags by about 1.05. One of 1 can't reach, so it is drawn
    // straight and 2 long, as both ends are pinned. With a free end it hangs down its full 3.
    for (Case c : {Case{true, 3, 2, 3, -1.05f}, Case{true, 1, 2, 2, 0}, Case{false, 3, 2, 3, -3}}) {
        Hall play;
        play.rope->PinEnd = c.pinned;
        play.rope->Length = c.length;
        play.rope->EndPoint = {c.distance, 0, 0};
        play.rope->PointCount = 33;
        play.rope->ResetRope();
        EXPECT_NEAR(play.Drawn(), c.drawn, 0.002f);
        float lowest = 0;
        for (Vector3 point : play.rope->Points()) lowest = std::min(lowest, point.y);
        EXPECT_NEAR(lowest, c.lowest, 0.03f);
    }
    Hall play;
    play.rope->PointCount = 100;
    play.rope->ResetRope();
    EXPECT_EQ(play.rope->PointCount, 48);
}

TEST(VerletRopes, SwingInFixedStepsAndRestUnseen) {
    Hall play;
    play.rope->PinEnd = false;
    play.Frame();
    int before = play.rope->SimulationSteps();
    // One long frame is not made up for in full: it brings two steps and no more.
    play.Frame(0.2f);
    EXPECT_EQ(play.rope->SimulationSteps() - before, 2);
    play.rope->AddImpulse({0, -2, 0}, {6, 0}, 1);
    play.Run(0.3f);
    EXPECT_GT(play.rope->CurrentEndWorldPosition().x, 0.3f);
    play.Run(20);
    EXPECT_NEAR(play.rope->CurrentEndWorldPosition().x, 0, 0.05f);   // it comes to rest
    EXPECT_NEAR(play.Drawn(), 2, 0.25f);
    play.carrier->SetPosition({500, 0, 0});
    play.Frame();
    EXPECT_FALSE(play.rope->IsSimulating());
}

TEST(VerletRopes, LetThemselvesBePushedAsideOnceAStep) {
    Hall play;
    play.rope->PinEnd = false;
    Ref<Object> captain = Object::Create("Captain");
    captain->SetPosition({0.3f, -1, 0});
    play.rope->SetInteractors({captain->Add<BoxCollider>()});
    int touched = 0;
    play.rope->Contacted.Add([&](Vector3) { ++touched; });
    play.Run(0.5f);
    EXPECT_GT(touched, 0);
    // Several points may touch the box in the same step, yet that counts as one contact.
    EXPECT_LE(touched, play.rope->SimulationSteps());
    // A box one unit wide around (0.3, -1) has its left side at -0.2. The bounds lie slightly
    // inside it, so points may rest on its surface.
    for (Vector3 point : play.rope->Points()) EXPECT_FALSE(point.x > -0.19f && point.y < -0.55f && point.y > -1.45f) << point.x << " " << point.y;
}

TEST(VerletRopes, RetractToTheirStart) {
    Hall play;
    play.Frame();
    play.rope->BeginRetraction();
    Vector3 end = play.rope->Points().back();
    play.rope->SetRetractionProgress(0.5f);
    // The rope starts at the origin, so half way in is simply half of its end.
    EXPECT_EQ(play.rope->Points().back(), end * 0.5f);
    // Progress stops at 1. The second that follows shows that the simulation doesn't pull the rope
    // out again.
    play.rope->SetRetractionProgress(2);
    play.Run(1);
    EXPECT_EQ(play.rope->Points().back(), Vector3());
}
