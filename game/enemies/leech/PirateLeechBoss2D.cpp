/*
 * Drives the leech from patrol through docking to the breach and back. Update ages the docking,
 * refreshes the walls and lets TickState choose a target and a speed; RecoverIfStuck and the
 * vomiting may override both before it steers and the chain follows. SetState changes the state,
 * resets the timers that the states share and stops the brood, vomit or charge that doesn't belong
 * to the next one. Between them, wallPoint and wallNormal hold the place to dock, exteriorRoute
 * and routeIndex the way there.
 */
#include "game/enemies/leech/PirateLeechBoss2D.h"

#include <utility>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MyPartikle.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/enemies/leech/show/OctoBossEffects2D.h"
#include "game/enemies/leech/show/PirateLeechBreachCharge2D.h"
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_ENUM(PirateLeechDesign::ChainMotion, ProceduralTrail, DampedFixedJoints)
DESCRIBE(PirateLeechBoss2D, bodySegmentPrefab, tailPrefab, authoredParts, segmentCount, segmentSpacing, speed, acceleration, turnSpeed,
         bodyFlexibility, bodyFollowDelay, chainMotion, jointFrequency, jointDampingRatio, segmentLinearDamping, segmentAngularDamping,
         attachedWaveForce, attachedWaveFrequency, attachedWavePhase, damping, approachSpeed, dockingSpeed, shipRooms, testWalls, hullMask,
         standOff, exteriorRouteClearance, exteriorGridCellSize, wormAvoidanceDistance, wormAvoidanceStrength, dockingMouth,
         swarmSpawnPoint, swarmEnemyPrefab, swarmCount, swarmSpawnInterval, vomitRange, vomitSeconds, vomitCooldown, holeSprite, tendrils,
         latchSeconds, breachSeconds, attachmentSeconds, attackRetrySeconds, stuckSeconds, stuckProgressDistance, effectsPrefab,
         sawEffectsPrefab, damageEffectsPrefab, breachChargePrefab, drillAudio, breachAudio, ownerID, BeginApproach, Patrol, KillBoss)

using PirateLeechExteriorPath2D::LineClear;

// --- Life -------------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::OnCreate() {
    playerContext = MyFunction::Shared();
    head = object->Get<PirateLeechPart2D>();
    headHitbox = object->Get<CircleCollider>();
    progressAnchor = patrolCenter = Position();
    BuildChain();
    MakeEffects();
    if (swarmSpawnPoint) swarmSpawnPoint->SetActive(false);
    // One tip for each tendril, as DrawTendrils goes through both by the same index.
    tendrilTips.assign(tendrils.size(), {});
    for (const Ref<LineRenderer>& tendril : tendrils) {
        if (tendril) tendril->SetEnabled(false);
    }
    // Goes through SetState rather than setting the field, so that the first attack also waits for
    // attackRetrySeconds.
    SetState(BossState::Patrol);
}

// Sounds that the leech brings along play where its effects do.
static void GiveSound(const Ref<OctoBossEffects2D>& effects, std::string_view channel, const Ref<AudioEvent_>& sound) {
    const Ref<Object> found = effects->object->FindChild(channel);
    const Ref<EfektRozw> effect = found ? found->Get<EfektRozw>() : nullptr;
    // Without the channel, its effect or a sound, the effect keeps the settings it came with.
    if (!effect || !sound) return;
    effect->Sound2D = false;
    effect->SoundPlay = true;
    effect->SoundToPlay = sound;
    effect->SourceSound = 1;
    effect->VolumeSound = 0.5f;
}

