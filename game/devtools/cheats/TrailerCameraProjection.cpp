/*
 * Holds one camera rig at a fixed orthographic size and depth. Lock keeps the rig and its values
 * in statics and applies them; TryEnforceLock applies them again, for that rig only. Unlock and
 * ResetLock just forget the rig: projection and zoom components stay as they are, for the caller
 * to put back.
 */
#include "game/devtools/cheats/TrailerCameraProjection.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"

static Ref<CameraRig> lockedFollow;
static float lockedSize = 0, lockedWorldZ = 0;

void TrailerCameraProjection::ResetLock() { lockedFollow = nullptr; }

void TrailerCameraProjection::Lock(const Ref<CameraRig>& follow, float size, float worldZ) {
    lockedFollow = follow;
    lockedSize = size;
    lockedWorldZ = worldZ;
    TryEnforceLock(follow);
}

bool TrailerCameraProjection::TryEnforceLock(const Ref<CameraRig>& follow) {
    if (!follow || follow != lockedFollow) return false;
    // Repeated at each call, so a zoom component switched on in the meantime is stopped again.
    if (const Ref<CameraZoomToFit> zoom = follow->object->Get<CameraZoomToFit>()) zoom->SetEnabled(false);
    if (const Ref<CameraSpeedZoom> zoom = follow->object->Get<CameraSpeedZoom>()) zoom->SetEnabled(false);
    Apply(follow->object->Get<Camera>(), lockedSize, lockedWorldZ, follow);
    return true;
}

void TrailerCameraProjection::Unlock(const Ref<CameraRig>& follow) {
    if (follow == lockedFollow) lockedFollow = nullptr;
}

void TrailerCameraProjection::Apply(const Ref<Camera>& camera, float size, float worldZ, const Ref<CameraRig>& follow) {
    constexpr float DefaultDepth = -40, Nearest = -1;
    if (!camera) return;
    // A size of 0, below 0 or not finite becomes 20; a depth of -0.5 becomes -40.
    if (!std::isfinite(size) || size <= 0) size = DefaultSize;
    if (!std::isfinite(worldZ) || worldZ >= Nearest) worldZ = DefaultDepth;
    const Vector3 place = camera->object->Position();
    camera->object->SetPosition({place.x, place.y, worldZ});
    camera->kind = Camera::Kind::Orthographic;
    camera->halfHeight = size;
    if (follow && !Approximately(follow->HalfHeight(), size)) follow->ZoomTo(size, 0);
}
