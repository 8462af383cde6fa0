/*
 * Answers what a ray or moving shape hits, what a place overlaps and how far colliders lie from
 * each other. A search has the world call PrepareQuestion, finds candidate pieces roughly in the
 * tree of solids and, if wanted, that of triggers, and then measures each piece exactly;
 * SolidShapes alone is content with the rough step. Results go through NearestHits or
 * NearestColliders, which keep the caller's buffer sorted with one entry a collider. The forms
 * with a single answer run the buffer forms with room for one. Distances between two given
 * colliders skip the trees and compare their pieces directly.
 */
#include <algorithm>
#include <array>

#include "engine/physics/World.h"
#include "engine/time/Time.h"

namespace {

// Stands in for an infinite distance. Direction (1, 0) times Infinity would make y not a number,
// and the search box with it.
constexpr float LongestWay = 100000;
// Shapes this far apart still count as touching, so rounding does not part shapes that lie against
// each other.
constexpr float TouchTolerance = 1e-5f;

// The nearest hits, one a collider, in the caller's buffer.
class NearestHits {
public:
    explicit NearestHits(std::span<RayHit> hits) : hits(hits) {}

    int Count() const { return count; }
    // What is farther than this cannot enter any more.
    float Limit(float length) const { return Full() ? hits[hits.size() - 1].distance : length; }

    // Puts a hit in its sorted place. Entries before count are always in order of distance, then
    // of collider id, which keeps the answer the same however the tree hands out its pieces.
    void Add(const ShapePiece& piece, const TravelEnd& touch, Vector2 center, float length) {
        const Collider& collider = *piece.counts->collider;
        int at = count;
        for (int i = 0; i < count; ++i) {
            if (hits[static_cast<size_t>(i)].collider.Id() != collider.Id()) continue;
            // A collider of many pieces is kept once, by its nearest. A farther piece ends here; a
            // nearer one takes over the old slot and moves forward from it.
            if (hits[static_cast<size_t>(i)].distance <= touch.distance) return;
            at = i;
        }
        if (at == count) {
            if (Full()) {
                // A full buffer gives up its last entry only to a hit that is strictly nearer.
                if (hits.empty() || hits[hits.size() - 1].distance <= touch.distance) return;
                --at;
            } else {
                ++count;
            }
        }
        auto earlier = [&](const RayHit& other) {
            return other.distance < touch.distance ||
                   (other.distance == touch.distance && other.collider.Id() < collider.Id());
        };
        // Entries that belong behind the new hit move back one slot. With distances 2, 5, 7 and
        // the collider at 7 now hit at 3, the 5 moves to the last slot and the 3 takes its place:
        // 2, 3, 5.
        for (; at > 0 && !earlier(hits[static_cast<size_t>(at - 1)]); --at)
            hits[static_cast<size_t>(at)] = hits[static_cast<size_t>(at - 1)];
        RayHit& hit = hits[static_cast<size_t>(at)];
        hit.collider = piece.counts->collider;
        hit.body = piece.counts->body ? piece.counts->body->body : nullptr;
        hit.point = touch.point;
        hit.normal = touch.normal;
        hit.center = center;
        hit.distance = touch.distance;
        // Measured on the clamped way: a ray of infinite length that hits at 50 reports 50 /
        // 100000 = 0.0005.
        hit.fraction = length > 0 ? touch.distance / length : 0;
    }

private:
    bool Full() const { return count == static_cast<int>(hits.size()); }
    std::span<RayHit> hits;
    int count = 0;
};

// The colliders that something overlaps, nearest to its middle first.
class NearestColliders {
public:
    explicit NearestColliders(std::span<Ref<Collider>> found) : found(found) {}

