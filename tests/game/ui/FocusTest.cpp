#include <gtest/gtest.h>

#include <set>

#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/interface/CardRow.h"
#include "game/progress/ProgressScreens.h"
#include "game/ui/windows/Pause_UI.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/flow/MyEventManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/Themes.h"
#include "game/interface/InGameUILoader.h"
#include "game/interaction/Boards.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/store/MyResources.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/items/windows/UI_ManagerInventory.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Scroll_Store.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/settings/Setings_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

static Ref<Object> Selected() { return EventSystem::Current()->Selected(); }

// A nudge of the mouse, a click beside the buttons: the next arrow is in the dialog again.
TEST(Focus, TheMouseTakesNoDialogAwayFromTheKeys) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Press(Key::Escape);
    play.Run(0.5f);
    ASSERT_TRUE(SettingsDialogController::IsOpen);
    const Ref<Object> first = Selected();
    Input::PointerMovedTo({300, 300});
    play.Frame();
    Input::PointerMovedTo({310, 300});
    play.Frame();
    EXPECT_FALSE(Selected());
    play.Press(Key::Down);
    EXPECT_EQ(Selected(), first) << "he sees where he is before he moves on";

    play.Press(Key::Down);
    const std::string row = Selected()->name;
    play.Press(Key::Enter);
    play.Run(0.7f);
    play.Press(Key::Escape);
    play.Run(0.7f);
    ASSERT_TRUE(Selected());
    EXPECT_EQ(Selected()->name, row) << "back from a page";
}

// A question keeps its keys: no settings wait behind it.
TEST(Focus, EscapeLeavesAQuestionAndNothingElse) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    for (bool required : {false, true}) {
        DialogBuilder question = Dialogs::Create("question").Title("Sure?").Button("yes", "Yes");
        if (required) question.RequireChoice();
        question.Show();
        play.Run(0.7f);
        play.Press(Key::Escape);
        play.Run(0.7f);
        if (required) play.Press(Key::Enter);
        play.Run(0.7f);
        EXPECT_FALSE(SettingsDialogController::IsOpen || Dialogs::HoldsKeys());
    }
}

// Behind the settings the pause screen must not be pressed: the game would stand still for good.
TEST(Focus, AGamepadPressesOnlyWhatIsInFront) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(1);
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Frame();
    play.Press(pad, PadButton::Start);
    play.Run(0.5f);
    ASSERT_TRUE(Pause_UI::instance);
    play.Press(pad, PadButton::Up);
    ASSERT_TRUE(Selected());
    EXPECT_EQ(Selected()->name, "Resume") << "the crew is only to look at";
    Pause_UI::instance->BtnSettings();
    play.Run(0.5f);
    ASSERT_TRUE(SettingsDialogController::IsOpen);
    Input::PointerMovedTo({300, 300});
    play.Frame();
    Input::PointerMovedTo({310, 300});
    play.Frame();
    play.Press(pad, PadButton::Y);   // the gamepad is in use again
    ASSERT_TRUE(Selected());
    EXPECT_TRUE(EventSystem::Reachable(*Selected()->Get<Control>()));
    play.Press(pad, PadButton::Start);
    play.Run(0.5f);
    EXPECT_TRUE(Pause_UI::instance) << "the settings lie over it";
    SettingsDialogController::Close();
    play.Run(0.5f);
    if (Pause_UI::instance) Pause_UI::instance->BtnExit();
    play.Run(0.5f);
    EXPECT_EQ(Time::Scale(), 1);
}

