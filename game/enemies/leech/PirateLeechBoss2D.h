#pragma once

#include <span>
#include <unordered_set>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"
#include "game/enemies/leech/hull/PirateLeechExteriorPath2D.h"

class AudioEvent_;
class Body;
class CircleCollider;
class Collider;
class LineRenderer;
class MyFunction;
class OctoBossEffects2D;
class PirateLeechBreachCharge2D;
class PirateLeechDamageEffects2D;
class PirateLeechPart2D;
class RoomInfo;
class ShipRooms;
class SpriteRenderer;
enum class OctoBossEffectKind : int;

// What a leech is made of and how it behaves. A rear that lives on takes all of it over at once.
struct PirateLeechDesign {
    enum class ChainMotion {
        ProceduralTrail = 0,     // segments follow the head's trail
        DampedFixedJoints = 1    // every segment is a body tied to the one before
    };

    // --- Body
    Ref<PirateLeechPart2D> bodySegmentPrefab, tailPrefab;   // templates
    std::vector<Ref<PirateLeechPart2D>> authoredParts;      // or those already there
    int segmentCount = 6;                    // besides head and tail
    float segmentSpacing = 2.35f;
    float speed = 5, acceleration = 7, turnSpeed = 130;     // units/s, units/s², degrees/s
    float bodyFlexibility = 0.45f, bodyFollowDelay = 0.13f; // of a trail
    ChainMotion chainMotion = ChainMotion::ProceduralTrail;
    float jointFrequency = 1.7f, jointDampingRatio = 0.42f;
    float segmentLinearDamping = 0.25f, segmentAngularDamping = 0.8f;
    float attachedWaveForce = 8, attachedWaveFrequency = 3.3f, attachedWavePhase = 0.72f;   // of the docked body
    float damping = 0.38f;

    // --- Ways
    float approachSpeed = 4.2f, dockingSpeed = 1.3f;
    Ref<ShipRooms> shipRooms;
    std::vector<Ref<Collider>> testWalls;    // where there is no ship
    LayerMask hullMask = LayerMask::Of({OnLayer::Default});
    float standOff = 2.7f;                   // from the wall, before it docks
    float exteriorRouteClearance = 1.2f, exteriorGridCellSize = 1;
    float wormAvoidanceDistance = 5, wormAvoidanceStrength = 3;

    // --- Attack
    Ref<Object> dockingMouth, swarmSpawnPoint;
    Ref<Object> swarmEnemyPrefab;            // template
    int swarmCount = 30;
    float swarmSpawnInterval = 0.08f;
    float vomitRange = 10, vomitSeconds = 3, vomitCooldown = 5;
    Ref<SpriteRenderer> holeSprite;
    std::vector<Ref<LineRenderer>> tendrils;
    float latchSeconds = 1.6f, breachSeconds = 1.8f;
    float attachmentSeconds = 20;            // from the first grip on
    float attackRetrySeconds = 12;
    float stuckSeconds = 3, stuckProgressDistance = 0.6f;

    // --- Show; templates
    Ref<OctoBossEffects2D> effectsPrefab, sawEffectsPrefab;
    Ref<PirateLeechDamageEffects2D> damageEffectsPrefab;
    Ref<PirateLeechBreachCharge2D> breachChargePrefab;
    Ref<AudioEvent_> drillAudio, breachAudio;
    int ownerID = 40500;                     // damage of this side doesn't hurt it
};

// A long pirate machine that drills itself into the ship. It patrols, flies round the rooms to a wall, grips it, breaks
// it open and lets its brood in. Shot through in the middle, its rear grows a mouth of its own.
//
// This component sits on the head. Its body: body/; the ship's hull and the way round it: hull/; what is seen: show/.
class PirateLeechBoss2D : public Component, public PirateLeechDesign {
public:
    enum class BossState { Patrol, ChooseDockTarget, Approach, Align, Latch, Breach, Attached, Damaged, Severed, Death };
    using Footprints = PirateLeechExteriorPath2D::Footprints;

