/*
 * Opens a floor hatch when the captain pushes through it, down from above or up from below, and
 * closes it once he is clear.
 */
#include "game/scenery/FloorHatch.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "game/captain/UfoControll.h"
#include "game/save/MyFunction.h"
#include "game/scenery/Doors.h"

DESCRIBE(FloorHatch, doors, width)

void FloorHatch::Update() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    if (!captain) return;
    // Of his middle; his feet are 1.15 below it, his hat as far above.
    Vector3 at = object->PointToLocal(captain->Position());
    bool beside = std::fabs(at.x) > width / 2 + 0.3f || at.y < -3.2f || at.y > 1.8f;
    bool within = !beside && at.y > -2 && at.y < 1.1f;
    Ref<UfoControll> hero = beside ? nullptr : captain->Get<UfoControll>();
    float push = hero ? hero->Push().y : 0;
    // While he is in the opening without pushing, neither call is made, so the doors do not close
    // on him.
    if (at.y > 0 ? push < -0.4f : push > 0.3f) doors->SetOpen();
    else if (!within) doors->SetClose();
}
