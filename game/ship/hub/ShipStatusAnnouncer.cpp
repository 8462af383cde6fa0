/*
 * Asks the checks below its object one after the other, the highest priority first, and lets at
 * most one speak in a round. Start gathers and sorts them once, so a priority changed later has no
 * effect. Before each check the routine waits until the ship and the captain's voice are free.
 */
#include "game/ship/hub/ShipStatusAnnouncer.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/StatusCheck.h"

DESCRIBE(ShipStatusAnnouncer, checkInterval)

void ShipStatusAnnouncer::Start() {
    checks = object->GetAllBelow<StatusCheck>();
    // Stable, so that checks of equal priority keep the order in which they were found.
    std::ranges::stable_sort(checks, std::ranges::greater(), [](const Ref<StatusCheck>& one) { return one->priority; });
    StartRoutine(Announce());
}

static bool Busy() {
    using enum MyShip_Manager::StanStatku;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<PlayerVoiceManager>& voice = PlayerVoiceManager::instance;
    if (!ship || !voice || voice->IsPlaying() || !ship->ScenKontener->Active()) return true;
    MyShip_Manager::StanStatku state = ship->StanStatkuT();
    return state == WLocieDoNastepnejGalaktyki || state == TutorialWylaczonyInterface || state == AtakNaStatek;
}

Routine ShipStatusAnnouncer::Announce() {
    constexpr float First = 12, BusyPause = 20;   // s
    co_await Seconds(First);
    for (;;) {
        // Goes through a copy, since the routine can sleep in the middle of the list and the
        // member may change meanwhile.
        for (const Ref<StatusCheck>& check : std::vector(checks)) {
            while (Busy()) co_await Seconds(BusyPause);
            if (check && check->TryTrigger()) break;
        }
        co_await Seconds(checkInterval);
    }
}