    static inline std::vector<PirateLeechBoss2D*> ActiveWorms;

    Event<Ref<Object>> SwarmSpawnReady;              // the hull is open; the object stands in the hole
    Event<Ref<Object>> SwarmEnemySpawned;
    Event<Ref<PirateLeechBoss2D>> FragmentCreated;   // a rear lives on

    BossState State = BossState::Patrol;
    int SpawnedSwarmCount = 0;
    int LastBreachPanelCount = 0;                    // panels that the last breach broke

    int ID() const { return ownerID; }
    bool UsesFixedJoints() const { return chainMotion == ChainMotion::DampedFixedJoints; }
    const std::vector<Ref<PirateLeechPart2D>>& Chain() const { return chain; }   // behind the head, front first
    const Ref<Collider>& TargetWall() const { return wall; }
    Vector2 DockPoint() const { return wallPoint; }
    bool SwarmHookActive() const;
    bool IsDetachedFragment() const { return detachedFragment; }

    // --- Before it is switched on for the first time
    void ConfigureShip(Ref<ShipRooms> rooms, LayerMask mask);
    void ConfigureTestWalls(std::vector<Ref<Collider>> walls) { testWalls = std::move(walls); }

    // --- Orders
    void BeginApproach();                            // attacks, or leaves the wall it sits on
    void Patrol();
    void FollowTarget(Ref<Object> target);
    void TurnBy(float degrees);
    void ForceLatch();
    void ForceBreach();
    void KillBoss() { SetState(BossState::Death); }
    void DamageSegment(int chainIndex, int damage);  // 0: the head
    void ApplyHeadKnockback(Vector2 impulse);
    void SuspendBreachChargeColor(const PirateLeechPart2D& part);

    // --- Its segments tell (body/LeechSevering.cpp)
    void PartHit(const Ref<PirateLeechPart2D>& part, Vector2 point);
    void PartArmorBroken(const Ref<PirateLeechPart2D>& part, Vector2 point);
    void PartDestroyed(const Ref<PirateLeechPart2D>& part, Vector2 point);

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void OnDestroy();
    void Update();
    void LateUpdate();
    void PhysicsStep();

private:
    using Parts = std::vector<Ref<PirateLeechPart2D>>;

    // --- States (PirateLeechBoss2D.cpp)
    void SetState(BossState next);
    bool Docked() const { return State == BossState::Latch || State == BossState::Breach || State == BossState::Attached; }
    bool InShipContext() const;
    void RefreshGeometry();
    void TickState(float dt, Vector2& target, float& wantedSpeed);
    void TickPatrol(float dt, Vector2& target);
    void TickDocking(float dt, Vector2& target, float& wantedSpeed);
    void RecoverIfStuck(Vector2& target, float& wantedSpeed, float seconds);
    bool FindEscape();
    Vector2 NextExteriorWaypoint(Vector2 finalApproach);
    Vector2 FinalApproach() const { return wallPoint + wallNormal * (standOff + 1.1f); }
    void MakeEffects();
    void Play(OctoBossEffectKind kind, Vector2 point);
    Vector2 Position() const;

    // --- Body (body/LeechChain.cpp)
    void BuildChain();
    void AddSegment(const Ref<PirateLeechPart2D>& source, const std::string& name, int index);
    Ref<Body> AttachJoint(const Ref<PirateLeechPart2D>& part, const Ref<Body>& previous);
    void Steer(Vector2 target, float desiredSpeed, float dt);
    void MoveChain(float dt);
    Vector2 AvoidOtherWorms(Vector2 desiredVelocity, float desiredSpeed);
    Vector2 AwayFrom(const PirateLeechBoss2D& other) const;
    Vector2 KeepHeadOutside(Vector2 next, Vector2 current);
    bool TryProjectOutside(Vector2 position, float radius, Vector2& corrected, Vector2& outward) const;
    Vector2 SampleTrail(float distance, Vector2& tangent) const;
    float GetHeadRadius() const;
    Vector2 DrillShake() const;

