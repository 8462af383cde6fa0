/*
 * Supplies creatures with targets, either picked from a shared registry of markers or assigned by
 * the game. Markers enter the registry when enabled and leave it when disabled; the registry
 * sensor scans it for the best one in view, while the assigned target watches a single object.
 * Both fill an observation with position, aim point, velocity and a revision number. That number
 * lets a later check tell whether the target is still the same one in the same life.
 */
#include "game/creatures2d/mind/CreatureTargetProvider2D.h"

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"

DESCRIBE(CreatureTargetProvider2D)
DESCRIBE(CreatureTargetMarker2D, team, targetable, aimAnchor, aimOffset, creature, body)
DESCRIBE_FROM(CreatureRegistrySensor2D, CreatureTargetProvider2D, viewDistance, fieldOfView, currentTargetPreference, occluders)
DESCRIBE_FROM(CreatureAssignedTarget2D, CreatureTargetProvider2D, target, aimAnchor, alive, visible, verifyLineOfSight, occluders)

namespace {

// The registry is static and outlives the objects in it, so it must be emptied when the engine
// clears its state.
const EngineHook forget(Engine::Moment::ClearState, [] { CreatureTargetMarker2D::ClearRegistry(); });

const ICreatureTargetStatus2D* StatusOf(const Ref<Component>& component) {
    return dynamic_cast<const ICreatureTargetStatus2D*>(component.get());
}

}

Vector2 CreatureTargetProvider2D::EyeOf(const CreatureSenseContext2D& context) {
    return context.creature && context.creature->Aim ? context.creature->Aim->PhysicsHeadPosition : context.position;
}

// --- Markers ----------------------------------------------------------------------------------------------------------

void CreatureTargetMarker2D::OnCreate() {
    life = object->Get<CreatureAgentLife2D>();
    if (!creature) creature = object->Get<ProceduralCreature2D>();
    if (!body) body = object->Get<Body>();
}

void CreatureTargetMarker2D::OnEnable() {
    // Raised even if the marker is already listed or finds no room, so that every enabling gives a
    // new revision.
    ++activationRevision;
    if (std::find(registry, registry + Count, this) != registry + Count) return;
    // A marker turned away here stays unknown to the registry sensor until it is enabled again
    // with room to spare.
    if (Count == Most) {
        Log::Warning("Creature target registry full. Use your game's spatial query provider for larger worlds.", this);
        return;
    }
    registry[Count++] = this;
}

void CreatureTargetMarker2D::OnDisable() {
    Ref<CreatureTargetMarker2D>* end = registry + Count;
    // The last entry fills the gap, so the order changes: taking A out of A, B, C leaves C, B. The
    // freed slot is cleared so that it holds no reference.
    Ref<CreatureTargetMarker2D>* place = std::find(registry, end, this);
    if (place == end) return;
    *place = registry[--Count];
    registry[Count] = nullptr;
}

Ref<CreatureTargetMarker2D> CreatureTargetMarker2D::At(int index) {
    return index >= 0 && index < Count ? registry[index] : nullptr;
}

void CreatureTargetMarker2D::ClearRegistry() {
    for (Ref<CreatureTargetMarker2D>& entry : registry) entry = nullptr;
    Count = 0;
}

Vector2 CreatureTargetMarker2D::Position() const {
    if (creature && creature->Ready) return creature->Position();
    return body ? body->Position() : object->Position().XY();
}

Vector2 CreatureTargetMarker2D::AimPoint() const { return aimAnchor ? aimAnchor->Position().XY() : Position() + aimOffset; }

Vector2 CreatureTargetMarker2D::Velocity() const {
    if (creature && creature->Ready) return creature->Velocity();
    return body ? body->Velocity() : Vector2();
}

bool CreatureTargetMarker2D::IsTargetable() const { return ActiveAndEnabled() && targetable && (!life || life->Alive); }

// Changes with a new activation as well as with a new life: activation 2 and life 3 give 131077,
// and enabling it again gives 196614.
uint32_t CreatureTargetMarker2D::TargetRevision() const { return activationRevision * 65537 + (life ? life->LifeVersion : 0); }

// --- Sensors ----------------------------------------------------------------------------------------------------------

