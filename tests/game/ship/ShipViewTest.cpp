#include <gtest/gtest.h>

#include <algorithm>

#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interaction/Boards.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "tests/support/Way.h"

// The captain steps back: the whole ship is seen, a tap selects a room, the bar tells about it.
TEST(ShipView, SelectsRooms) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(2.5f);
    play.Picture("first-words");
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.Click_Btn_SterujStatkiem();
    play.Run(1.5f);
    play.Picture("ship-view");

    Vector3 garden = play.Find("KomoraRozkwitu/Boundary")->Position();
    play.Click(Camera::Main()->WorldToScreen(garden).XY());
    play.Run(0.5f);
    ASSERT_TRUE(ship.ZaznaczonyRoom);
    EXPECT_EQ(ship.ZaznaczonyRoom->object->name, "KomoraRozkwitu");
    play.Picture("room-selected");
    ship.BtnBottomClicked();
    play.Run(0.5f);
    EXPECT_TRUE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    play.Picture("room-card");
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(ship.ZaznaczonyRoom);
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    play.Picture("captain-again");
}

// Whoever looks at his gear meanwhile goes on where he was: at the ship, or at the choice of a room's place.
TEST(ShipView, ThePressThatClosesAWindowDoesNothingElse) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    for (const bool places : {false, true}) {
        places ? ship.ProbujBudowac("KorytarzPoziomy") : ship.Click_Btn_SterujStatkiem();
        play.Run(1);
        const MyShip_Manager::StanInterfacu before = ship.ObecnyStanInterfacu();
        HudButtons::instance->Equipment();
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 2));
        play.Run(0.5f);
        play.Press(Key::Escape);
        play.Run(1);
        EXPECT_FALSE(play.IsOpen("UI_Equipment"));
        EXPECT_EQ(ship.ObecnyStanInterfacu(), before);
    }
}

// He stands at one board and taps on another one just as the first one opens: his own view comes back behind the window.
TEST(ShipView, StaysAwayWhileAWindowOpens) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.TeamObjButton->Get<LoadScenOnInput>()->OnClick(0);
    ship.UpgradeObjButton->Get<TablicaUpgradeStatku>()->OnClick(0);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 3));
    play.Run(1);
    play.Press(Key::Escape);
    ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("Team_UI"); }, 3));
    for (const char* room : {"Sypialnia", "Magazyn"}) {
        Captain()->Get<Body>()->SetPosition(play.Find(room)->Get<Room>()->GetBounds().center.XY());
        play.Run(2);
        EXPECT_LT(std::abs(Camera::Main()->object->Position().x - Captain()->Position().x), 4) << room;
    }
}

// He presses the map's button just as a board opens: Escape wouldn't close that window, and the map would lie over the ship.
TEST(ShipView, TheMapStaysAwayWhileAWindowOpens) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.BudowaObjButton->Get<LoadScenOnInput>()->OnClick(0);
    HudButtons::instance->Map();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Budowanie_UI_"); }, 3));
    play.Run(1);
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
    EXPECT_TRUE(ship.CaptainWalks());
}

// Who takes up a gamepad while he looks at the ship can select rooms with it.
TEST(ShipView, ObeysAGamepadThatIsTakenUp) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ASSERT_TRUE(UseBoard(play, ship.UpgradeObjButton));
    EXPECT_FALSE(ship.SelectRoomWithJoystick->Active());
    play.Press(pad, PadButton::RightShoulder);
    EXPECT_TRUE(play.RunUntil([&] { return ship.ZaznaczonyRoom.Alive(); }, 2));
    // Whoever opens it with one reads what it is for, and then chooses.
    ship.Click_Btn_SterujLudkiem();
    play.Run(1);
    ship.UpgradeObjButton->Get<TablicaUpgradeStatku>()->OnClick(0);
    play.Run(2);
    EXPECT_FALSE(ship.ZaznaczonyRoom);
    EXPECT_EQ(LastTold(), Language::Text("Board/Ship"));
    play.Picture("ship-view-gamepad");
    Controllers::AxisMoved(pad, PadAxis::LeftX, 1);
    play.Run(0.5f);
    Controllers::AxisMoved(pad, PadAxis::LeftX, 0);
    EXPECT_TRUE(play.RunUntil([&] { return ship.ZaznaczonyRoom.Alive(); }, 2));
    EXPECT_FALSE(MagaerKomunikatow::instance->Shown());
    // The stick leads across the whole ship in a moment, the cross from room to room, and no farther than the last one.
    Controllers::AxisMoved(pad, PadAxis::LeftX, 1);
    EXPECT_TRUE(play.RunUntil([&] { return ship.ZaznaczonyRoom->object->name == "Kokpit"; }, 2));
    Controllers::AxisMoved(pad, PadAxis::LeftX, 0);
    play.Run(1);
    for (const auto& [way, room] : {std::pair(PadButton::Left, "Kuchnia"), {PadButton::Left, "Jadalnia"}, {PadButton::Up, "KomoraRozkwitu"}, {PadButton::Up, "KomoraRozkwitu"}, {PadButton::Right, "Sypialnia"}}) {
        play.Press(pad, way);
        play.Run(0.3f);
        EXPECT_EQ(ship.ZaznaczonyRoom->object->name, room);
    }
    play.Press(pad, PadButton::A);
    play.Run(0.5f);
    EXPECT_TRUE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    play.Press(pad, PadButton::B);
    play.Run(0.5f);
    RestInTheHangar();
    play.Press(pad, PadButton::LeftShoulder);
    play.Run(1);
    EXPECT_NEAR(Camera::Main()->object->Position().x, ship.SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Kokpit)->Get<Room>()->GetBounds().center.x, 1) << "he sees where the captain goes";
}