    // --- Damage (body/LeechSevering.cpp)
    void LoseRear(Parts rear);
    void CreateLivingRear(const Parts& rear);
    void TickDeath(float dt);

    // --- Hull (hull/LeechHull.cpp)
    void GatherWalls(bool includeCoveredPanels);
    void GatherRoom(const Ref<RoomInfo>& room, bool includeCoveredPanels);
    void AddFootprint(const Bounds& room);
    void CacheHullBounds(const std::vector<Ref<Collider>>& walls);
    bool WallValid(const Ref<Collider>& target) const;
    bool BreachWallValid(const Ref<Collider>& target) const;
    bool Surface(const Ref<Collider>& target, Vector2& point, Vector2& normal) const;
    bool SurfaceOfTestWall(const Ref<Collider>& target, Vector2& point, Vector2& normal) const;
    bool ChooseWall();
    bool RefreshWall() { return Surface(wall, wallPoint, wallNormal); }
    float DockingHeadDistance() const;

    // --- Way round the ship (hull/LeechRoute.cpp)
    bool PlanExteriorRoute();
    bool PlanRoomExteriorRoute();
    void PlanBoxRoute();

    // --- Breach and swarm (LeechBreach.cpp)
    void CompleteBreach();
    void FindBreachNeighbours(Ref<Collider>& left, Ref<Collider>& right);
    void AddBreachSlot(const Ref<Collider>& target);
    void DestroyBreachWall(const Ref<Collider>& target);
    Routine ReleaseSwarm(Vector2 breach, Vector2 outward);
    void StopSwarm();
    void DrawTendrils(float dt);

    // --- Vomit (LeechVomit.cpp)
    enum class Vomit { None, Charging, Spewing };
    void TickPlayerVomit();
    void StopPlayerVomit(bool clear);
    bool MayVomit() const;

    Parts chain;
    std::vector<Vector2> trail;                      // of the head, the newest first
    Ref<PirateLeechPart2D> head;
    Ref<Body> headBody;
    Ref<CircleCollider> headHitbox;
    Ref<MyFunction> playerContext;
    Ref<OctoBossEffects2D> effects, sawEffects;
    Ref<PirateLeechDamageEffects2D> damageEffects;
    Ref<PirateLeechBreachCharge2D> breachCharge;

    std::vector<Ref<Collider>> candidates, breachTargets;
    Footprints roomFootprints;
    Bounds hullBounds;
    bool hullReady = false;
    Ref<Collider> wall, previousDockWall;
    Vector2 wallPoint, wallNormal;                   // the normal points away from the ship
    Vector2 retreatNormal;                           // of the wall it just left
    std::vector<Vector2> exteriorRoute;
    size_t routeIndex = 0;

    Vector2 velocity, headKnockbackVelocity, physicsDesiredVelocity;
    float physicsDesiredAngle = 0;
    Vector2 patrolCenter, manualTarget, progressAnchor, escapeTarget;
    Ref<Object> followTarget;
    float stateTime = 0, patrolPhase = 0, manualTargetUntil = 0;
    float nextRouteAttemptTime = 0, nextGeometryRefreshTime = 0, nextAttackRetryTime = 0, nextSoloDeathPulseTime = 0;
    float stalledSeconds = 0, escapeUntil = 0, attachmentElapsed = 0;
    int consecutiveStalls = 0;
    bool built = false, inheritedParts = false, detachedFragment = false;

    RoutineHandle swarmRoutine;
    Vomit vomitPhase = Vomit::None;
    float vomitPhaseEnd = 0, nextVomitAt = 0, nextVomitSmoke = 0;
    std::vector<Vector2> tendrilTips;
    Ref<Object> holeInstance;
};
