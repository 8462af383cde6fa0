/*
 * Keeps one attack on the ship from its choice to its end. StartSpamingWaveLevel picks a spot on a
 * ring and either starts a leech attack or fills ListaFalaWrogow; BringThem then opens a portal
 * for each entry, and Arrive moves the front entry into ZespamowaniWrogowie. WrogZabity takes the
 * dead out, and EndWhenBeaten tells the mission once nobody is pending or alive. Both lists
 * outlive OnDisable, so that OnEnable can go on where the attack stood.
 */
#include "game/ship/attacks/WaveSpamerWokolStatku.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/ObronaStatku.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/LeechEncounter.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE_FROM(WaveSpamerWokolStatku, PortalSpawner, bibl_Wrogow, pirateLeechTemplate, pirateLeechChance, leechDefeatDebrisCount,
              leechDefeatDebrisRadius, forceRocketAttack, forceNextLeechCount, TestRocketAttackNow, TestPirateLeechAttackNow, TestTwoPirateLeechesAttackNow)

WaveSpamerWokolStatku::WaveSpamerWokolStatku() = default;
// Constructor and destructor are defined here, where LeechEncounter is complete: the header only
// declares it, and unique_ptr needs the whole type to delete it.
WaveSpamerWokolStatku::~WaveSpamerWokolStatku() = default;

// --- Life

void WaveSpamerWokolStatku::OnEnable() {
    Actions::WrogZabity.Add(this, &WaveSpamerWokolStatku::WrogZabity);
    Actions::WyjscieZGamePlajuGry.Add(this, &WaveSpamerWokolStatku::CancelPendingAttack);
    if (leechEncounter) leechEncounter->SetActive(true);
    // Who was dying when the map opened is dead by now.
    for (const Ref<Object>& attacker : std::vector(ZespamowaniWrogowie)) {
        // The leech's Root is in the list too, but the encounter has been switched on as a whole
        // just above.
        if (!attacker || (leechEncounter && attacker == leechEncounter->Root)) continue;
        if (attacker->Get<Life>()->LifeT < 1) {
            // The loop walks a copy, so the list itself can be shortened here.
            std::erase(ZespamowaniWrogowie, attacker);
            GiveBackOrDestroy(attacker);
            continue;
        }
        attacker->SetActive(true);
        Join(attacker);
    }
    // The loop may have removed the last attacker without going through WrogZabity, so the end has
    // to be tested here as well.
    EndWhenBeaten();
    // OnDisable closed the portal but kept the count, so the portal is opened afresh. Otherwise
    // those still in ListaFalaWrogow get a new routine, and each delay is waited in full again.
    if (BossPortalPending()) TryStartLeechAttack(pendingLeechCount);
    else ResumePendingRocketWave();
}

// Hides the attack without ending it: the pending count and both lists stay. Card entries and
// arrows are taken away because OnEnable adds them again through Join.
void WaveSpamerWokolStatku::OnDisable() {
    Actions::WrogZabity.Remove(this, &WaveSpamerWokolStatku::WrogZabity);
    Actions::WyjscieZGamePlajuGry.Remove(this, &WaveSpamerWokolStatku::CancelPendingAttack);
    StopRoutines();
    ClosePortals();
    if (leechEncounter) leechEncounter->SetActive(false);
    for (const Ref<Object>& attacker : ZespamowaniWrogowie) {
        if (!attacker || (leechEncounter && attacker == leechEncounter->Root)) continue;
        ShipEventGameplayBridge::TryRemoveShipAttackTarget(attacker);
        if (PointerManager::instance) PointerManager::instance->RemovePointer(attacker);
        attacker->SetActive(false);
    }
}

void WaveSpamerWokolStatku::OnDestroy() {
    if (!Engine::Playing()) return;
    // Comes first because it takes the leech's Root out of the list; the loop below then gives
    // back or destroys only the other attackers.
    CancelPendingAttack();
    for (const Ref<Object>& attacker : std::exchange(ZespamowaniWrogowie, {})) {
        if (attacker) GiveBackOrDestroy(attacker);
    }
}