// Wherever he stands aboard, the view shows his whole deck, and none of it lies behind the counters.
TEST(ShipView, ShowsWholeDecks) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const float counters = 0.08f;   // of the height
    for (const char* name : {"Magazyn", "Kokpit", "KomoraRozkwitu"}) {
        const Bounds room = play.Find(name)->Get<Room>()->GetBounds();
        captain->Get<Body>()->SetPosition(room.center.XY());
        play.Run(2);
        const Ref<Camera> camera = Camera::Main();
        EXPECT_GT(camera->WorldToViewport(room.Min()).y, 0) << name;
        EXPECT_LT(camera->WorldToViewport(room.Max()).y, 1 - counters) << name;
        play.Picture(std::string("decks-") + name);
    }
}

// On a phone held flat the joystick rests beside the lowest deck and the airlock, and a selected room's button below it.
TEST(ShipView, LeavesRoomForWhatIsTouched) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    MyShip_Spamer& builder = *MyShip_Manager::instance->MyShipSpamer;
    for (bool built : {true, false}) {
        if (!built) ASSERT_TRUE(builder.UsunPokoj(play.Find("ShipExit")->Get<Room>(), true));
        play.Run(3);
        ASSERT_EQ(builder.ExitRoomZesp.Alive(), !built);
        const Ref<Room> airlock = built ? play.Find("ShipExit")->Get<Room>() : builder.ExitRoomZesp;
        EXPECT_LT(RectTransform::Of(*play.Find("VirtualJoystick/Joystick/Background"))->WorldRect().Max().x, Camera::Main()->WorldToScreen(airlock->GetBounds().Min()).x);
        play.Picture(built ? "airlock-built" : "airlock-of-its-own");
    }

    MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.Click_Btn_SterujStatkiem();
    play.Run(1);
    const Ref<Room> hangar = play.Find("Hangar")->Get<Room>();
    SelectRoom(hangar);
    play.Run(1);
    EXPECT_LT(RectTransform::Of(*play.Find("Bottom bar/Buttons/Main"))->WorldRect().Max().y, Camera::Main()->WorldToScreen(hangar->GetBounds().Min()).y);
}

// On an upright phone the joystick rests below the lowest rooms, however many decks there are.
TEST(ShipView, KeepsTheLowestRoomsAboveTheJoystick) {
    for (const char* which : {"Ship/StartTutorial", "Ship/Thirty"}) {
        Play play("", UprightPhone());
        LegalConsentService::AcceptCurrentTerms();
        StartLaterGame(which);
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(1);
        const auto& rooms = MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku;
        const Bounds lowest = (*std::ranges::min_element(rooms, {}, [](const Ref<Room>& room) { return room->GetBounds().Min().y; }))->GetBounds();
        Captain()->Get<Body>()->SetPosition(lowest.center.XY());
        play.Run(2);
        play.Picture(std::string("lowest-deck-") + (which + 5));
        EXPECT_GT(Camera::Main()->WorldToScreen(lowest.Min()).y, RectTransform::Of(*play.Find("VirtualJoystick/Joystick/Background"))->WorldRect().Max().y - 5) << which;
    }
}

// A gun can be raised as long as anything of it gets better, not only its first figure.
TEST(ShipView, AGunRisesToItsTop) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 100000);
    SelectRoom(play.Find("Dzialko")->Get<Room>());
    ship.BtnBottomClicked();
    OknoUpgrade& card = *UI_OknoRoom::instance->OknoUpgradeSkr;
    int levels = 0;
    for (; card.BtnUpgrade->object->Active() && levels < 100; ++levels) {
        const int coins = ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins);
        card.Upgrade();
        ASSERT_LT(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), coins) << "level " << levels;
    }
    EXPECT_GT(levels, 5);
}

