#include "game/combat/waves/WaveBossSpamer.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/hud/PointerManager.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"

DESCRIBE_FROM(WaveBossSpamer, PortalSpawner, bibl_Wrogow, Aktywuj)

void WaveBossSpamer::Aktywuj() {
    OnDisable();
    Actions::WrogZabity.Add(this, &WaveBossSpamer::WrogZabity);
    ListaZesp.clear();
    bibl_Wrogow->GenerujBossa(DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1);
    ListaFalaWrogow = bibl_Wrogow->FalaBossow;
    Zespamowal = told = false;
    float delay = 0;
    for (const WrogDoFali& entry : std::vector(ListaFalaWrogow)) StartRoutine(BringIn(entry, delay += entry.OpoznienieSpamowania));
    if (ListaFalaWrogow.empty()) StartRoutine(NobodyCame());
}

void WaveBossSpamer::OnDisable() {
    Actions::WrogZabity.Remove(this, &WaveBossSpamer::WrogZabity);
    StopRoutines();
    ClosePortals();
}

// Whoever woke them listens by then.
Routine WaveBossSpamer::NobodyCame() {
    co_await NextFrame();
    Zespamowal = true;
    TellWhenBeaten();
}

Routine WaveBossSpamer::BringIn(WrogDoFali entry, float delay) {
    co_await Seconds(delay);
    while (!SpamujWroga(entry)) co_await Seconds(1);   // all dug away just now, perhaps
}

bool WaveBossSpamer::SpamujWroga(const WrogDoFali& entry) {
    std::vector<Vector3> points = PlacesOnTheGround();
    if (points.empty()) return false;
    Vector3 place = Random::Of(points);
    OpenPortal(place, [this, entry, place] {
        Ref<Object> boss = Pools::Get("P").Take(entry.Szablon, place);
        if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(boss, pointers->SmallArrow, true, true, true, 0.04f, false, false);
        FlashAfterTeleport(boss);
        ListaZesp.push_back(boss);
        auto waiting = std::ranges::find(ListaFalaWrogow, entry.Szablon, &WrogDoFali::Szablon);
        if (waiting != ListaFalaWrogow.end()) ListaFalaWrogow.erase(waiting);
        Zespamowal = ListaFalaWrogow.empty();
    });
    return true;
}

void WaveBossSpamer::WrogZabity(Ref<Object> enemy) {
    std::erase(ListaZesp, enemy);
    TellWhenBeaten();
}

void WaveBossSpamer::TellWhenBeaten() {
    if (!ListaZesp.empty() || !Zespamowal || std::exchange(told, true)) return;
    NaPokonanieBossa.Raise();
}
