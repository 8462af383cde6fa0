/*
 * Closes part of the camera's gap to its target each frame.
 */
#include "game/devtools/walkers/WalkerCamera2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(WalkerCamera2D, target, offset, smoothing)

void WalkerCamera2D::LateUpdate() {
    if (!target) return;
    const Vector3 place = target->Position() + offset;
    // At 5/s, a 0.1 s frame closes about 39% of the gap.
    object->SetPosition(Lerp(object->Position(), place, 1 - std::exp(-smoothing * Time::Delta())));
}
