#include "game/interiors/fights/BurningWay.h"

#include <algorithm>

#include "engine/ai/Paths.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"

DESCRIBE(BurningWay, end)

// On the grid by which the crew flies.
static void Mark(const Rect& area, int tag) {
    if (const Ref<Paths> paths = Paths::Active(); paths && !paths->graphs.empty()) paths->graphs.back().SetTag(area, tag);
}

void BurningWay::OnEnable() {
    const Vector2 body(1.3f, 1.3f);   // half of it, and so much that nobody waits between two beams
    const Vector2 from = object->Position().XY(), to = object->PointToWorld(end).XY();
    area = Rect::FromCorners(Vector2(std::min(from.x, to.x), std::min(from.y, to.y)) - body, Vector2(std::max(from.x, to.x), std::max(from.y, to.y)) + body);
    Listed::OnEnable();
    Mark(area, GridGraph::Shut);
}

void BurningWay::OnDisable() {
    Listed::OnDisable();
    Mark(area, 0);
    for (const Ref<BurningWay>& other : Present) Mark(other->area, GridGraph::Shut);   // they may overlap
}
