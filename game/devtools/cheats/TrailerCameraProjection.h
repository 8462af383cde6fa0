#pragma once

#include "engine/object/Ref.h"

class Camera;
class CameraRig;

// Holds the camera at one size and depth, for films of the game. Call TryEnforceLock in every frame: the game zooms too.
namespace TrailerCameraProjection {

inline constexpr float DefaultSize = 20;             // half the height, world units

void ResetLock();
void Lock(const Ref<CameraRig>& follow, float size, float worldZ);
bool TryEnforceLock(const Ref<CameraRig>& follow);   // false: another one is locked, or none
void Unlock(const Ref<CameraRig>& follow);
void Apply(const Ref<Camera>& camera, float size, float worldZ, const Ref<CameraRig>& follow);

}
