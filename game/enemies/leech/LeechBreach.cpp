/*
 * Carries out the breach of a docked leech. CompleteBreach takes the docked wall and its nearest
 * neighbour on each side, adds what is stacked on them, strikes them all with blows as large as
 * their hit points, shows a hole and starts ReleaseSwarm. That routine lasts many frames and looks
 * at the state again after each wait, since the leech may let go meanwhile. DrawTendrils stands
 * apart from this and bends the lines from the body to the wall, frame by frame.
 */
#include <algorithm>
#include <utility>

#include "engine/ai/Paths.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/fights/Contracts.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/enemies/leech/show/OctoBossEffects2D.h"
#include "game/enemies/leech/show/PirateLeechBreachCharge2D.h"
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"
#include "game/ship/walls/BoxLife.h"

// What a docked leech does to the ship: it tears a hole and lets its brood in.

using PirateLeechExteriorPath2D::IsBlocked;

// --- The hole ---------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::CompleteBreach() {
    Ref<Collider> left, right;
    // Comes before the blows, as the neighbours are measured against the wall while it stands. It
    // also fills candidates, which AddBreachSlot searches next.
    FindBreachNeighbours(left, right);
    breachTargets.clear();
    for (const Ref<Collider>& panel : {wall, left, right}) AddBreachSlot(panel);
    LastBreachPanelCount = 0;
    // Goes through a copy, so that breachTargets may change while the panels are struck.
    for (const Ref<Collider>& panel : std::vector(breachTargets)) DestroyBreachWall(panel);
    if (breachCharge) breachCharge->Complete();
    Play(OctoBossEffectKind::FinalExplosion, wallPoint);

    if (holeSprite) {
        if (holeInstance) Destroy(holeInstance);
        holeInstance = Copy(holeSprite->object, wallPoint);
        holeInstance->name = "Pirate Leech breach - visual placeholder";
        holeInstance->SetLocalScale(2.1f);
        holeInstance->SetActive(true);
    }
    if (!swarmSpawnPoint) return;
    // Taken off the leech, so that it stays in the hole when the leech moves on. From then on
    // OnDestroy has to destroy it by itself.
    swarmSpawnPoint->SetParent(nullptr);
    swarmSpawnPoint->SetPosition(wallPoint - wallNormal * 0.18f);
    swarmSpawnPoint->SetActive(true);
    SwarmSpawnReady.RaiseGuarded(swarmSpawnPoint);
    // One brood at a time: the handle is emptied when the routine ends or is stopped, and only
    // then can another start.
    if (swarmEnemyPrefab && !swarmRoutine) swarmRoutine = StartRoutine(ReleaseSwarm(wallPoint, wallNormal));
}

// The nearest panel on each side, in line with the wall and touching it.
void PirateLeechBoss2D::FindBreachNeighbours(Ref<Collider>& left, Ref<Collider>& right) {
    constexpr float InLine = 0.35f, Beside = 0.01f;
    if (!WallValid(wall)) return;
    GatherWalls(true);
    const Vector2 along = wallNormal.Perpendicular(), middle = wall->GetBounds().center.XY();
    // Several colliders can belong to one block. Those of the docked block are no neighbours.
    const Ref<ITakeDamage> own = wall->object->GetAbove<ITakeDamage>();
    float leftAway = Infinity, rightAway = Infinity;
    for (const Ref<Collider>& panel : candidates) {
        if (panel == wall || !BreachWallValid(panel) || panel->object->GetAbove<ITakeDamage>() == own) continue;
        const Vector2 center = panel->GetBounds().center.XY(), outer = panel->ClosestPoint(center + wallNormal * 10);
        // The panel's outer face has to lie within 0.35 of the plane of the docked wall, and the
        // spot 0.15 before it must be outside the rooms. This drops inner walls and panels that
        // face another way.
        if (std::fabs(Dot(outer - wallPoint, wallNormal)) > InLine || IsBlocked(roomFootprints, outer + wallNormal * 0.15f, 0)) continue;
        const Vector2 edge = wall->ClosestPoint(center);
        const float gap = panel->Enabled() ? wall->DistanceTo(*panel).distance : Distance(edge, panel->ClosestPoint(edge));
        if (gap > InLine) continue;
        const float aside = Dot(center - middle, along);
        // The nearest on either side wins: of panels at -2, -1 and 1.5 along the wall, left is the
        // one at -1 and right the one at 1.5. One within 0.01 of the middle lies on neither side
        // and is passed over.
        if (aside < -Beside && -aside < leftAway) leftAway = -aside, left = panel;
        else if (aside > Beside && aside < rightAway) rightAway = aside, right = panel;
    }
}

