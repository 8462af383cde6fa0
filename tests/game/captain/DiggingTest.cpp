#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/tiles/Tilemap.h"
#include "game/controls/ControlSystemManager.h"
#include "game/places/PlaceGate.h"
#include "game/planet/TrainingGround.h"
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

// Whatever steers him: pushed against the ground long enough, he digs.
TEST(Digging, WorksUnderEveryControlType) {
    using enum ControlType;
    for (ControlType type : {KeyboardMouseV2, PhysicJoystickV2, VirtualJoystickV2, Drag, ScreenRelativeDrag, TapToMove}) {
        SCOPED_TRACE(static_cast<int>(type));
        Engine::Options options;
        options.phone = type != KeyboardMouseV2 && type != PhysicJoystickV2;
        Play play("Captain", options);
        Tilemap& earth = *play.Find("Earth")->Add<TrainingGround>()->tilemap;
        ControlSystemManager::Instance->SwitchSterowanieInternal(type);
        play.Run(0.5f);
        int before = earth.Count();
        Ref<Object> captain = play.Find("Captain");
        float floor = captain->Position().y;
        Vector2 below = Camera::Main()->WorldToScreen(captain->Position() - Vector3(0, 2.6f, 0)).XY();
        auto dug = [&] { return earth.Count() < before; };
        if (type == KeyboardMouseV2) {
            play.Hold(Key::S);
            play.Hold(Key::LeftCtrl);
        } else if (type == PhysicJoystickV2) {
            Controller& pad = Controllers::Connect("pad", "Pad");
            play.Frame();
            Controllers::AxisMoved(pad, PadAxis::LeftY, -1);
            Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
        } else if (type == VirtualJoystickV2) {
            play.Drag({220, 200}, {220, 60}, 4);
        } else if (type == TapToMove) {
            play.Tap(below);
        } else {
            play.Drag(below + Vector2(0, 200), below, 4);
        }
        EXPECT_TRUE(play.RunUntil(dug, 4));
        play.Run(0.5f);
        EXPECT_LT(captain->Position().y, floor - 1) << "he stands in the hole";
    }
}
