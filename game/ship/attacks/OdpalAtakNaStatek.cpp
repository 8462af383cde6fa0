/*
 * Holds a queued attack back until the ship's view is ready for it. StartEvent starts Begin, which
 * looks again every tenth of a second and then calls AtakNaStatek, or gives up when the ship is
 * gone or a leap is queued.
 */
#include "game/ship/attacks/OdpalAtakNaStatek.h"

#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ui/windows/Coins_UI.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/Team_UI.h"
#include "game/ui/windows/UI_DanieNagrody.h"

bool OdpalAtakNaStatek::CzyMogeSwyswietlicEvent() {
    using enum MyShip_Manager::StanStatku;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ship->ScenKontener->Active() || !ManagerEventowyNaStatku::instance) return false;
    if (Coins_UI::instance || NeedMoney_UI::instance || Team_UI::instance || UI_DanieNagrody::instance) return false;
    // Checked here again, because the state can change between queueing and beginning.
    if (ship->StanStatkuT() == AtakNaStatek || ship->StanStatkuT() == RozladowywanieZdobytychZasobow) return false;
    return Hangar::instance && Hangar::instance->Wyladowal && !ship->SO_ShipRooms->PlayerSiedziWStatku() && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem;
}

void OdpalAtakNaStatek::StartEvent(MyEventManager& myEventManager) {
    isRunning = true;
    // The routine runs on the manager and gets this event only as a pointer, to name it on
    // completion.
    myEventManager.StartRoutine(Begin(&myEventManager, this));
}

Routine OdpalAtakNaStatek::Begin(Ref<MyEventManager> manager, const MyEvent* self) {
    auto leftOrLeaps = [&] { return !MyShip_Manager::instance || manager->CzyTegoRodzajuEventJestWQue(typeid(SkokDoNastLevelu)); };
    constexpr float Look = 0.1f;   // s between two looks
    while (!leftOrLeaps() && !CzyMogeSwyswietlicEvent()) co_await Seconds(Look);
    // The loop ends for either reason, so it has to be asked again. Otherwise
    // CzyMogeSwyswietlicEvent has just confirmed that the instance exists. A skipped attack leaves
    // the clock untouched, so CoSekunda can queue it anew.
    if (!leftOrLeaps()) ManagerEventowyNaStatku::instance->AtakNaStatek();   // else it comes when he is back
    // Reported for a skipped attack as well, so that the manager learns in both cases that this
    // event is over.
    manager->EventCompleted(self);
}
