#include "game/ship/SkokDoNastLevelu.h"

#include "engine/language/Language.h"
#include "game/crew/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/components/Presentation.h"
#include "game/presentation/AudioEvent_.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/MyShip_Manager.h"

static Routine Leap(Ref<MyEventManager> manager, MyEvent* leap) {
    constexpr float Farther = 1;   // world units of half height
    MyFunction& board = *manager->myFunctionSkr;
    Ref<PostProcesingVolumeOnOff> look = GameMenager::instance->PostProcessVolume2;
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;

    co_await Seconds(0.8f);   // until the ship is seen and the crew aboard
    if (ship) ship->StanStatkuTemp = MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki;
    if (ZalogaManager::instance) ZalogaManager::instance->EvrybodyHappy();
    if (manager->leapSound) manager->leapSound->Play(3, 1);
    look->On();
    board.KamNewZoom(Farther, 0.6f);
    manager->ShowInTheMiddle(Language::Text("Zone") + ": " + std::to_string(DataCr::instance->InstDataKlas->Level));

    co_await Seconds(3.5f);
    manager->ShowInTheMiddle("");
    look->Off();
    board.KamZoomReset(1);
    if (ship) ship->StanStatkuTemp = MyShip_Manager::StanStatku::None;
    manager->EventCompleted(leap);
}

void SkokDoNastLevelu::StartEvent(MyEventManager& manager) {
    isRunning = true;
    manager.StartRoutine(Leap(&manager, this));
}
