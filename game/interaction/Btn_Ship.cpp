#include "game/interaction/Btn_Ship.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/interaction/InteractionController.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"

DESCRIBE(Btn_Ship, TextDoWyswietlniaDown, TextDoWyswietlniaUp, CzyTesktUpWlaczonyB, ButtonTargetFallow, OffsetFallow, DystKiedyCanceluje, beside, OnClickEvent)

static bool BoardingAllowed() {
    const Ref<MyShip_Manager>& hub = MyShip_Manager::instance;
    if (Hangar::instance && Hangar::instance->BoardingBlockedUntilExit) return false;   // he has just climbed out
    return hub && (hub->StanStatkuT() == MyShip_Manager::StanStatku::None || hub->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface);
}

// Whoever mends something there stands still, too.
static bool WaitsBeside() {
    constexpr float Slow = 1;   // world units/s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Body> body = captain ? captain->Get<Body>() : nullptr;
    const Ref<UfoControll> hero = captain ? captain->Get<UfoControll>() : nullptr;
    return body && body->Velocity().Length() < Slow && !(hero && hero->SteersOn()) && !InteractionController::instance->SeesTrouble();
}

std::optional<ButtonSets> Btn_Ship::ButtonSetsT() { return ButtonSets().OnlyCirkleP(WykrywaczWsiadania::RingTime, 3.35f); }   // round its sign

bool Btn_Ship::CanInteract(float Dyst) { return Dyst <= beside && WaitsBeside() && BoardingAllowed(); }

void Btn_Ship::OnClick(int IndexBtnu) {
    Log::Message("Btn_Ship OnClick " + std::to_string(IndexBtnu), this);
    if (!BoardingAllowed()) return;
    const MyFunction& board = *MyFunction::Shared();
    if (Ref<ToCoNiose> hands = board.Player ? board.Player->Get<ToCoNiose>() : nullptr) {
        // Each throw takes one off; the count ends it all the same.
        for (size_t left = hands->items.size(); left > 0 && !board.ObiektyKosz.empty(); --left) hands->WyslijDoKosza(board.ObiektyKosz.front());
        hands->UsuwamWszsytkoCoMam();
    }
    OnClickEvent.Raise();
}

void Btn_Ship::OnDisable() {
    if (InteractionController::instance) InteractionController::instance->WlaczSpradzanie();
}
