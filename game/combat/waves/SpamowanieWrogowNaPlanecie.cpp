/*
 * Fills a planet for a visit with flyers in the air, a pirate ship on later stages, a first wave
 * and carriers of meat. Start leads to StartSpamowanie, which either switches the component off or
 * books the other steps. The carriers come through portals, first after 8 s and then whenever the
 * death of one is announced, until the number read at the start is used up. OnDisable stops
 * listening, cancels the calls, closes the portals and gives the enemies back.
 */
#include "game/combat/waves/SpamowanieWrogowNaPlanecie.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/waves/EnemyGroup.h"
#include "game/combat/waves/MeatCarriers.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/enemies/ships/CreatorStatkuPir.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE_FROM(SpamowanieWrogowNaPlanecie, PortalSpawner, Enemys_WPlanecie, Enemys_Przylatujace, PirateShips, StartSpamowanie, SpamujTychNaPlanecie, SpamujTePrzylatujace,
              SpamowanieWrogowWPlanecie, WczytujeIleWrogowZMiesem)

static Vector3 AnyOf(const std::vector<Vector3>& points) { return Random::Of(points); }

// --- The visit opens

void SpamowanieWrogowNaPlanecie::Start() { CallLater("StartSpamowanie", 0.2f); }
void SpamowanieWrogowNaPlanecie::OnEnable() { Actions::WrogZMieskiemZabity.Add(this, &SpamowanieWrogowNaPlanecie::SpamowanieWrogowWPlanecie); }

void SpamowanieWrogowNaPlanecie::OnDisable() {
    Actions::WrogZMieskiemZabity.Remove(this, &SpamowanieWrogowNaPlanecie::SpamowanieWrogowWPlanecie);
    CancelCalls();
    ClosePortals();
    UsunWszystkiZespamowanychWrogow();
}

void SpamowanieWrogowNaPlanecie::StartSpamowanie() {
    constexpr float FirstMeat = 8;   // s: harmless ones in the picture would keep the first chasers away
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    if (MiningPlanet::IsActive() || (visit && visit->SetMiejscaSkr && visit->SetMiejscaSkr->IsMechFinale)) return SetEnabled(false);
    CallLater("SpamujTePrzylatujace", 1);
    CallLater("SpamujTychNaPlanecie", 0.2f);
    // Must be read before the first carriers are due: while the number is below 1,
    // SpamowanieWrogowWPlanecie brings none.
    WczytujeIleWrogowZMiesem();
    CallLater("SpamowanieWrogowWPlanecie", FirstMeat);
}

void SpamowanieWrogowNaPlanecie::SpamujTychNaPlanecie() {
    constexpr int LastQuietStage = 3;   // from the next one on a pirate ship hangs in the sky
    if (PirateShips && DataCr::instance && DataCr::instance->InstDataKlas->Stage > LastQuietStage) PirateShips->StworzStek();
    Actions::StartSpamingWave.Raise();
}

void SpamowanieWrogowNaPlanecie::SpamujTePrzylatujace() {
    const EnemyGroup* group = EnemyGroup::Any(Enemys_Przylatujace, EnemyGroup::ZoneNow());
    const Ref<SpamPozNaPlanecie>& finder = SpamPozNaPlanecie::instance;
    if (!group || !finder) return;
    for (int left = group->Count(); left > 0; --left) {
        const std::vector<Vector3>& points = *finder->PozycjaPozaMApaKtoraNieKolidujeZZiemia();
        // Without a free point in the air the rest of the group is dropped, and nothing tries
        // again later.
        if (points.empty()) return;
        ZespamowaniWrogowie.push_back(Pools::Get("P").Take(group->Szablon, AnyOf(points)));
    }
}

// --- Those with meat

void SpamowanieWrogowNaPlanecie::WczytujeIleWrogowZMiesem() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    // A copy that counts carriers still to be brought, while the planet's own number falls when
    // one dies. With 3 on the planet and a group of 2, this one is at 1 as soon as the portals
    // open, and the other stays at 3 until a kill.
    IleWrogowZMieskiemNATaPlanete = visit && visit->LoadedPlanetData ? visit->LoadedPlanetData->IleWrogowZMieskiem : 0;
}

void SpamowanieWrogowNaPlanecie::SpamowanieWrogowWPlanecie() {
    const EnemyGroup* group = EnemyGroup::Any(Enemys_WPlanecie, EnemyGroup::ZoneNow());
    const Ref<SpamPozNaPlanecie>& finder = SpamPozNaPlanecie::instance;
    // Called again on each announced death, so most of the limits sit here: no group for this
    // zone, none left to bring, or more than one carrier still active.
    if (!group || !finder || IleWrogowZMieskiemNATaPlanete < 1 || WrogZMieskiem::SomeAreAbout(ZespamowaniWrogowieNaPlanecie)) return;
    std::vector<Vector3> points = *finder->DostepnePozycje();
    constexpr float TooNear = 12;
    // Measured without depth. When there is no captain, all the points stay in.
    if (const Ref<Object>& captain = MyFunction::Shared()->Player) std::erase_if(points, [&](Vector3 point) { return Distance(point.XY(), captain->Position().XY()) < TooNear; });
    for (int left = group->Count(); left > 0 && IleWrogowZMieskiemNATaPlanete > 0 && !points.empty(); --left) {
        // Counted when the portal opens and not when the enemy arrives. During that second the
        // carrier isn't in the list yet, and another call could otherwise promise the same one
        // again.
        --IleWrogowZMieskiemNATaPlanete;
        Vector3 place = ClearPlace(AnyOf(points), group->Szablon);
        // Runs a second later, so it holds its own copies of the kind and the place and doesn't
        // depend on the group pointer.
        OpenPortal(place, [this, kind = group->Szablon, place] {
            Ref<Object> enemy = Pools::Get("P").Take(kind, place);
            FlashAfterTeleport(enemy);
            std::erase(ZespamowaniWrogowieNaPlanecie, enemy);   // it may have been one of them before
            ZespamowaniWrogowieNaPlanecie.push_back(enemy);
            enemy->GetOrAdd<WrogZMieskiem>();
        });
    }
}

void SpamowanieWrogowNaPlanecie::UsunWszystkiZespamowanychWrogow() {
    Pool* pool = Pools::Find("P");
    if (!pool) return;
    for (auto* list : {&ZespamowaniWrogowie, &ZespamowaniWrogowieNaPlanecie}) {
        // The member list is emptied before anything is given back, so a second call finds nothing
        // to return twice.
        for (const Ref<Object>& enemy : std::exchange(*list, {})) {
            // Deaths don't take enemies off these lists, so the pool is asked about each one
            // before it is given back.
            if (pool->Gave(enemy)) pool->GiveBack(enemy);
        }
    }
}