// Nor does the place behind it hear them: no bomb stays aimed, and his gun is still in his hand.
TEST(Focus, NothingHappensBehindThePause) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Assets::Find<WeaponObject>("Weapons/Rifle")->Wyprobuj();
    SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
    gear.GetEquipmentItem("Bombs")->Dodaj(3);
    gear.EquipItem(*gear.GetEquipmentItem("Bombs"));
    play.FindA<ExtraWeapon_Manager>()->SpamujToCoMam();
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Run(0.5f);
    play.Press(pad, PadButton::Up);
    play.Run(0.3f);
    EXPECT_FALSE(Input::PointerShown()) << "nobody holds the mouse";
    ASSERT_TRUE(BombaLauncher::instance);
    const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
    const Ref<WeaponObject> gun = hands->WybranaBrom;
    play.Press(pad, PadButton::Start);
    play.Run(0.5f);
    ASSERT_TRUE(Pause_UI::instance);
    EXPECT_FALSE(BombaLauncher::instance);
    play.Press(pad, PadButton::LeftShoulder);
    play.Run(0.3f);
    EXPECT_EQ(hands->WybranaBrom, gun);
    play.Press(pad, PadButton::B);
    play.Run(0.5f);
    EXPECT_FALSE(Pause_UI::instance);
    EXPECT_EQ(Time::Scale(), 1);
}

// Aboard neither: a board stays shut, and a press that closes a window leaves the view of the ship open.
TEST(Focus, NothingHappensBehindAWindowAboard) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    Captain()->Get<Body>()->SetPosition(ship.BudowaObjButton->Position().XY() + Vector2(0.3f, -0.3f));
    play.Run(0.5f);
    SettingsDialogController::Show();
    play.Run(0.5f);
    for (int i = 0; i < 3; ++i) {
        play.Press(Key::E);
        play.Run(0.3f);
    }
    EXPECT_FALSE(BudowanieUI::instance);
    SettingsDialogController::Close();
    play.Run(0.5f);
    ship.Click_Btn_SterujStatkiem();
    play.Run(0.5f);
    GameMenager::instance->BrakujeKasu(Zasoby::Ruda, 1000);
    play.Run(0.5f);
    ASSERT_TRUE(play.IsOpen("NeedMoney_UI"));
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("NeedMoney_UI"));
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujStatkiem);
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
}

TEST(Focus, DownReadsOnInALongText) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ProgressScreens::ShowAchievements();
    play.Run(0.5f);
    Ref<ScrollView> list = play.FindA<ScrollView>();
    for (const Ref<ScrollView>& one : FindAll<ScrollView>()) {
        if (one->object->Active() && one->vertical) list = one;
    }
    float before = list->VerticalPosition();
    for (int i = 0; i < 12; ++i) {
        play.Press(Key::Down);
        play.Run(0.4f);
    }
    play.Picture("achievements-below");
    EXPECT_LT(list->VerticalPosition(), before - 0.9f);
}

// A notch of the wheel is a card, and the next arrow is where he looks.
TEST(Focus, ArrowsGoOnFromWhatTheWheelHasShown) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    const std::vector<Ref<Bud_Window>>& cards = BudowanieUI::instance->Zespamowane;
    const float first = cards.at(0)->object->Position().x;
    Input::PointerMovedTo({800, 400});
    play.Run(0.1f);
    for (int i = 0; i < 3; ++i) {
        Input::WheelTurned(-1);
        play.Run(0.5f);
    }
    EXPECT_NEAR(cards.at(3)->object->Position().x, first, 2);
    play.Press(Key::Right);
    ASSERT_TRUE(Selected());
    const Vector3 place = Selected()->Position();
    EXPECT_TRUE(place.x > 400 && place.x < 1200);
    EXPECT_TRUE(Selected()->GetAbove<Bud_Window>());
    play.Press(Key::Right);
    EXPECT_NE(Selected()->Position(), place);
}