// --- An attack

// The outermost of ten rows and ten columns.
std::vector<Vector3> WaveSpamerWokolStatku::RingAround(const Bounds& place) {
    constexpr int Cells = 10;
    std::vector<Vector3> ring;
    // A flat place gives an empty ring, on which StartSpamingWaveLevel gives up with an error.
    if (place.extents.x <= 0 || place.extents.y <= 0) return ring;
    for (int x = 0; x < Cells; ++x) {
        for (int y = 0; y < Cells; ++y) {
            // Skips the inner 64 of 100 cells, which leaves 36 points.
            if (x > 0 && x < Cells - 1 && y > 0 && y < Cells - 1) continue;
            // The middle of a cell on a scale from -1 to 1: cell 0 gives -0.9 and cell 9 gives
            // 0.9, so the ring lies at nine tenths of the extents.
            auto part = [](int cell) { return (static_cast<float>(cell) + 0.5f) / Cells * 2 - 1; };
            ring.push_back(place.center + Vector3(place.extents.x * part(x), place.extents.y * part(y)));
        }
    }
    return ring;
}

bool WaveSpamerWokolStatku::StartSpamingWaveLevel(int fala) {
    // Gone or inactive leftovers are dropped first, so that they do not block a new attack.
    std::erase_if(ZespamowaniWrogowie, [](const Ref<Object>& one) { return !one || !one->Active(); });
    if (HasPendingOrActiveAttack()) return false;
    ShipAttackDebris::BeginAttack();
    std::vector<Vector3> ring = MyShipPage::instance ? RingAround(MyShipPage::instance->BoundsOfScen) : std::vector<Vector3>();
    if (ring.empty()) {
        Log::Error("No valid position for ship attack spawn.", this);
        return false;
    }
    PozSpamowania = Random::Of(ring);
    Zespamowal = false;
    // A forced count comes first and is used up. Without one, forceRocketAttack rules a leech out
    // before LeechIsDue is asked; only then may chance bring a single leech.
    const int leeches = forceNextLeechCount > 0 ? std::exchange(forceNextLeechCount, 0) : !forceRocketAttack && LeechIsDue() ? 1 : 0;
    if (leeches == 0 || !TryStartLeechAttack(leeches)) {
        bibl_Wrogow->GenerujFaleAtakujacaStatek(fala);
        ListaFalaWrogow = bibl_Wrogow->FalaDoSpamowania;
        if (ListaFalaWrogow.empty()) return false;
    }
    if (const Ref<DataCr>& store = DataCr::instance) {
        store->InstDataKlas->ShipAttacks->RecordAttackStarted();
        store->SaveZmienne(true);
    }
    // Does nothing for a leech attack, whose start has emptied ListaFalaWrogow.
    ResumePendingRocketWave();
    return true;
}

bool WaveSpamerWokolStatku::HasPendingOrActiveAttack() const {
    return BossPortalPending() || leechEncounter || !ListaFalaWrogow.empty() || std::ranges::any_of(ZespamowaniWrogowie, [](const Ref<Object>& one) { return one.Alive(); });
}

// A leech attack counts as one at most, through its Root, and as none while its portal is still
// opening.
int WaveSpamerWokolStatku::HowManyLeft() const {
    return static_cast<int>(ListaFalaWrogow.size() + std::ranges::count_if(ZespamowaniWrogowie, [](const Ref<Object>& one) { return one.Alive(); }));
}

void WaveSpamerWokolStatku::CancelPendingAttack() {
    StopRoutines();
    ClosePortals();
    pendingLeechCount = 0;
    if (leechEncounter) std::erase(ZespamowaniWrogowie, leechEncounter->Root);
    leechEncounter.reset();
    ListaFalaWrogow.clear();
    // Attackers who stay can still be killed, but without this flag EndWhenBeaten no longer
    // reports a defence for them.
    Zespamowal = false;
}

