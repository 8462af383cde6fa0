#include "game/devtools/CaptainShow.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"

DESCRIBE(CaptainShow, captain, camera)

void CaptainShow::Start() {
    camera->AddTarget(captain, 1, 1, 0, {0, 1});
    camera->CentreOnTargets();
}
