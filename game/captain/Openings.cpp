#include "game/captain/Openings.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/scenery/Walkway.h"

namespace {

constexpr float Near = 0.4f;   // to what is in his way
constexpr float Above = 3;     // a door whose height he misses by so much leads him in

struct Push {
    Vector2 at, half;    // his middle, half his size
    Vector2 slim;        // his size, but he slides along what he touches
    Vector2 ahead;       // up, down, left or right
    bool level, up, down;

    Push(const Bounds& box, Vector2 push) : at(box.center.XY()), half(box.extents.XY()), slim(box.Size().XY() - Vector2(0.1f, 0.1f)) {
        level = std::fabs(push.x) > std::fabs(push.y);
        ahead = level ? Vector2(std::copysign(1.0f, push.x), 0) : Vector2(0, std::copysign(1.0f, push.y));
        up = ahead.y > 0;
        down = push.y < 0;
    }
    Ref<Collider> Met(Vector2 from, Vector2 way, float distance, const ContactFilter& what) const { return Physics::BoxCast(from, slim, 0, way, distance, what).collider; }
    bool Meets(Vector2 from, Vector2 way, float distance, const ContactFilter& what) const { return Met(from, way, distance, what).Alive(); }
    // A step back: he may stand on top of a wall that is thinner than he is, before a higher one.
    Push FromLedge() const {
        Push back = *this;
        back.at -= ahead * (2 * half.x);
        return back;
    }
    bool Free(Vector2 aside, float depth, const ContactFilter& what) const {
        constexpr float Round = 0.3f;   // so far in his shoulders stick already
        const Vector2 rest = slim - Vector2(std::fabs(ahead.x), std::fabs(ahead.y)) * Round;
        return !Physics::BoxCast(at - ahead * (Round / 2), rest, 0, aside, aside.Length(), what) && !Meets(at + aside, ahead, depth, what);
    }
};

}

// The way aside; none: there is no opening, or he is before it.
static Vector2 TowardsOpening(const Push& push, bool rises) {
    // From where he is to where he fits through. Who pushes into the floor means the hatch that he has just run past.
    constexpr float Deck = 6;          // from under the frame of a door he finds the hatch above
    // Doors open as he comes, a hatch below him only when he means it.
    const LayerMask walls = push.level ? Layers::Mask({"ShipWalls", "19_WallPlatform"}) : push.up ? Layers::Mask({"ShipWalls"}) : Layers::Mask({"ShipWalls", "ShipDoors"});
    const bool blocked = push.Meets(push.at, push.ahead, Near, walls);
    constexpr float Below = 1.5f, Toe = 0.3f;   // of a frame that juts out over a door
    const bool sinks = push.level && (push.down || push.Meets(push.at + (blocked ? Vector2() : push.ahead * Toe), {0, -1}, Below, walls));
    const float farthest = push.level ? (sinks ? 5.1f : Above) : push.up ? 3.2f : 4.5f;
    const float sight = push.up && blocked ? Deck : Near;
    const Vector2 reach = push.level ? Vector2(sight, 2 * farthest) : Vector2(2 * farthest, sight);
    Ref<Collider> found[4];
    const int count = Physics::OverlapBox(push.at + push.ahead * (sight / 2), push.half * 2 + reach, 0, Layers::Mask({"Openings"}), found);
    Vector2 way;
    for (int i = 0; i < count; ++i) {
        const Bounds opening = found[i]->GetBounds();
        const float depth = Dot(opening.center.XY() - push.at, push.ahead);
        const bool hatch = opening.extents.x > opening.extents.y;
        if (push.level && hatch && blocked && opening.Overlaps({push.at, push.slim})) return {0, rises ? 1.0f : -1.0f};
        if (push.level == hatch || depth < 0) continue;
        const Vector2 low = opening.Min().XY() + push.half, high = opening.Max().XY() - push.half;
        const Vector2 aside = push.level ? Vector2(0, Clamp(push.at.y, low.y, high.y) - push.at.y) : Vector2(Clamp(push.at.x, low.x, high.x) - push.at.x, 0);
        if (aside == Vector2()) return {};
        if (aside.Length() > farthest || (way != Vector2() && aside.Length() > way.Length())) continue;
        if (push.Free(aside, depth, walls)) way = aside;
        else if (sinks && push.FromLedge().Free(aside, depth, walls)) way = -push.ahead;
    }
    return way;
}