// To the last card and back he stays at their buttons, locked or not, and always sees the one he is at.
TEST(Focus, GoesAlongTheRoomsWithoutLeavingTheirRow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    device.Steer({0.1f, 0});
    device.Steer({});
    play.Run(1.5f);
    const std::vector<Ref<Bud_Window>>& cards = BudowanieUI::instance->Zespamowane;
    ASSERT_TRUE(std::ranges::any_of(cards, [](const Ref<Bud_Window>& card) { return card->Locked; }));
    const auto at = [&] { return Selected() ? std::ranges::find(cards, Selected()->GetAbove<Bud_Window>()) - cards.begin() : -1; };
    const auto inSight = [&] { return std::fabs(cards.at(static_cast<size_t>(at()))->object->Position().x - static_cast<float>(Screen::width) / 2) < static_cast<float>(Screen::width) / 2 - 150; };
    const auto go = [&](Key way) {
        device.Strike(way);
        play.Run(0.5f);
    };
    const std::ptrdiff_t first = at(), last = std::ssize(cards) - 1;
    for (std::ptrdiff_t card = first + 1; card <= last; ++card) {
        go(Key::Right);
        ASSERT_EQ(at(), card);
        EXPECT_EQ(Selected()->name, cards[static_cast<size_t>(card)]->Locked ? "Lock" : "Build");
        EXPECT_TRUE(inSight()) << card;
    }
    go(Key::Up);
    EXPECT_EQ(Selected()->name, "Flip");
    EXPECT_TRUE(inSight());
    go(Key::Down);
    for (std::ptrdiff_t card = last - 1; card >= first; --card) go(Key::Left);
    EXPECT_EQ(at(), first);
    EXPECT_EQ(Selected()->name, "Build");
}

// Who flies up to a board still holds the stick when its window opens: the first card's button waits for him all the same.
TEST(Focus, AStickThatIsStillHeldLeavesTheFirstButtonAlone) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    device.Steer({0, 1});
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    play.Run(1.5f);
    ASSERT_TRUE(Selected());
    EXPECT_EQ(Selected()->name, "Build");
    device.Steer({});
    play.Run(0.1f);
    device.Strike(Key::Up);
    play.Run(0.1f);
    EXPECT_EQ(Selected()->name, "Flip");
}

// B goes to the exit, where he sees it, and then out. Where he already stands there it takes one press, and Escape always does.
TEST(Focus, AGamepadsCancelShowsTheWayOutFirst) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    Controller& pad = Controllers::Connect("pad", "Pad");
    const std::vector<std::pair<std::string, std::function<void()>>> windows{
        {"Budowanie_UI_", [&] { ship.BtnClick_BudujUI(); }},
        {"Team_UI", [&] { ship.TeamObjButton->Get<LoadScenOnInput>()->OnClick(0); }},
        {"UI_Equipment", [] { UI_Equipment::Open(); }},
        {"UI_Inventory", [&] { ship.BtnInventoryClick(); }},
        {"Pause", [] { GameMenager::instance->PauseUILoader->LoadUI(); }},
        {"NeedMoney_UI", [] { GameMenager::instance->BrakujeKasu(Zasoby::Ruda, 50); }},
    };
    for (const auto& [window, open] : windows) {
        SCOPED_TRACE(window);
        const auto isOpen = [&] { return play.IsOpen(window); };
        const auto atExit = [] { return Selected() && Selected()->Get<SelectOnCanel>(); };
        for (const bool escape : {false, true}) {
            open();
            ASSERT_TRUE(play.RunUntil(isOpen, 1));
            play.Run(1);
            play.Press(pad, PadButton::RightShoulder);   // he holds the gamepad
            play.Run(0.3f);
            if (escape) {
                play.Press(Key::Escape);
            } else {
                if (!atExit()) {
                    play.Press(pad, PadButton::B);
                    play.Run(0.3f);
                    play.Picture("exit-" + window);
                    EXPECT_TRUE(isOpen() && atExit());
                }
                play.Press(pad, PadButton::B);
            }
            EXPECT_TRUE(play.RunUntil([&] { return !isOpen(); }, 1)) << escape;
            play.Run(0.5f);
        }
    }
}

static Ref<UI_Equipment> OpenGear(Play& play) {
    if (!BeginAboard(play)) return nullptr;
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 100);
    UI_Equipment::Open();
    play.Run(0.5f);
    return play.FindA<UI_Equipment>();
}

