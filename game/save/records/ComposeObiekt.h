#pragma once

#include <string>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"

// A placed object that comes back when its place is loaded again: a building, a plant, a room of the ship.
struct ComposeObiekt {
    std::string Name;         // its own in its registry
    std::string PrefabName;   // of the template it is made from
    float PositionX = 0, PositionY = 0, PositionZ = 0;
    float RotationX = 0, RotationY = 0, RotationZ = 0, RotationW = 0;
    float ScaleX = 1, ScaleY = 1, ScaleZ = 1;

    ComposeObiekt() = default;
    ComposeObiekt(std::string name, std::string prefabName, Vector3 position, Quaternion rotation, Vector3 scale);

    Vector3 Position() const { return {PositionX, PositionY, PositionZ}; }
    void SetPosition(Vector3 value);
    Quaternion Rotation() const { return {RotationX, RotationY, RotationZ, RotationW}; }
    void SetRotation(Quaternion value);
    Vector3 Scale() const { return {ScaleX, ScaleY, ScaleZ}; }
    void SetScale(Vector3 value);
};
