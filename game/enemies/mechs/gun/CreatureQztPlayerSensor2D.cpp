/*
 * Tells a mech's mind where its target is and how long that knowledge holds. TryObserve answers
 * with the first that applies: the point locked by an announced shot, the point of a blind aim, or
 * the player himself once range, line of sight and reaction time allow. Observations carry
 * `revision`, and raising it makes those handed out before fail IsObservationCurrent. BindPlayer
 * keeps the sensor subscribed to one Life at a time, and ResetSensor, which also runs on
 * disabling, ends that subscription.
 */
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/flow/GameMenager.h"

DESCRIBE_FROM(CreatureQztPlayerSensor2D, CreatureTargetProvider2D, detectionRange, visionAngle, frontReactionSeconds, rearReactionSeconds,
              rearAwarenessRange, occluders)

Ref<Object> CreatureQztPlayerSensor2D::CurrentPlayer() { return MyFunction::Shared()->Player; }

bool CreatureQztPlayerSensor2D::Paused() { return Time::Scale() <= 0 || (GameMenager::instance && GameMenager::instance->Pauza); }

void CreatureQztPlayerSensor2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    warning = object->Get<CreatureQztAttackWarning2D>();
    // Observations name this object instead of the player, so a blind point can pass as a target
    // just like a real one.
    observedIdentity = Object::Create("ObservedPlayerPoint", object);
}

bool CreatureQztPlayerSensor2D::Committed() const { return warning && warning->Committed(); }

bool CreatureQztPlayerSensor2D::BlindActive() const { return Time::Now() < blindUntil && ActiveAndEnabled(); }

// --- Whom it looks for

void CreatureQztPlayerSensor2D::AssignPlayer(Ref<Object> other) {
    assignedPlayer = other;
    BindPlayer(other ? other : CurrentPlayer());
}

void CreatureQztPlayerSensor2D::BindPlayer(const Ref<Object>& current) {
    // TryObserve calls this again and again; without the early return a look would raise the
    // revision and void the one before.
    if (current == player) return;
    if (health) health->HelthChange.Remove(this, &CreatureQztPlayerSensor2D::OnHealthChanged);
    player = current;
    health = player ? player->Get<Life>() : nullptr;
    if (health) health->HelthChange.Add(this, &CreatureQztPlayerSensor2D::OnHealthChanged);
    wasAlive = PlayerAlive();
    Invalidate();
}

void CreatureQztPlayerSensor2D::OnHealthChanged() {
    // Acts when life turns to death or back, not on plain damage. During an announced shot or a
    // blind aim it holds still, as a new revision would make the aim stale. `wasAlive` then keeps
    // its old value, so TryObserve's own call catches up later.
    if (BlindActive() || Committed() || wasAlive == PlayerAlive()) return;
    wasAlive = !wasAlive;
    Invalidate();
}

bool CreatureQztPlayerSensor2D::PlayerAlive() const {
    if (!player || !player->Active() || !health || health->LifeT <= 0) return false;
    // The game's death flag speaks for the captain alone; another assigned target is judged by its
    // own activity and life.
    return player != CurrentPlayer() || !GameMenager::instance || !GameMenager::instance->PlayerIsDeadB;
}

bool CreatureQztPlayerSensor2D::IsTargetable() const {
    if (!ActiveAndEnabled()) return false;
    if (BlindActive() || Committed()) return true;
    return PlayerAlive() && (assignedPlayer || player == CurrentPlayer());
}

// --- Contact

void CreatureQztPlayerSensor2D::RevokeBlindContact() {
    Awareness = "szuka";
    acquired = rearAuthorized = false;
    frontSince = rearSince = -1;
    ++revision;
}

void CreatureQztPlayerSensor2D::Invalidate() {
    RevokeBlindContact();
    // Far enough back that the 0.65 s in IsObservationCurrent are over even at game time 0.
    observedAt = -999;
}

void CreatureQztPlayerSensor2D::ResetSensor() {
    blindUntil = 0;
    assignedPlayer = nullptr;
    BindPlayer(nullptr);
    Invalidate();
}

void CreatureQztPlayerSensor2D::BeginBlindAim(Vector2 point, float seconds) {
    // A new point during a blind aim keeps `frontSince`, so a reaction already counting through
    // TryResumeVisiblePlayer goes on. Both ways raise the revision once.
    if (BlindActive()) ++revision;
    else RevokeBlindContact();
    blindPoint = point;
    blindUntil = Time::Now() + seconds;
    observedIdentity->SetPosition(point);
}

void CreatureQztPlayerSensor2D::EndBlindAim() {
    if (blindUntil <= 0) return;
    blindUntil = 0;
    RevokeBlindContact();
}

