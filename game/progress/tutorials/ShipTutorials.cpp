#include "game/progress/tutorials/ShipTutorials.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/OfCaptain.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/GameMenager.h"
#include "game/hud/PointerManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interface/BeginnersHint.h"
#include "game/interface/ShortTexts.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Hangar.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/windows/Team_UI.h"

using Hub = MyShip_Manager;
using Sees = Hub::StanInterfacu;

// --- What they share ----------------------------------------------------------------------------------------------------

static bool AnyLesson(const std::function<bool(const ShipTutorial&)>& is) {
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    return missions && std::ranges::any_of(missions->MissionsToComplete, [&](const Ref<Mission>& one) {
        const auto* lesson = dynamic_cast<const ShipTutorial*>(one.get());
        return lesson && is(*lesson);
    });
}

bool ShipTutorial::AnyRuns() {
    return AnyLesson([](const ShipTutorial&) { return true; });
}

bool ShipTutorial::IsNext() {
    return AnyLesson([](const ShipTutorial& lesson) { return lesson.comes; });
}

bool ShipTutorial::IsBeingRead() {
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    return banner && AnyLesson([&](const ShipTutorial& lesson) { return lesson.words && banner->IsBeingRead(lesson.words); });
}

static std::string BoardOf(const std::string& done) { return done + "/Board"; }   // key

bool ShipTutorial::HasBoard(const std::string& done) { return DataCr::instance->LoadBool(done) || DataCr::instance->LoadBool(BoardOf(done)); }

void ShipTutorial::GiveBoard() {
    UnlockBoard(Board());
    DataCr::instance->SaveBool(BoardOf(saved), true);
}

void ShipTutorial::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    comes = words;
    missionsManagerSkr = missionsManager;
    isMissionActive = true;
    _korutynaMisji = missionsManager->StartRoutine(Run());
    _korutynaAnulowaniaMisji = missionsManager->StartRoutine(SprawdzjaCzyAnulowacMisje());
}

void ShipTutorial::CancelMission() {
    if (!std::exchange(isMissionActive, false)) return;
    comes = false;
    TakeArrowAway();
    TakeHandAway();
    if (Ref<CameraRig> rig = Hub::instance ? MyFunction::Shared()->CameraRig() : nullptr) rig->RemoveTarget(Board());
    _korutynaMisji.Stop();
    _korutynaAnulowaniaMisji.Stop();
}

// The view may leave him for a moment.
static bool StandsStill() {
    const Ref<UfoControll> hero = OfCaptain<UfoControll>();
    return hero && hero->Push().Length() <= 0.1f;
}

// He is sent nowhere else, waits at nothing, and nothing has to be done in time.
bool ShipTutorial::LeavesHimTime() const {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || Statek::HoldsCaptain() || missionsManagerSkr->MissionsToComplete.size() != 1) return false;
    if (PointerManager::HasErrand(Board()) || ManagerEventowyNaStatku::IsNext()) return false;
    if (ToCoNiose::CaptainCarries()) return false;
    if (InteractionController::instance && InteractionController::instance->OnlyCircklePrel) return false;   // the lander's door, above all
    if (!Hub::instance->ScenKontener->Active() || Hub::instance->ObecnyStanInterfacu() != Sees::SterujLudkiem || Hub::instance->StanStatkuT() != Hub::StanStatku::None) return false;
    const Ref<ShipEventManager>& events = ShipEventManager::Instance;
    return !events || std::ranges::none_of(events->ActiveEvents(), [](const auto& event) { return event->EventType == ShipEventType::Fire || event->RemainingSeconds(); });
}

// Words and arrow speak of the same thing, or there are no words.
static bool LeadsTo(const Ref<Object>& board) {
    return PointerManager::instance && PointerManager::instance->IsThisTargetOnTheList(board) && !Statek::HoldsCaptain() && Hub::instance && Hub::instance->ObecnyStanInterfacu() == Sees::SterujLudkiem;
}

// He has opened it before anybody has shown him.
static bool LooksAlready() { return Hub::instance->ObecnyStanInterfacu() == Sees::SterujStatkiem || Team_UI::instance; }

Routine ShipTutorial::Run() {
    constexpr float Rests = 1, Reads = 3, ReadsAtIt = 7;   // s
    co_await RealSeconds(1);
    bool told = !words || !MagaerKomunikatow::instance;
    for (float rested = 0, needed = told ? Rests : Rests + Reads; rested < needed && !Begun() && !(words && HasBoard(saved) && LooksAlready()); co_await NextFrame()) {
        const bool reads = !told && (MagaerKomunikatow::instance->IsBeingRead() || MagaerKomunikatow::instance->HasNews());   // else the arrow would come without its words
        const bool free = LeavesHimTime();
        comes = free && !told;
        rested = free && !reads && (!told || StandsStill()) ? rested + Time::RealDelta() : 0;
        if (rested < Rests || std::exchange(told, true)) continue;
        comes = false;
        GiveBoard();
        Tell();
        Board()->Get<UsedByStaying>()->Later(ReadsAtIt);   // he may stand at it, or at the lander
        if (Hangar::instance) Hangar::instance->HasNews();
    }
    comes = false;
    if (!LooksAlready()) co_await ShowBoard();
    co_await Pokoleji();
}

