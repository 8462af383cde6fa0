#pragma once

#include "engine/object/Component.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

// How a game drives a creature without knowing its parts: take control, move, land, aim, fire, hit, spawn, kill. Move
// commands last about a third of a second and are refused while the creature's own brain steers.
class CreatureGameBridge2D : public Component {
public:
    // Each of these that is none is the one on its object.
    Ref<CreatureAgent2D> brain;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureAgentLife2D> life;
    Ref<ProceduralCreature2D> creature;

    bool ExternalControl() const;
    void Rebind();
    void UseExternalBrain();       // the game steers
    void UseDemoBrain();           // the creature does

    void Move(Vector2 input, bool fly, bool jump, bool sprint, bool keepAirborne);
    void Land(Vector2 input);
    void LandAt(Vector2 bodyCentre);
    bool CancelLandingAndFly(Vector2 input);
    void RetryNavigation();

    void AimAt(Ref<Object> target, Ref<Object> weaponTarget);   // the second one may be none
    bool RequestFire(Ref<Object> target, Vector2 targetPoint, int weaponIndex);
    void NotifyTargetUnavailable(Ref<Object> target);           // none: any
    void CancelCombat();
    bool Impact(CreaturePartKind2D part, int partIndex, Vector2 point, Vector2 impulse, int64_t attackId);

    void SpawnAt(Vector2 centre);
    void Kill(Vector2 impulse);
    void ReturnToPool();

    void OnCreate() { Rebind(); }

private:
    Ref<Object> cachedTarget, lastLookTarget;
    Ref<Component> cachedStatus;   // tells whether the fire target lives; may be none
};
