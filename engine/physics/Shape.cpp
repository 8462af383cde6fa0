/*
 * Answers questions about small convex shapes with a rounded rim: how far apart two lie, where a
 * travelling one first touches a resting one, what area and inertia one has, and how a hollow
 * outline falls into such shapes. Queries about two polygons go through Subtract, which folds both
 * into one, and then ask Locate where the point 0 lies or Reach how far it gets. Radii stay out of
 * that polygon and come in afterwards. Sides run counter-clockwise, so (y, -x) of a side points
 * outward; Box and CutConvex bring their corners into that order themselves.
 */
#include "engine/physics/Shape.h"

#include <algorithm>

namespace {

// Closer than this counts as touching: about what single precision loses between a body and the ground it lies on.
constexpr float TouchTolerance = 1e-5f;

// All differences between points of two convex polygons form a convex polygon again; questions about two shapes become
// questions about one polygon and a point. Corners keep the numbers of the corners they came from.
struct Difference {
    // Two shapes of eight corners have sixteen sides together, and their difference has no more
    // corners than that.
    Vector2 points[Convex::Most * 2];
    // Between and Travel need these to get from a place on the rim of the difference back to
    // points on the shapes themselves.
    uint8_t fromA[Convex::Most * 2], fromB[Convex::Most * 2];
    int count = 0;
};

// A sign of -1 finds the highest point instead, and the rightmost of several. Ties have to be
// settled this way: starting at the wrong end of a level side, the walk in Subtract would not meet
// the sides sorted by direction.
int Lowest(const Vector2* points, int count, float sign) {
    int best = 0;
    for (int i = 1; i < count; ++i) {
        float y = points[i].y * sign, bestY = points[best].y * sign;
        if (y < bestY || (y == bestY && points[i].x * sign < points[best].x * sign)) best = i;
    }
    return best;
}

// b - a for all points of both.
Difference Subtract(const Convex& a, const Convex& b) {
    Difference result;
    // b - a is lowest where b is lowest and a is highest.
    int startA = Lowest(a.points, a.count, -1), startB = Lowest(b.points, b.count, 1);
    // A line counts as two sides, there and back, and a point as none. A box and a line give 4 + 2
    // = 6 corners.
    int i = 0, j = 0, edgesA = a.count > 1 ? a.count : 0, edgesB = b.count > 1 ? b.count : 0;
    for (;;) {
        int atA = (startA + i) % a.count, atB = (startB + j) % b.count;
        result.points[result.count] = b.points[atB] - a.points[atA];
        result.fromA[result.count] = static_cast<uint8_t>(atA);
        result.fromB[result.count++] = static_cast<uint8_t>(atB);
        if (i >= edgesA && j >= edgesB) break;
        // With sixteen sides the array is full just before the first corner would be repeated, so
        // nothing has to be dropped below.
        if (result.count == Convex::Most * 2) break;
        if (i >= edgesA) {
            ++j;
        } else if (j >= edgesB) {
            ++i;
        } else {
            // The points of a enter negated, so its side runs from the next corner to this one.
            Vector2 edgeA = a.points[atA] - a.points[(atA + 1) % a.count];
            Vector2 edgeB = b.points[(atB + 1) % b.count] - b.points[atB];
            // By direction, from right over up and left to down.
            bool aDown = edgeA.y < 0 || (edgeA.y == 0 && edgeA.x < 0),
                 bDown = edgeB.y < 0 || (edgeB.y == 0 && edgeB.x < 0);
            (aDown != bDown ? bDown : Cross(edgeB, edgeA) < 0) ? ++i : ++j;
        }
    }
    // The walk ends where it began.
    if (result.count > 1 && (edgesA || edgesB) && result.count == edgesA + edgesB + 1) --result.count;
    return result;
}

// Where a polygon lies as seen from a point.
struct Place {
    float distance;    // to its rim, below 0 inside
    Vector2 nearest;   // on its rim
    Vector2 normal;    // outward there
    int edge = 0;      // from this corner to the next
    float along = 0;   // 0 to 1 on that edge
};

// One walk over the sides gathers two answers: the nearest point on the rim, which counts outside,
// and the side whose line is closest from within, which counts inside. Needs at least one corner.
Place Locate(const Vector2* points, int count, Vector2 from) {
    Place best;
    if (count == 1) {
        Vector2 way = from - points[0];
        float length = way.Length();
        // Right on the point no direction stands out; up keeps the normal at length 1.
        return {length, points[0], length > 0 ? way / length : Vector2(0, 1)};
    }
    // Outside of the nearest edge's line, or inside of all.
    float most = -Infinity;
    float leastSquared = Infinity;
    // A line has no inside. Points on it have height 0 over both of its sides and would pass for
    // inside otherwise.
    bool inside = count > 2;
    int deepest = 0;
    Vector2 deepestNormal;
    for (int i = 0; i < count; ++i) {
        Vector2 a = points[i], edge = points[i + 1 < count ? i + 1 : 0] - a, way = from - a;
        float lengthSquared = edge.LengthSquared();
        // Too short for a usable normal, and a length of 0 would be divided by below.
        if (lengthSquared < 1e-14f) continue;
        float length = std::sqrt(lengthSquared);
        Vector2 normal(edge.y / length, -edge.x / length);
        float height = Dot(way, normal);
        if (height > 0) inside = false;
        // Inside, heights are negative and the largest is the shortest way out: in a 2 by 2 box,
        // 0.5 from the right side, they are -0.5, -1.5, -1 and -1, so the right side wins.
        if (height > most) {
            most = height;
            deepest = i;
            deepestNormal = normal;
        }
        float t = Clamp01(Dot(way, edge) / lengthSquared);
        float squared = (way - edge * t).LengthSquared();
        if (squared < leastSquared) {
            leastSquared = squared;
            best.edge = i;
            best.along = t;
            best.nearest = a + edge * t;
            best.normal = normal;
        }
    }
    if (leastSquared == Infinity) return Locate(points, 1, from);   // all corners are one
    // On the line of a shape without area all sides agree, but only near its rim is it inside.
    if (inside && std::sqrt(leastSquared) <= 1e-5f - most * 1.001f) {
        Vector2 a = points[deepest], edge = points[deepest + 1 < count ? deepest + 1 : 0] - a;
        best.edge = deepest;
        best.along = Clamp01(Dot(from - a, edge) / edge.LengthSquared());
        best.normal = deepestNormal;
        // Straight out to the line of that side; most is negative, so this goes along the normal.
        best.nearest = from - deepestNormal * most;
        best.distance = most;
        return best;
    }
    best.distance = std::sqrt(leastSquared);
    // On the rim the difference is too short to have a direction; the normal of the side stays
    // then.
    if (best.distance > 1e-6f) best.normal = (from - best.nearest) / best.distance;
    return best;
}

// The way of a point from outside to a polygon grown by a radius.
bool Reach(const Vector2* points, int count, float radius, Vector2 from, Vector2 direction, float length,
           float& distance, Vector2& normal) {
    float best = length;
    bool found = false;
    if (count > 2 && radius == 0) {
        // Clipping by each side in turn leaves no crack between them.
        float enter = -Infinity, leave = Infinity;
        Vector2 entered;
        for (int i = 0; i < count; ++i) {
            Vector2 a = points[i], side = points[i + 1 < count ? i + 1 : 0] - a;
            // Not brought to length 1: height and speed carry the same factor, and it cancels out
            // in t.
            Vector2 outward(side.y, -side.x);
            float height = Dot(from - a, outward), speed = Dot(direction, outward);
            // Parallel to this side: outside of it there is no way in, inside of it the side sets
            // no limit.
            if (speed == 0) {
                if (height > 0) return false;
            } else if (speed < 0) {
                float t = -height / speed;
                // The last side entered is the one that is hit. From (-3, 0) to the right, a box
                // from -1 to 1 gives enter = 2 at its left side and leave = 4 at its right.
                if (t > enter) {
                    enter = t;
                    entered = outward;
                }
            } else {
                leave = std::min(leave, -height / speed);
            }
            if (enter > leave) return false;
        }
        // A negative value means the start is past that side already. Travel and TravelPoint
        // answer for a start that touches before they come here.
        if (enter < 0 || enter > length) return false;
        distance = enter;
        normal = entered.Normalized();
        return true;
    }
    // Each side is moved outward by the radius; the round corners follow below as circles. A line
    // can be hit from both sides because it is walked there and back.
    for (int i = 0; i < count && count > 1; ++i) {
        Vector2 a = points[i], side = points[i + 1 < count ? i + 1 : 0] - a;
        float sideLength = side.Length();
        if (sideLength < 1e-7f) continue;
        Vector2 outward(side.y / sideLength, -side.x / sideLength);
        float speed = Dot(direction, outward);
        if (speed >= 0) continue;
        // With radius 0.5, a start 3 above a level side and a way straight down this is (0.5 - 3)
        // / -1 = 2.5.
        float t = (radius - Dot(from - a, outward)) / speed;
        if (t < 0 || t > best) continue;
        float at = Dot(from + direction * t - a, side) / (sideLength * sideLength);
        // Past the end of the side the circle around the corner decides.
        if (at < 0 || at > 1) continue;
        best = t;
        found = true;
        normal = outward;
    }
    if (radius > 0) {
        for (int i = 0; i < count; ++i) {
            Vector2 way = from - points[i];
            float b = Dot(way, direction);
            // The way leads off from this corner, so it can't enter its circle from outside.
            if (b >= 0) continue;
            // The shortest distance of the way from the corner, without the loss of b * b - c on long ways.
            Vector2 off = way - direction * b;
            float squared = radius * radius - off.LengthSquared();
            if (squared < 0) continue;
            float t = -b - std::sqrt(squared);
            // At equal distance the earlier find keeps its normal, so a side wins over the circle
            // at its end.
            if (t < 0 || t > best || (found && t == best)) continue;
            best = t;
            found = true;
            // At the hit the point is exactly one radius from the corner, so the division gives
            // length 1.
            normal = (way + direction * t) / radius;
        }
    }
    distance = best;
    return found;
}

}

