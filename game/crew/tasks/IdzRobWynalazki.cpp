/*
 * Keeps an inventor at the workshop that is looked up by his name. He frees his hands, is sent
 * there once, and on arrival sets Obecny, which from then on makes OnCrewUpdate do no more than
 * restore his pose. OnCrewEnd clears it again.
 */
#include "game/crew/tasks/IdzRobWynalazki.h"

#include <utility>

#include "engine/object/Describe.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/WynalazkiMaker.h"
#include "game/ship/stores/AsortymentStatkuSO.h"

DESCRIBE_FROM(IdzRobWynalazki, TreeTask, Asortyment_)

void IdzRobWynalazki::OnCrewStart() {
    WybranaPracownia = Assets::Find<ShipRooms>("Ship/Rooms")->GetPokojWybalazkiByNamePracownika(host->ZalogantDataLoaded->Name.value_or(""));
    onHisWay = false;
}

TaskStatus IdzRobWynalazki::OnCrewUpdate() {
    if (!WybranaPracownia) {   // it was taken down
        host->UstawStan<StanPracuje>();
        return TaskStatus::Running;
    }
    if (WybranaPracownia->Obecny()) {
        if (Arrived() && HandsRest()) ShowHands("Repairing");   // he talked
        return TaskStatus::Running;
    }
    // ThrowsAway is true while he is still busy with that, so he doesn't set out before his hands
    // are free.
    if (!TimeToTick() || ThrowsAway()) return TaskStatus::Running;
    // The exchange lets GoTo run on the first pass only; later passes just wait for Arrived.
    if (!std::exchange(onHisWay, true)) {
        GoTo(WybranaPracownia->object->Position().XY());
        return TaskStatus::Running;
    }
    if (!Arrived()) return TaskStatus::Running;
    WybranaPracownia->SetObecny(true);
    ShowHands("Repairing");
    return TaskStatus::Running;
}

void IdzRobWynalazki::OnCrewEnd() {
    EndPose();
    if (WybranaPracownia) WybranaPracownia->SetObecny(false);
}
