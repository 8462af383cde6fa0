/*
 * Checks with short rays whether the ground under planted feet, and under the landing places of
 * stepping ones, is still there. A destroyed cell marks the monitor dirty and cancels the stance
 * at once; PhysicsStep then looks without waiting for its usual 0.18 s. All monitors share one ray
 * budget per frame.
 */
#include "game/enemies/mechs/body/CreatureQztSupportMonitor2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureLandingPlanner2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"

DESCRIBE(CreatureQztSupportMonitor2D)

void CreatureQztSupportMonitor2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    combat = object->Get<CreatureCombatDriver2D>();
}

void CreatureQztSupportMonitor2D::OnEnable() {
    Actions::CellIsDestroy.Add(this, &CreatureQztSupportMonitor2D::TerrainChanged);
    dirty = true;
    nextCheck = Time::Now() + static_cast<float>(std::abs(object->Id()) % 11) * 0.015f;   // not all in one step
}

void CreatureQztSupportMonitor2D::OnDisable() { Actions::CellIsDestroy.Remove(this, &CreatureQztSupportMonitor2D::TerrainChanged); }

void CreatureQztSupportMonitor2D::LoseStance() {
    if (!combat) return;
    combat->Cancel();
    combat->ResetPosture();
}

void CreatureQztSupportMonitor2D::TerrainChanged(Cell) {
    dirty = true;
    LoseStance();
    if (!landing) landing = object->Get<CreatureLandingPlanner2D>();
    if (landing && landing->HasSite()) landing->Invalidate(CreatureLandingIssue2D::PlatformLost);
}

bool CreatureQztSupportMonitor2D::Present(const SurfaceAnchor2D& anchor) {
    if (!CreatureLandingSite2D::Active(anchor)) return false;
    // The ray starts one margin above the anchor and ends one below, 0.04 each way at size 1. The
    // normal may differ by about 31 degrees.
    const float margin = 0.04f * creature->SizeScale();
    RayHit hit;
    return queries.GroundRay(anchor.Point() + Vector2(0, margin), 2 * margin, creature->groundMask, creature.get(), hit) &&
           Distance(hit.point, anchor.Point()) <= margin && Dot(hit.normal, anchor.Normal()) > 0.85f;
}

void CreatureQztSupportMonitor2D::PhysicsStep() {
    if (CreatureQztPlayerSensor2D::Paused() || !creature || !creature->Ready || !creature->MotorEnabled || creature->Legs.empty()) return;
    if (!dirty && Time::Now() < nextCheck) return;
    // The first monitor in a new frame refills the shared budget. Four legs cost 8 of the 24,
    // enough for three such mechs.
    if (std::exchange(budgetFrame, Time::Frame()) != Time::Frame()) budget = ProbesAFrame;
    const int cost = 2 * static_cast<int>(creature->Legs.size());
    // Leaves dirty and nextCheck untouched, so a mech that got no turn tries again in the next
    // step.
    if (budget < cost) return;
    budget -= cost;
    dirty = false;
    nextCheck = Time::Now() + 0.18f;

    for (size_t i = 0; i < creature->Legs.size(); ++i) {
        const ProceduralLeg2D& leg = creature->Legs[i];
        // A free leg has no support to lose; a planted one is judged by its anchor, a moving one
        // by where it will land.
        if (leg.phase == FootPhase::Free || Present(leg.phase == FootPhase::Planted ? leg.anchor : leg.landing)) continue;
        creature->ReleaseLegForImpact(static_cast<int>(i), 0);
        ++ReleasedFeet;
        LoseStance();
    }
}