// By keys or gamepad the first press opens the question, and the second answers it.
TEST(Focus, ADoublePressLosesNothing) {
    const std::vector<std::pair<std::string, std::function<void(Play&)>>> questions{
        {"to quit", [](Play& play) { OpenMap(play), play.Press(Key::Escape); }},
        {"to tear down a room", [](Play&) {
            MyShip_Manager& ship = *MyShip_Manager::instance;
            SelectRoom(ship.SO_ShipRooms->AllRoomsStatku.back());
            ship.BtnDestroyOnClick();
        }},
        {"to begin anew", [](Play& play) {
            Scenes::Load("Scenes/OldSettings", LoadMode::OnTop);
            play.Run(0.5f);
            Setings_UI::instance->BtnResetAllData();
        }},
    };
    for (const auto& [what, ask] : questions) for (const bool mouse : {false, true}) {
        SCOPED_TRACE(what + (mouse ? " mouse" : ""));
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        play.Press(Key::Down);   // keys are in use
        ask(play);
        ASSERT_TRUE(play.RunUntil([] { return WindowTwoBtn_UI::instance.Alive(); }, 1));
        play.Run(0.2f);
        if (mouse) {   // a nudge: the next press shows where he is
            Input::PointerMovedTo({500, 320});
            play.Run(0.1f);
            play.Press(Key::Enter);
        }
        EXPECT_TRUE(WindowTwoBtn_UI::instance->BtnLeft->_button->IsSelected());
    }
}

// From a thing in the gear window it is one step down to its price, and "Close" stays where it is.
TEST(Focus, GearIsBoughtWithoutDetours) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    const Ref<Object> close = play.Find("Equipment/Panel/Buttons/Close");
    const Vector3 place = close->Position();
    window->shelf->PodsrontyList[0]->Kontener->object->GetBelow<Button>()->Select();
    play.Run(0.1f);
    play.Press(Key::Down);
    EXPECT_EQ(Selected(), window->Btn_Buy->object);
    play.Press(Key::Enter);
    play.Run(0.2f);
    EXPECT_LT(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins), 100);
    EXPECT_EQ(close->Position(), place);
    EXPECT_TRUE(Selected());
}

// Neither a press too many nor one to the side puts away what he has just bought: both lead on to the trip.
TEST(Focus, GearThatIsBoughtStaysOnTheWayToTheTrip) {
    for (auto [left, former] : {std::pair{0, false}, {100, false}, {0, true}, {100, true}}) {   // can't, and can pay for more; another gun makes room
        SCOPED_TRACE(std::to_string(left) + (former ? " former" : ""));
        Play play;
        Controller& pad = Controllers::Connect("pad", "Pad");
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        ASSERT_TRUE(OpenMap(play));
        MyResources& purse = *MojeZasoby::instance->myResources;
        purse.SetItems(Zasoby::Coins, 100);
        SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
        if (former) gear.Buy(*gear.GetEquipmentItem("Launcher"));
        const Ref<SO_Equipment_Item> rifle = gear.GetEquipmentItem("Rifle");
        purse.SetItems(Zasoby::Coins, rifle->CenaZaPaczke + left);
        UI_Equipment::Open();
        play.Run(0.5f);
        const Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
        ASSERT_TRUE(window && window->start->Active());
        play.Press(pad, PadButton::Up);   // it is in use
        window->shelf->PodsrontyList[0]->Kontener->object->GetBelow<Button>()->Select();
        play.Run(0.1f);
        play.Picture("gear-selected");
        for (int i = 0; i < 3; ++i) {   // to the price, once too often, and bought
            EXPECT_FALSE(rifle->CzyEqipowany());
            play.Press(pad, PadButton::A);
            play.Run(i == 0 ? 0.2f : 0.5f);
        }
        play.Picture(std::string("gear-bought") + (left ? "-rich" : "") + (former ? "-former" : ""));
        EXPECT_TRUE(rifle->CzyEqipowany() && window->Btn_Equip->object->Active());
        if (left) play.Press(pad, PadButton::Right);
        EXPECT_EQ(Selected(), window->start);
    }
}

