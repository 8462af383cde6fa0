/*
 * Lays the resources still due in the planet's record out on the surface, and takes them off the
 * record as they are collected. SpamujResourcy takes each thing from a pool and sets counts on its
 * component, which lowers the matching entry when the thing is collected. What is not collected
 * stays due. The place manager, the surface positions and the own planet's lander must exist
 * before it runs.
 */
#include "game/planet/visit/SpamowanieResourcowNaPlanecie.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <ranges>
#include <utility>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/items/loot/Collect.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(CompResourcowDoSpamowanie, ItemType, Prefab)
DESCRIBE(OdejmiZasobZPlanetyGdyZebrany_ICollect)
DESCRIBE(SpamowanieResourcowNaPlanecie, ResourcyDoSpamowania, guaranteedMeatPrefab, SpamujResourcy)

void OdejmiZasobZPlanetyGdyZebrany_ICollect::OnEnable() {
    if (Ref<ICollect> thing = object->Get<ICollect>()) thing->OnZebrany().Add(this, &OdejmiZasobZPlanetyGdyZebrany_ICollect::OnZebrany);
}

void OdejmiZasobZPlanetyGdyZebrany_ICollect::OnDisable() {
    // Pooled objects are used again, so the mark must not outlive this use: otherwise a thing put
    // out by other code would lower the record too.
    counts = false;
    if (Ref<ICollect> thing = object->Get<ICollect>()) thing->OnZebrany().Remove(this, &OdejmiZasobZPlanetyGdyZebrany_ICollect::OnZebrany);
}

void OdejmiZasobZPlanetyGdyZebrany_ICollect::OnZebrany() {
    Ref<ICollect> thing = object->Get<ICollect>();
    // Taking the mark away while reading it makes one thing count once, even if the event comes
    // again.
    if (!std::exchange(counts, false) || !thing || !Place_Manager::instance || !Place_Manager::instance->LoadedPlanetData) return;
    const List<IleResourcow>& due = Place_Manager::instance->LoadedPlanetData->ZasobyDoZespamowania;
    if (!due) return;
    // The comparison is subtracted as 1 or 0: an entry of 3 drops to 2 when its type is collected,
    // and at 0 the next line removes it.
    for (IleResourcow& one : due) one.Ilosc -= one.Typ == thing->CoDaje();
    std::erase_if(*due, [](const IleResourcow& one) { return one.Ilosc < 1; });
}

Ref<Object> SpamowanieResourcowNaPlanecie::PrefabOf(Zasoby::ItemType type) const {
    if (type == Zasoby::LifeShot) return Templates::Find("PlanetLootLifeShot");
    for (const CompResourcowDoSpamowanie& one : ResourcyDoSpamowania) {
        if (one.ItemType == type) return one.Prefab;
    }
    // The spare meat prefab is used only if the list above has no entry for meat.
    return type == Zasoby::Mieso ? guaranteedMeatPrefab : nullptr;
}

void SpamowanieResourcowNaPlanecie::SpamujResourcy() {
    const List<IleResourcow>& due = Place_Manager::instance->LoadedPlanetData->ZasobyDoZespamowania;
    if (!due || due->empty()) return;
    const std::vector<Vector3> everywhere = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();
    if (everywhere.empty()) return;
    constexpr float AtHand = 5;   // world units beside the lander: the map has promised it
    const Vector3 start = MojaPlaneta::instance->StartSpamPlayer->Position();
    std::vector<Vector3> close;
    std::ranges::copy_if(everywhere, std::back_inserter(close), [&](Vector3 place) { return std::abs(place.x - start.x) < AtHand; });
    // With nothing near in x the whole surface is taken, so the minimum below always has something
    // to work on.
    if (close.empty()) close = everywhere;
    const auto apart = [&](Vector3 place) { return std::abs(place.y - start.y); };
    constexpr float Even = 3;     // or it would lie in a cave below
    const float nearest = std::ranges::min(close | std::views::transform(apart));
    // The limit is relative to the best place, which therefore always stays. With height
    // differences of 1, 3 and 8 the limit is 4, and only the last is dropped.
    std::erase_if(close, [&](Vector3 place) { return apart(place) > nearest + Even; });
    for (size_t i = 0; i < due->size(); ++i) {
        Ref<Object> prefab = PrefabOf(due[i].Typ);
        if (!prefab) {
            Log::Message("Nie mam takiego prefabu w resource do spamowania");
            continue;
        }
        const std::vector<Vector3>& places = due[i].Typ == Zasoby::BuildingTokens ? close : everywhere;
        for (int k = 0; k < due[i].Ilosc; ++k) {
            // Each thing gets a generator of its own, so its place doesn't hang on draws made
            // before it. The sum is unsigned so that a large seed wraps. Places are not used up,
            // and two things may share one.
            auto seed = static_cast<uint32_t>(Place_Manager::instance->SeedPlanety) + static_cast<uint32_t>(k) + static_cast<uint32_t>(i);
            int place = SeededRandom(static_cast<int32_t>(seed)).Range(0, static_cast<int>(places.size()));
            // The mark is set after the thing has left the pool, since OnDisable clears it.
            Pools::Get("P").Take(prefab, places[static_cast<size_t>(place)])->GetOrAdd<OdejmiZasobZPlanetyGdyZebrany_ICollect>()->counts = true;
        }
    }
}
