#pragma once

#include "engine/math/Vector.h"

// A rotation in space.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    // Degrees about z, then x, then y.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler(Vector3(x, y, z)); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion AroundZ(float degrees);

    Vector3 ToEuler() const;   // each 0 to 360
    Quaternion Inverse() const { return {-x, -y, -z, w}; }   // of a unit quaternion
    Quaternion Normalized() const;

    bool operator==(const Quaternion& b) const {
        return std::fabs(x * b.x + y * b.y + z * b.z + w * b.w) > 0.999999f;
    }
};

Quaternion operator*(const Quaternion& a, const Quaternion& b);   // b first, then a
Vector3 operator*(const Quaternion& q, Vector3 v);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
float AngleBetween(const Quaternion& a, const Quaternion& b);   // degrees

// An affine map of space: three columns for the axes and one for the origin.
struct Matrix {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

    static Matrix FromPose(Vector3 position, const Quaternion& rotation, Vector3 scale);
    Vector3 Point(Vector3 p) const { return right * p.x + up * p.y + forward * p.z + origin; }
    Vector3 Vector(Vector3 v) const { return right * v.x + up * v.y + forward * v.z; }
    Matrix Inverse() const;   // a flattened axis stays flat
};

Matrix operator*(const Matrix& a, const Matrix& b);   // b first, then a
