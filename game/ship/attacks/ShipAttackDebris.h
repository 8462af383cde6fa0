#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;

// Wreckage of a beaten attacker. It drifts off, rests, and holds something of use for whoever takes it apart. As long as
// the attack lasts it stays; after a victory it can be had for half a minute more. One card tells of all of it.
class ShipAttackDebris : public Component {
public:
    static void BeginAttack();
    static bool ConsumeSpawnedDuringAttack();   // at the end of a won one: whether it left anything
    static void TellHowToGetIt();               // in words the first times; an arrow leads to the nearest piece outside
    static bool CanSpawn(float spawnRoll);      // a random number from 0 to 1
    static Ref<ShipAttackDebris> SpawnAt(Vector3 position, bool guaranteed);   // by chance; none: nothing came of it
    static int SpawnBurstAt(Vector3 position, int count, float radius);        // answers how many there are

    void Initialize(float lifetimeSeconds);
    void InitializeSpawnMotion(Ref<Body> body);

    void OnEnable();                            // it was only hidden
    void Update();
    void OnDisable();

private:
    static void ForgetGone();
    static void PublishHudState();
    static void LeadToNearest();
    void Register();
    static inline std::vector<Ref<ShipAttackDebris>> ActiveDebris;
    static inline bool spawnedDuringAttack = false, attackInProgress = false, leads = false;
    static inline Ref<Object> ledTo;            // the arrow's piece

    bool initialized = false, movementStopped = false;
    float expiresAt = Infinity, stopMovementAt = 0, hiddenAt = 0;   // game time
    int displayedSecond = -1;
    Ref<Body> debrisBody;
};
