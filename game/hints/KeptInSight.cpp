/*
 * Projects the square around each present KeptInSight onto the screen and gathers these areas, for
 * all of them or only for those that fade buttons.
 */
#include "game/hints/KeptInSight.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/common/MyFunction.h"

DESCRIBE(KeptInSight, above, size, fadesButtons)

Rect KeptInSight::Area() const {
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    const Vector3 corner(size, size);
    // Without a camera it yields a default Rect, which Areas() still lists.
    return camera ? Rect::FromCorners(camera->WorldToScreen(Middle() - corner).XY(), camera->WorldToScreen(Middle() + corner).XY()) : Rect();
}

std::vector<Rect> KeptInSight::Areas(bool all) {
    std::vector<Rect> areas;
    for (const Ref<KeptInSight>& one : Present) {
        if (all || one->fadesButtons) areas.push_back(one->Area());
    }
    return areas;
}
