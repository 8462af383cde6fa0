/*
 * Runs a small enemy as a state machine with five states, stepped in PhysicsStep: it strolls,
 * comes, winds up, strikes, rests and comes again. Each state asks for a velocity through Go and
 * passes on through Begin, which also resets the clock that the time limits read. The aim settles
 * during the wind-up, and Shoot and TurnArm then use it. Stagger and Hunt cut into this round from
 * outside.
 */
#include "game/enemies/SmallFoe.h"

#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Contracts.h"
#include "game/combat/damage/DamageStates.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(SmallFoe, look, walls, flies, speed, sight, reach, stroll, windUp, rest, damage, push, strikeSound, projectile, projectileSpeed, arm, gun, barrel,
         Stagger)

void SmallFoe::OnEnable() {
    body = object->Get<Body>();
    states = object->Get<DamageTypeEfectManager>();
    home = object->Position().XY();
    look->afterLocalPose.Add(this, &SmallFoe::TurnArm);
    Begin(Does::Strolls, "Rest");
    // Has to follow Begin, which sets the clock to 0. At most 2 s are gone then, so it still
    // starts within the 2.5 s of walking.
    since = Random::Range(0.0f, 2.0f);   // not all in step
}

void SmallFoe::OnDisable() {
    if (look) look->afterLocalPose.Remove(this, &SmallFoe::TurnArm);
}

void SmallFoe::Begin(Does next, const char* clip) {
    now = next;
    since = 0;
    // A clip that already plays isn't started again, so a foe hit twice in a row doesn't jerk back
    // to the first frame of "Rest".
    if (look->animation != clip) look->Play(clip);
}

void SmallFoe::PhysicsStep() {
    // Leaves before the clock moves on, so after the thaw the state goes on from where it stood.
    if (states && dynamic_cast<Frozen*>(states->_currentState.get())) return;
    const MyFunction& board = *MyFunction::Shared();
    bool hunts = board.Player && !board.PlayerIsDead;
    Vector2 way = hunts ? (board.Player->Position() - object->Position()).XY() : Vector2();
    since += Time::Delta();
    switch (now) {
        case Does::Strolls:
            if (hunts && Sees(way)) return Begin(Does::Comes, "Move");
            return Stroll();
        case Does::Comes:
            // It gives up farther off than it notices, or it would flicker between two states at
            // the edge: with sight 11 it comes from within 11 and lets go beyond 14.3. A wall in
            // between doesn't end the chase.
            if (!hunts || way.Length() > sight * 1.3f) return Begin(Does::Strolls, "Rest");
            return Come(way);
        case Does::WindsUp: return WindUp(way);
        case Does::Strikes:
            Go({});
            if (since > look->ClipLength()) Begin(Does::Rests, "Rest");
            return;
        case Does::Rests:
            Go(flies ? -way.Normalized() * (speed / 2) : Vector2());
            if (since > rest) Begin(Does::Comes, "Move");
            return;
    }
}

bool SmallFoe::Sees(Vector2 way) const {
    return way.Length() < sight && !Physics::Ray(object->Position().XY(), way, way.Length(), ContactFilter(walls, false));
}

// --- What it does

// To and fro, with a look around in between.
void SmallFoe::Stroll() {
    constexpr float Walks = 2.5f, Stands = 1.5f;   // s
    if (since > Walks + Stands) {
        since = 0;
        side = -side;
    }
    // The offset from home is counted in the direction of the walk, so it can always turn back.
    // With stroll 3 and 4 units to the right of home, side 1 gives 4 and it stands, side -1 gives
    // -4 and it walks.
    bool walks = stroll > 0 && since < Walks && (object->Position().x - home.x) * static_cast<float>(side) < stroll && (flies || CanWalk(static_cast<float>(side)));
    const char* clip = walks ? "Move" : "Rest";
    if (look->animation != clip) look->Play(clip);
    if (walks) Face(static_cast<float>(side));
    Vector2 back = flies ? Vector2(0, Clamp(home.y - object->Position().y, -1, 1)) : Vector2();
    Go((walks ? Vector2(static_cast<float>(side) * speed * 0.5f, 0) : Vector2()) + back);
}

void SmallFoe::Come(Vector2 way) {
    Face(way.x);
    // In reach isn't enough: Sees is asked again, so that it doesn't strike through a wall.
    if (way.Length() < reach && Sees(way)) return Begin(Does::WindsUp, "WindUp");
    if (flies) return Go(way.Normalized() * speed);
    constexpr float Jump = 16;   // down to him it jumps off any ledge
    // Within half a unit sideways it stands, or it would turn to and fro right above or below him.
    bool walks = std::fabs(way.x) > 0.5f && CanWalk(way.x, way.y < -1.5f ? Jump : 2);
    const char* clip = walks ? "Move" : "Rest";
    if (look->animation != clip) look->Play(clip);
    Go({walks ? std::copysign(speed, way.x) : 0, 0});
}

// It aims until shortly before the shot: he can still step aside.
void SmallFoe::WindUp(Vector2 way) {
    constexpr float Warning = 0.22f;   // s
    Go({});
    // With windUp 0.45 the aim follows him for 0.23 s and then stays fixed. A zero way has no
    // direction, so the old aim is kept.
    if (since < windUp - Warning && way.LengthSquared() > 0) {
        aim = way.Normalized();
        Face(way.x);
    }
    if (since > windUp) Strike(way);
}

