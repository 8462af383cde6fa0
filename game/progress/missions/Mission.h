#pragma once

#include "engine/object/Asset.h"
#include "game/progress/missions/MissionsManager.h"

// A small goal beside the action, or a tutorial. One object each: MissionsManager keeps it, and it runs again and again.
class Mission : public Asset {
public:
    MissionsManager::MisionType misionType;
    bool isMissionActive = false;   // of those that look now and then whether they are done

    explicit Mission(MissionsManager::MisionType type = {}) : misionType(type) {}

    // It begins. Done, it tells the manager: MisjaWykonana(this).
    virtual void StartMission(Ref<MissionsManager> missionsManager) = 0;
    // Stops all that it began: it is done, given up or cleared. May come twice, and when it never ran. It leaves
    // MissionsToComplete alone.
    virtual void CancelMission() = 0;
};
