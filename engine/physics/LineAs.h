#pragma once

#include <algorithm>
#include <array>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

namespace Physics {

// The nearest collider on a line that something on this layer would touch: it passes those whose "meets" leave the layer out.
inline RayHit LineAs(int layer, Vector2 from, Vector2 to, const ContactFilter& filter = {}) {
    std::array<RayHit, 8> hits;
    const auto end = hits.begin() + Line(from, to, filter, hits);
    const auto first = std::find_if(hits.begin(), end, [layer](const RayHit& hit) { return hit.collider->Meets().Has(layer); });
    return first == end ? RayHit() : *first;
}

}
