#include <gtest/gtest.h>

#include "engine/ai/PathAgent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/TapToMoveController.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/doors/FloorHatch.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Aboard the first ship, with keys or a stick.
struct Openings : testing::Test {
    Play play;
    Vector2 At() const { return Captain()->Position().XY(); }
    void Stand(Vector2 place) {
        Captain()->Get<Body>()->SetPosition(place);
        Captain()->Get<Body>()->SetVelocity({});
        play.Run(0.3f);
    }
    void SetUp() override {
        ASSERT_TRUE(BeginAboard(play));
        ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 10));
        for (const Ref<OnEnableAddToObiektyInteractable>& one : FindAll<OnEnableAddToObiektyInteractable>()) one->object->SetActive(false);   // nothing stops him
    }
};

// Whoever flies up or down a shaft, or sideways under a ceiling, comes through hatch or door, though he began beside it and
// doesn't steer straight.
TEST_F(Openings, NobodyHangsBesideThem) {
    for (With with : {With::Keys, With::Gamepad}) {
        Device hands(with);
        auto comesThrough = [&](Vector2 opening, Vector2 from, Vector2 push, Vector2 way) {
            Stand(opening + from);
            hands.Steer(push);
            bool through = play.RunUntil([&] { return Dot(At() - opening, way) > (way.y < 0 ? 2.5f : 1); }, 2);
            hands.Steer({});
            EXPECT_TRUE(through) << "from " << from.x << ' ' << from.y << " beside " << opening.x << ' ' << opening.y << " by " << push.x << ' ' << push.y << " to "
                                 << At().x - opening.x << ' ' << At().y - opening.y;
        };
        for (const Ref<FloorHatch>& hatch : FindAll<FloorHatch>()) {
            for (float beside : {-2.6f, -1.2f, 0.0f, 1.2f}) {
                const float slant = with == With::Gamepad ? -0.3f : 0;
                comesThrough(hatch->object->Position().XY(), {beside, -4.8f}, {slant, 1}, {0, 1});
                comesThrough(hatch->object->Position().XY(), {beside, 1.2f}, {-slant, -1}, {0, -1});
            }
        }
        for (const Ref<Dorr_AutoOpenTriger>& zone : FindAll<Dorr_AutoOpenTriger>()) {
            const Vector2 door = zone->doorsScript->object->Position().XY();
            for (const Vector2 push : {Vector2(1, 0), Vector2(0.7f, 0.7f)}) {   // a second key keeps him in the air
                if (std::fabs(door.x) < 15) comesThrough(door, {-1.5f, 4.1f}, push, {1, 0});
            }
        }
    }
}

// Nobody lets go of the stick at the right moment: he who has run past a shaft gets into it all the same.
TEST_F(Openings, WhoRunsPastAShaftIsLedBack) {
    Device stick(With::Gamepad);
    for (float side : {1.0f, -1.0f}) {
        for (float way : {1.0f, -1.0f}) {
            Stand({-6.5f * side, 1.2f});
            stick.Steer({side, 0});
            EXPECT_TRUE(play.RunUntil([&] { return At().x * side > 2.6f; }, 3));
            stick.Steer({});
            play.Run(0.5f);
            stick.Steer({0, way});
            EXPECT_TRUE(play.RunUntil([&] { return std::fabs(At().y - 3) > 4; }, 2.5f)) << side << ' ' << way << " from " << At().x;
            stick.Steer({});
        }
    }
}

// A hatch opens below him only when he is steered down for a while: not when he sets down on it or walks across it, nor for the
// crew while he stands there.
TEST_F(Openings, AHatchOpensBelowWhoMeansIt) {
    const Vector2 hatch(0.6f, 0);
    Device stick(With::Gamepad);
    auto press = [&](Vector2 push, float seconds) {
        Stand(hatch + Vector2(-1, 1.2f));
        stick.Steer(push);
        play.Run(seconds);
        stick.Steer({});
        play.Run(0.5f);
        return At().y > hatch.y;
    };
    EXPECT_TRUE(press({}, 12)) << "he stays above";
    EXPECT_TRUE(press({0, -1}, 0.3f));
    EXPECT_TRUE(press({0.8f, -0.6f}, 0.6f));
    EXPECT_FALSE(press({0, -1}, 0.7f));
    Stand(hatch + Vector2(-1, 1.2f));
    for (int landings = 0; landings < 5; ++landings) {
        stick.Steer({0, -1});
        play.Run(0.3f);
        stick.Steer({});
        play.Run(0.3f);
        EXPECT_GT(At().y, hatch.y + 1) << "they don't add up";
    }
}

