/*
 * Runs a leech attack from the decision to the end. TryStartLeechAttack opens the portal and keeps
 * the count pending; PlaceLeeches, called through the portal, turns that count into an encounter
 * whose Root stands in ZespamowaniWrogowie for all its leeches. From then on LateUpdate looks at
 * the encounter at intervals, and when it has no enemies left EndLeechAttack takes it away, leaves
 * debris and calls EndWhenBeaten.
 */
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/LeechEncounter.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/attacks/OctoBossShipAttackSpawner.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/events/ShipEventNavigation.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

// The attacks in which a leech comes.

using namespace OctoBossShipAttackSpawner;

static constexpr float LeechSize = 3;

// Never the first attack, never two in a row, and the sixth at the latest.
bool WaveSpamerWokolStatku::LeechIsDue() const {
    const Ref<DataCr>& store = DataCr::instance;
    return store && store->InstDataKlas->ShipAttacks->ShouldSpawnPirateLeech(pirateLeechChance, Random::Value());
}

// False leaves nothing pending, and StartSpamingWaveLevel then falls back to an ordinary wave.
// OnEnable calls this again with a count that was still pending when the ship was hidden.
bool WaveSpamerWokolStatku::TryStartLeechAttack(int count) {
    LayerMask mask;
    Bounds hull;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!pirateLeechTemplate || !ship || !TryGetHull(ship->SO_ShipRooms, mask, hull)) {
        pendingLeechCount = 0;
        return false;
    }
    ListaFalaWrogow.clear();
    pendingLeechCount = count;
    PozSpamowania = OutsideHull(PozSpamowania, hull, LeechSize);
    OpenPortal(PozSpamowania, [this] { PlaceLeeches(); });
    return true;
}

void WaveSpamerWokolStatku::PlaceLeeches() {
    constexpr float Shown = 2.5f;   // s
    // Taken at once, so that nothing stays pending even if the hull cannot be had and no leech is
    // placed.
    const int count = std::exchange(pendingLeechCount, 0);
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    LayerMask mask;
    Bounds hull;
    if (count == 0 || !ship || !TryGetHull(ship->SO_ShipRooms, mask, hull)) return;
    leechEncounter = std::make_unique<LeechEncounter>();
    leechSeconds = 0;
    leechLife = 0;
    ZespamowaniWrogowie.push_back(leechEncounter->Root);
    for (int i = 0; i < count; ++i) {                // further ones come from the other side
        const Ref<Object> leech = CopyInactive(pirateLeechTemplate->object);
        // Mirrored through the hull's centre: with the centre at x 10 and the portal at x 30,
        // OutsideHull is given x -10.
        leech->SetPosition(i == 0 ? PozSpamowania : OutsideHull(hull.center * 2 - PozSpamowania, hull, LeechSize));
        leech->SetAngle(AngleOf(hull.center.XY() - leech->Position().XY()));
        const Ref<PirateLeechBoss2D> boss = leech->Get<PirateLeechBoss2D>();
        boss->ConfigureTestWalls({});
        boss->ConfigureShip(ship->SO_ShipRooms, mask);
        leech->SetActive(true);
        leechEncounter->Track(boss);
        boss->BeginApproach();
        if (i == 0) ShipEventNavigation::GetOrCreate()->FocusCameraOnTarget(leech, Shown);   // it may be far from him
    }
    Zespamowal = true;
    // Recorded only now, not when the portal opened: an attack cancelled before that leaves no
    // record of a leech.
    if (const Ref<DataCr>& store = DataCr::instance) {
        store->InstDataKlas->ShipAttacks->RecordPirateLeechAppeared();
        store->SaveZmienne(true);
    }
}

void WaveSpamerWokolStatku::LateUpdate() {
    constexpr float LookEvery = 0.2f;
    if (!leechEncounter || leechEncounter->Suspended || Time::Now() < nextLeechScanTime) return;
    nextLeechScanTime = Time::Now() + LookEvery;
    LeaveIfNobodyCanBeatIt(LookEvery);
    leechEncounter->SyncTargets();
    if (!leechEncounter->HasEnemies()) EndLeechAttack();
}

void WaveSpamerWokolStatku::LeaveIfNobodyCanBeatIt(float seconds) {
    constexpr float OutOfReach = 180;   // s after the last hit
    constexpr int Hit = 3;   // by a gun; the crew's pistols only scratch it
    const int life = leechEncounter->HitPoints();
    // Compares with the life at the last look, so small hits are not added up: from 50 to 47 the
    // clock goes back to 0, from 50 to 48 it runs on by 0.2. At the first look leechLife is still
    // 0, which counts as no hit.
    leechSeconds = leechLife - life >= Hit ? 0 : leechSeconds + seconds;
    leechLife = life;
    if (leechEncounter->WornOut || leechSeconds > OutOfReach) leechEncounter->WearOut();
}

void WaveSpamerWokolStatku::EndLeechAttack() {
    leechEncounter->KillSwarm();
    // Moved out before EndWhenBeaten runs, which would otherwise still see an attack under way.
    // The local keeps the encounter alive until its last position has been used.
    const std::unique_ptr<LeechEncounter> beaten = std::move(leechEncounter);
    if (std::erase(ZespamowaniWrogowie, beaten->Root) == 0) return;
    if (!beaten->WornOut) GameplayMilestones::Report(MilestoneKind::MegaBossDefeated);
    ShipAttackDebris::SpawnBurstAt(beaten->LastPartPosition, leechDefeatDebrisCount, leechDefeatDebrisRadius);
    EndWhenBeaten();
}

void WaveSpamerWokolStatku::TestLeechAttack(int count) {
    const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    LayerMask mask;
    Bounds hull;
    if (!ActiveAndEnabled() || !ship || !MyShipPage::instance || !GameMenager::instance || !MyFunction::Shared()->Player) {
        return Log::Warning("[Pirate Leech] Uruchom gre i wejdz na MyShip przed testem.", this);
    }
    if (!attacks || attacks->JestAtakNaStatek || HasPendingOrActiveAttack()) return Log::Warning("[Pirate Leech] Poczekaj na zakonczenie obecnego ataku.", this);
    if (!pirateLeechTemplate || !TryGetHull(ship->SO_ShipRooms, mask, hull)) return Log::Warning("[Pirate Leech] The leech's template or the ship's walls are missing.", this);
    forceNextLeechCount = count;
    attacks->AtakNaStatek();
    // StartSpamingWaveLevel sets the count to 0 when it uses it; this keeps an unused one from
    // reaching a later attack.
    forceNextLeechCount = 0;
}