void PirateLeechBoss2D::MakeEffects() {
    auto channels = [this](const Ref<OctoBossEffects2D>& source, const char* name) -> Ref<OctoBossEffects2D> {
        if (!source) return nullptr;
        Ref<Object> made = Copy(source->object, Position());
        made->name = name;
        Ref<OctoBossEffects2D> result = made->Get<OctoBossEffects2D>();
        result->Initialize(ownerID, 1);
        if (MyPartikle::instance) return result;
        for (const Ref<EfektRozw>& effect : made->GetAllBelow<EfektRozw>(true)) {   // nobody is there to play these
            effect->SmokeRingLong = effect->MaleSkrawkiRound = effect->NewSkrawki = effect->NewSkrawkiSmall = false;
            effect->SmallExplosion = effect->ExplosionPart = effect->BlueIskry = effect->ShakeCam = false;
        }
        return result;
    };
    if (breachChargePrefab) {
        breachCharge = Copy(breachChargePrefab->object, Ref<Object>(object))->Get<PirateLeechBreachCharge2D>();
        breachCharge->Initialize(head);
    }
    if (damageEffectsPrefab) {
        Ref<Object> made = Copy(damageEffectsPrefab->object, Position());
        made->name = "Pirate Leech - own damage effects";
        damageEffects = made->Get<PirateLeechDamageEffects2D>();
    }
    if ((effects = channels(effectsPrefab, "Pirate Leech - effect channels"))) GiveSound(effects, "On FINAL Explosion", breachAudio);
    if ((sawEffects = channels(sawEffectsPrefab, "Pirate Leech - drill channels"))) GiveSound(sawEffects, "On Saw Contact", drillAudio);
}

void PirateLeechBoss2D::OnEnable() {
    ActiveWorms.push_back(this);
    // OnDisable cancelled the charge, so the state is entered anew: the charge begins again and
    // the drilling takes its full time once more.
    if (State == BossState::Breach && breachCharge) SetState(BossState::Breach);   // it was frozen while it drilled
}

void PirateLeechBoss2D::OnDisable() {
    std::erase(ActiveWorms, this);
    StopSwarm();
    StopPlayerVomit(true);
    if (breachCharge) breachCharge->Cancel();
}

void PirateLeechBoss2D::OnDestroy() {
    // OnDisable does this too. Erasing twice does no harm, while a pointer left in the list would
    // outlive the leech.
    std::erase(ActiveWorms, this);
    if (effects) effects->Retire();
    if (sawEffects) sawEffects->Retire();
    if (damageEffects) damageEffects->Retire();
    if (holeInstance) Destroy(holeInstance);
    // As long as it hangs below the leech it goes with it. After a breach it stands alone and
    // would be left behind.
    if (swarmSpawnPoint && !swarmSpawnPoint->IsBelow(*object)) Destroy(swarmSpawnPoint);
    // The head isn't in the chain: it is a part of this very object.
    for (const Ref<PirateLeechPart2D>& part : chain) {
        if (part) Destroy(Ref<Object>(part->object));
    }
}

Vector2 PirateLeechBoss2D::Position() const { return object->Position().XY(); }

bool PirateLeechBoss2D::SwarmHookActive() const { return swarmSpawnPoint && swarmSpawnPoint->ActiveSelf(); }

void PirateLeechBoss2D::ConfigureShip(Ref<ShipRooms> rooms, LayerMask mask) {
    shipRooms = rooms;
    hullMask = mask;
}

// --- Orders -----------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::BeginApproach() {
    // Has to come before SetState, as Docked reads the state that is being left.
    if (Docked()) {
        previousDockWall = wall;
        Play(OctoBossEffectKind::SawEnd, wallPoint);
        if (swarmSpawnPoint) swarmSpawnPoint->SetActive(false);
    }
    // A unit normal has a squared length of 1 and an unset one 0, so 0.5 tells them apart.
    retreatNormal = wallNormal.LengthSquared() > 0.5f ? wallNormal : Vector2();
    followTarget = nullptr;
    exteriorRoute.clear();
    routeIndex = 0;
    SetState(BossState::ChooseDockTarget);
}

void PirateLeechBoss2D::Patrol() {
    wall = nullptr;
    followTarget = nullptr;
    manualTargetUntil = 0;
    SetState(BossState::Patrol);
}

void PirateLeechBoss2D::FollowTarget(Ref<Object> target) {
    followTarget = target;
    SetState(BossState::Patrol);
}

