/*
 * Shapes foot swings, solves two-bone legs, holds foot forces within the grip and tells how far
 * drawing is between physics steps, with no state of its own.
 */
#include "game/creatures2d/body/CreatureMath2D.h"

#include "engine/time/Time.h"

Vector2 CreatureMath2D::Swing(Vector2 start, Vector2 target, float progress, float height) {
    float p = Clamp01(progress);
    // At p = 0.5 the eased share is 0.25 * 2 = 0.5 and the lift is at its full height, straight up
    // whatever the way.
    return start + (target - start) * (p * p * (3 - 2 * p)) + Vector2(0, std::sin(p * Pi) * height);
}

void CreatureMath2D::SolveTwoBone(Vector2 hip, Vector2 target, float upper, float lower, float bendSign, Vector2& knee,
                                  Vector2& end) {
    Vector2 way = target - hip, direction = way.Normalized();
    if (direction.LengthSquared() == 0) direction = {0, -1};
    upper = std::max(upper, 0.001f);
    lower = std::max(lower, 0.001f);
    // The margins keep reach above zero even for equal bones, since the next line divides by it.
    // Bones of 3 and 4 at reach 5 give along 1.8 and aside 2.4.
    float reach = Clamp(way.Length(), std::fabs(upper - lower) + 0.00001f, upper + lower - 0.00001f);
    float along = (upper * upper - lower * lower + reach * reach) / (2 * reach);
    float aside = std::sqrt(std::max(upper * upper - along * along, 0.0f));
    knee = hip + direction * along + Perp(direction) * (bendSign < 0 ? -aside : aside);
    end = hip + direction * reach;
}

Vector2 CreatureMath2D::ClampSupportForce(float massShare, float normalAcceleration, float tangentAcceleration,
                                          float grip, Vector2 normal) {
    float push = std::max(normalAcceleration, 0.0f) * massShare;
    // A push of 7.5 at grip 1.4 allows at most 10.5 either way.
    float drive = Clamp(massShare * tangentAcceleration, -grip * push, grip * push);
    return normal * push + Vector2(normal.y, -normal.x) * drive;
}

float CreatureMath2D::StepFraction() {
    float step = Time::FixedStep();
    return step > 0 ? Clamp01((Time::Now() - Time::LastStep()) / step) : 1;
}
