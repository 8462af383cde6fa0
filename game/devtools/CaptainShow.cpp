/*
 * Adds the captain as camera target before centring, which needs him there, then gives each find
 * an arrow.
 */
#include "game/devtools/CaptainShow.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "game/hints/PointerManager.h"

DESCRIBE(CaptainShow, captain, camera, finds, arrow)

void CaptainShow::Start() {
    camera->AddTarget(captain, 1, 1, 0, {0, 1});
    camera->CentreOnTargets();
    for (const Ref<Object>& find : finds) object->Get<Pointer_Manager>()->AddPointer(find, arrow, true, true);
}