void PirateLeechBoss2D::TurnBy(float degrees) {
    constexpr float Ahead = 12, Long = 3;
    followTarget = nullptr;
    // Turns by means of a goal 12 units away in the new direction, which TickPatrol steers for
    // during the next 3 s. Entering the patrol again also puts off the next attack.
    manualTarget = Position() + Rotate(object->Right().XY(), degrees) * Ahead;
    manualTargetUntil = Time::Now() + Long;
    SetState(BossState::Patrol);
}

void PirateLeechBoss2D::ForceLatch() {
    // Without a valid wall the order is ignored, since docking steers by its point and normal.
    if (WallValid(wall)) SetState(BossState::Latch);
}

void PirateLeechBoss2D::ForceBreach() {
    if (WallValid(wall)) SetState(BossState::Breach);
}

void PirateLeechBoss2D::DamageSegment(int chainIndex, int damage) {
    // Index 0 is the head and 1 the first link behind it, so with 5 links 0 to 5 are known. Other
    // numbers do nothing.
    const bool known = chainIndex >= 0 && chainIndex <= static_cast<int>(chain.size());
    const Ref<PirateLeechPart2D> part = !known ? nullptr : chainIndex == 0 ? head : chain[static_cast<size_t>(chainIndex - 1)];
    if (part) part->ApplyDamage(damage, part->object->Position().XY());
}

void PirateLeechBoss2D::SuspendBreachChargeColor(const PirateLeechPart2D& part) {
    if (head == &part && breachCharge) breachCharge->SuspendColor();
}

// --- States -----------------------------------------------------------------------------------------------------------

void PirateLeechBoss2D::SetState(BossState next) {
    // Death is final: no later order or timer brings the leech back.
    if (State == BossState::Death) return;
    // Once the chain was built, a head that has lost all of it dies at its next change of state,
    // whichever was asked for.
    if (built && chain.empty()) next = BossState::Death;
    // The brood starts in Breach, just before the change to Attached, so these two have to let it
    // run.
    if (next != BossState::Breach && next != BossState::Attached) StopSwarm();
    if (next != BossState::Patrol) StopPlayerVomit(next == BossState::Death);
    // Attached neither begins nor cancels the charge, because CompleteBreach has just completed
    // it.
    if (breachCharge && next == BossState::Breach) breachCharge->Begin(breachSeconds);
    else if (breachCharge && next != BossState::Attached) breachCharge->Cancel();

    State = next;
    // Entering the same state again resets these as well. An escape under way ends with the state
    // it began in.
    stateTime = stalledSeconds = escapeUntil = 0;
    progressAnchor = Position();
    consecutiveStalls = 0;
    // Counts from the latch on, so attachmentSeconds has to cover latching and drilling too, not
    // just the time spent attached.
    if (next == BossState::Latch) attachmentElapsed = 0;
    if (next == BossState::Patrol) nextAttackRetryTime = Time::Now() + attackRetrySeconds;
    if (Docked()) headKnockbackVelocity = {};
    if (next != BossState::Death) return;

    if (head) head->SetTargetable(false);
    if (swarmSpawnPoint) swarmSpawnPoint->SetActive(false);
    for (const Ref<LineRenderer>& tendril : tendrils) {
        if (tendril) tendril->SetEnabled(false);
    }
    // Only a head without a chain goes on to set the pulse clock and lose its speed at once.
    if (!chain.empty()) return;
    nextSoloDeathPulseTime = Time::Now();
    velocity = headKnockbackVelocity = {};
}

bool PirateLeechBoss2D::InShipContext() const { return shipRooms || MyShip_Manager::instance || detachedFragment; }

