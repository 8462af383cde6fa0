#pragma once

#include "engine/object/Component.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"
#include "game/enemies/mechs/Mechs.h"

// Ground can be dug away below a mech. This lets go every foot that stands on nothing, and the shot it was about to fire.
class CreatureQztSupportMonitor2D : public Component {
public:
    static constexpr int Order = MechOrder::Support;

    int ReleasedFeet = 0;
    int QueryCount() const { return queries.Queries; }

    void OnCreate();
    void OnEnable();
    void PhysicsStep();
    void OnDisable();

private:
    void TerrainChanged(Cell cell);
    bool Present(const SurfaceAnchor2D& anchor);
    void LoseStance();

    Ref<ProceduralCreature2D> creature;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureLandingPlanner2D> landing;
    CreatureWorldQueries2D queries;
    bool dirty = false;          // looks again at once
    float nextCheck = 0;         // game time

    // All of them together ask this much in a frame.
    static constexpr int ProbesAFrame = 24;
    static inline int budgetFrame = -1, budget = 0;
};
