#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/fights/Contracts.h"
#include "game/common/OnLayer.h"
#include "game/enemies/worm/SegmentedWormFamily2D.h"

class Body;
class SegmentedWormMouth2D;
class SegmentedWormPart2D;
class SpriteRenderer;
class TilemapControl;
struct RayHit;

// How a worm moves, bites and bears a cut. What is cut off takes it over whole.
struct SegmentedWormDesign {
    Ref<SegmentedWormMouth2D> cutMouthPrefab;        // template of the mouth that a cut end grows
    float linkSpacing = 1.8f;
    int minLivingLinks = 1;                          // with fewer a piece dies
    int maxHeadHealth = 100;
    float newHeadHealthFraction = 0.65f;             // of a head that grew at a cut
    float baseSpeed = 5.2f, shortSpeedBonus = 0.38f; // the shorter, the faster
    float turnSpeed = 240;                           // degrees/s
    float waveAmount = 0.18f, waveFrequency = 4.5f;  // of its wriggling
    float targetScanSeconds = 0.6f, aggroRange = 45;
    LayerMask obstacleMask = OnLayer::Walls.With(OnLayer::Default);
    float headRadius = 0.48f;
    LayerMask biteMask = LayerMask::Of({OnLayer::Hero, 30});
    float biteRange = 1.4f;
    DeviceDamage biteDamage = 9;
    float biteCooldown = 1.1f, biteKnockback = 2;
    float spasmSeconds = 0.55f, splitImpulse = 3.5f; // after a cut
    float debrisSeconds = 2.2f;
    int originalLinkCount = 0;                       // of the whole worm
};

// One living piece of a worm: its head, with the links behind it. Blows wear it down; only what tears cuts it, and then both
// ends may live on.
class SegmentedWorm2D : public Component, public ITakeDamage, public SegmentedWormDesign {
public:
    enum class MotionState { Spasm, Hunt, Patrol, Dead };

    std::vector<Ref<SegmentedWormPart2D>> authoredParts;   // front first
    Ref<SpriteRenderer> headRenderer;
    AuthoredEvent<> onBite;                          // it has bitten somebody

    int HeadHealth = 0;
    MotionState State = MotionState::Patrol;

    int ID() const override { return Family ? Family->enemyId : 40600; }
    int HitPoints() const override { return IsAlive ? HeadHealth : 0; }
    void TakeDamage(DamageInfo& info) override;      // on the head
    void HitPart(const Ref<SegmentedWormPart2D>& part, const DamageInfo& info);
    void SetTarget(Ref<Object> value) { target = value; }

    int LinkCount() const { return static_cast<int>(parts.size()); }
    const std::vector<Ref<SegmentedWormPart2D>>& Parts() const { return parts; }
    bool IsAlive = true;
    bool IsCutHead = false;                          // it grew at a cut
    Ref<SegmentedWormFamily2D> Family;

    void OnCreate();
    void Update();
    void PhysicsStep();

private:
    using Links = std::vector<Ref<SegmentedWormPart2D>>;

    float Shortness() const;                         // 0: whole, 1: a head alone
    void Swim(float dt);
    void LoseLife(int damage, const DamageInfo& hit);
    void MoveHead(Vector2 step);
    void Gnaw(TilemapControl& ground, const RayHit& wall);
    void Bite(Vector2 way);
    void SplitAt(const Ref<SegmentedWormPart2D>& part, const DamageInfo& info);
    void GrowHead(const SegmentedWormPart2D& cut, Links rear, Vector2 impulse);
    void PlaceMouth(const Ref<Object>& end, Vector2 place, float angle) const;
    void BeginSpasm(Vector2 impulse);
    void DetachDebris(const Links& links, Vector2 impulse) const;
    void Die(const DamageInfo& hit);

    Links parts;                                     // front first
    Ref<Body> leadBody;
    Ref<Object> target;
    Vector2 patrolCenter, recoilVelocity;
    float nextTargetScan = 0, nextBite = 0, nextGnaw = 0, spasmRemaining = 0, patrolPhase = 0, flashUntil = 0;
    bool initialized = false;
};

// One link of a worm.
class SegmentedWormPart2D : public Component, public ITakeDamage {
public:
    int maxHealth = 55;
    Ref<SpriteRenderer> armor;
    float maxHitImpulse = 7;

    Ref<SegmentedWorm2D> Owner;                      // the piece it belongs to; none: it is debris
    int Health = 0;

    int ID() const override { return Owner ? Owner->ID() : 0; }
    int HitPoints() const override { return Owner ? Health : 0; }
    void TakeDamage(DamageInfo& info) override;
    void Bind(Ref<SegmentedWorm2D> owner, bool restoreHealth);
    bool Suffer(const DamageInfo& info);             // whether it is cut through
    void Die();                                      // it is debris from now on

    void OnCreate();
    void Update();

private:
    float flashUntil = 0;
    Color baseColor;
};

// Jaws that open where a worm was cut.
class SegmentedWormMouth2D : public Component {
public:
    Ref<Object> upperJaw, lowerJaw;
    float openAngle = 30;                            // degrees
    float openingSeconds = 0.45f;
    float Opening = 0;                               // 0 to 1

    void OpenFromCut();
    void Update();
};
