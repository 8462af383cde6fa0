/*
 * Describes a placed object to the engine and splits its position, rotation and scale into plain
 * floats for saving, which the header's getters put together again.
 */
#include "game/save/records/ComposeObiekt.h"

#include "engine/object/Describe.h"

DESCRIBE(ComposeObiekt, Name, PrefabName, PositionX, PositionY, PositionZ, RotationX, RotationY, RotationZ, RotationW, ScaleX,
         ScaleY, ScaleZ)

ComposeObiekt::ComposeObiekt(std::string name, std::string prefabName, Vector3 position, Quaternion rotation, Vector3 scale)
    : Name(std::move(name)), PrefabName(std::move(prefabName)) {
    // Goes through the setters, so that the split into components is written once.
    SetPosition(position);
    SetRotation(rotation);
    SetScale(scale);
}

void ComposeObiekt::SetPosition(Vector3 value) {
    PositionX = value.x;
    PositionY = value.y;
    PositionZ = value.z;
}

void ComposeObiekt::SetRotation(Quaternion value) {
    RotationX = value.x;
    RotationY = value.y;
    RotationZ = value.z;
    RotationW = value.w;
}

void ComposeObiekt::SetScale(Vector3 value) {
    ScaleX = value.x;
    ScaleY = value.y;
    ScaleZ = value.z;
}
