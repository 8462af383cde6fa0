/*
 * Teaches work aboard the ship with two routines per lesson: one brings the captain to a board and
 * then walks him through the steps, the other checks every second whether the lesson may go on.
 * StartMission starts both. The first waits for a calm moment, unlocks and shows the board, and
 * hands over to the lesson's own Pokoleji. A lesson ends by being saved as learned, or by asking
 * the manager to cancel it so that it can come again. The arrow at the board and the hand at a
 * button are shared state, so the old one goes before a new one is put up.
 */
#include "game/progress/tutorials/ShipTutorials.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/windows/Team_UI.h"

using Hub = MyShip_Manager;
using Sees = Hub::StanInterfacu;

// --- What they share ----------------------------------------------------------------------------------------------------

static std::string BoardOf(const std::string& done) { return done + "/Board"; }   // key

// The second key is set by GiveBoard long before the lesson is finished, so a lesson given up
// halfway still counts here.
bool ShipTutorial::HasBoard(const std::string& done) { return DataCr::instance->LoadBool(done) || DataCr::instance->LoadBool(BoardOf(done)); }

// Can run many times in one lesson: Run calls it in each frame in which he is free but moving, and
// once more after the wait. Whatever is added here must bear being repeated.
void ShipTutorial::GiveBoard() {
    UnlockBoard(Board());
    DataCr::instance->SaveBool(BoardOf(saved), true);
}

void ShipTutorial::StartMission(Ref<MissionsManager> missionsManager) {
    // Starting an active lesson again must not leave two pairs of routines; on an inactive one
    // this does nothing.
    CancelMission();
    missionsManagerSkr = missionsManager;
    isMissionActive = true;
    _korutynaMisji = missionsManager->StartRoutine(Run());
    _korutynaAnulowaniaMisji = missionsManager->StartRoutine(SprawdzjaCzyAnulowacMisje());
}

void ShipTutorial::CancelMission() {
    // The flag is cleared before the cleanup, so a second call, or one from StartMission on a
    // fresh lesson, returns here.
    if (!std::exchange(isMissionActive, false)) return;
    TakeArrowAway();
    TakeHandAway();
    // Board() reads the hub, so without a hub it must not be asked.
    if (Ref<CameraRig> rig = Hub::instance ? MyFunction::Shared()->CameraRig() : nullptr) rig->RemoveTarget(Board());
    _korutynaMisji.Stop();
    _korutynaAnulowaniaMisji.Stop();
}

// The view may leave him for a moment.
static bool StandsStill() {
    // Without a captain this is false: no rest is counted in Run, and the looks in ShowBoard end
    // early.
    const Ref<UfoControll> hero = OfCaptain<UfoControll>();
    return hero && hero->Push().Length() <= 0.1f;
}

// He has opened it before anybody has shown him.
static bool LooksAlready() { return Hub::instance->ObecnyStanInterfacu() == Sees::SterujStatkiem || Team_UI::instance; }

Routine ShipTutorial::Run() {
    constexpr float Rests = 1;   // s
    co_await RealSeconds(1);
    // Three ways out: he has rested long enough without a break, he has begun by himself, or he
    // already looks at a board that he was given earlier.
    for (float rested = 0; rested < Rests && !Begun() && !(HasBoard(saved) && LooksAlready()); co_await NextFrame()) {
        const bool waits = InteractionController::instance && InteractionController::instance->OnlyCircklePrel;   // at the lander's door, above all
        const bool busy = waits || ToCoNiose::CaptainCarries() || missionsManagerSkr->MissionsToComplete.size() > 1;
        const bool free = !busy && Moment::Walks() && Hints::IsFreeFor(hint), stands = StandsStill();
        if (free && !stands) GiveBoard();   // who never rests comes upon it by himself
        // Only rest in one piece counts: after 0.9 s of standing, a single frame of walking sets
        // it back to 0, and a whole second is needed again.
        rested = free && stands ? rested + Time::RealDelta() : 0;
    }
    // Needed even after the loop: who stood still from the start, or had begun already, was not
    // given the board there.
    GiveBoard();
    if (!LooksAlready()) co_await ShowBoard();
    co_await Pokoleji();
}

// It ends as soon as he steers.
Routine ShipTutorial::ShowBoard() {
    // The end is reckoned when look is called, so each wait has its own full time. If he walks off
    // during the first, the second is cut short as well while he keeps moving, and the view soon
    // returns to him.
    const auto look = [](float seconds) { return Until([end = Time::RealNow() + seconds] { return Time::RealNow() >= end || !StandsStill() || LooksAlready(); }); };
    MyFunction& blackboard = *MyFunction::Shared();
    LeadToBoard();
    blackboard.ZoomToTarget(Board(), 1, 0.5f);
    co_await look(0.6f);
    Tweens::PunchScale(Board(), {0.5f, 0.5f, 0.5f}, 1.5f, 3, 1).SetRealTime();
    co_await look(1.6f);
    blackboard.KameraBackToPlayer(0.3f);
}