void ShipTutorial::Tell() {
    PointAtBoard();
    if (words && MagaerKomunikatow::instance) MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(words), 10, [board = Board()] { return LeadsTo(board); });
}

void ShipTutorial::PointAtBoard() {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (!pointers) return;
    TakeArrowAway();
    const Ref<Object> board = Board();
    pointers->RemovePointer(board);   // many holes may have led him there already
    pointers->AddPointer(board, pointers->RegularArrow, true, true, true, 0.04f, false, false);
    pointedAt = board;
    constexpr float FromBelow = 4;   // who is led there need neither fly up to it nor stand right below
    usualReach = std::exchange(board->Get<OnEnableAddToObiektyInteractable>()->Dystans, FromBelow);
    leads.Stop();
    leads = missionsManagerSkr->StartRoutine(LetOthersLead());
}

// It ends as soon as he steers.
Routine ShipTutorial::ShowBoard() {
    const auto look = [](float seconds) { return Until([end = Time::RealNow() + seconds] { return Time::RealNow() >= end || !StandsStill(); }); };
    const Ref<Object> board = Board();
    MyFunction& blackboard = *MyFunction::Shared();
    blackboard.ZoomToTarget(board, 1, 0.5f);
    co_await look(0.6f);
    GiveBoard();
    Tweens::PunchScale(board, {0.5f, 0.5f, 0.5f}, 1.5f, 3, 1).SetRealTime();
    if (LeadsTo(board)) PointAtBoard();
    else Tell();   // something else came between
    co_await look(1.6f);
    blackboard.KameraBackToPlayer(0.3f);
}

// Whoever has something else in mind must find his fuel.
Routine ShipTutorial::LetOthersLead() {
    co_await Seconds(15);
    if (pointedAt && PointerManager::instance) PointerManager::instance->RemovePointer(pointedAt);
}

void ShipTutorial::TakeArrowAway() {
    const Ref<Object> target = std::exchange(pointedAt, nullptr);
    if (!target) return;
    target->Get<OnEnableAddToObiektyInteractable>()->Dystans = usualReach;
    if (PointerManager::instance) PointerManager::instance->RemovePointer(target);
}

void ShipTutorial::TakeHandAway() {
    if (Ref<Object> old = std::exchange(hand, nullptr)) Destroy(old);
}

void ShipTutorial::PointAtButton(const Ref<Object>& button, Vector2 offset) {
    TakeHandAway();
    hand = Copy(GameMenager::instance->RekaTutorial, button);
    hand->Get<RectTransform>()->SetAnchoredPosition(offset);
}

void ShipTutorial::PointAtRoom(const Ref<Object>& room) {
    TakeHandAway();
    hand = Copy(GameMenager::instance->RekaTutorialWorldAnim, room->Get<Room>()->GetBounds().center);
    hand->SetParent(room);
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(hand, pointers->RegularArrow, true, true, false, 0.04f, false, false);
}

std::shared_ptr<bool> ShipTutorial::WhenClicked(const Ref<Object>& button) const {
    auto clicked = std::make_shared<bool>(false);
    button->Get<Button>()->clicked.Add(Ref<Entity>(button), [clicked] { *clicked = true; });
    return clicked;
}

void ShipTutorial::Finish() {
    DataCr::instance->SaveBool(saved, true);
    missionsManagerSkr->MisjaWykonana(this);
}

void ShipTutorial::FinishIfUsed() {
    if (DataCr::instance->LoadBool(saved)) return Finish();
    constexpr float Later = 60;   // s
    restsUntil = Time::Now() + Later;
    missionsManagerSkr->CancelWybranaMisja(this);
}

Routine ShipTutorial::SprawdzjaCzyAnulowacMisje() {
    while (true) {
        co_await RealSeconds(1);
        const Ref<Hub>& ship = Hub::instance;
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
    while (!Repairable().empty()) {
        const Ref<Room> room = Repairable().front();
        PointAtRoom(room->object);
        co_await Until([room] { return !room || Hub::instance->ZaznaczonyRoom == room; });
        const Ref<Object> button = BottomButtonManager::instance->Btn->object;
        PointAtButton(button);
        auto clicked = WhenClicked(button);
        co_await Until([clicked] { return *clicked; });
        TakeHandAway();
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

bool Tut_TeemUI::Begun() const { return Team_UI::instance.Alive(); }

Routine Tut_TeemUI::Pokoleji() {
    Log::Message("Start Tut_TeemUI");
    co_await Until([] { return Team_UI::instance && !Team_UI::instance->Zespamowane.empty(); });
    TakeArrowAway();
    const auto& cards = Team_UI::instance->Zespamowane;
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
    if (canTrain) FinishIfUsed();
    else Finish();
}
