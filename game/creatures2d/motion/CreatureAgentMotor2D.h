#pragma once

#include "engine/object/Component.h"
#include "game/creatures2d/motion/CreatureMoveIntent2D.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"

// Stands between whoever steers a creature and its body. One at a time steers; a command that is not renewed dies; no step
// leads off a ledge or into a wall.
class CreatureAgentMotor2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Motor;

    Ref<CreatureJetpack2D> jetpack;              // none: the one on its object
    LayerMask obstacles = LayerMask::All().Without(FlameLayer);
    bool preventWalkingOffLedges = true, checkBodyClearance = true;
    float groundProbeInterval = 0.08f;           // s
    float commandTimeout = 0.35f;                // s

    CreatureControlOwner2D ControlOwner = CreatureControlOwner2D::Unclaimed;
    uint32_t ControlEpoch = 0;                   // another one with every change of owner
    int RejectedCommands = 0;
    bool Active = true;
    bool Blocked = false;                        // something stood in the way of the last step
    CreatureMoveIntent2D LastApplied;

    const CreatureMoveIntent2D& LastRequested() const { return intent; }
    int QueryCount() const { return queries.Queries; }
    bool CanFly() const;
    bool HasFreshTakeoffRequest() const;

    void Bind();
    void ClaimControl(CreatureControlOwner2D owner);
    void ReleaseControl(CreatureControlOwner2D owner);
    void ClearIntent();
    bool TrySubmit(const CreatureMoveIntent2D& move, CreatureControlOwner2D source);   // false: somebody else steers
    void Submit(const CreatureMoveIntent2D& move) { TrySubmit(move, CreatureControlOwner2D::External); }
    void Stop(CreatureControlOwner2D source = CreatureControlOwner2D::External) { TrySubmit(CreatureMoveIntent2D::Idle(), source); }
    void SetActiveMotor(bool value);
    void ResetMotor();

    void OnCreate() { Bind(); }
    void OnEnable();
    void PhysicsStep();
    void OnDisable();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureCombatDriver2D> combat;
    CreatureMoveIntent2D intent;
    CreatureWorldQueries2D queries;
    float submittedAt = -999;                    // game time
    float nextGroundProbe = 0;
    bool unsafeWalk = false, bound = false;
    // A height that the ground ahead asks of the body.
    bool walkHeightAdjusted = false;
    float walkHeight = 0, walkMinimumHeight = 0, walkMaximumHeight = 0;

    bool JetpackWorks() const;
    void ForgetWalkHeight();
    void KeepFlightClear(CreatureMoveIntent2D& move);
    void KeepWalkSafe(CreatureMoveIntent2D& move);
    void ProbeWalk(float direction);
};