    int Count() const { return count; }
    void Add(const ShapePiece& piece, float distance) {
        Ref<Collider> collider = piece.counts->collider;
        // Distances below 0 count as 0. Colliders that hold the middle inside them therefore tie,
        // and the smaller z goes first.
        Key key{std::max(distance, 0.0f), piece.counts->object->Position().z, collider.Id()};
        int at = count;
        for (int i = 0; i < count; ++i) {
            if (found[static_cast<size_t>(i)].Id() != key.id) continue;
            // As with hits, a collider stays once, under the least key of its pieces.
            if (!(key < keys[static_cast<size_t>(i)])) return;
            at = i;
        }
        if (at == count) {
            if (count == static_cast<int>(found.size())) {
                if (found.empty() || !(key < keys.back())) return;
                --at;
            } else {
                ++count;
                // keys grows in step with count, so that keys.back() belongs to the last entry in
                // use.
                keys.emplace_back();
            }
        }
        for (; at > 0 && key < keys[static_cast<size_t>(at - 1)]; --at) {
            keys[static_cast<size_t>(at)] = keys[static_cast<size_t>(at - 1)];
            found[static_cast<size_t>(at)] = found[static_cast<size_t>(at - 1)];
        }
        keys[static_cast<size_t>(at)] = key;
        found[static_cast<size_t>(at)] = collider;
    }

private:
    // Compared field by field in this order: distance, then depth, then id. Moving a field changes
    // which colliders a full buffer keeps.
    struct Key {
        float distance = 0, depth = 0;
        int id = 0;
        auto operator<=>(const Key&) const = default;
    };
    std::span<Ref<Collider>> found;
    // One list shared by all instances, so only one NearestColliders may be in use at a time:
    // making another clears the keys of the first.
    static inline std::vector<Key> keys;
    int count = (keys.clear(), 0);
};

struct Way {
    Vector2 direction;
    float length;