// Whoever presses on and on where nothing can be done stays there, also when he touched the mouse meanwhile.
TEST(Focus, NoPressTooManyInTheGearTakesOff) {
    enum class At { CantPay, LastCoin, NoShotsLeft };
    for (const At at : {At::CantPay, At::LastCoin, At::NoShotsLeft}) for (const bool mouse : {false, true}) {
        SCOPED_TRACE(std::to_string(static_cast<int>(at)) + (mouse ? " mouse" : ""));
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
        SO_Equipment_Item& rifle = *gear.GetEquipmentItem("Rifle");
        MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, at == At::LastCoin ? rifle.CenaZaPaczke : 0);
        if (at == At::NoShotsLeft) gear.EquipItem(rifle);
        ASSERT_TRUE(OpenMap(play));
        UI_Equipment::Open();
        play.Run(0.5f);
        const Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
        ASSERT_TRUE(window && window->start->Active());
        play.Press(Key::Down);   // keys are in use
        window->shelf->PodsrontyList[0]->Kontener->object->GetBelow<Button>()->Select();
        play.Run(0.5f);
        if (at == At::NoShotsLeft) window->OnClick(&rifle), window->Btn_Equip->Select();
        if (at == At::LastCoin) window->Btn_Buy->Select();
        if (mouse) Input::PointerMovedTo({500, 320});
        play.Run(0.1f);
        for (int i = 0; i < (at == At::LastCoin ? 3 : 5); ++i) {
            play.Press(Key::Enter);
            play.Run(0.1f);
        }
        play.Run(1);
        EXPECT_EQ(rifle.CzyEqipowany(), at == At::LastCoin);
        EXPECT_TRUE(play.IsOpen("UI_Equipment"));
    }
}

// Also from the shelf: the button that took it would put it away again.
TEST(Focus, GearThatIsTakenStaysTaken) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    const Ref<SO_Equipment_Item> rifle = window->soCharacterEquipment->GetEquipmentItem("Rifle");
    rifle->Dodaj(5);
    window->OnClick(rifle);
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Press(pad, PadButton::Down);   // it is in use
    window->Btn_Equip->Select();
    play.Press(pad, PadButton::A);
    play.Run(0.2f);
    EXPECT_TRUE(rifle->CzyEqipowany());
    EXPECT_EQ(Selected(), window->close->object) << "aboard nothing leads to a trip";
}

// Not at the next thing that he wears, which he would buy more of.
TEST(Focus, PuttingAwayWhatIsUsedUpLeadsToItsEmptySlot) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 0);
    for (const char* gadget : {"Sentry", "Bombs"}) window->soCharacterEquipment->EquipItem(*window->soCharacterEquipment->GetEquipmentItem(gadget));
    window->OnClick(window->soCharacterEquipment->GetEquipmentItem("Bombs"));
    window->Btn_Equip->Select();
    play.Press(Key::Enter);
    play.Run(0.2f);
    ASSERT_TRUE(Selected());
    const Ref<Btn_Equipowalny> slot = Selected()->Get<Btn_Equipowalny>();
    EXPECT_TRUE(slot && slot->kind == TypEkwipunku::Gadzets && !slot->SO_CzymJestem);
}

TEST(Focus, EmptySlotsOfTheGearTellWhatBelongsThere) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    play.Press(Key::Up);   // keys are in use
    EXPECT_FALSE(Selected()->IsBelow(*window->slots->object)) << "the shelf lies between";
    window->slots->object->Child(0)->Get<Button>()->Select();
    std::set<std::string> told;
    for (int i = 0; i < 4; ++i) {
        play.Run(0.1f);
        told.insert(window->uiDetails->TextTitile->Text());
        play.Press(Key::Right);
    }
    EXPECT_EQ(told.size(), 4u) << "a gun, and places for another, a perk and a gadget";
    for (int i = 0; i < 4; ++i) play.Press(Key::Left);
    play.Run(0.1f);
    EXPECT_TRUE(told.contains(window->uiDetails->TextTitile->Text()));
    EXPECT_TRUE(window->uiDetails->stats->Active());
}

