#include "game/enemies/ships/CreatorStatkuPir.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Physics.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

DESCRIBE(CreatorStatkuPir, generujStatekTemplate, EfektNaSpamowanie, StworzStek)

// Rather where all of it can be shot at: below the upper edge of the picture, and in no ground.
static std::vector<Vector3> FreeSites(Vector3 otherwise) {
    constexpr Vector2 ShipSize(40, 20), Middle(1.5f, 11), Filled(39, 38);   // the last two of nearly every ship, from its site
    try {
        const std::vector<Vector3> sites = *SpamPozNaPlanecie::instance->PozycjaObjOWielkosciBezKolizjiNaGridzie(ShipSize);
        const float top = GridManager::instance->GetBounds().Max().y;
        std::vector<Vector3> open = sites;
        std::erase_if(open, [&](Vector3 site) {
            const Vector2 ship = site.XY() + Middle;
            return ship.y + Filled.y / 2 > top || Physics::OverlapBox(ship, Filled, 0, LayerMask::Of({OnLayer::Platforms}));
        });
        return open.empty() ? sites : open;
    } catch (const std::exception&) {   // no planet that was generated: it hangs where the spawner is
        return {otherwise};
    }
}

void CreatorStatkuPir::StworzStek() {
    const std::vector<Vector3> sites = FreeSites(object->Position());
    const int seed = Random::Range(0, 1000) + 1;
    if (sites.empty()) return Log::Message("There is no room in the sky for a pirate ship", this);
    generujStatekTemplate->GetBelow<GenerujStatek>(true)->EfektWhiteBlimNaStart = true;
    SetDuzyStatek(seed);
    const Vector3 site = Random::Of(sites);
    if (EfektNaSpamowanie) EfektNaSpamowanie->RozwalTo(site);
    Copy(generujStatekTemplate, site, {}, object->Parent())->GetBelow<GenerujStatek>()->GenerujStatekF();
}

void CreatorStatkuPir::SetDuzyStatek(int Seed) { generujStatekTemplate->GetBelow<GenerujStatek>(true)->Prepare(Seed, {20, 20}, 25, 15); }
void CreatorStatkuPir::SetMalyStatek(int Seed) { generujStatekTemplate->GetBelow<GenerujStatek>(true)->Prepare(Seed, {10, 8}, 6, 5); }