    // A negative distance becomes 0. Without a direction the length is 0 too, and the cast asks
    // what is touched on the spot.
    Way(Vector2 given, float distance) : direction(given.Normalized()), length(Clamp(distance, 0.0f, LongestWay)) {
        if (direction.x == 0 && direction.y == 0) length = 0;
    }
};

// Casts a point, or a circle when radius is above 0. Both trees feed the same hits, so solids and
// triggers come out in one order of distance.
int CastPoint(Vector2 from, float radius, const Way& way, const ContactFilter& filter, std::span<RayHit> buffer) {
    PhysicsWorld& world = PhysicsWorld::Get();
    world.PrepareQuestion();
    NearestHits hits(buffer);
    auto test = [&](const ShapePiece& piece) {
        if (!filter.layers.Has(*piece.layer) || !Passes(filter, *piece.counts)) return;
        TravelEnd touch;
        // Once the buffer is full, only the way up to its last hit is still searched. The fraction
        // is taken of the whole way all the same.
        if (TravelPoint(from, radius, way.direction, hits.Limit(way.length), piece.World(), touch)) {
            hits.Add(piece, touch, from + way.direction * touch.distance, way.length);
        }
    };
    struct Search {
        const b2DynamicTree& tree;
        decltype(test)& call;
        const NearestHits& hits;
        float length;
        float RayCastCallback(const b2RayCastInput&, int proxy) {
            float before = hits.Limit(length);
            call(*static_cast<ShapePiece*>(tree.GetUserData(proxy)));
            float limit = hits.Limit(length);
            // The tree takes a positive answer as the new end of the ray, a negative one as no
            // change, and 0 as a stop. On a way of 10 whose limit falls to 4 this gives about
            // 0.401. The margin keeps colliders at the same distance in the search, and keeps a
            // limit of 0 from ending it.
            return limit < before ? std::min((limit + 0.01f) / length + 1e-6f, 1.0f) : -1;
        }
        bool QueryCallback(int proxy) {
            call(*static_cast<ShapePiece*>(tree.GetUserData(proxy)));
            return true;
        }
    };
    for (const b2DynamicTree* tree : {&world.solids, &world.triggers}) {
        if (tree == &world.triggers && (!filter.triggers || world.triggerCount == 0)) continue;
        Search search{*tree, test, hits, way.length};
        const Vector2 to = from + way.direction * way.length;
        b2RayCastInput input{ToB2(from), ToB2(to), 1};
        // The tree's ray cast needs two different ends. Near x = 100000 floats lie about 0.008
        // apart, so a way of 0.001 can end where it began, and the box search below takes over.
        if (radius == 0 && b2DistanceSquared(input.p1, input.p2) > 0) {   // it may be so short that it rounds to nothing
            tree->RayCast(&search, input);
        } else {
            float reach = radius + TouchTolerance;
            // The box covers the circle from its start to its end. It also serves a point that
            // stands still.
            b2AABB box{{std::min(from.x, to.x) - reach, std::min(from.y, to.y) - reach},
                       {std::max(from.x, to.x) + reach, std::max(from.y, to.y) + reach}};
            tree->Query(&search, box);
        }
    }
    return hits.Count();
}

// Any shape; `accept` may refuse colliders.
template <class Accept>
void CastShape(const Convex& shape, const Way& way, NearestHits& hits, const b2DynamicTree& tree, Accept&& accept) {
    Vector2 low, high;
    shape.Reach(low, high);
    Vector2 center = (low + high) * 0.5f, half = (high - low) * 0.5f + Vector2(TouchTolerance, TouchTolerance);
    // An offset and not a place: its negative parts stretch the low side of the box and its
    // positive parts the high side. A way of (3, -2) adds 3 to high.x and takes 2 from low.y.
    Vector2 to = way.direction * way.length;
    b2AABB box{{low.x + std::min(to.x, 0.0f) - TouchTolerance, low.y + std::min(to.y, 0.0f) - TouchTolerance},
               {high.x + std::max(to.x, 0.0f) + TouchTolerance, high.y + std::max(to.y, 0.0f) + TouchTolerance}};
    Vector2 side = way.direction.Perpendicular();
    auto test = [&](int proxy) {
        // On a slanting way most of the box lies beside it.
        const b2AABB& there = tree.GetFatAABB(proxy);
        Vector2 otherHalf = FromB2(there.GetExtents()) + half;
        float off = std::fabs(Dot(FromB2(there.GetCenter()) - center, side));
        // Compares the distance from the line of travel with the half widths of both boxes seen
        // across it. Along (0.6, 0.8), with half sizes of 1 each, they reach 0.8 * 2 + 0.6 * 2 =
        // 2.8 to the side, so a box whose center is 3 off is passed by.
        if (off > std::fabs(side.x) * otherHalf.x + std::fabs(side.y) * otherHalf.y && way.length > 0) return;
        const auto& piece = *static_cast<const ShapePiece*>(tree.GetUserData(proxy));
        if (!accept(*piece.counts)) return;
        TravelEnd touch;
        if (Travel(shape, way.direction, hits.Limit(way.length), piece.World(), touch)) {
            // The center is that of the shape at the moment of touch, not a point on the collider.
            hits.Add(piece, touch, shape.Center() + way.direction * touch.distance, way.length);
        }
    };
    struct Search {
        decltype(test)& call;
        bool QueryCallback(int proxy) {
            call(proxy);
            return true;
        }
    } search{test};
    tree.Query(&search, box);
}

int CastConvex(const Convex& shape, const Way& way, const ContactFilter& filter, std::span<RayHit> buffer) {
    PhysicsWorld& world = PhysicsWorld::Get();
    world.PrepareQuestion();
    NearestHits hits(buffer);
    auto accept = [&](const ColliderState& collider) { return Passes(filter, collider); };
    CastShape(shape, way, hits, world.solids, accept);
    // Same hits object as for the solids, so a trigger can push out a farther solid from a full
    // buffer.
    if (filter.triggers && world.triggerCount > 0) CastShape(shape, way, hits, world.triggers, accept);
    return hits.Count();
}

// Calls back for every piece whose box in the tree meets the box of the shape. The tree's boxes
// are larger than the pieces, so a caller that needs real contact must measure it. The caller must
// also have prepared the world.
template <class Call>
void EachNear(const Convex& shape, bool withTriggers, Call&& call) {
    PhysicsWorld& world = PhysicsWorld::Get();
    Vector2 low, high;
    shape.Reach(low, high);
    b2AABB box{{low.x - TouchTolerance, low.y - TouchTolerance}, {high.x + TouchTolerance, high.y + TouchTolerance}};
    for (const b2DynamicTree* tree : {&world.solids, &world.triggers}) {
        if (tree == &world.triggers && (!withTriggers || world.triggerCount == 0)) continue;
        struct Search {
            const b2DynamicTree& tree;
            Call& call;
            bool QueryCallback(int proxy) {
                call(*static_cast<const ShapePiece*>(tree.GetUserData(proxy)));
                return true;
            }
        } search{*tree, call};
        tree->Query(&search, box);
    }
}

int Overlap(const Convex& shape, const ContactFilter& filter, std::span<Ref<Collider>> buffer) {
    PhysicsWorld::Get().PrepareQuestion();
    NearestColliders found(buffer);
    Vector2 center = shape.Center();
    EachNear(shape, filter.triggers, [&](const ShapePiece& piece) {
        if (!filter.layers.Has(*piece.layer) || !Passes(filter, *piece.counts)) return;
        // A point or circle has one corner, and its gap is the distance to that corner less the
        // radius: 1.5 away with radius 2 gives -0.5, which touches. Other shapes need the full
        // comparison.
        float distance =
            shape.count == 1 ? DistanceFrom(piece.World(), center) - shape.radius : Between(shape, piece.World()).distance;
        // Touching is decided by the gap, but the order by the distance to the shape's center.
        if (distance <= TouchTolerance) found.Add(piece, DistanceFrom(piece.World(), center));
    });
    return found.Count();
}

// Lends a single slot as the buffer. The count is not needed: a slot that nothing filled is
// already the answer for no hit.
template <class Ask>
RayHit One(Ask&& ask) {
    RayHit hit;
    ask(std::span<RayHit>(&hit, 1));
    return hit;
}
template <class Ask>
Ref<Collider> OneCollider(Ask&& ask) {
    Ref<Collider> found;
    ask(std::span<Ref<Collider>>(&found, 1));
    return found;
}

Convex Box(Vector2 center, Vector2 size, float angle) { return Convex::Box(FlatPlace::At(center, angle), size); }
Convex Capsule(Vector2 center, Vector2 size, float angle) {
    return Convex::Capsule(FlatPlace::At(center, angle), size);
}

}

