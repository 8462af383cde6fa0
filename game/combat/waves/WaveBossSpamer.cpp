#include "game/combat/waves/WaveBossSpamer.h"

#include <algorithm>
#include <iterator>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "game/flow/values/OnLayer.h"
#include "game/hud/PointerManager.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"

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

// Where the captain sees them come, else as near to him as there is room: from the far side of a planet they would need a
// minute, and out of some caves they never find.
static std::vector<Vector3> NearCaptain(std::vector<Vector3> points, Vector3 captain) {
    constexpr float Nearest = 9, Farthest = 20;   // world units
    constexpr size_t Choice = 6;
    constexpr Vector3 Eyes(0, 1, 0);
    const auto distance = [captain](Vector3 point) { return Distance(point, captain); };
    const auto isSeen = [&](Vector3 point) {
        const Vector2 from = (captain + Eyes).XY(), way = (point + Eyes).XY() - from;
        return distance(point) <= Farthest && !Physics::Ray(from, way, way.Length(), ContactFilter(OnLayer::Walls, false));
    };
    std::erase_if(points, [&](Vector3 point) { return distance(point) < Nearest; });
    std::vector<Vector3> seen;
    std::ranges::copy_if(points, std::back_inserter(seen), isSeen);
    if (!seen.empty()) return seen;
    std::ranges::sort(points, {}, distance);
    points.resize(std::min(points.size(), Choice));
    return points;
}

bool WaveBossSpamer::SpamujWroga(const WrogDoFali& entry) {
    std::vector<Vector3> points = PlacesOnTheGround();
    if (const Ref<Object>& captain = MyFunction::Shared()->Player) points = NearCaptain(std::move(points), captain->Position());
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