bool CreatureRegistrySensor2D::TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) {
    observation = {};
    if (!context.creature) return false;
    const Vector2 eye = EyeOf(context), facing(context.creature->Facing, 0);
    // Scores are squared distances, which spares the root; the preference below therefore scales
    // the square.
    float best = viewDistance * viewDistance;
    for (int i = 0; i < CreatureTargetMarker2D::Count; ++i) {
        const Ref<CreatureTargetMarker2D> marker = CreatureTargetMarker2D::At(i);
        if (!marker || !marker->IsTargetable() || marker->team == context.team || marker->object == context.creature->object) continue;
        const Vector2 way = marker->Position() - context.position;
        const float distance = way.LengthSquared();
        if (distance > viewDistance * viewDistance) continue;
        // Half the field lies to either side of the facing: 120 admits up to 60 degrees. From 359
        // on, the direction is not tested.
        if (fieldOfView < 359 && AngleBetween(facing, way) > fieldOfView / 2) continue;
        // With a preference of 0.2, the previous target at distance 10 scores 80 and beats a rival
        // at 9, which scores 81. This keeps the choice from flickering between near equals.
        const float score = distance * (context.previousTarget == marker->object ? 1 - currentTargetPreference : 1);
        // The first candidate may lie exactly at the view distance; later ones must be strictly
        // better, so a tie keeps the earlier marker.
        const bool better = observation.visible ? score < best : score <= best;
        // Sight is tested last, only for a marker that would win. A hidden one leaves best
        // untouched and so cannot push out a visible one farther off.
        if (!better || !queries.LineClear(eye, marker->AimPoint(), occluders, context.creature.get(), marker->object)) continue;
        best = score;
        observation = {marker->object, marker->Position(), marker->AimPoint(), marker->Velocity(), true, marker, marker->TargetRevision()};
    }
    return observation.Valid();
}

void CreatureAssignedTarget2D::Assign(Ref<Object> enemy, Ref<Object> lookAt) {
    const bool given = static_cast<bool>(enemy);
    // Set before the early return, so assigning the same target again makes it visible without
    // raising the revision.
    visible = given;
    if (target == enemy && aimAnchor == lookAt && alive == given) return;
    ++revision;
    target = enemy;
    aimAnchor = lookAt;
    alive = given;
    // Makes the next TryObserve look up the marker and status again, even if only the aim anchor
    // changed.
    cached = nullptr;
    marker = nullptr;
    identityStatus = nullptr;
}

bool CreatureAssignedTarget2D::IdentityAlive() const {
    // An Id of 0 means no status component was found, and such a target counts as alive. With an
    // Id set but no status to be had, it counts as gone.
    if (identityStatus.Id() == 0) return true;
    const ICreatureTargetStatus2D* status = StatusOf(identityStatus);
    return status && status->IsTargetable();
}

bool CreatureAssignedTarget2D::IsTargetable() const {
    return ActiveAndEnabled() && alive && visible && target && target->Active() && IdentityAlive();
}

uint32_t CreatureAssignedTarget2D::TargetRevision() const {
    const ICreatureTargetStatus2D* status = StatusOf(identityStatus);
    return revision * 65537 + (status ? status->TargetRevision() : 0);
}

bool CreatureAssignedTarget2D::TryObserve(const CreatureSenseContext2D& context, CreatureObservation2D& observation) {
    observation = {};
    if (!alive || !visible || !target || !target->Active()) return false;
    // The lookup runs once per target, so a status component added later goes unnoticed until the
    // target changes or Assign clears the cache.
    if (target != cached) {
        cached = target;
        marker = target->Get<CreatureTargetMarker2D>();
        identityStatus = nullptr;
        for (Component* component : target->Components()) {
            if (!dynamic_cast<ICreatureTargetStatus2D*>(component)) continue;
            // The first component that can tell its status decides; others are not asked.
            identityStatus = component;
            break;
        }
    }
    if (!IdentityAlive()) return false;
    const Vector2 position = marker ? marker->Position() : target->Position().XY();
    const Vector2 aim = aimAnchor ? aimAnchor->Position().XY() : marker ? marker->AimPoint() : position;
    if (verifyLineOfSight && !queries.LineClear(EyeOf(context), aim, occluders, context.creature.get(), target.get())) return false;
    // The revision is read after the lookup above, so it includes that of the status component.
    observation = {target, position, aim, marker ? marker->Velocity() : Vector2(), true, this, TargetRevision()};
    return true;
}

bool CreatureAssignedTarget2D::IsObservationCurrent(const CreatureObservation2D& observation) {
    // An observation goes stale when the target is swapped, hidden or no longer alive, and also
    // when it has come back with a new revision in between.
    return observation.Valid() && IsTargetable() && observation.identity == target && observation.statusRevision == TargetRevision();
}