// The part of a filter that depends on the collider. Both ends of the z range belong to it, and
// the position is read only when one of them was set.
bool Passes(const ContactFilter& filter, const ColliderState& collider) {
    if (!filter.layers.Has(collider.object->layer)) return false;
    if (!filter.triggers && collider.collider->Trigger()) return false;
    if (filter.nearest == -Infinity && filter.farthest == Infinity) return true;
    float z = collider.object->Position().z;
    return z >= filter.nearest && z <= filter.farthest;
}

namespace Physics {

int Ray(Vector2 from, Vector2 direction, float distance, const ContactFilter& filter, std::span<RayHit> hits) {
    return CastPoint(from, 0, Way(direction, distance), filter, hits);
}
RayHit Ray(Vector2 from, Vector2 direction, float distance, const ContactFilter& filter) {
    return One([&](auto hits) { Ray(from, direction, distance, filter, hits); });
}
// Equal ends give a length of 0 and ask what lies at that point.
int Line(Vector2 from, Vector2 to, const ContactFilter& filter, std::span<RayHit> hits) {
    return Ray(from, to - from, Distance(from, to), filter, hits);
}
RayHit Line(Vector2 from, Vector2 to, const ContactFilter& filter) {
    return Ray(from, to - from, Distance(from, to), filter);
}
RayHit LineAs(int layer, Vector2 from, Vector2 to, const ContactFilter& filter) {
    std::array<RayHit, 8> hits;
    const auto end = hits.begin() + Line(from, to, filter, hits);
    // The hits come nearest first, so the first match is the nearest. Only the eight nearest are
    // looked at, and an empty answer speaks for those alone.
    const auto first = std::find_if(hits.begin(), end, [layer](const RayHit& hit) { return hit.collider->Meets().Has(layer); });
    return first == end ? RayHit() : *first;
}

int CircleCast(Vector2 from, float radius, Vector2 direction, float distance, const ContactFilter& filter,
               std::span<RayHit> hits) {
    return CastPoint(from, std::fabs(radius), Way(direction, distance), filter, hits);
}
RayHit CircleCast(Vector2 from, float radius, Vector2 direction, float distance, const ContactFilter& filter) {
    return One([&](auto hits) { CircleCast(from, radius, direction, distance, filter, hits); });
}
int BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance, const ContactFilter& filter,
            std::span<RayHit> hits) {
    return CastConvex(Box(from, size, angle), Way(direction, distance), filter, hits);
}
RayHit BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance,
               const ContactFilter& filter) {
    return One([&](auto hits) { BoxCast(from, size, angle, direction, distance, filter, hits); });
}
int CapsuleCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance, const ContactFilter& filter,
                std::span<RayHit> hits) {
    return CastConvex(Capsule(from, size, angle), Way(direction, distance), filter, hits);
}
RayHit CapsuleCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance,
                   const ContactFilter& filter) {
    return One([&](auto hits) { CapsuleCast(from, size, angle, direction, distance, filter, hits); });
}

