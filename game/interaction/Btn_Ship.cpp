#include "game/interaction/Btn_Ship.h"

#include <cmath>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/LanderDoor.h"
#include "game/captain/lander/Statek.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/FuelGuide.h"

DESCRIBE(Btn_Ship, TextDoWyswietlniaDown, TextDoWyswietlniaUp, CzyTesktUpWlaczonyB, ButtonTargetFallow, OffsetFallow, DystKiedyCanceluje, beside, OnClickEvent)
DESCRIBE(LanderUnderFinger)

static bool BoardingAllowed() {
    const Ref<MyShip_Manager>& hub = MyShip_Manager::instance;
    if (Hangar::instance && Hangar::instance->BoardingBlockedUntilExit) return false;   // he has just climbed out
    return hub && hub->CaptainWalks() && hub->IsCalm();
}

// Whoever sinks to the floor there waits, too, but not who stands still to mend something.
static bool WaitsBeside() {
    constexpr float Slow = 1;   // world units/s
    const Ref<Body> body = OfCaptain<Body>();
    const Ref<UfoControll> hero = OfCaptain<UfoControll>();
    return body && std::fabs(body->Velocity().x) < Slow && !(hero && hero->SteersOn()) && !InteractionController::instance->SeesTrouble();
}

std::optional<ButtonSets> Btn_Ship::ButtonSetsT() { return ButtonSets().OnlyCirkleP(Hangar::instance ? Hangar::instance->RingTime() : WykrywaczWsiadania::RingTime, 3.35f); }   // round its sign

// Whoever an arrow leads to something else in the hangar may just have stopped a step short of it. If he stays, he wants to fly.
bool Btn_Ship::CanInteract(float) {
    constexpr float Room = 10, RightAtIt = 0.9f, WalksOn = 3, JustCame = 0.5f;   // world units, s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const bool waits = WaitsBeside();
    if (!waits || Time::Now() - std::exchange(askedAt, Time::Now()) > JustCame) waitsSince = Time::Now();   // nobody asks while he is far away
    const bool stays = Time::Now() - waitsSince > WalksOn || InteractionController::HasFocus(object);   // a ring that runs goes on
    const float reach = !stays && PointerManager::HasErrandNear(Room, object) ? RightAtIt : beside;
    const bool there = captain && std::fabs(captain->Position().x - object->Position().x) <= reach;
    return there && waits && BoardingAllowed();
}

void Btn_Ship::OnClick(int IndexBtnu) {
    Log::Message("Btn_Ship OnClick " + std::to_string(IndexBtnu), this);
    if (!BoardingAllowed()) return;
    const MyFunction& board = *MyFunction::Shared();
    if (Ref<ToCoNiose> hands = OfCaptain<ToCoNiose>()) {
        // Each throw takes one off; the count ends it all the same.
        for (size_t left = hands->items.size(); left > 0 && !board.ObiektyKosz.empty(); --left) hands->WyslijDoKosza(board.ObiektyKosz.front());
        hands->UsuwamWszsytkoCoMam();
    }
    OnClickEvent.Raise();
}

void Btn_Ship::OnDisable() {
    if (InteractionController::instance) InteractionController::instance->WlaczSpradzanie();
}

// --- Under a finger

void LanderUnderFinger::OnEnable() { Gestures::simpleTapped.Add(this, &LanderUnderFinger::OnTapped); }
void LanderUnderFinger::OnDisable() { Gestures::simpleTapped.Remove(this, &LanderUnderFinger::OnTapped); }

void LanderUnderFinger::OnTapped(const Gesture& gesture) {
    const Ref<MyShip_Manager>& hub = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!hub || !Hangar::instance || !captain || !captain->Active() || !BoardUnderFinger::Hits(gesture, *object)) return;
    if (!hub->CaptainWalks() || !hub->IsCalm()) return;
    Hangar& hangar = *Hangar::instance;
    const bool ready = hangar.MojStatek->BtnEnter->Active();
    if (ready && hangar.object->Get<Room>()->Contains(captain->Position().XY())) {
        constexpr float Speed = 20;   // world units/s
        hangar.BoardingBlockedUntilExit = false;   // also who has just climbed out: he asks for it
        const Ref<Btn_Ship> door = hangar.MojStatek->BtnEnter->Get<Btn_Ship>();
        const Vector3 seat = hangar.MojStatek->object->Position();
        Tweens::Move(captain, seat, Distance(captain->Position(), seat) / Speed).OnComplete([door] { door->OnClick(0); });
        return;
    }
    if (ready) return captain->Get<TapToMoveController>()->GoTo(hangar.MojStatek->BtnEnter->Position().XY());   // a ring shows when he stands there
    const bool opening = hub->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;   // it tells by itself what comes next
    if (!opening) FuelGuide::Answer();
}
