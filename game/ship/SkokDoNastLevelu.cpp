#include "game/ship/SkokDoNastLevelu.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/effects/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/sound/AudioEvent_.h"
#include "game/sound/AudioManager.h"

static void ShowRest(MyFunction& board, bool on) {
    std::erase_if(board.RzeczyDoWylaczniaGdyEfektPrzejscia, [](const Ref<Object>& one) { return !one; });
    for (const Ref<Object>& one : std::vector(board.RzeczyDoWylaczniaGdyEfektPrzejscia)) one->SetActive(on);
}

static Routine Leap(Ref<MyEventManager> manager, MyEvent* leap) {
    constexpr float Farther = 1;   // world units of half height
    MyFunction& board = *manager->myFunctionSkr;
    Ref<PostProcesingVolumeOnOff> look = GameMenager::instance->PostProcessVolume2;
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;

    while (ManagerEventowyNaStatku::instance && ManagerEventowyNaStatku::instance->JestAtakNaStatek) co_await Seconds(0.5f);
    co_await Seconds(0.8f);   // until the ship is seen and the crew aboard
    if (ship) ship->SetStanStatkuT(MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki);
    if (ZalogaManager::instance) ZalogaManager::instance->EvrybodyHappy();
    if (manager->leapSound) manager->leapSound->Play(3, 1);
    look->On();
    ShowRest(board, false);
    board.KamNewZoom(Farther, 0.6f);
    manager->ShowInTheMiddle(Language::Text("Zone") + ": " + std::to_string(DataCr::instance->InstDataKlas->Level + 1));

    co_await Seconds(3.5f);
    manager->ShowInTheMiddle("");
    look->Off();
    ShowRest(board, true);
    board.KamZoomReset(1);
    if (AudioManager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzykaStatek, 2);
    manager->EventCompleted(leap);
    if (MyShipPage::instance) MyShipPage::instance->NaKoniecPrzejscaDoNowejGalaktyki();   // on the map the new zone opens
}

void SkokDoNastLevelu::StartEvent(MyEventManager& manager) {
    isRunning = true;
    manager.StartRoutine(Leap(&manager, this));
}
