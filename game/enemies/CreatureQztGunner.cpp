/*
 * Lets a creature notice the player after a delay and fire pooled projectiles. Each TryObserve
 * rebinds the current player, tests range, view and line of sight, and runs one of two reaction
 * timers, front or rear. Success moves a marker object to the place seen and hands it out with the
 * current revision, which IsObservationCurrent checks later. The weapon port is independent of the
 * sensor and takes muzzle, direction and team from the request.
 */
#include "game/enemies/CreatureQztGunner.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Contracts.h"
#include "game/combat/damage/Life.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/CreatureQztEnemyBridge.h"
#include "game/flow/GameMenager.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE_FROM(CreatureQztPlayerSensor2D, CreatureTargetProvider2D, detectionRange, rearAwarenessRange, visionAngle, frontReactionSeconds, rearReactionSeconds,
              occluders)
DESCRIBE_FROM(CreatureQztWeaponPort2D, CreatureWeaponPort2D, projectile, projectileSpeed, damage, shotEffect, sound)

// --- Eyes

Ref<Object> CreatureQztPlayerSensor2D::CurrentPlayer() { return MyFunction::Shared()->Player; }

void CreatureQztPlayerSensor2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    observedIdentity = Object::Create("ObservedPlayerPoint", object);
}

bool CreatureQztPlayerSensor2D::PlayerAlive() const {
    return player && player->Active() && health && health->LifeT > 0 && !(GameMenager::instance && GameMenager::instance->PlayerIsDeadB);
}

void CreatureQztPlayerSensor2D::Invalidate() {
    Awareness = "szuka";
    acquired = rearAuthorized = false;
    frontSince = rearSince = -1;
    observedAt = -999;
    // Makes observations already handed out fail in IsObservationCurrent.
    ++revision;
}

void CreatureQztPlayerSensor2D::Bind(const Ref<Object>& current) {
    if (current != player) {
        // Player and health must be set before PlayerAlive is asked, as it reads both. A player
        // without Life counts as dead.
        player = current;
        health = player ? player->Get<Life>() : nullptr;
        wasAlive = PlayerAlive();
        Invalidate();
    } else if (wasAlive != PlayerAlive()) {
        wasAlive = !wasAlive;
        Invalidate();
    }
}

bool CreatureQztPlayerSensor2D::InFront(Vector2 point) const {
    Vector2 way = point - creature->Position();
    // Within 0.1 units the direction means little, so it counts as in front.
    if (way.LengthSquared() < 0.01f) return true;
    // Higher than its standing height, a point 5 up counts while it is at most 2 to the side,
    // whatever the view angle.
    if (way.y > creature->tuning->standHeight && std::abs(way.x) <= 0.4f * way.y) return true;   // overhead
    // visionAngle is the full cone: 140 degrees allows 70 to either side of the facing direction.
    return Dot(way.Normalized(), creature->Axis() * creature->Facing) >= std::cos(visionAngle / 2 * DegToRad);
}

// Leaves flags and timers alone, so a reaction delay goes on counting between calls.
bool CreatureQztPlayerSensor2D::Lose(const char* why) {
    Awareness = why;
    return false;
}

bool CreatureQztPlayerSensor2D::TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) {
    observation = {};
    if (CreatureQztEnemyBridge::Paused() || !context.creature || !context.creature->Ready) return false;
    creature = context.creature;
    Bind(CurrentPlayer());
    if (!IsTargetable()) return Lose("brak żywego celu");
    Vector2 place = player->Position();
    bool front = InFront(place);
    // The rear range can't exceed the front one. By default a player 10 units away is noticed
    // ahead but not behind.
    float range = front ? detectionRange : std::min(detectionRange, rearAwarenessRange);
    if ((place - context.position).LengthSquared() > range * range || !queries.LineClear(EyeOf(context), place, occluders, creature.get(), player.get())) {
        // Losing range or sight restarts the reaction from zero, even for a player already
        // noticed.
        acquired = rearAuthorized = false;
        frontSince = rearSince = -1;
        return Lose("ostatnie zauważone miejsce");
    }
    double now = Time::NowExact();
    if (front) {
        rearAuthorized = false;
        rearSince = -1;
        if (frontSince < 0) frontSince = now;
        // `acquired` skips the delay. It is also set once the rear delay has passed, so when the
        // creature then turns round it keeps the player without another 0.55 s.
        if (!acquired && now - frontSince < frontReactionSeconds) return Lose("zauważa gracza...");
        Awareness = "widzi gracza";
    } else {
        // A player who slips behind must be noticed anew: nothing is reported until 1.35 s have
        // passed there without a break.
        acquired = false;
        frontSince = -1;
        if (rearSince < 0) rearSince = now;
        rearAuthorized = now - rearSince >= rearReactionSeconds;
        if (!rearAuthorized) return Lose("gracz z tyłu — opóźniona reakcja");
        Awareness = "odwraca się";
    }
    acquired = true;
    observedAt = now;
    // Moves only on success, so between sightings the marker stays where the player was last
    // noticed.
    observedIdentity->SetPosition(place);
    observation = {observedIdentity, place, place, {}, true, this, revision};
    return true;
}

bool CreatureQztPlayerSensor2D::IsObservationCurrent(const CreatureObservation2D& observation) {
    if (CreatureQztEnemyBridge::Paused() || !observation.Valid() || !IsTargetable()) return false;
    if (observation.identity != observedIdentity || observation.statusRevision != revision) return false;
    // The age runs from the latest successful observation, so a newer one also refreshes older
    // ones of the same revision. Range and line of sight aren't tested again here.
    return Time::NowExact() - observedAt <= 0.65 && (rearAuthorized || InFront(player->Position()));
}

// --- Gun

bool CreatureQztWeaponPort2D::TryFire(const CreatureShotRequest2D& request) {
    if (!projectile || CreatureQztEnemyBridge::Paused()) return false;
    Ref<Object> shot = Pools::Get("P").Take(projectile, request.muzzle, Quaternion::AroundZ(AngleOf(request.direction)));
    // Each interface is optional; a projectile lacking one simply isn't given that value.
    if (Ref<ISetDamage> part = shot->Get<ISetDamage>()) part->SetupDamage(damage);
    if (Ref<ISetID> part = shot->Get<ISetID>()) part->SetupID(request.team);
    if (Ref<ISpeed> part = shot->Get<ISpeed>()) part->SetupSpeed(projectileSpeed);
    if (shotEffect) shotEffect->RozwalTo(request.muzzle, request.direction);
    if (sound) sound->PlayInPoz(request.muzzle, 2, 0.7f);
    return true;
}
