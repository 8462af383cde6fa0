#pragma once

#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/motion/CreatureMoveIntent2D.h"

enum class CreatureNavStatus2D {
    Moving,
    Arrived,
    Pending,       // no plan yet
    Blocked,       // the way is blocked now
    Unreachable    // there is none
};

// One step on a route: what to do now.
struct CreatureSteering2D {
    CreatureMoveIntent2D intent;
    CreatureNavStatus2D status = CreatureNavStatus2D::Moving;
    Vector2 waypoint;              // the point it leads to

    static CreatureSteering2D Stop(CreatureNavStatus2D status) { return {.status = status}; }
};

struct CreatureRoutePoint2D {
    Vector2 position;              // of the body's middle
    CreatureTravelMode2D mode = CreatureTravelMode2D::Walk;
};

namespace CreatureSteeringMath2D {
CreatureSteering2D Toward(const ProceduralCreature2D& creature, const CreatureRoutePoint2D& point, float radius);
}

// Implemented by what can be a target.
class ICreatureTargetStatus2D {
public:
    virtual bool IsTargetable() const = 0;
    virtual uint32_t TargetRevision() const = 0;   // another one for each life

protected:
    ~ICreatureTargetStatus2D() = default;
};

// A target as it was seen.
struct CreatureObservation2D {
    Ref<Object> identity;
    Vector2 position, aimPoint, velocity;
    bool visible = false;
    Ref<Component> statusSource;   // may be none
    uint32_t statusRevision = 0;

    bool Valid() const;            // it is still there, and in the same life
};
