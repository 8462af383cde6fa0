/*
 * Supplies the vector arithmetic for positions and directions, and the integer cell that serves as
 * a key for grids. Vectors are small values passed by copy, and most operators give a new one.
 * Vector2 and Vector3 convert into each other silently, with z = 0 added or z dropped, so mixed
 * operators are spelled out to settle the result. Vector2 and Vector3 compare with a tolerance,
 * Vector4 and Cell exactly. Cell comes with a hash that agrees with its equality.
 */
#pragma once

#include <string_view>   // std::hash

#include "engine/math/Math.h"

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    float Length() const { return std::sqrt(x * x + y * y); }
    // Spares the square root; compare it with a squared limit, such as 25 for a distance of 5.
    constexpr float LengthSquared() const { return x * x + y * y; }
    Vector2 Normalized() const;                              // zero for a length of 0.00001 or less
    constexpr Vector2 Perpendicular() const { return {-y, x}; }   // a quarter turn counter-clockwise

    // The operand comes by value, so it keeps its old numbers while the members change, even in v
    // -= v.
    constexpr Vector2& operator+=(Vector2 b) { return x += b.x, y += b.y, *this; }
    constexpr Vector2& operator-=(Vector2 b) { return x -= b.x, y -= b.y, *this; }
    constexpr Vector2& operator*=(float s) { return x *= s, y *= s, *this; }
    // s must not be 0: nothing checks it, and the members would become infinite or not a number.
    constexpr Vector2& operator/=(float s) { return x /= s, y /= s, *this; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}   // NOLINT: meant to convert
    // Lets a point in space go wherever a plane one is expected. Converting back gives z = 0, so a
    // round trip loses the depth.
    constexpr operator Vector2() const { return {x, y}; }                 // NOLINT: depth is dropped

    constexpr Vector2 XY() const { return {x, y}; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const;   // zero for a length of 0.00001 or less

    constexpr Vector3& operator+=(Vector3 b) { return x += b.x, y += b.y, z += b.z, *this; }
    constexpr Vector3& operator-=(Vector3 b) { return x -= b.x, y -= b.y, z -= b.z, *this; }
    constexpr Vector3& operator*=(float s) { return x *= s, y *= s, z *= s, *this; }
    constexpr Vector3& operator/=(float s) { return x /= s, y /= s, z /= s, *this; }
};

// Compared member by member without tolerance, unlike the two smaller vectors.
struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr bool operator==(const Vector4&) const = default;
};

// Equal means: closer than a hundred-thousandth.
constexpr bool operator==(Vector2 a, Vector2 b) {
    // Squares are compared to save the root: a gap of 0.000005 gives 2.5e-11 and counts as equal,
    // 0.00002 gives 4e-10 and doesn't. Such equality doesn't carry over a chain of near points, so
    // it is no basis for hash keys.
    return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y) < 9.99999944e-11f;
}
constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
constexpr Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vector2 operator*(float s, Vector2 a) { return {a.x * s, a.y * s}; }
// Multiplies axis by axis, for scaling: (2, 3) * (4, 5) is (8, 15). For the scalar product use
// Dot.
constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }

constexpr bool operator==(Vector3 a, Vector3 b) {
    float x = a.x - b.x, y = a.y - b.y, z = a.z - b.z;
    return x * x + y * y + z * z < 9.99999944e-11f;
}
constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vector3 operator*(float s, Vector3 a) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
// A point in the plane and one in space meet in space.
constexpr Vector3 operator+(Vector3 a, Vector2 b) { return {a.x + b.x, a.y + b.y, a.z}; }
// The plane point counts as z = 0, so a keeps its depth. Without these mixed overloads the call
// would be ambiguous, because either side could convert to the other's type.
constexpr Vector3 operator-(Vector3 a, Vector2 b) { return {a.x - b.x, a.y - b.y, a.z}; }
constexpr Vector3 operator+(Vector2 a, Vector3 b) { return {a.x + b.x, a.y + b.y, b.z}; }
// Here the depth is 0 - b.z, hence the sign.
constexpr Vector3 operator-(Vector2 a, Vector3 b) { return {a.x - b.x, a.y - b.y, -b.z}; }
// Equal only if the depth of a is also within the tolerance of 0.
constexpr bool operator==(Vector3 a, Vector2 b) { return a == Vector3(b); }
constexpr bool operator==(Vector2 a, Vector3 b) { return Vector3(a) == b; }

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The z that the cross product in space would have: positive when b lies counter-clockwise of a,
// as for (1, 0) and (0, 1), which give 1; zero when they are parallel.
constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
// Perpendicular to both; swapping a and b flips the sign. The x axis crossed with the y axis gives
// the z axis.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }

// t is clamped, so the result never passes either end: t = 1.5 gives b.
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }

Vector2 MoveTowards(Vector2 current, Vector2 target, float step);
Vector3 MoveTowards(Vector3 current, Vector3 target, float step);
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float time, float dt,
                   float maxSpeed = Infinity);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float time, float dt,
                   float maxSpeed = Infinity);

Vector2 ClampLength(Vector2 v, float longest);
Vector2 Rotate(Vector2 v, float degrees);              // counter-clockwise
Vector2 Direction(float degrees);                      // unit vector; 0 points right, 90 up
float AngleOf(Vector2 v);                              // of its direction, in (-180, 180]
float AngleBetween(Vector2 a, Vector2 b);              // 0 to 180
float SignedAngle(Vector2 from, Vector2 to);           // in (-180, 180], positive is counter-clockwise
Vector2 Reflect(Vector2 direction, Vector2 normal);

// A grid cell. z counts in comparisons.
struct Cell {
    int x = 0, y = 0, z = 0;

    constexpr Cell() = default;
    constexpr Cell(int x, int y, int z = 0) : x(x), y(y), z(z) {}

    constexpr bool operator==(const Cell&) const = default;
    constexpr Cell operator+(Cell b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Cell operator-(Cell b) const { return {x - b.x, y - b.y, z - b.z}; }
};

// Lets Cell be a key in unordered containers. x fills the upper 32 bits and y the lower;
// multiplying spreads neighbouring cells over the range, and z is mixed in with a factor of its
// own. Overflow wraps, as the arithmetic is unsigned.
template <>
struct std::hash<Cell> {
    size_t operator()(Cell cell) const noexcept {
        // Going through uint32_t keeps the sign of y out of the upper half: (1, -1) packs to
        // 0x00000001FFFFFFFF, whereas a direct widening of -1 would set all the upper bits and
        // drown x.
        return static_cast<size_t>((static_cast<uint64_t>(static_cast<uint32_t>(cell.x)) << 32 |
                                    static_cast<uint32_t>(cell.y)) * 0x9E3779B97F4A7C15ull) ^
               static_cast<size_t>(cell.z) * 83492791u;
    }
};