void ShipTutorial::LeadToBoard() {
    constexpr float FromBelow = 4, ReadsFor = 7;   // world units: who is led there need neither fly up to it nor stand right below; s
    // The old arrow must go first, or the board's own reach would be lost. With a usual reach of
    // 2, a second call would read the widened 4 and keep that as the usual one.
    TakeArrowAway();
    leadsTo = Board();
    usualReach = std::exchange(leadsTo->Get<OnEnableAddToObiektyInteractable>()->Dystans, FromBelow);
    leadsTo->Get<UsedByStaying>()->Reads(ReadsFor);   // he may stand at it
    // The condition holds only while leadsTo is still this board; TakeArrowAway clears leadsTo and
    // so makes it false.
    Hints::Lead(hint, {leadsTo}, [this, board = leadsTo] { return leadsTo == board; });
}

void ShipTutorial::TakeArrowAway() {
    // usualReach means something only while leadsTo is set. Clearing leadsTo in the same step
    // keeps a second call from writing to the board again.
    if (const Ref<Object> board = std::exchange(leadsTo, nullptr)) board->Get<OnEnableAddToObiektyInteractable>()->Dystans = usualReach;
}

void ShipTutorial::TakeHandAway() {
    if (Ref<Object> old = std::exchange(hand, nullptr)) Destroy(old);
}

void ShipTutorial::PointAtButton(const Ref<Object>& button, Vector2 offset) {
    TakeHandAway();
    hand = Copy(GameMenager::instance->RekaTutorial, button);
    hand->Get<RectTransform>()->SetAnchoredPosition(offset);
}

// Unlike the hand on a button, this one is placed in the world, at the middle of the room's
// bounds, before it becomes a child of the room. The pointer is given the hand, not the room.
void ShipTutorial::PointAtRoom(const Ref<Object>& room) {
    TakeHandAway();
    hand = Copy(GameMenager::instance->RekaTutorialWorldAnim, room->Get<Room>()->GetBounds().center);
    hand->SetParent(room);
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(hand, pointers->RegularArrow, true, true, false, 0.04f, false, false);
}

// The flag is shared by the listener and whoever waits, so it outlives a stopped routine. It
// doesn't go back to false and misses earlier clicks: ask for a new one before each wait.
std::shared_ptr<bool> ShipTutorial::WhenClicked(const Ref<Object>& button) const {
    auto clicked = std::make_shared<bool>(false);
    button->Get<Button>()->clicked.Add(Ref<Entity>(button), [clicked] { *clicked = true; });
    return clicked;
}

void ShipTutorial::Finish() {
    // Saved before the manager hears of it, so whatever it does next finds the lesson learned.
    DataCr::instance->SaveBool(saved, true);
    missionsManagerSkr->MisjaWykonana(this);
}

void ShipTutorial::FinishIfUsed() {
    // A click on the right button is not enough; the saved key decides. Without it the lesson
    // rests: left at game time 100, it is due again from 160.
    if (DataCr::instance->LoadBool(saved)) return Finish();
    constexpr float Later = 60;   // s
    restsUntil = Time::Now() + Later;
    missionsManagerSkr->CancelWybranaMisja(this);
}

Routine ShipTutorial::SprawdzjaCzyAnulowacMisje() {
    while (true) {
        co_await RealSeconds(1);
        const Ref<Hub>& ship = Hub::instance;
        // Without a ship calm is false, and Possible() below is then not asked; some lessons read
        // the hub in it.
        bool calm = ship && ship->ScenKontener->Active() && ship->StanStatkuT() == Hub::StanStatku::None && ship->ObecnyStanInterfacu() != Sees::WtrakcieBudowania;
        if (calm && Possible()) continue;
        missionsManagerSkr->CancelWybranaMisja(this);
        co_return;
    }
}

// --- Repairs ------------------------------------------------------------------------------------------------------------

static const std::vector<Ref<Room>>& Repairable() { return ShipRooms_Manager::instance->PokojeKtoreMogeNaprawic; }

Ref<Object> Tut_NaprawStatek::Board() const { return Hub::instance->UpgradeObjButton; }
bool Tut_NaprawStatek::Possible() const { return !Repairable().empty(); }