bool CreatureQztPlayerSensor2D::TryResumeVisiblePlayer() {
    if (!BlindActive() || Committed() || !creature) return false;
    // The blind aim is lifted for one real look and put back if that fails. Failed looks still
    // count: if a try at 10 s sets `frontSince`, a player who stays in view ahead is acquired by a
    // try from 10.55 s on.
    float until = std::exchange(blindUntil, 0);
    CreatureObservation2D seen;
    if (TryObserve({creature, 0, creature->Position(), observedIdentity}, seen)) return true;
    blindUntil = until;
    return false;
}

// --- Looking

bool CreatureQztPlayerSensor2D::IsOverhead(Vector2 point) const {
    Vector2 way = point - creature->Position();
    // A narrow cone above standHeight: 5 units up allow 2 to the side.
    return way.y > creature->tuning->standHeight && std::abs(way.x) <= 0.4f * way.y;
}

bool CreatureQztPlayerSensor2D::InFront(Vector2 point) const {
    Vector2 way = point - creature->Position();
    if (way.LengthSquared() < 0.01f || IsOverhead(point)) return true;
    // visionAngle spans both sides: 140 degrees leave 70 to each, a cosine of about 0.34.
    return Dot(way.Normalized(), creature->Axis() * creature->Facing) >= std::cos(visionAngle / 2 * DegToRad);
}

CreatureObservation2D CreatureQztPlayerSensor2D::At(Vector2 point) {
    return {.identity = observedIdentity, .position = point, .aimPoint = point, .velocity = {}, .visible = true, .statusSource = this, .statusRevision = revision};
}

bool CreatureQztPlayerSensor2D::Lose(const char* why) {
    Awareness = why;
    return false;
}

bool CreatureQztPlayerSensor2D::TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) {
    observation = {};
    if (Paused() || !context.creature || !context.creature->Ready) return false;
    creature = context.creature;
    if (Committed()) {
        observation = warning->LockedObservation;
        Awareness = "strzela w zapowiedziane miejsce";
        return observation.Valid();
    }
    if (BlindActive()) {
        observation = At(blindPoint);
        Awareness = "przybliżony kierunek ostrzału";
        return true;
    }
    BindPlayer(assignedPlayer ? assignedPlayer : CurrentPlayer());
    OnHealthChanged();
    ++Scans;
    if (!IsTargetable()) return Lose("brak żywego celu");

    Vector2 place = player->Position();
    bool front = InFront(place);
    float range = front ? detectionRange : std::min(detectionRange, rearAwarenessRange);
    Vector2 eye = creature->Aim ? creature->Aim->PhysicsHeadPosition : context.position;
    if ((place - context.position).LengthSquared() > range * range || !queries.LineClear(eye, place, occluders, creature.get(), player.get())) {
        // Losing sight starts the reaction time anew but leaves the revision, so the last
        // observation can stay current for up to 0.65 s.
        acquired = rearAuthorized = false;
        frontSince = rearSince = -1;
        return Lose("ostatnie zauważone miejsce");
    }
    float now = Time::Now();
    if (front) {
        rearAuthorized = false;
        rearSince = -1;
        if (frontSince < 0) frontSince = now;
        // Whoever was acquired from behind needs no second wait when the mech turns to him, as
        // `acquired` is still set.
        if (!acquired && now - frontSince < frontReactionSeconds) return Lose("zauważa gracza...");
        Awareness = "widzi gracza";
    } else {
        // From front to rear the wait starts over, and it is the longer one: behind it from 10 s,
        // noticed at 11.35 s.
        acquired = false;
        frontSince = -1;
        if (rearSince < 0) rearSince = now;
        rearAuthorized = now - rearSince >= rearReactionSeconds;
        if (!rearAuthorized) return Lose("gracz z tyłu — opóźniona reakcja");
        Awareness = "odwraca się";
    }
    acquired = true;
    observedAt = now;
    observedIdentity->SetPosition(place);
    observation = At(place);
    return true;
}

bool CreatureQztPlayerSensor2D::IsObservationCurrent(const CreatureObservation2D& observation) {
    if (Paused() || !observation.Valid() || !IsTargetable()) return false;
    if (observation.identity != observedIdentity || observation.statusRevision != revision) return false;
    // The limit is squared: points less than 0.01 units apart count as the same.
    if (Committed()) return (observation.aimPoint - warning->LockedPoint()).LengthSquared() < 0.0001f;
    if (BlindActive()) return (observation.aimPoint - blindPoint).LengthSquared() < 0.0001f;
    // `player` can't be null here: with no blind aim and no announced shot, IsTargetable has
    // required PlayerAlive.
    return Time::Now() - observedAt <= 0.65f && (rearAuthorized || InFront(player->Position()));
}