// Turns backwards by the angle of the frame: with cosine 0 and sine 1, (0, 1) becomes (1, 0). The
// axes are directions and are only turned, which keeps their scale; the origin is also moved.
FlatPlace FlatPlace::SeenFrom(Vector2 frame, float cosine, float sine) const {
    auto turn = [&](Vector2 v) { return Vector2(cosine * v.x + sine * v.y, cosine * v.y - sine * v.x); };
    return {turn(right), turn(up), turn(origin - frame)};
}

Convex Convex::Point(Vector2 at, float radius) {
    Convex shape;
    shape.radius = radius;
    shape.Add(at);
    return shape;
}

Convex Convex::Segment(Vector2 a, Vector2 b, float radius) {
    Convex shape = Point(a, radius);
    shape.Add(b);
    return shape;
}

// The scale of the place acts on the size but not on the radius, which is added around the box.
Convex Convex::Box(const FlatPlace& place, Vector2 size, float radius) {
    Vector2 x = place.right * (size.x / 2), y = place.up * (size.y / 2);
    Convex shape;
    shape.radius = radius;
    shape.Add(place.origin - x - y);
    shape.Add(place.origin + x - y);
    shape.Add(place.origin + x + y);
    shape.Add(place.origin - x + y);
    // A mirrored place, or one negative size, has put the corners in clockwise.
    shape.TurnLeft();
    return shape;
}

