#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;
class PathAgent;

// An enemy that never stays in front of another one, of the captain or of his companions: it glides aside until a body's
// width is between them. It may still run past. Who walks or crawls keeps to the ground.
class KeepsApart : public Component {
public:
    bool flies = false;
    bool rooted = false;     // the others make room for it
    float arm = 0;           // by how much farther it stays away from people: it strikes from there

    void OnEnable();
    void OnDisable();
    void PhysicsStep();

private:
    Vector2 Push();          // units/s
    void Glide(Vector2 push);
    Ref<Body> body;
    Ref<PathAgent> agent;    // may be none
    float half = 0;          // of its width
    Vector2 here;            // when it last moved
    Vector2 given;           // by the last step, on top of its own velocity
};
