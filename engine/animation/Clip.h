#pragma once

#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Curve.h"
#include "engine/object/Asset.h"

class Component;
class Object;

// A moment in a clip and a name: [0.3, "HitFromAnim"] in content.
struct Cue {
    float time = 0;
    std::string name;

    static const ValueType& OwnValue();
};

// An authored movement. Tracks go by target, then by property.
// Targets: a bone or slot of the skeleton, or a child by its path ("." is the object itself).
// Properties: x, y, z, rotation, scaleX, scaleY, r, g, b, a; of an object also active, and any number of a component as
// "SpriteRenderer.order". Bones move relative to their setup pose, objects take the values as they stand.
struct Clip {
    float length = 0;   // s; 0: up to the last key
    bool loop = false;
    Map<std::string, Map<std::string, Curve>> tracks;
    Map<std::string, std::vector<Cue>> pictures;   // what a slot or sprite shows from a moment on; "" is nothing
    std::vector<Cue> events;                       // operations called on the animator's object

    float Length() const;
    // The events that a way through it passes, each once a round however far it leads. Places count in lengths of the
    // clip and go on above 1 in later rounds, if there are any; `from` itself doesn't count.
    void Pass(float from, float to, bool inRounds, std::vector<std::string>& events) const;
};

// Calls the operation of that name on every component of the object that has it.
void CallOperation(Object& object, const std::string& name, const Component& about);

// Clips by name that several animators share.
class ClipLibrary : public Asset {
public:
    Map<std::string, Clip> clips;
};