Convex Convex::Capsule(const FlatPlace& place, Vector2 size) {
    // Scale comes first because it can change which side is the longer one. At scale 1 a size of 1
    // by 3 gives a radius of 0.5 and a half axis of 1, so the ends lie 1.5 from the middle.
    float width = std::fabs(size.x) * place.right.Length(), height = std::fabs(size.y) * place.up.Length();
    Vector2 axis = (height >= width ? place.up : place.right).Normalized();
    Vector2 half = axis * (std::fabs(height - width) / 2);
    float radius = std::min(width, height) / 2;
    // As good as round: a line this short would have hardly any direction.
    if (half.LengthSquared() < 1e-10f) return Point(place.origin, radius);
    return Segment(place.origin - half, place.origin + half, radius);
}

// Points and lines have area 0 and stay as they are.
void Convex::TurnLeft() {
    if (Area() < 0) std::reverse(points, points + count);
}

Vector2 Convex::Center() const {
    Vector2 sum;
    for (int i = 0; i < count; ++i) sum += points[i];
    return sum / static_cast<float>(count);
}

// Starts from the first corner, so there must be one.
void Convex::Reach(Vector2& low, Vector2& high) const {
    low = high = points[0];
    for (int i = 1; i < count; ++i) {
        low = {std::min(low.x, points[i].x), std::min(low.y, points[i].y)};
        high = {std::max(high.x, points[i].x), std::max(high.y, points[i].y)};
    }
    low -= {radius, radius};
    high += {radius, radius};
}