// Arrows would choose another thing on the way to that button.
TEST(Focus, GearOfTheUpperRowIsPutAwayByGamepad) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    Controller& pad = Controllers::Connect("pad", "Pad");
    SO_CharacterEquipment& gear = *window->soCharacterEquipment;
    for (const char* one : {"Drone", "Hen", "Escort"}) {   // no place is left for a better one
        MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 1000);
        gear.Buy(*gear.GetEquipmentItem(one));
    }
    play.Press(pad, PadButton::Up);   // it is in use
    for (const char* one : {"Drone", "Hen", "Escort"}) {
        const Ref<SO_Equipment_Item> worn = gear.GetEquipmentItem(one);
        window->OnClick(worn);
        const std::vector<Ref<Btn_Equipowalny>> tiles = FindAll<Btn_Equipowalny>();
        (*std::ranges::find(tiles, worn, &Btn_Equipowalny::SO_CzymJestem))->object->Get<Button>()->Select();
        for (int press = 0; press < 3; ++press) {   // to the button, once too often, and put away
            EXPECT_TRUE(worn->CzyEqipowany()) << one;
            play.Press(pad, PadButton::A);
            play.Run(press == 0 ? 0.1f : 0.5f);
        }
        EXPECT_FALSE(worn->CzyEqipowany()) << one;
    }
}

// Between the upper row and the price lie other things: a press leads there from where he is.
TEST(Focus, GearOfTheUpperRowCanBeBoughtByKeys) {
    Play play;
    const Ref<UI_Equipment> window = OpenGear(play);
    ASSERT_TRUE(window);
    window->shelf->MoveToIndex(2);
    play.Run(0.5f);
    const Ref<Btn_Equipowalny> first = window->shelf->PodsrontyList[2]->Kontener->object->GetBelow<Btn_Equipowalny>();
    const Ref<SO_Equipment_Item> wanted = first->SO_CzymJestem;
    play.Press(Key::Down);   // keys are in use
    first->object->Get<Button>()->Select();
    play.Run(0.1f);
    play.Press(Key::Enter);
    play.Run(0.1f);
    EXPECT_EQ(Selected(), window->Btn_Buy->object);
    play.Run(0.4f);
    play.Press(Key::Enter);
    play.Run(0.2f);
    EXPECT_EQ(wanted->Ile(), 1);
}

// An upright screen shows one room at a time: the first press is for the button below it, not for an arrow beside it.
TEST(Focus, AnUprightBuildMenuBeginsAtItsButton) {
    Play play("", {.width = 720, .height = 1560});
    ASSERT_TRUE(BeginAboard(play));
    play.Press(Controllers::Connect("pad", "Pad"), PadButton::LeftStick);
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    ASSERT_TRUE(Selected());
    EXPECT_EQ(Selected(), play.Find("Build/Safe/Carousel/Build"));
}

// Over the game A presses the map's button, at once and also when he had keys in hand before; not when it closed a window.
TEST(Focus, AGamepadOpensTheMapAboard) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Device device(With::Gamepad);
    SettingsDialogController::Show();
    play.Run(0.5f);
    SettingsDialogController::Close();
    play.Run(0.2f);
    device.Strike(Key::Enter);
    play.Run(1);
    EXPECT_FALSE(UI_Space::instance);
    play.Press(Key::A);
    device.Strike(Key::Enter);
    EXPECT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 5));
}

// Of the buttons without a letter of their own, the selected one says that A presses it.
TEST(Focus, AGamepadsLettersStandOnTheMap) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Gamepad");
    ASSERT_TRUE(BeginAboard(play));
    play.Press(pad, PadButton::X);   // it steers from now on
    play.Run(0.5f);
    ASSERT_TRUE(OpenMap(play));
    play.Run(2);
    const Ref<Object> fly = play.Find("Screen/Safe/Fly"), gear = fly->FindChild("Gear");
    for (bool atGear : {false, true}) {
        if (atGear) EventSystem::Current()->Select(gear);
        play.Run(0.2f);
        EXPECT_EQ(fly->FindChild("Press/Cap")->Active(), !atGear);
        EXPECT_TRUE(gear->FindChild("Key/Cap")->Active());
    }
    EXPECT_TRUE(play.Find("Screen/Safe/Back/Key/Cap")->Active());
}
