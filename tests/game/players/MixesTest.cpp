#include <gtest/gtest.h>

#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"
#include "engine/render/Camera.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interiors/Room.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

static float Place() { return MyFunction::Shared()->Player->Position().x; }

static bool ManTheGun(Play& play) {
    DataCr::instance->InstDataKlas->Level = 2;
    ManagerEventowyNaStatku::instance->AtakNaStatek();
    play.Run(2);
    const ObslugaDzialek& guns = *ObslugaDzialek::instance;
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(guns.Dzialka.front()->GetBounds().center.XY());
    return play.RunUntil([&] { return guns.WybraneDzialko.Alive(); }, 3);
}

// At a gun the sticks only aim, and A is no way to leave it. The gamepad's battery runs out there: the mouse goes on.
TEST(Mixes, AGamepadAtTheGunAndWithoutIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    ASSERT_TRUE(ManTheGun(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    const float mark = guns.Celownik->Position().x;
    device.Steer({1, 0});
    play.Run(0.5f);
    EXPECT_GT(guns.Celownik->Position().x, mark + 5);
    EXPECT_FALSE(EventSystem::Current()->Selected());
    play.Picture("gun-gamepad");
    device.Strike(Key::Enter);
    play.Run(0.5f);
    EXPECT_TRUE(guns.WybraneDzialko);
    Controllers::Disconnect(*device.pad);
    play.Run(0.2f);
    const Vector3 there = guns.Celownik->Position();
    Input::PointerMovedTo({300, 600});
    play.Run(0.2f);
    EXPECT_GT(Distance(guns.Celownik->Position(), there), 5);
    play.Press(Key::Escape);
    EXPECT_FALSE(guns.WybraneDzialko);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// On a phone nothing else leads away from it: fires and new goods leave the button there.
TEST(Mixes, AFingerCanAlwaysLeaveTheGun) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(ManTheGun(play));
    play.Run(1);
    ASSERT_TRUE(play.Find("Kuchnia")->Get<RoomHazards>()->Ignite(1));
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 1);
    play.Run(2);
    play.Picture("gun-leave");
    ASSERT_TRUE(Device(With::Finger).Strike(Key::Escape));
    play.Run(0.5f);
    EXPECT_FALSE(ObslugaDzialek::HoldsCaptain());
}

// Under a thumb nobody would see what he aims at.
TEST(Mixes, AFingerAtTheGunAimsAboveItself) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(ManTheGun(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    play.Run(1);
    auto mark = [&] { return Camera::Main()->WorldToScreen(guns.Celownik->Position()).XY(); };
    Input::TouchBegan(0, {900, 400});
    play.Frame();
    EXPECT_NEAR(mark().y, 400 + 0.15f * 720, 12);
    play.Run(0.3f);
    play.Picture("gun-finger");
    Input::TouchMoved(0, {900, 0});
    play.Frame();
    EXPECT_NEAR(mark().y, 0.05f * 720, 12) << "he reaches the edge, and still sees the mark";
}

// A click into space takes the selection from the places for a room: an arrow brings it back.
TEST(Mixes, AMouseThatIsTouchedWhileARoomIsPlaced) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    MyShip_Manager::instance->ProbujBudowac("KorytarzPionowy");
    play.Run(2);
    const Ref<EventSystem> events = EventSystem::Current();
    ASSERT_TRUE(events->Selected());
    play.Click({20, 300});
    ASSERT_FALSE(events->Selected());
    device.Strike(Key::Right);
    play.Run(0.2f);
    ASSERT_TRUE(events->Selected());
    device.Strike(Key::Enter);
    play.Run(0.5f);
    EXPECT_TRUE(MyShip_Manager::instance->MyShipSpamer->Buttons().empty()) << "it is built";
}

TEST(Mixes, EscapePutsARoomAwayAndOpensNothing) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager::instance->ProbujBudowac("KorytarzPionowy");
    play.Run(2);
    using enum MyShip_Manager::StanInterfacu;
    for (const auto& [state, settings] : {std::pair(SterujLudkiem, false), {SterujLudkiem, true}}) {   // only the second one leads there
        play.Press(Key::Escape);
        play.Run(1);
        EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), state);
        EXPECT_EQ(SettingsDialogController::IsOpen, settings);
    }
}

// A second finger opens a window while the thumb is on the stick; the phone is turned, the window closes: who puts his
// thumb down again walks on.
TEST(Mixes, AThumbAWindowAndATurnedPhone) {
    Play play("", FlatPhone());
    StartLaterGame();
    Device device(With::Finger);
    play.Run(1.5f);
    device.Strike(Key::Enter);   // the terms
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1.5f);
    device.Steer({-1, 0});
    const float start = Place();
    play.Run(0.5f);
    EXPECT_LT(Place(), start - 2);
    Device::TapOn(*play.Find("Canvas_OnlyKasa/Safe/Settings"));
    play.Run(1);
    EXPECT_TRUE(SettingsDialogController::IsOpen);
    HoldUpright();
    play.Run(0.5f);
    const float stopped = Place();
    device.Strike(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_NEAR(Place(), stopped, 0.15f);
    device.Steer({});
    device.Steer({1, 0});
    play.Run(0.5f);
    EXPECT_GT(Place(), stopped + 2);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