// A fan of triangles from the first corner. The sign tells the order, positive for
// counter-clockwise, and TurnLeft depends on it.
float Convex::Area() const {
    float twice = 0;
    for (int i = 2; i < count; ++i) twice += Cross(points[i - 1] - points[0], points[i] - points[0]);
    return twice / 2;
}

// A circle is worked out exactly. Other shapes are summed up as triangles, with round corners
// replaced by short chords, so their area comes out slightly small.
float Convex::Spread(Vector2& center, float& inertia) const {
    if (count == 1) {
        float area = Pi * radius * radius;
        center = points[0];
        inertia = area * radius * radius / 2;
        return area;
    }
    // The rim as a fine polygon, relative to the first corner.
    std::vector<Vector2> rim;
    if (radius <= 0) {
        rim.assign(points, points + count);
    } else {
        for (int i = 0; i < count; ++i) {
            // The arc at a corner runs from the normal of the side before it to the normal of the
            // side after it.
            Vector2 in = points[i] - points[(i + count - 1) % count], out = points[(i + 1) % count] - points[i];
            float from = AngleOf({in.y, -in.x}), turn = DeltaAngle(from, AngleOf({out.y, -out.x}));
            // Counter-clockwise corners turn left by 0 to 180 degrees; a half turn at the end of a
            // line that arrives as -180 becomes 180.
            if (turn < 0) turn += 360;
            constexpr int Steps = 8;
            // Nine points with both ends, so a box has 36. The straight sides arise between the
            // last point of one arc and the first of the next.
            for (int step = 0; step <= Steps; ++step)
                rim.push_back(points[i] + Direction(from + turn * step / Steps) * radius);
        }
    }
    float area = 0, second = 0;
    Vector2 moment;
    for (size_t i = 2; i < rim.size(); ++i) {
        Vector2 a = rim[i - 1] - rim[0], b = rim[i] - rim[0];
        float cross = Cross(a, b);
        area += cross / 2;
        // A triangle with one corner at 0 has its centre at (a + b) / 3 and the area cross / 2.
        moment += (a + b) * (cross / 6);
        second += cross / 12 * (Dot(a, a) + Dot(a, b) + Dot(b, b));
    }
    // Dividing by such an area would be meaningless; the mean of the corners stands in.
    if (area <= 1e-12f) {
        center = Center();
        inertia = 0;
        return 0;
    }
    Vector2 offset = moment / area;
    center = rim[0] + offset;
    // The sum was taken about rim[0] and is moved to the centre of area. For a square of side 1
    // that is 2/3 - 1 * 0.5 = 1/6.
    inertia = second - area * offset.LengthSquared();
    return area;
}

// Circles of radius 1 at (0, 0) and (5, 0): the difference is the point (5, 0), 5 away from 0. The
// gap is 5 - 1 - 1 = 3, the normal (1, 0), and the nearest points are (1, 0) and (4, 0).
ShapeGap Between(const Convex& a, const Convex& b) {
    // Seen from b - a, where the shapes touch the point 0 lies on the rim.
    Difference all = Subtract(a, b);
    Place place = Locate(all.points, all.count, {});
    int next = place.edge + 1 < all.count ? place.edge + 1 : 0;
    auto mix = [&](const Convex& shape, const uint8_t* from) {
        // A side of the difference that stems from one shape has the same corner of the other at
        // both ends, so there the mix doesn't move.
        Vector2 start = shape.points[from[place.edge]];
        return start + (shape.points[from[next]] - start) * place.along;
    };
    ShapeGap gap;
    // Outward on b - a leads from b to a, so it is turned round.
    gap.normal = -place.normal;
    gap.distance = place.distance - a.radius - b.radius;
    gap.onA = mix(a, all.fromA) + gap.normal * a.radius;
    gap.onB = mix(b, all.fromB) - gap.normal * b.radius;
    return gap;
}

float DistanceFrom(const Convex& shape, Vector2 point) {
    return Locate(shape.points, shape.count, point).distance - shape.radius;
}

Vector2 NearestPoint(const Convex& shape, Vector2 point) {
    Place place = Locate(shape.points, shape.count, point);
    return place.distance <= shape.radius ? point : place.nearest + place.normal * shape.radius;
}

