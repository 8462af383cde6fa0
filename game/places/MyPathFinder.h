#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Paths;

// Fits the graphs of the place's `Paths` to its size, once that is known.
class MyPathFinder : public Component {
public:
    static inline Ref<MyPathFinder> instance;

    // One node a unit for the first graph, two for the second; the size of the nodes stays. The scan takes some frames.
    void SetGridToSize(Vector3 CenterPoz, float Left, float Right, float Up, float Down);

    void OnCreate() { instance = this; }
};