// The card fits the screen also once he has turned his phone. The store comes up for whoever can't pay an upgrade; the key that
// closes it leaves the card below it open.
TEST(ShipView, ACardStaysWhileThePhoneTurnsAndTheStoreCloses) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    SelectRoom(play.Find("Dzialko")->Get<Room>());
    ship.BtnBottomClicked();
    play.Run(0.5f);
    HoldUpright();
    play.Run(0.5f);
    play.Picture("turned-room-card");
    EXPECT_LT(RectTransform::Of(*UI_OknoRoom::instance->OknoUpgradeSkr->BtnExitObj)->WorldRect().Max().x, 720);
    UI_OknoRoom::instance->OknoUpgradeSkr->Upgrade();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("NeedMoney_UI"); }, 3));
    play.Run(0.3f);
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("NeedMoney_UI"));
    EXPECT_TRUE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(UI_OknoRoom::instance->CzyWlaczoneOkno());
}

// Burning rooms and broken walls: the bar offers to put out and to repair, for water and ore.
TEST(ShipView, PaysForRepairsAndFoam) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Water, 7);
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 3);
    auto room = [&](const char* name) { return play.Find(name)->Get<RoomHazards>(); };
    ASSERT_TRUE(room("Kuchnia")->Ignite(2));
    ASSERT_TRUE(room("KomoraRozkwitu")->Ignite(2));
    for (const char* name : {"Magazyn", "Generator"}) play.Find(name)->Get<Room_DestrManager>()->RozwalRandomSciany(1);
    play.Run(1);
    ship.Click_Btn_SterujStatkiem();
    play.Run(1);
    play.Picture("ship-service");

    play.Find("Bottom bar/Buttons/Extinguish")->Get<Button>()->clicked.Raise();
    EXPECT_TRUE(ship.BurningShipRooms().empty());
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Water), 2);
    ship.RoomClicked(play.Find("Dzialko")->Get<Room>());
    EXPECT_TRUE(ship.TextLevelUpgrade->object->Active());
    ship.RoomClicked(room("Magazyn")->object->Get<Room>());
    EXPECT_FALSE(ship.TextLevelUpgrade->object->Active()) << "it is the gun's level";
    play.Run(0.5f);
    play.Picture("room-repair");
    ship.WylaczZaznaczonyRoom();
    stock.PobierzZasoby(Zasoby::Ruda, 3);
    ship.RoomClicked(room("Magazyn")->object->Get<Room>());
    play.Run(0.5f);
    EXPECT_TRUE(play.Find("Bottom bar/Buttons/Too expensive")->Active());
    play.Picture("room-repair-too-expensive");
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 3);
    ship.BtnFixClicked();
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 2);
    ship.WylaczZaznaczonyRoom();
    play.Run(0.3f);
    ship.BtnFixAllClicked();
    play.Run(0.5f);
    play.Picture("repair-question");
    play.Press(Key::Enter);
    play.Run(0.5f);
    EXPECT_EQ(ship.KosztNaprawyCalegoStatku(), 0);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 1);
}

// An arrow leads to the board of this view, whoever has or hasn't learnt what it is for, as long as it would help.
TEST(ShipView, CallsWhenMuchBurns) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> board = MyShip_Manager::instance->UpgradeObjButton;
    board->SetActive(false);
    const Ref<RoomHazards> kitchen = play.Find("Kuchnia")->Get<RoomHazards>();
    for (int cell = 0; cell < kitchen->Layout.CellCount(); ++cell) kitchen->Ignite(cell);
    play.Run(2);
    EXPECT_FALSE(board->Active()) << "no water";
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 5);
    play.Run(2);
    EXPECT_TRUE(board->Active() && PointerManager::instance->IsThisTargetOnTheList(board));
    play.Picture("ship-view-calls");
    ASSERT_TRUE(UseBoard(play, board));
    EXPECT_FALSE(Hints::Tells("Board/Ship")) << "he has other cares than upgrades";
    play.Press(Key::Enter);
    play.Run(1.5f);
    EXPECT_FALSE(kitchen->HasFire());
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(board));
}

TEST(ShipView, OffersFoamWhenNothingIsBroken) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> board = MyShip_Manager::instance->UpgradeObjButton;
    board->SetActive(false);   // he hasn't learnt yet what it is for
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 5);
    play.Run(1);
    ASSERT_TRUE(play.Find("Kuchnia")->Get<RoomHazards>()->Ignite(2));
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("ShipEvents/Fire/How"); }, 5));
    EXPECT_TRUE(play.RunUntil([&] { return board->Active(); }, 1.5f)) << "he reads of it";
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    play.Run(0.5f);
    EXPECT_TRUE(play.Find("Bottom bar/Buttons/Extinguish")->Active());
    EXPECT_FALSE(play.Find("Bottom bar/Buttons/Main")->Active());
}
