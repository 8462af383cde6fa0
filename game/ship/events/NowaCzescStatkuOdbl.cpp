#include "game/ship/events/NowaCzescStatkuOdbl.h"

#include "engine/time/Time.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/windows/BudowanieUI.h"

// The captain walks about aboard, and no window holds the time but the build menu itself.
bool NowaCzescStatkuOdbl::CzyMogeSwyswietlicEvent() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || StoreManager::ShouldDeferNewRoomUnlocks() || ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return false;
    if (BudowanieUI::instance) return true;
    return ship->ScenKontener->Active() && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem && Time::Scale() > 0.5f;
}

void NowaCzescStatkuOdbl::StartEvent(MyEventManager& myEventManager) {
    isRunning = true;
    myEventManager.StartRoutine(Present(&myEventManager, myEventManager.EventsInQue.front()));
}

Routine NowaCzescStatkuOdbl::Present(Ref<MyEventManager> manager, std::shared_ptr<MyEvent> self) {
    while (!CzyMogeSwyswietlicEvent()) co_await Seconds(0.1f);
    if (BudowanieUI::instance) {
        BudowanieUI::instance->OnEventReceived(self);
        BudowanieUI::instance->WlaczEfektOdblokowaniaKart();
        co_return;
    }
    manager->BudorawnieUI_ScenaLoader->LoadAndGetRootObj<BudowanieUI>([self](Ref<BudowanieUI> menu) { menu->OnEventReceived(self); });
}
