/*
 * Puts props and a wall near the captain in a running game and measures how he and they move.
 * Things are set relative to where he stood at first, so that place is read before anything moves
 * him.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/UfoControll.h"
#include "game/common/MyFunction.h"
#include "tests/support/Way.h"

static Ref<Object> Put(const char* name, Vector3 place) {
    Ref<Object> object = Copy(Templates::Find(name));
    object->SetPosition(place);
    return object;
}

TEST(Touches, GeysersThrowTheCaptainAndShyMushroomsHide) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<Object> captain = MyFunction::Shared()->Player;
    Vector3 place = captain->Position();
    Ref<Object> head = Put("Props/ShyMushroom", place + Vector3(1, 0, 0))->FindChild("Roots/Head");
    Vector3 home = head->Position();
    play.Run(0.5f);
    EXPECT_LT(head->Position().y, home.y - 0.9f);

    Put("Props/Geyser", place);
    float top = 0;
    for (int i = 0; i < 60; ++i) {
        play.Frame();
        // He may already be falling when the frames are over, so the highest point is kept instead
        // of the last one.
        top = std::max(top, captain->Position().y - place.y);
    }
    EXPECT_GT(top, 1.5f);   // the ceiling is low
    captain->SetPosition(place - Vector3(6, 0, 0));
    play.Run(2.5f);
    EXPECT_LT((head->Position() - home).Length(), 0.01f);
}

// Who is thrown against a wall comes off it; who walks or falls doesn't.
TEST(Touches, WallsThrowTheCaptainBack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<Object> captain = MyFunction::Shared()->Player, wall = Object::Create("Wall");
    const Vector3 place = captain->Position();
    wall->layer = 23;
    wall->SetPosition(place + Vector3(3, 0));
    wall->Add<BoxCollider>()->SetSize({1, 6});
    auto end = [&](float speed) {
        captain->SetPosition(place);
        captain->Get<UfoControll>()->Throw({speed, 0}, 0.4f);
        float farthest = 0;
        for (int i = 0; i < 50; ++i) {
            play.Frame();
            farthest = std::max(farthest, captain->Position().x);
        }
        // How far he came back from his farthest point, not how far he flew: getting to 2.4 and
        // ending at 1.6 gives 0.8, which counts as thrown off the wall.
        return farthest - captain->Position().x;
    };
    EXPECT_GT(end(16), 0.5f);
    EXPECT_LT(end(7), 0.2f);
}
