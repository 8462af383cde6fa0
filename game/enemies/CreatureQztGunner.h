/*
 * Gives a creature's mind its sight of the player and its gun. TryObserve hands out observations
 * stamped with a revision, and IsObservationCurrent accepts one later only while the revision, its
 * age and the player's state still allow it. The two classes share no state.
 */
#pragma once

#include <string>

#include "game/creatures2d/mind/CreatureCombatDriver2D.h"

class AudioEvent_;
class EfektRozw;
class Life;

// A creature's eyes for the captain: ahead far and soon, behind near and late, never through walls.
class CreatureQztPlayerSensor2D : public CreatureTargetProvider2D, public ICreatureTargetStatus2D {
public:
    float detectionRange = 18, rearAwarenessRange = 6;              // world units
    float visionAngle = 140;                                        // degrees
    // Time the player must stay in view on that side before being reported; changing sides or
    // breaking sight starts it again, except after a completed rear reaction.
    float frontReactionSeconds = 0.55f, rearReactionSeconds = 1.35f;
    LayerMask occluders = LayerMask::Of({19, 22, 23});
    std::string Awareness = "szuka";                                // for a look into its head

    static Ref<Object> CurrentPlayer();
    bool PlayerAlive() const;
    bool InFront(Vector2 point) const;
    bool IsTargetable() const override { return ActiveAndEnabled() && PlayerAlive(); }
    uint32_t TargetRevision() const override { return revision; }
    bool TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) override;
    bool IsObservationCurrent(const CreatureObservation2D& observation) override;
    void ResetSensor() override { Invalidate(); }

    void OnCreate();
    void OnDisable() { ResetSensor(); }

private:
    void Bind(const Ref<Object>& current);
    void Invalidate();
    bool Lose(const char* why);
    Ref<ProceduralCreature2D> creature;
    // observedIdentity is a separate marker for the place last seen, so observations don't carry
    // the player object itself.
    Ref<Object> player, observedIdentity;
    Ref<Life> health;
    CreatureWorldQueries2D queries;
    uint32_t revision = 0;
    bool wasAlive = false, acquired = false, rearAuthorized = false;
    // A negative start time means that the timer isn't running.
    double frontSince = -1, rearSince = -1, observedAt = -999;      // game time
};

// Its gun, with the game's projectiles.
class CreatureQztWeaponPort2D : public CreatureWeaponPort2D {
public:
    Ref<Object> projectile;                                         // template
    float projectileSpeed = 14;                                     // world units/s
    int damage = 3;
    Ref<EfektRozw> shotEffect;
    Ref<AudioEvent_> sound;
    bool TryFire(const CreatureShotRequest2D& request) override;
};
