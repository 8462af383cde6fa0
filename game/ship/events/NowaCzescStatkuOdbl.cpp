#include "game/ship/events/NowaCzescStatkuOdbl.h"

#include "engine/time/Time.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/windows/BudowanieUI.h"

// The captain walks about aboard, and no window holds the time but the build menu itself.
bool NowaCzescStatkuOdbl::CzyMogeSwyswietlicEvent() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || StoreManager::ShouldDeferNewRoomUnlocks() || ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return false;
    if (BudowanieUI::instance) return true;
    if (MyShipPage::instance && MyShipPage::instance->ShowsTheDeadSoon) return false;   // two windows at once
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || !captain->Active()) return false;   // he sits in the lander: it comes, or is about to leave
    return ship->ScenKontener->Active() && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem && Time::Scale() > 0.5f;
}

void NowaCzescStatkuOdbl::StartEvent(MyEventManager& myEventManager) {
    isRunning = true;
    myEventManager.StartRoutine(Present(&myEventManager, myEventManager.EventsInQue.front()));
}

Routine NowaCzescStatkuOdbl::Present(Ref<MyEventManager> manager, std::shared_ptr<MyEvent> self) {
    constexpr float Opens = 3;   // s at most; a flight may come between, and then it opens after that
    for (auto shown = std::make_shared<bool>(false); !*shown; co_await RealSeconds(*shown ? 0 : Opens)) {
        while (!CzyMogeSwyswietlicEvent()) {
            co_await Seconds(0.1f);
            if (manager->LetOthersGoFirst()) co_return;
        }
        if (BudowanieUI::instance) {
            BudowanieUI::instance->OnEventReceived(self);
            BudowanieUI::instance->WlaczEfektOdblokowaniaKart();
            co_return;
        }
        manager->BudorawnieUI_ScenaLoader->LoadAndGetRootObj<BudowanieUI>([self, shown, loader = manager->BudorawnieUI_ScenaLoader](Ref<BudowanieUI> menu) {
            if (!menu) return;
            if (!MyShip_Manager::instance || !MyShip_Manager::instance->ScenKontener->Active()) {   // the map was quicker
                menu->object->SetActive(false);
                return loader->UnloadUI();
            }
            menu->OnEventReceived(self);
            *shown = true;
        });
    }
}
