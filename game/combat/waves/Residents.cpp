/*
 * Puts one kind of resident on a planet at the start of a visit and takes back those still active
 * when the component is disabled. The kind comes from the zone, the places from the ground points
 * far enough from the captain, and the list of those placed links Start with OnDisable.
 */
#include "game/combat/waves/Residents.h"

#include <algorithm>
#include <utility>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/common/MyFunction.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE(Residents, kinds, farAway)

const EnemyGroup* Residents::OfThisPlanet() const {
    const int zone = DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0;
    // With kinds that start at 0, 3 and 5, zone 3 is sure to get the second. Zone 4 has no match,
    // so one of the first two is drawn.
    const auto found = std::ranges::find(kinds, zone, &EnemyGroup::Od_Levelu);
    return found == kinds.end() ? EnemyGroup::Any(kinds, zone) : &*found;
}

void Residents::Start() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    const EnemyGroup* kind = OfThisPlanet();
    if (!kind || !visit || MiningPlanet::IsActive() || visit->CzyJestemSwojaPlaneta || (visit->SetMiejscaSkr && visit->SetMiejscaSkr->IsMechFinale)) return;
    std::vector<Vector3> free = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    std::erase_if(free, [&](Vector3 place) { return Distance(place, captain) < farAway; });
    // Ends early when the places run out, so a small planet may get fewer than were drawn.
    for (int left = kind->Count(); left > 0 && !free.empty(); --left) {
        const auto at = free.begin() + Random::Range(0, static_cast<int>(free.size()));
        placed.push_back(Pools::Get("P").Take(kind->Szablon, *at));
        // Each place is used once, so no two residents stand on the same point.
        free.erase(at);
    }
}

void Residents::OnDisable() {
    for (const Ref<Object>& one : std::exchange(placed, {})) {
        // One that is no longer active may be back in the pool already, and must not be given back
        // twice.
        if (one && one->Active()) GiveBackOrDestroy(one);
    }
}
