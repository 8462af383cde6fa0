#include "game/combat/waves/PortalSpawner.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/effects/MySetColor.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(PortalSpawner, PortalPartikle, Audio_TelporeMniStart, Audio_TelporeMniEnd, places)

static constexpr float Loud = 3;

std::vector<Vector3> PortalSpawner::PlacesOnTheGround() const {
    if (const Ref<SpamPozNaPlanecie>& finder = SpamPozNaPlanecie::instance) return *finder->PozycjeNaPowierzchni();
    std::vector<Vector3> points;
    for (const Ref<Object>& place : places) {
        if (place) points.push_back(place->Position());
    }
    return points;
}

void PortalSpawner::OpenPortal(Vector3 place, std::function<void()> arrives) { StartRoutine(Portal(place, std::move(arrives))); }

Routine PortalSpawner::Portal(Vector3 place, std::function<void()> arrives) {
    if (Audio_TelporeMniStart) Audio_TelporeMniStart->PlayInPoz(place, 1, Loud);
    Ref<Object> portal = PortalPartikle ? Pools::Get("P").Take(PortalPartikle, place) : nullptr;
    if (portal) ZespPartikleList.push_back(portal);
    co_await Seconds(1);
    if (Audio_TelporeMniEnd) Audio_TelporeMniEnd->PlayInPoz(place, 1, Loud);
    if (portal) GiveBackOrDestroy(portal);
    std::erase(ZespPartikleList, portal);
    arrives();
}

void PortalSpawner::ClosePortals() {
    for (const Ref<Object>& portal : std::exchange(ZespPartikleList, {})) {
        if (portal) GiveBackOrDestroy(portal);
    }
}

void PortalSpawner::FlashAfterTeleport(const Ref<Object>& enemy) {
    Ref<MySetColor> colors = enemy->Get<MySetColor>();
    if (!colors) return;
    if (!colors->Inicjalized) colors->Inicjalizacja();
    colors->ChangeKolorOverlayTween(Color::White, 0.1f, 0.1f, 0.2f);
}
