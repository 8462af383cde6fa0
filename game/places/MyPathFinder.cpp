/*
 * Resizes up to two path graphs to the place's edges, then scans once when both have their new
 * size.
 */
#include "game/places/MyPathFinder.h"

#include "engine/ai/Paths.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(MyPathFinder)

void MyPathFinder::SetGridToSize(Vector3 CenterPoz, float Left, float Right, float Up, float Down) {
    Ref<Paths> paths = Paths::Active();
    if (!paths || paths->graphs.empty()) {
        Log::Error("The place has no Paths with a graph, so nobody finds a way in it");
        return;
    }
    for (size_t i = 0; i < std::min<size_t>(paths->graphs.size(), 2); ++i) {
        GridGraph& graph = paths->graphs[i];
        float finer = i == 0 ? 1.0f : 2.0f;
        // Fractions are dropped before the factor: a width of 40.7 gives 40 nodes in the first
        // graph and 80 in the second.
        graph.center = CenterPoz.XY();
        graph.SetDimensions(std::trunc(Right - Left) * finer, std::trunc(Up - Down) * finer, graph.nodeSize);
    }
    paths->Scan();
}
