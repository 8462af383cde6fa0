#include "game/captain/Openings.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/doors/FloorHatch.h"
#include "game/interiors/doors/Walkway.h"

namespace {

constexpr float Near = 0.4f;   // to what is in his way
constexpr float Deck = 6;

struct Push {
    Vector2 at, half;    // his middle, half his size
    Vector2 slim;        // his size, but he slides along what he touches
    Vector2 ahead;       // up, down, left or right
    bool level, up;

    Push(const Bounds& box, Vector2 push) : at(box.center.XY()), half(box.extents.XY()), slim(box.Size().XY() - Vector2(0.1f, 0.1f)) {
        level = std::fabs(push.x) > std::fabs(push.y);
        ahead = level ? Vector2(std::copysign(1.0f, push.x), 0) : Vector2(0, std::copysign(1.0f, push.y));
        up = ahead.y > 0;
    }
    Ref<Collider> Met(Vector2 from, Vector2 way, float distance, const ContactFilter& what) const { return Physics::BoxCast(from, slim, 0, way, distance, what).collider; }
    bool Meets(Vector2 from, Vector2 way, float distance, const ContactFilter& what) const { return Met(from, way, distance, what).Alive(); }
    // A step back: he may stand on the frame that juts out over a door.
    Push FromLedge() const {
        Push back = *this;
        back.at -= ahead * (2 * half.x);
        return back;
    }
    bool Free(Vector2 aside, float depth, const ContactFilter& what) const {
        const float Round = level ? 0.0f : 0.3f;   // so far in his shoulders stick already
        const Vector2 rest = slim - Vector2(std::fabs(ahead.x), std::fabs(ahead.y)) * Round;
        return !Physics::BoxCast(at - ahead * (Round / 2), rest, 0, aside, aside.Length(), what) && !Meets(at + aside, ahead, depth, what);
    }
};

}

// The way aside to the nearest opening; (0, 0): he is before it.
static std::optional<Vector2> TowardsOpening(const Push& push, bool rises, float height) {
    constexpr float Frame = 1;   // he may float beside one that juts out over a door
    // Doors open as he comes, a hatch below him only when he means it.
    LayerMask walls = Layers::Mask({"ShipWalls"});
    if (push.level) walls = Layers::Mask({"ShipWalls", "19_WallPlatform"});
    else if (!push.up) walls = Layers::Mask({"ShipWalls", "ShipDoors"});
    const bool blocked = push.Meets(push.at, push.ahead, push.level ? Frame : Near, walls);
    // From where he is to where he fits through. Who pushes into the floor means the hatch that he has just run past; from under the
    // frame of a door he finds the hatch above.
    const float farthest = push.level ? height : push.up ? 3.2f : 4.5f;
    const float sight = push.level ? Frame : push.up && blocked ? Deck : Near;
    const Vector2 reach = push.level ? Vector2(sight, 2 * farthest) : Vector2(2 * farthest, sight);
    Ref<Collider> found[8];
    const int count = Physics::OverlapBox(push.at + push.ahead * (sight / 2), push.half * 2 + reach, 0, Layers::Mask({"Openings"}), found);
    std::optional<Vector2> way;
    float nearest = farthest;
    for (int i = 0; i < count; ++i) {
        const Bounds opening = found[i]->GetBounds();
        const float depth = Dot(opening.center.XY() - push.at, push.ahead);
        const bool hatch = opening.extents.x > opening.extents.y;
        if (push.level && hatch && blocked && opening.Overlaps({push.at, push.slim})) return Vector2(0, rises ? 1.0f : -1.0f);
        if (push.level == hatch || depth < 0) continue;
        const Vector2 low = opening.Min().XY() + push.half, high = opening.Max().XY() - push.half;
        const Vector2 aside = push.level ? Vector2(0, Clamp(push.at.y, low.y, high.y) - push.at.y) : Vector2(Clamp(push.at.x, low.x, high.x) - push.at.x, 0);
        if (aside == Vector2()) return aside;
        if (aside.Length() > nearest || (push.level && !blocked)) continue;
        if (push.Free(aside, depth, walls)) way = aside;
        else if (push.level && push.FromLedge().Free(aside, depth, walls)) way = push.ahead * -0.1f;
        else continue;
        nearest = aside.Length();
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

bool IsAtHatch(const Collider& body) {
    const Bounds box = body.GetBounds();
    Ref<Collider> found[4];
    constexpr float Beside = 2.5f;
    const int count = Physics::OverlapBox(box.center.XY(), {2 * Beside, 2 * Deck}, 0, Layers::Mask({"Openings"}), found);
    return std::any_of(found, found + count, [](const Ref<Collider>& one) { return one->GetBounds().extents.x > one->GetBounds().extents.y; });
}

// He fits through it where he is.
static bool StandsOnHatch(const Bounds& body) {
    Ref<Collider> found[4];
    const int count = Physics::OverlapBox({body.center.x, body.Min().y}, {body.Size().x, 2 * Near}, 0, Layers::Mask({"Openings"}), found);
    return std::any_of(found, found + count, [&](const Ref<Collider>& one) {
        const Bounds opening = one->GetBounds();
        const Ref<Doors> doors = one->object->GetAbove<Doors>();
        return doors && !doors->Locked() && std::fabs(opening.center.x - body.center.x) < opening.extents.x - body.extents.x;
    });
}

Vector2 SteerThrough(const Collider& body, Vector2 push, bool rises) {
    if (FloorHatch::LeadsDown(push) && StandsOnHatch(body.GetBounds())) push = {0, -push.Length()};
    constexpr float Slanted = 0.5f;   // a push farther from upright or level leads past by itself, unless it is against a wall with a door
    constexpr float Above = 3, HighWall = 7.5f;   // a door whose height he misses by so much leads him in; who steers up may mean the roof
    const Vector2 most(std::fabs(push.x), std::fabs(push.y));
    const bool slanted = std::fmin(most.x, most.y) > Slanted * std::fmax(most.x, most.y);
    const Vector2 meant = slanted ? Vector2(std::copysign(push.Length(), push.x), 0) : push;
    const Push his(body.GetBounds(), meant);
    const std::optional<Vector2> opening = TowardsOpening(his, rises, slanted && push.y > 0 ? Above : HighWall);
    if (slanted && !opening) return push;
    push = meant;
    const Vector2 aside = opening && *opening != Vector2() ? *opening : PastEdge(his);
    const bool creeps = aside == Vector2() && his.level && push.y > 0 && his.Meets(his.at, his.ahead, Near, Layers::Mask({"ShipWalls", "19_WallPlatform"}));
    if (creeps) return {push.x, 0};   // no thumb steers quite level: he would rise along the wall
    constexpr float Gently = 0.5f;    // from so far on he goes slower, or he would overshoot
    return aside == Vector2() ? push : aside.Normalized() * (push.Length() * std::fmin(0.3f + aside.Length() / Gently, 1));
}