bool TravelPoint(Vector2 from, float radius, Vector2 direction, float length, const Convex& resting, TravelEnd& touch) {
    float rim = radius + resting.radius;
    // Most shapes are reached from outside; only near their rim does the start need a closer look.
    Vector2 low, high;
    resting.Reach(low, high);
    // The box already includes the radius of the resting shape; only that of the traveller is
    // missing.
    float near = radius + TouchTolerance;
    if (from.x >= low.x - near && from.x <= high.x + near && from.y >= low.y - near && from.y <= high.y + near) {
        Place place = Locate(resting.points, resting.count, from);
        if (place.distance <= rim + TouchTolerance) {
            touch.distance = 0;
            touch.normal = place.normal;
            // With its centre inside the resting shape there is no single place on the surface to
            // name, so the start itself is given.
            touch.point = place.distance <= resting.radius ? from : place.nearest + place.normal * resting.radius;
            return true;
        }
    }
    // Without a way to go only a touch at the start counts.
    if (length <= 0) return false;
    if (resting.count == 2 && rim == 0) {
        // A bare ray meets a bare line.
        Vector2 side = resting.points[1] - resting.points[0], way = resting.points[0] - from;
        // Solves from + direction * t = start of line + side * at. Parallel lines give 0 and count
        // as a miss, even on top of each other, unless the start touched above.
        float cross = Cross(direction, side);
        if (cross == 0) return false;
        float t = Cross(way, side) / cross, at = Cross(way, direction) / cross;
        if (t < 0 || t > length || at < 0 || at > 1) return false;
        touch.distance = t;
        touch.normal = Vector2(side.y, -side.x).Normalized() * (cross > 0 ? -1.0f : 1.0f);
        // The normal has to face the ray, whichever side of the line it comes from.
        if (Dot(touch.normal, direction) > 0) touch.normal = -touch.normal;
        touch.point = from + direction * t;
        return true;
    }
    if (!Reach(resting.points, resting.count, rim, from, direction, length, touch.distance, touch.normal)) return false;
    // Back from the centre of the traveller to the place on its rim that touches.
    touch.point = from + direction * touch.distance - touch.normal * radius;
    return true;
}

// Moving one shape along a direction shifts the difference against it, which is the same as
// sending the point 0 along that direction while the difference rests.
bool Travel(const Convex& moving, Vector2 direction, float length, const Convex& resting, TravelEnd& touch) {
    if (moving.count == 1) return TravelPoint(moving.points[0], moving.radius, direction, length, resting, touch);
    Difference all = Subtract(moving, resting);
    float rim = moving.radius + resting.radius;
    Place place = Locate(all.points, all.count, {});
    if (place.distance <= rim + TouchTolerance) {
        touch.distance = 0;
        // For shapes that overlap this is the direction of the shortest way out.
        touch.normal = place.normal;
    } else {
        if (length <= 0 || !Reach(all.points, all.count, rim, {}, direction, length, touch.distance, touch.normal))
            return false;
        // Reach gives only distance and normal. Looking again from where 0 arrived gives the side
        // and the position on it, from which the point is built.
        place = Locate(all.points, all.count, direction * touch.distance);
    }
    int next = place.edge + 1 < all.count ? place.edge + 1 : 0;
    Vector2 start = resting.points[all.fromB[place.edge]], end = resting.points[all.fromB[next]];
    touch.point = start + (end - start) * place.along + touch.normal * resting.radius;
    return true;
}

// --- Cutting

namespace {

// The corners must run counter-clockwise. The rim counts as inside, so a corner that just touches
// also blocks an ear in CutConvex.
bool InTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
}

// The small allowance lets straight corners through, which appear when pieces are joined.
bool IsConvex(const std::vector<int>& corners, const std::vector<Vector2>& points) {
    size_t n = corners.size();
    for (size_t i = 0; i < n; ++i) {
        Vector2 a = points[static_cast<size_t>(corners[i])], b = points[static_cast<size_t>(corners[(i + 1) % n])];
        if (Cross(b - a, points[static_cast<size_t>(corners[(i + 2) % n])] - b) < -1e-7f) return false;
    }
    return true;
}

