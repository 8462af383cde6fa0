#pragma once

#include "engine/ai/PathAgent.h"
#include "game/enemies/minds/Conventions.h"

// A task that sends the PathAgent beside its tree somewhere.
class PathTask : public TreeAction {
public:
    void OnAwake() override { agent = Get<PathAgent>(); }

protected:
    void GoTo(Vector3 place, bool search = true);   // aboard: not into a wall
    void GoTo(Vector3 place, Vector3 about);        // aboard: into the room where that is
    // Whether `every` seconds have passed since it last said so.
    bool Due(float every);
    static Vector3 OnRing(Vector3 middle, float radius);                                    // any point of it
    Vector3 Around(Vector3 prey, float radius, bool nextDoor = false) const;   // aboard: in his room, or also where he is seen from next door, and where no other attacker goes; else on the ring
    static Vector3 AwayFrom(Vector3 threat, Vector3 here, float distance, float aside = 0);   // degrees to each side at most
    static Vector3 Near(Vector3 place, float range);                                        // on each axis

    Ref<PathAgent> agent;

private:
    float last = 0;
};
