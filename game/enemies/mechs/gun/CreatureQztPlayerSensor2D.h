#pragma once

#include <string>

#include "game/common/OnLayer.h"
#include "game/creatures2d/mind/CreatureTargetProvider2D.h"
#include "game/enemies/mechs/Mechs.h"

class Life;

// A mech's eyes for the captain: ahead far and soon, behind near and late, never through walls. Two things make it aim
// elsewhere: a shot that was announced goes where it was announced, and one in distress fires blindly.
class CreatureQztPlayerSensor2D : public CreatureTargetProvider2D, public ICreatureTargetStatus2D {
public:
    float detectionRange = 18;                                      // world units
    float visionAngle = 140;                                        // degrees
    float frontReactionSeconds = 0.55f, rearReactionSeconds = 1.35f;
    float rearAwarenessRange = 6;
    LayerMask occluders = OnLayer::Walls;
    std::string Awareness = "szuka";                                // for a look into its head
    int Scans = 0;

    static Ref<Object> CurrentPlayer();
    static bool Paused();                                           // for all parts of a mech

    // --- What it sees
    bool TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) override;
    bool IsObservationCurrent(const CreatureObservation2D& observation) override;
    bool IsTargetable() const override;
    uint32_t TargetRevision() const override { return revision; }
    bool PlayerAlive() const;
    bool InFront(Vector2 point) const;
    bool IsOverhead(Vector2 point) const;
    const Ref<Object>& Player() const { return player; }
    const Ref<Object>& ObservedIdentity() const { return observedIdentity; }
    float LastObservedAt() const { return observedAt; }             // game time
    int QueryCount() const { return queries.Queries; }

    // --- What it is made to see
    void AssignPlayer(Ref<Object> other);                           // none: the captain
    void BeginBlindAim(Vector2 point, float seconds);
    void EndBlindAim();
    bool BlindActive() const;
    void RevokeBlindContact();
    bool TryResumeVisiblePlayer();                                  // out of a blind aim
    void RevokeContactForThreat() { Invalidate(); }
    void ResetSensor() override;

    void OnCreate();
    void OnDisable() { ResetSensor(); }

private:
    void BindPlayer(const Ref<Object>& current);
    void OnHealthChanged();
    void Invalidate();
    bool Lose(const char* why);
    CreatureObservation2D At(Vector2 point);
    bool Committed() const;

    CreatureWorldQueries2D queries;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureQztAttackWarning2D> warning;
    Ref<Object> observedIdentity;                                   // stands where he was seen last
    Vector2 blindPoint;
    float blindUntil = 0;                                           // game time, as all below
    Ref<Object> player, assignedPlayer;
    Ref<Life> health;
    uint32_t revision = 0;                                          // another one makes all that was seen before stale
    bool wasAlive = false, acquired = false, rearAuthorized = false;
    float frontSince = -1, rearSince = -1, observedAt = -999;
};