Routine Tut_NaprawStatek::Pokoleji() {
    co_await Until([] { return Hub::instance->ObecnyStanInterfacu() == Sees::SterujStatkiem; });
    TakeArrowAway();
    // The first room is looked up anew in each round, so the list may change meanwhile. With an
    // empty list the lesson is finished at once.
    while (!Repairable().empty()) {
        const Ref<Room> room = Repairable().front();
        PointAtRoom(room->object);
        // A room that has vanished ends the wait, too.
        co_await Until([room] { return !room || Hub::instance->ZaznaczonyRoom == room; });
        const Ref<Object> button = BottomButtonManager::instance->Btn->object;
        PointAtButton(button);
        auto clicked = WhenClicked(button);
        co_await Until([clicked] { return *clicked; });
        TakeHandAway();
        // Gives the click a frame to take effect before the list is read again; a room still at
        // its front is pointed at once more.
        co_await NextFrame();
    }
    Finish();
}

// --- The gun ------------------------------------------------------------------------------------------------------------

Ref<Object> Tu_UpgradeStatku::Board() const { return Hub::instance->UpgradeObjButton; }

Routine Tu_UpgradeStatku::Pokoleji() {
    co_await Until([] { return Hub::instance->ObecnyStanInterfacu() == Sees::SterujStatkiem; });
    TakeArrowAway();
    const Ref<Object> gun = Hub::instance->SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Dzialko);
    const auto chosen = [gun] { return Hub::instance->ZaznaczonyRoom && Hub::instance->ZaznaczonyRoom->object == gun; };
    const Ref<OknoUpgrade>& card = UI_OknoRoom::instance->OknoUpgradeSkr;
    const auto open = [card] { return card->object->Active() && card->BtnUpgrade->object->Active(); };
    const auto left = [] { return Hub::instance->ObecnyStanInterfacu() == Sees::SterujLudkiem; };
    while (!open()) {   // he may look at other rooms first
        // Remembers which hint is up. The wait below ends when the choice no longer matches it,
        // and the next round puts up the other hint: the room while the gun isn't chosen, the
        // button once it is.
        const bool now = chosen();
        if (now) PointAtButton(BottomButtonManager::instance->Btn->object);
        else PointAtRoom(gun);
        co_await Until([open, chosen, left, now] { return open() || chosen() != now || left(); });
        if (!left()) continue;
        TakeHandAway();   // to who walks about it would say: go there
        FinishIfUsed();
        co_return;
    }
    PointAtButton(card->BtnUpgrade->object, {90, 35});
    const auto bought = WhenClicked(card->BtnUpgrade->object);
    // He may also close the card without buying; then the pointing at its exit is skipped.
    co_await Until([card, bought] { return *bought || !card->object->Active(); });
    if (card->object->Active()) {
        PointAtButton(card->BtnExitObj);
        DialogNavigationUtility::Select(card->BtnExitObj);   // or his next press would buy one more level
    }
    co_await Until([card] { return !card->object->Active(); });
    PointAtButton(Hub::instance->Btn_SterujLudkiem);
    co_await Until(left);
    TakeHandAway();
    FinishIfUsed();
}

// --- The crew -----------------------------------------------------------------------------------------------------------

Ref<Object> Tut_TeemUI::Board() const { return Hub::instance->TeamObjButton; }
bool Tut_TeemUI::Possible() const { return Hub::instance->ObecnyStanInterfacu() != Sees::SterujStatkiem; }

// Ends the wait in Run at once, without the second of rest.
bool Tut_TeemUI::Begun() const { return Team_UI::instance.Alive(); }

Routine Tut_TeemUI::Pokoleji() {
    Log::Message("Start Tut_TeemUI");
    // The window can be there before its cards; searching an empty list would look as if there
    // were nobody to train.
    co_await Until([] { return Team_UI::instance && !Team_UI::instance->Zespamowane.empty(); });
    TakeArrowAway();
    const auto& cards = Team_UI::instance->Zespamowane;
    // The iterator points into the window's own list, so it is used only before the next wait.
    // Afterwards the window may be closed, and only canTrain is still needed.
    const auto member = std::ranges::find_if(cards, [](const Ref<CrewProfileCard>& card) { return !card->JestemPlayerem && card->BtnBuyUpgrade->object->ActiveSelf(); });
    const bool canTrain = member != cards.end();   // else nobody is alive but the captain
    if (canTrain) {
        const Ref<Object> button = (*member)->BtnBuyUpgrade->object;
        Team_UI::instance->BeginAt(*member);
        PointAtButton(button);
        const auto bought = WhenClicked(button);
        co_await Until([bought] { return *bought || !Team_UI::instance || DataCr::instance->LoadBool(Done); });   // he may train somebody else
    }
    if (Team_UI::instance) PointAtButton(Team_UI::instance->BtnExitObj);
    co_await Until([] { return !Team_UI::instance; });
    TakeHandAway();
    SayNothing();
    // With nobody to train the key would not come from training, so the lesson counts as learned
    // after a look at the window.
    if (canTrain) FinishIfUsed();
    else Finish();
}