// A finger that draws him down lifts at the end of the screen, and draws again.
TEST_F(Openings, AHatchOpensForStrokesOfAFinger) {
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    for (const Ref<FloorHatch>& hatch : FindAll<FloorHatch>()) {
        const Vector2 opening = hatch->object->Position().XY();
        Stand(opening + Vector2(0, 1.2f));
        for (int strokes = 0; strokes < 5; ++strokes) {
            play.Drag({640, 450}, {640, 300}, 0.3f);
            play.Run(0.15f);
        }
        EXPECT_LT(At().y, opening.y - 2.5f);
    }
}

// Nor does he run across a hatch beside which he began, with the keys for down and aside held.
TEST_F(Openings, AHatchOpensForWhoRunsOntoItAndMeansIt) {
    const Vector2 hatch(0.6f, 0);
    Device keys(With::Keys);
    for (const float side : {-1.0f, 1.0f}) {
        for (const float from : {1.0f, 2.5f, 4.0f}) {
            Stand(hatch + Vector2(from * side, 1.2f));
            keys.Steer({-0.7f * side, -0.7f});
            EXPECT_TRUE(play.RunUntil([&] { return At().y < hatch.y - 2.5f; }, 1.5f)) << "from " << from * side << " to " << At().x - hatch.x;
            keys.Steer({});
        }
    }
}

// A pirate comes up through the hatch on which he stands: he stays above all the same.
TEST_F(Openings, NobodyFallsWhoseHatchAnEnemyOpens) {
    const Vector2 place(0.6f, 0);
    for (const Ref<FloorHatch>& hatch : FindAll<FloorHatch>()) hatch->forEnemies = true;
    Stand(place + Vector2(0, 1.2f));
    const Ref<Object> pirate = Object::Create("Pirate");
    pirate->SetPosition(Vector3(place - Vector2(0, 4.8f)));
    const Ref<PathAgent> way = pirate->Add<PathAgent>();
    MyFunction::Shared()->EnemyList.push_back(pirate);
    way->destination = Vector3(place + Vector2(0, 1.5f));
    EXPECT_TRUE(play.RunUntil([&] { return pirate->Position().y > place.y; }, 4));
    play.Run(0.3f);
    EXPECT_GT(At().y, place.y + 1);
    way->SetEnabled(false);
    pirate->SetPosition(Vector3(place));   // he stays in it
    play.Run(0.1f);
    play.Hold(Key::S);
    EXPECT_TRUE(play.RunUntil([&] { return At().y < place.y; }, 1)) << "whoever means it need not wait";
    play.Release(Key::S);
}

// Whoever fell on it lies between him and the hatch.
TEST_F(Openings, AHatchOpensBelowWhoStandsOnABody) {
    const Vector2 hatch(0.6f, 0);
    const Ref<Object> fallen = Object::Create("Fallen");
    fallen->layer = 19;
    fallen->SetPosition(Vector3(hatch + Vector2(0, 0.8f)));
    fallen->Add<BoxCollider>()->SetSize({1.5f, 1.2f});
    fallen->Add<Body>()->freezeRotation = true;
    Stand(hatch + Vector2(0, 2.6f));
    ASSERT_GT(At().y, hatch.y + 2);
    play.Hold(Key::S);
    EXPECT_TRUE(play.RunUntil([&] { return At().y < hatch.y; }, 2)) << At().y;
    play.Release(Key::S);
}

