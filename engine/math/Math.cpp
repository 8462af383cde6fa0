/*
 * Implements spring damping, gradient noise, vector helpers, quaternions, affine matrices and HSV
 * conversion. Nothing here keeps state between calls; a spring's velocity lives in the caller's
 * variable and must be passed back on the next step. The vector springs go through one template
 * that follows the same steps as the scalar one, so a change to the motion belongs in both.
 * Quaternions feed matrices through FromPose, which has a shorter path for turns about z alone,
 * and the Euler and Slerp code relies on unit quaternions.
 */
#include "engine/math/Math.h"

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"

namespace {

// Vectors no longer than this normalise to zero instead of being divided by a tiny length.
constexpr float ShortestNormal = 0.00001f;

// How far a damped spring travels in one step, for numbers and vectors alike.
struct Damping {
    float omega, decay;

    // `decay` approximates exp(-x) and stays between 0 and 1 for positive steps, so a long frame
    // can't blow the spring up. With time 0.5 and dt 0.1, omega is 4, x is 0.4 and decay about
    // 0.670. The lower limit on time prevents division by zero.
    Damping(float time, float dt) {
        omega = 2 / std::max(time, 0.0001f);
        float x = omega * dt;
        decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    }
};

template <class V>
V DampVector(V current, V target, V& velocity, float time, float dt, float maxSpeed) {
    // A step without time leaves the velocity as it was.
    if (dt <= 0) return current;
    Damping damping(time, dt);
    V change = current - target;
    // Limiting the distance the spring feels limits its speed. A target further away is replaced
    // by a nearer `goal` in the same direction; infinite maxSpeed never shortens it.
    float longest = maxSpeed * std::max(time, 0.0001f);
    float length = change.Length();
    if (length > longest) change *= longest / length;
    V goal = current - change;
    V step = (velocity + change * damping.omega) * dt;
    velocity = (velocity - step * damping.omega) * damping.decay;
    V result = goal + (change + step) * damping.decay;
    // A positive dot product means the result has gone beyond the target. Landing on it and
    // dropping the velocity stops the spring from swinging back.
    if (Dot(target - current, result - target) > 0) {
        result = target;
        velocity = V();
    }
    return result;
}

uint32_t Hash(uint32_t x, uint32_t y) {
    // Unsigned arithmetic wraps by definition, negative cells included. Changing any constant here
    // changes all the noise.
    uint32_t h = x * 0x8DA6B343u ^ y * 0xD8163841u;
    h ^= h >> 13;
    h *= 0x5BD1E995u;
    return h ^ h >> 15;
}

float Gradient(int cellX, int cellY, float x, float y) {
    static constexpr float Diagonal = 0.70710678f;
    // The low three bits choose one of eight unit directions, and the result is its dot product
    // with the offset from the corner. Diagonals are scaled so that they weigh no more than the
    // axes.
    switch (Hash(static_cast<uint32_t>(cellX), static_cast<uint32_t>(cellY)) & 7) {
        case 0: return x;
        case 1: return -x;
        case 2: return y;
        case 3: return -y;
        case 4: return (x + y) * Diagonal;
        case 5: return (x - y) * Diagonal;
        case 6: return (y - x) * Diagonal;
        default: return -(x + y) * Diagonal;
    }
}

// Slope and curvature are zero at 0 and 1, which hides the seams between noise cells.
float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}

float SmoothDamp(float current, float target, float& velocity, float time, float dt, float maxSpeed) {
    if (dt <= 0) return current;
    Damping damping(time, dt);
    float longest = maxSpeed * std::max(time, 0.0001f);
    float change = Clamp(current - target, -longest, longest);
    float goal = current - change;
    float step = (velocity + change * damping.omega) * dt;
    velocity = (velocity - step * damping.omega) * damping.decay;
    float result = goal + (change + step) * damping.decay;
    // Both comparisons agree once the target is reached or passed: rising from 0 to 10, a result
    // of 10.2 makes both true; falling, both are false.
    if ((target > current) == (result > target)) {
        result = target;
        velocity = 0;
    }
    return result;
}

float SmoothDampAngle(float current, float target, float& velocity, float time, float dt, float maxSpeed) {
    // Aims at the nearest equivalent of the target: from 350 to 10 the goal is 370. The result is
    // therefore not wrapped to 0..360.
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, time, dt, maxSpeed);
}

