/*
 * Checks how the control type is chosen and what the input queries then answer. A stored type is
 * first fitted to the device; after that, switches, pad presses, keys and disconnections move the
 * active type, and the joystick screen opens or closes with it. A count of blocks from windows
 * over the game can keep that screen closed. The last tests hold keys and a mouse button down and
 * ask the static queries, with a manager and without one.
 */
#include <gtest/gtest.h>

#include "engine/input/Gestures.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Play.h"

using enum ControlType;

namespace {

Engine::Options Phone() {
    Engine::Options options;
    options.phone = true;
    return options;
}

// Builds a manager with its own loader for the joystick screen. The object stays inactive until
// the fields are set, so that nothing starting on activation finds them empty.
Ref<ControlSystemManager> AddManager() {
    Ref<Object> object = Object::Create("Controls");
    object->SetActive(false);
    Ref<InGameUILoader> loader = object->Add<InGameUILoader>();
    loader->ScenName = "VirtualJoystick";
    Ref<ControlSystemManager> manager = object->Add<ControlSystemManager>();
    manager->VirtualJoystickScenLoader = loader;
    manager->myFunction = MyFunction::Shared();
    object->SetActive(true);
    return manager;
}

const char* const JoystickScene = "VirtualJoystick";

}

TEST(ControlTypes, AStoredOneBecomesWhatTheDeviceCan) {
    // On a phone, keyboard and pad become the virtual joystick; on a desktop all three rows end at
    // KeyboardMouseV2. Drag shows the difference: ScreenRelativeDrag on the one, KeyboardMouseV2
    // on the other.
    struct {
        bool phone;
        ControlType stored, active;
    } const cases[] = {
        {true, KeyboardMouse, VirtualJoystickV2}, {true, PhysicJoystickV2, VirtualJoystickV2}, {true, Drag, ScreenRelativeDrag},
        {false, Drag, KeyboardMouseV2},           {false, PhysicJoystick, KeyboardMouseV2},    {false, VirtualJoystickV2, KeyboardMouseV2},
    };
    for (const auto& one : cases) {
        Play play("", one.phone ? Phone() : Engine::Options());
        // Stored before the manager exists, so that it meets the value at its start.
        GameSettingsService::SetPreferredControlType(one.stored);
        Ref<ControlSystemManager> manager = AddManager();
        play.Frame();
        EXPECT_EQ(manager->ActiveControlType, one.active) << one.phone << " " << static_cast<int>(one.stored);
        // The fitted type is written back, so the stored one no longer names what the device
        // lacks.
        EXPECT_EQ(GameSettingsService::PreferredControlType(), static_cast<int>(one.active));
    }
}

TEST(ControlTypes, TheJoystickScreenFollowsTheTypeAndTheWindowsOverTheGame) {
    Play play("", Phone());
    Ref<ControlSystemManager> manager = AddManager();
    play.Run(0.1f);
    EXPECT_TRUE(play.IsOpen(JoystickScene));
    EXPECT_TRUE(MyFunction::Shared()->VirtualJoystickControolOn);

    // Blocks are counted: after two pushes, one pop leaves the screen closed.
    manager->PushVirtualJoystickBlock();
    manager->PushVirtualJoystickBlock();
    play.Run(0.1f);
    EXPECT_FALSE(play.IsOpen(JoystickScene));
    EXPECT_FALSE(ControlSystemManager::IsVirtualJoystickV2InputActive());
    manager->PopVirtualJoystickBlock();
    play.Run(0.1f);
    EXPECT_FALSE(play.IsOpen(JoystickScene));
    manager->PopVirtualJoystickBlock();
    // One pop more than there were pushes. The count must stay at 0: from -1 the next push would
    // only bring it to 0, and the screen would open.
    manager->PopVirtualJoystickBlock();
    manager->PushVirtualJoystickBlock();   // while it is on its way
    play.Run(0.1f);
    EXPECT_FALSE(play.IsOpen(JoystickScene));
    manager->PopVirtualJoystickBlock();
    play.Run(0.1f);
    manager->PushVirtualJoystickBlock();
    manager->PopVirtualJoystickBlock();    // while it goes
    play.Run(0.1f);
    EXPECT_TRUE(play.IsOpen(JoystickScene));
    EXPECT_EQ(Scenes::Loaded().size(), 2u);   // once, beside the kept manager

    manager->SwitchSterowanie(ScreenRelativeDrag);
    play.Run(0.1f);
    EXPECT_FALSE(play.IsOpen(JoystickScene));
}