void PirateLeechBoss2D::Update() {
    constexpr float LongestStep = 0.05f;
    if (Docked()) {
        attachmentElapsed += Time::Delta();
        if (attachmentElapsed >= attachmentSeconds) BeginApproach();
    }
    if (State == BossState::Death) return TickDeath(Time::Delta());
    if (Time::Now() >= nextGeometryRefreshTime) RefreshGeometry();

    // A long frame moves the leech by 0.05 s at most, so that it doesn't leap through a wall. The
    // docking, stall and death clocks get the whole time: of a 0.2 s frame they count 0.2.
    const float dt = std::min(Time::Delta(), LongestStep);
    stateTime += dt;
    // A state that sets no target keeps the leech where it is.
    Vector2 target = Position();
    float wantedSpeed = speed;
    TickState(dt, target, wantedSpeed);
    RecoverIfStuck(target, wantedSpeed, Time::Delta());
    TickPlayerVomit();
    // Comes last, so that while it gags or spits it creeps towards the player, whatever the state
    // wanted.
    if (vomitPhase != Vomit::None && playerContext->Player) {
        target = playerContext->Player->Position().XY();
        wantedSpeed = 0.5f;
    }
    // The steps above can end in Death through SetState, and then it no longer steers.
    if (State == BossState::Death) return;
    Steer(target, wantedSpeed, dt);
    MoveChain(dt);
    if (head) head->VisualTick(Time::Now());
    DrawTendrils(dt);
}

// Rooms are built, moved and blown up while it is on its way.
void PirateLeechBoss2D::RefreshGeometry() {
    constexpr float Every = 1, Moved = 0.5f, Turned = 0.99f, SampleStep = 0.45f;
    nextGeometryRefreshTime = Time::Now() + Every;
    const bool hadRooms = !roomFootprints.empty();
    // Kept from before the refresh, to see below how far the docking place has moved.
    const Vector2 point = wallPoint, normal = wallNormal;
    GatherWalls(false);
    // The last room is gone, so the old route leads nowhere. It waits while the leech spits, since
    // leaving the patrol would break that off.
    if (hadRooms && roomFootprints.empty() && vomitPhase == Vomit::None) {
        exteriorRoute.clear();
        return SetState(BossState::ChooseDockTarget);
    }
    if (roomFootprints.empty() || State != BossState::Approach) return;
    if (!RefreshWall()) return SetState(BossState::ChooseDockTarget);
    // A new route is due when the point moved by more than half a unit or the normal turned by
    // more than about 8 degrees, whose cosine is 0.99.
    const bool changed = (wallPoint - point).LengthSquared() > Moved * Moved || Dot(wallNormal, normal) < Turned;
    const Vector2 next = routeIndex < exteriorRoute.size() ? exteriorRoute[routeIndex] : FinalApproach();
    // The place is the same, but a new room may stand in the way. Only the stretch to the next
    // point is tested, with a little more room than the head needs.
    if (!changed && LineClear(roomFootprints, Position(), next, GetHeadRadius() + 0.1f, SampleStep)) return;
    if (!PlanExteriorRoute()) SetState(BossState::ChooseDockTarget);
}

void PirateLeechBoss2D::TickState(float dt, Vector2& target, float& wantedSpeed) {
    constexpr float TryEvery = 0.45f, Drift = 0.45f;
    switch (State) {
    case BossState::Patrol: return TickPatrol(dt, target);
    case BossState::ChooseDockTarget:
        // Until the next try is due the state stays and the leech waits in its place.
        if (Time::Now() < nextRouteAttemptTime) return;
        nextRouteAttemptTime = Time::Now() + TryEvery;
        // A route is planned only once a wall is chosen. If either fails, the patrol begins again
        // and with it the wait for the next attack.
        return SetState(ChooseWall() && PlanExteriorRoute() ? BossState::Approach : BossState::Patrol);
    case BossState::Approach:
        if (!RefreshWall()) return SetState(BossState::ChooseDockTarget);
        target = NextExteriorWaypoint(FinalApproach());
        wantedSpeed = approachSpeed;
        // Near the goal isn't enough while route points are left: the last of them have to be
        // passed first.
        if (routeIndex >= exteriorRoute.size() && Distance(Position(), target) < 0.6f) SetState(BossState::Align);
        return;
    case BossState::Align:
    case BossState::Latch:
    case BossState::Breach:
    case BossState::Attached: return TickDocking(dt, target, wantedSpeed);
    case BossState::Damaged:
    case BossState::Severed:
        target = Position() + object->Right().XY() * 3;
        if (stateTime <= Drift) return;
        // A piece that was torn off attacks at once, while the others go back on patrol and wait.
        if (detachedFragment) BeginApproach();
        else SetState(BossState::Patrol);
        return;
    case BossState::Death: return;
    }
}

