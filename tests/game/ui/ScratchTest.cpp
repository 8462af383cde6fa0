/*
 * Walks through the title, ship, map, perk, settings and weapon screens with different screen
 * sizes and controls, and leaves pictures and printed lines to be judged by eye. The assertions
 * only make sure that the place in question was reached; how it looks there decides nothing. Every
 * pass of a loop over screen sizes starts a game of its own, so a turned screen or a closed window
 * does not carry over.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/items/perks/Perks_Window.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

// Climbs from the selected object to its root and puts each name in front, so B inside A reads
// "A/B/". A dash means that nothing is selected.
static std::string Sel() {
    Ref<Object> s = EventSystem::Current()->Selected();
    if (!s) return "-";
    std::string path;
    for (Ref<Object> at = s; at; at = at->Parent()) path = at->name + "/" + path;
    return path;
}

static Engine::Options Of(int w, int h, bool phone) { Engine::Options o; o.width = w; o.height = h; o.phone = phone; return o; }

TEST(Scratch, TitlePad) {
    Hands play(With::Gamepad, Of(1600, 900, false));
    // Printed before any button is pressed, so it shows what the title selects by itself for a
    // gamepad.
    printf("title: %s\n", Sel().c_str());
    play.Picture("s-title-pad");
}

TEST(Scratch, Placing) {
    for (auto [name, w, h] : {std::tuple("up", 780, 1688), std::tuple("flat", 1560, 720)}) {
        Play play("", Of(w, h, true));
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        MyShip_Manager& ship = *MyShip_Manager::instance;
        // The stores are filled before the board is used, so the menu opens with 60 already there.
        ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
        ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
        play.Picture(std::string("s-menu-") + name);
        play.Press(Key::Escape);
        play.Run(1);
        // Asks for the building directly instead of picking it from the menu, which Escape has
        // left a moment before.
        ship.ProbujBudowac("Kuchnia");
        play.Run(2);
        play.Picture(std::string("s-places-") + name);
        // Width and height change places while the spots to build on are shown, so 780 by 1688
        // becomes 1688 by 780.
        Screen::SetSize(h, w);
        play.Run(1.5f);
        play.Picture(std::string("s-places-turned-") + name);
        for (auto& l : play.log) printf("%s\n", l.c_str());
    }
}

TEST(Scratch, PadAboard) {
    Play play("", Of(1600, 900, false));
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    play.Press(pad, PadButton::LeftShoulder);
    play.Run(0.5f);
    play.Picture("s-pad-aboard");
    play.Press(pad, PadButton::A);
    play.Run(0.3f);
    printf("A: %s\n", Sel().c_str());
    play.Picture("s-pad-aboard-A");
    // The stick keeps its value until it is moved again: he walks left for half a second, and the
    // 0 lets go.
    Controllers::AxisMoved(pad, PadAxis::LeftX, -1);
    play.Run(0.5f);
    Controllers::AxisMoved(pad, PadAxis::LeftX, 0);
    printf("walked: %s\n", Sel().c_str());
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    // Held from before the menu opens until after its picture, so the line printed there tells
    // where the selection is under a stick that was never released.
    Controllers::AxisMoved(pad, PadAxis::LeftY, 1);
    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    play.Run(2);
    printf("menu: %s\n", Sel().c_str());
    play.Picture("s-pad-menu");
    Controllers::AxisMoved(pad, PadAxis::LeftY, 0);
    play.Run(0.5f);
    play.Press(pad, PadButton::A);
    play.Run(1.5f);
    printf("place: %s\n", Sel().c_str());
    play.Picture("s-pad-place");
    // Two up and four down lead past the starting place in both directions, if there is something
    // to select. The selection can be empty after a press, and then 0 is printed for the height.
    for (PadButton b : {PadButton::Up, PadButton::Up, PadButton::Down, PadButton::Down, PadButton::Down, PadButton::Down}) {
        play.Press(pad, b);
        play.Run(0.4f);
        printf("place: %s %f\n", Sel().c_str(), EventSystem::Current()->Selected() ? EventSystem::Current()->Selected()->Position().y : 0);
    }
    play.Press(pad, PadButton::B);
    play.Run(2);
    play.Press(pad, PadButton::A);
    play.Run(0.3f);
    printf("A: %s\n", Sel().c_str());
    play.Press(pad, PadButton::A);
    play.Run(2);
    // Prints 1 if the last press has opened the map, and 0 if not.
    printf("map %d\n", UI_Space::instance.Alive());
    for (auto& l : play.log) printf("%s\n", l.c_str());
}

TEST(Scratch, Wheel) {
    Play play("", Of(1600, 900, false));
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    play.Run(1);
    printf("menu: %s\n", Sel().c_str());
    // Two places a frame apart, so the pointer has really moved over the menu before the wheel
    // turns.
    Input::PointerMovedTo({800, 400});
    play.Frame();
    Input::PointerMovedTo({810, 400});
    play.Frame();
    for (int i = 0; i < 4; ++i) {
        Input::WheelTurned(-1);
        play.Run(0.6f);
        play.Picture("s-wheel-" + std::to_string(i));
    }
    // From the wheel to the keys: the printed x shows where the selection lands after the list has
    // been scrolled.
    play.Press(Key::Right);
    play.Run(0.5f);
    printf("after: %s %f\n", Sel().c_str(), EventSystem::Current()->Selected() ? EventSystem::Current()->Selected()->Position().x : 0);
    play.Picture("s-wheel-keys");
    play.Press(Key::Right);
    play.Run(0.5f);
    printf("after: %s %f\n", Sel().c_str(), EventSystem::Current()->Selected() ? EventSystem::Current()->Selected()->Position().x : 0);
}

TEST(Scratch, MapHome) {
    Play play("", Of(720, 1560, true));
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    // Puts him beside the button of the shuttle instead of walking him there; the map then has to
    // come up without a click.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(Hangar::instance->MojStatek->BtnEnter->Position().XY() + Vector2(0.3f, 0));
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 8));
    play.Run(4);
    play.Picture("s-map");
    play.Tap(Device::PlaceOf(*play.Find("Screen/Safe/More")));
    play.Run(1.5f);
    play.Picture("s-map-home");
    play.Run(4);
    play.Picture("s-map-home2");
    // Turned while the page behind More is open, and only then does BtnMapa go back to the map.
    Screen::SetSize(1560, 720);
    play.Run(1);
    play.Picture("s-map-home-turned");
    UI_Space::instance->BtnMapa();
    play.Run(1.5f);
    play.Picture("s-map-turned");
}

TEST(Scratch, Stick) {
    for (auto [name, w, h] : {std::tuple("up", 780, 1688), std::tuple("flat", 1688, 780)}) {
        Play play("", Of(w, h, true));
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        // Leaves margins as on a phone with a notch. Upright, 42 + 1556 = 1598 of 1688 leaves 90
        // at the far end; lying flat, 90 + 1508 = 1598 leaves 90 on the right as well, while 42 +
        // 738 uses up the height of 780.
        Screen::safeArea = h > w ? Rect{0, 42, 780, 1556} : Rect{90, 42, 1508, 738};
        play.Run(1);
        play.Picture(std::string("s-stick-") + name);
        Screen::SetSize(h, w);
        play.Run(1);
        play.Picture(std::string("s-stick-turned-") + name);
    }
}

TEST(Scratch, Perk) {
    for (auto [name, w, h] : {std::tuple("up", 780, 1688), std::tuple("flat", 1688, 780)}) {
        // Taps the middle of the effect text and 60 to either side of it. A tap that is taken
        // closes the window, so each one needs a new game.
        for (Vector2 by : {Vector2(0, 0), Vector2(0, 60), Vector2(0, -60)}) {
            Play play("", Of(w, h, true));
            LegalConsentService::AcceptCurrentTerms();
            ASSERT_TRUE(BeginAboard(play));
            Scenes::Load("Perk_UI", LoadMode::OnTop);
            play.Run(1.5f);
            Ref<Object> e = play.Find("Perk choice/Panel/Card 2/Effect");
            play.Picture(std::string("s-perk-") + name);
            play.Tap(Device::PlaceOf(*e) + by);
            play.Run(1);
            printf("perk %s %f: still open %d\n", name, by.y, play.IsOpen("Perk_UI"));
        }
    }
}

TEST(Scratch, Settings) {
    for (auto [name, w, h, phone] : {std::tuple("up", 780, 1688, true), std::tuple("flat", 1688, 780, true), std::tuple("desk", 1600, 900, false)}) {
        Play play("", Of(w, h, phone));
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        SettingsDialogController::Show();
        play.Run(0.8f);
        play.Picture(std::string("s-set-main-") + name);
        for (const char* page : {"controls", "help"}) {
            // Presses the button without a pointer, so a page opens even if its button is hard to
            // hit at this size. The way back must come before the next page, whose button is
            // looked up anew.
            play.Find(std::string("Button_") + page)->Get<Button>()->clicked();
            play.Run(0.8f);
            play.Picture(std::string("s-set-") + page + "-" + name);
            play.Find("Button_back")->Get<Button>()->clicked();
            play.Run(0.8f);
        }
    }
}

TEST(Scratch, Weapon) {
    Play play("", Of(1560, 720, true));
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Picture("s-weapon-one");
    auto gun = MyFunction::Shared()->Player->Get<PlayerWeapon>();
    Ref<BiblioBroni> all = Assets::Find<BiblioBroni>("Weapons/All");
    printf("all %d\n", bool(all));
    // Adds an entry with the same weapon as the first, so the two pictures can be compared: the
    // display before and after he gets another.
    gun->BibliotBroni->WeaponsInf.push_back({gun->BibliotBroni->WeaponsInf[0].JakaBron, 5});
    play.Run(0.5f);
    play.Picture("s-weapon-two");
}
