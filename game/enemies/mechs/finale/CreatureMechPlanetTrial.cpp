/*
 * Runs the mechs of one visit to a planet, from the choice of a roster to their removal. Begin
 * ends the former run, draws the roster, claims the battle for a finale and starts Build, which
 * spreads its search for places over frames and closes with Complete. Each run has its own
 * generation number, by which a suspended Build learns that it is out of date. Spawned mechs are
 * remembered together with their life version, so that Cancel takes back only those lives that
 * this run began.
 */
#include "game/enemies/mechs/finale/CreatureMechPlanetTrial.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/waves/SpamowanieWrogowNaPlanecie.h"
#include "game/creatures2d/body/CreatureTuning.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/CreatorStatkuPir.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(CreatureMechPlanetTrial)

// --- Which planets have one

void CreatureMechPlanetTrial::StartTrialFor(Ref<Place_Manager> place) {
    if (!place) return;
    // The former run ends before the conditions are looked at, so a planet that no longer
    // qualifies loses its mechs too.
    ClearFor(place);
    const Shared<SetMiejsca>& set = place->SetMiejscaSkr;
    if (!set || !set->IsMechFinale || !set->OstaniWArea || set->IsMiningPlanet || !place->ActiveAndEnabled() || place->CzyJestemSwojaPlaneta) return;
    if (place->LoadedPlanetData && place->LoadedPlanetData->Destroyed) return;
    Ref<CreatureMechEnemyLibrary> library = Assets::Find<CreatureMechEnemyLibrary>(CreatureMechEnemyLibrary::RuntimeResourcePath);
    if (library) place->object->GetOrAdd<CreatureMechPlanetTrial>()->BeginFinale(place, library);
}

void CreatureMechPlanetTrial::ClearFor(const Ref<Place_Manager>& place) {
    // Without a place or a trial on it nothing happens; no component is added just to be
    // cancelled.
    if (Ref<CreatureMechPlanetTrial> trial = place ? place->object->Get<CreatureMechPlanetTrial>() : nullptr) trial->Cancel();
}

bool CreatureMechPlanetTrial::TrialEnabled() {
    Ref<CreatureMechEnemyLibrary> library = Assets::Find<CreatureMechEnemyLibrary>(CreatureMechEnemyLibrary::RuntimeResourcePath);
    return library && library->TrialEnabled;
}

// --- A run

void CreatureMechPlanetTrial::Begin(Ref<Place_Manager> place, Ref<CreatureMechEnemyLibrary> library, bool finale) {
    // Cancel clears owner, IsFinale and battle, so it has to come before they are set. If the next
    // test fails, IsComplete stays true and nobody waits for this run.
    Cancel();
    owner = place;
    IsFinale = finale;
    if (!ActiveAndEnabled() || !place || !place->ActiveAndEnabled() || !library || (!finale && !library->TrialEnabled)) return;
    std::vector<Entry> roster = finale ? library->BuildFinaleRoster(place->SeedPlanety) : library->BuildRoster(place->SeedPlanety);
    PhysicsQueries = MaximumFrameQueries = 0;
    // Set before the early returns, so it tells how many were wanted even if the run never starts.
    DesiredCount = static_cast<int>(roster.size());
    if (roster.empty() || !place->generatorPlanety) {
        Status = "No library, terrain or QZT P";
        return;
    }
    if (finale) {
        battle = BitwaKontroler::Instance;
        // The battle has to accept this trial before a mech is planned; a refusal leaves
        // IsComplete true and starts no routine.
        if (!battle || !battle->BeginMechDeployment(this)) {
            Status = "Battle already owned / missing controller";
            return;
        }
    }
    Pools::Get("P");   // from here on its absence means that play has ended
    IsComplete = false;
    Status = "Planning";
    // The raised number goes along as the routine's epoch. Cancel raises it again, and from then
    // on Current is false for that routine.
    routine = StartRoutine(Build(std::move(roster), library, ++generation));
}

// Has to be asked again after each wait: while Build was suspended the visit may have ended, or
// another run begun.
bool CreatureMechPlanetTrial::Current(int epoch) const { return epoch == generation && owner && owner->ActiveAndEnabled() && ActiveAndEnabled(); }

