#pragma once

#include "engine/math/Vector.h"

// Coordinates as saved games hold them: objects with named members.

struct SerializableVector2Int {
    int x = 0, y = 0;
    SerializableVector2Int() = default;
    SerializableVector2Int(int x, int y) : x(x), y(y) {}
    SerializableVector2Int(Cell cell) : x(cell.x), y(cell.y) {}   // NOLINT: meant to convert
    Cell ToVector2Int() const { return {x, y}; }
};

struct SerializableVector3Int {
    int x = 0, y = 0, z = 0;
    SerializableVector3Int() = default;
    SerializableVector3Int(int x, int y, int z) : x(x), y(y), z(z) {}
    SerializableVector3Int(Cell cell) : x(cell.x), y(cell.y), z(cell.z) {}   // NOLINT: meant to convert
    Cell ToVector3Int() const { return {x, y, z}; }
};

struct SerializableVector3 {
    float x = 0, y = 0, z = 0;
    SerializableVector3() = default;
    SerializableVector3(float x, float y, float z) : x(x), y(y), z(z) {}
    SerializableVector3(Vector3 v) : x(v.x), y(v.y), z(v.z) {}   // NOLINT: meant to convert
    Vector3 ToVector3() const { return {x, y, z}; }
};