// The panel and all that are stacked on its place.
void PirateLeechBoss2D::AddBreachSlot(const Ref<Collider>& target) {
    constexpr float SamePlace = 0.35f;
    if (!BreachWallValid(target)) return;
    auto add = [this](const Ref<Collider>& panel) {
        // A panel can lie in reach of two slots. Without this test it would be struck and counted
        // twice.
        if (std::ranges::find(breachTargets, panel) == breachTargets.end()) breachTargets.push_back(panel);
    };
    add(target);
    const Vector2 center = target->GetBounds().center.XY();
    for (const Ref<Collider>& panel : candidates) {
        if (BreachWallValid(panel) && Distance(panel->GetBounds().center.XY(), center) < SamePlace) add(panel);
    }
}

void PirateLeechBoss2D::DestroyBreachWall(const Ref<Collider>& target) {
    // Asked again here, because an earlier blow may have taken this panel along.
    if (!BreachWallValid(target)) return;
    const Ref<ITakeDamage> block = target->object->GetAbove<ITakeDamage>();
    const Vector2 point = target->ClosestPoint(target->GetBounds().center.XY() + wallNormal * 10);
    // One blow worth all the points that are left: a block with 40 gets 40, and one that reports 0
    // still gets 1.
    DamageInfo blow(Ref<Object>(object), std::max(block->HitPoints(), 1), ownerID, -wallNormal, 0, DamageType::Rozerwanie, point);
    block->TakeDamage(blow);
    ++LastBreachPanelCount;
    const Ref<BoxLife> panel = target->object->GetAbove<BoxLife>();
    if (breachCharge) breachCharge->PlayExtraMetal(panel ? panel->EfektRozw_ : nullptr, point, -wallNormal);
}

// --- The brood --------------------------------------------------------------------------------------------------------

Routine PirateLeechBoss2D::ReleaseSwarm(Vector2 breach, Vector2 outward) {
    constexpr float Charge = 1.2f;
    // The leech becomes Attached only after CompleteBreach has returned. Without this frame's wait
    // the test below could still find it in Breach and call the brood off.
    co_await NextFrame();
    if (State != BossState::Attached) co_return StopSwarm();
    if (head) head->PlaySwarmCharge(Charge);
    if (damageEffects) damageEffects->PlaySwarmCharge(dockingMouth ? dockingMouth->Position().XY() : breach, -outward);
    co_await Seconds(Charge);
    if (head) head->StopSwarmCharge();
    if (State != BossState::Attached) co_return StopSwarm();
    // Refreshes the 5 by 5 square around the hole before the first of the brood is let in.
    Paths::Refresh({breach.x - 2.5f, breach.y - 2.5f, 5, 5});   // there is a way in now
    for (int i = 0; i < swarmCount && State == BossState::Attached; ++i) {
        // The normal points out of the ship, so this is 0.8 inside the wall and up to 0.3 to
        // either side. The velocity below leads further in.
        const Vector2 place = breach - outward * 0.8f + outward.Perpendicular() * Random::Range(-0.3f, 0.3f);
        const Ref<Object> enemy = Pools::Get("P").Take(swarmEnemyPrefab, place);
        if (const Ref<Body> body = enemy->Get<Body>()) body->SetVelocity(outward * -2);
        if (damageEffects) damageEffects->PlaySwarmSpawn(place, -outward);
        ++SpawnedSwarmCount;
        SwarmEnemySpawned.RaiseGuarded(enemy);
        co_await Seconds(swarmSpawnInterval);
    }
    swarmRoutine = {};
}

void PirateLeechBoss2D::StopSwarm() {
    // The member is empty before Stop runs, so a later breach finds it free.
    std::exchange(swarmRoutine, {}).Stop();
    if (head) head->StopSwarmCharge();
}

// --- Tendrils ---------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::DrawTendrils(float dt) {
    const Vector2 right = object->Right().XY(), up = object->Up().XY();
    for (size_t k = 0; k < tendrils.size() && k < tendrilTips.size(); ++k) {
        const Ref<LineRenderer>& tendril = tendrils[k];
        if (!tendril) continue;
        tendril->SetEnabled(Docked());
        if (!Docked()) continue;
        const float side = k % 2 ? -1.0f : 1.0f;
        const Vector2 root = Position() + right * 0.9f + up * (side * 0.55f);
        Vector2& tip = tendrilTips[k];
        float reach = 1;
        if (State == BossState::Latch) {             // they shoot out, grip and tighten
            // The reach grows from 0 to 1 in the first 68 percent of the latch and then stays:
            // with latchSeconds 1 it is half way at 0.34 s.
            reach = Clamp01(stateTime / (0.68f * latchSeconds));
            // Starts at the body, or the tip would come from where the last docking left it.
            if (stateTime < 2 * dt) tip = root;
        }
        const Vector2 anchor = wallPoint + up * (side * (1.1f + 0.2f * static_cast<float>(k)));
        // Follows by a share of the gap, at most all of it: at dt 0.05 that is 60 percent.
        tip += (root + (anchor - root) * reach - tip) * Clamp01(12 * dt);
        // The middle hangs out to the side by 0.55 and is drawn in to about 0.36 as the reach
        // becomes full.
        const Vector2 bend = root + (tip - root) * 0.5f + up * (side * 0.55f * (1 - 0.35f * reach));
        tendril->points = {root, bend, tip};
    }
}