int OverlapPoint(Vector2 point, const ContactFilter& filter, std::span<Ref<Collider>> found) {
    return Overlap(Convex::Point(point), filter, found);
}
Ref<Collider> OverlapPoint(Vector2 point, const ContactFilter& filter) {
    return OneCollider([&](auto found) { OverlapPoint(point, filter, found); });
}
Ref<Collider> FrontAt(Vector2 point, const ContactFilter& filter) {
    std::array<Ref<Collider>, 64> found;
    Ref<Collider> front;
    for (int i = 0, count = OverlapPoint(point, filter, found); i < count; ++i) {
        const Ref<Collider>& one = found[static_cast<size_t>(i)];
        // The smaller z is nearer to the viewer. At equal z the earlier one stays, which among
        // colliders that hold the point is the one with the lower id.
        if (!front || one->object->Position().z < front->object->Position().z) front = one;
    }
    return front;
}

int OverlapCircle(Vector2 center, float radius, const ContactFilter& filter, std::span<Ref<Collider>> found) {
    return Overlap(Convex::Point(center, std::fabs(radius)), filter, found);
}
Ref<Collider> OverlapCircle(Vector2 center, float radius, const ContactFilter& filter) {
    return OneCollider([&](auto found) { OverlapCircle(center, radius, filter, found); });
}
int OverlapBox(Vector2 center, Vector2 size, float angle, const ContactFilter& filter, std::span<Ref<Collider>> found) {
    return Overlap(Box(center, size, angle), filter, found);
}
Ref<Collider> OverlapBox(Vector2 center, Vector2 size, float angle, const ContactFilter& filter) {
    return OneCollider([&](auto found) { OverlapBox(center, size, angle, filter, found); });
}
int OverlapCapsule(Vector2 center, Vector2 size, float angle, const ContactFilter& filter,
                   std::span<Ref<Collider>> found) {
    return Overlap(Capsule(center, size, angle), filter, found);
}
Ref<Collider> OverlapCapsule(Vector2 center, Vector2 size, float angle, const ContactFilter& filter) {
    return OneCollider([&](auto found) { OverlapCapsule(center, size, angle, filter, found); });
}

Vector2 Gravity() { return FromB2(PhysicsWorld::Get().solver.GetGravity()); }
void SetGravity(Vector2 gravity) { PhysicsWorld::Get().solver.SetGravity(ToB2(gravity)); }

std::vector<Ref<Collider>> AllColliders() {
    std::vector<Ref<Collider>> all;
    for (const ColliderState* state : PhysicsWorld::Get().colliders) all.emplace_back(state->collider);
    return all;
}

void SolidShapes(Vector2 low, Vector2 high, LayerMask layers, std::vector<Convex>& shapes) {
    PhysicsWorld& world = PhysicsWorld::Get();
    world.PrepareQuestion();
    Convex box;
    // Corners go round the box in order, so that neighbors in the list share an edge.
    for (Vector2 corner : {low, Vector2(high.x, low.y), high, Vector2(low.x, high.y)}) box.Add(corner);
    EachNear(box, false, [&](const ShapePiece& piece) {
        // Adds to what the caller's list already holds. With only the tree's boxes compared, a
        // shape may come along that lies just outside.
        if (layers.Has(*piece.layer)) shapes.push_back(piece.World());
    });
}

void Refresh() { PhysicsWorld::Get().Refresh(); }
void BeginStep() { PhysicsWorld::Get().BeginStep(); }
void Step() { PhysicsWorld::Get().Step(Time::Delta()); }
void ShowPoses() { PhysicsWorld::Get().ShowPoses(); }

}

// --- One collider against others

bool Collider::Contains(Vector2 point) const {
    // Stays false for a collider that has no state now. The edge counts as inside.
    bool inside = false;
    if (const ColliderState* now = Current())
        now->EachPiece([&](const ShapePiece& piece) { inside |= DistanceFrom(piece.World(), point) <= TouchTolerance; });
    return inside;
}