// Nor does he fall back who lets go halfway up.
TEST_F(Openings, WhoLetsGoInAHatchComesOutOfIt) {
    const Vector2 hatch(0.6f, 0);
    for (const auto& [key, above] : {std::pair(Key::W, true), std::pair(Key::S, false)}) {
        Stand(hatch + Vector2(0, above ? -4.8f : 1.2f));
        play.Hold(key);
        EXPECT_TRUE(play.RunUntil([&] { return std::fabs(At().y - hatch.y) < 0.6f; }, 2));
        play.Release(key);
        play.Run(2);
        EXPECT_EQ(At().y > hatch.y, above);
    }
}

// A tap sends him through it with every control.
TEST_F(Openings, AHatchOpensForWhoIsSentAndElseDrags) {
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    for (const Ref<FloorHatch>& hatch : FindAll<FloorHatch>()) {
        const Vector2 opening = hatch->object->Position().XY();
        Stand(opening + Vector2(3, 1.2f));
        Captain()->Get<TapToMoveController>()->GoTo(opening + Vector2(3, -4.8f));
        EXPECT_TRUE(play.RunUntil([&] { return At().y < opening.y - 2.5f; }, 5));
    }
}

// On a walkway he stands and runs; held down he drops through, and from below he comes up.
TEST(Walkways, LetHimThroughWhenHeMeansIt) {
    Play play("Captain");
    const Ref<Object> captain = play.Find("Captain"), floor = Copy(Templates::Find("Pirates/Parts/Gallery"), Vector3(0, 3));
    Device stick(With::Gamepad);
    const auto above = [&](Vector2 from, Vector2 push, float seconds) {
        captain->Get<Body>()->SetPosition(floor->Position().XY() + from);
        play.Run(0.3f);
        stick.Steer(push);
        play.Run(seconds);
        stick.Steer({});
        play.Run(0.7f);
        return captain->Position().y > floor->Position().y + 1;
    };
    const Vector2 on(0, 1.2f), under(0, -2.5f);
    EXPECT_TRUE(above(on, {}, 1));
    EXPECT_TRUE(above(on, {0.3f, 0}, 0.3f));
    EXPECT_TRUE(above(on, {0, -1}, 0.15f)) << "a short push";
    EXPECT_FALSE(above(on, {0, -1}, 0.6f));
    EXPECT_TRUE(above(under, {0, 1}, 0.8f));
    EXPECT_FALSE(above(under, {}, 1));
    const Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    wall->SetPosition(floor->Position() + Vector3(4.3f, 0));
    wall->Add<BoxCollider>()->SetSize({1, 12});
    EXPECT_FALSE(above({3.1f, 1.2f}, {0, -1}, 0.6f)) << "at its end, before a wall";
    EXPECT_FALSE(above({3.1f, 1.2f}, {1, -1}, 0.6f)) << "and steered against it";
}

// Who flies up out of a cave half under its edge comes out all the same; only who is wholly under it stays there, and can dig.
TEST(CaveEdge, HoldsNobodyByTheShoulder) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    constexpr float CellSize = 3;
    const Vector3 bottom = Captain()->Position() + Vector3(-9, -4 * CellSize);
    for (float up = 0; up < 4; ++up) earth.UsunKomorke(earth.tilemap->WorldToCell(bottom + Vector3(0, up * CellSize)), true);
    earth.UsunKomorke(earth.tilemap->WorldToCell(bottom + Vector3(CellSize, 0)), true);
    play.Run(0.5f);
    const Vector2 edge = earth.tilemap->CellToWorld(earth.tilemap->WorldToCell(bottom)).XY() + Vector2(CellSize, 0);
    for (const auto& [beside, free] : {std::pair(-0.1f, true), std::pair(0.6f, false)}) {
        Captain()->Get<Body>()->SetPosition(edge + Vector2(beside, 1.2f));
        play.Run(0.3f);
        play.Hold(Key::W);
        EXPECT_EQ(play.RunUntil([&] { return Captain()->Position().y > edge.y + 5; }, 1.5f), free) << beside;
        play.Release(Key::W);
    }
}
