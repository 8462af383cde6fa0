#include "game/captain/Openings.h"

#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

Vector2 TowardsOpening(const Collider& body, Vector2 push, bool rises) {
    constexpr float Slanted = 0.5f;    // a push farther from upright or level leads past the wall by itself
    constexpr float Near = 0.4f;       // to the wall
    constexpr float Farthest = 2.4f;   // from where he is to where he fits through
    constexpr float Deck = 6;          // from under the frame of a door he finds the hatch above
    const Vector2 most(std::fabs(push.x), std::fabs(push.y));
    if (std::fmin(most.x, most.y) > Slanted * std::fmax(most.x, most.y)) return push;

    const bool level = most.x > most.y, up = !level && push.y > 0;
    const Vector2 ahead = level ? Vector2(std::copysign(1.0f, push.x), 0) : Vector2(0, std::copysign(1.0f, push.y));
    // Doors open as he comes, a hatch below him only when he means it.
    const LayerMask walls = level || up ? Layers::Mask({"ShipWalls"}) : Layers::Mask({"ShipWalls", "ShipDoors"});
    const Bounds box = body.GetBounds();
    const Vector2 at = box.center.XY(), half = box.extents.XY(), slim = box.Size().XY() - Vector2(0.1f, 0.1f);   // he slides along what he touches
    const bool blocked = Physics::BoxCast(at, slim, 0, ahead, Near, walls).collider.Alive();
    const float sight = up && blocked ? Deck : Near;
    Ref<Collider> found[4];
    const int count = Physics::OverlapBox(at + ahead * (sight / 2), box.Size().XY() + (level ? Vector2(sight, 2 * Farthest) : Vector2(2 * Farthest, sight)), 0,
                                          Layers::Mask({"Openings"}), found);
    Vector2 way;
    for (int i = 0; i < count; ++i) {
        const Bounds opening = found[i]->GetBounds();
        const float depth = Dot(opening.center.XY() - at, ahead);
        const bool hatch = opening.extents.x > opening.extents.y;
        if (level && hatch && blocked && opening.Overlaps({box.center, slim})) return Vector2(0, rises ? 1 : -1) * push.Length();
        if (level == hatch || depth < 0) continue;
        const Vector2 low = opening.Min().XY() + half, high = opening.Max().XY() - half;
        const Vector2 there = level ? Vector2(0, Clamp(at.y, low.y, high.y) - at.y) : Vector2(Clamp(at.x, low.x, high.x) - at.x, 0);
        if (there == Vector2()) return push;
        if (there.Length() > Farthest || (way != Vector2() && there.Length() > way.Length())) continue;
        if (Physics::BoxCast(at, slim, 0, there, there.Length(), walls) || Physics::BoxCast(at + there, slim, 0, ahead, depth, walls)) continue;
        way = there;
    }
    return way == Vector2() ? push : way.Normalized() * push.Length();
}