void WaveSpamerWokolStatku::ResumePendingRocketWave() {
    if (!ListaFalaWrogow.empty()) StartRoutine(BringThem());
}

// Walks a copy because Arrive shortens the list meanwhile. The delays add up: 2, 3 and 1 s ask for
// portals after 2, 5 and 6 s. Only the delay is read here; who comes is decided by the front of
// the list in Arrive.
Routine WaveSpamerWokolStatku::BringThem() {
    for (WrogDoFali next : std::vector(ListaFalaWrogow)) {
        co_await Seconds(next.OpoznienieSpamowania);
        OpenPortal(PozSpamowania, [this] { Arrive(); });
    }
}

void WaveSpamerWokolStatku::Arrive() {
    if (ListaFalaWrogow.empty()) return;
    Ref<Object> attacker = Pools::Get("P").Take(ListaFalaWrogow.front().Szablon, PozSpamowania);
    ListaFalaWrogow.erase(ListaFalaWrogow.begin());
    ZespamowaniWrogowie.push_back(attacker);
    Zespamowal = true;
    Join(attacker);
    FlashAfterTeleport(attacker);
}

// What tells the player of it: the card, the view and an arrow.
void WaveSpamerWokolStatku::Join(const Ref<Object>& attacker) {
    constexpr size_t MostInView = 29;
    constexpr float Pull = 0.01f;
    ShipEventGameplayBridge::TryAddShipAttackTarget(attacker);
    // At 29 targets a 30th is still added, at 30 no more.
    if (Ref<CameraRig> rig = MyFunction::Shared()->CameraRig(); rig && rig->targets.size() <= MostInView) rig->AddTarget(attacker, Pull, Pull, 1);
    if (const Ref<PointerManager>& arrows = PointerManager::instance; arrows && !arrows->IsThisTargetOnTheList(attacker))   // one from a pool may still have its own
        arrows->AddPointer(attacker, arrows->SmallArrowRed, true, true, false, 0.02f, false, false);
}

void WaveSpamerWokolStatku::WrogZabity(Ref<Object> enemy) {
    // The encounter hears of each death first, because its leeches are not in the list themselves
    // and the next line returns for them.
    if (leechEncounter) leechEncounter->EnemyDisabled(enemy);
    if (std::erase(ZespamowaniWrogowie, enemy) == 0 || !GameMenager::instance) return;
    ShipEventGameplayBridge::TryRemoveShipAttackTarget(enemy);
    ShipAttackDebris::SpawnAt(enemy->Position(), false);
    EndWhenBeaten();
}

void WaveSpamerWokolStatku::EndWhenBeaten() {
    // The flag is cleared only when nobody is left, so the mission hears of each attack once, and
    // not at all if nobody came.
    if (HasPendingOrActiveAttack() || !std::exchange(Zespamowal, false)) return;
    if (const Ref<MissionsManager>& missions = MissionsManager::instance) missions->ObronaStatku->NaUkonczenieMisji();
}

// --- For developers

void WaveSpamerWokolStatku::TestRocketAttackNow() {
    const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance;
    if (!ActiveAndEnabled() || !MyShip_Manager::instance || !MyShipPage::instance || !GameMenager::instance || !MyFunction::Shared()->Player || !bibl_Wrogow) {
        return Log::Warning("[Rakiety] Uruchom gre i wejdz na swoj statek; wymagana biblioteka wrogow.", this);
    }
    if (!attacks || attacks->JestAtakNaStatek || HasPendingOrActiveAttack()) return Log::Warning("[Rakiety] Poczekaj na zakonczenie obecnego ataku i gotowy manager obrony.", this);
    const bool before = std::exchange(forceRocketAttack, true);
    attacks->AtakNaStatek();
    // Puts the old value back, so a switch that was already on stays on.
    forceRocketAttack = before;
}
