#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class RoomHazards;
class ShipHazardSettings;
class ShipHazardView;

// The clock of everything that burns and sparks aboard. From the second level on it tears a cable now and then.
class ShipHazardScheduler : public Component {
public:
    static constexpr const char* TimerKey = "__ShipHazardNextDamageV1";
    static inline Ref<ShipHazardScheduler> instance;
    Ref<ShipHazardSettings> Settings;

    bool IsSimulating() const;   // the game runs, the program isn't in the background, and the player isn't building
    void Register(Ref<RoomHazards> room);
    void Unregister(Ref<RoomHazards> room);
    Ref<ShipHazardView> FindNearestFire(Vector3 playerPosition) const;   // that can be reached from there
    void RequestSave();          // soon, and not too often

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Update();

private:
    void OnPaused(bool inBackground) { paused = inBackground; }
    void FlushSaveRequest();
    void TearACable();
    std::vector<Ref<RoomHazards>> rooms;
    float nextDamage = 0, tick = 0;   // s
    bool timerKnown = false, saveRequested = false, paused = false;
    double nextSaveRequest = 0;       // real time
};
