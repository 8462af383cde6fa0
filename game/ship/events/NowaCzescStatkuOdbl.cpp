#include "game/ship/events/NowaCzescStatkuOdbl.h"

#include <algorithm>

#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/common/MyFunction.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/windows/BudowanieUI.h"

// Else he sits in the lander, which comes or is about to leave, or he lies in bed or eats: that ends by itself.
bool NowaCzescStatkuOdbl::IsOnHisFeet() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return ship && ship->ScenKontener->Active() && captain && captain->Active() && !captain->Get<UfoControll>()->IsRestMovementHeld();
}

// The captain walks about aboard, and no window holds the time but the build menu itself.
bool NowaCzescStatkuOdbl::CzyMogeSwyswietlicEvent() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || StoreManager::ShouldDeferNewRoomUnlocks() || ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return false;
    if (BudowanieUI::instance) return true;
    if (MyShipPage::instance && MyShipPage::instance->ShowsTheDeadSoon) return false;   // two windows at once
    return IsOnHisFeet() && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem && Time::Scale() > 0.5f;
}

void NowaCzescStatkuOdbl::StartEvent(MyEventManager& myEventManager) {
    isRunning = true;
    myEventManager.StartRoutine(Present(&myEventManager, myEventManager.EventsInQue.front()));
}

Routine NowaCzescStatkuOdbl::Present(Ref<MyEventManager> manager, std::shared_ptr<MyEvent> self) {
    constexpr float Opens = 3;   // s at most; a flight may come between, and then it opens after that
    constexpr float Look = 0.1f;   // s between two looks
    for (auto shown = std::make_shared<bool>(false); !*shown; co_await RealSeconds(*shown ? 0 : Opens)) {
        while (!CzyMogeSwyswietlicEvent()) {
            co_await Seconds(Look);
            const bool hasOpenedIt = BudowanieUI::instance && BudowanieUI::instance->myEvent == self;
            if (hasOpenedIt || std::ranges::count(manager->EventsInQue, self) == 0) co_return;
            if (manager->LetOthersGoFirst()) co_return;
        }
        if (BudowanieUI::instance) {
            BudowanieUI::instance->OnEventReceived(self);
            BudowanieUI::instance->WlaczEfektOdblokowaniaKart();
            co_return;
        }
        manager->BudorawnieUI_ScenaLoader->LoadAndGetRootObj<BudowanieUI>([self, shown, loader = manager->BudorawnieUI_ScenaLoader](Ref<BudowanieUI> menu) {
            if (!menu) return;
            if (!IsOnHisFeet()) {   // the map was quicker, or will be
                menu->object->SetActive(false);
                return loader->UnloadUI();
            }
            menu->OnEventReceived(self);
            *shown = true;
        });
    }
}