void SmallFoe::Strike(Vector2 way) {
    Begin(Does::Strikes, "Strike");
    if (strikeSound) strikeSound->PlayInPoz(object->Position(), 2, 0.7f);
    if (projectile) return Shoot();
    constexpr float Lunge = 0.4f;
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<ITakeDamage> target = captain ? captain->Get<ITakeDamage>() : nullptr;
    // Measured anew at the strike: with reach 1.5 he is missed beyond 1.9, or when he is more than
    // 0.3 behind the side it faces.
    if (!target || way.Length() > reach + Lunge || way.x * static_cast<float>(side) < -0.3f) return;
    DamageInfo hit(object, damage, 0, way, push, DamageType::Pocisk);
    target->TakeDamage(hit);
}

void SmallFoe::Shoot() {
    const Bone* barrelBone = look->FindBone(gun);
    // The gun's length is laid along the aim, not along the drawn arm, which TurnArm stops at 75
    // degrees. Without the bone the shot starts at the foe's own position.
    Vector3 muzzle = (barrelBone ? look->WorldPosition(*barrelBone) : object->Position()) + Vector3(aim * barrel);
    Ref<Object> shot = Pools::Get("P").Take(projectile, muzzle, Quaternion::AroundZ(AngleOf(aim)));
    if (Ref<ISetDamage> part = shot->Get<ISetDamage>()) part->SetupDamage(damage);
    if (Ref<ISetID> part = shot->Get<ISetID>()) part->SetupID(object->Get<ITakeDamage>()->ID());
    if (Ref<ISpeed> part = shot->Get<ISpeed>()) part->SetupSpeed(projectileSpeed);
}

// Pushed as hard as the weapon hits. Heavy ones hardly move.
void SmallFoe::Stagger(DamageInfo& hit) {
    constexpr float Usual = 2;   // kg or so
    // A mass of 2 or less takes the full push, a mass of 8 a quarter: a knockback of 3 then gives
    // (2 + 3) / 4 = 1.25. The floor of 0.1 keeps a massless body from dividing by zero.
    Vector2 push = hit.Direction.Normalized() * (2 + hit.KnockbackStrenght) * (body ? std::min(1.0f, Usual / std::max(body->Mass(), 0.1f)) : 0);
    // Many pellets at once lift him no higher than one.
    if (body) body->SetVelocity({push.x, flies ? push.y : std::max(body->Velocity().y, std::min(hit.KnockbackStrenght * 0.5f + 1, 4.0f))});
    Begin(Does::Rests, "Rest");
    // Only the last 0.35 s of the rest are left: with rest 0.9 the clock starts at 0.55. A shorter
    // rest starts at 0.
    since = std::max(0.0f, rest - 0.35f);
}

void SmallFoe::Hunt() {
    sight = 80;
    Begin(Does::Comes, "Move");
}

// --- How it moves

Vector2 SmallFoe::Apart() const {
    constexpr float Room = 1.7f;
    Vector2 here = object->Position().XY(), sum;
    for (const Ref<Object>& other : MyFunction::Shared()->EnemyList) {
        if (!other || other == object) continue;
        Vector2 way = here - other->Position().XY();
        float distance = way.Length();
        // The push fades evenly with distance: 0.5 at 0.85 units, nothing at 1.7. Two on the very
        // same spot are left out, as there is no direction to divide by.
        if (distance > 0 && distance < Room) sum += way * ((Room - distance) / (Room * distance));
    }
    return sum;
}

void SmallFoe::Go(Vector2 velocity) {
    if (now == Does::Comes || now == Does::Rests) velocity += Apart() * speed;
    // Closes a share of the gap each step: at 0.02 s a walker takes 18 percent of it, a flier 8. A
    // walker keeps its vertical speed, so that it can fall.
    Vector2 old = body->Velocity(), next = Lerp(old, velocity, (flies ? 4 : 9) * Time::Delta());
    body->SetVelocity({next.x, flies ? next.y : old.y});
}

bool SmallFoe::CanWalk(float way, float deepest) const {
    constexpr float Step = 0.9f;
    Vector2 here = object->Position().XY(), ahead(std::copysign(Step, way), 0);
    ContactFilter ground(walls, false);
    // One ray looks ahead for a wall, the other looks down from the point 0.9 ahead for ground.
    // Only the sign of way counts.
    return !Physics::Ray(here, ahead, Step, ground) && Physics::Ray(here + ahead, {0, -1}, deepest, ground);
}

void SmallFoe::Face(float x) {
    if (std::fabs(x) < 0.2f) return;
    side = x < 0 ? -1 : 1;
    look->object->SetLocalEulerAngles({0, side < 0 ? 180.0f : 0, 0});
}

void SmallFoe::TurnArm(Skeleton& skeleton) {
    Bone* bone = projectile ? skeleton.FindBone(arm) : nullptr;
    if (!bone) return;
    bool aims = now == Does::WindsUp || now == Does::Strikes;
    // The object itself is turned round when it faces left, so the arm needs the angle as if it
    // faced right: aim (-1, 1) gives 45 degrees, as (1, 1) does.
    float wanted = aims ? Clamp(AngleOf({std::fabs(aim.x), aim.y}), -75, 75) : 0;
    armAngle = MoveTowards(armAngle, wanted, 360 * Time::Delta());
    bone->local.rotation = armAngle - (bone->parent ? bone->parent->local.rotation : 0);
}