float PerlinNoise(float x, float y) {
    // Flooring, unlike a cast, keeps the fractions in 0..1 for negative input: -0.25 lies in cell
    // -1 at 0.75.
    int cellX = FloorToInt(x), cellY = FloorToInt(y);
    float fx = x - static_cast<float>(cellX), fy = y - static_cast<float>(cellY);
    float u = Fade(fx), v = Fade(fy);
    float low = LerpUnclamped(Gradient(cellX, cellY, fx, fy), Gradient(cellX + 1, cellY, fx - 1, fy), u);
    float high = LerpUnclamped(Gradient(cellX, cellY + 1, fx, fy - 1), Gradient(cellX + 1, cellY + 1, fx - 1, fy - 1), u);
    // The blend peaks near 0.707 at a cell centre with all four gradients agreeing, which gives
    // about 0.995. At whole coordinates the offsets vanish and the result is exactly 0.5.
    return 0.5f + 0.7f * LerpUnclamped(low, high, v);
}

Vector2 Vector2::Normalized() const {
    float length = Length();
    return length > ShortestNormal ? Vector2(x / length, y / length) : Vector2();
}

Vector3 Vector3::Normalized() const {
    float length = Length();
    return length > ShortestNormal ? Vector3(x / length, y / length, z / length) : Vector3();
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float step) {
    Vector2 way = target - current;
    float length = way.Length();
    // The test for zero length matters for a negative step, which moves away from the target and
    // would otherwise divide by zero.
    return length <= step || length == 0 ? target : current + way * (step / length);
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float step) {
    Vector3 way = target - current;
    float length = way.Length();
    return length <= step || length == 0 ? target : current + way * (step / length);
}

Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float time, float dt, float maxSpeed) {
    return DampVector(current, target, velocity, time, dt, maxSpeed);
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float time, float dt, float maxSpeed) {
    return DampVector(current, target, velocity, time, dt, maxSpeed);
}

Vector2 ClampLength(Vector2 v, float longest) {
    float length = v.Length();
    return length > longest ? v * (longest / length) : v;
}

Vector2 Rotate(Vector2 v, float degrees) {
    float c = std::cos(degrees * DegToRad), s = std::sin(degrees * DegToRad);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

Vector2 Direction(float degrees) { return {std::cos(degrees * DegToRad), std::sin(degrees * DegToRad)}; }

float AngleOf(Vector2 v) { return std::atan2(v.y, v.x) * RadToDeg; }

float AngleBetween(Vector2 a, Vector2 b) { return std::fabs(SignedAngle(a, b)); }

// The lengths of both vectors cancel out in atan2, so neither needs normalising.
float SignedAngle(Vector2 from, Vector2 to) { return std::atan2(Cross(from, to), Dot(from, to)) * RadToDeg; }

// Expects a unit normal: (1, -1) against (0, 1) has dot product -1 and becomes (1, 1).
Vector2 Reflect(Vector2 direction, Vector2 normal) { return direction - normal * (2 * Dot(direction, normal)); }

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// The product q * v * inverse(q) reduced to two cross products, which holds only for a unit
// quaternion.
Vector3 operator*(const Quaternion& q, Vector3 v) {
    Vector3 axis(q.x, q.y, q.z);
    Vector3 t = Cross(axis, v) * 2;
    return v + t * q.w + Cross(axis, t);
}

// Half the angle goes in because a rotation applies the quaternion on both sides. A zero axis
// stays zero, and the result then turns nothing.
Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    axis = axis.Normalized();
    float half = degrees * DegToRad / 2, s = std::sin(half);
    return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
}

