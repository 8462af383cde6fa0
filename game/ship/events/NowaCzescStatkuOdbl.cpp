#include "game/ship/events/NowaCzescStatkuOdbl.h"

#include "game/interface/InGameUILoader.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ui/windows/Coins_UI.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/Team_UI.h"
#include "game/ui/windows/UI_DanieNagrody.h"
#include "game/ui/windows/UI_Inventory.h"

bool NowaCzescStatkuOdbl::CzyMogeSwyswietlicEvent() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ship->ScenKontener->Active() || ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return false;
    return !StoreManager::ShouldDeferNewRoomUnlocks() && !Coins_UI::instance && !NeedMoney_UI::instance && !Team_UI::instance && !UI_DanieNagrody::instance && !UI_Inventory::instance;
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
