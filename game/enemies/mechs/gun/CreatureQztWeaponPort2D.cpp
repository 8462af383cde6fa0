/*
 * Turns a requested shot into a flying projectile. TryFire passes MayFire's checks, bends the shot
 * to the point the warning has locked, takes a projectile from the pool and launches it, then
 * kicks the head. The kick has two halves: an impulse on the creature's body and `headKick`, an
 * offset that LateUpdate shows and lets fade. ResetWeapon fills the pool beforehand.
 */
#include "game/enemies/mechs/gun/CreatureQztWeaponPort2D.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztBurstProjectile2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"

DESCRIBE_FROM(CreatureQztWeaponPort2D, CreatureWeaponPort2D, projectile, projectileSpeed, damage, headRecoilDeltaSpeed, shotEffect)

void CreatureQztWeaponPort2D::OnCreate() {
    brain = object->Get<CreatureAgent2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    life = object->Get<CreatureAgentLife2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    warning = object->Get<CreatureQztAttackWarning2D>();
    sensor = object->Get<CreatureQztPlayerSensor2D>();
    Ref<CreatureVisualRig2D> rig = object->Get<CreatureVisualRig2D>();
    if (Ref<CreatureRigPart2D> head = rig ? rig->GetPart(CreaturePartKind2D::Head, 0) : nullptr) headOffset = head->recoilOffset;
}

bool CreatureQztWeaponPort2D::MayFire(const CreatureShotRequest2D& request) const {
    if (CreatureQztPlayerSensor2D::Paused() || !projectile || !life || !life->Alive) return false;
    if (!motor || motor->ControlOwner != CreatureControlOwner2D::Autonomous || !brain || brain->State != CreatureAgentState2D::Burst) return false;
    if (!combat || !combat->ReadyForGroundCombat() || !warning || !warning->Committed() || !warning->WasWarned()) return false;
    // KickHead uses the shooter unchecked, so it is required here. The sum tests both coordinates
    // at once, as a NaN or an infinity in either makes it not finite.
    return request.shooter && std::isfinite(request.muzzle.x + request.muzzle.y) && request.direction.LengthSquared() >= 0.5f;
}

bool CreatureQztWeaponPort2D::TryFire(const CreatureShotRequest2D& request) {
    if (!MayFire(request)) return false;
    CreatureShotRequest2D shot = request;
    // The requested direction isn't the one flown: from a muzzle at (0, 1) to a locked point at
    // (4, 1) the shot goes along (1, 0).
    shot.direction = (warning->LockedPoint() - shot.muzzle).Normalized();
    if (shot.direction.LengthSquared() < 0.5f) return false;
    // Placed at the muzzle here, because Launch doesn't move it.
    Ref<Object> taken = Pools::Get("P").Take(projectile->object, shot.muzzle, Quaternion::AroundZ(AngleOf(shot.direction)));
    if (!taken) return false;

    LastProjectile = taken->Get<CreatureQztBurstProjectile2D>();
    // During a blind aim even a homing shot gets no target and flies straight; otherwise it starts
    // for the locked point and then turns after the player himself.
    bool follows = LastProjectile->homing && sensor && !sensor->BlindActive();
    LastProjectile->Launch(shot, projectileSpeed, damage, follows ? sensor->Player() : nullptr);
    ++Emitted;
    if (shotEffect && shotEffect->ActiveAndEnabled()) {
        shotEffect->object->SetPosition(shot.muzzle);
        shotEffect->RozwalTo(shot.muzzle, shot.direction);
        ++ShotEffects;
    }
    KickHead(shot);
    return true;
}

void CreatureQztWeaponPort2D::KickHead(const CreatureShotRequest2D& shot) {
    headKick = 0.035f;
    if (headRecoilDeltaSpeed <= 0) return;
    ProceduralCreature2D& shooter = *shot.shooter;
    // Mass times the wished change of speed, against the shot, scaled by the root of the size:
    // mass 4, speed 0.5 and size 4 give 4 * 0.5 * 2 = 4.
    Vector2 impulse = -shot.direction * headRecoilDeltaSpeed * shooter.tuning->mass * std::sqrt(shooter.SizeScale());
    shooter.ApplyImpact(CreaturePartKind2D::Head, 0, shot.muzzle, impulse, shot.attackId);
}

void CreatureQztWeaponPort2D::LateUpdate() {
    if (!headOffset) return;
    if (!life || !life->Alive) headKick = 0;
    // Set before it fades, so the full 0.035 shows first; at 0.28 per second it is gone after
    // 0.125 s. A pause holds it, death ends it at once.
    headOffset->SetLocalPosition({-headKick, 0});
    if (!CreatureQztPlayerSensor2D::Paused()) headKick = MoveTowards(headKick, 0, 0.28f * Time::Delta());
}

void CreatureQztWeaponPort2D::ResetWeapon() {
    ShotEffects = Emitted = 0;
    LastProjectile = nullptr;
    headKick = 0;
    CancelWeapon();
    if (headOffset) headOffset->SetLocalPosition({});
    if (projectile) Pools::Get("P").Fill(projectile->object, 32);   // a burst never makes objects
}

void CreatureQztWeaponPort2D::CancelWeapon() {
    // Shots already in the air go on, since they carry their own state.
    if (warning) warning->CancelWarning();
}
