#include "game/ship/events/NowaCzescStatkuOdbl.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/InGameUILoader.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/StatekPaliwo.h"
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

static bool BoardsTheLander() {
    const Ref<InteractionController>& eye = InteractionController::instance;
    return eye && eye->WybranyObiekt && eye->WybranyObiekt->Get<Btn_Ship>();
}

// Nothing is asked of him, and he stands still with empty hands in the room where the board for building hangs: else he has
// something else in mind.
bool NowaCzescStatkuOdbl::RestsAtTheBoard() {
    constexpr float Still = 0.5f;   // units/s
    if (ShipTutorial::AnyRuns() || (StatekPaliwo::instance && !StatekPaliwo::instance->CzyZatankowany())) return false;
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Body> body = captain ? captain->Get<Body>() : nullptr;
    const Ref<UfoControll> hero = captain ? captain->Get<UfoControll>() : nullptr;
    if ((hero && hero->Push() != Vector2()) || BoardsTheLander()) return false;
    if (!ship.BudowaObjButton || !body || body->Velocity().Length() > Still || ToCoNiose::CaptainCarries()) return false;
    return ship.SO_ShipRooms->RoomAt(captain->Position().XY()) == ship.SO_ShipRooms->RoomAt(ship.BudowaObjButton->Position().XY());
}

Routine NowaCzescStatkuOdbl::Present(Ref<MyEventManager> manager, std::shared_ptr<MyEvent> self) {
    constexpr float Opens = 3;   // s at most; a flight may come between, and then it opens after that
    constexpr float Look = 0.1f, Calm = 4;   // s between two looks; s for which he has rested
    for (auto shown = std::make_shared<bool>(false); !*shown; co_await RealSeconds(*shown ? 0 : Opens)) {
        for (float rested = 0; !CzyMogeSwyswietlicEvent() || (!BudowanieUI::instance && rested < Calm);) {
            co_await Seconds(Look);
            rested = CzyMogeSwyswietlicEvent() && RestsAtTheBoard() ? rested + Look : 0;
            if (std::ranges::count(manager->EventsInQue, self) == 0 || (BudowanieUI::instance && BudowanieUI::instance->myEvent == self)) co_return;   // he has opened it himself
            if (manager->LetOthersGoFirst()) co_return;
        }
        if (BudowanieUI::instance) {
            BudowanieUI::instance->OnEventReceived(self);
            BudowanieUI::instance->WlaczEfektOdblokowaniaKart();
            co_return;
        }
        manager->BudorawnieUI_ScenaLoader->LoadAndGetRootObj<BudowanieUI>([self, shown, loader = manager->BudorawnieUI_ScenaLoader](Ref<BudowanieUI> menu) {
            if (!menu) return;
            if (!MyShip_Manager::instance || !MyShip_Manager::instance->ScenKontener->Active() || BoardsTheLander()) {   // the map was quicker, or will be
                menu->object->SetActive(false);
                return loader->UnloadUI();
            }
            menu->OnEventReceived(self);
            *shown = true;
        });
    }
}
