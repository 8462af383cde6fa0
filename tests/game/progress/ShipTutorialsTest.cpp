/*
 * Plays the lessons aboard the ship: upgrading the gun, training the crew and mending walls, with
 * the boards that appear and open for them. Most tests go aboard, mark a lesson as not done,
 * provide what it costs and start it, through SprawdzCzyWlaczycTutorial or by adding its mission
 * directly. Then they let time run, act as the player would and watch the arrow, the hand, the
 * words and the view. A lesson that is learnt leaves its Done flag set; one that breaks off leaves
 * MissionsToComplete empty and the flag unset, so that it can come again.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/Actions.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/interaction/InteractionController.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/hub/StatusCheck.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/windows/Team_UI.h"
#include "tests/support/Way.h"

using Sees = MyShip_Manager::StanInterfacu;

// Raises the click on the button itself, without a touch or a key. It therefore says nothing about
// whether the player could reach the button; tests that care check its rectangle or its selection.
static void Press(const Ref<Object>& button) { button->Get<Button>()->clicked.Raise(); }

// Looks for the hand under either of its two names below the button. The hand over a room in the
// ship's view is another object, "World hand(Clone)", and is looked up separately.
static bool HandOn(const Ref<Object>& button) { return button->FindChild("PointingHand(Clone)") || button->FindChild("PointingHand"); }

// From the second area on, with fifty coins: first the gun, then the crew. The boards appear with what they are for.
TEST(ShipTutorials, LeadToTheGunAndThenToTheCrew) {
    // The purse pays for exactly one upgrade and one training: 60 - 10 = 50, and 50 - 50 = 0. A
    // second purchase of either kind would show in the sums below.
    constexpr int Purse = 60, Gun = 10, Training = 50;   // coins
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const MissionsManager& missions = *MissionsManager::instance;
    // Both lessons have to be open and both boards hidden, so that a board seen later was brought
    // by its lesson.
    store.SaveBool(Tu_UpgradeStatku::Done, false);
    store.SaveBool(Tut_TeemUI::Done, false);
    ship.UpgradeObjButton->SetActive(false);
    ship.TeamObjButton->SetActive(false);
    store.InstDataKlas->Level = 2;
    ship.SprawdzCzyWlaczycTutorial();
    EXPECT_TRUE(missions.MissionsToComplete.empty());   // nothing to pay with
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, Purse);
    // The same call as before, now with money. Both lessons are open, yet one mission is added:
    // the crew's has to wait until the gun's is done.
    ship.SprawdzCzyWlaczycTutorial();
    ASSERT_EQ(missions.MissionsToComplete.size(), 1u);
    play.Run(4);
    EXPECT_TRUE(ship.UpgradeObjButton->ActiveSelf()) << "the words speak of it";
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem) << "he may stand before it: first he reads what it is for";
    play.Picture("tutorial-words");
    play.Run(2.5f);
    play.Picture("tutorial-board");
    EXPECT_TRUE(ship.UpgradeObjButton->ActiveSelf());
    play.Run(2.5f);

    // Goes straight to the ship's view instead of walking him to the board; the lesson must pick
    // up from there.
    ship.Click_Btn_SterujStatkiem();
    play.Run(1);
    const Ref<Room> gun = ship.SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Dzialko)->Get<Room>();
    EXPECT_TRUE(gun->object->FindChild("World hand(Clone)"));
    play.Picture("tutorial-room");
    const Ref<Object> bottom = BottomButtonManager::instance->Btn->object;
    // A click on a room selects it and a second click lets it go. The hand on the bottom button
    // follows: there after the first, gone after the second, back after the third.
    ship.RoomClicked(gun);
    play.Run(0.5f);
    EXPECT_TRUE(HandOn(bottom));
    ship.RoomClicked(gun);   // he looks elsewhere
    play.Run(0.1f);
    EXPECT_FALSE(HandOn(bottom));
    ship.RoomClicked(gun);
    play.Run(0.5f);
    EXPECT_TRUE(HandOn(bottom));
    EXPECT_GT(play.Find("PointingHand(Clone)/Look")->Get<RectTransform>()->WorldRect().y, 0);
    play.Picture("tutorial-button");
    Press(bottom);
    play.Run(0.5f);
    const OknoUpgrade& card = *UI_OknoRoom::instance->OknoUpgradeSkr;
    EXPECT_TRUE(HandOn(card.BtnUpgrade->object));
    play.Picture("tutorial-upgrade");
    Press(card.BtnUpgrade->object);
    play.Run(1);
    ASSERT_TRUE(card.object->Active());
    EXPECT_TRUE(card.BtnExitObj->Get<Button>()->IsSelected()) << "or his next press would buy one more level";
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), Purse - Gun);
    play.Picture("tutorial-upgraded");
    UI_OknoRoom::instance->ZamknijWlaczoneOkno();
    // With the joystick the button that leads back shows a key cap, and the hand points at the
    // same button. The two pictures must not overlap, or the cap could not be read.
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::PhysicJoystickV2);
    play.Run(0.5f);
    const Ref<Object> key = ship.Btn_SterujLudkiem->FindChild("Key/Cap"), hand = ship.Btn_SterujLudkiem->FindChild("PointingHand(Clone)/Look");
    ASSERT_TRUE(key && key->Active());
    ASSERT_TRUE(hand);
    EXPECT_FALSE(key->Get<RectTransform>()->WorldRect().Overlaps(hand->Get<RectTransform>()->WorldRect())) << "it says what to press";
    play.Picture("tutorial-back");
    // Back to the keyboard before he goes on, so that the crew's half runs with the same controls
    // as the beginning.
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::KeyboardMouseV2);
    ship.Click_Btn_SterujLudkiem();
    play.Run(0.5f);
    EXPECT_TRUE(store.LoadBool(Tu_UpgradeStatku::Done));
    EXPECT_TRUE(missions.MissionsToComplete.empty());

    // The gun's flag is set by now, so the same call goes on to the crew.
    ship.SprawdzCzyWlaczycTutorial();
    play.Run(6);
    EXPECT_TRUE(ship.TeamObjButton->ActiveSelf());
    ASSERT_TRUE(UseBoard(play, ship.TeamObjButton));
    ASSERT_TRUE(play.RunUntil([] { return Team_UI::instance && !Team_UI::instance->Zespamowane.empty(); }, 5));
    play.Run(0.1f);
    // One and the same card must have both the hand and the selection. A tenth of a second after
    // the cards exist is early enough to show that the window opens on it.
    EXPECT_TRUE(std::ranges::any_of(Team_UI::instance->Zespamowane, [](const Ref<CrewProfileCard>& card) { return HandOn(card->BtnBuyUpgrade->object) && card->BtnBuyUpgrade->_button->IsSelected(); })) << "from the start";
    play.Run(2);
    play.Picture("tutorial-crew");
    for (const Ref<CrewProfileCard>& member : Team_UI::instance->Zespamowane) {
        // The captain has a card of his own, which is passed over here: the lesson points at one
        // of the crew. The loop ends after the first press because the remaining 50 coins pay for
        // one training.
        if (member->JestemPlayerem || !HandOn(member->BtnBuyUpgrade->object)) continue;
        Press(member->BtnBuyUpgrade->object);
        break;
    }
    play.Run(1);
    Team_UI::instance->BtnExit();
    play.Run(1);
    EXPECT_TRUE(store.LoadBool(Tut_TeemUI::Done));
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), Purse - Gun - Training);
    // Level 1 shows that the gun was upgraded once and that the crew's half did not touch it.
    EXPECT_EQ(ship.SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Dzialko)->GetBelow<ShipGuns::Dzialko>()->UpgradeLevel, 1);
}

// He stands at the board already and has read enough.
TEST(ShipTutorials, GoOnForWhoOpensTheBoardBeforeHeIsShownIt) {
    // The windows are laid out for an upright phone here. The terms are accepted before going
    // aboard.
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    DataCr::instance->SaveBool(Tu_UpgradeStatku::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 500);
    ship.SprawdzCzyWlaczycTutorial();
    // Waits for the words about the gun, not just for the mission: the point is that he acts while
    // they are being told.
    ASSERT_TRUE(play.RunUntil([] { return Hints::Tells("GunCanImprove"); }, 12));
    play.Run(0.5f);
    const Ref<Room> gun = play.Find("Dzialko")->Get<Room>();
    // Selects the room without waiting to be led to the board. The hand has to skip the steps he
    // has taken already and go to the bottom button.
    SelectRoom(gun);
    play.Run(1);
    const Ref<Object> bottom = BottomButtonManager::instance->Btn->object;
    EXPECT_TRUE(HandOn(bottom));
    play.Picture("tutorial-early");
    // A trip comes between: then he does it before he is told again.
    ship.Click_Btn_SterujLudkiem();
    // Cancelling takes the lesson away in the middle. It is started again below, and the room is
    // selected at once, before the words can come a second time.
    MissionsManager::instance->CancelWybranaMisja(MissionsManager::instance->Tu_UpgradeStatku_.get());
    play.Run(1);
    ship.SprawdzCzyWlaczycTutorial();
    SelectRoom(gun);
    ASSERT_TRUE(play.RunUntil([&] { return HandOn(bottom); }, 3));
    Press(bottom);
    play.Run(0.5f);
    // The lesson is cancelled once more while the card is open. The flag is read right after the
    // press, with no time run in between, so the purchase itself has to count and not a mission
    // that watches it.
    MissionsManager::instance->CancelWybranaMisja(MissionsManager::instance->Tu_UpgradeStatku_.get());
    Press(UI_OknoRoom::instance->OknoUpgradeSkr->BtnUpgrade->object);
    EXPECT_TRUE(DataCr::instance->LoadBool(Tu_UpgradeStatku::Done)) << "he knows it now";
}

// The board appears behind him: he need not step aside first, and has read what it is for before it opens.
TEST(ShipTutorials, OpenTheBoardForWhoStandsThere) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const Ref<Object>& board = ship.UpgradeObjButton;
    board->SetActive(false);
    DataCr::instance->SaveBool(Tu_UpgradeStatku::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 100);
    ToCoNiose& arms = *Captain()->Get<ToCoNiose>();
    // He must have his hands full before the lesson starts. While he carries fuel the board stays
    // hidden, here for the whole seven seconds.
    arms.TakeZasoby(0, Zasoby::Fuel);
    ship.SprawdzCzyWlaczycTutorial();
    play.Run(7);
    EXPECT_FALSE(board->ActiveSelf()) << "he brings the shuttle its fuel";
    arms.UsuwamWszsytkoCoMam();
    // Puts him 2.4 below the board while it is still hidden, so that it appears where he already
    // stands. He is not moved again in this test.
    Captain()->Get<Body>()->SetPosition(board->Position().XY() + Vector2(0, -2.4f));
    ASSERT_TRUE(play.RunUntil([&] { return board->ActiveSelf(); }, 10));
    const InteractionController& hands = *InteractionController::instance;
    // The board has to become the chosen object by itself, with no key pressed.
    EXPECT_TRUE(play.RunUntil([&] { return hands.OnlyCircklePrel && hands.WybranyObiekt == board; }, 8));
    // Fails if the words about the gun are still being read when the board takes hold of him:
    // reading comes first, then the opening.
    EXPECT_FALSE(Hints::Tells("GunCanImprove") && MagaerKomunikatow::instance->IsBeingRead()) << "he reads what it is for";
    play.Run(0.2f);
    play.Picture("tutorial-stands-there");
    // Up to three more seconds for the view to change to the ship, still without a key.
    EXPECT_TRUE(play.RunUntil([&] { return ship.ObecnyStanInterfacu() == Sees::SterujStatkiem; }, 3));
    play.Run(3);
    play.Picture("tutorial-view");
}

// Who takes a step below it has read enough.
TEST(ShipTutorials, OpenTheBoardAtOnceForWhoMovesThere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    DataCr::instance->SaveBool(Tu_UpgradeStatku::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 100);
    ship.UpgradeObjButton->SetActive(false);
    // He is placed below the board while it is hidden, as in the test before; the difference is
    // the steps he takes later.
    Captain()->Get<Body>()->SetPosition(Below(ship.UpgradeObjButton));
    ship.SprawdzCzyWlaczycTutorial();
    ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(ship.UpgradeObjButton); }, 12));
    play.Run(0.5f);
    // A short step to one side and one of the same length back, so that he has moved and still
    // stands below the board.
    for (const Key way : {Key::A, Key::D}) {
        play.Hold(way);
        play.Run(0.1f);
        play.Release(way);
        play.Run(0.5f);
    }
    // Two seconds are the point of the test: one who stands still gets far longer above, because
    // he is given time to read.
    EXPECT_TRUE(play.RunUntil([&] { return ship.ObecnyStanInterfacu() == Sees::SterujStatkiem; }, 2));
}

// He is on his way for fuel: one thing after the other. And the view comes back to him as soon as he moves.
TEST(ShipTutorials, WaitForWhoFetchesFuelAndLetHimGoOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    RestInTheHangar();
    const PointerManager& pointers = *PointerManager::instance;
    const Ref<Object>& board = MyShip_Manager::instance->UpgradeObjButton;
    StatekPaliwo& tank = *StatekPaliwo::instance;
    // An empty tank gives him an errand first. The lesson is started once the hints lead him to
    // it, so the two really compete.
    tank.PobierzCalePaliwo();
    ASSERT_TRUE(play.RunUntil([] { return Hints::LeadsHim(); }, 5));
    DataCr::instance->SaveBool(Tu_UpgradeStatku::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 500);
    MyShip_Manager::instance->SprawdzCzyWlaczycTutorial();
    // RunUntil gives false when the time is up, so this passes after eight full seconds without an
    // arrow to the board.
    EXPECT_FALSE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(board); }, 8));
    // Adds exactly what is missing and has the readiness checked again; with that the errand is
    // over and the lesson may go on.
    tank.DodajEnergie(tank.IlePotrzebujeT());
    tank.SprawdzGotowosc();
    ASSERT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(board); }, 12));
    // Sideways distance between the camera and the captain. It grows when the view leaves him for
    // the board.
    const auto away = [] { return std::abs(Camera::Main()->object->Position().x - Captain()->Position().x); };
    // Measured before the view sets off. The camera need not be centred on him, so the checks
    // compare with this value plus 2 and not with zero.
    const float usual = away();
    ASSERT_TRUE(play.RunUntil([&] { return away() > usual + 2; }, 8)) << "he is shown the board";
    play.Hold(Key::A);
    play.Run(1.2f);
    // Read while the key is still held: moving alone must bring the view back, without waiting for
    // him to stop.
    EXPECT_LT(away(), usual + 2);
    play.Release(Key::A);
}

// Its lesson waits for a moment in which he rests. The board doesn't.
TEST(ShipTutorials, WhoeverNeverRestsHasTheBoardAllTheSame) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object>& board = MyShip_Manager::instance->UpgradeObjButton;
    board->SetActive(false);
    DataCr::instance->SaveBool(Tu_UpgradeStatku::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 100);
    // A full tank takes away the errand for fuel, which would hold the lesson back for another
    // reason.
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    // Thirty turns of half a second, to the right and to the left by turns, are at most 15
    // seconds. No time runs between a release and the next key, so he gets no rest. The loop ends
    // as soon as the board is there.
    for (int turn = 0; turn < 30 && !board->ActiveSelf(); ++turn) {
        const Key way = turn % 2 ? Key::A : Key::D;
        play.Hold(way);
        play.Run(0.5f);
        play.Release(way);
    }
    EXPECT_TRUE(board->ActiveSelf());
    // The board has come but no arrow points to it: its lesson is still waiting for him to rest.
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(board)) << "the view stays with him";
}

// Who has only looked is told again, not at once. The window opens on whom he is to train, also where one card fills it.
TEST(ShipTutorials, ComeAgainAfterAWindowThatIsClosedUnused) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    MissionsManager& missions = *MissionsManager::instance;
    DataCr::instance->SaveBool(Tut_TeemUI::Done, false);
    DataCr::instance->InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 100);
    // Added directly, so the test does not depend on which lesson would be chosen first.
    missions.AddMisionToComplete(missions.Tut_TeemUI_.get());
    play.Run(6);
    ASSERT_TRUE(play.RunUntil([] {
        // The condition also acts: until the window exists he is put back beside the board at each
        // check, so nothing can carry him off before it opens. Afterwards he is left alone.
        if (!Team_UI::instance) MyFunction::Shared()->Player->Get<Body>()->SetPosition(MyShip_Manager::instance->TeamObjButton->Position().XY() + Vector2(0.3f, -0.3f));
        return Team_UI::instance && !Team_UI::instance->Zespamowane.empty();
    }, 5));
    play.Run(1);
    play.Picture("tutorial-crew-upright");
    const auto& cards = Team_UI::instance->Zespamowane;
    const auto trained = std::ranges::find_if(cards, [](const Ref<CrewProfileCard>& card) { return HandOn(card->BtnBuyUpgrade->object); });
    // Must stop the test here, as the iterator is read in the next line and would be the end of
    // the list without a match.
    ASSERT_NE(trained, cards.end());
    const Rect button = (*trained)->BtnBuyUpgrade->object->Get<RectTransform>()->WorldRect();
    // A hand on a card outside the picture would help nobody. Both edges of the button have to lie
    // between 0 and 720, so the list must have been brought to this card.
    EXPECT_TRUE(button.x > 0 && button.Max().x < 720);
    Team_UI::instance->BtnExit();
    // Closing the window unused ends the lesson for now: it is still away after 20 seconds and has
    // to be back within 50 more.
    play.Run(20);
    EXPECT_TRUE(missions.MissionsToComplete.empty());
    EXPECT_TRUE(play.RunUntil([&] { return !missions.MissionsToComplete.empty(); }, 50));
    EXPECT_TRUE(play.log.empty());
}

// The same for the gun. He may not even open its card.
TEST(ShipTutorials, TheGunsLessonWaitsForWhoOnlyLooks) {
    // Once he just looks at the ship and goes back, once he opens the gun's card and closes it
    // without buying. Each round gets a Play of its own, so nothing carries over.
    for (const bool opensCard : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr& store = *DataCr::instance;
        MyShip_Manager& ship = *MyShip_Manager::instance;
        const MissionsManager& missions = *MissionsManager::instance;
        store.SaveBool(Tu_UpgradeStatku::Done, false);
        store.InstDataKlas->Level = 2;
        // Enough for the upgrade, which costs 10 in the first test: he leaves it because he wants
        // to, not for lack of money.
        ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 60);
        ship.SprawdzCzyWlaczycTutorial();
        ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(ship.UpgradeObjButton); }, 12));
        ship.Click_Btn_SterujStatkiem();
        play.Run(2);
        if (opensCard) {
            ship.RoomClicked(play.Find("Dzialko")->Get<Room>());
            play.Run(0.3f);
            Press(BottomButtonManager::instance->Btn->object);
            play.Run(0.5f);
            ASSERT_TRUE(HandOn(UI_OknoRoom::instance->OknoUpgradeSkr->BtnUpgrade->object));
            // Closes the card with the hand still on its button. Seeing the offer must not count
            // as having learnt it.
            UI_OknoRoom::instance->ZamknijWlaczoneOkno();
            play.Run(0.5f);
        }
        ship.Click_Btn_SterujLudkiem();
        play.Run(10);
        // The hand over the room belongs to the ship's view and has to go when he leaves it.
        EXPECT_FALSE(play.Find("Dzialko")->FindChild("World hand(Clone)")) << "who walks about needn't go there";
        EXPECT_FALSE(store.LoadBool(Tu_UpgradeStatku::Done));
        EXPECT_TRUE(missions.MissionsToComplete.empty()) << "not at once";
        // The lesson was away ten seconds after he left; within the next sixty it has to be added
        // again by itself.
        EXPECT_TRUE(play.RunUntil([&] { return missions.CzyTakaMisjaJestDodana(missions.Tu_UpgradeStatku_.get()); }, 60));
    }
}

// Gives the first card that is the captain's, or the first that is not, and null if there is none.
// The window has to be open and its cards filled before the call.
static Ref<CrewProfileCard> CardOf(bool captain) {
    const auto& cards = Team_UI::instance->Zespamowane;
    const auto found = std::ranges::find_if(cards, [&](const Ref<CrewProfileCard>& card) { return card->JestemPlayerem == captain; });
    return found == cards.end() ? nullptr : *found;
}

// He looked at the whole ship first, so the lesson has to begin again: meanwhile he opens the crew's board and trains himself.
TEST(ShipTutorials, TheCaptainsOwnTrainingCounts) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const MissionsManager& missions = *MissionsManager::instance;
    store.SaveBool(Tut_TeemUI::Done, false);
    store.InstDataKlas->Level = 2;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 160);
    ship.SprawdzCzyWlaczycTutorial();
    ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(ship.TeamObjButton); }, 12));
    // Looking at the whole ship breaks the crew's lesson off. The next line waits until the
    // mission is really gone, so that the training below happens between two lessons.
    ship.Click_Btn_SterujStatkiem();
    ASSERT_TRUE(play.RunUntil([&] { return missions.MissionsToComplete.empty(); }, 3));
    ship.Click_Btn_SterujLudkiem();
    ASSERT_TRUE(UseBoard(play, ship.TeamObjButton));
    ASSERT_TRUE(play.RunUntil([] { return Team_UI::instance && !Team_UI::instance->Zespamowane.empty(); }, 5));
    play.Run(2);
    Press(CardOf(true)->BtnBuyUpgrade->object);
    play.Run(1);
    // From 160 coins to less than 50: the captain's own training has cost more than 110, so the
    // purchase did go through.
    EXPECT_LT(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), 50);
    Team_UI::instance->BtnExit();
    // Time enough for the lesson to return if his own training did not count. The flag is set, and
    // neither a mission nor an arrow comes back.
    play.Run(8);
    EXPECT_TRUE(store.LoadBool(Tut_TeemUI::Done));
    EXPECT_TRUE(missions.MissionsToComplete.empty());
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(ship.TeamObjButton));
}

// The hand leads from room to room; whoever mends the whole ship at once knows it as well.
TEST(ShipTutorials, RepairsAreLearntOnce) {
    // Both ways to mend the ship, room by room and all at once, have to end in the same state.
    for (const bool atOnce : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        MyShip_Manager& ship = *MyShip_Manager::instance;
        const MissionsManager& missions = *MissionsManager::instance;
        DataCr::instance->SaveBool(Tut_NaprawStatek::Done, false);
        ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 5);
        // One wall in each of two rooms: two repairs for the way room by room, so that the hand
        // has somewhere to go after the first.
        for (const char* name : {"Magazyn", "Generator"}) play.Find(name)->Get<Room_DestrManager>()->RozwalRandomSciany(1);
        play.Run(1);
        // Has the game look again at what he can afford; the lesson must be there at once, with no
        // time run.
        Actions::SprawdzNaCoMnieStac.Raise();
        ASSERT_TRUE(missions.CzyTakaMisjaJestDodana(missions.Tut_NaprawStatek_.get()));
        EXPECT_TRUE(play.FindA<Check_IsShipHasHoles>()->Where().empty()) << "he is led to the cockpit";
        play.Run(6);
        ship.Click_Btn_SterujStatkiem();
        play.Run(1);
        if (atOnce) {
            ship.BtnFixAllClicked();
            play.Run(0.5f);
            // Mending everything takes two steps: the button and, half a second later, Enter.
            play.Press(Key::Enter);
        }
        for (int i = 0; i < 2 && !atOnce; ++i) {
            // Read anew in each round, and copied because a repair shortens the list: two rooms at
            // first, then one. The hand is expected over the first room in it.
            const std::vector<Ref<Room>> broken = ShipRooms_Manager::instance->PokojeKtoreMogeNaprawic;
            ASSERT_EQ(broken.size(), 2u - static_cast<size_t>(i));
            EXPECT_TRUE(broken.front()->object->FindChild("World hand(Clone)"));
            ship.RoomClicked(broken.front());
            play.Run(0.3f);
            EXPECT_TRUE(HandOn(BottomButtonManager::instance->Btn->object));
            Press(BottomButtonManager::instance->Btn->object);
            play.Run(0.3f);
        }
        play.Run(2);
        // No cost left means that no damage is left, whichever way was taken.
        EXPECT_EQ(ship.KosztNaprawyCalegoStatku(), 0);
        EXPECT_TRUE(DataCr::instance->LoadBool(Tut_NaprawStatek::Done)) << atOnce;
        EXPECT_TRUE(missions.MissionsToComplete.empty());
    }
}

// Neither a trip nor closing the game takes a board away that he was shown.
TEST(ShipTutorials, TheBoardStaysWhenTheLessonBreaksOff) {
    // Both games below share this folder, so the second finds what the first has saved.
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        // The inner block ends the first game before the second one starts.
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->SaveBool(Tut_TeemUI::Done, false);
        MyShip_Manager::instance->TeamObjButton->SetActive(false);
        MissionsManager::instance->AddMisionToComplete(MissionsManager::instance->Tut_TeemUI_.get());
        // The board has to be shown before saving, for it is the shown board that must outlast the
        // break.
        ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->TeamObjButton->ActiveSelf(); }, 12));
        DataCr::instance->SaveZmienne(true);
        play.Run(1);
    }
    Play play("", options);
    // Starts the saved slot by the game's own way instead of BeginAboard, so that the state comes
    // from the folder.
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance && MyShip_Manager::instance->TeamObjButton; }, 8));
    play.Run(1);
    // The lesson is still not done, so the board is not there as the reward of a finished one.
    EXPECT_FALSE(DataCr::instance->LoadBool(Tut_TeemUI::Done));
    EXPECT_TRUE(MyShip_Manager::instance->TeamObjButton->ActiveSelf());
}

// He stops there on his way.
TEST(ShipTutorials, TheBoardAboveHimOpensThoughAnArrowLeadsToAnother) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    DataCr::instance->SaveBool(Tut_TeemUI::Done, false);
    MissionsManager::instance->AddMisionToComplete(MissionsManager::instance->Tut_TeemUI_.get());
    ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(ship.TeamObjButton); }, 12));
    // The arrow leads to the crew's board, and he is put below the other one. That one has to
    // open, though it takes longer than without an errand elsewhere.
    Captain()->Get<Body>()->SetPosition(Below(ship.UpgradeObjButton));
    EXPECT_TRUE(play.RunUntil([&] { return ship.ObecnyStanInterfacu() == Sees::SterujStatkiem; }, 12));
    // The ship's view alone would not show which board it was: the crew's window must not exist.
    EXPECT_FALSE(Team_UI::instance);
}

// He stands there because he wants to fly: neither the view nor the words hold him up. Whoever an arrow leads past it and
// who stops there doesn't, unless he stays.
TEST(ShipTutorials, LetWhoStandsAtTheShuttleFly) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // The shuttle needs its fuel before it can take him, and its readiness has to be checked again
    // afterwards.
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    StatekPaliwo::instance->SprawdzGotowosc();
    MissionsManager::instance->AddMisionToComplete(MissionsManager::instance->Tu_UpgradeStatku_.get());
    const auto speaks = [] { return MagaerKomunikatow::instance->Shown(); };
    // The words must be on show before he goes to the shuttle, or the last check would prove
    // nothing.
    ASSERT_TRUE(play.RunUntil(speaks, 15));
    const Vector3 shuttle = Hangar::instance->MojStatek->object->Position();
    const Ref<Object> errand = Object::Create("Errand");
    // The errand lies 5.5 to the right of the shuttle and a little higher, so that the arrow leads
    // him past it.
    errand->SetPosition(shuttle + Vector3(5.5f, 1.5f));
    PointerManager& pointers = *PointerManager::instance;
    pointers.AddPointer(errand, pointers.RegularArrow, true, true, true, 0.04f, false, false);
    // Two stops beside the shuttle, 2 to the left and 1.2 to the right. Two seconds at either must
    // not bring the ring. In between he is taken 8 away, so that the second stop counts from the
    // start.
    for (const float shortOfIt : {-2.0f, 1.2f}) {
        Captain()->Get<Body>()->SetPosition(shuttle.XY() + Vector2(shortOfIt, 0));
        EXPECT_FALSE(play.RunUntil([] { return Hangar::instance->RingShows(); }, 2)) << shortOfIt;
        Captain()->Get<Body>()->SetPosition(shuttle.XY() + Vector2(8, 0));
        play.Run(0.6f);
    }
    // The same place as the second stop, but now he may stay up to four seconds: the arrow delays
    // the ring and does not forbid it.
    Captain()->Get<Body>()->SetPosition(shuttle.XY() + Vector2(1.2f, 0));
    EXPECT_TRUE(play.RunUntil([] { return Hangar::instance->RingShows(); }, 4));
    Captain()->Get<Body>()->SetPosition(shuttle.XY() + Vector2(8, 0));
    play.Run(0.6f);
    // Right at the shuttle there is no doubt what he wants: the ring has one second to show, in
    // spite of the arrow.
    Captain()->Get<Body>()->SetPosition(shuttle.XY());
    EXPECT_TRUE(play.RunUntil([] { return Hangar::instance->RingShows(); }, 1));
    EXPECT_TRUE(play.RunUntil([] { return Statek::HoldsCaptain(); }, 5.5f));
    play.Run(0.1f);
    EXPECT_FALSE(speaks());
}

// Words and arrow go together; while he chooses a place for a room there are neither.
TEST(ShipTutorials, SayNothingWhileHeBuilds) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MissionsManager& missions = *MissionsManager::instance;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    missions.AddMisionToComplete(missions.Tu_UpgradeStatku_.get());
    const MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    // Asks for the beginning of this lesson's text, so that another message on show does not pass
    // for it.
    auto speaks = [&] { return messages.Shown() && messages.TextSizeSkr->Text->Text().starts_with("Upgrade the ship"); };
    ASSERT_TRUE(play.RunUntil(speaks, 15));
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(ship.UpgradeObjButton));
    // Sets the state directly, as if he had begun to choose a place. The words have 0.2 seconds to
    // go.
    ship.SetObecnyStanInterfacu(Sees::WtrakcieBudowania);
    play.Run(0.2f);
    EXPECT_FALSE(speaks());
}

// An attack is more important; it comes again later.
TEST(ShipTutorials, GiveUpWhenSomethingHappens) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MissionsManager& missions = *MissionsManager::instance;
    missions.AddMisionToComplete(missions.Tu_UpgradeStatku_.get());
    // The lesson gets half a second to start, so that the attack breaks off one that is running.
    play.Run(0.5f);
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(2);
    // The mission must be taken out of the list and not just held back, which leaves it free to be
    // added again.
    EXPECT_TRUE(missions.MissionsToComplete.empty());
}