// Each mech in turn gets the first place that fits; where it fits nowhere, a smaller one comes. First places with room to
// walk count, then all.
Routine CreatureMechPlanetTrial::Build(std::vector<Entry> roster, Ref<CreatureMechEnemyLibrary> library, int epoch) {
    // At least one frame passes even without a pause, so Begin returns before the search starts.
    do co_await NextFrame();
    while (Current(epoch) && CreatureQztPlayerSensor2D::Paused());
    if (!Current(epoch)) co_return;
    // The rays below hit colliders, so these must match the terrain before the first place is
    // tested.
    FlushOwnedTerrainGeometry();
    if (SpamPozNaPlanecie::instance) SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();   // among these mechs choose where to go
    const std::vector<Model> models = BuildModels(*library);
    const std::vector<Candidate> candidates = BuildCandidates();

    for (const Entry& planned : roster) {
        // The planned model comes first, the others follow in the order of BuildModels, narrowest
        // first. The pointers stay good because models isn't changed afterwards.
        std::vector<const Model*> choices;
        for (const Model& model : models) {
            if (model.entry.ModelId == planned.ModelId) choices.insert(choices.begin(), &model);
            else choices.push_back(&model);
        }
        bool placed = false;
        // Each model gets two passes over the candidates: even attempts demand room to walk, odd
        // ones don't. With three models the attempts 0 to 5 use models 0, 0, 1, 1, 2, 2.
        for (size_t attempt = 0; !placed && attempt < 2 * choices.size(); ++attempt) {
            const Model& model = *choices[attempt / 2];
            for (const Candidate& candidate : candidates) {
                if (!Current(epoch)) co_return;
                // Costs no physics query, so crowded places are dropped before the budget is
                // asked.
                if (!Spaced(candidate.Surface, model.HalfWidth)) continue;
                // Validate can't pause halfway, so there must be budget for a whole test before it
                // begins.
                while (CreatureQztPlayerSensor2D::Paused() || !HaveQueryBudget()) {
                    co_await NextFrame();
                    if (!Current(epoch)) co_return;
                }
                Vector2 centre;
                // Spacing is tested again because the centre lies higher than the surface point
                // that was tested above.
                if (!Validate(candidate.Surface, model, attempt % 2 == 0, centre) || !Spaced(centre, model.HalfWidth)) continue;
                // Looked up anew for each spawn, since the pool may have gone during a wait.
                Pool* pool = Pools::Find("P");
                if (!pool) {   // it ends as usual, or the visit never would
                    Complete();
                    // Complete writes Status itself, so the reason has to follow it.
                    Status = "QZT P unavailable";
                    co_return;
                }
                // A failed spawn goes on to the next candidate; a success also ends the loop over
                // attempts.
                if ((placed = TrySpawn(model, planned.ModelId, centre, *pool))) break;
            }
        }
    }
    Complete();
}

bool CreatureMechPlanetTrial::TrySpawn(const Model& model, const std::string& planned, Vector2 centre, Pool& pool) {
    Ref<Object> root = pool.Take(model.entry.Prefab, centre);
    if (!root) return false;
    if (Ref<CreatureQztGroundAi2D> mind = root->Get<CreatureQztGroundAi2D>(); mind && !mind->Autonomous()) mind->SetAutonomous(true);
    Ref<CreatureAgentLife2D> life = root->Get<CreatureAgentLife2D>();
    // Without a life there is no version to recognise the mech by later, so it goes straight back.
    if (!life) {
        pool.GiveBack(root);
        return false;
    }
    roots.push_back(root);
    // records and occupiedHalfWidths grow together, because Spaced reads both with the same index.
    records.push_back({model.entry.ModelId, planned, centre, life->LifeVersion});
    occupiedHalfWidths.push_back(model.HalfWidth);
    OwnedLife mech{.Root = root, .Life = life, .Version = life->LifeVersion};
    if (IsFinale) JoinBattle(mech);
    owned.push_back(std::move(mech));
    return true;
}

void CreatureMechPlanetTrial::JoinBattle(OwnedLife& mech) {
    // Used without a test: BuildModels lets through only prefabs that have a bridge.
    mech.Bridge = mech.Root->Get<CreatureQztEnemyBridge>();
    mech.Target = mech.Bridge->Target();
    mech.Bridge->DefeatCompleted.Add(this, &CreatureMechPlanetTrial::OnFinaleDefeat);
    battle->RegisterMechTarget(this, mech.Target);
    if (CameraControll::instance) mech.CameraLease = CameraControll::instance->RegisterBossTarget(mech.Target, object);
    PointerManager* pointers = PointerManager::instance.get();
    if (!pointers || !pointers->EnemyArrow || !mech.Target) return;
    pointers->AddPointer(mech.Target, pointers->EnemyArrow, true, true, false, 0.04f, false, false);
    // Remembers the arrow itself, so that RemoveOwnedPointer can tell it from a later one on the
    // same target.
    if (const PointerManager::Pointer* pointer = pointers->pointers.Find(mech.Target)) mech.PointerLease = pointer->PointerZesp;
}

