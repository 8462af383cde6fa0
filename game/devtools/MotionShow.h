#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;
class CameraRig;
class PathAgent;
class ProgressBar;
class Skeleton;
class Tile;
class Tilemap;

// Keeps the sample scene "Motion" going: a captain runs to and fro while the ground is dug away under him, and a swarm
// looks for its way to him.
class MotionShow : public Component {
public:
    Ref<Body> captain;
    Ref<Skeleton> figure;
    Ref<Tilemap> ground;
    Ref<Object> flier;             // one of the swarm; the others are copies
    int fliers = 9;
    Ref<CameraRig> camera;
    float speed = 5;
    float digEvery = 2.6f;         // s
    std::string blast;             // template
    Ref<ProgressBar> countdown;    // to the next hole

    void Start();
    void PhysicsStep();
    void Update();

    int landings = 0, digs = 0;

private:
    void DigUnderHim();
    void StartOver();

    struct Taken {
        Cell cell;
        Ref<Tile> tile;
    };
    std::vector<Taken> taken;
    std::vector<Ref<PathAgent>> swarm;
    Vector2 start;
    float direction = 1, nextDig = 0, squash = 0, squashSpeed = 0, fallSpeed = 0;
    bool grounded = false;
};