Vector2 Collider::ClosestPoint(Vector2 point) const {
    float least = Infinity;
    // With no state or no pieces the point itself comes back, so the answer alone does not show
    // that nothing was there.
    Vector2 closest = point;
    if (const ColliderState* now = Current()) {
        now->EachPiece([&](const ShapePiece& piece) {
            float distance = DistanceFrom(piece.World(), point);
            if (distance >= least) return;
            least = distance;
            closest = NearestPoint(piece.World(), point);
        });
    }
    return closest;
}

ColliderDistance Collider::DistanceTo(const Collider& other) const {
    const ColliderState *mine = Current(), *theirs = other.Current();
    ColliderDistance result;
    // Lets the first pair win whatever its distance, and is what remains when either collider has
    // no state.
    result.distance = Infinity;
    if (!mine || !theirs) return result;
    mine->EachPiece([&](const ShapePiece& a) {
        Vector2 lowA, highA;
        a.World().Reach(lowA, highA);
        theirs->EachPiece([&](const ShapePiece& b) {
            // Boxes farther apart than the best pair need no closer look: a tile collider has hundreds.
            Vector2 low, high;
            b.World().Reach(low, high);
            float x = std::max(low.x - highA.x, lowA.x - high.x), y = std::max(low.y - highA.y, lowA.y - high.y);
            // The larger gap of the two axes is never more than the real distance. Boxes from 0 to
            // 1 and from 4 to 5 in x are at least 3 apart, so a best pair at 2 settles it.
            if (std::max(x, y) > result.distance) return;
            ShapeGap gap = Between(a.World(), b.World());
            if (gap.distance >= result.distance) return;
            result.valid = true;
            result.distance = gap.distance;
            result.pointA = gap.onA;
            result.pointB = gap.onB;
            result.normal = gap.normal;
        });
    });
    // Needs real depth: at distance exactly 0 the two touch but do not overlap.
    result.overlapping = result.valid && result.distance < 0;
    return result;
}

bool Collider::Touches(const Collider& other) const {
    ColliderDistance way = DistanceTo(other);
    return way.valid && way.distance <= TouchTolerance;
}

bool Collider::Touches(const ContactFilter& filter) const {
    Ref<Collider> first;
    // Room for one is enough, since only the count matters.
    return Overlaps(filter, std::span<Ref<Collider>>(&first, 1)) > 0;
}

int Collider::Overlaps(const ContactFilter& filter, std::span<Ref<Collider>> buffer) const {
    const ColliderState* mine = Current();
    if (!mine) return 0;
    PhysicsWorld::Get().PrepareQuestion();
    NearestColliders found(buffer);
    // Found colliders are ordered by their distance to the middle of this collider's bounds, not
    // to the piece that touches them.
    Vector2 center = GetBounds().center;
    mine->EachPiece([&](const ShapePiece& own) {
        EachNear(own.World(), filter.triggers, [&](const ShapePiece& piece) {
            const ColliderState& other = *piece.counts;
            // Leaves out the collider itself and others on its body. A missing body is not taken
            // as a shared one, so two colliders without bodies can still find each other.
            if (&other == mine || (other.body && other.body == mine->body) || !Passes(filter, other)) return;
            if (Between(own.World(), piece.World()).distance <= TouchTolerance)
                found.Add(piece, DistanceFrom(piece.World(), center));
        });
    });
    return found.Count();
}

// Moves each of the body's own shapes along the same way and merges what they hit. No filter is
// given: MayTouch decides for each pair of colliders, and since only the tree of solids is
// searched, triggers are not found.
int Body::Cast(Vector2 direction, float distance, std::span<RayHit> buffer) const {
    const BodyState* mine = Current();
    if (!mine) return 0;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.PrepareQuestion();
    world.CheckLayers();
    NearestHits hits(buffer);
    Way way(direction, distance);
    for (const ColliderState* collider : mine->colliders) {
        // Own triggers, and colliders with composite set, cast nothing.
        if (collider->collider->Trigger() || collider->composite) continue;
        auto accept = [&](const ColliderState& other) { return world.MayTouch(*collider, other); };
        // All pieces share one NearestHits, so an obstacle met by several of them is listed once,
        // with the shortest distance and the center of the piece that got there first.
        collider->EachPiece([&](const ShapePiece& piece) { CastShape(piece.World(), way, hits, world.solids, accept); });
    }
    return hits.Count();
}

RayHit Body::Cast(Vector2 direction, float distance) const {
    return One([&](auto hits) { Cast(direction, distance, hits); });
}