void CreatureMechPlanetTrial::Complete() {
    IsComplete = true;
    Status = SpawnedCount() == DesiredCount ? "Ready" : "No safe site for every model";
    // Count, shortfall and seed are taken before the battle is told, so the warning below doesn't
    // depend on what those calls do to records or owner.
    const std::string count = std::to_string(SpawnedCount()) + "/" + std::to_string(DesiredCount);
    const bool missing = SpawnedCount() < DesiredCount;
    const int seed = owner->SeedPlanety;
    if (IsFinale && battle) {
        // One mech is enough for the battle to go on; only with none does the ship come.
        if (records.empty()) {
            FallBackToShipBoss();
        } else {
            if (CameraControll::instance) CameraControll::instance->BeginBossTracking(object);
            battle->FinishMechDeployment(this);
        }
    }
    if (missing) Log::Warning("[QZT mech trial] Safe sites for " + count + " mechs, seed " + std::to_string(seed) + ". Terrain was preserved.", this);
}

void CreatureMechPlanetTrial::FallBackToShipBoss() {
    // The claim on the battle is given up before a ship is asked for.
    battle->CancelMechDeployment(this);
    Status = "No safe mech site / ship creator; ordinary departure timer restored";
    // Tries the spawners of the owner's scene until one makes a ship without throwing. If none
    // does, the Status set above remains.
    for (const Ref<SpamowanieWrogowNaPlanecie>& spawner : FindAll<SpamowanieWrogowNaPlanecie>(true)) {
        if (spawner->object->GetScene() != owner->object->GetScene() || !spawner->PirateShips) continue;
        try {
            spawner->PirateShips->StworzStek();
            Status = "No safe mech site; existing ship boss requested";
            break;
        } catch (const std::exception& error) {
            Log::Warning(std::string("[QZT mech finale] Ship fallback unavailable: ") + error.what(), this);
        }
    }
    // Runs whether or not a ship came.
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->WlaczOdliczanie();
}

// --- Their end

void CreatureMechPlanetTrial::RemoveOwnedPointer(OwnedLife& mech) {
    PointerManager* pointers = PointerManager::instance.get();
    const PointerManager::Pointer* pointer = pointers && mech.Target && mech.PointerLease ? pointers->pointers.Find(mech.Target) : nullptr;
    // If another arrow has taken this target since, it is left in place.
    if (pointer && pointer->PointerZesp == mech.PointerLease) pointers->RemovePointer(mech.Target);
    mech.PointerLease = nullptr;
}

// May run twice for one mech, at its defeat and again in Cancel, since it stays in owned. The
// cleared leases make the second run harmless. Target is kept, because the defeat is reported with
// it afterwards.
void CreatureMechPlanetTrial::Leave(OwnedLife& mech) {
    if (mech.Bridge) mech.Bridge->DefeatCompleted.Remove(this, &CreatureMechPlanetTrial::OnFinaleDefeat);
    RemoveOwnedPointer(mech);
    if (CameraControll::instance && mech.CameraLease) CameraControll::instance->ReleaseBossTarget(mech.CameraLease);
    mech.CameraLease = nullptr;
}

void CreatureMechPlanetTrial::OnFinaleDefeat(CreatureQztEnemyBridge& enemy, uint32_t version) {
    if (!IsFinale || !battle) return;
    for (OwnedLife& mech : owned) {
        // Both must match: the same pooled bridge may by now serve another life.
        if (mech.Bridge.get() != &enemy || mech.Version != version) continue;
        Leave(mech);
        battle->ReportMechDefeat(this, mech.Target);
        return;
    }
}

// A mech that died and lives again belongs to somebody else.
void CreatureMechPlanetTrial::Cancel() {
    // Comes first, so that whatever the calls below set off already finds the old run out of date.
    ++generation;
    if (battle) battle->CancelMechDeployment(this);
    battle = nullptr;
    routine.Stop();
    // The list is emptied before the loop, so a defeat reported meanwhile finds no mech here.
    for (OwnedLife& mech : std::exchange(owned, {})) {
        Leave(mech);
        // A mech spawned with version 5 that now has 6 is let go of, but not put back into the
        // pool.
        if (!mech.Root || !mech.Life || mech.Life->LifeVersion != mech.Version) continue;
        if (Pool* pool = Pools::Of(mech.Root)) pool->GiveBack(mech.Root);
    }
    roots.clear();
    records.clear();
    occupiedHalfWidths.clear();
    IsFinale = false;
    DesiredCount = 0;
    owner = nullptr;
    Status = "Inactive";
    IsComplete = true;
}
