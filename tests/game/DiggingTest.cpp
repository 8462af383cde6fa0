#include <gtest/gtest.h>

#include "engine/tiles/Tilemap.h"
#include "game/places/PlaceGate.h"
#include "game/planet/TilemapControl.h"
#include "game/save/MyFunction.h"
#include "tests/support/Way.h"

// Push against the ground and hold the trigger: the hammer breaks it, and the captain goes on.
TEST(Digging, OpensAWayThroughTheGround) {
    Play play;
    ASSERT_TRUE(BeginInTheTrainingPlace(play));
    Tilemap& earth = *play.FindA<TilemapControl>()->tilemap;
    int before = earth.Count();
    Vector3 start = MyFunction::Shared()->Player->Position();
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    play.Run(0.35f);
    play.Picture("digging-1");
    play.Run(0.15f);
    play.Picture("digging-2");
    play.Run(6);
    play.Release(Key::LeftCtrl);
    play.Release(Key::S);
    play.Picture("dug");
    EXPECT_LT(earth.Count(), before);
    EXPECT_LT(MyFunction::Shared()->Player->Position().y, start.y - 2);
}
