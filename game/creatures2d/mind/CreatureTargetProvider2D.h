#pragma once

#include "game/creatures2d/motion/CreatureSteering2D.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"

// What a creature's brain tells its senses.
struct CreatureSenseContext2D {
    Ref<ProceduralCreature2D> creature;
    int team = 0;
    Vector2 position;
    Ref<Object> previousTarget;
};

// How a creature finds its target. Derive from it to bring the game's own senses.
class CreatureTargetProvider2D : public Component {
public:
    // Fills in the best target that is seen now; false when there is none.
    virtual bool TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) = 0;
    virtual bool IsObservationCurrent(const CreatureObservation2D& observation) { return observation.Valid(); }
    virtual void ResetSensor() {}   // at the start of every life

protected:
    static Vector2 EyeOf(const CreatureSenseContext2D& context);
};

// Makes its object a target for the creatures of other teams.
class CreatureTargetMarker2D : public Component, public ICreatureTargetStatus2D {
public:
    int team = 1;
    bool targetable = true;
    Ref<Object> aimAnchor;               // aimed at
    Vector2 aimOffset{0, 0.2f};          // from its position, without an anchor
    Ref<ProceduralCreature2D> creature;  // none: the one on its object
    Ref<Body> body;                      // none: the one on its object

    Vector2 Position() const;
    Vector2 AimPoint() const;
    Vector2 Velocity() const;
    bool IsTargetable() const override;
    uint32_t TargetRevision() const override;

    // Those that are on, in no order. Larger worlds bring senses of their own.
    static constexpr int Most = 256;
    static inline int Count = 0;
    static Ref<CreatureTargetMarker2D> At(int index);
    static void ClearRegistry();

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    Ref<CreatureAgentLife2D> life;
    uint32_t activationRevision = 0;
    static inline Ref<CreatureTargetMarker2D> registry[Most];
};

// Sees the nearest marked enemy.
class CreatureRegistrySensor2D : public CreatureTargetProvider2D {
public:
    float viewDistance = 16;
    float fieldOfView = 300;             // degrees around the way it faces
    float currentTargetPreference = 0.2f;
    LayerMask occluders = LayerMask::All().Without(FlameLayer);

    int QueryCount() const { return queries.Queries; }
    bool TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) override;

private:
    CreatureWorldQueries2D queries;
};

// Follows the one target that the game assigns.
class CreatureAssignedTarget2D : public CreatureTargetProvider2D, public ICreatureTargetStatus2D {
public:
    Ref<Object> target, aimAnchor;
    bool alive = true, visible = true;   // as the game sees it
    bool verifyLineOfSight = true;
    LayerMask occluders = LayerMask::All().Without(FlameLayer);

    void Assign(Ref<Object> enemy, Ref<Object> lookAt);
    bool IdentityAlive() const;
    bool IsTargetable() const override;
    uint32_t TargetRevision() const override;
    bool TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) override;
    bool IsObservationCurrent(const CreatureObservation2D& observation) override;
    void ResetSensor() override { Assign(nullptr, nullptr); }

private:
    uint32_t revision = 0;
    Ref<Component> identityStatus;
    Ref<CreatureTargetMarker2D> marker;
    Ref<Object> cached;                  // the target that the two above belong to
    CreatureWorldQueries2D queries;
};