// Both without the edge they share, when that leaves them convex and with few enough corners.
bool Join(const std::vector<int>& a, const std::vector<int>& b, const std::vector<Vector2>& points,
          std::vector<int>& joined) {
    // Two corners are shared and would be counted twice.
    if (a.size() + b.size() - 2 > Convex::Most) return false;
    for (size_t i = 0; i < a.size(); ++i) {
        for (size_t j = 0; j < b.size(); ++j) {
            // Neighbours run along their common side in opposite directions.
            if (a[i] != b[(j + 1) % b.size()] || a[(i + 1) % a.size()] != b[j]) continue;
            joined.clear();
            // First a as a whole, from the end of the common side round to its start, then what b
            // adds: {0, 1, 2} and {2, 3, 0} become 0, 1, 2, 3.
            for (size_t k = 1; k <= a.size(); ++k) joined.push_back(a[(i + k) % a.size()]);
            for (size_t k = 2; k < b.size(); ++k) joined.push_back(b[(j + k) % b.size()]);
            return IsConvex(joined, points);
        }
    }
    return false;
}

}

std::vector<Convex> CutConvex(std::vector<Vector2> outline) {
    // Corners that lie on each other or on a straight side only disturb.
    for (size_t i = 0; i < outline.size() && outline.size() > 2;) {
        size_t n = outline.size();
        Vector2 before = outline[(i + n - 1) % n], at = outline[i], after = outline[(i + 1) % n];
        float size = std::max((at - before).LengthSquared(), (after - at).LengthSquared());
        // Measured against the longer side squared, so the test for straightness doesn't depend on
        // how large the outline is.
        if ((at - before).LengthSquared() < 1e-10f || std::fabs(Cross(at - before, after - at)) <= 1e-6f * size) {
            outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(i));
            // The corner before has a new neighbour now and may have become straight itself.
            i = i ? i - 1 : 0;
        } else {
            ++i;
        }
    }
    float area = 0;
    for (size_t i = 2; i < outline.size(); ++i) area += Cross(outline[i - 1] - outline[0], outline[i] - outline[0]);
    // This area is the doubled one; only its sign and whether it is near 0 matter.
    if (outline.size() < 3 || std::fabs(area) < 1e-9f) return {};
    if (area < 0) std::reverse(outline.begin(), outline.end());

    // Ears are cut off one by one; then neighbours are joined again as far as they stay convex.
    std::vector<int> left;
    for (size_t i = 0; i < outline.size(); ++i) left.push_back(static_cast<int>(i));
    auto at = [&](size_t i) { return outline[static_cast<size_t>(left[i % left.size()])]; };
    std::vector<std::vector<int>> pieces;
    while (left.size() >= 3) {
        size_t n = left.size(), ear = n;
        for (size_t i = 0; i < n && ear == n; ++i) {
            Vector2 a = at(i + n - 1), b = at(i), c = at(i + 1);
            // Hollow and straight corners are no ears.
            if (Cross(b - a, c - b) <= 0) continue;
            bool free = true;
            // Goes over the corners besides a, b and c; at() wraps round at the end.
            for (size_t k = i + 2; k < i + n - 1 && free; ++k) {
                Vector2 p = at(k);
                // An outline may touch itself in a point, so corners lying exactly on those of the
                // ear don't block it.
                free = p == a || p == b || p == c || !InTriangle(p, a, b, c);
            }
            if (free) ear = i;
        }
        // Without an ear the outline isn't simple. The pieces cut so far are thrown away rather
        // than given out as a part.
        if (ear == n) return {};
        pieces.push_back({left[(ear + n - 1) % n], left[ear], left[(ear + 1) % n]});
        // Each cut removes one corner, so n corners give n - 2 triangles; an L with 6 corners
        // gives 4.
        left.erase(left.begin() + static_cast<std::ptrdiff_t>(ear));
        if (left.size() == 2) break;
    }
    std::vector<int> joined;
    for (size_t i = 0; i < pieces.size(); ++i) {
        for (size_t j = i + 1; j < pieces.size();) {
            if (Join(pieces[i], pieces[j], outline, joined)) {
                pieces[i] = joined;
                pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(j));
                // The grown piece has new sides, so pieces that didn't fit before are tried again.
                j = i + 1;
            } else {
                ++j;
            }
        }
    }
    std::vector<Convex> shapes;
    for (const std::vector<int>& piece : pieces) {
        Convex& shape = shapes.emplace_back();
        // Fits into the fixed array: pieces start with three corners, and Join refuses more than
        // Convex::Most.
        for (int corner : piece) shape.Add(outline[static_cast<size_t>(corner)]);
    }
    return shapes;
}