void PirateLeechBoss2D::TickPatrol(float dt, Vector2& target) {
    constexpr float Reach = 5;
    patrolPhase += dt * 0.4f;
    const Vector2 here = target;
    const Vector2 center = InShipContext() && playerContext->Player ? playerContext->Player->Position().XY() : patrolCenter;
    // A followed target comes first, then the goal of TurnBy while its time lasts, then a winding
    // curve up to 5 units from the centre each way. At phase 0 that is 5 to the right and 0 up.
    if (followTarget) target = followTarget->Position().XY();
    else if (Time::Now() < manualTargetUntil) target = manualTarget;
    else target = center + Vector2(std::cos(patrolPhase), std::sin(0.73f * patrolPhase)) * Reach;
    if (!InShipContext() || followTarget || vomitPhase != Vomit::None || Time::Now() < std::max(escapeUntil, nextAttackRetryTime)) return;
    BeginApproach();
    // The patrol's goal no longer counts, so it stays put until the new state sets one.
    target = here;
}

// From the place before the wall to the hole in it.
void PirateLeechBoss2D::TickDocking(float dt, Vector2& target, float& wantedSpeed) {
    constexpr float Turning = 0.7f, Patience = 6, DrillEvery = 0.3f;
    wantedSpeed = dockingSpeed;
    if (State == BossState::Align) {
        if (!RefreshWall()) return SetState(BossState::ChooseDockTarget);
        target = wallPoint + wallNormal * standOff;
        if (stateTime > Turning && Distance(Position(), target) < 0.5f) return SetState(BossState::Latch);
        // The place before the wall can't be reached, so after 6 s it looks for another instead of
        // pushing on.
        if (stateTime > Patience) {   // something keeps it away
            previousDockWall = wall;
            SetState(BossState::ChooseDockTarget);
        }
        return;
    }
    // Update has already added dt, so stateTime equals dt on the first frame of a state.
    const bool begins = stateTime < 2 * dt;
    if (State == BossState::Latch) {
        if (!RefreshWall()) return SetState(BossState::ChooseDockTarget);
        // Draws the head in evenly: from a standOff of 3 to a docking distance of 1, it is 2 away
        // at half time.
        target = wallPoint + wallNormal * Lerp(standOff, DockingHeadDistance(), stateTime / latchSeconds);
        if (begins) Play(OctoBossEffectKind::Landing, wallPoint);
        if (stateTime >= latchSeconds) SetState(BossState::Breach);
        return;
    }
    target = wallPoint + wallNormal * DockingHeadDistance();
    // Leaves before the wall is tested below: the breach has destroyed it, and wallPoint alone
    // still marks the place.
    if (State == BossState::Attached) {
        wantedSpeed = 0;
        return;
    }
    if (!WallValid(wall)) return SetState(BossState::ChooseDockTarget);
    wantedSpeed = 0.3f * dockingSpeed;
    if (breachCharge) breachCharge->SetProgress(stateTime / breachSeconds);
    if (begins) Play(OctoBossEffectKind::SawStart, wallPoint);
    // Plays whenever stateTime passes a multiple of 0.3, whatever the frame rate: from 0.29 to
    // 0.31 the number goes from 0 to 1.
    if (FloorToInt((stateTime - dt) / DrillEvery) != FloorToInt(stateTime / DrillEvery)) Play(OctoBossEffectKind::SawContact, wallPoint);
    if (stateTime < breachSeconds) return;
    CompleteBreach();
    SetState(BossState::Attached);
}

