#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "engine/physics/Physics.h"
#include "game/enemies/mechs/Mechs.h"
#include "game/enemies/mechs/finale/CreatureMechEnemyLibrary.h"
#include "game/flow/camera/CameraControll.h"

class BitwaKontroler;
class Place_Manager;
class Pool;
struct CreatureTuning;

// The battle that closes some areas: once the last planet stands, mechs take their places on it, wherever there is safe and
// level ground. When the last one is gone the captain is fetched. Where no place is found at all, a pirate ship comes instead.
//   CreatureMechPlanetTrial.cpp        the battle
//   CreatureMechPlanetTrialSites.cpp   where mechs can stand
class CreatureMechPlanetTrial : public Component {
public:
    static constexpr int MaximumPhysicsQueriesPerFrame = 24, MaximumCandidateQueries = 11, MaximumCandidates = 512;

    struct SpawnRecord {
        std::string ModelId, PlannedModelId;     // who came, and who should have
        Vector2 Position;                        // of the body's middle
        uint32_t LifeVersion = 0;
    };

    bool IsComplete = true;                      // nobody is still to come
    bool IsFinale = false;
    int DesiredCount = 0, PhysicsQueries = 0, MaximumFrameQueries = 0;
    std::string Status = "Inactive";

    static void StartTrialFor(Ref<Place_Manager> place);   // if that planet has such a battle
    static void ClearFor(const Ref<Place_Manager>& place);
    static bool TrialEnabled();
    static int GlobalQueriesThisFrame();

    void Begin(Ref<Place_Manager> place, Ref<CreatureMechEnemyLibrary> library) { Begin(place, library, false); }
    void BeginFinale(Ref<Place_Manager> place, Ref<CreatureMechEnemyLibrary> library) { Begin(place, library, true); }
    void Begin(Ref<Place_Manager> place, Ref<CreatureMechEnemyLibrary> library, bool finale);
    void Cancel();
    void OnFinaleDefeat(CreatureQztEnemyBridge& enemy, uint32_t version);

    int SpawnedCount() const { return static_cast<int>(records.size()); }
    const std::vector<SpawnRecord>& SpawnRecords() const { return records; }
    const std::vector<Ref<Object>>& SpawnedRoots() const { return roots; }

    void OnDisable() { Cancel(); }

private:
    using Entry = CreatureMechEnemyLibrary::Entry;
    struct OwnedLife {
        Ref<Object> Root;
        Ref<CreatureAgentLife2D> Life;
        Ref<CreatureQztEnemyBridge> Bridge;
        uint32_t Version = 0;
        Ref<Object> Target;
        CameraControll::Lease CameraLease;
        Ref<Object> PointerLease;                // its arrow
    };
    struct Model {
        Entry entry;
        Shared<CreatureTuning> Tuning;           // at its size
        float Scale = 1, HalfWidth = 0;          // room to each side of its middle
    };
    struct Candidate {
        Cell Key;
        Vector2 Surface;                         // the middle of the cell's upper edge
    };

    bool Current(int epoch) const;
    Routine Build(std::vector<Entry> roster, Ref<CreatureMechEnemyLibrary> library, int epoch);
    bool TrySpawn(const Model& model, const std::string& planned, Vector2 centre, Pool& pool);
    void JoinBattle(OwnedLife& mech);
    void Complete();
    void FallBackToShipBoss();
    static void RemoveOwnedPointer(OwnedLife& mech);
    void Leave(OwnedLife& mech);

    // --- Where they can stand
    void FlushOwnedTerrainGeometry();
    static std::vector<Model> BuildModels(const CreatureMechEnemyLibrary& library);
    std::vector<Candidate> BuildCandidates() const;
    bool Validate(Vector2 surface, const Model& model, bool requirePatrol, Vector2& centre);
    bool HasFooting(Vector2 centre, const Model& model, float ground);
    bool HasRoomToWalk(Vector2 centre, const Model& model, float ground);
    bool Spaced(Vector2 point, float halfWidth) const;
    bool GroundRay(Vector2 from, float distance, RayHit& hit);
    bool OwnGround(const RayHit& hit) const;
    static bool HaveQueryBudget();
    void CountQuery();

    std::vector<SpawnRecord> records;
    std::vector<Ref<Object>> roots;
    std::vector<OwnedLife> owned;
    std::vector<float> occupiedHalfWidths;
    std::array<RayHit, 32> hits;
    std::array<Ref<Collider>, 8> overlaps;
    RoutineHandle routine;
    Ref<Place_Manager> owner;
    Ref<BitwaKontroler> battle;
    int generation = 0;                          // another one for each run
    static inline int budgetFrame = -1, budgetQueries = 0;
};
