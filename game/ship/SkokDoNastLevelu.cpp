/*
 * Runs the leap as a routine: it waits for a calm moment aboard, dresses the ship for the flight,
 * holds the title for some seconds and then hands over to the ship page. StartEvent only launches
 * the routine, and Begin does the switching in one go. The level is read here but not raised. Both
 * outcomes, leap or no leap, end by reporting the event as completed.
 */
#include "game/ship/SkokDoNastLevelu.h"

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/flow/Interlude.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"

static bool SeesTheShip() { return MyShip_Manager::instance && MyShip_Manager::instance->ScenKontener->Active(); }

static void Begin(MyEventManager& manager) {
    constexpr float SlidesFor = 10;   // s; the map comes before that
    MyShipPage& page = *MyShipPage::instance;
    MyShip_Manager& ship = *MyShip_Manager::instance;
    // The level is still the old one at this point: at Level 3 the plan slides to backdrop 4 and
    // the title shows 4.
    const int next = DataCr::instance->InstDataKlas->Level + 1;
    if (ZalogaManager::instance) ZalogaManager::instance->EvrybodyHappy();
    GameMenager::instance->PolecialDoNowejGalaktyki = true;
    Tweens::Move(page.Plan, page.BackdropOf(next), SlidesFor).SetEase(Ease::InOutQuad);
    ManagerEventowyNaStatku::instance->object->SetActive(false);
    ship.SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::None);
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki);
    page.PrepareCameraForZoneTransition();
    page.WylaczRzeczyNiePotrzebnePodczasPRzejscia();
    if (page.EfektNaPrzejscie) page.EfektNaPrzejscie->Play();
    GameMenager::instance->PostProcessVolume2->On();
    manager.ShowInTheMiddle(Language::Text("Zone") + ": " + std::to_string(next));
}

// Polls twice a second until no attack is on and the ship is in view, since either would spoil the
// scene.
static Routine Leap(Ref<MyEventManager> manager, MyEvent* leap) {
    while (ManagerEventowyNaStatku::ShipIsAttacked() || !SeesTheShip()) co_await Seconds(0.5f);
    co_await Seconds(0.8f);   // until the crew is aboard
    // Asked again because both the flag and the view may have changed during the pause above.
    if (DataCr::instance->LoadBool(GameMenager::AreaWon) && SeesTheShip()) {   // else the map has opened the zone meanwhile
        Begin(*manager);
        {
            const Interlude leaps(DataCr::instance->InstDataKlas->Level > 1);
            // Shorter than the slide of the plan, so the backdrop is still moving when the title
            // is taken away.
            const float end = Time::Now() + 7;
            co_await leaps.Until([end] { return Time::Now() >= end; });
        }
        manager->ShowInTheMiddle("");
        leap->CancelEvent();
        if (MyShipPage::instance) MyShipPage::instance->NaKoniecPrzejscaDoNowejGalaktyki();
        while (!SeesTheShip()) co_await NextFrame();
        co_await Seconds(3);
    }
    // Stands outside the condition, so a leap that was not needed is reported too and doesn't stay
    // unfinished.
    manager->EventCompleted(leap);
    Log::Message("NaKoniec SkokDoNastLevelu " + std::to_string(manager->EventsInQue.size()));
    Actions::SprawdzNaCoMnieStac.Raise();
}

void SkokDoNastLevelu::StartEvent(MyEventManager& manager) {
    isRunning = true;
    manager.StartRoutine(Leap(&manager, this));
}

// Also called by Leap at its regular end, so it has to work after a full flight as well as after
// none.
void SkokDoNastLevelu::CancelEvent() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->KamDrag->SetInputLocked(false);
}