void PirateLeechBoss2D::Play(OctoBossEffectKind kind, Vector2 point) {
    // Relies on the order in the enum: the kinds for the drill lie together from SawStart to
    // SawEnd, and a new one has to go between them.
    const bool drill = kind >= OctoBossEffectKind::SawStart && kind <= OctoBossEffectKind::SawEnd;
    if (const Ref<OctoBossEffects2D>& set = drill ? sawEffects : effects) set->Play(kind, point, -wallNormal);
}

Vector2 PirateLeechBoss2D::NextExteriorWaypoint(Vector2 finalApproach) {
    // Several points can be passed in one frame when they lie close together. The index only
    // grows, so it doesn't turn back to a point it has passed.
    constexpr float Reached = 0.55f;
    while (routeIndex < exteriorRoute.size() && Distance(Position(), exteriorRoute[routeIndex]) < Reached) ++routeIndex;
    return routeIndex < exteriorRoute.size() ? exteriorRoute[routeIndex] : finalApproach;
}

// --- When it doesn't get on -------------------------------------------------------------------------------------------

void PirateLeechBoss2D::RecoverIfStuck(Vector2& target, float& wantedSpeed, float seconds) {
    const Vector2 here = Position();
    auto moves = [&] {
        stalledSeconds = 0;
        progressAnchor = here;
    };
    // Docking is slow or still on purpose, and so is spitting. Only patrol and approach have to
    // make headway.
    if ((State != BossState::Patrol && State != BossState::Approach) || vomitPhase != Vomit::None) return moves();
    // The escape overrides the state's target until it is within one unit of its goal or the time
    // is up.
    if (Time::Now() < escapeUntil) {
        target = escapeTarget;
        wantedSpeed = speed;
        if (Distance(here, escapeTarget) > 1) return;
        escapeUntil = 0;
        moves();
    }
    // One that is slow or almost there isn't stuck.
    if (wantedSpeed < 0.5f || Distance(here, target) < 2) return moves();
    // Measured from a fixed anchor and not from the last frame, so circling on a small spot counts
    // as a stall too.
    if (Distance(here, progressAnchor) >= stuckProgressDistance) {
        consecutiveStalls = 0;
        return moves();
    }
    stalledSeconds += seconds;
    if (stalledSeconds < stuckSeconds) return;
    moves();
    // The first stall tries an escape. A second one without headway in between gives up the way
    // and chooses a wall anew, if there are any.
    if (++consecutiveStalls >= 2 && !candidates.empty()) {
        BeginApproach();
        target = here;
    } else if (FindEscape()) {
        target = escapeTarget;
        wantedSpeed = speed;
    } else if (!candidates.empty()) {
        BeginApproach();
    }
}

// Any free direction out of eight.
bool PirateLeechBoss2D::FindEscape() {
    constexpr float Far = 6, Long = 3, SampleStep = 0.45f;
    const Vector2 here = Position();
    // The first direction is random, so that a failed escape isn't tried the same way again. Eight
    // steps of 45 degrees make the full round.
    const float base = Random::Range(0.0f, 360.0f), radius = GetHeadRadius();
    for (int i = 0; i < 8; ++i) {
        const Vector2 way = Direction(base + 45 * static_cast<float>(i)), goal = here + way * Far;
        if (!roomFootprints.empty() && !LineClear(roomFootprints, here, goal, radius + 0.05f, SampleStep)) continue;
        // With no rooms known but a hull, it may only go away from the middle of the hull.
        if (hullReady && roomFootprints.empty() && Dot(way, here - hullBounds.center.XY()) < 0) continue;
        // Casts the head's circle over all 6 units, so the whole way has to be free and not just
        // its end.
        if (Physics::CircleCast(here, radius, way, Far, ContactFilter(hullMask, false))) continue;
        escapeTarget = goal;
        escapeUntil = Time::Now() + Long;
        return true;
    }
    return false;
}
