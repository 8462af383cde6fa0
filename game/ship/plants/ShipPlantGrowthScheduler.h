#pragma once

#include <vector>

#include "engine/object/Component.h"

class RoomPlantGrowth;

// The clock of all plants aboard, and what knows which of their cells water reaches.
class ShipPlantGrowthScheduler : public Component {
public:
    static constexpr float MaxAcceptedDeltaTime = 0.25f;   // s; a longer frame counts as this

    void Track(const Ref<RoomPlantGrowth>& growth);
    void Untrack(const Ref<RoomPlantGrowth>& growth);
    void Register(const Ref<RoomPlantGrowth>& growth);     // it has something to do each frame
    void Unregister(const Ref<RoomPlantGrowth>& growth) { std::erase(active, growth); }
    void RequestConnectivityRefresh();
    bool TryRemoveFarthestHydratedNode(const Ref<RoomPlantGrowth>& waterSource);

    void Update();

private:
    void RefreshConnectivity();
    std::vector<Ref<RoomPlantGrowth>> all, active;
    bool connectivityDirty = false;
};