Quaternion Quaternion::AroundZ(float degrees) {
    float half = degrees * DegToRad / 2;
    return {0, 0, std::sin(half), std::cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    // Besides saving work, this leaves x and y exactly 0, the condition for the short path in
    // FromPose.
    if (degrees.x == 0 && degrees.y == 0) return AroundZ(degrees.z);
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 Quaternion::ToEuler() const {
    auto positive = [](float radians) {
        float degrees = radians * RadToDeg;
        // Without this, rounding noise just below zero would come out as almost 360.
        if (std::fabs(degrees) < 0.0001f) return 0.0f;
        return degrees < 0 ? degrees + 360 : degrees;
    };
    float sine = 2 * (w * x - y * z);
    // Here the turns about y and z share one axis and only their combination can be recovered, so
    // all of it is given to y. Looking down reads as 270, not -90.
    if (std::fabs(sine) > 0.99999f) {   // looking straight up or down: turn about z is taken as none
        return {positive(std::copysign(Pi / 2, sine)), positive(2 * std::atan2(y, w)), 0};
    }
    return {positive(std::asin(sine)), positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion();
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
    t = Clamp01(t);
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // A quaternion and its negative are the same rotation; flipping the sign makes the blend take
    // the shorter arc.
    float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    float fromA = 1 - t, fromB = t;
    // For nearly equal rotations the sine in the divisor approaches zero, so the plain weights
    // stay and the final normalising corrects the length.
    if (cosine < 0.9995f) {
        float angle = std::acos(cosine), s = std::sin(angle);
        fromA = std::sin((1 - t) * angle) / s;
        fromB = std::sin(t * angle) / s;
    }
    fromB *= sign;
    return Quaternion{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
                      a.w * fromA + b.w * fromB}
        .Normalized();
}

float AngleBetween(const Quaternion& a, const Quaternion& b) {
    // The absolute value treats q and -q as equal, and the threshold keeps rounding from passing
    // acos a number above 1.
    float cosine = std::fabs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    return cosine > 0.999999f ? 0 : 2 * std::acos(cosine) * RadToDeg;
}

Matrix Matrix::FromPose(Vector3 position, const Quaternion& q, Vector3 scale) {
    Matrix m;
    m.origin = position;
    if (q.x == 0 && q.y == 0) {   // turned in the plane: by far the usual case
        // Double-angle formulas recover sine and cosine from the half angle: at 30 degrees z is
        // about 0.259 and w 0.966, giving 0.5 and 0.866.
        float s = 2 * q.w * q.z, c = 1 - 2 * q.z * q.z;
        m.right = {c * scale.x, s * scale.x, 0};
        m.up = {-s * scale.y, c * scale.y, 0};
        m.forward = {0, 0, scale.z};
        return m;
    }
    // Each axis is scaled before it is turned, so scale acts along the object's own axes.
    m.right = q * Vector3(scale.x, 0, 0);
    m.up = q * Vector3(0, scale.y, 0);
    m.forward = q * Vector3(0, 0, scale.z);
    return m;
}

Matrix operator*(const Matrix& a, const Matrix& b) {
    // Axes are directions and ignore a's origin; only b's origin is moved by it.
    return {a.Vector(b.right), a.Vector(b.up), a.Vector(b.forward), a.Point(b.origin)};
}

Matrix Matrix::Inverse() const {
    Vector3 x = Cross(up, forward), y = Cross(forward, right), z = Cross(right, up);
    float determinant = Dot(right, x);
    // A determinant of 0 makes every column zero, so the result maps all points to the origin
    // instead of holding infinities.
    float s = determinant != 0 ? 1 / determinant : 0;
    Matrix m;
    m.right = {x.x * s, y.x * s, z.x * s};
    m.up = {x.y * s, y.y * s, z.y * s};
    m.forward = {x.z * s, y.z * s, z.z * s};
    // Uses the inverted axes, so they must be set first.
    m.origin = -m.Vector(origin);
    return m;
}

Color HsvToRgb(float hue, float saturation, float value) {
    float sector = Repeat(hue, 1) * 6;
    auto part = [&](float offset) {
        // Each channel is the same trapezoid shifted around the hue circle. Hue 1/3 at full
        // saturation and value gives k = 1, 5 and 3, so red and blue drop to 0 and green stays 1.
        float k = std::fmod(offset + sector, 6.0f);
        return value - value * saturation * Clamp01(std::min(k, 4 - k));
    };
    return {part(5), part(3), part(1)};
}

void RgbToHsv(Color color, float& hue, float& saturation, float& value) {
    value = std::max({color.r, color.g, color.b});
    float range = value - std::min({color.r, color.g, color.b});
    saturation = value > 0 ? range / value : 0;
    // Greys have no hue and get 0, which also avoids dividing by the range. Magenta reaches the
    // red case with -1/6, and Repeat turns that into 5/6.
    if (range == 0) hue = 0;
    else if (value == color.r) hue = Repeat((color.g - color.b) / range / 6, 1);
    else if (value == color.g) hue = (color.b - color.r) / range / 6 + 1 / 3.0f;
    else hue = (color.r - color.g) / range / 6 + 2 / 3.0f;
}