TEST(ControlTypes, AFreshPressPairsAJoystickOnAPhone) {
    Play play("", Phone());
    Ref<ControlSystemManager> manager = AddManager();
    // Shorter than pairing really lasts: it is still on after 0.9 s and over after 1.1 s, so a
    // second is the least.
    manager->MobilePhysicalJoystickV2PairingDuration = 0.2f;
    Controller& pad = Controllers::Connect("pad", "Pad");
    // Pressed before pairing starts, so holding it on must not count as the fresh press.
    Controllers::ButtonChanged(pad, PadButton::A, true);
    play.Run(0.1f);

    manager->SwitchSterowanie(PhysicJoystickV2);
    play.Run(0.9f);   // the button is still held from before
    EXPECT_TRUE(manager->IsPhysicalJoystickV2Pairing);
    EXPECT_EQ(manager->ActiveControlType, VirtualJoystickV2);
    Controllers::ButtonChanged(pad, PadButton::A, false);
    play.Run(0.2f);
    EXPECT_FALSE(manager->IsPhysicalJoystickV2Pairing);   // a second has passed

    manager->SwitchSterowanie(PhysicJoystickV2);
    play.Press(pad, PadButton::A);
    EXPECT_EQ(manager->ActiveControlType, PhysicJoystickV2);
    // Without its pad the type cannot stay, and the phone falls back to the virtual joystick.
    Controllers::Disconnect(pad);
    play.Frame();
    EXPECT_EQ(manager->ActiveControlType, VirtualJoystickV2);
}

TEST(ControlTypes, OnADesktopTheDeviceInUseDecidesUntilThePlayerChooses) {
    Play play;
    Ref<ControlSystemManager> manager = AddManager();
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Frame();
    play.Press(pad, PadButton::A);
    EXPECT_EQ(manager->ActiveControlType, PhysicJoystickV2);
    play.Click({100, 100});
    EXPECT_EQ(manager->ActiveControlType, PhysicJoystickV2) << "a mouse alone steers nobody";
    play.Press(Key::W);
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2);
    // After an explicit choice a pad press no longer changes the type.
    GameSettingsService::ChooseControlType(KeyboardMouseV2);
    play.Press(pad, PadButton::A);
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2);
    manager->SwitchSterowanieInternal(PhysicJoystickV2);   // for today
    // The pad is now active while the keyboard is stored, so a key may still switch back to the
    // stored type.
    GameSettingsService::SetPreferredControlType(KeyboardMouseV2);
    play.Press(Key::W);
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2) << "what he chose always works";
    play.Press(pad, PadButton::A);
    manager->SwitchSterowanie(KeyboardMouse);
    play.Press(Key::W);
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2);
    // After this second request a pad press takes over again, unlike after the choice above.
    manager->SwitchSterowanie(KeyboardMouse);
    play.Press(pad, PadButton::A);
    EXPECT_EQ(manager->ActiveControlType, PhysicJoystickV2);
    Controllers::Disconnect(pad);
    play.Frame();
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2);
    // No pad is connected any more, so the request ends at the keyboard.
    manager->SwitchSterowanie(PhysicJoystickV2);
    EXPECT_EQ(manager->ActiveControlType, KeyboardMouseV2);
}

TEST(PlayerInput, KeysAndMouseAnswerUnderKeyboardMouse) {
    Play play;
    Ref<ControlSystemManager> manager = AddManager();
    play.Frame();
    const InputPlayer* player = manager->player;
    Input::KeyChanged(Key::W, true);
    Input::KeyChanged(Key::D, true);
    play.Frame();
    // W and D give (1, 1), scaled to length 1 so that moving diagonally is no faster.
    EXPECT_EQ(ControlSystemManager::GetMovementInput(player), Vector2(0.70710678f, 0.70710678f));
    // Left cancels D, which leaves W alone at full length.
    Input::KeyChanged(Key::Left, true);
    play.Frame();
    EXPECT_EQ(ControlSystemManager::GetMovementInput(player), Vector2(0, 1));

    Input::MouseChanged(MouseButton::Left, true);
    Input::KeyChanged(Key::Q, true);
    play.Frame();
    EXPECT_TRUE(ControlSystemManager::GetFireButton(player));
    // Pretends that interface lies under every point; a press on it must not fire. The hook is
    // static and would reach into later tests, so it is cleared afterwards.
    Gestures::interfaceAt = [](Vector2) { return FindObject("Controls"); };
    EXPECT_FALSE(ControlSystemManager::GetFireButton(player));
    Gestures::interfaceAt = nullptr;
    SettingsDialogController::IsOpen = true;
    EXPECT_FALSE(ControlSystemManager::GetFireButton(player));
    // Open settings stop the fire button but not the change of weapon.
    EXPECT_TRUE(ControlSystemManager::GetNextWeaponButtonDown(player));
    SettingsDialogController::IsOpen = false;
}

TEST(PlayerInput, WithoutManagerOrPlayerNothingIsAsked) {
    Play play;
    EXPECT_EQ(ControlSystemManager::GetMovementInput(nullptr), Vector2());
    EXPECT_FALSE(ControlSystemManager::GetFireButton(nullptr));
    // The options button has to answer even with no manager, or Escape would be dead there.
    Input::KeyChanged(Key::Escape, true);
    play.Frame();
    EXPECT_TRUE(ControlSystemManager::GetOptionsButtonDown(Controllers::Player(0)));
}
