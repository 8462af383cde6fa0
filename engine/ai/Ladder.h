#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Listed.h"
#include "engine/object/Object.h"

class PathAgent;

// Leads from the floor on which its object stands through an opening to the next one. Agents that climb use it.
class Ladder : public Component, public Listed<Ladder> {
public:
    float height = 6;       // world units, from floor to floor
    float middle = 1.15f;   // of who climbs, above his feet

    Vector2 Foot() const { return object->Position().XY() + Vector2(0, middle); }
    Vector2 Head() const { return Foot() + Vector2(0, height); }
    float Through() const { return Head().y - 0.6f; }   // who is higher has come through the upper floor
    bool Holds(Vector2 place) const;    // who is there has both feet on it
    bool Beside(Vector2 place) const;   // in the air near it
    bool Around(Vector2 place) const;   // or at one of its ends: no way to or from it leads there

    bool Take(const Ref<PathAgent>& who, bool up);   // to climb it; false: somebody comes the other way

    static Ref<Ladder> At(Vector2 place);                // that holds him; may be none
    static Ref<Ladder> Between(Vector2 from, Vector2 to);   // that leads through the floor on this way; may be none

private:
    struct Climber {
        Ref<PathAgent> who;
        bool up;
    };
    std::vector<Climber> climbers;
};