// The way aside; none: his middle is stopped, too, or nothing is.
static Vector2 PastEdge(const Push& push) {
    constexpr float Beyond = 1;
    const ContactFilter solid(Layers::Mask({"19_WallPlatform", "22-Ziemia", "ShipWalls", "ShipDoors"}), false);
    const float front = push.level ? push.half.x : push.half.y, side = push.level ? push.half.y : push.half.x;
    const Ref<Collider> edge = push.Met(push.at, push.ahead, Near, solid);
    const bool passes = edge && !push.level && edge->object->Get<Walkway>();   // it lets him through
    if (!edge || passes || Physics::Ray(push.at, push.ahead, front + Beyond, solid)) return {};
    const Vector2 across(push.ahead.y, push.ahead.x);
    for (float step = 0.1f; step < side + 0.1f; step += 0.1f) {
        for (const Vector2 aside : {across * step, across * -step}) {
            if (push.Free(aside, Beyond, solid)) return aside;
        }
    }
    return {};
}

// From the corner under the ceiling until he is through the door there.
static bool MeansTheDoor(const Push& his, bool rises, bool cornered) {
    constexpr float Bevel = 1.2f;   // of the wall there; it holds him off
    if (cornered) return Physics::OverlapBox(his.at + his.ahead * (Bevel / 2), his.half * 2 + Vector2(Bevel, 2 * Above), 0, Layers::Mask({"Openings"})).Alive();
    const LayerMask walls = Layers::Mask({"ShipWalls", "19_WallPlatform"});
    return his.Meets(his.at, {0, 1}, Near, walls) && his.Meets(his.at, his.ahead, Near, walls) && TowardsOpening(his, rises) != Vector2();
}

bool IsAtHatch(const Collider& body) {
    constexpr float Deck = 6;
    const Bounds box = body.GetBounds();
    Ref<Collider> found[4];
    constexpr float Beside = 2.5f;
    const int count = Physics::OverlapBox(box.center.XY(), {2 * Beside, 2 * Deck}, 0, Layers::Mask({"Openings"}), found);
    return std::any_of(found, found + count, [](const Ref<Collider>& one) { return one->GetBounds().extents.x > one->GetBounds().extents.y; });
}

Vector2 SteerThrough(const Collider& body, Vector2 push, bool rises, bool& cornered) {
    constexpr float Slanted = 0.5f;   // a push farther from upright or level leads past by itself
    const Vector2 most(std::fabs(push.x), std::fabs(push.y));
    if (std::fmin(most.x, most.y) > Slanted * std::fmax(most.x, most.y)) {
        const Vector2 aside(std::copysign(push.Length(), push.x), 0);
        cornered = push.y > 0 && MeansTheDoor({body.GetBounds(), aside}, rises, cornered);
        if (!cornered) return push;
        push = aside;
    } else {
        cornered = false;
    }
    const Push his(body.GetBounds(), push);
    Vector2 aside = TowardsOpening(his, rises);
    if (aside == Vector2()) aside = PastEdge(his);
    const bool creeps = aside == Vector2() && his.level && push.y > 0 && his.Meets(his.at, his.ahead, Near, Layers::Mask({"ShipWalls", "19_WallPlatform"}));
    if (creeps) return {push.x, 0};   // no thumb steers quite level: he would rise along the wall
    constexpr float Gently = 0.5f;    // from so far on he goes slower, or he would overshoot
    return aside == Vector2() ? push : aside.Normalized() * (push.Length() * std::fmin(0.3f + aside.Length() / Gently, 1));
}

Vector2 Dive(const Collider& body, Vector2 push) {
    constexpr float Meant = 0.5f, Fastest = 2;   // part of a full push; times as fast
    constexpr float Brakes = 9, Lands = 3;       // world units above the ground
    if (push.y > -Meant) return push;
    const Bounds box = body.GetBounds();
    const ContactFilter solid(Layers::Mask({"19_WallPlatform", "22-Ziemia", "ShipWalls", "ShipDoors", "Lander"}), false);
    const RayHit ground = Physics::BoxCast(box.center.XY(), box.Size().XY() - Vector2(0.1f, 0.1f), 0, {0, -1}, Brakes, solid);
    const float room = ground ? ground.distance : Brakes;
    return {push.x, push.y * (1 + (Fastest - 1) * Clamp01((room - Lands) / (Brakes - Lands)))};
}
