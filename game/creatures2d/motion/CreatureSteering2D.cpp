/*
 * Turns a route point into the next movement request and tells whether a target seen earlier still
 * counts. Steering is computed afresh from the creature's position on each call and keeps no
 * state.
 */
#include "game/creatures2d/motion/CreatureSteering2D.h"

#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

DESCRIBE_ENUM(CreatureNavStatus2D, Moving, Arrived, Pending, Blocked, Unreachable)

CreatureSteering2D CreatureSteeringMath2D::Toward(const ProceduralCreature2D& creature, const CreatureRoutePoint2D& point, float radius) {
    const float s = creature.SizeScale();
    const Vector2 way = point.position - creature.Position();
    const bool fly = point.mode == CreatureTravelMode2D::Fly, airborne = creature.Flying || creature.SupportCount == 0;
    // In flight the straight distance counts. On foot the point may lie well above or below, as
    // the body's height varies with the ground.
    const bool near = fly ? way.Length() <= radius
                          : std::fabs(way.x) <= radius && std::fabs(way.y) < creature.tuning->standHeight + radius;
    // A walking point isn't reached while the creature is in the air or still landing.
    if (near && (fly || (!creature.LandingTransitionActive && !airborne))) return CreatureSteering2D::Stop(CreatureNavStatus2D::Arrived);

    CreatureSteering2D steering;
    steering.waypoint = steering.intent.landingPoint = point.position;
    if (fly) {
        // Slows down near the point: at size 1, a distance of 0.5 gives half input.
        steering.intent.input = ClampLength(way / std::max(0.6f * s, 1.0f), 1);
        steering.intent.mode = CreatureTravelMode2D::Fly;
        steering.intent.keepAirborne = true;
    } else {
        steering.intent.input = {Clamp(way.x / std::max(0.35f * s, 2 * radius), -1, 1), 0};
        steering.intent.mode = creature.Flying ? CreatureTravelMode2D::Land : point.mode;
        steering.intent.hasLandingPoint = true;
    }
    return steering;
}

bool CreatureObservation2D::Valid() const {
    if (!identity || !identity->Active() || !CreatureMath2D::Finite(position) || !CreatureMath2D::Finite(aimPoint)) return false;
    // No source was ever given, unlike one that has since gone, which fails below.
    if (statusSource.Id() == 0) return true;
    if (!statusSource || !statusSource->ActiveAndEnabled()) return false;
    const auto* status = dynamic_cast<const ICreatureTargetStatus2D*>(statusSource.get());
    return status && status->IsTargetable() && status->TargetRevision() == statusRevision;
}
