#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Object;
class PirateLeechBoss2D;
class PirateLeechPart2D;
class PointerManager;

// One leech attack on the ship, from the first leech until nothing is left of it: rears that live on and the brood belong
// to it. It tells the ship's alarm who is there, keeps an arrow on every head, and can freeze all of it while the map is open.
class LeechEncounter {
public:
    Ref<Object> Root;                    // stands for the whole attack among the attackers, where it is
    Vector3 LastPartPosition;            // of the last living segment that was seen
    bool Suspended = false;
    bool WornOut = false;                // it left by itself

    LeechEncounter();
    ~LeechEncounter();                   // all of it goes
    LeechEncounter(const LeechEncounter&) = delete;
    LeechEncounter& operator=(const LeechEncounter&) = delete;

    void Track(Ref<PirateLeechBoss2D> leech);
    void TrackSwarm(Ref<Object> enemy);
    void SyncTargets();
    bool HasEnemies();
    int HitPoints() const;               // of all segments together
    void EnemyDisabled(const Ref<Object>& enemy);
    void KillSwarm();                    // the brood doesn't outlive the leech
    void WearOut();                      // all its drills burst, and it with them
    void SetActive(bool active);

private:
    using Objects = std::vector<Ref<Object>>;
    void AddPart(const Ref<PirateLeechPart2D>& part);
    void SyncPointers();
    void ClearPointers();
    void DespawnSwarm();

    std::vector<Ref<PirateLeechBoss2D>> worms;
    std::vector<Ref<PirateLeechPart2D>> parts;   // every one that was ever seen
    Objects swarm, targets;              // the brood; who is told to the alarm
    Objects current, currentHeads;       // alive at the last look
    Objects paused, pointerTargets;
    Ref<PointerManager> pointerManager;
};
