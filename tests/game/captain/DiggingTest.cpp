#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "tests/support/Way.h"

static size_t CellsOfEarth() { return Place_Manager::instance->generatorPlanety->TmapContrZiemia->GridCellsDict.Size(); }

// Push against the ground and hold the trigger: the hammer breaks it, and the captain goes on.
TEST(Digging, OpensAWayThroughTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const size_t before = CellsOfEarth();
    const Vector3 start = captain->Position();
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    for (int shot = 1; shot <= 8; ++shot) {
        play.Run(0.25f);
        play.Picture("digging-" + std::to_string(shot));
    }
    play.Run(4);
    play.Release(Key::LeftCtrl);
    play.Release(Key::S);
    play.Picture("dug");
    EXPECT_LT(CellsOfEarth(), before - 2);
    EXPECT_LT(captain->Position().y, start.y - 6);
}

// Whatever steers him: pushed against the ground long enough, he digs.
TEST(Digging, WorksUnderEveryControlType) {
    using enum ControlType;
    for (ControlType type : {KeyboardMouseV2, PhysicJoystickV2, VirtualJoystickV2, Drag, ScreenRelativeDrag, TapToMove}) {
        SCOPED_TRACE(static_cast<int>(type));
        Engine::Options options;
        options.phone = type != KeyboardMouseV2 && type != PhysicJoystickV2;
        Play play("", options);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        ControlSystemManager::Instance->SwitchSterowanieInternal(type);
        play.Run(0.5f);
        const size_t before = CellsOfEarth();
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const float floor = captain->Position().y;
        const Vector2 below = Camera::Main()->WorldToScreen(captain->Position() - Vector3(0, 2.6f, 0)).XY();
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
        EXPECT_TRUE(play.RunUntil([&] { return CellsOfEarth() < before; }, 5));
        play.Run(0.5f);
        EXPECT_LT(captain->Position().y, floor - 1) << "he stands in the hole";
    }
}
